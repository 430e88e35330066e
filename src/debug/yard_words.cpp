// The word with which scripts fill the barn.
#include "core/cars/car_data.h"
#include "core/cars/car_stock.h"
#include "core/market/market.h"
#include "engine/script/player.h"
#include "engine/script/words.h"

namespace {
void giveCar(ScriptLine& line, ScriptPlayer& player) {
    if (!GameData::SaveData) player.run("boot");
    std::string type = line.word();
    if (!GameData::AllCarConfigurationDic.find(type)) throw ScriptFailure("there is no car of type " + type);
    CarPtr car = CarStock::Make(type);
    car->CarStar = Market::GetRandomCarStar(line.accept("stars") ? line.whole() : 3, 0, 0);
    if (line.accept("part")) {
        PartPtr part = GameData::PartDataAllDic.valueOr(line.word());
        if (!part) throw ScriptFailure("there is no such part");
        car->CurPartDic[groupKey(part->Type)] = part;
    }
    CarStock::keep(car);
    player.frames();
}

const ScriptWord word("give car", giveCar);
}
