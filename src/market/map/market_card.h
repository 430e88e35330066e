#pragma once
#include "core/tables/progress_tables.h"
#include "framework/popups/popup.h"

/// One market on the level map: its cars when it is open, else what it takes to open it.
class GameCurStateItem : public Component {
public:
    BIND(Text, CurLevelTxt, CurNameTxt, CurLockPopularityTxt, CurLockCoinNeedTxt);
    BIND(Widget, CurLevelBG);
    BIND(Node, UnLockBtn);
    BIND(Image, ClassIcon);
    BIND_LIST(Image, CarIcons);
    BIND_LIST(Node, CurState);                           ///< locked, open
    BIND_LIST(Node, CurBtnState);                        ///< the player is popular enough, or not
    SETTING(std::vector<std::string>, CurLevelSprites);  ///< looks: open, within reach, out of reach
    CarMarketGLD SelfCarMarket;

    static Ref<GameCurStateItem> Create(Node* parent, const CarMarketGLD& row);
    void InitUI(const CarMarketGLD& row);
    void UnLockBtnOnClick();
    ACTIONS(UnLockBtnOnClick);

private:
    void showCars();
};

/// Tells what a locked market asks for. It does nothing by itself: its opener fills it.
class GameCurLockStatePopup : public ZubPopupBase {
public:
    BIND(Text, CurLevelTxt, CurNameTxt, CurLockPopularityTxt, CurLockCoinNeedTxt);
    BIND(Image, CurBg);
};
