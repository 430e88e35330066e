/// The colour of a car, and the decals on it.
#include "car/car_handler.h"
#include "car/decal.h"

void GameCarHandler::InitCarColor(const PartPtr& pData) {
    PartPtr part = pData ? pData : fittedPart(PartType::Color);
    if (SelfData->isKingCar() || (!part && !isHumanPowered())) return;
    Tint bought;
    bool isBought = part && part->Star != 0 && fromText("#" + part->Icon, bought);
    bodyFinish.colour = isBought ? vec4(bought) : SelfData->Color();
    bodyFinish.shine = part && part->IsAbrazine ? CarFinish::matte : CarFinish::glossy;
    for (ComPaintHandler* panel : {PaintHandlerBody, PaintHandlerHood, PaintHandlerBumper})
        if (panel) panel->setFinish(bodyFinish);
}

void GameCarHandler::InitDecals(const PartPtr& pData) {
    if (SelfData->isKingCar() || !CreateRoot_Decal || (!pData && !fittedPart(PartType::Decal))) return;
    auto decals = CreateRoot_Decal->findAll<CarDecal>();
    if (decals.empty()) return;
    if (auto offset = CreateRoot_Decal->findBelow<GameDecalOffset>()) {
        offset->PosOffset = DecalPosOffset;
        offset->EulrOffset = DecalEulrOffset;
        offset->ScaleOffset = DecalScaleOffset;
        offset->UpdateOffset();
    }
    if (!model->hasPaint()) model->preparePaint(paintWidth, 1);
    for (CarDecal* decal : decals) decal->stickOn(*model);
}

void GameCarHandler::CleanDecals() {
    if (CarPaint* paint = model->paintInUse()) paint->clearDecals();
}
