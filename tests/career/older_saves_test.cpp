// Saves that players made with the first build, which had neither showroom nor tuning, races, tasks, events or a shop.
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
    int level, cars, orders, gold;
};
void PrintTo(const OlderSave& save, std::ostream* out) { *out << save.folder; }

const OlderSave saves[] = {{"firstDay", 2, 2, 2, 23615}, {"fourthDay", 4, 1, 10, 128295}};

SavedGame savedIn(const std::string& folder) {
    SavedGame saved{.files = {}, .clock = DateTime::of(2024, 3, 12, 12)};
    for (auto& file : std::filesystem::directory_iterator(programFolder() + "/older-saves/" + folder)) {
        std::ifstream stream(file.path(), std::ios::binary);
        saved.files[file.path().filename()].assign(std::istreambuf_iterator<char>(stream), {});
    }
    return saved;
}

class SlowOlderSave : public testing::TestWithParam<OlderSave> {};

TEST_P(SlowOlderSave, KeepsAllAndLeadsThroughTheNewRooms) {
    const OlderSave& save = GetParam();
    Career career(1, savedIn(save.folder));
    int level = 0;
    ASSERT_EQ(career.playUntil([&] { return level = Popularity::CarPopularityLevel(); }), "");
    const Holdings& books = career.auditor.holdings();
    EXPECT_EQ(level, save.level);
    EXPECT_EQ(int(books.gold), save.gold);
    EXPECT_EQ(int(books.cars.size()), save.cars);
    EXPECT_EQ(books.orders, save.orders);
    EXPECT_EQ(career.playUntil([&] { return GameData::CurFtueStep >= lessonsOver && career.auditor.sold > 3; }), "");
}

INSTANTIATE_TEST_SUITE_P(All, SlowOlderSave, testing::ValuesIn(saves));
}
