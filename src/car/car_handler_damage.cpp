/// How a car shows the operations that are still to do, and how tools take that look away.
#include "car/car_handler.h"
#include <algorithm>

namespace {

constexpr SurfaceSet bodyAlone{CarSurface::body};

/// Records also come from the cloud and from older builds: without a position that this car has, a tool would have
/// nothing to work on. Operations of one wound share theirs, since the view stays between their tools.
void mendPositions(const std::vector<OpeData*>& wound, size_t positionCount) {
    // The first operation with a valid position decides for the whole wound. With 3 positions,
    // lists of {5, 1} and {2} both become {1}: 5 is out of range, and the second list is
    // overwritten. If nothing valid is left, all get {0}.
    std::vector<int> positions;
    for (OpeData* operation : wound) {
        std::erase_if(operation->PosList, [&](int at) { return at < 0 || size_t(at) >= positionCount; });
        if (positions.empty()) positions = operation->PosList;
    }
    if (positions.empty()) {
        logs::error("没有初始化车锈迹，这里临时补了！ ");
        positions.push_back(0);
    }
    for (OpeData* operation : wound) operation->PosList = positions;
}

}

// One unfinished operation is enough, yet the last of the type is returned: with an open one
// followed by a finished one, the result is the finished one. Callers take it as a sign that work
// remains, and read its index and positions.
OpePtr GameCarHandler::openOperation(OpeType type) const {
    OpePtr last;
    bool open = false;
    for (const auto& operation : SelfData->AllOpeList) {
        if (operation->Type != type) continue;
        last = operation;
        open = open || !operation->IsFinished;
    }
    return open ? last : nullptr;
}

void GameCarHandler::preparePaint() {
    using enum OpeType;
    std::vector<OpeData*> spots;
    // Finished ones are collected too, so that rust and scratches keep the same positions while
    // either is open.
    for (const auto& operation : SelfData->AllOpeList)
        if (operation->Type == Rust || operation->Type == Scratch) spots.push_back(operation.get());
    if (openOperation(Rust) || openOperation(Scratch)) mendPositions(spots, dentAnchors.size());
    // Dents are mended on their own and may lie elsewhere than the rust.
    if (auto dents = openOperation(SheetMetal)) mendPositions({dents.get()}, dentAnchors.size());
    auto wash = openOperation(Water);
    // The paint picture is made only when there is something to wash, grind or spray. Without it
    // treat does nothing and treatedShare returns 1.
    if (wash || openOperation(Bubble) || openOperation(Rust) || openOperation(Scratch))
        model->preparePaint(paintWidth, wash ? wash->Index : 1);
}

// With all three open this is 14, and PrepareCar adds its 3 for a wait of 17 frames.
int GameCarHandler::framesForDamage() const {
    return (openOperation(OpeType::Scratch) ? 5 : 0) + (openOperation(OpeType::Rust) ? 7 : 0) +
           (openOperation(OpeType::Water) ? 2 : 0);
}

void GameCarHandler::showDamage() {
    if (model->hasPaint()) {
        CarPaint& paint = model->paint();
        // Stays null when the operation is not open, as does the one for rust.
        ScratchCreater = Stamp(OpeType::Scratch);
        RustCreater = Stamp(OpeType::Rust);
        // Counted after both stamps and before any tool is used, since treatedShare measures
        // progress against these numbers.
        scratchAtFirst = paint.covered(PaintLayer::scratch, CarSurface::body);
        rustAtFirst = paint.covered(PaintLayer::rust, CarSurface::body);
    }
    if (openOperation(OpeType::Water)) {
        // An open wash has made preparePaint create the picture, so it can be used here without a
        // check.
        model->paint().fill(PaintLayer::dirt, true, washedSurfaces());
        bool foamed = std::ranges::any_of(SelfData->AllOpeList, [](const auto& operation) {
            return operation->Type == OpeType::Bubble && operation->IsFinished;
        });
        // When foaming was done in an earlier visit, the car comes back fully foamed and ready to
        // rinse.
        if (foamed) finishTreatment(OpeType::Bubble);
    }
    // A position is also the number of the blend shape; 100 is the full dent.
    if (auto dents = openOperation(OpeType::SheetMetal))
        for (int position : dents->PosList) PaintHandlerBody->setBlendShapeWeight(position, 100);
    if (openOperation(OpeType::ChangeBumper) && PaintHandlerBumper) PaintHandlerBumper->setBlendShapeWeight(0, 100);
}

Ref<CarRustCreater> GameCarHandler::Stamp(OpeType type) {
    auto operation = openOperation(type);
    if (!operation) return {};
    auto stamper = CarRustCreater::Create(*model);
    // CreateRust takes no arguments, so layer, variant and positions have to be set before it.
    stamper->Layer = type == OpeType::Rust ? PaintLayer::rust : PaintLayer::scratch;
    stamper->variant = operation->Index;
    stamper->PosList = operation->PosList;
    stamper->CreateRust();
    return stamper;
}

SurfaceSet GameCarHandler::washedSurfaces() const { return isHumanPowered() ? bodyAlone : allSurfaces; }

void GameCarHandler::treat(OpeType pType, const CarHit& from, const CarHit& to, float pRadius, float strength) {
    CarPaint* paint = model->paintInUse();
    if (!paint) return;
    auto stroke = [&](PaintLayer layer, bool on, SurfaceSet surfaces) {
        paint->stroke(layer, on, from.rest, to.rest, pRadius, strength, surfaces);
    };
    switch (pType) {
    case OpeType::Bubble: return stroke(PaintLayer::foam, true, washedSurfaces());
    case OpeType::Water:
        // Water takes away foam and dirt together, so dirt can be rinsed off without foaming it
        // first.
        stroke(PaintLayer::foam, false, allSurfaces);
        return stroke(PaintLayer::dirt, false, allSurfaces);
    case OpeType::Rust: return stroke(PaintLayer::rust, false, bodyAlone);
    case OpeType::Scratch: return stroke(PaintLayer::scratch, false, bodyAlone);
    default: return;
    }
}

