/// How a car shows the operations that are still to do, and how tools take that look away.
#include "car/car_handler.h"
#include <algorithm>

namespace {

constexpr SurfaceSet bodyAlone{CarSurface::body};

/// Records also come from the cloud and from older builds: an operation without a position that this car has gets the
/// first one, or its tool would have nothing to work on.
void mendPositions(OpeData& operation, size_t positionCount) {
    std::erase_if(operation.PosList, [&](int position) { return position < 0 || size_t(position) >= positionCount; });
    if (!operation.PosList.empty()) return;
    logs::error("没有初始化车锈迹，这里临时补了！ ");
    operation.PosList.push_back(0);
}

}

OpePtr GameCarHandler::OpenOperation(OpeType type) const {
    OpePtr last;
    bool open = false;
    for (const auto& operation : SelfData->AllOpeList) {
        if (operation->Type != type) continue;
        last = operation;
        open = open || !operation->IsFinished;
    }
    return open ? last : nullptr;
}

void GameCarHandler::PreparePaint() {
    using enum OpeType;
    for (OpeType type : {Scratch, Rust, SheetMetal})
        if (auto operation = OpenOperation(type)) mendPositions(*operation, DentAnchors.size());
    auto wash = OpenOperation(Water);
    bool hasDecals = CreateRoot_Decal && CreateRoot_Decal->child(0) && !SelfData->IsKingCar();
    if (wash || OpenOperation(Bubble) || OpenOperation(Rust) || OpenOperation(Scratch) || hasDecals)
        model->preparePaint(paintWidth, wash ? wash->Index : 1);
}

int GameCarHandler::FramesForDamage() const {
    return (OpenOperation(OpeType::Scratch) ? 5 : 0) + (OpenOperation(OpeType::Rust) ? 7 : 0) +
           (OpenOperation(OpeType::Water) ? 2 : 0);
}

void GameCarHandler::ShowDamage() {
    if (model->hasPaint()) {
        CarPaint& paint = model->paint();
        ScratchCreater = Stamp(OpeType::Scratch);
        RustCreater = Stamp(OpeType::Rust);
        scratchAtFirst = paint.covered(PaintLayer::scratch, CarSurface::body);
        rustAtFirst = paint.covered(PaintLayer::rust, CarSurface::body);
    }
    if (OpenOperation(OpeType::Water)) {
        model->paint().fill(PaintLayer::dirt, true, WashedSurfaces());
        bool foamed = std::ranges::any_of(SelfData->AllOpeList, [](const auto& operation) {
            return operation->Type == OpeType::Bubble && operation->IsFinished;
        });
        if (foamed) FinishTreatment(OpeType::Bubble);
    }
    if (auto dents = OpenOperation(OpeType::SheetMetal))
        for (int position : dents->PosList) PaintHandlerBody->SetBlendShapeWeight(position, 100);
    if (OpenOperation(OpeType::ChangeBumper) && PaintHandlerBumper) PaintHandlerBumper->SetBlendShapeWeight(0, 100);
}

Ref<CarRustCreater> GameCarHandler::Stamp(OpeType type) {
    auto operation = OpenOperation(type);
    if (!operation) return {};
    auto stamper = CarRustCreater::Create(*model);
    stamper->Layer = type == OpeType::Rust ? PaintLayer::rust : PaintLayer::scratch;
    stamper->Variant = operation->Index;
    stamper->PosList = operation->PosList;
    stamper->CreateRust();
    return stamper;
}

SurfaceSet GameCarHandler::WashedSurfaces() const { return IsHumanPowered() ? bodyAlone : allSurfaces; }

void GameCarHandler::Treat(OpeType pType, const CarHit& pFrom, const CarHit& pTo, float pRadius, float pStrength) {
    CarPaint* paint = model->paintInUse();
    if (!paint) return;
    auto stroke = [&](PaintLayer layer, bool on, SurfaceSet surfaces) {
        paint->stroke(layer, on, pFrom.rest, pTo.rest, pRadius, pStrength, surfaces);
    };
    switch (pType) {
    case OpeType::Bubble: return stroke(PaintLayer::foam, true, WashedSurfaces());
    case OpeType::Water:
        stroke(PaintLayer::foam, false, allSurfaces);
        return stroke(PaintLayer::dirt, false, allSurfaces);
    case OpeType::Rust: return stroke(PaintLayer::rust, false, bodyAlone);
    case OpeType::Scratch: return stroke(PaintLayer::scratch, false, bodyAlone);
    default: return;
    }
}

void GameCarHandler::FinishTreatment(OpeType pType) {
    CarPaint* paint = model->paintInUse();
    if (!paint) return;
    switch (pType) {
    case OpeType::Bubble: return paint->fill(PaintLayer::foam, true, WashedSurfaces());
    case OpeType::Water: paint->fill(PaintLayer::foam, false); return paint->fill(PaintLayer::dirt, false);
    case OpeType::Rust: return paint->fill(PaintLayer::rust, false);
    case OpeType::Scratch: return paint->fill(PaintLayer::scratch, false);
    default: return;
    }
}

float GameCarHandler::TreatedShare(OpeType pType) const {
    const CarPaint* paint = model->paintInUse();
    if (!paint) return 1;
    if (pType == OpeType::Rust || pType == OpeType::Scratch) {
        bool rust = pType == OpeType::Rust;
        int atFirst = rust ? rustAtFirst : scratchAtFirst;
        int left = paint->covered(rust ? PaintLayer::rust : PaintLayer::scratch, CarSurface::body);
        return atFirst > 0 ? 1 - float(left) / float(atFirst) : 1;
    }
    float sum = 0, count = 0;
    for (size_t index = 0; index < carSurfaceCount; index++) {
        auto surface = CarSurface(index);
        int total = paint->texelCount(surface), foamed = paint->covered(PaintLayer::foam, surface);
        if (total == 0 || !WashedSurfaces().has(surface)) continue;
        int rinsed = total - std::max(foamed, paint->covered(PaintLayer::dirt, surface));
        sum += float(pType == OpeType::Bubble ? foamed : rinsed) / float(total);
        count++;
    }
    return count > 0 ? sum / count : 1;
}

void GameCarHandler::ForceFinishedAll() {
    for (const auto& operation : SelfData->AllOpeList) {
        if (std::exchange(operation->IsFinished, true)) continue;
        if (operation->Type == OpeType::ChangeWheel) FitWheel(operation->Index);
        if (operation->Type == OpeType::ChangeBumper && PaintHandlerBumper)
            PaintHandlerBumper->SetBlendShapeWeight(0, 0);
        if (operation->Type != OpeType::SheetMetal) continue;
        for (int position : operation->PosList) {
            PaintHandlerBody->SetBlendShapeWeight(position, 0);
            PaintHandlerBody->MarkBlendShape(position, 0);
        }
    }
    for (OpeType type : {OpeType::Water, OpeType::Rust, OpeType::Scratch}) FinishTreatment(type);
    if (EngineHandler) EngineHandler->ForceSetAsGood();
}
