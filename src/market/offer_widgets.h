#pragma once
#include "core/cars/market_item.h"
#include "framework/popups/popup.h"

/// The price over an offer.
class ComBuyCarUI : public Component {
public:
    BIND(Text, PriceText, FullPriceText);  ///< the second is struck out, and shown during a discount

    static Ref<ComBuyCarUI> Create(Node* tParent) { return create<ComBuyCarUI>("ComBuyCarUI", tParent); }
    void setChosen(bool chosen);
};

/// The parking space under an offer.
class GameCarSpaceItem : public Component {
public:
    BIND(Node, UnLock, Glow);

    static Ref<GameCarSpaceItem> Create(Node* tParent, CarSpaceState spaceState);
    void InitState(CarSpaceState spaceState);
    Routine SetUnlockAnim();  ///< blinks the mark, until the space is opened

private:
    bool locked = false;
};

/// Cheers for a car of five stars, and goes by itself.
class GameFiveStarCarTipPopup : public ZubPopupBase {
public:
    static constexpr const char* path = "_Popup/GameFiveStarCarTipPopup";
    BIND(Node, FiveStar, CloseBtn);

    void ProcessStart() override;
    void ProcessShowFinished() override;
};
