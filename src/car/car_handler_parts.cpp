/// The roots that refit parts hang on, the wheels and the suspension.
#include "car/car_handler.h"
#include <algorithm>

namespace {

// buildWheel compares names with this one to tell the worn wheel from a bought hub, so whoever
// wants the worn wheel has to pass exactly this string.
const std::string oldWheelModel = "_Refit/Refit_60000";

// Maps 0 to 1000 onto the range and clamps what lies outside, so a stored setting can't push a
// part past either end. With a range of -1 to 3, 250 gives 0.
float valueIn(vec2 range, float thousandths) {
    return range.x + std::clamp(thousandths, 0.f, 1000.f) * 0.001f * (range.y - range.x);
}
// The inverse of valueIn, cut to a whole number: in a range of -1 to 3 the value 0 gives 250. It
// does not clamp, so a value outside the range gives a number below 0 or above 1000. The two ends
// must differ, as their distance is the divisor.
int thousandthsOf(vec2 range, float value) { return int((value - range.x) / (range.y - range.x) * 1000); }

}

// The roots have to exist before anything is fitted: the wheel loop counts the hub roots that
// createWheelRoots has filled in, and fitPart hands the other roots on.
void GameCarHandler::InitCarPart() {
    SelfData->CorrectTrumpPartData();
    createPartRoots();
    createWheelRoots();
    // Each wheel is built even if no hub is fitted, because buildWheel also makes the tyre, the
    // car's own rim and the nails. That is why the loop below leaves hubs out.
    for (int wheel = 0; wheel < int(CreateRoot_WheelHub.size()); wheel++) fitWheel(wheel);
    for (const auto& [group, part] : SelfData->CurPartDic)
        if (part && part->Type != PartType::WheelHub) fitPart(part);
    SetGasTailEnable(false);

    // Runs last, since it replaces the wheel that fitWheel has just built. The first unfinished
    // wheel change in the list is the one that counts.
    auto change = std::ranges::find_if(SelfData->AllOpeList, [](const auto& operation) {
        return operation->Type == OpeType::ChangeWheel && !operation->IsFinished;
    });
    if (change != SelfData->AllOpeList.end()) buildWheel((*change)->Index, oldWheelModel);
}

void GameCarHandler::createPartRoots() {
    GasParent = CarBodyRoot->addChild("GasParent");
    CreateRoot_Cover = CarBodyRoot->addChild("CreateRoot_Cover");
    CreateRoot_Empennage = CarBodyRoot->addChild("CreateRoot_Empennage");
    CreateRoot_Bumper = CarBodyRoot->addChild("CreateRoot_Bumper");
    CreateRoot_Decal = CarBodyRoot->addChild("CreateRoot_Decal");
    for (Node* child : CarBodyRoot->children()) {
        if (!child->name.starts_with("weiyan")) continue;
        // These nodes become the exhaust roots: InitGasParticles fits a model to each, and
        // SetGasTailEnable shows or hides them.
        child->setParent(GasParent);
        CreateRoot_GasRoots.push_back(child);
    }
    // The lid of a rear engine carries the wing, and the panel in front is fixed. A splitter comes off with the bumper.
    if (ModHood) setParentInPlace(SelfData->RearEngine() ? CreateRoot_Empennage : CreateRoot_Cover, ModHood);
    if (ModBumper) setParentInPlace(CreateRoot_Bumper, ModBumper);
    // Pieces the car doesn't have are left out. The others are remembered with the root whose
    // content replaces them, for showFactoryPieces.
    for (auto [name, root] : {std::pair("factory_wing", CreateRoot_Empennage),
                              {"factory_scoop", CreateRoot_Cover},
                              {"factory_splitter", CreateRoot_Bumper}})
        if (auto piece = CarBodyRoot->findNode(name)) factoryPieces.emplace_back(piece, root);
}

// A factory piece is seen just while its root has no child. AddModel therefore calls this after it
// has tried to create the new model, not before.
void GameCarHandler::showFactoryPieces() {
    for (auto& [piece, root] : factoryPieces)
        if (piece && root) piece->show(!root->child(0));
}

