// No lesson can block the game: the main tutorial is played through every kind of trouble.
#include "core/cars/car_save_data.h"
#include "core/game_data.h"
#include "core/market/market_levels.h"
#include "core/message_item.h"
#include "core/tables/market_tables.h"
#include "support/career.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

namespace {
constexpr int freePlay = 80000, over = 100000;

std::function<bool()> reaches(int step) {
    return [step] { return GameData::CurFtueStep >= step; };
}

/// All in a save that a lesson's next launch may depend on.
std::string stateOfLesson(const Holdings& books) {
    std::string state = formatText("step {0}, {1} Gold, {2} owed, {3} staked, orders", GameData::CurFtueStep.get(),
                                   books.gold, books.owed, books.stake);
    for (auto& order : GameData::MessageItemList) state += " " + order->DialogGroup + (order->IsNew ? " (new)" : "");
    for (auto& [number, car] : GameData::SaveData->AllCarDic) {
        auto done = std::ranges::count_if(car->AllOpeList, [](auto& operation) { return operation->IsFinished; });
        state += formatText(", car {0} with {1} repairs done{2}", number, done, car->InRepair ? " in repair" : "");
    }
    return state;
}

struct Road {
    const char* name;
    int from, goal;
    std::function<void()> prepare;  ///< what the steps before have left
};
void PrintTo(const Road& road, std::ostream* out) { *out << road.name; }

/// The second purchase is for saves of older builds; the third lesson comes with the first visit to a level 2 market.
const Road roads[] = {
    {"firstDay", 0, freePlay, [] {}},
    {"secondPurchase", 40000, freePlay, [] { ZubKeys::SetCurrency(ZubKeys::GoldKey, 50000); }},
    {"fiveStars", freePlay + 1, over,
     [] {
         ZubKeys::SetCurrency(ZubKeys::GoldKey, 90000);
         LoadedGame::reachLevel(2);
         for (auto& level : GameData::AllCurGLDDic.at(1)) MarketLevels::SetNew(level.LockOrder, false);
     }},
};

class SlowLessons : public testing::TestWithParam<Road> {
protected:
    static void start(Career& career) {
        career.atFirstLaunch = [] {
            GameData::CurFtueStep = GetParam().from;
            GetParam().prepare();
        };
    }
};

/// A kill leaves nothing but the files, so each state that they pass through stands for all kills at that time.
TEST_P(SlowLessons, GoOnFromEverySaveThatAKillCanLeave) {
    struct Kill {
        std::string state;
        SavedGame saved;
    };
    std::vector<Kill> kills;
    Career unbroken(1);
    start(unbroken);
    unbroken.afterFrame = [&] {
        std::string state = stateOfLesson(unbroken.auditor.holdings());
        if (kills.empty() || kills.back().state != state) kills.push_back({state, SavedGame::now()});
    };
    ASSERT_EQ(unbroken.playUntil(reaches(GetParam().goal)), "");
    ASSERT_GT(kills.size(), 6u);

    for (const Kill& kill : kills) {
        Career resumed(1, kill.saved);
        EXPECT_EQ(resumed.playUntil(reaches(GetParam().goal)), "") << "killed at " << kill.state;
        EXPECT_LE(resumed.auditor.bought, unbroken.auditor.bought) << "killed at " << kill.state;
    }
}

TEST_P(SlowLessons, EndWhateverGoesWrong) {
    const std::pair<const char*, Career::Troubles> cases[] = {
        {"back keys", {.secondsBetweenBackKeys = 0.7f}}, {"wrong taps", {.mischief = 0.3f}},
        {"a slow machine", {.slowMachine = true}},       {"a wild clock", {.secondsBetweenClockJumps = 15}},
        {"all at once", {0.1f, 5, 60, 40, true}},
    };
    int seed = 0;
    for (auto& [name, troubles] : cases) {
        Career career(++seed);
        start(career);
        career.troubles = troubles;
        EXPECT_EQ(career.playUntil(reaches(GetParam().goal)), "") << "with " << name;
    }
}

INSTANTIATE_TEST_SUITE_P(Slow, SlowLessons, testing::ValuesIn(roads), testing::PrintToStringParamName());
}
