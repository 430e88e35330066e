/*
 * Decides which car the player is asked for and carries that task from `open` through `bought` to
 * `claimed`. `InitCoinTask` picks a row of the table, a purchase of its type marks it bought, and
 * the claim starts the rest, after which `moveOnIfRested` picks again. The states and the end of
 * the rest are saved, while the current task is only a pointer that has to be found anew.
 */
#include "tasks/wanted_car.h"
#include "core/game_data.h"
#include "core/market/market_levels.h"
#include "core/popularity.h"
#include <algorithm>

namespace {
const Saved<int> switchedOn{"EnableCoinCarTask"};

bool currentIs(WantedCar::State state) {
    const GameCoinCarTaskGLD* task = WantedCar::GameCoinCarTask;
    return task && task->State() == state;
}
}

bool WantedCar::EnableCoinCarTask() { return switchedOn == 1 || Popularity::CarPopularityLevel() > 1; }

bool WantedCar::isOnOffer() { return EnableCoinCarTask() && (currentIs(open) || currentIs(bought)); }

void WantedCar::InitCoinTask() {
    auto& rows = GameData::AllGameCoinCarTaskGLDList;
    // An update may have moved rows: whoever has bought the car that one asks for is not to wait for the others.
    auto next = std::ranges::find(rows, bought, [](auto& row) { return int(row.State()); });
    // With the states claimed, open, bought, the third row is taken; with claimed, open, open, the
    // second.
    if (next == rows.end()) next = std::ranges::find_if(rows, [](auto& row) { return row.State() != claimed; });
    if (!EnableCoinCarTask() || next == rows.end()) return;
    // If the market is not reached, the old task stays current. Being claimed, it is not on offer,
    // so the next call of `moveOnIfRested` tries again.
    if (next->State() == bought || MarketLevels::isReached(next->CarType)) GameCoinCarTask = &*next;
}

void WantedCar::beginWithFirst() {
    auto& rows = GameData::AllGameCoinCarTaskGLDList;
    if (!rows.empty() && rows.front().State() != claimed) InitCoinTask();
}

bool WantedCar::moveOnIfRested() {
    if (!EnableCoinCarTask() || isOnOffer()) return false;
    DateTime now = world().clocks.device();
    int64_t rest = CoinCarRefrushCountDown.get() - now;
    if (rest >= 0 && rest <= CoinCarTimer * minutes) return false;  // a longer one is of a clock that was ahead
    InitCoinTask();
    return true;
}

void WantedCar::UpdateCoinCarState(const std::string& carType) {
    const GameCoinCarTaskGLD* task = GameCoinCarTask;
    if (currentIs(open) && task->CarType == carType) task->State() = bought;
}

bool WantedCar::FinshedCoinCarTask() {
    if (!currentIs(bought)) return false;
    (*GameCoinCarTask)->State() = claimed;
    CoinCarRefrushCountDown = world().clocks.device() + CoinCarTimer * minutes;
    return true;
}
