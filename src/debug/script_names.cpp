/*
 * Turns words of a script line into entries of the loaded tables, by letting keyOf() match them
 * against a table's keys.
 */
#include "debug/script_names.h"
#include "core/tables/dialog_tables.h"

CarSaveData::Cars& ownedCars() {
    if (!GameData::SaveData) throw ScriptFailure("no cars are loaded yet; `boot` or `launch` does that");
    return GameData::SaveData->AllCarDic;
}

std::string readCarType(ScriptLine& line) { return line.keyOf(GameData::AllCarConfigurationDic, "a car type"); }

PartPtr readPart(ScriptLine& line) {
    return GameData::PartDataAllDic.at(line.keyOf(GameData::PartDataAllDic, "a part"));
}

// Variants are listed for this car type alone. The map holds pointers into AllCarKingTypeDic, so
// the returned reference outlives it.
const CarKingGld& readKing(ScriptLine& line, const std::string& type) {
    OrderedMap<std::string, const CarKingGld*> kings;
    for (auto& [key, king] : GameData::AllCarKingTypeDic)
        if (king.CarId == type) kings[std::to_string(king.TypeId)] = &king;
    return *kings.at(line.keyOf(kings, "a king variant of " + type));
}

std::string readOrder(ScriptLine& line) { return line.keyOf(GameData::DialogGroupDic, "an order"); }
