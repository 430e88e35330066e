/*
 * Shows one reward line at full size, either as a granted prize or as a preview of what can be
 * won. Create opens the popup and stores the line and its goal; ProcessStart then turns them into
 * title, description, amount and a picture or a car, with most of the wording taken from
 * RewardLook. The prize popup also tells the money's bar of the gain once, on closing or at the
 * latest on destruction. The preview sends an event when it opens and again when it is destroyed,
 * and can list a whole parcel instead of one line.
 */
#include "rewards/reward_popups.h"
#include "core/cars/car_stock.h"
#include "core/selling/sell_yard.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/sound/sound_manager.h"
#include "rewards/car_showcase.h"
#include "rewards/celebration.h"
#include "rewards/reward_cells.h"
#include "rewards/reward_look.h"

COMPONENT(GameMixGetRewardPopup);
COMPONENT(GameMixShowRewardPopup);

namespace {
constexpr int levelOfKingCars = 3;
constexpr const char* wallpaperGoals = "2022050103";
constexpr int ticketPack = 26, gemPack = 27, noVideosPack = 28;  // goal types whose line names its own picture

// A goal type listed here settles the description; RewardLook::reason is asked for the others.
const OrderedMap<int, std::string> packDescriptions{{21, "txt_store_buy_refitgift_title_item"},
                                                    {22, ""},
                                                    {23, ""},
                                                    {24, "txt_store_buy_guidegift_title_item"},
                                                    {25, "txt_store_buy_freegift_title_item"},
                                                    {ticketPack, "txt_store_preview_noad_tips"},
                                                    {gemPack, "txt_store_preview_gem_tips"},
                                                    {noVideosPack, "txt_store_preview_freead_tips"}};
}

void RewardCardPopup::showPicture(const std::string& sprite) {
    // A line without an icon leaves the picture as it is.
    if (!sprite.empty()) TargetCarImage->sprite = sprite;
}

void RewardCardPopup::showCar(const RewardData& line) {
    TargetCarImage->node().hide();
    AmountText->kind = "body";  // a sentence, not a sum
    AmountText->size = 0;
    Showcase->show();
    Showcase->find<CarShowcase>()->InitShowCarItem(CarStock::makeReward(line.AssetId, line.Order, true));
}

Ref<GameMixGetRewardPopup> GameMixGetRewardPopup::Create(const RewardData& pReward,
                                                         std::optional<MixRewardGld> pMixGld) {
    auto popup = ZubDialogManager::CreatePopup<GameMixGetRewardPopup>("_Popup/GameMixGetRewardPopup");
    popup->SelfRewardGld = std::move(pMixGld);
    popup->SelfRewardData = pReward;
    return popup;
}

void GameMixGetRewardPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    if (!SelfRewardData) return;
    // This is a copy, since Order may change below while ClosePopup and tellBar still read the
    // stored line.
    RewardData line = *SelfRewardData;
    if (line.AssetType == ZubKeys::CarUnlockKey) {
        line.Order = -1;  // a market sells plain cars
        CollectBtn->findBelow<Text>()->text = "ui_key_ok";
    }
    CarNameText->text = titleFor(line);
    CarDesText->text = description(line);
    AmountText->text = RewardLook::caption(line);
    CarTipText->text = tipFor(line);
    if (RewardLook::isCar(line)) {
        showCar(line);
        // The amount already holds the caption, here the car's description, which becomes the
        // second line below the name.
        AmountText->text =
            formatText("<size=50><color=#00fffe>{0}</color></size>\n{1}", RewardLook::Name(line), AmountText->text);
    } else {
        showPicture(RewardLook::Icon(line, RewardLook::large));
    }
    // The count comes after the caption is set, as it replaces that text with sums that rise from
    // 0.
    if (RewardLook::isMoney(line)) countUp(line);
    ParticleEffect->find<Celebration>()->play();
}

std::string GameMixGetRewardPopup::titleFor(const RewardData& line) {
    if (line.AssetType == ZubKeys::CarUnlockKey) return "ui_market_unlocked";
    return line.AssetType == ZubKeys::GemKey ? "txt_gem_name_reward" : "txt_com_reward_get";
}

std::string GameMixGetRewardPopup::description(const RewardData& line) const {
    // Cards explain themselves even without a goal; other lines depend on the goal for their text.
    if (RewardLook::isCard(line)) return ZubKeys::GetCurrencyDes(line.AssetType);
    if (!SelfRewardGld) return "";
    if (line.AssetType == ZubKeys::DialogSkinKey && SelfRewardGld->Group == wallpaperGoals)
        return "dialog_skin_reward_des";
    return SelfRewardGld->Group.empty() ? RewardLook::reason(*SelfRewardGld) : "";
}

