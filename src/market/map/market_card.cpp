/*
 * Draws one market as locked or open and unlocks it for gold. InitUI derives the look from the
 * row, the number of open markets and the popularity level, so the unlock raises that number and
 * simply runs it again. The event fired at the end makes the level map grow and move its marker.
 */
#include "market/map/market_card.h"
#include "core/cars/car_data.h"
#include "core/cars/car_types.h"
#include "core/market/seats.h"
#include "core/popularity.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/tip_message.h"
#include "market/map/level_map.h"
#include "market/report.h"

COMPONENT(GameCurStateItem);
COMPONENT(GameCurLockStatePopup);

namespace {
/// Of the cars on its seats; before those are drawn, of the models that it offers.
std::vector<std::string> typesOnShow(const CarMarketGLD& market) {
    auto& drawn = MarketSeats::GameCardDatas();
    // The drawn seats are keyed by the market's number less one: market 1 is found under 0.
    if (!drawn.contains(market.ID - 1)) return typesOfClasses(market.carLevels);
    std::vector<std::string> types;
    // Empty seats are skipped, and a type that stands on several seats is listed once.
    for (const CarMarketItem& seat : drawn.at(market.ID - 1))
        if (seat.carData && !std::ranges::count(types, seat.carData->Type)) types.push_back(seat.carData->Type);
    return types;
}
}

Ref<GameCurStateItem> GameCurStateItem::Create(Node* parent, const CarMarketGLD& row) {
    auto card = create<GameCurStateItem>("_Popup/GameCurStateItem", parent);
    card->InitUI(row);
    return card;
}

void GameCurStateItem::InitUI(const CarMarketGLD& row) {
    SelfCarMarket = row;
    bool locked = row.ID > MarketLevels::GameUnLockCurLevel();
    bool inReach = Popularity::CarPopularityLevel() >= row.LockPopularityLevel;
    CurLevelTxt->text = std::to_string(row.ID);
    CurNameTxt->text = row.MarketName;
    // A temporary configuration with nothing but its level set is enough to get the badge of the
    // market's first class.
    if (!row.carLevels.empty()) ClassIcon->sprite = CarConfiguration{.Level = row.carLevels[0]}.GetLevelSpritePath();
    CurState[0]->show(locked);
    CurState[1]->show(!locked);
    CurBtnState[0]->show(locked && inReach);
    CurBtnState[1]->show(locked && !inReach);
    CurLevelBG->look = CurLevelSprites.at(!locked ? 0 : inReach ? 1 : 2);
    CurLockPopularityTxt->with = std::to_string(row.LockPopularityLevel);
    CurLockCoinNeedTxt->text = std::to_string(row.LockMoney);
    if (!locked) showCars();
}

void GameCurStateItem::showCars() {
    std::vector<std::string> types = typesOnShow(SelfCarMarket);
    // Icons without a type are hidden, and types beyond the last icon are left out.
    for (size_t place = 0; place < CarIcons.size(); ++place) {
        CarIcons[place]->node().show(place < types.size());
        if (place < types.size()) CarIcons[place]->sprite = "cars/ico_" + types[place];
    }
}

void GameCurStateItem::UnLockBtnOnClick() {
    int id = SelfCarMarket.ID;
    // Markets open strictly in turn: with 3 open, only number 4 gets past this.
    if (id != MarketLevels::GameUnLockCurLevel() + 1) return ZubTipMessage::Show("ui_map_order");
    if (!trySpend(ZubKeys::GoldKey, SelfCarMarket.LockMoney, Money::unreported, UnLockBtn, 1)) return;
    // Both values are written before InitUI and the event, as the card reads the first to see
    // whether it is open and the map reads the second to place its marker.
    MarketLevels::setGameUnLockCurLevel(id);
    MarketLevels::lastSelectLevel = id - 1;
    InitUI(SelfCarMarket);
    popIn(CurState[1]);
    playSound("_Sounds/LevleUp_01");
    GameCurLevelPopup::SetScrollViewSizeAc();
}