// Three levels keep the movements apart: the mount holds place and yaw, the node below it takes
// steering and track width, and tyre and hub below that take spin and camber. Each can be set
// without undoing the others. The lists filled here share the wheel's number as their index.
void GameCarHandler::createWheelRoots() {
    const CarShape& shape = model->shape();
    for (int wheel = 0; wheel < int(shape.wheelPlaces.size()); wheel++) {
        auto named = [&](const char* part) { return CarShape::wheelPartName(part, wheel); };
        auto mount = CarWheelRoot->addChild(named("wheel"));
        mount->position = shape.wheelPlaces[size_t(wheel)];
        mount->angles.y = shape.wheelYaw(wheel);
        auto turning = mount->addChild(named("WheelRoteRoot"));
        WheelRoteRoot.push_back(turning);
        CreateRoot_WheelTyre.push_back(turning->addChild(named("CreateRoot_WheelTyre")));
        CreateRoot_WheelHub.push_back(turning->addChild(named("CreateRoot_WheelHub")));
        // The brake hangs beside the hub, not below it, so it steers with the wheel but does not
        // spin. buildWheel shows it when the old wheel goes on.
        brakes.push_back(model->follow(named("brake"), turning));
        brakes.back()->hide();
    }
}

void GameCarHandler::fitPart(const PartPtr& part) {
    switch (part->Type) {
    case PartType::Cover: return fitPartModel(part, CreateRoot_Cover);
    case PartType::Empennage: return fitPartModel(part, CreateRoot_Empennage);
    case PartType::Decal: return fitPartModel(part, CreateRoot_Decal);
    case PartType::FrontBumper: return fitPartModel(part, CreateRoot_Bumper);
    // The suspension has no model to hang up; its settings are read from SelfData.
    case PartType::Suspension: return SetCarSuspension(true, true, true);
    case PartType::ExhaustPipe: return InitGasParticles(part);
    default: return;
    }
}

// The group is the number of a PartType written as text. The fitted part may be missing, and then
// fitPartModel empties the root.
void GameCarHandler::SetOutlookByData(const std::string& pGroup) {
    auto type = PartType(std::atoi(pGroup.c_str()));
    PartPtr part = fittedPart(type);
    switch (type) {
    case PartType::Cover: return fitPartModel(part, CreateRoot_Cover);
    case PartType::Empennage: return fitPartModel(part, CreateRoot_Empennage);
    case PartType::Engine: return fitPartModel(part, CreateRoot_Engine);
    case PartType::FrontBumper: return fitPartModel(part, CreateRoot_Bumper);
    case PartType::Color: return InitCarColor();
    case PartType::WheelHub: return InitWheelHubModel(part);
    case PartType::ExhaustPipe: return InitGasParticles(part);
    case PartType::Decal:
        fitPartModel(part, CreateRoot_Decal);
        CleanDecals();
        return InitDecals();
    default: return;
    }
}

// No part means that the root is emptied. A missing root is tolerated on both ways, as AddModel
// returns on null.
void GameCarHandler::fitPartModel(const PartPtr& part, Node* root) {
    if (part) AddModel(SelfData->GetModelPrefab(*part), root);
    else if (root) root->destroyChildren();
}

void GameCarHandler::AddModel(const std::string& pModel, Node* pParent) {
    if (!pParent) return;
    // Hub roots are recognised by their pointer and go to buildWheel. The plain way below would
    // clear the root and put back only the model, without tyre and nails.
    for (size_t wheel = 0; wheel < CreateRoot_WheelHub.size(); wheel++)
        if (CreateRoot_WheelHub[wheel] == pParent) return buildWheel(int(wheel), pModel);
    pParent->destroyChildren();
    if (!createPart(pModel, pParent)) logs::info("模型预设不存在！" + pModel);
    showFactoryPieces();
    gildOwnParts();
    if (pParent == CreateRoot_Cover) {
        prepareBonnetLivery();
        wearLivery();
    }
}

