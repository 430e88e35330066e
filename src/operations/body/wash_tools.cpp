#include "operations/body/wash_tools.h"
#include "core/game_config.h"
#include "core/tutorial_steps.h"
#include "operations/body/effects.h"
#include "operations/lesson_event.h"

COMPONENT(ComOpeBaseBubble);
COMPONENT(ComOpeBaseWater);

namespace {
constexpr float lowestPitch = 25, highestPitch = 50;
constexpr float restingMark = 0.6f;
constexpr float turningIsLearnt = 100;  // degrees
constexpr float dryingTime = 3;         // seconds

/// How fast a tool at this distance from the screen's middle turns the view: -1 at the low edge, 1 at the high one.
float pullOfEdge(float place, vec2 limits) {
    const auto& config = GameConfig::Instance();
    float edge = config.ToolRotateCarHalfEdge;
    if (place < limits.x) return -config.ToolRotateCarCurve.at((place - limits.x) / (-edge - limits.x));
    if (place > limits.y) return config.ToolRotateCarCurve.at((place - limits.y) / (edge - limits.y));
    return 0;
}
}

void WashTool::InitAssets() {
    PaintTool::InitAssets();
    TurnLeftMark->alpha = TurnRightMark->alpha = 0;
    for (auto& before : room()->node().findAll<WashTool>())
        if (!floor) floor = std::exchange(before->floor, nullptr);
    if (!floor) floor = create<WetFloor>("_OpeTool/Fx/WetFloor", &room()->node());
}

void WashTool::onDestroy() {
    PaintTool::onDestroy();
    if (floor) floor->dryUp(dryingTime);
}

float WashTool::Progress() const {
    return std::clamp(1 - PaintFinishPercent + CurCarHandler->treatedShare(SelfOpe->Type), 0.0f, 1.0f);
}

vec3 WashTool::workMiddle() const { return worldPosition(room()->CamRotateY); }

Routine WashTool::comeIn(std::optional<float> timeToWideView) {
    if (timeToWideView) {
        room()->releaseCamera();
        co_await room()->ChangeCamPos(room()->StartCamList[room()->wideView], {}, *timeToWideView);
    }
    mountCamera();
    for (auto& mark : {TurnLeftMark, TurnRightMark}) fadeTo(mark, restingMark, 0.4f);
    slideIn();
}

/// The view rises into its working range now, so that it does not jump at the first touch.
void WashTool::mountCamera() {
    Node* camera = &MainCam->node();
    auto pitch = room()->CamRotateX;
    setParentInPlace(camera, room()->CamRotateY);
    pitch->angles = camera->angles;
    setParentInPlace(camera, pitch);
    turnAbout(pitch, Axis::x, std::clamp(signedAngle(pitch->angles.x), lowestPitch, highestPitch), 0.4f,
              Ease::quadInOut);
}

/// The hand wipes over what can be seen. With that done, it shows a forgotten wheel, or the edge that turns the view to
/// where more is left.
void WashTool::placeHandTip() {
    constexpr float mostlyDone = 0.2f, quarterTurn = 90;
    if (FinishBtn->shown() || leftInSight(0) > mostlyDone) return PaintTool::placeHandTip();
    if (auto wheel = wheelInSight()) {
        const vec2 place = placeOf(*wheel) - vec2(0, OffsetScreenY), aside(70, 0);
        return HandTipAnim->moveAlong({place - aside, place + aside, place - aside}, 1.5f);
    }
    const bool left = leftInSight(quarterTurn) > leftInSight(-quarterTurn);
    const vec2 edge = ui::placeOf(&(left ? TurnLeftMark : TurnRightMark)->node());
    HandTipAnim->moveAlong({{0, edge.y}, edge}, 1.5f);
}

/// The share of the car's middle that is still to do, as seen after a turn of the view by so many degrees.
float WashTool::leftInSight(float turn) const {
    constexpr int across = 2, up = 1;  // rays on both sides of the middle: few, for each takes a tenth of a millisecond
    constexpr vec2 step{130, 75};      // canvas units between them
    const vec3 pivot = workMiddle();
    const glm::quat turned = glm::angleAxis(glm::radians(turn), vec3(0, 1, 0));
    int seen = 0, left = 0;
    for (int x = -across; x <= across; ++x)
        for (int y = -up; y <= up; ++y) {
            const Ray ray = MainCam->rayThrough(vec2(MainCam->toScreen(pivot)) + step * vec2(x, y));
            auto hit = CurCarHandler->raycast({pivot + turned * (ray.from - pivot), turned * ray.direction});
            if (!hit) continue;
            ++seen;
            left += !CurCarHandler->isWashed(SelfOpe->Type, *hit);
        }
    return seen > 0 ? float(left) / float(seen) : 0;
}

/// Wheels count for much and are easily overlooked, and of them the tyre below.
std::optional<vec3> WashTool::wheelInSight() const {
    const vec3 toTyre(0, -0.85f * CurCarHandler->Shape().wheelRadius, 0);
    for (auto& hub : CurCarHandler->CreateRoot_WheelHub)
        for (vec3 place : {worldPosition(hub), worldPosition(hub) + toTyre}) {
            auto hit = hitAt(vec2(MainCam->toScreen(place)));
            if (hit && isWheel(hit->surface) && !CurCarHandler->isWashed(SelfOpe->Type, *hit)) return hit->point;
        }
    return std::nullopt;
}

