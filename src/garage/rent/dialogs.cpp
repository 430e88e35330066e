/*
 * The rental's dialogs, each of which ends in one result for its opener. `closeWith` stores the
 * result and `ClosePopup` sends it through `SelectResultAc`, so any other way of closing sends
 * what `SelectResult` holds at that moment. Recall takes its own price, upkeep only shows one, and
 * the event popup can both take a penalty and grant a reward.
 */
#include "garage/rent/dialogs.h"
#include "car/pictures/car_icon.h"
#include "core/garage/rent.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/widgets/tip_message.h"

COMPONENT(GameCarRentEventPopup);

namespace {
/// Fetches a car home early, for coins or a video. Its opener ends the rental.
class GameCarRentRecallPopup : public RentDialog {
public:
    BIND(Image, ImageCar);
    BIND(Text, TextRecall);
    BIND(ZubAdsBtnRv, RvBtn);

    void ProcessStart() override {
        RentDialog::ProcessStart();
        showCarIcon(ImageCar, *SelfCar);
        TextRecall->text = std::to_string(RecallCost());
        // A watched video stands in for the whole price.
        RvBtn->offer("激励视频_车辆召回", "内容_出租车位车辆召回", this, [this] { closeWith(accepted); });
    }
    void ClickChildBtn(std::string pName) override {
        // Closes only when the price was taken; otherwise the dialog stays open under the tip.
        if (pName == "BtnOk" && tryToTake(ZubKeys::GemKey, RecallCost(), &TextRecall->node())) closeWith(accepted);
    }

private:
    // Half of the car's `Gem`, cut to a whole number: 25 gives 12.
    int RecallCost() const { return truncateToInt(SelfCar->configuration().Gem / 2); }
};
COMPONENT(GameCarRentRecallPopup);

/// Offers a service. Its opener takes the price.
class GameCarRentUpkeepPopup : public RentDialog {
public:
    BIND(Image, ImageCar);
    BIND(Text, TextUpkeep);

    void ProcessStart() override {
        constexpr float shareOfRent = 0.1f;
        RentDialog::ProcessStart();
        showCarIcon(ImageCar, *SelfCar);
        // A tenth of the rent, cut to a whole number: a rent of 259 gives 25.
        TextUpkeep->text = std::to_string(truncateToInt(float(SelfCar->GetRentPrice()) * shareOfRent));
    }
    void ClickChildBtn(std::string pName) override {
        if (pName == "BtnOk") closeWith(accepted);
        if (pName == "BtnNo") closeWith(declined);
    }
};
COMPONENT(GameCarRentUpkeepPopup);

/// Empty for what has no picture.
std::string pictureOf(const RentEventData& event) {
    const std::string& kind = event.RewardKey;
    if (kind == ZubKeys::GoldKey || kind == ZubKeys::GemKey || kind == ZubKeys::PopKey)
        return ZubKeys::GetCurrencyIcon(kind);
    // Only a refit reward is looked up as a part, by its `RewardName`. An unknown name gives null
    // and so no picture.
    PartPtr part = kind == ZubKeys::RefitKey ? GameData::PartDataAllDic.valueOr(event.RewardName) : nullptr;
    return part ? part->GetIcon() : "";
}
}

void RentDialog::ClosePopup() {
    // A dialog that may not close sends no result, so the opener does not hear from it twice.
    if (!handleBackEvent) return;
    ZubPopupBase::ClosePopup();
    SelectResultAc(SelectResult);
}

void RentDialog::closeWith(Result result) {
    // Stored first, because `ClosePopup` sends it.
    SelectResult = result;
    ClosePopup();
}

bool RentDialog::tryToTake(const std::string& currency, int amount, Node* key) {
    bool enough = Money::covers(currency, amount);
    if (enough) spend(currency, amount, Money::unreported, key);
    else ZubTipMessage::Show(ZubKeys::GetNotEnoughKey(currency), currency);
    return enough;
}

void GameCarRentEventPopup::ProcessStart() {
    RentDialog::ProcessStart();
    SelfEvent = Rent::eventOf(*SelfCar);
    // A car without an event ends the popup before any use of `SelfEvent`, and no result is sent.
    if (!SelfEvent) return node().destroy();
    showCarIcon(ImageCar, *SelfCar);
    TextEvent->text = SelfEvent->GetNameKey();
    BtnNo->text = SelfEvent->GetBtnTxtKey(1);
    // The plain key and the video key carry the same words; `IsRv` decides which of the two is
    // seen.
    BtnYes->text = RvBtn->node().findNode("VideoWords")->find<Text>()->text = SelfEvent->GetBtnTxtKey(2);
    node().findNode("BtnYes")->show(!SelfEvent->IsRv);
    RvBtn->node().show(SelfEvent->IsRv);
    RvBtn->offer("激励视频_租车随机事件", "内容_租车随机事件", this, [this] {
        // If the popup may no longer close, `closeWith` would send nothing, so nothing is granted
        // either. For an event that is no reward, the video only leads to the acceptance.
        if (handleBackEvent && SelfEvent->RewardType == Rent::reward) grant();
        closeWith(accepted);
    });
    showStake();
}

void GameCarRentEventPopup::showStake() {
    // Whatever is not a reward is shown as a cost: a minus sign, the second colour and look, and
    // the sign's picture turned upside down.
    bool costs = SelfEvent->RewardType != Rent::reward;
    ImageReward->sprite = pictureOf(*SelfEvent);
    // Without a picture the whole stake is hidden, not just the image.
    TextReward->node().parent()->show(!ImageReward->sprite.empty());
    TextReward->text = formatText(costs ? "-{0}" : "+{0}", SelfEvent->RewardVale);
    TextReward->colour = ImageAddOrSub->colour = ColorReward.at(costs);
    ImageAddOrSub->node().angles.z = costs ? 180 : 0;
    ImageBg->look = SpriteBg.at(costs);
}

void GameCarRentEventPopup::grant() {
    const RentEventData& event = *SelfEvent;
    // Parts are counted under their `RewardName`, and any other key is paid out as a currency. An
    // empty key grants nothing.
    if (event.RewardKey == ZubKeys::RefitKey)
        GameData::SetPartAmount(event.RewardName, GameData::GetPartAmount(event.RewardName) + event.RewardVale);
    else if (!event.RewardKey.empty())
        payWithIcons(event.RewardKey, event.RewardVale, Money::unreported, &ImageReward->node());
}

void GameCarRentEventPopup::ClickChildBtn(std::string pName) {
    if (pName == "BtnOk") closeWith(accepted);
    if (pName != "BtnNo") return;
    bool costs = SelfEvent->RewardType == Rent::penalty;
    // Saying no to a penalty costs its price. If the player cannot cover it, the popup stays open
    // and he has to choose again.
    if (!costs || tryToTake(SelfEvent->RewardKey, SelfEvent->RewardVale, &BtnNo->node())) closeWith(declined);
}
