/*
 * Builds a car from its record in two stages. InitCar makes the model, anchors, parts and colour
 * at once, then starts PrepareCar, which waits some frames, puts on damage and livery and reports
 * the car as ready. The model comes first because the later steps look up nodes in it or paint it.
 * The hood and the engine bay work on these nodes and share their visibility through showBay.
 */
#include "car/car_handler.h"
#include "car/king_skin.h"
#include "core/game_config.h"
#include "core/game_data.h"
#include "framework/sound/sound_manager.h"

COMPONENT(GameCarHandler);

namespace {

// The size matters only for a small texture: 129 and more gives 512, up to 128 gives 256. A car
// that is not small gets 1024 even with a size of 64.
int paintWidthFor(bool small, int smallSize) { return !small ? 1024 : smallSize > 128 ? 512 : 256; }

/// From what is drawn when a car first appears and never changes, so that it keeps its plates from market to sale.
Registration registrationOf(const CarData& car) {
    // Takes the two digits above the last three: type 12345 gives "REX 12".
    if (car.isKingCar()) return {"REX " + std::to_string(std::atoi(car.Type.c_str()) / 1000 % 100), true};
    uint32_t seed = uint32_t(std::atoi(car.Type.c_str())) * 31 + uint32_t(car.ColorIndex);
    // Age and mileage tell apart two cars of one type and colour. The unsigned arithmetic wraps on
    // overflow, so large values still give the same seed each time.
    if (car.CarStar) seed = (seed * 31 + uint32_t(car.CarStar->Years)) * 1'000'003 + uint32_t(car.CarStar->Km);
    return Registration::drawn(seed);
}

}

Ref<GameCarHandler> GameCarHandler::Create(Node* pParent, CarForm form) {
    auto car = create<GameCarHandler>("_Car/Car", pParent);
    // Must be set before InitCar, since buildModel reads it to choose the shape.
    car->form = form;
    return car;
}

void GameCarHandler::InitCar(CarPtr pData, bool pUseSmallTex, int pSmallSize) {
    SelfData = std::move(pData);
    SelfConfig = GameData::AllCarConfigurationDic.find(SelfData->Type);
    paintWidth = paintWidthFor(pUseSmallTex, pSmallSize);
    buildModel();
    placeDentAnchors();
    // A human-powered car gets no refit parts, king's dress or bay.
    if (!isHumanPowered()) {
        InitCarPart();
        dressAsKing();
        showBay(false);
    }
    // Comes after the parts are fitted, because paintBody colours those that exist at that moment.
    InitCarColor();
    // Also mends the positions in the record, which showDamage reads some frames later.
    preparePaint();
    prepareLivery();
    PrepareCar();
}

Wait GameCarHandler::built() {
    // The reference is tested first, so the wait also ends when the car is destroyed.
    return until([self = Ref<GameCarHandler>(this)] { return !self || self->Inited(); });
}

/// The number of frames depends on the record alone, never on how fast the paint is made meanwhile.
Routine GameCarHandler::PrepareCar() {
    for (int frames = 3 + framesForDamage(); frames > 0; frames--) co_await endOfFrame();
    showDamage();
    wearLivery();
    if (!isHumanPowered()) {
        SetCoverOpen(false);
        co_await endOfFrame();
    }
    // Set before the event, so that listeners already find Inited true.
    m_Inited = true;
    InitFinishedAc();
}

void GameCarHandler::onLateFrame() {
    // Runs each frame, so both calls have to be cheap when nothing changed; coatParts returns
    // early for an unchanged film.
    showFactoryPieces();
    coatParts();
}

void GameCarHandler::buildModel() {
    model = CarModelRoot->add<CarModel>();
    model->build(CarShape::of(SelfData->Type, form, registrationOf(*SelfData)));
    model->shadow = CarShadow;
    bodyFinish = {model->shape().ownColour};

    CarBodyRoot = CarModelRoot->findPath("CarBodyRoot");
    CarWheelRoot = CarModelRoot->addChild("CarWheelRoot");
    ModBody = CarBodyRoot->findPath("body");
    ModHood = CarBodyRoot->findPath("hood");
    ModWindow = CarBodyRoot->findPath("window");
    ModShelf = CarBodyRoot->findPath("shelf");
    ModBumper = CarBodyRoot->findPath("bumper");
    ModInside = CarBodyRoot->findPath("inside");
    ModBumperInside = CarBodyRoot->findPath("bumper_inside");
    PaintHandlerBody = ComPaintHandler::addTo(ModBody, model, CarSurface::body);
    PaintHandlerHood = ComPaintHandler::addTo(ModHood, model, CarSurface::hood);
    PaintHandlerWindow = ComPaintHandler::addTo(ModWindow, model, CarSurface::window);
    PaintHandlerShelf = ComPaintHandler::addTo(ModShelf, model, CarSurface::shelf);
    PaintHandlerBumper = ComPaintHandler::addTo(ModBumper, model, CarSurface::bumper);

    CarLightModel = CarBodyRoot->findPath("light_root");
    // A step added below this line would be skipped for a car without lamps.
    if (!CarLightModel) return;
    CarLightModel->hide();
    for (Node* lamp : CarLightModel->children()) createTemplate("_Car/LightBeam", lamp);
}

