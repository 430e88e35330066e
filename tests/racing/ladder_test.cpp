/*
 * Checks the rules around a race through the game's own tables and saved values: stars and their
 * rewards, the drawing of opponents, the ladder's nodes and prizes, and the choice of cars. Apart
 * from the star table, the tests first make a LoadedGame, because the tables and the save are
 * global and are written to directly. They then call Races, Ladder or drawOpponents and compare
 * the stored state. The two SlowRaces tests run many simulated races through RaceTrial and judge
 * sums and means, not single results.
 */
#include "core/cars/car_save_data.h"
#include "core/cars/king_cars.h"
#include "core/market/market_levels.h"
#include "core/messages/messages.h"
#include "core/racing/races.h"
#include "core/tables/car_tables.h"
#include "core/tables/market_tables.h"
#include "core/zub_keys.h"
#include "debug/race_trial.h"
#include "racing/drive/entrants.h"
#include "racing/lobby/ladder.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>
#include <set>

namespace {
const RaceLevel& level(int id) { return GameData::AllRaceLevelDic.at(id); }

// Returns the first row in table order whose prize is of this kind. A king below -1 accepts any
// Order, while -1 itself must match, so levelWith("Car", -1) differs from levelWith("Car").
// Callers may dereference m_RewardData, as rows without one are skipped; finding nothing throws.
const RaceLevel& levelWith(const std::string& kind, int king = -2) {
    for (auto& [id, row] : GameData::AllRaceLevelDic)
        if (row.m_RewardData && row.m_RewardData->AssetType == kind && (king < -1 || row.m_RewardData->Order == king))
            return row;
    throw std::logic_error("no level pays " + kind);
}

int queued(const std::string& story) { return int(std::ranges::count(Messages::queuedMessages(), story)); }
}

TEST(RaceResults, StarsGoByPlaceAndTime) {
    // The time limit has a small tolerance: 60.0035 s still earns three stars, 60.01 s earns two.
    // Time counts for the winner alone, so third place after 999 s keeps its one star, and fourth
    // place gets none however fast.
    RaceLevel sixty{.WinTime = 60};
    for (auto [rank, seconds, stars] :
         {std::tuple{1, 60.0f, 3}, {1, 60.0035f, 3}, {1, 60.01f, 2}, {2, 1, 1}, {3, 999, 1}, {4, 1, 0}})
        EXPECT_EQ(Races::starsFor(rank, seconds, sixty), stars) << rank << " in " << seconds;
}

TEST(RaceResults, AWonPartCanBeFitted) {
    LoadedGame game;
    // One roll shows one part, so many are drawn to meet an unsuitable one if it can come up.
    for (int race = 0; race < 100; ++race) {
        std::string part = Races::rollStarRewards(level(0))[1].AssetId;
        ASSERT_TRUE(GameData::PartDataAllDic.at(part)->isTuningPart()) << part;
    }
}

TEST(RaceResults, StoriesComeOnceAndAFirstRaceStartsTheFuel) {
    LoadedGame game;
    game.reachLevel(12);
    Races::orderPlainRace(game.newCar());
    // These are the counts after each of three races. S_Race is queued by the first, S_Buy_Jesko
    // by the second, and the third adds neither.
    for (int jeskoStories : {0, 1, 1}) {
        Races::UpdateRaceData(4, 0);
        EXPECT_EQ(std::pair(queued("S_Race"), queued("S_Buy_Jesko")), std::pair(1, jeskoStories));
    }
    EXPECT_EQ(GameData::CarRaceNum, 3);
    EXPECT_EQ(GameData::Ftue_CarRace, 10);
    EXPECT_EQ(ZubKeys::GetPowerDateTime("DriveOil"), game.now);
}

