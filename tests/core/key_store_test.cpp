/*
 * Checks the key store and the settings, currencies and save files that rest on it. Values are
 * written through the typed wrappers and read back by raw key, or the other way round, so that
 * both the stored form and the limits show. Where a restart matters, forgetBooks comes between
 * writing and reading, and the later reads depend on what reached the files or the device
 * settings.
 */
#include "core/events.h"
#include "core/money.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

using Prefs = ZubPlayerPrefs;

TEST(KeyStore, KeepsValuesOverARestartAndTellsTheCloudOfEachWrite) {
    StoredGame game;
    Prefs::SetInt("a", 1);
    Living cloud;
    std::vector<std::string> told;
    ZubEvents::SaveDataAc.add(&cloud, [&](auto&, auto& text, auto) { told.push_back(text); });
    Prefs::SetDouble("a", 0.1f);
    Prefs::SetString("name", "水");
    Prefs::SetString("name", "水");

    // SetInt ran before the listener was added, so the three are SetDouble and both SetString
    // calls: writing an equal value is reported too.
    ASSERT_EQ(told.size(), 3u);
    // The float 0.1f widens to a double that prints as 0.100000001490116 with fifteen digits, and
    // reading it back as a float must give exactly 0.1f again. The character outside ASCII is
    // escaped.
    EXPECT_EQ(told.back(), R"({"AllIntDatas":{"a":1},"AllFloatDatas":{"a":0.100000001490116},)"
                           R"("AllStringDatas":{"SaveDataUpdateTime":"03/05/2024 12:00:00","name":"\u6C34"}})");
    EXPECT_EQ(game.savedFile(Prefs::FileName).find("AllIntDatas"), std::string::npos);

    // Stands in for the restart: from here on the values have to come from the saved file.
    game.forgetBooks();
    EXPECT_EQ(Saved<float>("a").get(), 0.1f);
    EXPECT_EQ(Prefs::GetString("name"), "水");
    EXPECT_EQ(Prefs::GetInt("missing", 4), 4);
    EXPECT_FALSE(Prefs::HasKey("missing"));
}

TEST(KeyStore, TakesOverFromTheDeviceSettingsOnReading) {
    StoredGame game;
    Prefs::deviceSettings().setInt("old", 9);
    EXPECT_FALSE(Prefs::HasKey("old"));
    // Reading copies the value into the store, which is why HasKey turns from false to true and
    // stays so after a restart.
    EXPECT_EQ(Prefs::GetInt("old"), 9);
    game.forgetBooks();
    EXPECT_TRUE(Prefs::HasKey("old"));
    Prefs::DeleteKey("old");
    // The default comes back and not 9, so a deleted key must not be taken over from the device
    // settings a second time.
    EXPECT_EQ(Prefs::GetInt("old", -1), -1);
}

TEST(KeyStore, TakesOnlyAnObjectFromTheCloud) {
    StoredGame game;
    Prefs::SetInt("mine", 1);
    for (auto text : {"", "[]", "null", "7", "{\"AllIntDatas\":"}) EXPECT_FALSE(Prefs::ForceInit(text)) << text;
    EXPECT_EQ(Prefs::GetInt("mine"), 1);

    // An accepted object replaces the whole store: "mine" is gone, the entry of the wrong type is
    // dropped and a null section becomes an empty one.
    EXPECT_TRUE(Prefs::ForceInit(R"({"AllIntDatas":{"text":"x","good":2},"AllFloatDatas":null})"));
    EXPECT_EQ(Prefs::GetContentJson(), R"({"AllIntDatas":{"good":2},"AllFloatDatas":{},"AllStringDatas":{}})");
}

TEST(Saves, UnreadableFilesAreKeptAsideUntilAReset) {
    StoredGame game;
    logs::Capture log;
    // The first round leaves cut JSON and the second empty files. Both must end in a new game,
    // with the damaged files set aside under the next free number.
    for (std::string damage : {"{\"cut", ""}) {
        game.forgetBooks();
        for (auto name : {"PlayerDatas.data", "carrecf.rec", "mesrecf.rec"}) savedFiles().write(name, damage);
        GameData::InitGame();
        EXPECT_EQ(GameData::SessionNum, 1);
        EXPECT_EQ(GameData::SaveData->CarNum, 10000);
        EXPECT_EQ(game.savedFile("mesrecf.rec"), "[]");
    }
    for (auto name : {"PlayerDatas.unreadable-1.data", "carrecf.unreadable-1.rec", "mesrecf.unreadable-1.rec"}) {
        // Still the damage of the first round, so the second round did not write over these
        // copies.
        EXPECT_EQ(game.savedFile(name), "{\"cut");
        EXPECT_TRUE(log.has(name));
    }
    EXPECT_TRUE(savedFiles().has("carrecf.unreadable-2.rec"));

    ZubUtility::ClearSavedRecord();
    EXPECT_TRUE(savedFiles().list(".rec").empty() && savedFiles().list(".data").empty());
    EXPECT_FALSE(Prefs::HasKey("GameSessionNum"));
}

TEST(Settings, KeepTheirLimits) {
    LoadedGame game;
    // Each row holds a setting, the value written and the value read back: 9 fireworks become 5
    // and -1 becomes 0, while UnlockedLife is raised from 3 to 10.
    const std::tuple<const Saved<int>&, int, int> cases[] = {
        {GameData::CurFireworks, 9, 5},
        {GameData::CurFireworks, -1, 0},
        {GameData::UnlockedLife, 3, 10},
        {GameData::CurLife, 12, 10},
        {GameData::CurLevel, 0, 1},
        {GameData::CurLevel, 5, 1},
        {GameData::CarBarnLevel, 999, int(GameData::AllCarBarnGldDic.size())}};
    for (auto& [setting, written, stored] : cases) {
        setting = written;
        EXPECT_EQ(setting.get(), stored);
    }
    Prefs::SetInt("EnableBgAudio", 2);
    EXPECT_FALSE(GameData::EnableBgMusic);
}

