/*
 * Loads the computer drivers' cars and the levels of the race ladder. Both sheets have a column
 * that is listed twice: first it fills a plain field, then a helper takes more from the same cell
 * or its row. The helper for rewards depends on that order, because it looks at the level's kind,
 * which the entry before it has set.
 */
#include "core/tables/race_tables.h"
#include "core/tables/loading.h"

TABLE(AllAiCarConfigurationDic);
TABLE(AllRaceLevelDic);

static void readCarId(AiCarConfiguration& car, const SheetCell& cell) {
    std::vector<std::string> pieces = splitText(cell.text, '_');
    // The car's number is the third piece of the id, so "AI_2_15" gives 15, and further pieces are
    // ignored. A shorter id is rejected and leaves CarId at 0.
    if (pieces.size() < 3) cell.reject("has no third piece to name its car");
    else car.CarId = cell.holding(pieces[2]).asStrictInt();
}

static void GetRaceLevelRewardList(RaceLevel& level, const SheetCell& cell) {
    // Other kinds of level, and reward levels without a reward word, keep m_RewardData empty, so
    // it must be tested before use.
    if (level.m_RaceLevelType != RaceLevelType::RewardLevel) return;
    const std::string& word = cell.beside("奖励类型_1").text;
    if (word.empty()) return;
    RewardData& reward = level.m_RewardData.emplace();
    // Unlocking a car is no currency, so its word is handled here before currencyWord is asked.
    reward.AssetType = word == "解锁车辆" ? "UnlockCar" : currencyWord(word);
    reward.AssetAmount = cell.beside("奖励数值_1").asInt();
    readRewardCar(reward, cell, "_1");
}

// clang-format off
void GameTables::initAiCars() {
    using Row = AiCarConfiguration;
    AllAiCarConfigurationDic = Sheet("AI车辆表").read<Row>({"AI车辆ID"}, {
        {"AI车辆ID", &Row::Type},
        {"AI车辆ID", readCarId},
        {"车型", &Row::model},
        {"车漆", &Row::paint},
        {"比赛等级", &Row::RaceLevels},
        {"氮气最小值", &Row::NitroTimeMin},
        {"氮气最大值", &Row::NitroTimeMax},
        {"加速最小值", &Row::NitroAddedSpeedMin},
        {"加速最大值", &Row::NitroAddedSpeedMax},
        {"极速最小值", &Row::TopSpeedMin},
        {"极速最大值", &Row::TopSpeedMax},
        {"零百加速最小值", &Row::AccTimeMin},
        {"零百加速最大值", &Row::AccTimeMax},
        {"挡位数量", &Row::GearNum},
        {"最大引擎扭矩", &Row::EngineTorque},
    }).by(&Row::Type);
}

void GameTables::InitRaceLevel() {
    using Row = RaceLevel;
    using enum RaceLevelType;
    const SheetWords<RaceLevelType> kinds{None,
        {{"限制关卡", SpecifyCarLevel}, {"奖励关卡", RewardLevel}, {"无限制关卡", AllCarLevel}}};
    AllRaceLevelDic = Sheet("比赛关卡表").read<Row>({"关卡ID"}, {
        {"关卡ID", &Row::LevelId},
        {"下一关卡ID", &Row::NextLevelId},
        {"关卡显示ID", &Row::ShowLevelId},
        {"解锁等级", &Row::UnlockLevel},
        {"三星时间", &Row::WinTime},
        {"三星金币奖励数量", &Row::GemNum},
        {"比赛圈数", &Row::RaceLap},
        {"关卡类型", &Row::m_RaceLevelType, kinds},
        {"关卡类型", GetRaceLevelRewardList},
        {"关卡限制等级", &Row::SpecifyLevel},
        {"完成关卡圈数", &Row::DriverNumber},
        {"比赛胜利条件()", &Row::WinRank},
        {"关卡难度(额外速度)", &Row::Difficulty},
    }).byUnique(&Row::LevelId);
}
// clang-format on
