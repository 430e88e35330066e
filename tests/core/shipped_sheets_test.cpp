/*
 * Loads the sheets that ship with the game, in each language and each test group, and fails on log
 * lines of a level other than info. It then builds cars from them and compares their worth and
 * kind with what the content scripts compute. The log hooks are set before the game loads and
 * gather complaints as text, so a failure prints the lines themselves.
 */
#include "config/localization.h"
#include "config/platform_config.h"
#include "core/cars/car_types.h"
#include "core/cars/king_cars.h"
#include "core/cars/special_cars.h"
#include "core/game_config.h"
#include "core/tables/dialog_tables.h"
#include "core/tables/reward_tables.h"
#include "engine/data/files.h"
#include "engine/data/text.h"
#include "support/loaded_game.h"
#include <cmath>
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
        // The name must have been translated, not left as its key.
        EXPECT_NE(GameData::PlayerName.get(), "txt_defalut_player_name") << language;
        EXPECT_EQ(complaints, "") << language;
    }
}

TEST(ShippedSheets, LoadWithoutAComplaintInEveryGroupOfTheTest) {
    std::string complaints;
    logs::Hook hook([&](const logs::Line& line) {
        if (line.level != logs::Level::info) complaints += line.text + "\n";
    });
    for (int group : {0, 1, 2}) {
        LoadedGame game;
        GameData::Abtest_GP_ABCTest = group;
        // LoadedGame has already loaded the tables once, so they must be loaded again after the
        // group is set.
        GameData::InitGame();
        GameData::InitActivityGld();
        GameData::InitMixReward();
        EXPECT_GT(GameData::ActivityDic.size(), 5u) << group;
    }
    EXPECT_EQ(complaints, "");
}

TEST(ShippedSheets, EveryModelMakesACarWithPartsRepairsAndAValue) {
    LoadedGame game;
    // A loop over an empty table would pass without proving anything.
    ASSERT_GT(GameData::AllCarConfigurationDic.size(), 30u);
    for (auto& [type, model] : GameData::AllCarConfigurationDic) {
        CarPtr car = game.newCar(type, 3, true);
        EXPECT_TRUE(car->CurPartDic.has(groupKey(PartType::Color))) << type;
        EXPECT_GT(GameData::CarReallyPrice(*car), 0) << type;
        EXPECT_FALSE(car->IsClear()) << type;
    }
}

/// Kind and value of each car in percent of its price, the cars of each blend, and those of the tutorial.
TEST(ShippedSheets, CarsAreInTheGameWhatTheScriptsOfTheContentTakeThemFor) {
    // A car worth 450 at a price of 1000 prints as 45. The shell gets the Python text in single
    // quotes, so it may hold none itself, and a closing bracket directly before a double quote
    // would end the raw string. The option -B keeps Python from leaving compiled files in the
    // content folder.
    std::string command = "cd '" + programFolder() + R"(/../content/scripts' && python3 -B -c '
from content import Content
from special_cars import KING_ONLY_CARS, LESSON_CARS, RECIPES, SUPERCARS
economy = Content().economy
for id, car in economy.cars.items():
    print(id, "king" if id in KING_ONLY_CARS else "super" if id in SUPERCARS else "plain",
          *(round(100 * economy.worth(car, star) / car.sell_price) for star in range(1, 6)))
for id, king in economy.kings.items():
    if king.way == "blend":
        print(id, *RECIPES.get(king.car, [king.car] * king.amount))
print(*LESSON_CARS)')";
    std::string inScripts, inGame;
    FILE* output = popen(command.c_str(), "r");
    for (int letter; (letter = std::fgetc(output)) != EOF;) inScripts += char(letter);
    // The exit status comes from pclose(), so a script that fails ends the test here and not in a
    // long comparison of texts.
    ASSERT_EQ(pclose(output), 0);

    LoadedGame game;
    for (auto& [type, model] : GameData::AllCarConfigurationDic) {
        // King is asked before super on both sides, or a car in both groups would get two
        // different words.
        inGame += type + (isKingOnly(type) ? " king" : CarData::SuperSportCar(type) ? " super" : " plain");
        for (int star = 1; star <= 5; ++star)
            inGame +=
                formatText(" {0}", std::lround(100 * GameData::CarReallyPrice(*game.newCar(type, star)) / model.Price));
        inGame += "\n";
    }
    for (auto& [key, king] : GameData::AllCarKingTypeDic) {
        if (!KingCars::isBlended(king)) continue;
        inGame += key;
        for (const std::string& car : KingCars::blendSlots(king)) inGame += " " + car;
        inGame += "\n";
    }
    inGame += formatText("{0} {1} {2}\n", SpecialCar::first, SpecialCar::second, SpecialCar::third);
    // Order counts as well: the game's tables have to list cars and kings in the same order as the
    // scripts do.
    EXPECT_EQ(inGame, inScripts);
}
