// The word with which scripts fill the barn.
#include "core/cars/car_data.h"
#include "core/cars/car_stock.h"
#include "core/market/market.h"
#include "debug/script_names.h"
#include "engine/script/player.h"
#include "engine/script/words.h"

namespace {
// Words are taken in a fixed order: the car type, then optionally "stars" with a number from 1 to
// 5 (3 without it), then optionally "part". The car is kept only after the line's end has been
// checked.
void giveCar(ScriptLine& line, ScriptPlayer& player) {
    if (!GameData::SaveData) player.run("boot");
    CarPtr car = CarStock::Make(readCarType(line));
    car->CarStar = Market::GetRandomCarStar(line.accept("stars") ? line.whole(1, 5) : 3, 0, 0);
    if (line.accept("part")) {
        PartPtr part = readPart(line);
        car->CurPartDic[groupKey(part->Type)] = part;
    }
    line.expectEnd();
    CarStock::keep(car);
    player.frames();
}

const ScriptWord word("give car", giveCar);
}
