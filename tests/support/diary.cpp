/*
 * Keeps a diary of a career by listening to the auditor's money entries and by looking over the
 * game's state every 60th frame. Money entries build the sums per level, while the looks turn
 * whatever has been reached into news, each text once. Since news is added in order of play time,
 * the gaps between its entries can be measured afterwards.
 */
#include "support/diary.h"
#include "core/activities/activities.h"
#include "core/cars/car_save_data.h"
#include "core/cars/king_cars.h"
#include "core/garage/barn.h"
#include "core/garage/showroom.h"
#include "core/market/market_levels.h"
#include "core/messages/messages.h"
#include "core/popularity.h"
#include "core/rewards/goals.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "core/tables/race_tables.h"
#include "core/tasks/tasks.h"
#include "core/zub_keys.h"
#include "debug/trader/wishes.h"
#include "framework/game/game_manager.h"
#include "framework/popups/popup.h"
#include "repair/room.h"
#include "repair/tool.h"
#include <cstdio>

namespace {
constexpr const char* saleOfCar = "卖车收益";

// Levels beyond the last chapter with offers use that chapter's price. Without any market it
// returns 1, so that sums divided by it stay plain amounts.
double firstPriceOf(int level) {
    auto markets = GameData::AllCurGLDDic.find(std::min(level, Wishes::lastChapterWithOffers));
    return markets && !markets->empty() ? markets->front().CurPrice : 1;
}
}

Diary::Diary(Career& career) : career(career) {
    // The diary takes the career's afterFrame for itself, replacing one set before, and must live
    // as long as the career plays.
    career.auditor.booked.add(this, &Diary::book);
    career.afterFrame = [this] {
        if (++frames % 60 == 0) lookAround();
    };
}

void Diary::book(const Money::Entry& entry) {
    if (entry.reason == saleOfCar) sales += entry.change;
    // A new level is noticed at the first entry booked after it. The old sums are printed before
    // level changes, since printSums divides by the old level's price. The entry itself then opens
    // the new level's sums, though a sale is already in the total of levelsReached.
    if (int now = Popularity::CarPopularityLevel(); now != level) {
        if (isLoud) printSums();
        level = now;
        levelsReached.push_back({now, career.secondsPlayed, sales});
        cash.clear();
        coins.clear();
    }
    if (entry.currency == ZubKeys::GemKey) coins[entry.reason] += entry.change;
    // Cash is kept relative to the level's first car, to make levels comparable: 300 earned where
    // that car costs 200 adds 1.5.
    if (entry.currency == ZubKeys::GoldKey) cash[entry.reason] += entry.change / firstPriceOf(level);
}

Diary::LevelReached Diary::wayToNextLevel() const { return {level + 1, career.secondsPlayed, sales}; }

void Diary::note(const std::string& what) {
    // lookAround reports the same facts again and again; only the first time gets through.
    if (!known.insert(what).second) return;
    news.push_back({career.secondsPlayed, world().clocks.device().date(), what});
    if (!isLoud) return;
    std::printf("%s  %6.1f min  %s\n", world().clocks.device().text().c_str(), career.secondsPlayed / 60, what.c_str());
    std::fflush(stdout);
}

void Diary::countRaces() {
    // Both old values are replaced even when no race was run, so the next race is compared with
    // the latest state. A balance going from 3 to 4 is a win, from 3 to 2 a loss. One look adds at
    // most one race.
    int before = std::exchange(racesRun, GameData::CarRaceNum),
        balance = std::exchange(winBalance, GameData::GetWinNums());
    if (racesRun <= before) return;
    Races& level = races[GameData::CurLevelId];
    ++level.run;
    level.won += winBalance > balance;
}

