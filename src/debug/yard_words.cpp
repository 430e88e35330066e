// The word with which scripts fill the barn.
#include "core/cars/car_data.h"
#include "core/cars/car_stock.h"
#include "core/market/market.h"
#include "engine/script/player.h"
#include "engine/script/words.h"

namespace {
void giveCar(ScriptLine& line, ScriptPlayer& player) {
    CarPtr car = CarStock::Make(line.word());
    car->CarStar = Market::GetRandomCarStar(line.accept("stars") ? line.whole() : 3, 0, 0);
    CarStock::Keep(car);
    player.frames();
}

const ScriptWord word("give car", giveCar);
}
