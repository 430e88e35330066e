/*
 * Turns the market's sheets into lookup tables for levels, car conditions, offline income and king
 * cars. InitCurGLD reads each sheet once and indexes its rows by one or more keys;
 * AllCarConfigurationDic must be filled before, because the condition weights are read by car
 * type. A condition row is split into five tables by stars, through which a CarStar later finds
 * its weights, profits and ranges again.
 */
#include "core/tables/market_tables.h"
#include "config/localization.h"
#include "core/cars/part_data.h"
#include "core/cars/special_cars.h"
#include "core/market/market_levels.h"
#include "core/popularity.h"
#include "core/tables/car_tables.h"
#include "core/tables/loading.h"

TABLE(AllCurGLDDic);
TABLE(CurCarTypeGldDic);
TABLE(AllCurGLDOder);
TABLE(AllCarStarGldDic);
TABLE(CarStarLevelWeightDic);
TABLE(CarStarLevelProfitDic);
TABLE(CarStarYearRangeDic);
TABLE(CarStarKmRangeDic);
TABLE(AllCarOfflineGldDic);
TABLE(AllCarKingGldDic);
TABLE(AllCarKingTypeDic);

namespace {
// A condition's whole row while loading. The base is what cars carry, so it is copied out alone
// and the maps and lists stay behind in tables of their own.
struct ConditionRow : CarStar {
    OrderedMap<std::string, int> weights, profits;
    std::vector<int> years, kilometres;
};

void readWeights(ConditionRow& row, const SheetCell& cell) {
    // Asks for the known car types, not for the sheet's columns: a type without a column gets no
    // entry rather than a weight of 0.
    for (auto& [type, model] : GameData::AllCarConfigurationDic)
        if (cell.sheet.hasColumn(type)) row.weights[type] = cell.beside(type).asStrictInt();
}

void readProfits(ConditionRow& row, const SheetCell& cell) {
    constexpr int chapters = 15;
    // The columns Lv1 to Lv15 become the keys "1" to "15": "85%" under Lv3 gives profits["3"] =
    // 85. A further column would not be read.
    for (int chapter = 1; chapter <= chapters; ++chapter) {
        SheetCell percent = cell.beside(formatText("Lv{0}", chapter));
        row.profits[std::to_string(chapter)] = percent.holding(replaceText(percent.text, "%", "")).asStrictInt();
    }
}

/// "[3,8]"
std::vector<int> rangeIn(const SheetCell& cell) {
    std::vector<int> ends;
    // "[3,8]" loses its brackets and is split into {3, 8}. The number and order of the ends are
    // not checked here.
    for (auto& piece : splitText(replaceText(replaceText(cell.text, "[", ""), "]", ""), ','))
        ends.push_back(cell.holding(piece).asStrictInt());
    return ends;
}

// clang-format off
auto readLevels() {
    using Row = CurGLD;
    const SheetWords<int> locks{Row::ByPopularity,
        {{"RV解锁", Row::ByVideo}, {"挑战解锁", Row::ByChallenge}, {"金币解锁", Row::ByGems}}};
    return Sheet(withTestVariant("关卡配置表")).read<Row>({"小关卡", "大关卡"}, {
        {"小关卡", &Row::CurID},
        {"大关卡", &Row::CurGroupID},
        {"关卡价格", &Row::CurPrice},
        {"解锁排序", &Row::LockOrder},
        {"大关名称", &Row::CurGroupName},
        {"小关名称", &Row::CurName},
        {"车型id", &Row::CarTypeID},
        {"解锁方式", &Row::LockType, locks},
        {"解锁消耗", &Row::LockMoney},
    });
}

auto readConditions() {
    using Row = ConditionRow;
    // The star column is listed three times: for the number itself, and as the cell from which
    // readWeights and readProfits reach the rest of the row.
    return Sheet("车况星级").read<Row>({"车况星级"}, {
        {"车况星级", &Row::Star},
        {"利润浮动值", [](Row& row, const SheetCell& cell) {
            row.Profit = cell.holding(replaceText(cell.text, "%", "")).asInt();
        }},
        {"概率权重", &Row::Weight},
        {"车况星级", readWeights},
        {"车况星级", readProfits},
        {"年限", [](Row& row, const SheetCell& cell) { row.years = rangeIn(cell); }},
        {"公里数", [](Row& row, const SheetCell& cell) { row.kilometres = rangeIn(cell); }},
    }).by(&Row::Star);
}

auto readOfflineIncome() {
    using Row = OfflineGld;
    return Sheet("离线收益").read<Row>({"等级"}, {
        {"等级", &Row::Level, strict},
        {"离线分钟收益", &Row::EarnNum},
    }).by(&Row::Level);
}

auto readKingCars() {
    using Row = CarKingGld;
    using enum PartType;
    auto kings = Sheet(withTestVariant("王牌车配置表")).read<Row>({"车辆id", "王牌车id"}, {
        {"车辆id", &Row::CarId},
        {"王牌车id", &Row::TypeId, strict},
        {"王牌车名", &Row::CarName},
        {"车辆说明", &Row::CarDes},
        {"美术文件名", &Row::CarKingFileName},
        {"图标id", &Row::IconPath},
        {"尾翼ID", &Row::WeiYiId},
        {"前唇ID", &Row::QianChunId},
        {"进风口ID", &Row::JinFengId},
        {"车轮ID", &Row::WheelId},
        {"环境球", &Row::Ebv},
        {"材质球", &Row::Material},
        {"解锁条件", &Row::UnlockType},
        {"解锁条件的所需的等级", &Row::UnlockTypeLevel},
        {"解锁需要数量", &Row::UnlockTypeNum, strict},
        {"王牌得分", &Row::UnlockScore},
        {"兑换价格", &Row::UnlockMoney},
        {"合成条件(车型数量)", &Row::NeedCarNum, strict},
    });
    // Needs four columns at once, so it waits until the rows are read, but it must come before
    // they are copied into the tables.
    for (auto& [number, king] : kings.rows) {
        king.RefitPartDic = {{groupKey(Empennage), king.WeiYiId}, {groupKey(FrontBumper), king.QianChunId},
                             {groupKey(Cover), king.JinFengId}, {groupKey(WheelHub), king.WheelId}};
        // A part left blank in the sheet gets no entry, so whoever walks the map meets only named
        // parts.
        king.RefitPartDic.eraseIf([](const std::string& id) { return id.empty(); });
    }
    return kings;
}
// clang-format on

/// Numbers the last row of each car type: by chapter and place from 1, and those outside the chapters after them all.
OrderedMap<int, CurGLD> numberLevels(SheetRecords<CurGLD>& levels) {
    OrderedMap<std::string, CurGLD*> lastOfType;
    // Points into the rows instead of copying them, so that the index set below also reaches the
    // tables built from `levels` later. Earlier rows of a repeated type keep index 0.
    for (auto& row : levels.rows) lastOfType[row.record.CarTypeID] = &row.record;
    std::vector<CurGLD*> sorted;
    for (auto& [type, level] : lastOfType) sorted.push_back(level);
    std::ranges::stable_sort(sorted, {}, [](CurGLD* level) { return std::pair(level->CurGroupID, level->CurID); });

    OrderedMap<int, CurGLD> byIndex;
    // Levels outside the chapters count on from the number of types. With three types at chapter
    // and place (0,1), (1,1) and (1,2), the first gets 4 and the others 1 and 2, so indices can
    // have gaps.
    int lastInside = 0, lastOutside = int(sorted.size());
    for (CurGLD* level : sorted) {
        level->index = level->CurGroupID >= 1 && level->CurID >= 0 ? ++lastInside : ++lastOutside;
        byIndex[level->index] = *level;
    }
    return byIndex;
}

// `part` is a member pointer or a function, as std::invoke takes both. With std::identity and
// CarStar as the value, only the base of the row is copied.
template<class Value> OrderedMap<int, Value> partOf(const OrderedMap<int, ConditionRow>& rows, auto part) {
    OrderedMap<int, Value> parts;
    for (auto& [stars, row] : rows) parts[stars] = std::invoke(part, row);
    return parts;
}

template<class Value> const Value& entryOrEmpty(const OrderedMap<int, Value>& map, int key) {
    // One shared empty value for each type, so that a reference can be returned for a missing key
    // without adding an entry to the table.
    static const Value empty;
    return map.has(key) ? map.at(key) : empty;
}
}

