// Script words for the events; docs/events.md lists them.
#include "core/cars/car_save_data.h"
#include "core/game_data.h"
#include "engine/script/player.h"
#include "engine/script/words.h"
#include <algorithm>

namespace {
const ScriptCondition owns("owns", [](ScriptLine& line) {
    int wanted = line.whole();
    auto count = [type = line.word()] {
        return int(std::ranges::count(GameData::SaveData->AllCarDic, type, [](auto& car) { return car.second->Type; }));
    };
    return Condition{[=] { return count() == wanted; }, [=] { return formatText("{0} are owned", count()); }};
});
}
