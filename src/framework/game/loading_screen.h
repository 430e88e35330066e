#pragma once
#include "engine/engine.h"

/// Covers every change of scene; the first time it is the title screen and waits for the start key.
/// It is no `ZubPopupBase`: it never counts as an open popup and ignores the back key.
class GameLoadingPopup : public Component {
public:
    bool IsFirstLoading = false;
    float LoadingTimer = 0;  ///< seconds that it has been up

    BIND(Widget, FillImage);
    BIND(Text, TipText, ProgressTxt);
    BIND_OPTIONAL(Text, DotText, DotText1);
    BIND(Node, ProgressBar, wheelAnim, StartGameBtn, CADPABtn);
    BIND(Widget, AnimCanvas, NormalCanvas);  ///< the look between two scenes; the title
    BIND(Node, Curtain);                     ///< all that sweeps in and out
    BIND_OPTIONAL(Node, MoveRoot);           ///< its children drift by, 1000 apart
    SETTING(float, DotAnimTime, 0.5f);
    SETTING(int, TotalTipCount, 10);
    SETTING(float, MoveSpeed, 100);      ///< units a second
    SETTING(float, curtainTime, 0.12f);  ///< seconds of coming and of going
    SETTING(float, WaitMoreTime, 0.1f);

    Routine StartLoadingAnim();
    Routine EndLoadingAnim(bool pDestroy);
    float progress() const { return FillImage->fill; }
    void setProgress(float share);
    void offerStart();  ///< the start key takes the place of the bar

    void ClickChildBtn(std::string pName);
    void ClosePopup();
    void ShowCADPAPopup();
    ACTIONS(ClickChildBtn, ClosePopup, ShowCADPAPopup);

    void onCreate() override;
    void onFirstFrame() override;
    void onFrame() override;

private:
    void drawTip();
    void showLook();
    void advanceDots();
    void moveStrip();
    Routine showAgeNotice();

    static inline ClassWide<std::vector<int>> TipIndexList;  ///< tips not yet shown in this round
    double m_DotTime = 0;
    int m_DotIndex = 0;
};
