/*
 * Fills the tables of car models, wear, unlocks, slots, value ranges, dealers and barn steps from
 * their sheets. Each reader pairs column titles with the fields of a row type, then chooses the
 * table's form: a list, or rows found by a field or by row number. `InitCarConfigurationGLD`
 * stores the results and goes on to the progress tables and the AI cars. The quoted titles and
 * words must match the sheets to the letter.
 */
#include "core/tables/car_tables.h"
#include "config/localization.h"
#include "core/tables/loading.h"

TABLE(AllCarConfigurationDic);
TABLE(AllCarAttritionList);
TABLE(AllCarPopularityList);
TABLE(AllCarSpaceGldList);
TABLE(AllCommonParamDic);
TABLE(AllCarDealerDic);
TABLE(AllCarBarnGldDic);

// clang-format off
namespace {
auto readModels() {
    using Row = CarConfiguration;
    // Fuel has no word among the pairs; it is the value given ahead of them.
    const SheetWords<int> kinds{Row::Fuel, {{"新能源", Row::Electric}, {"人力车", Row::HumanPowered}}};
    auto models = Sheet("车辆基础配置").read<Row>({"车辆基础id", "车辆类型"}, {
        {"车辆基础id", &Row::Type},
        {"车名", &Row::defaultName},
        {"车辆级别", &Row::Level},
        {"基础卖出价格", &Row::Price},
        {"基础扳手获得", &Row::Gem},
        {"单车经验", &Row::ExpNum},
        {"放置收益", &Row::Earnings},
        {"王牌车放置收益", &Row::KingEarnings},
        {"等待时间", &Row::SellTimer},
        {"卖车RV额外奖励", &Row::SellRVAddPrice},
        {"磨砂贴图名", &Row::MetalTex},
        {"车辆类型", &Row::CarType, kinds},
        {"显示极速", &Row::Score_TopSp},
        {"加速", &Row::Score_Acc},
        {"操控", &Row::Score_Control},
        {"氮气", &Row::NitroTime},
        {"挡位数量", &Row::GearNum},
        {"游戏极速", &Row::TopSpeed},
        {"最大引擎扭矩", &Row::EngineTorque},
        {"车重kg", &Row::BodyWeight},
        {"加速(0-100)s", &Row::AccTime},
        {"轮胎编号", &Row::DefaultWheel},
        {"发动机", &Row::DefaultEngine},
    });
    // These fields have no column of their own and are derived once the rows are read. A later
    // change to a score does not reach its copies here.
    for (auto& [number, model] : models.rows) {
        // The speed shown comes from the score column; `TopSpeed`, from another column, is a
        // separate value.
        model.TopShowSpeed = model.Score_TopSp;
        model.NitroAddedSpeed = model.Score_Acc;
        // Hundredths of the nitro time: 2.5 gives 250.
        model.Score_Nitro = truncateToInt(model.NitroTime * 100);
        model.ScoreDic = {{ZubKeys::AccScore, model.Score_Acc},
                          {ZubKeys::TopSpScore, model.Score_TopSp},
                          {ZubKeys::ControlScore, model.Score_Control}};
    }
    return models.by(&Row::Type);
}

auto readWear() {
    using Row = CarAttrition;
    return Sheet("性能损耗").read<Row>({"性能损耗"}, {
        {"性能损耗", &Row::attrition, strict},
        {"权重", &Row::weight},
        {"年限", &Row::years},
        {"公里数", &Row::mileage},
        {"成交率调整", &Row::DealRate},
    }).list();
}

auto readUnlocks() {
    using Row = CarPopularity;
    return Sheet("知名度解锁车辆配置").read<Row>({"知名度"}, {
        {"知名度", &Row::Popularity, strict},
        {"车辆解锁内容", &Row::lockType},
    }).by(&Row::Popularity);
}

// The rows stay a list, since `Index` starts again in each kind and cannot be a key by itself.
// `allOfKind` picks out one kind.
auto readSlots() {
    using Row = CarSpaceGld;
    using enum CarSpaceType;
    return Sheet(withTestVariant("车位配置表")).read<Row>({"车库车位"}, {
        {"车库车位", &Row::Index, strict},
        {"是否解锁", &Row::UnLock, isYesWord},
        {"解锁等级", &Row::Popularity},
        {"解锁货币", &Row::MoneyType, currencyWord},
        {"货币条件", &Row::Money},
        {"解锁货币2", &Row::MoneyType2, currencyWord},
        {"货币条件2", &Row::Money2},
        {"车位类型", &Row::carSpaceType, SheetWords<CarSpaceType>{Barn, {{"出售", Sell}, {"展厅", Show}}}},
    }).list();
}

auto readRanges() {
    using Row = CommonConfigGld;
    using enum CommonParamType;
    // Each `CommonParamType` has its word here. A new one needs a pair too, or no row of the sheet
    // can be read as it.
    const SheetWords<CommonParamType> names{BuyCarPriceRange, {
        {"收车价格波动范围", BuyCarPriceRange},
        {"卖车价格波动范围", SellCarPriceRange},
        {"卖车扳手波动范围", SellCarGemRange},
        {"卖车知名度波动范围", SellCarGemPopularityRange},
        {"泡沫卖价扣除", SellCarFrothPrice},
        {"冲洗卖价扣除", SellCarWashPrice},
        {"除锈卖价扣除", SellCarRustPrice},
        {"补漆卖价扣除", SellCarClssingPrice},
        {"机油卖价扣除", SellCarOilPrice},
        {"钣金卖价扣除", SellCarPlatePrice},
        {"电瓶卖价扣除", SellCarBatteryPrice},
        {"车辆收车价格系数", BuyCarPrice},
        {"车辆卖车价格系数", SellCarPrice},
        {"性能指数波动", PropertyRange},
        {"改装车卖车价格系数", RefitCarPrice},
        {"刷新出现精品车的次数", RefrushCarCount},
        {"未整备卖车价格系数", NoRepairPriceRange},
        {"整备系数波动", RepairCoefficientRange},
        {"顾客出价系数", BidCoefficientRange},
    }};
    return Sheet("杂项配置表").read<Row>({"功能名称"}, {
        {"功能名称", &Row::Type, names},
        {"配置项1", &Row::minValue},
        {"配置项2", &Row::maxValue},
    }).by(&Row::Type);
}

auto readDealers() {
    using Row = CarDealer;
    return Sheet("买车人物对话").read<Row>({"id"}, {
        {"id", &Row::Id, strict},
        {"立绘资源", &Row::IconPath},
    }).byUnique(&Row::Id);
}

// Found by row number and not by `Seat`, so a row inserted into the sheet renumbers the steps
// after it.
auto readBarnSteps() {
    using Row = CarBarnGld;
    return Sheet("车库升级").read<Row>({"车库容量"}, {
        {"车库容量", &Row::Seat, strict},
        {"知名度要求", &Row::Popularity, strict},
        {"现金要求", &Row::NeedMoney, strict},
    }).byRowNumber();
}
}
// clang-format on

