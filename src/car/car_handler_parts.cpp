/// The roots that refit parts hang on, the wheels and the suspension.
#include "car/car_handler.h"
#include <algorithm>

namespace {

const std::string oldWheelModel = "_Refit/Refit_60000";

float valueIn(vec2 range, float thousandths) {
    return range.x + std::clamp(thousandths, 0.f, 1000.f) * 0.001f * (range.y - range.x);
}
int thousandthsOf(vec2 range, float value) { return int((value - range.x) / (range.y - range.x) * 1000); }

}

void GameCarHandler::InitCarPart() {
    SelfData->CorrectTrumpPartData();
    createPartRoots();
    createWheelRoots();
    for (int wheel = 0; wheel < int(CreateRoot_WheelHub.size()); wheel++) fitWheel(wheel);
    for (const auto& [group, part] : SelfData->CurPartDic)
        if (part && part->Type != PartType::WheelHub) fitPart(part);
    SetGasTailEnable(false);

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
        child->setParent(GasParent);
        CreateRoot_GasRoots.push_back(child);
    }
    if (ModHood && SelfData->Type != "1022000") setParentInPlace(CreateRoot_Cover, ModHood);
}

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
    case PartType::Suspension: return SetCarSuspension(true, true, true);
    case PartType::ExhaustPipe: return InitGasParticles(part);
    default: return;
    }
}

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

void GameCarHandler::fitPartModel(const PartPtr& part, Node* root) {
    if (part) AddModel(SelfData->GetModelPrefab(*part), root);
    else if (root) root->destroyChildren();
}

void GameCarHandler::AddModel(const std::string& pModel, Node* pParent) {
    if (!pParent) return;
    for (size_t wheel = 0; wheel < CreateRoot_WheelHub.size(); wheel++)
        if (CreateRoot_WheelHub[wheel] == pParent) return buildWheel(int(wheel), pModel);
    pParent->destroyChildren();
    if (!createIfExists(pModel, pParent)) logs::info("模型预设不存在！" + pModel);
}

void GameCarHandler::InitWheelHubModel(const PartPtr& pData) {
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
    auto wheel = hub->addChild(old ? "OldWheel" : "Wheel");
    auto meshes = wheel->addChild("Meshes"), nails = wheel->addChild("Car_Nail_Group");
    model->follow(CarShape::wheelPartName("tyre", index), meshes, {.worn = old});
    auto ownRim = model->follow(CarShape::wheelPartName("rim", index), meshes, {.worn = old});
    if (auto rim = old || hubModel.empty() ? nullptr : createIfExists(hubModel, meshes)) {
        rim->scale *= shape.rimRadius;
        ownRim->hide();
    }
    nails->show(!old && ownRim->shown());
    // A closed rim of the car's own hides the brake, until the wheel is taken off.
    if (old || !ownRim->shown()) brakes[size_t(index)]->show();
    for (int nail = 0; nail < int(shape.nailPlaces.size()); nail++) {
        model->follow(CarShape::nailName(index, nail), old ? nails : nails->addChild("Seat"));
        nails->child(size_t(nail))->position = shape.nailPlaces[size_t(nail)];
    }
}

void GameCarHandler::spinWheels(float degrees) {
    wheelSpin = degrees;
    for (size_t wheel = 0; wheel < CreateRoot_WheelHub.size(); wheel++) {
        float spin = model->shape().wheelYaw(int(wheel)) == 0 ? wheelSpin : -wheelSpin;
        vec3 angles = anglesOf(turnOf({0, 0, wheelCamber}) * turnOf({spin, 0, 0}));
        CreateRoot_WheelHub[wheel]->angles = CreateRoot_WheelTyre[wheel]->angles = angles;
    }
}

void GameCarHandler::InitGasParticles(const PartPtr& pData) {
    if (!pData) return;
    for (Node* root : CreateRoot_GasRoots) fitPartModel(pData, root);
}

void GameCarHandler::SetGasTailEnable(bool pEnable) {
    for (Node* root : CreateRoot_GasRoots) root->show(pEnable);
}

void GameCarHandler::SetCarSuspension(bool pBody, bool pWheelWide, bool pWheelEulr) {
    if (isHumanPowered()) return;
    CarData& car = *SelfData;
    if (car.BodyHeight == CarData::unset)
        car.BodyHeight = car.DefaultBodyHeight = thousandthsOf(VecBodyHeight, CarBodyRoot->position.y);
    if (car.WheelWide == CarData::unset) car.WheelWide = car.DefaultWheelWide = thousandthsOf(VecWheelWide, 0);
    if (car.WheelEulr == CarData::unset) car.WheelEulr = car.DefaultWheelEulr = 500;
    if (pBody) SetBodyHeight(float(car.BodyHeight));
    if (pWheelWide) SetWheelWide(float(car.WheelWide));
    if (pWheelEulr) SetWheelEulr(float(car.WheelEulr));
}

void GameCarHandler::SetBodyHeight(float pPercent) { CarBodyRoot->position.y = valueIn(VecBodyHeight, pPercent); }

void GameCarHandler::SetWheelWide(float pPercent) {
    for (Node* root : WheelRoteRoot) root->position = {valueIn(VecWheelWide, pPercent), 0, 0};
}

void GameCarHandler::SetWheelEulr(float pPercent) {
    wheelCamber = valueIn(VecWheelEulr, pPercent);
    spinWheels(wheelSpin);
}