void WashTool::onFrame() {
    if (!EnableDrag) return;
    orbit();
    auto hit = hitAt(CurScreenPos);
    const vec3 landing = aimJet(*ParticleSpray, hit);
    Fan->span(*MainCam, worldPosition(MoveRoot), landing);
    wetFloor(hit);
    showSplash(hit);
    hearContact(hit.has_value());
    paint(hit);
}

void WashTool::orbit() {
    const auto& config = GameConfig::Instance();
    vec2 place = ui::placeAt(CurScreenPos);
    vec2 pull{pullOfEdge(place.x, config.ToolRotateXLimitVec), pullOfEdge(place.y, config.ToolRotateYLimitVec)};
    vec2 turn = pull * config.ToolRotateCarSpeed * float(world().clocks.frame);
    float &yaw = room()->CamRotateY->angles.y, &pitch = room()->CamRotateX->angles.x;
    yaw = wrappedAngle(yaw - turn.x);
    pitch = std::clamp(signedAngle(pitch) + turn.y, lowestPitch, highestPitch);
    TurnLeftMark->alpha = pull.x < 0 ? 1 : restingMark;
    TurnRightMark->alpha = pull.x > 0 ? 1 : restingMark;
    noteTurn(turn.x);
}

bool WashTool::knowsTurning() const { return seen.y - seen.x >= turningIsLearnt; }

/// The wheels are the next thing to tell.
void WashTool::noteTurn(float degrees) {
    if (knowsTurning()) return;
    facing += degrees;
    seen = {std::min(seen.x, facing), std::max(seen.y, facing)};
    if (knowsTurning() && !FinishBtn->shown() && !CurCarHandler->isHumanPowered())
        showHint(HintText, "ui_hint_wheels_too");
}

/// What hits the car runs off its nearest side; what misses it falls where it is aimed.
void WashTool::wetFloor(const std::optional<CarHit>& hit) {
    auto spot = MainCam->rayThrough(CurScreenPos).onPlane(vec3(0), {0, 1, 0});
    if (hit) {
        const Bounds& car = CurCarHandler->Shape().bounds;
        vec3 off = hit->rest - car.middle();
        const vec3 half = car.size() / 2.f, toEdge = half - glm::abs(off);
        const int axis = toEdge.x < toEdge.z ? 0 : 2;
        off[axis] = std::copysign(half[axis], off[axis]);
        spot = toWorld(CurCarHandler->CarModelRoot, car.middle() + off);
    }
    const vec2 poured = floorGets * world().clocks.frame;
    if (floor && spot) floor->pour(*spot, floorReach, poured.x, poured.y);
}

void WashTool::showSplash(const std::optional<CarHit>& hit) {
    if (hit) {
        setWorldPosition(Splash, hit->point + hit->normal * 0.08f);
        setWorldTurn(Splash, turnTowards(hit->normal));
    }
    if (std::exchange(splashing, hit.has_value()) == hit.has_value()) return;
    hit ? playParticles(Splash) : stopParticles(Splash);
}

void WashTool::setWorking(bool working) {
    Fan->node().show(working);
    if (working) {
        playParticles(&ParticleSpray->node());
        return vibrate(0.06f, 0.3f, 0.2f);
    }
    stopParticles(&ParticleSpray->node());
    showSplash(std::nullopt);
    TurnLeftMark->alpha = TurnRightMark->alpha = CurStep == playing ? restingMark : 0;
}

void ComOpeBaseBubble::InitAssets() {
    WashTool::InitAssets();
    PaintFinishPercent = CurCarHandler->BubbleFinishLimit;
}

/// The camera stays on its pivots, for the water goes on from the same side.
Routine ComOpeBaseBubble::leave() {
    ProcessFinished();
    playEffect("Bubbles", workMiddle());
    sendLessonEvent({{TutorialStep::firstRepair, "F_Repair_01_bubble_finish"},
                     {TutorialStep::firstMessage, "F_Message_01_Repair_bubble_finish"},
                     {TutorialStep::secondMessage, "F_Message_02_Repair_bubble_finish"}});
    reportFinished();
    co_await seconds(0.5);
    switchToNext();
}

void ComOpeBaseWater::InitAssets() {
    WashTool::InitAssets();
    PaintFinishPercent = CurCarHandler->WaterFinishLimit;
}

void ComOpeBaseWater::ShowTool() { comeIn(Repair::IsFinished(OpeType::Bubble) ? std::nullopt : std::optional(1.5f)); }

Routine ComOpeBaseWater::leave() {
    ProcessFinished();
    playEffect("CarGleam", workMiddle());
    sendLessonEvent({{TutorialStep::firstRepair, "F_Repair_01_water_finish"},
                     {TutorialStep::firstMessage, "F_Message_01_Repair_water_finish"},
                     {TutorialStep::secondMessage, "F_Message_02_Repair_water_finish"}});
    reportFinished();
    co_await turnTo(room()->CamRotateY, vec3(0), 1, Ease::quadInOut);
    room()->releaseCamera();
    switchToNext();
}
