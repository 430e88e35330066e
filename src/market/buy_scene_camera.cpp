/*
 * Steers the camera rig of the car market. Choosing a car glides the rig to it, a drag turns the
 * yaw about LocalY, and each physics step without a hand on the panel brings it back there. Tweens
 * and drags write to the same angles, so rigTurn decides whose turn it is: neither drag nor return
 * acts while it runs. Taps are matched against the cars' boxes first and passed on to other tapped
 * handlers only when no car was hit.
 */
#include "core/tutorial_steps.h"
#include "framework/device/lens.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/relays.h"
#include "market/buy_scene.h"
#include <cmath>

namespace {
constexpr float moveTime = 1, turnTime = 0.5f;
constexpr float sideStep = 3;          // metres from the view of one car to that of the next
constexpr float turnPerUnit = -0.02f;  // degrees for each unit of a drag

// The remainder lies between -180 and 180, so a stored yaw of 336 with a rest of -24 reads as 0
// and not as a full turn.
float yawFrom(float rest, const Node& rig) { return std::remainder(rig.angles.y - rest, 360.f); }
// Keeps the stored yaw from 0 up to 360 for inputs down to -360: -24 becomes 336.
void setYaw(Node& rig, float yaw) { rig.angles.y = std::fmod(yaw + 360, 360.f); }
}

void GameBuySceneManager::setUpCamera() {
    if (GameData::EnableVideo) {
        MidCarCamRotation = {9, -24, 0};
        MidCarCamPos = {2.51f, 1.66f, -8.66f};
        // Drags and the return swing measure from LocalY, so it has to change along with the
        // view's rotation.
        LocalY = MidCarCamRotation.y;
    }
    CamParent->position = vec3(spaceX(1), 0, 0) + CamOffsetPos;
    CamParent->angles = CamRotatiomPos;
    setYaw(*CamParent, CamRotatiomPos.y);
    OpePanel->OnPressEvent.add(this, &GameBuySceneManager::OnPressEvent);
    OpePanel->OnDragEvent.add(this, &GameBuySceneManager::OnDragEvent);
}

void GameBuySceneManager::InitCam() { moveRig(vec3(spaceX(1), 0, 0) + CamOffsetPos, CamRotatiomPos); }

void GameBuySceneManager::MoveCam() {
    // MidCarCamPos belongs to the car at index 1: index 0 puts the rig 3 metres to one side, index
    // 2 the same to the other.
    moveRig(MidCarCamPos + vec3(sideStep * float(SelectIndex - 1), 0, 0), MidCarCamRotation);
}

void GameBuySceneManager::moveRig(vec3 position, vec3 angles) {
    // A tween left over from an earlier move would fight the new one over the same node. The turn
    // takes half as long as the glide, so drags work again while the rig still moves.
    cancelTweens(CamParent);
    moveTo(CamParent, position, moveTime, Ease::expoOut);
    rigTurn = turnTo(CamParent, angles, turnTime, Ease::quadOut);
}

void GameBuySceneManager::makeRoomForReport(bool shown) {
    // The tilt sits on a node of its own, so it can change while the rig glides or is dragged.
    cancelTweens(CamTilt);
    cancelTweens(Arrows);
    turnTo(CamTilt, {shown ? reportTilt : 0, 0, 0}, turnTime, Ease::quadOut);
    moveYTo(Arrows, shown ? reportLift : 0, turnTime, Ease::quadOut);
}

bool GameBuySceneManager::followsDrags() const {
    return !ECDIng && !rigTurn.running() && GameData::CurFtueStep >= TutorialStep::refit;
}

/// Where a hand taps twice, on a car or its price, the next one has come up by then.
void GameBuySceneManager::notePress(bool down) {
    // Judged when the finger goes down and read when it comes up, as the turn may end in between.
    if (down) isSecondTap = focused && rigTurn.running();
}

void GameBuySceneManager::OnPressEvent(bool down, const Pointer& pointer) {
    notePress(down);
    if (down || !pointer.isTap) return;
    playSound("_Sounds/click_001");
    if (busy() || isSecondTap) return;
    // What one sees there counts first: a car's box hears taps beside it, but also covers some of the car behind.
    const Ray ray = MainCam->rayThrough(pointer.start);
    int seen = -1;
    // Each hit shortens the reach for the cars after it: after one at 8 metres, a later car counts
    // only if it is nearer.
    float distance = 100;  // metres
    for (size_t index = 0; index < GameUsedCarItems.size(); ++index) {
        auto hit = GameUsedCarItems[index]->CarHandler->raycast(ray, distance);
        if (!hit) continue;
        distance = hit->distance;
        seen = int(index);
    }
    if (seen >= 0) ProcessSelect(seen);
    else if (auto car = GameTappedHandler::at(pointer.start)) car->ProcessTappedEvent();
}

void GameBuySceneManager::OnDragEvent(int step, const Pointer& pointer) {
    if (step != GameOperationControl::dragMoves || !followsDrags()) return;
    float turned = yawFrom(LocalY, *CamParent) + pointer.delta.x * turnPerUnit;
    // The limits apply to the angle from LocalY, not to the drag, so many small drags get no
    // further than one long one.
    setYaw(*CamParent, LocalY + std::clamp(turned, MoveLimitVec.x, MoveLimitVec.y));
}

void GameBuySceneManager::onPhysicsStep() {
    constexpr float atRest = 0.001f;
    float turned = yawFrom(LocalY, *CamParent);
    if (std::abs(turned) < atRest || OpePanel->PressState() || !followsDrags()) return;
    float most = MoveSpeed * world().clocks.frame;
    // The step is capped by what is left, so the yaw lands on LocalY without swinging past it: 5
    // degrees with a step of 0.2 leaves 4.8, and 0.1 leaves 0.
    setYaw(*CamParent, LocalY + turned - std::clamp(turned, -most, most));
}

void GameBuySceneManager::onLateFrame() { MainCam->fov = fovForWidth(lens); }