void GameTables::InitCurGLD() {
    auto levels = readLevels();
    // Must come before the two tables below, which would otherwise hold levels without their
    // index.
    AllCurGLDOder = numberLevels(levels);
    AllCurGLDDic = levels.groupedBy(&CurGLD::CurGroupID);
    CurCarTypeGldDic = levels.by(&CurGLD::CarTypeID);

    auto conditions = readConditions();
    AllCarStarGldDic = partOf<CarStar>(conditions, std::identity());
    CarStarLevelWeightDic = partOf<ByText<int>>(conditions, &ConditionRow::weights);
    CarStarLevelProfitDic = partOf<ByText<int>>(conditions, &ConditionRow::profits);
    CarStarYearRangeDic = partOf<std::vector<int>>(conditions, &ConditionRow::years);
    CarStarKmRangeDic = partOf<std::vector<int>>(conditions, &ConditionRow::kilometres);

    AllCarOfflineGldDic = readOfflineIncome();

    auto kings = readKingCars();
    AllCarKingGldDic = kings.groupedBy(&CarKingGld::CarId);
    AllCarKingTypeDic = kings.by(&CarKingGld::Key);
}

bool CurGLD::IsUnlock() const {
    // The chapter's number is also the popularity level it asks for: chapter 3 opens at level 3. A
    // LockType outside the enum stays locked.
    if (LockType == ByPopularity) return Popularity::CarPopularityLevel() >= CurGroupID;
    return LockType >= ByVideo && LockType <= ByGems && MarketLevels::IsUnLock(LockOrder);
}

