/*
 * Fills a popup with one prize, either a card or a car, and plays its entrance. SetCarId writes
 * the pictures and texts first and then starts the routine, which slides the panels in, plays the
 * celebration and at its end shows TipGo. That text is also the state that permits closing:
 * ClosePopup returns without effect while it is hidden, and raises CloseCallBack after the base
 * class has closed.
 */
#include "racing/lobby/prize_popup.h"
#include "core/game_data.h"
#include "core/tables/car_tables.h"
#include "core/zub_keys.h"
#include "framework/sound/sound_manager.h"
#include "racing/lobby/ladder.h"
#include "rewards/celebration.h"
#include "rewards/reward_look.h"

COMPONENT(GameDriveCarRewardPopup);

// A prize of another type than CarKey keeps its AssetId but gets Order -1 in place of its own.
RewardData GameDriveCarRewardPopup::carOf(const RewardData& prize) {
    return {.AssetType = ZubKeys::CarKey,
            .Order = prize.AssetType == ZubKeys::CarKey ? prize.Order : -1,
            .AssetId = prize.AssetId};
}

void GameDriveCarRewardPopup::SetCarId(const RewardData& pRewardData) {
    showPrize(pRewardData);
    present();
}

void GameDriveCarRewardPopup::showPrize(const RewardData& prize) {
    RewardData car = carOf(prize);
    bool isCard = RewardLook::isCard(prize), opensMarket = prize.AssetType == Ladder::marketPrize;
    TitleText->text = isCard        ? "txt_car_race_reward_title2"
                      : opensMarket ? "ui_market_unlocked"
                                    : "txt_car_race_reward_title";
    TipGo->text = opensMarket ? "ui_tap_to_go_on" : "ui_race_tap_to_take";
    CarPropertyText->node().parent()->show(!isCard);
    LevelIcon->node().show(!isCard);
    CarIcon->sprite = isCard ? RewardLook::Icon(car) : "";
    if (isCard) {
        ImageIcon->sprite = RewardLook::Icon(prize, RewardLook::large);
        ImageIcon->h = 320;
        CarNameText->text = RewardLook::counted(RewardLook::Name(prize), "X", std::to_string(prize.AssetAmount));
        CarDescText->text = ZubKeys::GetCurrencyDes(prize.AssetType);
        // Done here for a card, since the lookup below needs an AssetId that has a car
        // configuration.
        return;
    }
    const CarConfiguration& model = GameData::AllCarConfigurationDic.at(prize.AssetId);
    ImageIcon->sprite = RewardLook::Icon(car);
    LevelIcon->sprite = model.GetLevelSpritePath();
    CarNameText->text = RewardLook::Name(car);
    CarDescText->text = opensMarket ? RewardLook::marketNews(prize.AssetId) : model.DesKey();
    CarPropertyText->text = formatText(texts::of("txt_car_race_property_tips"), model.GetTotalScore());
}

Routine GameDriveCarRewardPopup::present() {
    constexpr float panelReach = 1000;
    setClosedByBackground(false);
    // Both targets are relative to the present positions, so a Title at -1000 ends at 0 and a
    // second run would carry it on to 1000.
    moveXTo(Title, Title->position.x + panelReach, 0.6f, Ease::backOut);
    moveXTo(RaceLevel, RaceLevel->position.x - panelReach, 0.6f, Ease::backOut);
    co_await seconds(0.4);
    Particle->find<Celebration>()->play();
    co_await seconds(0.5);
    setClosedByBackground(true);
    TipGo->node().show();
}

void GameDriveCarRewardPopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    playSound("_Sounds/levelupg");
}

void GameDriveCarRewardPopup::ClosePopup() {
    if (!handleBackEvent || !TipGo->node().shown()) return;
    ZubPopupBase::ClosePopup();
    CloseCallBack();
}
