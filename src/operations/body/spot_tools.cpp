/*
 * Grinder and spray gun work close up at the first place in the stamper's `PosList`. Both treat
 * the car from `onMoved`, so a finger held still changes nothing. The grinder is laid on the
 * surface and shows its bite while progress grows; the gun aims its jet at the spot. Afterwards
 * the grinder leaves the camera where it is, and the gun takes it back to the wide view.
 */
#include "operations/body/spot_tools.h"
#include "core/tutorial_steps.h"
#include "operations/body/effects.h"
#include "operations/lesson_event.h"

COMPONENT(ComOpeBaseRust);
COMPONENT(ComOpeBaseScratch);

Ref<CarRustCreater> SpotTool::stamper() const {
    return SelfOpe->Type == OpeType::Rust ? CurCarHandler->RustCreater : CurCarHandler->ScratchCreater;
}

vec3 SpotTool::workMiddle() const {
    // Without such damage the view's pivot stands in for the middle.
    if (!stamper()) return worldPosition(room()->CamRotateY);
    Node* stamp = stamper()->PaintTools.at(stamper()->PosList.front());
    // The stamp looks at the car; where its forward ray lands is the middle of the damage. If it
    // misses, the stamp's own position serves.
    auto hit = CurCarHandler->raycast({worldPosition(stamp), forwardOf(stamp)});
    return hit ? hit->point : worldPosition(stamp);
}

Routine SpotTool::comeIn(bool movesCamera) {
    room()->releaseCamera();
    // The camera has to arrive first, because `slideIn` places the hand tip by what the camera
    // sees.
    if (movesCamera && stamper()) co_await room()->ChangeCamPos(stamper()->PaintCameras.at(stamper()->PosList.front()));
    slideIn();
}

void ComOpeBaseRust::InitAssets() {
    SpotTool::InitAssets();
    Disc->enabled = false;
}

void ComOpeBaseRust::setWorking(bool working) {
    if (working) {
        restOnCar();
        return StartShake();
    }
    setBiting(false);
    // Otherwise the pending renewal would start the vibration again after the tool was put down.
    shakeRenewal.cancel();
    stopVibration();
}

void ComOpeBaseRust::StartShake() {
    constexpr float longestShake = 8;
    vibrate(longestShake, 0.25f, 0.25f);
    shakeRenewal = tweenDelay(this, longestShake).then([this] { StartShake(); });
}

/// Without moving on the screen, the disc goes in or out until it lies on the car.
std::optional<CarHit> ComOpeBaseRust::restOnCar() {
    constexpr float clearance = 0.14f;
    auto hit = hitAt(CurScreenPos);
    // The depth is capped at that of the work's middle. With the middle at 2 m, a hit at 1.9 gives
    // 1.76, and one at 2.5 gives 2.0, so the disc does not dive after a distant surface. On a miss
    // the last depth stays.
    if (hit)
        PosZ = std::min(MainCam->toScreen(hit->point).z, MainCam->toScreen(workMiddle()).z + clearance) - clearance;
    setWorldPosition(MoveRoot, MainCam->toWorld(CurScreenPos, PosZ));
    return hit;
}

void ComOpeBaseRust::onMoved() {
    float before = Progress();
    paint(restOnCar());
    // `paint` may have finished the tool; biting must not start again after `putDown` ended it.
    if (CurStep != playing || Progress() <= before) return;
    // Each gain keeps the disc biting for another 0.4 s, which bridges short gaps between strokes.
    ParticleEffectTime = world().clocks.game + 0.4;
    setBiting(true);
}

void ComOpeBaseRust::onFrame() {
    if (world().clocks.game > ParticleEffectTime) setBiting(false);
}

void ComOpeBaseRust::setBiting(bool biting) {
    // Acts on a change alone, since `onFrame` and `onMoved` repeat the same state many times over.
    if (std::exchange(Disc->enabled, biting) == biting) return;
    biting ? playParticles(Debris) : stopParticles(Debris);
    SelfAudio->pitch = biting ? 0.84f : 1.08f;
    hearContact(biting);
}

/// The view stays for the spray gun.
Routine ComOpeBaseRust::leave() {
    sendLessonEvent({{TutorialStep::secondRepair, "F_Repair_02_rust_finish"},
                     {TutorialStep::firstMessage, "F_Message_01_Repair_rust_finish"}});
    co_await seconds(0.4);
    reportFinished();
    co_await seconds(0.6);
    switchToNext();
}

void ComOpeBaseScratch::InitAssets() {
    SpotTool::InitAssets();
    ParticleSpray->colour = Paint->colour = Tint(CurCarHandler->bodyColour());
}

void ComOpeBaseScratch::setWorking(bool working) {
    if (!working) return ParticleSpray->stop();
    // Aimed before it plays, so the first drops already fly from the nozzle to the spot.
    aimJet(*ParticleSpray, hitAt(CurScreenPos));
    ParticleSpray->play();
    vibrate(0.06f, 0.3f, 0.2f);
}

void ComOpeBaseScratch::onMoved() {
    auto hit = hitAt(CurScreenPos);
    aimJet(*ParticleSpray, hit);
    paint(hit);
}

Routine ComOpeBaseScratch::leave() {
    ProcessFinished();
    reportFinished();
    playEffect("Gleam", workMiddle());
    sendLessonEvent({{TutorialStep::secondRepair, "F_Repair_02_scratch_finish"},
                     {TutorialStep::firstMessage, "F_Message_01_Repair_scratch_finish"}});
    co_await seconds(0.5);  // a look at the new paint
    CurProgressBar->SetBarVisible(false);
    co_await room()->ChangeCamPos(room()->StartCamList[room()->wideView]);
    switchToNext();
}
