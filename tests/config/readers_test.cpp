/*
 * Feeds small texts to the readers of tables, languages and settings and checks what comes out,
 * above all for flawed input. The two low-level readers cut text into cells or keys; `Sheet` turns
 * rows into typed records and logs what it cannot use. The tests of languages and settings put
 * files into a fresh game first and then ask for values, since what has been read is remembered
 * until the books are forgotten.
 */
#include "config/global_settings.h"
#include "config/localization.h"
#include "config/platform_config.h"
#include "config/sheet.h"
#include "engine/device/services.h"
#include "engine/ui/texts.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

// `\n`, `\r\n` and a lone `\r` each end a row, and an empty line is a row without cells. A quote
// opens a quoted cell only at the cell's start, so `a"b` keeps its quote. Line breaks inside
// quotes come out as `\r\n`, whatever they were, and a quote that is not closed takes the rest of
// the text.
TEST(Csv, CutsTextIntoCells) {
    const std::pair<const char*, CsvRows> cases[] = {
        {"", {}},
        {"a,,b\na,\r\n,\r\rlast", {{"a", "", "b"}, {"a", ""}, {"", ""}, {}, {"last"}}},
        {"\"x,y\",z\n", {{"x,y", "z"}}},
        {"\"a\"\"b\",a\"b", {{"a\"b", "a\"b"}}},
        {"\"one\ntwo\",z", {{"one\r\ntwo", "z"}}},
        {"\"ab\"cd,e\"", {{"abcd,e"}}},
        {"a,\"open\nrest", {{"a", "open\r\nrest\r\n"}}},
    };
    for (auto& [text, rows] : cases) EXPECT_EQ(CsvParser2::Parse(text), rows) << text;
    // With these settings the third column is cut off, and rows that hold only empty cells are
    // dropped.
    EXPECT_EQ((CsvParser2{true, 2}.parseWithSettings("a,b,c\n,\n\n")), (CsvRows{{"a", "b"}}));
}

// The byte order mark and the `//` line vanish, and a written `\n` becomes a line break. `none=`
// and `=none` are dropped, but `blank=` followed by spaces gives an empty value. Of two equal keys
// the last wins, and only the first `=` divides, so `sum` is `a=b`.
TEST(ByteReader, ReadsKeysAndValues) {
    GameByteReader reader("\xEF\xBB\xBFtitle = Hello\\nWorld\r\n// c = 1\nnone=\n=none\nblank=  \nsum=1\rsum = a=b");
    EXPECT_EQ(reader.ReadDictionary(), (TextTable{{"title", "Hello\nWorld"}, {"blank", ""}, {"sum", "a=b"}}));
}

TEST(ByteReader, ReadsRecordsOverSeveralLines) {
    GameByteReader reader("a,\"b\"\"\nc\"\nd\\ne");
    // Each call takes the next record and a null pointer marks the end. Unlike the parser above,
    // this reader keeps a quoted line break as `\n`.
    EXPECT_EQ((*reader.ReadCSV())[1], "b\"\nc");
    EXPECT_EQ((*reader.ReadCSV())[0], "d\ne");
    EXPECT_EQ(reader.ReadCSV(), nullptr);
}

namespace {
struct Thing {
    int id = 0, size = 0;
    std::string name;
};
// A row whose strict `id` cannot be read is dropped; a bad `size` only leaves the field at 0. Of
// rows with the same id the first stays.
auto readThings() {
    return Sheet("Things")
        .read<Thing>({"id"}, {{"id", &Thing::id, strict}, {"size", &Thing::size}, {"name", &Thing::name}})
        .byUnique(&Thing::id);
}
}