std::string GameMixGetRewardPopup::tipFor(const RewardData& line) {
    if (!RewardLook::isCar(line)) return "";
    // A market key passes isCar too, so it is tested before the cars; further down it would get
    // the tip for a plain car.
    if (line.AssetType == ZubKeys::CarUnlockKey) return RewardLook::marketNews(line.AssetId);
    if (!RewardLook::king(line)) return "txt_store_des_car_gift_popUp";
    // The tip about king cars is left out from level 4 on.
    return SellYard::CurLevel > levelOfKingCars ? "" : "tip_king_car_txt_unlock";
}

void GameMixGetRewardPopup::countUp(RewardData line) {
    constexpr float countTime = 0.7f;
    // The whole amount is kept apart because the captured line is overwritten at each step: of
    // 500, a share of 0.5 shows 250 and a share of 1 shows 500.
    tween(AmountText, 0, 1, countTime, Ease::cubicOut, [this, line, whole = line.AssetAmount](float share) mutable {
        line.AssetAmount = int(double(whole) * share);
        AmountText->text = RewardLook::caption(line);
    });
}

void GameMixGetRewardPopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    playSound("_Sounds/levelupg");
}

void GameMixGetRewardPopup::ClosePopup() {
    // While handleBackEvent is off, a call does nothing: no icons fly and the bar isn't told yet.
    if (!handleBackEvent) return;
    if (SelfRewardData && RewardLook::isMoney(*SelfRewardData))
        flyToBar(SelfRewardData->AssetType, ui::placeOf(&TargetCarImage->node()));
    tellBar();
    ZubPopupBase::ClosePopup();
}

void GameMixGetRewardPopup::onDestroy() {
    // This covers a popup that is destroyed without being closed; after a normal close barTold
    // makes it do nothing.
    tellBar();
    ZubPopupBase::onDestroy();
}

void GameMixGetRewardPopup::tellBar() {
    // The first call sets the flag whatever the line is, so a second one can't show the same gain
    // twice.
    if (std::exchange(barTold, true) || !SelfRewardData || !RewardLook::isMoney(*SelfRewardData)) return;
    ZubCurrencyBarControl::showStoredGain(SelfRewardData->AssetType, SelfRewardData->AssetAmount);
}

Ref<GameMixShowRewardPopup> GameMixShowRewardPopup::Create(std::optional<MixRewardGld> pMixGld,
                                                           const RewardData& pReward) {
    auto popup = ZubDialogManager::CreatePopup<GameMixShowRewardPopup>("_Popup/GameMixShowRewardPopup");
    popup->SelfRewardGld = std::move(pMixGld);
    popup->SelfRewardData = pReward;
    // The counterpart with true is sent in onDestroy, also when the popup had nothing to show.
    ZubEvents::ShowPopup(false);
    return popup;
}

void GameMixShowRewardPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    if (!SelfRewardGld || !SelfRewardData) return;
    // The goal's text goes in first, because showLine may replace it with the card's own.
    describe(*SelfRewardGld);
    if (SelfRewardData->AssetType == ZubKeys::LoginPackKey_1) showParcel(*SelfRewardGld);
    else showLine(*SelfRewardData, SelfRewardGld->Type);
}

void GameMixShowRewardPopup::describe(const MixRewardGld& goal) {
    if (const std::string* key = packDescriptions.find(goal.Type)) CarDesText->text = *key;
    else if (std::string reason = RewardLook::reason(goal); !reason.empty()) CarDesText->text = reason;
}

void GameMixShowRewardPopup::showLine(const RewardData& line, int goalType) {
    CarNameText->text = RewardLook::Name(line);
    AmountText->text = RewardLook::caption(line);
    bool card = RewardLook::isCard(line) || line.AssetType == ZubKeys::RvFreeKey;
    // In these packs AssetId is a sprite: a gem line shows it for goal type 27, while for type 3
    // it shows the large gem icon.
    bool ownPicture = card ? goalType == ticketPack || goalType == noVideosPack
                           : line.AssetType == ZubKeys::GemKey && goalType == gemPack;
    if (RewardLook::isCar(line)) showCar(line);
    else showPicture(ownPicture ? line.AssetId : RewardLook::Icon(line, RewardLook::large));
    // A card pictured by its pack keeps the description that describe has set.
    if (RewardLook::isCard(line) && !ownPicture) CarDesText->text = ZubKeys::GetCurrencyDes(line.AssetType);
}

void GameMixShowRewardPopup::showParcel(const MixRewardGld& goal) {
    CarNameText->text = "popup_day7_tab_login_title_3";
    AmountText->node().hide();
    TargetCarImage->node().hide();
    RewardRoot->show();
    // The lines come from the goal, as the reward line itself merely marks a parcel.
    listParcel(RewardRoot, goal.RewardList, "_Reward/ParcelLine");
}

void GameMixShowRewardPopup::onDestroy() {
    ZubPopupBase::onDestroy();
    ZubEvents::ShowPopup(true);
}