// Looks in the car's own folder first and then in the shared one: for a type "T7",
// "_Refit/T7/Wing" falls back to "_Refit/Wing". Gives null if neither exists, which callers have
// to check.
Ref<Node> GameCarHandler::createPart(const std::string& path, Node* parent) {
    std::string ownFolder = "_Refit/" + SelfData->Type + "/";
    auto made = createIfExists(path, parent);
    if (!made && path.starts_with(ownFolder)) made = createIfExists("_Refit/" + path.substr(ownFolder.size()), parent);
    if (!made) return made;
    // Parts that went with an earlier model leave empty references behind; they are dropped here
    // so that the list doesn't grow with each refit.
    std::erase_if(parts, [](const auto& part) { return !part; });
    // fitTo has to come first, because paint and coat do nothing until it has made the part's
    // model.
    for (CarPart* part : made->findAll<CarPart>()) {
        part->fitTo(SelfData->Type, form);
        part->paint(bodyFinish);
        part->coat(filmOnParts);
        parts.push_back(part);
    }
    return made;
}

void GameCarHandler::InitWheelHubModel(const PartPtr& pData) {
    // Without this check fitPartModel would clear each hub root, and the tyres would go with the
    // rims.
    if (!pData) return;
    for (Node* hub : CreateRoot_WheelHub) fitPartModel(pData, hub);
}

void GameCarHandler::fitWheel(int pIndex) {
    PartPtr hub = fittedPart(PartType::WheelHub);
    buildWheel(pIndex, hub ? SelfData->GetModelPrefab(*hub) : "");
}

/// The tyre is always the car's own. A hub model is made for a rim of radius 1 and takes the place of the car's rim.
void GameCarHandler::buildWheel(int index, const std::string& hubModel) {
    auto hub = CreateRoot_WheelHub[size_t(index)];
    if (!hub) return;
    const CarShape& shape = model->shape();
    bool old = hubModel == oldWheelModel;
    hub->destroyChildren();
    auto wheel = old ? createTemplate(oldWheelModel, hub) : hub->addChild("Wheel");
    auto meshes = wheel->addChild("Meshes"), nails = wheel->addChild("Car_Nail_Group");
    auto tyre = model->follow(CarShape::wheelPartName("tyre", index), meshes, {.worn = old});
    auto ownRim = model->follow(CarShape::wheelPartName("rim", index), meshes, {.worn = old});
    // The own rim stays in view for the old wheel, for an empty name and for a hub model that
    // can't be created.
    if (auto rim = old || hubModel.empty() ? nullptr : createPart(hubModel, meshes)) {
        rim->position.x += shape.rimFace;
        rim->scale *= shape.rimRadius;
        ownRim->hide();
    }
    // Set in both cases, so that a new wheel comes back up from where the flat one had sunk.
    hub->position.y = old ? -shape.sinkOfFlatTyre() : 0;
    std::erase_if(stillOnWheels, [](const auto& entry) { return !entry.first; });
    // These must not turn with the wheel: the whole tyre of the old wheel, or else a caliper if
    // the new wheel has one. spinWheels turns them back.
    if (auto still = old ? tyre : meshes->findNode("caliper")) stillOnWheels.emplace_back(still, index);
    // Gives the new pieces the present angle at once, including the counter-turn of the entry
    // added above.
    spinWheels(wheelSpin);
    gildOwnParts();
    // Asked after the rim has been hidden, so a bought rim also hides the nails.
    nails->show(!old && ownRim->shown());
    // The rim hides the brake, until the wheel is taken off.
    if (old) brakes[size_t(index)]->show();
    for (int nail = 0; nail < int(shape.nailPlaces.size()); nail++) {
        // Either way one child is added per round, the nail itself or a seat that holds it, so the
        // next line finds it under the nail's number.
        model->follow(CarShape::nailName(index, nail), old ? nails : nails->addChild("Seat"));
        nails->child(size_t(nail))->position = shape.nailPlaces[size_t(nail)];
    }
}

