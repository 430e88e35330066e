/*
 * Loads the conversations in the player's language, and with them the people, the rewards and the
 * list of repeated dialogs. Each script sheet mixes heads, lines and random variants; `addScript`
 * sorts its rows into three tables by id. `InitDialogGld` empties those three, adds the scripts
 * one after another, replaces the other tables and only then opens the saved orders. The texts are
 * chosen while loading, so another language needs another load.
 */
#include "core/tables/dialog_tables.h"
#include "config/localization.h"
#include "core/tables/loading.h"

TABLE(DialogGroupDic);
TABLE(DialogLineDic);
TABLE(RandomLineDic);
TABLE(CustomerDataDic);
TABLE(DialogRewardDic);
TABLE(RandomDialogList);

namespace {
// Simplified Chinese has the sheets without an ending, and a language not listed reads the English
// ones. In Korean, "故事对话" becomes "故事对话_ko".
std::string languageEnding() {
    using enum GameLanguage;
    static const OrderedMap<GameLanguage, std::string> endings{
        {ChineseSimplified, ""}, {ChineseTraditional, "_zht"}, {Korean, "_ko"}, {French, "_fr"}, {German, "_de"},
        {Spanish, "_es"},        {Portuguese, "_pt"}};
    return endings.valueOr(GameLocalization::gameLanguage, "_en");
}

/// A row of a dialog sheet is a line, or the head of a conversation, which gives some columns another meaning.
struct ScriptRow : DialogLine {
    bool isHead = false;
    std::vector<std::string> roles;
    // Read from the columns that hold the targets of choices 1 and 2 in an ordinary line; they
    // have meaning only in a head.
    std::string firstLine, firstLineAfterJob;
};

// Copies `line.Id` into each choice, so the id must be in place by then; `readScript` lists its
// column first.
void readChoices(ScriptRow& line, const SheetCell& cell) {
    static const char* const titles[][3] = {{"选项1", "选项1跳转id", "参考文本1"},
                                            {"选项2", "选项2跳转id", "参考文本2"},
                                            {"选项3", "选项3跳转id", "参考文本3"}};
    int choices = cell.sheet.findColumn("选项3", 0) > 0 ? 3 : 2;
    // A choice without a kind is skipped, and `Order` counts only those kept: with choices 1 and 3
    // filled, they get 0 and 1, and their ids end in "_0" and "_1".
    for (auto& [kind, target, text] : std::span(titles, choices))
        if (const std::string& type = cell.beside(kind).text; !type.empty())
            line.SelectList.push_back(
                {type, line.Id, cell.beside(target).text, cell.beside(text).text, int(line.SelectList.size())});
}

/// Ids in brackets are the writers' remarks, and "EOF" ends what the game reads.
void dropRemarks(Sheet& sheet) {
    int idColumn = sheet.column("对话id");
    // Rows with remarks are emptied but not removed, so the rows after them keep their numbers.
    // "EOF" lowers `endRow`, which ends this loop as well.
    for (int row = sheet.firstRow; row < sheet.endRow; ++row) {
        if (!sheet.isFilled(row, idColumn)) continue;
        if (sheet.Cell(row, idColumn).starts_with("EOF")) sheet.endRow = row;
        else if (sheet.Cell(row, idColumn).starts_with('[')) sheet.All[row].clear();
    }
}

// clang-format off
auto readScript(const std::string& name) {
    using Row = ScriptRow;
    using enum DialogType;
    // `CreateCar` and `CostCurrency` have no word here. The word that marks a head is missing too,
    // as it goes into `isHead` and a head's `Type` is not used.
    const SheetWords<DialogType> kinds{ShowText, {
        {"对话", ShowText},
        {"车辆图片", ShowCarTexture},
        {"车辆3D展示", ShowCarModel},
        {"指定图片", ShowSpeTexture},
        {"检测列表", CheckList},
        {"改装列表", RefitList},
        {"展示选项", ShowSelection},
        {"改装结果判定", RefitResult},
        {"随机文本", RandomTxt},
        {"接受", EndReceive},
        {"拒绝", EndRefuse},
        {"顾客红包", RedPack},
        {"错误弹窗", WrongPop},
        {"正确弹窗", RightPop},
        {"错误答案", WrongAnswer},
        {"正确答案", RightAnswer},
        {"回答加分", AddScore},
        {"回答扣分", SubScore},
        {"检查积分", CheckScore},
    }};
    Sheet sheet(name + languageEnding());
    // Must come before the reading, which would otherwise take remarks and the rows from "EOF" on
    // for lines.
    dropRemarks(sheet);
    return sheet.read<Row>({"对话id"}, {
        {"对话id", &Row::Id},
        {"组", &Row::Tag},
        {"顺序", &Row::roles},
        {"对话类型", &Row::Type, kinds},
        {"对话类型", &Row::isHead, [](const std::string& word) { return word == "归属组名"; }},
        {"角色", &Row::Role},
        {"对话内容", &Row::DialogTxt},
        {"内容Key", &Row::RandomTxt},
        {"选项1", readChoices},
        {"选项1跳转id", &Row::firstLine},
        {"选项2跳转id", &Row::firstLineAfterJob},
    });
}

auto readCustomers() {
    using Row = CustomerData;
    return Sheet("对话人物表").read<Row>({"id"}, {
        {"id", &Row::Id},
        {"名字", &Row::Name},
        {"性别", &Row::IsMale, [](const std::string& word) { return word == "男"; }},
        {"可随机组", &Row::Group},
        {"简介", &Row::DesTxt},
        {"所属车辆", &Row::Car},
    }).by(&Row::Id);
}

auto readRewards() {
    struct Row {
        std::string id;
        int gold, popularity, boxes;
    };
    auto rows = Sheet("对话总表").read<Row>({"对话ID"}, {
        {"对话ID", &Row::id},
        {"钱", &Row::gold},
        {"等级经验", &Row::popularity},
        {"零件宝箱", &Row::boxes},
    });
    decltype(GameTables::DialogRewardDic) rewards;
    for (auto& [number, row] : rows.rows) {
        // A later row with the same id replaces the earlier one.
        rewards[row.id] = {{ZubKeys::GoldKey, row.gold}, {ZubKeys::PopKey, row.popularity}, {ZubKeys::BoxKey, row.boxes}};
        // Only real rewards stay: 500 gold, 0 popularity and 1 box leave two entries. An id
        // without any reward keeps an empty entry.
        rewards[row.id].eraseIf([](int amount) { return amount <= 0; });
    }
    return rewards;
}

auto readRepeatedDialogs() {
    return Sheet("循环对话配置").read<std::string>({"对话ID", "生成顺序"}, {
        {"对话ID", [](std::string& id, const SheetCell& cell) { id = cell.text; }},
    }).list();
}
// clang-format on

void addScript(const std::string& name, bool isStory) {
    for (auto& [number, row] : readScript(name).rows) {
        // A copy, since the row's own strings move into the table. Only the `DialogLine` part of
        // the row is kept there.
        const std::string id = row.Id;
        // Heads are sorted out first, whatever their `Type`. Random rows that share an id gather
        // as variants, while a repeated id among heads or lines replaces the earlier entry, even
        // one from another script.
        if (row.isHead)
            GameTables::DialogGroupDic[id] = {id,        row.Tag, row.firstLine, row.firstLineAfterJob, row.DialogTxt,
                                              row.roles, isStory};
        else if (row.Type == DialogType::RandomTxt) GameTables::RandomLineDic[id].push_back(std::move(row));
        else GameTables::DialogLineDic[id] = std::move(row);
    }
}
}

void GameTables::InitDialogGld() {
    // `addScript` only adds: without the clearing, a second load would double the random variants
    // and keep lines of the former language.
    DialogGroupDic.clear();
    DialogLineDic.clear();
    RandomLineDic.clear();
    addScript("循环对话", false);
    addScript("故事对话", true);
    addScript("问答对话", false);
    CustomerDataDic = readCustomers();
    DialogRewardDic = readRewards();
    RandomDialogList = readRepeatedDialogs();
    initOrderTables();
    GameData::initMessageRecord();  // last: it checks the saved orders against these tables
}

// The name comes from the localized texts by id, not from the sheet's `Name`.
std::string CustomerData::GetName() const { return GameLocalization::Get("txt_role_name_" + Id); }

const CustomerData* DialogLine::GetRoleData(const OrderedMap<std::string, std::string>& pDic) const {
    // Customer and Lumbra roles are placeholders that the order's cast turns into a person's id;
    // one the cast lacks is looked up as it stands. Any other role is taken for an id already.
    bool isCast = std::ranges::count(ZubKeys::Role_Customer, Role) || std::ranges::count(ZubKeys::Role_Lumbra, Role);
    return GameData::CustomerDataDic.find(isCast ? pDic.valueOr(Role, Role) : Role);
}
