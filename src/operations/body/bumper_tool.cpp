/*
 * Knocks the old bumper off with a hammer, swaps it out of sight and lets the finger drag the new
 * one onto its seat. One routine runs the sequence, and CurStep decides what a press or a drag
 * does in each phase. UseNewLogic chooses between a hammer guided by the finger and blows won in
 * the timing game. The same node plays both the old and the new bumper, so its seat is recorded at
 * the start and the later moves are measured from it.
 */
#include "operations/body/bumper_tool.h"
#include "framework/sound/sound_manager.h"
#include "operations/body/effects.h"

COMPONENT(ComOpeBaseChangeBumper);

namespace {
constexpr vec3 hammerRaised{-100, 0, 0}, hammerDown{-30, 0, 0};
constexpr float outOfSight = 3;  // metres to the side
}

void ComOpeBaseChangeBumper::InitAssets() {
    ComOpeBase::InitAssets();
    CurStep = busy;
    Bumper = CurCarHandler->ModBumper;
    RecLocalPos = Bumper->position;
    PosZ = ShowPos.z;
    HammerRoot->angles = hammerRaised;
    MoveRoot->position = HidePos;
    MoveRoot->angles = HideEulr;
    MoveRoot->hide();
}

Routine ComOpeBaseChangeBumper::changeBumper() {
    co_await showBumperView();
    MoveRoot->show();
    co_await moveTo(MoveRoot, ShowPos, 0.3f, Ease::quadOut);
    CurStep = knocking;
    ProcessShowed();
    co_await (UseNewLogic ? hammerOff() : timeBlows());
    hideHint();
    // A slide back to ShowPos may still be running from the last blow or release, and it would
    // pull against the exit.
    cancelTweens(MoveRoot);
    moveTo(MoveRoot, HidePos, 0.3f, Ease::quadIn).then([this] { MoveRoot->hide(); });
    co_await exchange();

    CurStep = dragging;
    ShowHandTip(true, 1);
    showHint("ui_hint_bumper");
    TipAreaCanvas->node().show();
    TipAreaCanvas->follows = [this] { return placeOf(seatInWorld()); };
    fadeTo(TipAreaCanvas, 0.2f, 1).repeat(true);
}

/// The room's view is made for a car of the usual length; it goes along with the nose of any other.
Tween ComOpeBaseChangeBumper::showBumperView() {
    constexpr vec3 usualSeat{1.42f, 0.1f, 0.42f};
    room()->releaseCamera();
    BumperView->takeView(room()->StartCamList[room()->bumperView]);
    // Shifts the view by as much as this seat differs from the usual one: a seat at x = 1.62 moves
    // it 0.2 along x.
    setWorldPosition(&BumperView->node(), worldPosition(&BumperView->node()) + seatInWorld() - usualSeat);
    return room()->ChangeCamPos(BumperView);
}

vec3 ComOpeBaseChangeBumper::faceOfBumper() const {
    vec3 middle = worldPosition(Bumper), ahead = forwardOf(Bumper->parent());
    // The ray starts ahead of the bumper and looks back at it, so it meets the outer face. Without
    // a hit the middle has to serve.
    auto hit = CurCarHandler->raycast({middle + ahead, -ahead}, 1);
    return hit ? hit->point : middle;
}

void ComOpeBaseChangeBumper::placeHandTip() {
    if (CurStep == dragging)
        return HandTipAnim->moveAlong({placeOf(worldPosition(Bumper)), placeOf(seatInWorld())}, 1.5f);
    vec2 target = placeOf(faceOfBumper()) - vec2(0, OffsetScreenY);
    HandTipAnim->moveAlong({placeOf(worldPosition(HammerRoot)), target}, 1.5f);
}

/// A bumper is a thin thing on the screen, with a grille in its middle: a near miss counts. It sags under the blows,
/// but the finger may stay, so the ray also sags along.
std::optional<CarHit> ComOpeBaseChangeBumper::bumperNear(vec2 screenPosition) const {
    constexpr vec2 tries[] = {{0, 0}, {0, -30}, {0, 30}, {-45, 0}, {45, 0}, {0, -60}, {0, 60}};
    const mat4 seat = glm::translate(worldMatrix(Bumper->parent()), RecLocalPos);
    // Carries a world point from where it lay on the seated bumper to where it lies on the sagged
    // one. A ray sent through it meets the sagged bumper where the plain ray would have met the
    // seated one. Outside the knocking it is the identity, and the second round repeats the first.
    const mat4 sagged = CurStep == knocking ? worldMatrix(Bumper) * glm::inverse(seat) : mat4(1);
    for (const mat4& way : {mat4(1), sagged})
        for (vec2 offset : tries) {
            // The offsets go from near to far, so the hit closest to the finger wins, and the
            // plain ray has its full round before the sagged one.
            auto hit = CurCarHandler->raycast(MainCam->rayThrough(screenPosition + offset).through(way));
            if (hit && hit->surface == CarSurface::bumper) return hit;
        }
    return std::nullopt;
}

