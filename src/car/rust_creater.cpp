#include "car/rust_creater.h"
#include "engine/core/template.h"
#include <algorithm>

COMPONENT(CarRustCreater);

Ref<CarRustCreater> CarRustCreater::Create(CarModel& car) {
    constexpr float besideDent = 0.34f, standOff = 0.5f;
    auto body = car.node().findPath("CarBodyRoot");
    auto stamper = body->addChild("Stamper")->add<CarRustCreater>();
    stamper->car = &car;
    for (Node* dent : body->descendants("dent_")) {
        // Towards the middle of the doors, where no wheel arch cuts the damage and the dent stays in sight.
        vec3 place = dent->position;
        float outward = place.x < 0 ? -1 : 1;
        auto tool = createTemplate("_Car/DamageView", &stamper->node());
        tool->position = {place.x + outward * standOff, place.y, place.z + (place.z < 0 ? besideDent : -besideDent)};
        tool->angles.y = wrappedAngle(-90 * outward);
        stamper->PaintTools.push_back(tool);
        stamper->PaintCameras.push_back(tool->findBelow<Camera>());
    }
    return stamper;
}

void CarRustCreater::CreateRust() {
    constexpr float reach = 50, flankDepth = 0.3f;
    PaintModels.clear();
    DamageSpot spot(Variant);
    if (Layer == PaintLayer::rust) car->paint().setRustVariant(Variant);
    for (size_t position = 0; position < PaintTools.size(); position++) {
        if (std::ranges::count(PosList, int(position)) == 0) continue;
        auto hit = car->cast({worldPosition(PaintTools[position]), forwardOf(PaintTools[position])}, reach);
        if (!hit) continue;
        car->paint().stamp(Layer, hit->rest, DamageSpot::reach.x, {CarSurface::body}, [&](vec3 place) {
            vec3 off = place - hit->rest;
            if (std::abs(off.x) > flankDepth || std::abs(off.y) > DamageSpot::reach.y) return 0.f;
            return Layer == PaintLayer::rust ? spot.rust({off.z, off.y}) : spot.scratch({off.z, off.y});
        });
        PaintModels = {car->node().findPath("CarBodyRoot/body")};
    }
}
