// What the workshop chooses from: paints, refit parts and sets of repairs.
#include "core/cars/ope_data.h"
#include "core/cars/part_data.h"
#include "core/tables/loading.h"

TABLE(CarColorDic);
// InitColorGld and InitRefitGld both add names here and neither clears it, so reloading one keeps
// what the other added. For a colour found in both sheets, the later write wins.
TABLE(AllCarColorsDic);
TABLE(PartDataGroupDic);
TABLE(PartDataAllDic);
TABLE(OpeGldDic);

const GameTables::ByNumber<std::string> GameTables::PartStarStrDic{
    {0, "E"}, {1, "D"},  {2, "D+"}, {3, "C"},   {4, "C+"},  {5, "B"},   {6, "B+"},
    {7, "A"}, {8, "A+"}, {9, "S"},  {10, "S+"}, {11, "SS"}, {12, "SSS"}};

// The numbers are also column positions: InitRentData looks for group n in column n + 1 of its
// sheet. Renumbering a group here means moving its column there.
const GameTables::ByNumber<std::vector<OpeType>> GameTables::OpeGroupDic{
    {0, {OpeType::Bubble, OpeType::Water}},
    {1, {OpeType::ChangeBumper}},
    {2, {OpeType::SheetMetal}},
    {3, {OpeType::Rust, OpeType::Scratch}},
    {4, {OpeType::ChangeWheel}},
    {5, {OpeType::AddOil}},
    {6, {OpeType::AddElectricity}},
    {7, {OpeType::ChangeAirChip}},
    {8, {OpeType::ChangeOilChip}},
    {9, {OpeType::GlassWater}},
    {10, {OpeType::AntiFreeze}},
    {11, {OpeType::Ignition}},
};

// clang-format off
void GameTables::InitColorGld() {
    struct Row {
        std::string type, name;
        glm::vec4 color;
    };
    auto rows = Sheet("车辆颜色配置表").read<Row>({"颜色值"}, {
        {"车类型id", &Row::type},
        {"颜色值", [](Row& row, const SheetCell& cell) { row.color = cell.asColor(); }},
        {"颜色名", &Row::name},
    });
    CarColorDic.clear();
    for (auto& [number, row] : rows.rows) {
        auto& colors = CarColorDic[row.type];
        // Colours are numbered within their car type, from "1", in sheet order. The third row of a
        // type gets "3" however many rows of other types lie between, and a row inserted before it
        // makes it "4".
        colors[std::to_string(colors.size() + 1)] = row.color;
        AllCarColorsDic[row.color] = row.name;
    }
}

void GameTables::InitRefitGld() {
    using Row = PartData;
    // Makes a cell reader that files the number under the given key, so that the three score
    // columns can share AllScoreDic.
    auto score = [](const char* key) {
        return [key](Row& part, const SheetCell& cell) { part.AllScoreDic[key] = cell.asInt(); };
    };
    auto rows = Sheet(withTestVariant("改装配件配置")).read<Row>({"配件id"}, {
        {"配件id", &Row::Id},
        {"配件组id", [](Row& part, const SheetCell& cell) { part.Type = PartType(part.Group = cell.asInt()); }},
        {"拆解获得", &Row::SplitNum},
        {"配件分类", &Row::PartName},
        {"配件星级", &Row::Star},
        {"排序", &Row::Order},
        {"配件类型", &Row::Tab},
        {"使用icon", [](Row& part, const SheetCell& cell) {
            part.Icon = cell.text;
            // This relies on part.Type, so the 配件组id column must be read before the icon. For
            // paints the same cell is also the colour, and its name and matte flag come from other
            // columns of the row.
            if (part.Type != PartType::Color) return;
            AllCarColorsDic[cell.asColor()] = cell.beside("颜色名").text;
            part.IsAbrazine = isYesWord(cell.beside("是否磨砂").text);
        }},
        {"配件货币类型", &Row::CostType},
        {"配件消耗数量", &Row::CostValue},
        {"加速", score(ZubKeys::AccScore)},
        {"极速", score(ZubKeys::TopSpScore)},
        {"操控", score(ZubKeys::ControlScore)},
        {"声音", &Row::SoundFolder},
    });
    PartDataGroupDic.clear();
    PartDataAllDic.clear();
    for (auto& [number, row] : rows.rows) {
        // One object is shared by both tables, so a change made through one shows in the other. If
        // an id occurs twice, the group keeps both parts while PartDataAllDic keeps the last.
        auto part = std::make_shared<PartData>(std::move(row));
        PartDataGroupDic[part->Group].push_back(part);
        PartDataAllDic[part->Id] = part;
    }
}

void GameTables::InitRentData() {
    Sheet sheet("整备项搭配");
    sheet.firstRow = 2;  // the row below the titles explains the columns
    struct Row {
        std::string name;
        std::vector<int> groups;
    };
    auto rows = sheet.read<Row>({"Type"}, {
        {"Type", &Row::name},
        {"Type", [](Row& set, const SheetCell& cell) {
            // A cell only has to be filled; its content doesn't matter. With columns 1 and 4
            // filled, the set gets groups 0 and 3.
            for (auto& [group, operations] : OpeGroupDic)
                if (cell.sheet.isFilled(cell.row, group + 1)) set.groups.push_back(group);
        }},
    });
    OpeGldDic.clear();
    for (auto& [number, set] : rows.rows) OpeGldDic[set.name] = set.groups;
}
// clang-format on
