#pragma once
#include "core/market/market_levels.h"
#include "framework/buttons/button.h"
#include "framework/popups/popup.h"

/// A stop on the road of the level map.
class GameCurLevelBtn : public ZubCommButtonView {
public:
    BIND(Text, CurLevelText);
    BIND(Node, CardRoot, Marker);  ///< the marker shows on the selected market

    void InitUI(int curlevel);
};

/// The older way into the market: a road of markets that open one after another and cost stamina to enter.
class GameCurLevelPopup : public ZubPopupBase, public MarketLevels {
public:
    static inline Ref<GameCurLevelPopup> Instance;
    static inline Event<> SetScrollViewSizeAc;  ///< a market has been unlocked
    static inline ClassWide<bool> OpenMap;      ///< the player has left the map for a market

    BIND(Scroll, scrollRect);
    BIND(Widget, scrollView);  ///< the land; its stops count from its foot, and it grows upwards
    BIND(TextField, InputField);
    RefList<GameCurLevelBtn> levelButtons;
    Ref<GameCurLevelBtn> cuuentbutton;

    void ClickBtn(int index);
    void SelectCur();  ///< for developers: jumps to the market whose number is typed in
    ACTIONS(SelectCur);

    void ProcessAwake() override;
    void ProcessStart() override;
    void ClickChildBtn(std::string name) override;
    void ClosePopup() override;

private:
    float lengthInSight() const;
    void showStopsInSight();
    void SetScrollViewSize();
    void InitUI();
    void markSelected();

    vec2 MaxVec{0};  ///< of the whole land
};