/// What a king comes with; a part that is bought for it looks like its icon.
void GameCarHandler::gildOwnParts() {
    // New parts are made without gilding, so AddModel and buildWheel call this again after each
    // change.
    if (!gilded) return;
    model->gild(CarWheelRoot);
    for (const auto& [group, own] : SelfData->DefaultPartDic)
        for (CarPart* part : parts)
            if (part && own && part->design == own->Id) part->gild();
}

void GameCarHandler::spinWheels(float degrees) {
    // Remembered so that buildWheel and SetWheelEulr can apply the same spin again.
    wheelSpin = degrees;
    // A wheel whose mount is turned needs the opposite sign to roll the same way: 30 degrees
    // become -30 there.
    auto spinOf = [&](size_t wheel) { return model->shape().wheelYaw(int(wheel)) == 0 ? wheelSpin : -wheelSpin; };
    for (size_t wheel = 0; wheel < CreateRoot_WheelHub.size(); wheel++) {
        // The spin is applied first and the camber around it. The other way round, the tilt would
        // go round with the wheel.
        vec3 angles = anglesOf(turnOf({0, 0, wheelCamber}) * turnOf({spinOf(wheel), 0, 0}));
        CreateRoot_WheelHub[wheel]->angles = CreateRoot_WheelTyre[wheel]->angles = angles;
    }
    // These hang below the hub, so the opposite spin cancels the hub's and leaves them only its
    // camber.
    for (auto& [still, wheel] : stillOnWheels)
        if (still) still->angles.x = wrappedAngle(-spinOf(wheel));
}

void GameCarHandler::steerWheels(float degrees) {
    if (WheelRoteRoot.size() < 2) return;
    // The first two wheels steer. The mount's yaw lies one node higher and is not overwritten.
    for (size_t front : {0, 1}) WheelRoteRoot[front]->angles.y = wrappedAngle(degrees);
}

void GameCarHandler::InitGasParticles(const PartPtr& pData) {
    if (!pData) return;
    for (Node* root : CreateRoot_GasRoots) fitPartModel(pData, root);
}

void GameCarHandler::SetGasTailEnable(bool pEnable) {
    for (Node* root : CreateRoot_GasRoots) root->show(pEnable);
}

void GameCarHandler::shineBrakeLamps(bool on) {
    model->restyle(CarBodyRoot, [&](SectionLook& look, const CarSection& section) {
        if (!section.lampLight.empty()) look.braking = on ? 1 : 0;
    });
}

void GameCarHandler::SetCarSuspension(bool pBody, bool pWheelWide, bool pWheelEulr) {
    if (isHumanPowered()) return;
    CarData& car = *SelfData;
    // Unset values are taken from the car as it stands, so this has to happen before SetBodyHeight
    // moves the body.
    if (car.BodyHeight == CarData::unset)
        car.BodyHeight = car.DefaultBodyHeight = thousandthsOf(VecBodyHeight, CarBodyRoot->position.y);
    // The setting at which the wheels stay where their mounts are, at offset 0.
    if (car.WheelWide == CarData::unset) car.WheelWide = car.DefaultWheelWide = thousandthsOf(VecWheelWide, 0);
    if (car.WheelEulr == CarData::unset) car.WheelEulr = car.DefaultWheelEulr = 500;
    if (pBody) SetBodyHeight(float(car.BodyHeight));
    if (pWheelWide) SetWheelWide(float(car.WheelWide));
    if (pWheelEulr) SetWheelEulr(float(car.WheelEulr));
}

void GameCarHandler::SetBodyHeight(float pPercent) { CarBodyRoot->position.y = valueIn(VecBodyHeight, pPercent); }

// The offset is along x in each mount's own frame, so the mount's yaw decides which way it goes on
// the car.
void GameCarHandler::SetWheelWide(float pPercent) {
    for (Node* root : WheelRoteRoot) root->position = {valueIn(VecWheelWide, pPercent), 0, 0};
}

void GameCarHandler::SetWheelEulr(float pPercent) {
    wheelCamber = valueIn(VecWheelEulr, pPercent);
    // Camber and spin make up one set of angles, so the wheels are turned anew with the spin they
    // have.
    spinWheels(wheelSpin);
}
