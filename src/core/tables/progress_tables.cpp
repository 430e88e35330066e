/*
 * Loads the tables behind the player's progress: repair prices, markets, popularity levels, and
 * the terms and rewards of buyers' orders. initProgressTables reads each sheet once; the levels
 * are kept both as a list and by number. The A/B group picks the level sheet, so it must be
 * settled before loading. At run time, a level works out from a popularity amount how far the
 * player has come within it.
 */
#include "core/tables/progress_tables.h"
#include "core/tables/loading.h"

TABLE(AllCarPreparingTypeGLDDic);
TABLE(AllCarMarketGLDDic);
TABLE(AllCarPopularityLevelGLDList);
TABLE(AllPopularityLvDic);
TABLE(AllCarOrderTERMSDic);
TABLE(AllCarOrderTERMStarLevelSDic);

// Fixed here rather than read from a sheet: the kinds of terms that each slot can hold. Slots 0
// and 3 have two kinds, the others one.
const GameTables::ByNumber<std::vector<CarTERMSTyp>> GameTables::AllCarTetmsSlot{
    {0, {CarTERMSTyp::Car, CarTERMSTyp::CarLevel}},
    {1, {CarTERMSTyp::Color}},
    {2, {CarTERMSTyp::Property}},
    {3, {CarTERMSTyp::Score, CarTERMSTyp::Refit}},
};