TEST(Sheet, ReportsEachFlawWithItsPlaceAndGoesOn) {
    StoredGame game;
    logs::Capture log;
    // Rows are counted from the header as 1, with empty lines included: `x,20` is row 3 and
    // `2,big` row 5. Ids 1 to 5 remain, and id 1 keeps size 10 because the later `1,30` is
    // refused.
    game.addSheet("Things", "\xEF\xBB\xBFid,size\n1,10\nx,20\n\n2,big\n1,30\n3\n4,\xFF\n5,\"open");
    auto things = readThings();
    EXPECT_EQ(things.size(), 5u);
    EXPECT_EQ(things.at(1).size, 10);
    EXPECT_EQ(things.at(2).size, 0);
    for (auto report :
         {"Things, row 3, column id: \"x\"", "Things, row 5, column size: \"big\"", "Things, row 6: its id",
          "Things 第6行", "Things, line 8: not UTF-8", "Things, row 9: a quote", "Things: 未查找到匹配name"})
        EXPECT_TRUE(log.has(report)) << report << " in\n" << log.text;
}

TEST(Sheet, AMissingOneIsEmpty) {
    StoredGame game;
    logs::Capture log;
    EXPECT_TRUE(readThings().empty());
    EXPECT_TRUE(log.has("[_GLD/Kestovan - Things]"));
}

// Swedish has no table here and falls back to English, while for Chinese the region decides
// between two tables. A key without a text comes back as itself, and the chosen table is stored in
// the preferences.
TEST(Localization, FollowsTheSystemsLanguage) {
    const char* cases[][3] = {{"sv", "SE", "language_en"},
                              {"zh", "CN", "language_zh_hans"},
                              {"zh", "TW", "language_zh_hant"},
                              {"pt", "BR", "language_pt"}};
    for (auto [language, region, table] : cases) {
        StoredGame game;
        game.addFile(std::string(table) + ".txt", "which = this");
        deviceServices().language = language;
        deviceServices().region = region;
        EXPECT_EQ(GameLocalization::Get("which"), "this");
        EXPECT_EQ(GameLocalization::Get("no_such_key"), "no_such_key");
        EXPECT_EQ(texts::of("which"), "this");
        EXPECT_EQ(ZubPlayerPrefs::GetString("Language"), table);
    }
}

// French and German group digits with a no-break space. The time 23:59 shows that a late hour does
// not tip the date into the next day.
TEST(Localization, WritesNumbersAndDaysAsTheLanguageDoes) {
    const char* cases[][3] = {{"en", "1,052,000", "3/5/2024"},
                              {"zh", "1,052,000", "3/5/2024"},
                              {"ja", "1,052,000", "2024年3月5日"},
                              {"fr", "1\u00a0052\u00a0000", "05/03/2024"},
                              {"de", "1\u00a0052\u00a0000", "05.03.2024"}};
    for (auto [language, number, day] : cases) {
        LoadedGame game(language);
        EXPECT_EQ(GameLocalization::number(1'052'000), number);
        EXPECT_EQ(GameLocalization::day(DateTime::of(2024, 3, 5, 23, 59)), day);
    }
}

// Loading still reports success, and the language becomes the one whose table was really used.
TEST(Localization, AMissingTableGivesWayToEnglish) {
    LoadedGame game("de");
    game.addFile("language_en.txt", "which = English");
    EXPECT_TRUE(GameLocalization::LoadDictionary("language_xx"));
    EXPECT_EQ(GameLocalization::Get("which"), "English");
    EXPECT_EQ(GameLocalization::language.get(), "language_en");
}

TEST(GlobalSettingData, TakesTheCommitFromTheBuild) {
    TestGame game;
    game.addFile("commit.txt", "1a2b3c4\n");
    EXPECT_EQ(GlobalSettingData::Instance().CommitId, "1a2b3c4");
}

TEST(PlatformConfig, NamesTemplatesAndTellsWhenItIsMalformed) {
    StoredGame game;
    game.addFile("AppPlatformConfig.json", R"({"SdkConfigDic":{"a":{"Type":110,"Enable":true},"b":{"Type":5}}})");
    auto& services = PlatformConfig::Instance().SdkConfigDic;
    EXPECT_EQ(ExtensionMethods::GetPrefab(services.at("a").Type), "Ads_Prefab");
    EXPECT_EQ(ExtensionMethods::GetPrefab(services.at("b").Type), "");

    // Without this, the settings read above would still be remembered and the broken file would
    // not be looked at.
    game.forgetBooks();
    game.addFile("AppPlatformConfig.json", "{");
    EXPECT_FALSE(PlatformConfig::isReadable());
}