TEST(Settings, DatesStartOnFirstReadAndSurviveBadText) {
    LoadedGame game;
    DateTime start = game.now;
    EXPECT_EQ(GameData::LifeDateTime.get(), start);
    // 12:00 plus 13 hours is 01:00 on the next day, so Today moves on while the date stored at the
    // first read stays.
    GameData::TimeOffset = 13 * hours;
    EXPECT_EQ(GameData::Today(), DateTime::of(2024, 3, 6));
    EXPECT_EQ(GameData::LifeDateTime.get(), start);

    GameData::OfflineTime = start;
    Prefs::DeleteKey("OfflineTimeSaveKey_1");
    EXPECT_EQ(GameData::OfflineTime.get(), start);
    Prefs::SetString("OfflineTimeSaveKey_1", "yesterday");
    EXPECT_EQ(GameData::OfflineTime.get(), DateTime());
}

TEST(Currencies, AreStoredUnderTheirKeysWithinTheirLimits) {
    LoadedGame game;
    Prefs::SetInt("curLevel", 2);
    ZubKeys::SetCurrency("Gold", -5);
    ZubKeys::SetCurrency("Card5StarCar", "1001000", 2);
    ZubKeys::SetPower("DriveOil", 15);
    // Read by raw key with -1 as the default, which proves that the -5 was stored as 0 and not
    // merely shown so.
    EXPECT_EQ(Prefs::GetDouble("ComCurrencyAm_Gold_1", -1), 0);
    EXPECT_EQ(Prefs::GetDouble("ComCurrencyAm_Card5StarCar_1001000_2"), 2);
    EXPECT_EQ(Prefs::GetInt("ComPowerNumKey_DriveOil"), 10);
    EXPECT_EQ(ZubKeys::GetAllEarnCurrencyKey("Gem"), "AllEarn_Gem_1");
    EXPECT_EQ(ZubKeys::GetCurrencyIcon("Gold", "s"), "Icons/icon_dollar_s");
    EXPECT_EQ(ZubKeys::GetCurrencyName("Nothing"), "Nothing");
}

TEST(Currencies, CountEveryCoinOfAFortuneAndOfItsTotals) {
    LoadedGame game;
    ZubKeys::SetCurrency("Gold", 20'000'000);
    ZubKeys::SetCurrency(ZubKeys::GetAllEarnCurrencyKey("Gold"), 3'000'000'000);
    // A float cannot hold 20,000,001, being above 2^24, and an int cannot hold three billion, so
    // the one added coin would be lost in either. The earned total grows along with the amount.
    Money::add("Gold", 1, Money::unreported);
    game.forgetBooks();
    EXPECT_EQ(ZubKeys::GetCurrency("Gold"), 20'000'001);
    EXPECT_EQ(ZubKeys::GetCurrency(ZubKeys::GetAllEarnCurrencyKey("Gold")), 3'000'000'001);
    Money::add("Gold", 2'200'000'000, Money::unreported);
    // The sum would be 2,220,000,001, but the amount stops at 2^31. The earned total above has
    // already passed that limit.
    EXPECT_EQ(ZubKeys::GetCurrency("Gold"), 2'147'483'648);
}

TEST(Currencies, AreWrittenShort) {
    using Cases = std::vector<std::pair<float, const char*>>;
    // Digits are cut off and not rounded: 12345 gives 12.34K and 999999 stays at 999.99K. Decimals
    // that are both zero vanish, so 1005 gives 1K. Chinese counts in steps of ten thousand.
    const std::pair<const char*, Cases> languages[] = {
        {"en",
         {{-5000, "-5000"},
          {999, "999"},
          {1005, "1K"},
          {1050, "1.05K"},
          {1500, "1.50K"},
          {12345, "12.34K"},
          {999999, "999.99K"},
          {1e6f, "1M"},
          {1234567890.f, "1.23B"}}},
        {"zh", {{9999, "9999"}, {10000, "1万"}, {12345678, "1234.5万"}, {1e8f, "1亿"}, {2.505e24f, "2.50涧"}}},
        {"tw", {{25000, "2.50萬"}}}};
    for (auto& [language, cases] : languages) {
        LoadedGame game(language);
        for (auto [amount, text] : cases) EXPECT_EQ(ZubKeys::GetStringStr(amount), text);
    }
    LoadedGame game;
    EXPECT_EQ(ZubKeys::GetValueFromStr("1.5m"), 1500000);
    EXPECT_EQ(ZubKeys::GetStringStr("1,234,567", 0), "1,234K");
}

TEST(ForeignKeyStore, ADebtReadsAsNothingSoThatThereIsALevel) {
    LoadedGame game;
    // ForceInit stores the -5 without the floor that SetCurrency applies, so the limit has to hold
    // on reading as well.
    ASSERT_TRUE(ZubPlayerPrefs::ForceInit(R"({"AllFloatDatas":{"ComCurrencyAm_Popularity_1":-5.0}})"));
    EXPECT_EQ(ZubKeys::GetCurrency("Popularity"), 0);
    EXPECT_TRUE(GameData::LevelGld());
}
