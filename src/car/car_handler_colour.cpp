/// The colour of a car, and the decals on it.
#include "car/car_handler.h"
#include "car/decal.h"
#include "car/king_skin.h"
#include <algorithm>

// A given part is shown without touching the record, which serves for trying on. With no colour
// part at all, a motor car keeps the colour of its shape, while a human-powered one takes that of
// its record.
void GameCarHandler::InitCarColor(const PartPtr& pData) {
    PartPtr part = pData ? pData : fittedPart(PartType::Color);
    if (SelfData->isKingCar() || (!part && !isHumanPowered())) return;
    Tint bought;
    // The icon of a tuning part holds the colour as text. If it cannot be read, the record's
    // colour is used.
    bool isBought = part && part->isTuningPart() && fromText("#" + part->Icon, bought);
    paintBody(
        {isBought ? vec4(bought) : SelfData->Color(), part && part->IsAbrazine ? CarFinish::matte : CarFinish::glossy});
}

void GameCarHandler::paintBody(const CarFinish& finish) {
    // Kept for what is painted later: the engine bay, and bonnets when their livery changes.
    bodyFinish = finish;
    model->setColour(bodyFinish);
    paintParts();
}

void GameCarHandler::paintParts() {
    for (CarPart* part : parts)
        if (part) part->paint(bodyFinish);
    if (EngineHandler) EngineHandler->SheetMetal->colour = vec4(bodyFinish.colour, 1);
}

void GameCarHandler::dressAsKing() {
    auto dress = InitTrumpSkin(*SelfData, *model);
    if (!dress) return;
    gilded = true;
    // InitCarColor leaves king cars alone, so this finish stays and later parts match it.
    bodyFinish = dress->finish;
    paintParts();
    gildOwnParts();
    if (dress->livery.empty()) return;
    // The livery goes where bought decals go, so prepareLivery finds it there without a case of
    // its own.
    AddModel(dress->livery, CreateRoot_Decal);
    for (CarDecal* decal : CreateRoot_Decal->findAll<CarDecal>()) decal->ink = dress->ink;
}

void GameCarHandler::InitDecals(const PartPtr& pData) {
    if (SelfData->isKingCar() || !CreateRoot_Decal || (!pData && !fittedPart(PartType::Decal))) return;
    // Here the livery is worn at once, while InitCar only prepares it and PrepareCar puts it on
    // after the damage.
    prepareLivery();
    wearLivery();
}

void GameCarHandler::prepareLivery() {
    auto decals = CreateRoot_Decal ? CreateRoot_Decal->findAll<CarDecal>() : RefList<CarDecal>();
    if (decals.empty()) return;
    // The offsets have to be applied before the stickers are worked out from the decals.
    if (auto offset = CreateRoot_Decal->findBelow<GameDecalOffset>()) {
        offset->PosOffset = DecalPosOffset;
        offset->EulrOffset = DecalEulrOffset;
        offset->ScaleOffset = DecalScaleOffset;
        offset->UpdateOffset();
    }
    // Loads ownParts, which is dereferenced just below.
    prepareParts();
    std::vector<Sticker> stickers;
    for (CarDecal* decal : decals)
        std::ranges::move(decal->stickersFor(*model, *ownParts), std::back_inserter(stickers));
    if (stickers.empty()) return;
    // Copied before the list is moved into the model. A bonnet faces up, so stickers that face
    // aside are dropped for it.
    stickersOnTop = stickers;
    std::erase_if(stickersOnTop, [](const Sticker& sticker) { return sticker.facing == PanelFacing::aside; });
    prepareBonnetLivery();
    model->prepareLivery(paintWidth, std::move(stickers));
}

void GameCarHandler::prepareBonnetLivery() {
    constexpr int width = 256;
    constexpr float side = 1.6f;  // metres, as art/parts/build_parts.py lays it out
    if (stickersOnTop.empty()) return;
    for (CarModel* bonnet : boughtBonnet()) bonnet->prepareLivery(width, stickersOnTop, side);
}

void GameCarHandler::wearLivery() {
    model->wearLivery();
    for (CarModel* bonnet : boughtBonnet()) {
        bonnet->wearLivery();
        bonnet->setColour(bodyFinish);
    }
}

// The list is empty when the car has no cover root or the cover holds no model, so callers can
// loop without a check.
RefList<CarModel> GameCarHandler::boughtBonnet() const {
    return CreateRoot_Cover ? CreateRoot_Cover->findAll<CarModel>() : RefList<CarModel>();
}

void GameCarHandler::prepareParts() {
    // Does nothing once the parts are held, so repeated calls cost no second reading.
    if (CreateRoot_Decal && !ownParts) ownParts = CarPart::madeFor(SelfData->Type);
}

void GameCarHandler::CleanDecals() {
    if (SelfData->isKingCar()) return;
    model->removeLivery();
    for (CarModel* bonnet : boughtBonnet()) {
        bonnet->removeLivery();
        bonnet->setColour(bodyFinish);
    }
    // Otherwise prepareBonnetLivery would put the removed decals on a bonnet.
    stickersOnTop.clear();
}
