/*
 * Stamps rust or scratches on the flanks of cars by casting a ray from a tool node and painting a
 * `DamageSpot` round the hit. `CarRustCreater::Create` first sets up one tool for each dent, and
 * `CreateRust` then uses those whose positions are in `PosList`. `CarTempRustCreator` instead uses
 * its own child nodes as tools, on each car in the scene that has a body.
 */
#include "car/rust_creater.h"
#include "engine/core/template.h"
#include "framework/game/game_manager.h"
#include <algorithm>

COMPONENT(CarRustCreater);
COMPONENT(CarTempRustCreator);

namespace {

Ref<Node> bodyOf(const CarModel& car) { return car.node().findPath("CarBodyRoot/body"); }

/// Lays a spot of damage where the tool's +z meets the car; `width` narrows it. False when it misses.
bool stampFlank(CarModel& car, const Node* tool, PaintLayer layer, int variant, float width = 1) {
    constexpr float reach = 50, flankDepth = 0.3f;
    auto hit = car.cast({worldPosition(tool), forwardOf(tool)}, reach);
    if (!hit) return false;
    DamageSpot spot(variant);
    if (layer == PaintLayer::rust) car.paint().setRustVariant(variant);
    car.paint().stamp(layer, hit->rest, DamageSpot::reach.x, {CarSurface::body}, [&](vec3 place) {
        vec3 off = place - hit->rest;
        // Paint farther than `flankDepth` across the car from the hit gets nothing, which keeps
        // the spot on this flank.
        if (std::abs(off.x) > flankDepth || std::abs(off.y) > DamageSpot::reach.y) return 0.f;
        // Dividing stretches the place that is looked up, and so narrows the spot: at width 0.6, a
        // point 0.3 away reads the outline at 0.5.
        const vec2 inSpot(off.z / width, off.y);
        return layer == PaintLayer::rust ? spot.rust(inSpot) : spot.scratch(inSpot);
    });
    return true;
}

}

Ref<CarRustCreater> CarRustCreater::Create(CarModel& car) {
    constexpr float dentRadius = 0.3f, standOff = 0.5f, halfLength = 0.4f, narrowest = 0.6f;
    auto body = car.node().findPath("CarBodyRoot");
    auto stamper = body->addChild("Stamper")->add<CarRustCreater>();
    stamper->car = &car;
    // The order of the dents gives the positions in `PosList`; `PaintTools` and `widths` must stay
    // in step with it.
    for (Node* dent : body->descendants("dent_")) {
        // On the other door: the dent stays in sight, and no wheel arch cuts the damage. It is narrower on a short car.
        vec3 place = dent->position;
        // From here, lengths along the car are measured towards `otherWay`, so one calculation
        // serves both directions.
        float outward = place.x < 0 ? -1 : 1, otherWay = place.z < 0 ? 1 : -1;
        float end = otherWay < 0 ? 0.7f : 0.4f;  // on the sled, whose sides bend away ahead
        for (vec3 hub : car.shape().wheelPlaces)
            if (hub.z * otherWay > 0) end = hub.z * otherWay - car.shape().wheelRadius * 1.15f;
        float dentEnd = place.z * otherWay + dentRadius;
        // The share of the full length of 0.8 that fits between dent and wheel arch: from 0.2 to
        // 0.8 there is room for 0.75.
        float width = std::clamp((end - dentEnd) / (2 * halfLength), narrowest, 1.f);
        stamper->widths.push_back(width);
        // Right beside the dent if there is room. When even the narrowest spot is too long, the
        // second term wins, and it overlaps the dent, not the arch.
        place.z = otherWay * std::min(dentEnd + halfLength * width, end - halfLength * width);
        auto tool = createTemplate("_Car/DamageView", &stamper->node());
        tool->position = {place.x + outward * standOff, place.y, place.z};
        // Turns the tool's +z back towards the car: at x > 0 the yaw is -90, which looks along -x.
        tool->angles.y = wrappedAngle(-90 * outward);
        stamper->PaintTools.push_back(tool);
        stamper->PaintCameras.push_back(tool->findBelow<Camera>());
    }
    return stamper;
}

void CarRustCreater::CreateRust() {
    PaintModels.clear();
    // A position listed twice is stamped once, and one without a tool is ignored. Assigning the
    // list, not appending, names the body once however many spots hit.
    for (size_t position = 0; position < PaintTools.size(); position++)
        if (std::ranges::count(PosList, int(position)) &&
            stampFlank(*car, PaintTools[position], Layer, variant, widths[position]))
            PaintModels = {bodyOf(*car)};
}

void CarTempRustCreator::onFirstFrame() {
    if (OnlyForTest && *GameManager::LastSceneIndex < 0) CreateRust();
}

void CarTempRustCreator::CreateRust() {
    constexpr int paintWidth = 1024, variant = 1;
    PaintModels.clear();
    for (CarModel* car : world().scene().findAll<CarModel>()) {
        if (!bodyOf(*car)) continue;  // a bought part
        // Stamping needs paint; a car that already has some keeps it, with the marks on it.
        if (!car->hasPaint()) car->preparePaint(paintWidth, variant);
        bool hit = false;
        // `|=` does not stop at the first hit, so each tool leaves its spot.
        for (Node* tool : node().children()) hit |= stampFlank(*car, tool, PaintLayer::rust, variant);
        if (hit) PaintModels.push_back(bodyOf(*car));
    }
}
