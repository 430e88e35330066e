/*
 * Changes one wheel in a chain of coroutines: drill the old nails out one by one, roll the old
 * wheel away and the new one in, then drive the new nails in. The finger only sets EnablePress;
 * turnNail reads it each frame and clears it when a nail is done. CurNailIndex picks the nail that
 * drill and turning share, and CurStep tells the press handler and setDrilling which phase it is.
 */
#include "operations/body/wheel_tool.h"
#include "core/tutorial_steps.h"
#include "framework/sound/sound_manager.h"
#include "operations/body/effects.h"
#include "operations/lesson_event.h"

COMPONENT(ComOpeBaseChangeWheel);

namespace {
constexpr float besideCar = 0.3f, outOfSight = 1.5f;  // metres from the hub: outwards, and along the car
constexpr float drillStandOff = 1;
}

bool ComOpeBaseChangeWheel::canWorkOn(const GameCarHandler& car) const {
    int index = SelfOpe->Index;
    return index >= 0 && index < std::ssize(car.CreateRoot_WheelHub) && car.CreateRoot_WheelHub[index]->child(0) &&
           !car.Shape().nailPlaces.empty();
}

void ComOpeBaseChangeWheel::InitAssets() {
    constexpr float usualRadius = 0.33f;
    ComOpeBase::InitAssets();
    CurStep = toNextOldNail;
    WheelRoot = CurCarHandler->CreateRoot_WheelHub[SelfOpe->Index];
    FindNails(false);
    CameraExTrans = create<Camera>("_Car/_Car_Camera_ChangeWheel", CurCarHandler->WheelRoteRoot[SelfOpe->Index]);
    // The camera stands back in proportion to the wheel: at a radius of 0.396 m its offset grows
    // 1.2 times.
    CameraExTrans->node().position *= CurCarHandler->Shape().wheelRadius / usualRadius;
    MoveRoot->hide();
}

// With inSeats it takes what sits in each child of the group, so that the seat itself stays put; a
// child that holds nothing counts as the nail.
void ComOpeBaseChangeWheel::FindNails(bool inSeats) {
    auto group = WheelRoot->child(0)->findNode("Car_Nail_Group");
    group->show();
    NailModels.clear();
    for (Node* child : group->children())
        NailModels.push_back(inSeats && child->child(0) ? child->child(0) : Ref<Node>(child));
}

Routine ComOpeBaseChangeWheel::changeWheel() {
    room()->releaseCamera();
    const auto& done = Repair::FinishedOpes;
    const bool fromWheelToWheel = !done.empty() && done.back() == OpeType::ChangeWheel;
    if (!fromWheelToWheel) co_await room()->ChangeCamPos(room()->StartCamList[room()->wideView]);
    co_await room()->ChangeCamPos(CameraExTrans);
    co_await drillOut();
    co_await swapWheel();
    co_await driveIn();

    ProcessFinished();
    sendLessonEvent({{TutorialStep::firstMessage, "F_Message_01_Repair_changewheel_finish"}});
    ShowFinishedEffect();
    playEffect("Gleam", toWorld(WheelRoot, {0.2f, 0, 0}));
    reportFinished();
    co_await seconds(0.2);
    switchToNext();
}

Routine ComOpeBaseChangeWheel::drillOut() {
    showHint("ui_hint_drill", "ui_hint_drill_how");
    for (CurNailIndex = 0; CurNailIndex < std::ssize(NailModels); ++CurNailIndex) {
        co_await moveDrillToNail();
        ShowHandTip(!EnablePress, CurNailIndex == 0 ? 0 : HandWaitTime);
        co_await turnNail(drillingOut);
        CurStep = toNextOldNail;
        DropNail(nail());
    }
    CurStep = toNextNewNail;
    hideHint();
    // Not awaited, so the drill backs off while the wheel already comes off the hub; driveIn does
    // wait for it.
    withdrawDrill();
}

Routine ComOpeBaseChangeWheel::swapWheel() {
    co_await moveXTo(WheelRoot->child(0), besideCar, 0.2f, Ease::quadOut);
    playSound("_Sounds/effect_flyout");
    removeDroppedNails();  // behind the wheel, where nobody sees them go
    co_await rollWheel(-outOfSight, Ease::quadIn);

    // NailModels still lists the dropped nails, so it is filled again after the fitting. The new
    // nails are then drawn out by InDis before any turning, since turnNail works out their seat
    // from where they stand.
    CurCarHandler->fitWheel(SelfOpe->Index);
    FindNails(true);
    for (Node* loose : NailModels) loose->position.x += InDis;
    WheelRoot->child(0)->position = {besideCar, 0, outOfSight};
    co_await rollWheel(0, Ease::quadOut);
    co_await moveXTo(WheelRoot->child(0), 0, 0.2f, Ease::quadIn);
    playSound("_Sounds/joint");
    vibrate(0.06f, 0.7f, 0.4f);
}

Tween ComOpeBaseChangeWheel::rollWheel(float toZ, Ease ease) {
    auto wheel = WheelRoot->child(0);
    float radius = CurCarHandler->Shape().wheelRadius;
    return tween(wheel, wheel->position.z, toZ, 0.4f, ease, [=](float z) {
        wheel->position.z = z;
        // Rolls without slipping: the angle in radians is z divided by the radius, so 1.5 m at a
        // radius of 0.33 m make about 260 degrees.
        wheel->angles.x = wrappedAngle(glm::degrees(z / radius));
    });
}

