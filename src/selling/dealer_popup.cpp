/*
 * Runs the sale of one car from the first bid to the payment. The player pages through offers
 * drawn at the start; `ShowKnockDownPrice` fixes one and starts `SellPanel`, which reveals the
 * sums and ends in a countdown. `SellCar` then pays, once or threefold, and closes. Two flags
 * guard the path: `accepted` stops paging and a second acceptance, and `finished` stops any sale
 * after closing.
 */
#include "selling/dealer_popup.h"
#include "car/car_cell.h"
#include "config/localization.h"
#include "core/cars/car_stock.h"
#include "framework/sound/sound_manager.h"
#include "repair/room.h"
#include "selling/sale_pay.h"
#include <algorithm>

COMPONENT(GameSellCarPopup);

namespace {
constexpr float popTime = 0.3f, rowPopTime = 0.05f, degreesPerUnit = 0.1f;
constexpr int secondsToDecide = 5, timesForVideo = 3;

/// What one repair that was done the cheap way takes off the price.
class GameSellOperationPriceItem : public Component {
public:
    BIND(Text, NameText, PriceText);
    BIND(Image, IconImage);

    void Init(const OpeData& pData, const CarData& carData) {
        NameText->text = pData.GetNameKey();
        IconImage->sprite = pData.GetIcon(false);
        PriceText->text = formatText("- {0}", QuickSales::deductionFor(pData, carData));
    }
};
COMPONENT(GameSellOperationPriceItem);

// Returns the tween, so a routine can wait for it or let it run beside the next one.
Tween pop(Node* node, float time = popTime) {
    cancelTweens(node);
    node->scale = vec3(0);
    return scaleTo(node, 1, time, Ease::backOut);
}
}

void GameSellCarPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    // The offers must be drawn before `ShowPurchaser`, since `NowUser` reads them with `at`, which
    // throws on an empty list.
    userInfos = QuickSales::drawOffers(*SelfCar);
    CarName->text = shownName(*SelfCar);
    ShowPurchaser();
    // The camera hangs under the room rather than the popup, which is why `onDestroy` removes it
    // by hand.
    if (auto room = GameRepairRoomManager::Instance) SellCarCamera = createTemplate("SellCarCamera", &room->node());

    BtnRvDouble->offer("Double_SellCar_rv", "内容_RV获得双倍卖车收益", this, [this] { SellCar(timesForVideo); });
    BtnRvBest->offer("Double_BestPrice_rv", "内容_RV获得最好车价收益", this, [this] { takeBestOffer(); });
    OpePanel->OnDragEvent.add(this, [this](int, const Pointer& pointer) {
        turnCar(-pointer.delta.x * degreesPerUnit);
        // The car goes on turning the way it was dragged: a pull of 50 to the left turns it by +5
        // degrees, then it drifts at `vectorY.x`, +10 a second by default. A purely vertical move
        // keeps the old drift.
        if (pointer.delta.x != 0) moveY = pointer.delta.x < 0 ? vectorY.x : vectorY.y;
    });
}

void GameSellCarPopup::ShowPurchaser() {
    const CarDealer* dealer = NowUser().carDealer;
    IconImage->sprite = dealer ? "role/" + dealer->IconPath : IconSprites.at(Index);
    DesTxt->text = dealer ? dealer->DesKey() : "";
    SellPriceTxt->text = std::to_string(NowUser().money);
    pop(IconImage->node().parent());
    pop(SellPriceTxt->node().parent());
    showTitle();
    // On the last offer the video for the best price takes the place of the next button.
    bool last = Index == QuickSales::UserCount - 1;
    NextBtn->show(!last);
    BtnRvBest->node().show(last);
}

void GameSellCarPopup::showTitle() {
    TitleTxt->text =
        formatText("{0} {1}/{2}", GameLocalization::Get("txt_title_car_dealer"), Index + 1, QuickSales::UserCount);
}

void GameSellCarPopup::ClickChildBtn(std::string pName) {
    if (pName == "SellBtn") ShowKnockDownPrice();
    if (pName == "SigleBtn") SellCar(1);
    if (pName == "NextBtn" && !accepted && Index + 1 < QuickSales::UserCount) {
        ++Index;
        ShowPurchaser();
    }
}

