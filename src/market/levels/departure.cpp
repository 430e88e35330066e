/*
 * Takes the player from a level's card to its market in two steps. pay() charges the deposit,
 * opens the visit and reports the choice; go() changes the scene. The caller waits in between so
 * that the payment can be seen. go() charges nothing and announces the deposit as paid, so it must
 * follow pay().
 */
#include "market/levels/departure.h"
#include "core/analytics.h"
#include "core/market/market.h"
#include "core/market/market_levels.h"
#include "core/market/market_visit.h"
#include "core/tables/car_tables.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/sound/sound_manager.h"
#include "market/rules/purchase.h"

namespace {
void reportChoice(const CurGLD& level) {
    const CarConfiguration& car = GameData::AllCarConfigurationDic.at(level.CarTypeID);
    Analytics::SendEventByDic("choose_car", {{"Car_ID", level.CarTypeID},
                                             {"Car_level", car.Level},
                                             {"car_name", car.defaultName},
                                             {"CurGroupID", std::to_string(level.CurGroupID)},
                                             {"CurID", std::to_string(level.CurID)}});
}
}

void Departure::pay(const CurGLD& level, Node* key, Node* popup) {
    float deposit = Purchase::deposit(level);
    spend(ZubKeys::GoldKey, deposit, "收车定金", nullptr, 0.5f);
    // Market::UsedFiveStarCard has to be settled before pay() is called, because the visit learns
    // here whether a card was played for this type of car.
    MarketVisit::begin(deposit, Market::UsedFiveStarCard ? level.CarTypeID : "");
    GameManager::ComCostMoneyParticle(popup, deposit, ui::placeOf(key));
    playSound("_Sounds/money");
    reportChoice(level);
}

void Departure::go(const CurGLD& level) {
    // The yard's hand points at the way to the market, and the player has found one.
    if (GameData::CurFtueStep == TutorialStep::freePurchase) GameData::CurFtueStep = TutorialStep::freePlay;
    GameManager::EnterScene(RoomVisit::market(level.CarTypeID, Deposit::paid));
    // Closes the level popup through its event, so Departure needs to know nothing of who is
    // listening.
    MarketLevels::ShouCloseAc();
    Market::SendEventForBuyCar(MarketResult::entered);
}
