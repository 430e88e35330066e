#include "config/localization.h"
#include "config/platform_config.h"
#include "core/game_config.h"
#include "core/tables/dialog_tables.h"
#include "core/tables/reward_tables.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

TEST(ShippedSheets, LoadWithoutAComplaintInEveryLanguage) {
    for (std::string language : {"en", "zh", "tw", "ja", "ko", "ru", "fr", "it", "de", "es", "pt"}) {
        std::string complaints;
        logs::Hook hook([&](const logs::Line& line) {
            if (line.level != logs::Level::info) complaints += line.text + "\n";
        });
        LoadedGame game(language);
        GameData::InitActivityGld();
        GameData::InitDailyRewardGld();
        GameData::InitMixReward();
        EXPECT_FALSE(GameConfig::Instance().MoveDirCurve.empty());
        EXPECT_TRUE(PlatformConfig::isReadable());
        EXPECT_TRUE(GameData::DialogGroupDic.has("R_Car_sell2")) << language;
        EXPECT_EQ(GameData::MixLoginRewardDic.size(), 7u);
        EXPECT_NE(GameData::PlayerName.get(), "txt_defalut_player_name") << language;
        EXPECT_EQ(complaints, "") << language;
    }
}

TEST(ShippedSheets, EveryModelMakesACarWithPartsRepairsAndAValue) {
    LoadedGame game;
    ASSERT_GT(GameData::AllCarConfigurationDic.size(), 30u);
    for (auto& [type, model] : GameData::AllCarConfigurationDic) {
        CarPtr car = game.newCar(type, 3, true);
        EXPECT_TRUE(car->CurPartDic.has(groupKey(PartType::Color))) << type;
        EXPECT_GT(GameData::CarReallyPrice(*car), 0) << type;
        EXPECT_FALSE(car->IsClear()) << type;
    }
}
