// Script words for the events; docs/events.md lists them.
#include "debug/script_names.h"
#include "engine/script/player.h"
#include "engine/script/words.h"
#include <algorithm>

namespace {
// The number comes before the type, as in `owns 2 1005000`. The type is read once, while the cars
// are counted afresh at each test.
const ScriptCondition owns("owns", [](ScriptLine& line) {
    const int wanted = line.whole(0);
    auto count = [type = readCarType(line)] {
        return int(std::ranges::count(ownedCars(), type, [](auto& car) { return car.second->Type; }));
    };
    return Condition{[=] { return count() == wanted; }, [=] { return formatText("{0} are owned", count()); }};
});
}