void GameTables::InitCarConfigurationGLD() {
    // Each table is replaced as a whole, so a second call leaves no rows of the first.
    AllCarConfigurationDic = readModels();
    AllCarAttritionList = readWear();
    AllCarPopularityList = readUnlocks();
    AllCarSpaceGldList = readSlots();
    AllCommonParamDic = readRanges();
    AllCarDealerDic = readDealers();
    AllCarBarnGldDic = readBarnSteps();
    // These two run last and so can already use the tables above.
    initProgressTables();
    initAiCars();
}

// The path is a localized pattern that `Level` fills in, so it can differ by language.
std::string CarConfiguration::GetLevelSpritePath() const {
    return formatText(GameLocalization::Get("image_carlevel_icon"), Level);
}

// Weighs control by 1.5, acceleration by 2 and top speed by 3, and rounds up; nitro does not
// count. Scores of 101, 50 and 300 give 151.5 + 100 + 900 = 1151.5, so 1152.
int CarConfiguration::GetTotalScore() const {
    return truncateToInt(std::ceil(float(Score_Control) * 1.5f + float(Score_Acc) * 2 + float(Score_TopSp) * 3));
}

// A text that does not parse as a number counts as 0.
float CarAttrition::GetPriceRange() const { return parseFloat(SellCarPriceRange).value_or(0); }

std::vector<CarSpaceGld> CarSpaceGld::allOfKind(CarSpaceType kind) {
    // A copy, because the erasing and sorting below must leave the shared table as it is. Changes
    // a caller makes to the result do not reach the table either.
    std::vector<CarSpaceGld> rows = GameData::AllCarSpaceGldList;
    std::erase_if(rows, [kind](const CarSpaceGld& row) { return row.carSpaceType != kind; });
    // Rows of equal `Index` keep their order from the table.
    std::ranges::stable_sort(rows, {}, &CarSpaceGld::Index);
    return rows;
}