/// A finger may lie there before the hammer comes.
void ComOpeBaseChangeBumper::ProcessPress(bool pPress, const Pointer& pData) {
    // Remembered while busy, so that hammerOff can start with a finger that is already down and
    // leave out the hand tip.
    if (CurStep == busy) hammerFinger = pPress ? std::optional(pData.position) : std::nullopt;
    if (CurStep == knocking && UseNewLogic) pPress ? guideHammer(pData.position) : releaseHammer();
    if (CurStep == dragging) pPress ? grabBumper(pData.position) : releaseBumper();
}

void ComOpeBaseChangeBumper::ProcessDrag(int, const Pointer& pData) {
    if (CurStep == busy) hammerFinger = pData.position;
    if (CurStep == knocking && UseNewLogic) guideHammer(pData.position);
    // A finger that missed the bumper when it pressed, or was down before this step began, can
    // still take hold by sliding onto it.
    if (CurStep == dragging) drag.part() ? dragBumper(pData.position) : grabBumper(pData.position);
}

// Knocking the old one off

Routine ComOpeBaseChangeBumper::hammerOff() {
    ShowHandTip(!hammerFinger);
    showHint("ui_hint_hammer", "ui_hint_hammer_how");
    while (CurDropDis <= FallFinishDis) {
        followFinger();
        // One blow at a time: the hammer must have come down and be fully raised again, so a
        // finger that stays gets a blow about every 0.2 + 0.4 = 0.6 s.
        bool ready = hammerFinger && !swinging && !returning.running();
        auto target = ready ? bumperNear(CurScreenPos) : std::nullopt;
        if (ready && !target) target = bumperNear(*hammerFinger);  // he holds the bumper itself
        if (target) swing(*target);
        co_await nextFrame();
    }
    // Back to busy, so during the exchange a finger is only remembered and cannot grab the bumper.
    CurStep = busy;
    ShowHandTip(false);
    AimMark->node().hide();
}

void ComOpeBaseChangeBumper::guideHammer(vec2 finger) {
    hammerFinger = finger;
    // Stops a slide back to ShowPos, which would work against the finger.
    cancelTweens(MoveRoot);
    ShowHandTip(false);
}

void ComOpeBaseChangeBumper::releaseHammer() {
    hammerFinger.reset();
    // A hammer in mid-swing has to land first; swing sends it back itself if the finger is gone by
    // then.
    if (!swinging) moveTo(MoveRoot, ShowPos, 0.1f, Ease::quadOut);
    ShowHandTip(true, HandWaitTime);
}

void ComOpeBaseChangeBumper::followFinger() {
    AimMark->node().show(hammerFinger.has_value());
    // The aim stands still during a swing, so the hammer comes down where it was pointed.
    if (!hammerFinger || swinging) return;
    ProcessMovePos(*hammerFinger);
    AimMark->node().position = vec3(ui::placeAt(CurScreenPos), 0);
}

// The target is taken by value because the routine lives on across frames, while the caller's own
// copy is gone after one pass of its loop.
Routine ComOpeBaseChangeBumper::swing(CarHit target) {
    swinging = true;
    co_await turnTo(HammerRoot, hammerDown, 0.2f, Ease::quadIn);
    showBlow(target);
    loosen(target);
    swinging = false;
    returning = turnTo(HammerRoot, hammerRaised, 0.4f, Ease::quadOut);
    if (!hammerFinger) moveTo(MoveRoot, ShowPos, 0.2f, Ease::quadOut);
}

void ComOpeBaseChangeBumper::showBlow(const CarHit& blow) {
    playSound("_Sounds/bumper_hit");
    vibrate(0.06f, 0.8f, 0.8f);
    playEffect("Knock", blow.point, blow.normal);
}

/// It sags on the side of the blow.
void ComOpeBaseChangeBumper::loosen(const CarHit& blow) {
    constexpr float drop = 0.02f, steepest = 4;
    float aside = (placeOf(blow.point).x - placeOf(worldPosition(Bumper)).x) / ui::screen().size.x;
    float tilt = std::clamp(std::abs(aside) * 4, 2.0f, 8.0f);
    // A blow tilts the bumper by at least 2 degrees towards its side, and repeated blows on one
    // side stop at 4. A blow on the other side tilts it back.
    CurRotateZ = std::clamp(CurRotateZ + (aside > 0 ? tilt : -tilt), -steepest, steepest);
    Bumper->angles = {0, 0, wrappedAngle(CurRotateZ)};
    Bumper->position += vec3(0, -drop, drop);
    // The sum of the drops is what hammerOff watches: 0.02 for each blow, until it exceeds
    // FallFinishDis.
    CurDropDis += drop;
}