void GameCarHandler::finishTreatment(OpeType pType) {
    CarPaint* paint = model->paintInUse();
    if (!paint) return;
    switch (pType) {
    case OpeType::Bubble: return paint->fill(PaintLayer::foam, true, washedSurfaces());
    case OpeType::Water: paint->fill(PaintLayer::foam, false); return paint->fill(PaintLayer::dirt, false);
    case OpeType::Rust:
        // While scratches are still to be sprayed, the bare metal under the rust must stay visible
        // for that step.
        if (!openOperation(OpeType::Scratch)) paint->coverBareMetal();
        return paint->fill(PaintLayer::rust, false);
    case OpeType::Scratch: paint->coverBareMetal(); return paint->fill(PaintLayer::scratch, false);
    default: return;
    }
}

// Without a paint picture there is nothing to treat, which counts as done.
float GameCarHandler::treatedShare(OpeType pType) const {
    const CarPaint* paint = model->paintInUse();
    if (!paint) return 1;
    if (pType == OpeType::Rust || pType == OpeType::Scratch) {
        bool rust = pType == OpeType::Rust;
        int atFirst = rust ? rustAtFirst : scratchAtFirst;
        int left = paint->covered(rust ? PaintLayer::rust : PaintLayer::scratch, CarSurface::body);
        // With 4000 texels at first and 1000 left the share is 0.75. Nothing at first gives 1 and
        // avoids a division by zero.
        return atFirst > 0 ? 1 - float(left) / float(atFirst) : 1;
    }
    float sum = 0, count = 0;
    for (size_t index = 0; index < carSurfaceCount; index++) {
        auto surface = CarSurface(index);
        int total = paint->texelCount(surface), foamed = paint->covered(PaintLayer::foam, surface);
        // Surfaces that the car lacks or that are not washed would pull the mean down for good.
        // The others weigh the same whatever their size.
        if (total == 0 || !washedSurfaces().has(surface)) continue;
        // Foam can lie on dirt, so the larger of the two is taken and not the sum: of 1000 texels
        // with 300 foamed and 500 dirty, 500 count as rinsed.
        int rinsed = total - std::max(foamed, paint->covered(PaintLayer::dirt, surface));
        sum += float(pType == OpeType::Bubble ? foamed : rinsed) / float(total);
        count++;
    }
    return count > 0 ? sum / count : 1;
}

bool GameCarHandler::isWashed(OpeType pType, const CarHit& hit) const {
    const CarPaint* paint = model->paintInUse();
    // Answers true where there is nothing to wash, so a tool does not wait for such a spot.
    if (!paint || hit.surface == CarSurface::none || !washedSurfaces().has(hit.surface)) return true;
    const bool foamed = paint->covers(PaintLayer::foam, hit.surface, hit.rest);
    if (pType == OpeType::Bubble) return foamed;
    return !foamed && !paint->covers(PaintLayer::dirt, hit.surface, hit.rest);
}

/// Bought parts have no place in the paint picture: they are as dirty or foamed as the car is on the whole.
void GameCarHandler::coatParts() {
    constexpr float steps = 10, thickest = 0.7f;
    constexpr vec3 dust(0.60f, 0.51f, 0.39f);
    if (parts.empty() || !model->paintInUse()) return;
    // Steps of a tenth keep the film from changing with every small stroke.
    auto stepped = [&](OpeType type) { return std::round(treatedShare(type) * steps) / steps; };
    // Foam is measured against what is not yet rinsed. With 0.5 rinsed and 0.2 foamed, 0.5 is
    // left, the film is 0.4 of the way from dust to white, and its opacity is 0.5 * 0.7 = 0.35.
    // The lower bound of 0.01 prevents a division by zero on a rinsed car.
    float left = 1 - stepped(OpeType::Water), foamed = std::min(stepped(OpeType::Bubble) / std::max(left, 0.01f), 1.f);
    vec4 film = left > 0 ? vec4(glm::mix(dust, vec3(1), foamed), left * thickest) : vec4(0);
    // Stores the new film and stops if it equals the old one, so the parts are touched only on a
    // change.
    if (std::exchange(filmOnParts, film) == film) return;
    for (CarPart* part : parts)
        if (part) part->coat(film);
}

void GameCarHandler::ForceFinishedAll() {
    for (const auto& operation : SelfData->AllOpeList) {
        // Marks the operation and skips it if it was finished before, so a wheel already changed
        // is not fitted again.
        if (std::exchange(operation->IsFinished, true)) continue;
        if (operation->Type == OpeType::ChangeWheel) fitWheel(operation->Index);
        if (operation->Type == OpeType::ChangeBumper && PaintHandlerBumper)
            PaintHandlerBumper->setBlendShapeWeight(0, 0);
        if (operation->Type != OpeType::SheetMetal) continue;
        for (int position : operation->PosList) {
            PaintHandlerBody->setBlendShapeWeight(position, 0);
            PaintHandlerBody->markBlendShape(position, 0);
        }
    }
    // Water removes the foam too, so foaming needs no entry. All operations are marked finished by
    // now, so the rust case also covers the bare metal.
    for (OpeType type : {OpeType::Water, OpeType::Rust, OpeType::Scratch}) finishTreatment(type);
    if (EngineHandler) EngineHandler->ForceSetAsGood();
}