Routine ComOpeBaseChangeWheel::driveIn() {
    showHint("ui_hint_tighten", "ui_hint_drill_how");
    for (CurNailIndex = 0; CurNailIndex < std::ssize(NailModels); ++CurNailIndex) {
        co_await moveDrillToNail();
        ShowHandTip(!EnablePress, HandWaitTime);
        co_await turnNail(drivingIn);
        CurStep = toNextNewNail;
        playSound("_Sounds/click_001");
    }
    co_await withdrawDrill();
}

Routine ComOpeBaseChangeWheel::turnNail(Step step) {
    constexpr float turnsOfThread = 3.5f;
    bool outwards = step == drillingOut;
    // CurPercent runs from 0 to 1 outwards and from 1 to 0 inwards, and seat is the nail's x at 0:
    // a new nail standing at 0.08 with an InDis of 0.08 has its seat at 0. The clamp lets
    // CurPercent meet the goal exactly, which the end of the loop relies on.
    float travel = outwards ? NailDis : InDis, goal = outwards ? 1 : 0;
    CurStep = step;
    CurPercent = 1 - goal;
    float seat = nail()->position.x - travel * CurPercent;
    while (CurPercent != goal) {
        co_await nextFrame();
        setDrilling(EnablePress);
        if (!EnablePress) continue;
        float advance = float(world().clocks.frame) * WorkSpeed;
        CurPercent = std::clamp(CurPercent + (outwards ? advance : -advance), 0.0f, 1.0f);
        nail()->position.x = seat + travel * CurPercent;
        nail()->angles.x = wrappedAngle(-360 * turnsOfThread * CurPercent);
        Socket->angles.x = wrappedAngle(-nail()->angles.x);
        setWorldPosition(MoveRoot, drillPlace(0));
    }
    // A finger that stays down does not go on to the next nail; that takes a new press.
    EnablePress = false;
    setDrilling(false);
}

void ComOpeBaseChangeWheel::ProcessPress(bool pPress, const Pointer&) {
    EnablePress = pPress;
    if (pPress) return ShowHandTip(false);
    if (CurStep == drillingOut || CurStep == drivingIn) ShowHandTip(true, HandWaitTime);
}

// turnNail calls this each frame, so only a change of state starts or stops the effects. CurStep
// must be set before, as it picks the strength.
void ComOpeBaseChangeWheel::setDrilling(bool drilling) {
    if (std::exchange(m_Played, drilling) == drilling) return;
    if (!drilling) {
        stopParticles(Sparks);
        return stopVibration();
    }
    float strength = CurStep == drillingOut ? 0.15f : 0.2f;
    SelfAudio->play();
    playParticles(Sparks);
    vibrate(0.67f, strength, strength);
}

vec3 ComOpeBaseChangeWheel::drillPlace(float standOff) const {
    constexpr float headHeight = 0.017f;
    return toWorld(nail(), {headHeight + standOff, 0, 0});
}

Tween ComOpeBaseChangeWheel::moveDrillToNail() {
    // The first nail of a round brings the drill out of hiding, one metre off; for the others it
    // glides on from the nail before. A withdrawal still under way is cancelled, or its end would
    // hide the drill again.
    if (CurNailIndex == 0) {
        cancelTweens(MoveRoot);
        MoveRoot->show();
        setWorldTurn(MoveRoot, turnTowards(cross(-rightOf(WheelRoot), vec3(0, 1, 0))));
        setWorldPosition(MoveRoot, drillPlace(drillStandOff));
    }
    return moveInWorldTo(MoveRoot, drillPlace(0), 0.3f, Ease::quadOut);
}

Tween ComOpeBaseChangeWheel::withdrawDrill() {
    vec3 away = worldPosition(MoveRoot) + rightOf(WheelRoot) * drillStandOff;
    return moveInWorldTo(MoveRoot, away, 0.3f, Ease::quadIn).then([this] { MoveRoot->hide(); });
}

void ComOpeBaseChangeWheel::DropNail(Node* nail) {
    setParentInPlace(nail, &room()->node());
    for (auto [from, to, thickness] : {std::tuple(-0.06f, 0.f, 0.014f), {0, 0.023f, 0.03f}}) {  // thread, and head
        auto form = nail->add<BoxCollider>();
        form->size = {to - from, thickness, thickness};
        form->centre.x = (from + to) / 2;
    }
    turnBy(nail, {0, 0, world().random.between(-30.0f, 30.0f)});
    auto body = nail->add<Body>();
    body->velocity = rightOf(WheelRoot) * 0.35f;
    body->bounce = 0.3f;
    body->spinDrag = 3;
    body->centreOfMass.x = -0.03f;  // so that few stand on their heads
    droppedNails.push_back(nail);
}

void ComOpeBaseChangeWheel::removeDroppedNails() {
    // The list is emptied before the nails go, so ProcessDestroy may call this again after
    // swapWheel.
    for (auto& dropped : std::exchange(droppedNails, {}))
        if (dropped) dropped->destroy();
}

void ComOpeBaseChangeWheel::ProcessDestroy() {
    removeDroppedNails();
    if (CameraExTrans) CameraExTrans->node().destroy();
}