// `Id` serves as an index, so it must equal the offer's place in `userInfos`. Without a bid above
// zero, the offer on screen is taken. After an acceptance the index stays put, because the panel
// already shows that offer's sums.
void GameSellCarPopup::takeBestOffer() {
    auto best = std::ranges::max_element(userInfos, {}, &::UserInfo::money);
    if (!accepted && best->money > 0) Index = best->Id;
    ShowKnockDownPrice();
}

void GameSellCarPopup::ShowKnockDownPrice() {
    if (finished || std::exchange(accepted, true)) return;
    showTitle();
    SelfCar->SellPrice = NowUser().money;
    SellPanel();
}

// Everything to be revealed is shrunk to zero first, then popped in turn. The popularity line is
// not awaited, so it appears together with the gem line.
Routine GameSellCarPopup::SellPanel() {
    UserInfo->hide();
    CarMsgInfo->show();
    CarPriceTxt1->text = std::to_string(NowUser().money);
    CarPriceTxt2->text = std::to_string(netPrice());
    CarPopularityTxt->text = std::to_string(NowUser().popValue);
    CarGemTxt->text = std::to_string(NowUser().GemValue);
    CarPopularityLine->show(NowUser().popValue > 0);
    CarGemLine->show(NowUser().GemValue > 0);
    // All rows are there from the start, so that the panel has its size at once.
    for (const OpePtr& repair : SelfCar->AllOpeList)
        if (repair->DownPrice)
            create<GameSellOperationPriceItem>("_Popup/GameSellOperationPriceItem", tPriceParent)
                ->Init(*repair, *SelfCar);
    RefList<Node> rows = tPriceParent->children();
    for (auto& part : rows) part->scale = vec3(0);
    for (Node* part : {NetLine, CarPopularityLine, CarGemLine}) part->scale = vec3(0);
    BtnRvDouble->node().scale = CountDownTxt->node().scale = vec3(0);

    co_await pop(CarMsgInfo);
    for (auto& row : rows) co_await pop(row, rowPopTime);
    playSound("_Sounds/effect_pop");
    co_await pop(NetLine);
    pop(CarPopularityLine);
    co_await pop(CarGemLine);
    co_await pop(&BtnRvDouble->node());
    pop(&CountDownTxt->node());
    co_await GiveUpRV();
}

// Counts 5 to 1, a second each, then sells at the single price. If the popup finished meanwhile,
// the loop ends early and the last call does nothing.
Routine GameSellCarPopup::GiveUpRV() {
    for (int left = secondsToDecide; left > 0 && !finished; --left) {
        CountDownTxt->text = formatText("{0} {1}", left, GameLocalization::Get("txt_tip_sec_get_single"));
        co_await seconds(1);
    }
    SellCar(1);
}

void GameSellCarPopup::SellCar(int multiple) {
    if (!accepted || finished) return;
    // If the car cannot be taken, nothing is counted or paid, yet the popup still closes.
    if (QuickSales::takeAway(SelfCar)) {
        CarStock::countSale(*SelfCar);
        // A bid of 1000 with 300 deducted nets 700, so a factor of 3 pays 2100. The product is
        // formed in `double`, since it could exceed an `int` before it is truncated.
        paySale(truncateToInt(double(multiple) * netPrice()),
                {multiple * NowUser().popValue, multiple * NowUser().GemValue}, ui::placeOf(NetLine));
    }
    ClosePopup();
}

// With `handleBackEvent` off, the call has no effect and the popup stays unfinished. The exchange
// lets the owner hear the event at most once.
void GameSellCarPopup::ClosePopup() {
    if (!handleBackEvent || std::exchange(finished, true)) return;
    OpePanel->node().hide();
    BuyCarFinshedEvent(true);
}

void GameSellCarPopup::turnCar(float degrees) {
    // Adding 360 keeps the angle from going negative on small backward turns: 2 degrees less 5
    // becomes 357.
    if (Ref<Node> car = CarItem ? CarItem->child(0) : nullptr)
        car->angles.y = std::fmod(car->angles.y + degrees + 360, 360.f);
}

void GameSellCarPopup::onFrame() {
    // The drift pauses while a finger is down, so that it does not add to the drag.
    if (!OpePanel->PressState()) turnCar(moveY * world().clocks.frame);
}

void GameSellCarPopup::onDestroy() {
    if (SellCarCamera) SellCarCamera->destroy();
    if (CarItem) CarItem->destroy();
    ZubPopupBase::onDestroy();
}