TEST(RaceField, OpponentsRepeatInOrderAndNoFaceOrNameDoes) {
    LoadedGame game;
    for (auto& [type, model] : GameData::AllCarConfigurationDic)
        for (bool challenge : {false, true}) {
            // The set starts with the player's own portrait, so a rival wearing it fails the
            // insert just like a repeated face.
            std::set<std::string> names, faces{"role/" + GameData::PlayerAvatar.get()};
            for (const Entrant& rival : drawOpponents(*game.newCar(type), 5, challenge)) {
                EXPECT_TRUE(names.insert(rival.details.racerName).second &&
                            faces.insert(rival.details.AvatarSprite).second);
                EXPECT_TRUE(sprites::find(rival.details.AvatarSprite) && sprites::find(rival.details.CarSprite))
                    << type;
                EXPECT_EQ(rival.paint.empty(), challenge);
                EXPECT_TRUE(!challenge || rival.car->configuration().Level == model.Level) << type;
            }
        }
    auto field = drawOpponents(*game.newCar("1032000"), 5, true);
    // The search starts behind the first entrant, which would otherwise find itself. The repeated
    // model must carry colour 2 where the first has 1, so the two can be told apart.
    auto again =
        std::ranges::find(field.begin() + 1, field.end(), field[0].car->Type, [](auto& e) { return e.car->Type; });
    ASSERT_NE(again, field.end());
    EXPECT_EQ(std::pair(field[0].car->ColorIndex, again->car->ColorIndex), std::pair(1, 2));

    // With no rivals left in the table, five must still line up.
    GameData::AllAiCarConfigurationDic.clear();
    EXPECT_EQ(drawOpponents(*game.newCar(), 5, false).size(), 5u);
}

TEST(RaceLadderRules, NodesOpenByWinsAndByPopularity) {
    LoadedGame game;
    game.reachLevel(4);
    // Integer division gives levels 0 to 3 an UnlockLevel of 3, levels 4 to 7 one of 4, and levels
    // 8 and 9 one of 5, just above the player's 4.
    for (int id = 0; id <= 9; ++id) GameData::AllRaceLevelDic.at(id).UnlockLevel = 3 + id / 4;
    std::string states;
    GameData::UpdateGetLevelReward(1);
    // One digit per level, so the position in the string is the id: levels 3, 5 and 6 give 2, and
    // 7 to 9 give 0.
    for (int id = 0; id <= 9; ++id) states += std::to_string(Ladder::stateOf(level(id), 6));
    EXPECT_EQ(states, "1112122000");
    EXPECT_EQ(Ladder::stateOf(level(8), 10), Ladder::locked) << "it asks for level 5";
    EXPECT_TRUE(Ladder::wasJustOpened(level(5), 6) && Ladder::wasJustOpened(level(6), 6));
    EXPECT_FALSE(Ladder::wasJustOpened(level(4), 6));
}

TEST(RaceLadderRules, ALevelThatAsksForFewerWinsThanWereCountedIsPassed) {
    LoadedGame game;
    GameData::UpdateLevelId(0, 10);
    // One win short stays at 10. One win too many must move on as well, which a test for the exact
    // number would miss, and it lands on 12, not 11.
    for (auto [wins, reached] : {std::pair(level(10).DriverNumber - 1, 10), {level(10).DriverNumber + 1, 12}}) {
        GameData::levelRaceNum(10) = wins;
        Ladder::passWonLevel();
        EXPECT_EQ(GameData::GetLevelId(), reached);
    }
}