void Diary::lookAround() {
    countRaces();
    auto& popups = ZubDialogManager::existPopupList();
    // Adds one per look, that is per 60 frames. An open popup counts instead of the scene behind
    // it.
    ++seconds[popups.empty() ? sceneName(SceneId(int(GameManager::CurSceneIndex))) : popups.back()->node().name];
    note(formatText("level {0}", Popularity::CarPopularityLevel()));
    for (auto& [number, car] : career.auditor.holdings().cars) note("car " + car.type);
    for (auto& [type, kings] : GameData::AllCarKingGldDic)
        for (const CarKingGld& king : kings)
            if (KingCars::isObtained(king)) note("king car " + king.Key());
    for (auto& [type, level] : GameData::CurCarTypeGldDic)
        if (MarketLevels::IsUnLock(level.LockOrder)) note("market of " + type);
    for (auto& [id, level] : GameData::AllRaceLevelDic) {
        bool isLast = level.NextLevelId == id;  // nothing is reached after it
        // Other levels are over once the player's level id has passed them. The last one names
        // itself as its successor and can't be passed, so its races are counted against its
        // drivers.
        if (isLast ? GameData::levelRaceNum(id) >= level.DriverNumber : id < GameData::GetLevelId())
            note(formatText("end of race {0}", id));
        if (GameData::GetLevelStar(id) > 0) note(formatText("race {0}", id));
    }
    for (int kind = Goals::level; kind < Goals::kinds; ++kind)
        for (auto& [id, goal] : Goals::table(kind))
            if (Goals::isClaimed(goal) || Goals::isClaimable(goal)) note(formatText("goal {0} of kind {1}", id, kind));
    for (auto& achievement : GameData::AllGameAchievementGLDList)
        if (Tasks::isOpenForClaim(achievement) || achievement.State() >= Tasks::claimed)
            note(formatText("achievement {0}", achievement.Id));
    for (auto& port : SellYard::AllCarSellPortDic())
        if (port.State >= ParkingSlot::open) note(formatText("sell place {0}", port.Index + 1));
    for (auto& place : Barn::AllCarBarnPortDic())
        if (place.State >= ParkingSlot::open) note(formatText("barn place {0}", place.Index + 1));
    for (auto& stand : Showroom::AllCarRefitPortDic())
        if (stand.State >= ParkingSlot::open) note(formatText("stand {0}", stand.Index + 1));
    if (Messages::CurMessage) note("chat " + Messages::CurMessage->DialogGroup + " " + Messages::CurRandomLineTag);
    if (auto room = GameRepairRoomManager::Instance; room && room->CurOpeBase)
        note("tool " + nameOf(room->CurOpeBase->SelfOpe->Type));
    if (GameManager::inScene(SceneId::CarsPort)) note("the showroom");
    if (GameManager::inScene(SceneId::CarRace)) note("a race");
    if (GameManager::inScene(SceneId::Repair) && Repair::CurSceneType == Repair::refit) note("tuning");
    for (auto name : {Activities::race, Activities::theme, Activities::refuel, Activities::trophy,
                      Activities::fireworks, Activities::mayDay})
        if (Activities::isRunning(name)) note(std::string("event ") + name);
}

// The stretches before the first news and after the last count too. With news at 100 and 400, from
// 200 until 1000: the first leaves last at 200, the second gives 200, and the rest gives 600,
// which is returned.
double Diary::longestGap(double from, double until) const {
    double last = from, longest = 0;
    for (const News& each : news) {
        if (each.played > until) break;
        // News from before the start gives a negative gap here, which never exceeds longest.
        longest = std::max(longest, each.played - last);
        last = std::max(last, each.played);
    }
    return std::max(longest, until - last);
}

void Diary::printSums() const {
    std::printf("Level %d until %.0f min: %.1f times the price of its first car;", level, career.secondsPlayed / 60,
                career.auditor.holdings().gold / firstPriceOf(level));
    for (auto& [reason, sum] : cash) std::printf(" %s %.2f", reason.c_str(), sum);
    std::printf("\n%.0f coins;", career.auditor.holdings().coins);
    for (auto& [reason, sum] : coins) std::printf(" %s %.0f", reason.c_str(), sum);
    std::printf("\nraces won");
    for (auto& [id, count] : races) std::printf(" %d: %d of %d,", id, count.won, count.run);
    std::printf(" balance %d", winBalance);
    std::printf("\nseconds in");
    for (auto& [place, count] : seconds) std::printf(" %s %d", place.c_str(), count);
    std::puts("");
    std::fflush(stdout);
}

void Diary::printDullDays() const {
    std::printf("Nothing new on");
    // Needs at least one piece of news. The days are dates without a time, so stepping by whole
    // days can match them exactly; the last day is left out because it has news by definition.
    for (DateTime day = news.front().day; day < news.back().day; day = day + days)
        if (!std::ranges::count(news, day, &News::day)) std::printf(" %s", day.text().substr(0, 5).c_str());
    std::puts("");
}
