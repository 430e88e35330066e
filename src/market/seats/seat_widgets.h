#pragma once
#include "core/cars/market_item.h"
#include "engine/engine.h"

/// One seat in the strip above the seat market.
class GameCarSpaceListItem : public Component {
public:
    BIND(Text, nameText, Timertxt, Seattxt, LockNumtxt);
    BIND(Image, CarIcon, locktypeIcon);
    BIND(Widget, BgImage);
    BIND(Node, TimerBG, LockBG);
    SETTING(std::vector<std::string>, titleColors);  ///< all three: chosen, another, another that is locked
    SETTING(std::vector<std::string>, SeatColors);
    SETTING(std::vector<std::string>, BGColors);
    CarMarketItem SelfCarSpace;
    CarSpaceState SelfCarSpaceState = CarSpaceState::Empty;

    void Init(const CarMarketItem& carMarketItem, CarSpaceState carSpaceState);
    void ChlikChild(std::string pName);
    ACTIONS(ChlikChild);

    void onFrame() override;

private:
    void showLock();
};
