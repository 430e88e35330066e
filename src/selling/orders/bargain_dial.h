#pragma once
#include "core/selling/bargain.h"
#include "engine/core/curve.h"
#include "framework/ads/video_button.h"
#include "framework/widgets/operation_control.h"
#include "selling/orders/sale_card.h"

/// The view in which a knob sets the asking price: the most at the top, and less all the way round, clockwise.
/// A deal is booked in the frame of the press; the banner that follows only tells of it.
class BargainDial : public Component {
public:
    enum BidState { bidding, noBidLeft, sold };
    static constexpr float Radius = 270;

    BIND(GameSellCarItem, gameSellCar);
    BIND(GameOperationControl, OpePanel);  ///< the knob
    BIND(Ring, CarDealImageFilled);
    BIND(Image, BuyerFace);
    BIND(Text, OfferText, CarBidCountText, CarBidPriceText, CarProfitText, FinallyCarProfitText, CarSROText);
    BIND(Node, DealSuccess, DealFail);
    BIND(ZubAdsBtnRv, CarBidAddRVBtn);
    BIND_LIST(Node, CarBidState);
    BIND_LIST(Widget, DealStateImages);
    SETTING(Gradient, texture);                     ///< from a sure deal to a hopeless one
    SETTING(std::vector<Colour>, DealStateColors);  ///< neutral, failed or a loss, success
    SETTING(int, EveryRVPAngle, 6);                 ///< so many degrees ...
    SETTING(int, EveryRVP, 3);                      ///< ... are so many points of the rate
    std::optional<Bargain> deal;
    bool CarBidClick = false;  ///< the buyer is answering

    void OpenDealCarPriceSystem(CarOrder order, CarPtr carData);
    Routine CarBidContrl();

    void onCreate() override;

private:
    float degreesPerPoint() const { return float(EveryRVPAngle) / float(EveryRVP); }
    vec2 onDial(const Pointer& pointer) const;
    void followFinger(const Pointer& pointer);
    void turnTo(float degrees);
    void UpdateCarBid();
    void tintDial(Colour colour);
    void SetCarBidState(BidState index);
    void RefreshBuyerState();

    float BuyerBidAngel = 0;  ///< degrees clockwise from the top
    vec2 grip{0};             ///< from the finger to the knob's middle
};
