/*
 * Turns the drag of a knob into an asking price, and a press into a bid at that price.
 * OpenDealCarPriceSystem() must come first, because it fills deal, which the other steps read.
 * Dragging goes through followFinger() to deal->ask() and refreshes the figures; CarBidContrl()
 * places the bid, pays out and runs the banner. CarBidClick holds off dragging and further bids
 * until that banner is gone.
 */
#include "selling/orders/bargain_dial.h"
#include "framework/sound/sound_manager.h"
#include "selling/orders/buyer_card.h"
#include "selling/sale_pay.h"
#include <cmath>
#include <glm/trigonometric.hpp>

COMPONENT(BargainDial);

namespace {
enum DealColour { neutral, failed, succeeded };
constexpr float bannerPop = 0.3f, bannerStay = 1, fullTurn = 360;
}

void BargainDial::onCreate() {
    OpePanel->OnPressEvent.add(this, [this](bool down, const Pointer& pointer) {
        // Keeps the offset from finger to knob, so that the knob doesn't jump to the finger when
        // the drag begins.
        if (down) grip = vec2(OpePanel->node().position) - onDial(pointer);
    });
    OpePanel->OnDragEvent.add(this, [this](int, const Pointer& pointer) { followFinger(pointer); });
    CarBidAddRVBtn->offer("Refuse_Buyer_rv", "内容_RV拒绝当前顾客", this, [this] {
        // With the count back at its maximum, RefreshBuyerState() leads from noBidLeft to bidding
        // again.
        deal->order.CarBidCount() = CarOrder::CarBidMaxCount;
        RefreshBuyerState();
    });
}

void BargainDial::OpenDealCarPriceSystem(CarOrder order, CarPtr carData) {
    deal.emplace(order, carData);
    node().show();
    gameSellCar->InitUI(carData, SellCarState::Customer);
    BuyerFace->sprite = GameCarSellBuyerInfo::portraitOf(order);
    OfferText->text = formatText("${0}", order.TakeMoney().get());
    BuyerBidAngel = degreesPerPoint() * float(Bargain::maxRate - deal->BuyerBidRate);
    turnTo(BuyerBidAngel);
    RefreshBuyerState();
}

vec2 BargainDial::onDial(const Pointer& pointer) const {
    return ui::localIn(OpePanel->node().parent(), pointer.place());
}

void BargainDial::followFinger(const Pointer& pointer) {
    vec2 towards = onDial(pointer) + grip;
    // Close to the middle the direction means nothing, so lengths below 1 are ignored.
    if (CarBidClick || CarBidState[sold]->shown() || glm::length(towards) < 1) return;
    // x comes before y, so 0 is up and angles grow clockwise; adding 360 lifts the negative half
    // of atan2, -90 becoming 270.
    float angle = std::fmod(glm::degrees(std::atan2(towards.x, towards.y)) + fullTurn, fullTurn);
    turnTo(angle);
    // With 6 degrees for 3 points, a knob 20 degrees past the buyer's angle asks for 10 points
    // less than his rate.
    deal->ask(truncateToInt(float(deal->BuyerBidRate) + (BuyerBidAngel - angle) / degreesPerPoint()));
    UpdateCarBid();
}

void BargainDial::turnTo(float degrees) {
    OpePanel->node().position = Radius * vec3(std::sin(glm::radians(degrees)), std::cos(glm::radians(degrees)), 0);
    CarDealImageFilled->fill = degrees / fullTurn;
}

void BargainDial::UpdateCarBid() {
    int chance = deal->NowLBR(), profit = deal->CarBidProfit();
    CarBidCountText->text = formatText("{0}/{1}", deal->order.CarBidCount().get(), CarOrder::CarBidMaxCount);
    CarBidPriceText->text = formatText("${0}", deal->CarBidPirce());
    // The sign goes before the dollar, and 64 bits keep abs() defined for the lowest int.
    CarProfitText->text = formatText(profit < 0 ? "-${0}" : "${0}", std::abs(int64_t(profit)));
    CarProfitText->tint = DealStateColors.at(profit < 1 ? failed : neutral);
    CarSROText->text = formatText("{0} %", chance);
    // A chance of 80 reads the gradient at 0.2.
    CarSROText->tint = Colour::of(texture.at(float(100 - chance) / 100));
    tintDial(CarSROText->tint);
}

void BargainDial::tintDial(Colour colour) {
    for (auto& part : DealStateImages) part->tint = colour;
}

void BargainDial::SetCarBidState(BidState index) {
    for (int state = bidding; state <= sold; ++state) CarBidState[state]->show(state == index);
}

void BargainDial::RefreshBuyerState() {
    SetCarBidState(deal->order.CarBidCount() > 0 ? bidding : noBidLeft);
    UpdateCarBid();
}

Routine BargainDial::CarBidContrl() {
    if (CarBidClick || !deal->canBid()) co_return;
    CarBidClick = true;
    bool agreed = deal->bid();
    if (agreed) {
        CarOrderTERMSStarLevel pay = deal->order.starRow();
        paySale(deal->CarBidPirce(), {pay.PopularityCount, pay.GemCount}, ui::placeOf(&CarBidPriceText->node()),
                bannerStay + bannerPop);
    }
    UpdateCarBid();
    // Comes after UpdateCarBid(), which would paint the colour of the chance over it.
    tintDial(DealStateColors.at(agreed ? succeeded : failed));
    playSound(agreed ? "_Sounds/complete" : "_Sounds/effect_flyout");

    Ref<Node> banner = agreed ? DealSuccess : DealFail;
    banner->scale = vec3(0);
    banner->show();
    scaleTo(banner, 1, bannerPop, Ease::backOut);
    co_await scaleTo(banner, 0, bannerPop, Ease::backIn).delay(bannerStay);
    banner->hide();
    CarBidClick = false;
    // A failed bid goes back through RefreshBuyerState(), which shows noBidLeft once the count is
    // 0.
    if (!agreed) co_return RefreshBuyerState();

    tintDial(DealStateColors.at(neutral));
    FinallyCarProfitText->text = std::to_string(deal->CarBidProfit());
    SetCarBidState(sold);
}
