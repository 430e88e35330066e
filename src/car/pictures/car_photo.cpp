#include "car/pictures/car_photo.h"
#include <algorithm>

COMPONENT(ComCarCreateRT);

namespace {

std::string setUpPath(int index) {
    std::string number = std::to_string(index);
    return "_Car/Scene_photo_" + std::string(number.size() < 3 ? 3 - number.size() : 0, '0') + number;
}

/// By dents, rust or scratches that are still there.
bool isHurtOnTheLeft(const GameCarHandler& car) {
    auto isLeft = [&](int position) {
        return size_t(position) < car.dentAnchors.size() && car.dentAnchors[size_t(position)]->position.x < 0;
    };
    return std::ranges::any_of(car.SelfData->AllOpeList, [&](const auto& operation) {
        return !operation->IsFinished && std::ranges::any_of(operation->PosList, isLeft);
    });
}

}

Ref<ComCarCreateRT> ComCarCreateRT::Create(CarPtr pCar, int pIndex, bool pStatic) {
    auto rig = create<ComCarCreateRT>("_Car/ComCarCreateRT", &world().root());
    rig->IsStaticImage = pStatic;
    rig->InitRt(std::move(pCar), pIndex);
    return rig;
}

void ComCarCreateRT::InitRt(CarPtr pCar, int pIndex) {
    constexpr float usualLength = 4.3f;  // of the car that the template's lens is set for
    RtIndex = (*CurRtIndex)++ % int(PosX_Array.size());
    node().position = {PosX_Array[size_t(RtIndex)], 0, 0};

    auto setUp = createTemplate(setUpPath(templateExists(setUpPath(pIndex)) ? pIndex : 1), &Film->node());
    takeWorldPose(Stand, setUp->findNode("CarStand"));
    SelfCar = std::move(pCar);
    CarHandler = GameCarHandler::Create(Stand);
    CarHandler->InitFinishedAc.add(this, [this] { Film->sprite(); });  // from then on the renderer gets it ready
    CarHandler->InitCar(SelfCar, true, 256);
    ChildCamera->fov *= std::max(CarHandler->Shape().bounds.size().z / usualLength, 0.8f);

    if (isHurtOnTheLeft(*CarHandler)) CamYaw->yaw = 180 - CamYaw->yaw;  // the template's view shows the right side
    RecordEulr = {CamYaw->pitch, CamYaw->yaw};
    CamYaw->snap();
    CamYaw->enabled = !IsStaticImage;
    ShowHideAc.add(this, &ComCarCreateRT::OnShowHideEvent);
}

void ComCarCreateRT::onFrame() {
    if (!IsStaticImage && AutoRotate) CamYaw->rotate({world().clocks.frame * RotateSpeed, 0});
}

void ComCarCreateRT::ResetEulr() {
    CamYaw->pitch = RecordEulr.x;
    CamYaw->yaw = RecordEulr.y;
}

/// Hiding stops routines, so a car that is still being built would never be ready: the rig hides only after that.
void ComCarCreateRT::OnShowHideEvent(bool pEnable) {
    wanted = pEnable;
    if (CarHandler->Inited()) node().show(wanted);
    else CarHandler->InitFinishedAc.add(this, [this] { node().show(wanted); });
}
