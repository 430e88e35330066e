#pragma once
#include "core/tables/dialog_tables.h"
#include "framework/ads/video_button.h"
#include "framework/popups/popup.h"

/// One of the answers below a chat: a plain key, or one for a video.
class ConDialogSelectItem : public Component {
public:
    BIND(Widget, OkBtn);
    BIND(ZubAdsBtnRv, RvBtn);
    SETTING(std::string, jobLook);  ///< of the answer that takes a repair on
    SETTING(std::string, refusalLook);
    SETTING(std::string, refusalColour);
    DialogSelect SelfSelect;
    Event<const std::string&> SelectResAc;  ///< the line that it leads to

    void Init(const DialogSelect& pSelect);
    bool isWaiting() const;  ///< grey, until the finger no longer taps on
    void ClickChildBtn(std::string pName);
    ACTIONS(ClickChildBtn);

    void onFrame() override;

private:
    bool canPay() const;  ///< otherwise the player is offered cash

    Ref<ZubCommButtonView> key;  ///< the plain one, or the one for a video
    bool waitsForFinger = false;
};

/// The only answer there is, such as the one that hands a job over.
class ComBtnHandler : public Component {
public:
    enum Result { tapped, watchedVideo };

    BIND(Widget, OkBtn);
    BIND(ZubAdsBtnRv, RvBtn);
    SETTING(std::vector<std::string>, BgSprites);  ///< looks
    Event<int> SelectResAc;                        ///< a `Result`

    void SetBtnType(bool pIsRv, int pBgIndex, const std::string& pBtnTxt);
    Tween HideUi();
    void ClickChildBtn(std::string pName);
    ACTIONS(ClickChildBtn);

    void onCreate() override;
};

/// Tells whether the answer to a quiz was right, and lets the quiz go on for a video.
class ComDialogQuestionPopup : public ZubPopupBase {
public:
    BIND(Text, TitleText, DesText);
    BIND(ZubAdsBtnRv, RvBtn);
    BIND(Node, RightMark, WrongMark);
    std::string SelfLine;  ///< id of the line that opened it
    bool IsRight = false, WatchRv = false;
    Event<bool> CloseResultAc;  ///< `WatchRv`, when it has closed

    static Ref<ComDialogQuestionPopup> Open(const DialogLine& line);
    void SetType(bool pIsRight, const std::string& pResTxt, const std::string& pDesTxt, const std::string& pBtnTxt);

    void ProcessStart() override;
    /// After a wrong answer only the cross gives up: that costs the order, and stories come once.
    bool ProcessBackKeyEvent() override { return !IsRight || ZubPopupBase::ProcessBackKeyEvent(); }
    void DestroyPopup() override;
};
