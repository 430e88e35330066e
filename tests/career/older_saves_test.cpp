// Saves that players made with older builds. The first had neither showroom nor tuning, races, tasks, events or a shop.
#include "core/cars/car_save_data.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "engine/data/files.h"
#include "support/career.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

namespace {
constexpr int lessonsOver = 100000;

struct OlderSave {
    const char* folder;
    DateTime opened;
    int level, cars, orders, gold;
};
void PrintTo(const OlderSave& save, std::ostream* out) { *out << save.folder; }

const OlderSave saves[] = {
    {"firstDay", DateTime::of(2024, 3, 12, 12), 2, 2, 2, 23615},
    {"fourthDay", DateTime::of(2024, 3, 12, 12), 4, 1, 10, 128295},
    // Of a player who has everything: kings, cars on show, a tuned one, and one whose repair is half done.
    {"fifthEvening", DateTime::of(2026, 12, 10, 19), 9, 17, 31, 35116},
};

SavedGame gameOf(const OlderSave& save) {
    SavedGame saved{.files = {}, .clock = save.opened};
    for (auto& file : std::filesystem::directory_iterator(programFolder() + "/../tests/career/saves/" + save.folder)) {
        std::ifstream stream(file.path(), std::ios::binary);
        saved.files[file.path().filename()].assign(std::istreambuf_iterator<char>(stream), {});
    }
    return saved;
}

class SlowOlderSave : public testing::TestWithParam<OlderSave> {};

TEST_P(SlowOlderSave, KeepsAllAndLeadsThroughTheNewRooms) {
    const OlderSave& save = GetParam();
    Career career(1, gameOf(save));
    int level = 0;
    ASSERT_EQ(career.playUntil([&] { return level = Popularity::CarPopularityLevel(); }), "");
    const Holdings& books = career.auditor.holdings();
    EXPECT_EQ(level, save.level);
    EXPECT_EQ(int(books.gold), save.gold);
    EXPECT_EQ(int(books.cars.size()), save.cars);
    EXPECT_EQ(books.orders, save.orders);
    EXPECT_EQ(career.playUntil([&] { return GameData::CurFtueStep >= lessonsOver && career.auditor.sold > 3; }), "");
}

INSTANTIATE_TEST_SUITE_P(All, SlowOlderSave, testing::ValuesIn(saves), testing::PrintToStringParamName());
}