void GameCarHandler::placeDentAnchors() {
    constexpr float dentDepth = 0.07f;
    for (Node* anchor : CarBodyRoot->descendants("dent_")) {
        // Turns the anchor so that its +x points out of the panel, then moves it inwards to the
        // bottom of the dent: x goes from -0.9 to -0.83 on the left and from 0.9 to 0.83 on the
        // right.
        bool onTheLeft = anchor->position.x < 0;
        anchor->angles = {0, onTheLeft ? 180 : 0, 0};
        anchor->position.x += onTheLeft ? dentDepth : -dentDepth;
        dentAnchors.push_back(anchor);
        dentViews.push_back(create<Camera>("_Car/DentView", anchor));
    }
}

void GameCarHandler::InitEngine() {
    auto place = CarBodyRoot->findPath("engine_bay");
    // A second call does nothing. A type that the tables do not know still gets an engine.
    if (!place || EngineRootModel || (SelfConfig && SelfConfig->CarType != 0)) return;
    EngineHandler = create<GameOpeEngineHandler>("_Car/Car_Engine", place);
    EngineRootModel = &EngineHandler->node();
    // The hood may already be open when the engine is added, and no showBay call would follow to
    // reveal it.
    EngineRootModel->show(ModHood && ModHood->angles.x != 0);
    CreateRoot_Engine = EngineHandler->EngineCreateRoot;
    fitPartModel(fittedPart(PartType::Engine), CreateRoot_Engine);
    EngineHandler->InitOilFliter(openOperation(OpeType::ChangeOilChip) != nullptr);
    EngineHandler->InitAirFliter(openOperation(OpeType::ChangeAirChip) != nullptr);
    EngineHandler->showCharge(openOperation(OpeType::AddElectricity) ? 0 : 1);
    // The engine's sheet metal takes the body colour here, as it did not exist when the car was
    // painted.
    paintParts();
    EngineHandler->showGrime(SelfData->IsNacelleClear() ? 0 : 1);
}

Tween GameCarHandler::SetCoverOpen(bool pOpen, std::function<void()> pAc) {
    constexpr float frontLidAngle = -55, rearLidAngle = 60, slamsFrom = 45;
    if (isHumanPowered() || !ModHood) {
        // Without a hood the callback still runs, at once, and the caller gets a tween of no
        // length to wait for.
        if (pAc) pAc();
        return tweenDelay(this, 0);
    }
    // On opening the bay has to be there before the hood lifts; on closing it stays until the
    // motion ends.
    if (pOpen) showBay(true);
    else if (wrappedAngle(ModHood->angles.x) > slamsFrom) playSound("_Sounds/Closehood", 0.5f);
    // Otherwise the end of an earlier closing could hide the bay under a hood that is opening
    // again.
    cancelTweens(ModHood);
    float angle = !pOpen ? 0 : SelfData->RearEngine() ? rearLidAngle : frontLidAngle;
    return turnTo(ModHood, {angle, 0, 0}, GameConfig::Instance().HoodOpenTime).then([=, this] {
        if (!pOpen) showBay(false);  // first, for the caller may open the hood again
        if (pAc) pAc();
    });
}

void GameCarHandler::showBay(bool shown) {
    if (ModBumperInside) ModBumperInside->show(!shown);
    // The engine is null until InitEngine has run, and the other two may be missing from the
    // model.
    for (Node* node : {EngineRootModel, CarBodyRoot->findPath("bay_deck"), CarBodyRoot->findPath("hood/hood_lining")})
        if (node) node->show(shown);
}

PartPtr GameCarHandler::fittedPart(PartType type) const {
    return SelfData->CurPartDic.valueOr(groupKey(type), nullptr);
}