Routine ComOpeBaseChangeBumper::timeBlows() {
    // Goes through the screen and back, so the hammer appears over the bumper's face but at the
    // depth PosZ.
    moveInWorldTo(MoveRoot, MainCam->toWorld(MainCam->toScreen(faceOfBumper()), PosZ), 0.2f, Ease::quadOut);
    MiniGameCanvas->node().show();
    MiniGameCanvas->struck.add(this, [this](bool hit) { swingInTime(hit); });
    co_await MiniGameCanvas->Play();
    MiniGameCanvas->node().hide();
    // Neither press nor drag does anything in this step, so input rests until the new bumper
    // waits.
    CurStep = oldOneLeaves;
}

Routine ComOpeBaseChangeBumper::swingInTime(bool hit) {
    ShowFinishedTip(hit ? goodHit : badHit);
    co_await turnTo(HammerRoot, hammerDown, 0.1f, Ease::quadIn);
    turnTo(HammerRoot, hammerRaised, 0.1f);
    if (!hit) co_return;
    showBlow({.point = faceOfBumper(), .normal = forwardOf(Bumper)});
    // Both values are computed from the curve and the recorded height, not added up, so the shakes
    // of several hits do not accumulate.
    tween(Bumper, 0, 1, 0.2f, Ease::linear, [this](float share) {
        Bumper->angles.z = wrappedAngle(MaxRotateZ * RotateCurve.at(share));
        Bumper->position.y = RecLocalPos.y + MaxPosY * RotateCurve.at(share);
    });
}

// The new one

Routine ComOpeBaseChangeBumper::exchange() {
    co_await moveZTo(Bumper, Bumper->position.z + MovePosToZ, 0.3f, Ease::quadOut);
    playSound("_Sounds/effect_flyout");
    co_await moveXTo(Bumper, RecLocalPos.x + outOfSight, 0.5f, Ease::quadIn);
    CurCarHandler->PaintHandlerBumper->setBlendShapeWeight(0, 0);
    Bumper->angles = vec3(0);
    // The jump to the other side happens while the bumper is out of sight. It then slides in
    // WaitingGap in front of the seat, where it waits for the finger.
    Bumper->position = RecLocalPos + vec3(-outOfSight, 0, WaitingGap);
    co_await moveXTo(Bumper, RecLocalPos.x, 0.5f, Ease::quadOut).delay(0.1f);
}

void ComOpeBaseChangeBumper::grabBumper(vec2 finger) {
    constexpr float reach = 110;  // canvas units around its middle, which is hollow
    if (!bumperNear(finger) && distance(finger, vec2(MainCam->toScreen(worldPosition(Bumper)))) > reach) return;
    drag.take(MainCam, Bumper, finger);
    ShowHandTip(false);
    vibrate(0.03f, 0.4f, 0.5f);
}

void ComOpeBaseChangeBumper::dragBumper(vec2 finger) {
    constexpr float snapsWithinSquared = 0.2f;
    drag.follow(finger);
    // It runs as on a wide rail: the plane is seen so flatly that a small slip would carry it across the room.
    vec3 least(-0.4f, 0, 0), most(0.4f, 0, WaitingGap * 1.3f);
    vec3 off = glm::clamp(Bumper->position - RecLocalPos, least, most);
    Bumper->position = RecLocalPos + off;
    // The limit is a square, so the bumper snaps within about 0.45 of the seat. At the full side
    // slip of 0.4, which uses up 0.16, z must be within about 0.2.
    if (dot(off, off) <= snapsWithinSquared) seat();
}

void ComOpeBaseChangeBumper::releaseBumper() {
    drag.drop();
    // Dropped short of the seat, it returns to its waiting place, so the next try starts from the
    // same spot.
    moveTo(Bumper, RecLocalPos + vec3(0, 0, WaitingGap), 0.2f, Ease::quadOut);
    ShowHandTip(true, HandWaitTime);
}

Routine ComOpeBaseChangeBumper::seat() {
    // Set before the first wait, so that a further drag or the release cannot pull the bumper away
    // while it settles.
    CurStep = seated;
    TipAreaCanvas->node().hide();
    co_await moveTo(Bumper, RecLocalPos, 0.15f, Ease::quadOut);
    playSound("_Sounds/joint");
    vibrate(0.08f, 1, 0.6f);
    playEffect("Gleam", faceOfBumper());
    co_await scaleTo(Bumper, 1.2f, 0.2f, Ease::quadOut);
    co_await scaleTo(Bumper, 1, 0.1f);

    ProcessFinished();
    ShowFinishedEffect();
    reportFinished();
    co_await seconds(0.5);
    co_await room()->ChangeCamPos(room()->StartCamList[room()->wideView]);
    switchToNext();
}

// The bumper belongs to the car, so a tool that ends in mid-work has to leave it seated, straight
// and at full size. Its tweens are cancelled first, since a running one would overwrite the reset.
// Until InitAssets has run there is no bumper to restore.
void ComOpeBaseChangeBumper::ProcessDestroy() {
    if (!Bumper) return;
    cancelTweens(Bumper);
    Bumper->position = RecLocalPos;
    Bumper->angles = vec3(0);
    Bumper->scale = vec3(1);
}