// clang-format off
namespace {
auto readRepairPrices() {
    using Row = CarPreparingTypeGLD;
    auto prices = Sheet("整备内容配置表").read<Row>({"ID"}, {
        {"ID", &Row::CarOpeType, strict},
        {"整备内容", &Row::defaultName},
        {"ID", [](Row& row, const SheetCell& cell) {
            // Relies on the ID target above having run first. A row with ID 0 skips the strict
            // reading of its prices and is erased from the table below.
            if (row.CarOpeType == 0) return;
            for (std::string carClass : {"D", "C", "B", "A", "A+", "S", "S+", "SS", "SS+", "SSS"})
                row.CarLevelPirceDic[carClass] = cell.beside(carClass + "级车整备价格").asStrictFloat();
        }},
    }).by(&Row::CarOpeType);
    prices.erase(0);
    return prices;
}

auto readMarkets() {
    using Row = CarMarketGLD;
    return Sheet("车市解锁").read<Row>({"车市id"}, {
        {"车市id", &Row::ID, strict},
        {"车市名称", &Row::MarketName},
        {"车辆级别", &Row::carLevels},
        {"解锁知名度", &Row::LockPopularityLevel, strict},
        {"消耗现金", &Row::LockMoney, strict},
    }).by(&Row::ID);
}

auto readLevels() {
    using Row = CarPopularityLevelGLD;
    int group = GameData::ABTestGroup();
    // Groups 1 and 2 have level sheets of their own; any other group gets the common one.
    return Sheet(group == 1 ? "知名度等级B" : group == 2 ? "知名度等级C" : "知名度等级").read<Row>({"展示等级文字"}, {
        {"展示等级文字", &Row::Level, strict},
        {"知名度数", &Row::CarPopularity, strict},
        {"升级所需经验", &Row::Delta},
        {"升级现金奖励", &Row::RewardCoin},
        {"门票均价", &Row::MoreGold},
        {"解锁车库车位个数", &Row::BarnPort},
        {"解锁卖车车位个数", &Row::SellPort},
        {"解锁展出车位", &Row::RefitPort},
        {"报废率", &Row::BrokenRate},
        {"单改装件经验", &Row::RewardExp},
        {"悬挂调整价格", &Row::SuspensionCost},
        {"循环订单经验", &Row::DialogExp},
        {"大佬送钱", &Row::GiveCash},
        {"行情奖钱", &Row::PriceOffCash},
        {"行情经验", &Row::PriceOffExp},
        {"库存配件报酬上限", &Row::ShelfPartsCash},
        {"解锁改装件", &Row::RefitType},
        {"R1", [](Row& row, const SheetCell& cell) {
            row.RaceRewards = {cell.asInt(), cell.beside("R2").asInt(), cell.beside("R3").asInt()};
        }},
        {"整备项组合1", [](Row& row, const SheetCell& first) {
            // The sets have no fixed number: the walk goes right from the first one and stops at
            // the first unfilled cell. With three filled cells, a gap and a fourth, only three are
            // taken. A filled column placed directly after the sets would be read as one more.
            for (int column = first.column; first.sheet.isFilled(first.row, column); ++column)
                row.OpeList.push_back(first.sheet.Cell(first.row, column));
        }},
    });
}

auto readOrderTerms() {
    using Row = CarOrderTERMS;
    using enum CarTERMSTyp;
    // Color has no word here and comes only from the default given first.
    const SheetWords<CarTERMSTyp> terms{Color, {{"性能损耗", Property}, {"评分", Score}, {"改装位", Refit}}};
    return Sheet("订单条件").read<Row>({"车辆维度"}, {
        {"车辆维度", &Row::dimension, SheetWords<int>{0, {{"特殊维度", 1}}}},
        {"维度类型", [&](Row& row, const SheetCell& cell) {
            for (auto& word : splitText(cell.text, ',')) row.carOrderTERMSTypes.push_back(terms(word));
        }},
    }).by(&Row::dimension);
}

auto readOrderStars() {
    using Row = CarOrderTERMSStarLevel;
    using enum CarOrderRewardType;
    auto orders = Sheet("订单星级配置表").read<Row>({"订单星级"}, {
        {"订单星级", &Row::StarLevel, strict},
        {"车辆类别", &Row::type, SheetWords<CarTERMSTyp>{CarTERMSTyp::Car, {{"等级", CarTERMSTyp::CarLevel}}}},
        {"车辆类别比重", &Row::typePCT},
        {"知名度经验", &Row::PopularityCount},
        {"金币", &Row::GemCount},
        {"车辆宝箱", &Row::CarBoxCount},
        {"零件宝箱", &Row::RefitBoxCount},
        {"普通维度需求数量", &Row::TERMSCount1},
        {"普通维度比中", &Row::TERMSCount1PCT},
        {"特殊维度需求数量", &Row::TERMSCount2},
        {"特殊维度比重", &Row::TERMSCount2PCT},
    });
    for (auto& [number, order] : orders.rows) {
        order.CarOrderRewardType = {{Poplarity, order.PopularityCount}, {Gem, order.GemCount},
                                    {CarBox, order.CarBoxCount}, {RefitBox, order.RefitBoxCount}};
        // Rewards of 0 or less are dropped: 5 gems and no other count leave the single entry Gem
        // with 5. This must happen before the rows are copied by star level.
        order.CarOrderRewardType.eraseIf([](int amount) { return amount <= 0; });
    }
    return orders.by(&Row::StarLevel);
}
}
// clang-format on

void GameTables::initProgressTables() {
    AllCarPreparingTypeGLDDic = readRepairPrices();
    AllCarMarketGLDDic = readMarkets();
    auto levels = readLevels();
    AllCarPopularityLevelGLDList = levels.list();
    AllPopularityLvDic = levels.by(&CarPopularityLevelGLD::Level);
    AllCarOrderTERMSDic = readOrderTerms();
    AllCarOrderTERMStarLevelSDic = readOrderStars();
}

float CarPopularityLevelGLD::progressAt(double popularity) const {
    // Held between 0 and Delta. For a level that begins at 100 with a Delta of 50, a popularity of
    // 90 gives 0, 130 gives 30 and 200 gives 50.
    return float(std::max(0.0, std::min<double>(popularity - CarPopularity, Delta)));
}

float CarPopularityLevelGLD::shareAt(double popularity) const {
    // A level without a Delta counts as full, which also avoids dividing by zero. In the example
    // above, 130 gives 30 / 50 = 0.6.
    return Delta > 0 ? progressAt(popularity) / float(Delta) : 1;
}
