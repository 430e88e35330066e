/*
 * Stands up a car from the stock with chosen damage and passes rays and fingers on to it. The
 * build may outlast the call to standUp, so a ray finds nothing until the handler reports that it
 * is ready. Painters use the handler unchecked and rely on a hit from here as proof that it
 * exists.
 */
#include "debug/paint/test_car.h"
#include "core/cars/car_stock.h"
#include "engine/script/player.h"

COMPONENT(TestCar);
COMPONENT(TestPainter);

Routine TestCar::standUp(std::vector<OpeType> operations) {
    CarPtr record = CarStock::Make(type);
    record->AllOpeList.clear();
    for (OpeType operation : operations) record->AllOpeList.push_back(OpeData::Make(operation));
    record->RandomOpePos();
    // The draw only decides which operations have places at all: an empty list stays empty, any
    // other becomes all three.
    for (auto& operation : record->AllOpeList)
        if (!operation->PosList.empty()) operation->PosList = {0, 1, 2};
    handler = GameCarHandler::Create(&node());
    handler->InitCar(record, false, 64);
    co_await handler->built();
}

std::optional<CarHit> TestCar::cast(const Ray& ray, float length) const {
    return handler && handler->Inited() ? handler->raycast(ray, length) : std::nullopt;
}

std::optional<CarHit> TestCar::underFinger(float length) const {
    auto fingers = ui::fingers();
    if (fingers.empty() || fingers.front().over) return {};
    return cast(Camera::main()->rayThrough(fingers.front().position), length);
}

/// test car OPERATION SHARE: at least so much of that is done on the car of a paint test scene.
static const ScriptCondition treated("test car", [](ScriptLine& line) {
    const auto operation = line.valueOf<OpeType>("an operation");
    auto share = [operation] {
        auto car = world().scene().findBelow<TestCar>();
        return car && car->handler && car->handler->Inited() ? car->handler->treatedShare(operation) : -1;
    };
    // The car is looked up again at each check. Without one the share is -1, which fails even a
    // wanted share of 0.
    return Condition{[share, least = line.number(0, 1)] { return share() >= least; },
                     [share] { return formatText("{0:F3}", share()); }};
});
