/*
 * Prepares games for tests without playing through them: sheets are put in as files before the
 * load, while levels, prices and cars are set directly in the loaded tables and books. The helpers
 * of LoadedGame therefore need InitGame, which its constructor calls once the language is set.
 */
#include "support/loaded_game.h"
#include "config/sheet.h"
#include "core/selling/sell_yard.h"
#include "core/tables/progress_tables.h"
#include "engine/device/services.h"

void StoredGame::addSheet(const std::string& name, const std::string& text) {
    addFile(Sheet::pathOf(name) + ".csv", text);
    addFile(Sheet::pathOf(name) + "_BC.csv", text);
}

std::string StoredGame::savedFile(const std::string& name) const {
    std::string content;
    savedFiles().read(name, content);
    return content;
}

void StoredGame::forgetBooks() { startAfresh(); }

LoadedGame::LoadedGame(const std::string& language) {
    deviceServices().language = language;
    GameData::InitGame();
    GameData::Abtest_GP_ABCTest = 0;  // as the start-up scene does next
}

void LoadedGame::reachLevel(int level) {
    ZubKeys::SetCurrency(ZubKeys::PopKey, float(GameData::AllPopularityLvDic.at(level).CarPopularity));
    SellYard::CurLevel = level;
}

void LoadedGame::setMarketPrice(const std::string& car, int price) {
    // The price stands in three tables, by car, by order and by chapter, and all must agree,
    // whichever one the game reads.
    GameData::CurCarTypeGldDic.at(car).CurPrice = price;
    for (auto& [order, level] : GameData::AllCurGLDOder)
        if (level.CarTypeID == car) level.CurPrice = price;
    for (auto& [chapter, levels] : GameData::AllCurGLDDic)
        for (CurGLD& level : levels)
            if (level.CarTypeID == car) level.CurPrice = price;
}

CarPtr LoadedGame::newCar(const std::string& type, int stars, bool needsRepairs) {
    auto car = std::make_shared<CarData>();
    car->Type = type;
    // The car gets a CarStar of its own, made from the table's row. Type and stars are set before
    // Init runs.
    car->CarStar = std::make_shared<CarStar>(GameData::AllCarStarGldDic.at(stars));
    car->Init(needsRepairs);
    return car;
}

CarPtr LoadedGame::ownCar(const std::string& type, int stars, bool needsRepairs) {
    CarPtr car = newCar(type, stars, needsRepairs);
    ++GameData::SaveData->CarNum;
    GameData::BuyCar(car);
    return car;
}