TEST(RaceLadderRules, EachPrizeIsGivenOnceAndNotWhatThePlayerHas) {
    LoadedGame game;
    game.reachLevel(13);
    Living marketKey;
    int newsForMarket = 0;
    MarketLevels::RedPointAc.add(&marketKey, [&] { ++newsForMarket; });
    // The second round claims the same five prizes again, and none of the amounts and counts below
    // may grow from it.
    for (int round = 0; round < 2; ++round)
        for (auto* row : {&levelWith("CardRepair"), &levelWith("Card5StarCar"), &levelWith("UnlockCar"),
                          &levelWith("Car", -1), &levelWith("Car", 102)})
            Ladder::claimPrize(*row);
    EXPECT_EQ(ZubKeys::GetCurrency("CardRepair"), levelWith("CardRepair").m_RewardData->AssetAmount);
    const RewardData& starCard = *levelWith("Card5StarCar").m_RewardData;
    EXPECT_EQ(ZubKeys::GetCurrency("Card5StarCar", starCard.AssetId), starCard.AssetAmount);
    EXPECT_TRUE(
        MarketLevels::IsUnLock(GameData::CurCarTypeGldDic.at(levelWith("UnlockCar").m_RewardData->AssetId).LockOrder));
    EXPECT_EQ(newsForMarket, 1);
    EXPECT_EQ(GameData::SaveData->AllCarDic.size(), 2u);
    EXPECT_EQ(KingCars::GetCarKingState("1042000", 102), 1);
    EXPECT_EQ(queued("S_Final_Challenge"), 1);

    for (auto* row : {&levelWith("UnlockCar"), &levelWith("Car", 102)}) {
        // Wiping the stored claim leaves just the player's possessions to answer, and they alone
        // must keep the prize from being offered again.
        Saved<int>{formatText("Race_Level_Reward_{0}", row->LevelId)} = 0;
        EXPECT_FALSE(Ladder::offersPrize(*row));
    }
}

TEST(RaceLadderRules, OnlyCleanFiveStarCarsRaceThoseOfTheClassFirst) {
    LoadedGame game;
    for (auto type : {"1005000", "1022000", "1017000", "1034000"}) game.ownCar(type, 5);
    // Neither copy of 1011000 may be listed: one has four stars, the other five but with the last
    // argument set.
    game.ownCar("1011000", 4);
    game.ownCar("1011000", 5, true);
    auto listFor = [](const std::string& carClass) {
        std::string types;
        for (auto& car : Ladder::eligibleCars(carClass)) types += car->Type + " ";
        return types;
    };
    EXPECT_EQ(listFor(""), "1022000 1017000 1005000 ");
    // Naming a class moves its cars to the front and keeps their order among themselves; 1022000
    // is moved back, not dropped.
    EXPECT_EQ(listFor("B"), "1017000 1005000 1022000 ");
    EXPECT_EQ(Ladder::marketFor("B")->CarTypeID, "1005000");
}

TEST(SlowRaces, AreWonOftenEnoughAndHardlyEverAlone) {
    LoadedGame game;
    RaceTrial trial;
    using Result = RaceTrial::Result;
    for (auto [skill, fewest, most] :
         {std::tuple("beginner", 0.4f, 0.65f), {"average", 0.55f, 0.8f}, {"good", 0.7f, 0.92f}})
        for (int oldBalance : {0, 40}) {
            Result all;
            // Results are added up over the whole climb before the means are taken, so one hard
            // level may lie outside the limits. Unfinished races are checked level by level.
            for (auto& [id, result] : trial.climb(skill, 2, oldBalance)) {
                EXPECT_EQ(result.unfinished, 0) << id;
                for (auto part : {&Result::races, &Result::first, &Result::near}) all.*part += result.*part;
            }
            EXPECT_GT(all.mean(&Result::first), fewest) << skill;
            EXPECT_LT(all.mean(&Result::first), most) << skill;
            EXPECT_GT(all.mean(&Result::near), 0.45f) << skill;
        }
}

TEST(SlowRaces, PartsHelpAgainstRivalsOfTheSameStrength) {
    using enum RaceTrial::Tuning;
    LoadedGame game;
    RaceTrial trial;
    // Wins are summed over all race levels and just the totals compared, since chance may favour
    // the bare car on a single level.
    std::map<RaceTrial::Tuning, float> firstPlaces;
    for (auto& [id, row] : GameData::AllRaceLevelDic)
        for (auto tuning : {bare, full})
            if (Ladder::isRace(row))
                firstPlaces[tuning] += trial.run({&row, trial.carFor(row, true, tuning)}, 12).first;
    EXPECT_GT(firstPlaces[full], firstPlaces[bare]);
}