std::string CurGLD::ChapterName() const { return GameLocalization::Get("txt_name_curgroup_id_" + CarTypeID); }

const OrderedMap<std::string, int>& CarStar::levelWeightDic() const {
    return entryOrEmpty(GameData::CarStarLevelWeightDic, Star);
}
const OrderedMap<std::string, int>& CarStar::levelProfitDic() const {
    return entryOrEmpty(GameData::CarStarLevelProfitDic, Star);
}
const std::vector<int>& CarStar::YearsRange() const { return entryOrEmpty(GameData::CarStarYearRangeDic, Star); }
const std::vector<int>& CarStar::KmRange() const { return entryOrEmpty(GameData::CarStarKmRangeDic, Star); }

const CarKingGld* CarKingGld::find(const std::string& carId, int typeId) {
    // Builds the key with the same Key() that indexed the table, such as "1008000_2", so both
    // change together.
    return GameData::AllCarKingTypeDic.find(CarKingGld{.CarId = carId, .TypeId = typeId}.Key());
}

std::string CarKingGld::GetName() const { return GameLocalization::Get("txt_name_Plomek_id_" + Key()); }
std::string CarKingGld::GetDes() const { return GameLocalization::Get("txt_des_Plomek_id_" + Key()); }

std::vector<std::string> CarKingGld::NeedCarList() const {
    // Two cars are blended from five other types, fixed here and not in the sheet; any other king
    // car needs its own type.
    if (CarId == SpecialCar::conceptCar) return {"1029000", "1030000", "1031000", "1033000", "1032000"};
    if (CarId == SpecialCar::enduranceRacer) return {"1039000", "1040000", "1037000", "1041000", "1038000"};
    return {CarId};
}
