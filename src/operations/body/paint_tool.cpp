/*
 * Moves a held tool over the car and turns its path into treatment. A press takes the tool up, a
 * drag moves it in short steps and calls `onMoved`, and a release lets it glide back to `ShowPos`.
 * Derived tools call `paint`, which treats the car between successive hits, updates the bar and
 * may end the work through `ClickFinishBtn`. Input counts only while `CurStep` is `playing`, which
 * `slideIn` sets once the tool has arrived.
 */
#include "operations/body/paint_tool.h"
#include "framework/widgets/operation_control.h"

COMPONENT(GameOpePathNode);

std::vector<vec2> GameOpePathNode::layAround(vec2 middle, const std::function<vec2(vec2)>& fitted) {
    std::vector<vec2> places;
    std::vector<vec3> way;
    for (vec2 point : Points) {
        point = fitted(point);
        places.push_back(middle + point);
        way.emplace_back(middle + point, 0);
    }
    node().show();
    // The way is laid anew each time the hand is placed, so the earlier dots have to go.
    node().destroyChildren();
    Spline spline(way);
    // Both ends get a dot, so a `DotCount` of 60 makes 61.
    for (int dot = 0; dot <= DotCount; ++dot)
        createTemplate("_OpeTool/PathDot", &node())->position = spline.at(float(dot) / float(DotCount));
    return places;
}

void PaintTool::InitAssets() {
    ComOpeBase::InitAssets();
    PathNode = create<GameOpePathNode>("_OpeTool/GameOpePathNode", &node());
    MoveRoot->position = HidePos;
    MoveRoot->angles = ShowEulr;
    MoveRoot->hide();
    PosZ = ShowPos.z;
    CurStep = comingIn;
    PathNode->node().hide();
    CurProgressBar->SetBarVisible(false);
    FinishBtn->hide();
}

Routine PaintTool::slideIn() {
    MoveRoot->show();
    co_await moveTo(MoveRoot, ShowPos, 0.4f, Ease::quadOut);
    CurStep = playing;
    ProcessShowed();
    ShowHandTip(true);
    showHint(HintText, HintNote);
    CurProgressBar->SetBarVisible(true);
    CurProgressBar->SetProgress(0);
    // The work may be complete from the start. `ClickFinishBtn` ignores calls outside `playing`,
    // so the step has to be set before this.
    if (Progress() >= 1) ClickFinishBtn();
}

void PaintTool::placeHandTip() {
    if (FinishBtn->shown()) return HandTipAnim->restOn(FinishBtn, {90, -20});
    auto fitted = [this](vec2 point) { return ontoCar(point); };
    // The tool works `OffsetScreenY` above the finger, so the hand's way lies that much lower than
    // the work.
    HandTipAnim->moveAlong(PathNode->layAround(placeOf(workMiddle()) - vec2(0, OffsetScreenY), fitted), 4);
}

/// Beside a small car, the point comes closer to the middle of the work.
vec2 PaintTool::ontoCar(vec2 point) const {
    constexpr float closest = 0.25f, step = 0.15f;
    const vec2 middle = MainCam->toScreen(workMiddle());
    // Tries the full distance, then 0.85, 0.7 and so on, and takes the first that meets the car.
    // If none does, the point stays where it was.
    for (float share = 1; share > closest; share -= step)
        if (hitAt(middle + share * point)) return share * point;
    return point;
}

void PaintTool::ProcessPress(bool pPress, const Pointer& pData) {
    if (CurStep != playing) return;
    if (pPress) return takeUp(pData.position);
    // A finger that came down during `comingIn` took nothing up, so there is nothing to put down.
    if (!EnableDrag) return;
    putDown();
    glideTo(ShowPos, 0.1f, Ease::quadOut);
    ShowHandTip(true, HandWaitTime);
}

void PaintTool::ProcessDrag(int pState, const Pointer& pData) {
    if (CurStep != playing || pState == GameOperationControl::dragEnds) return;
    if (!EnableDrag) takeUp(pData.position);  // the finger came down before the tool was there
    // In steps, or a fast finger that lands beside the car would leave out the last piece of its stroke.
    constexpr float longestStep = 90;
    vec2 from = vec2(CurScreenPos) - vec2(0, OffsetScreenY);
    // A jump of 200 units gives three steps of about 67; a finger at rest still gives one. The
    // loop checks `CurStep` because `onMoved` can finish the tool midway.
    int steps = 1 + int(distance(from, pData.position) / longestStep);
    for (int step = 1; step <= steps && CurStep == playing; ++step) {
        ProcessMovePos(glm::mix(from, pData.position, float(step) / float(steps)));
        onMoved();
    }
}

void PaintTool::takeUp(vec2 finger) {
    EnableDrag = true;
    // Forgets the last hit, or the first stroke would start where the tool was lifted before.
    lastHit.reset();
    cancelTweens(MoveRoot);
    ShowHandTip(false);
    ProcessMovePos(finger);
    // Noted after the move, so that `paint` does not fill in the way from the old place.
    lastSpot = CurScreenPos;
    SelfAudio->play();
    if (ContactAudio) ContactAudio->play();
    setWorking(true);
}

void PaintTool::putDown() {
    EnableDrag = false;
    SelfAudio->stop();
    if (ContactAudio) ContactAudio->stop();
    setWorking(false);
}

void PaintTool::hearContact(bool meetsCar) {
    if (ContactAudio) ContactAudio->volume = meetsCar ? 1 : 0;
}

void PaintTool::glideTo(vec3 position, float seconds, Ease ease) {
    cancelTweens(MoveRoot);
    moveTo(MoveRoot, position, seconds, ease);
    turnTo(MoveRoot, ShowEulr, seconds, ease);
}

vec3 PaintTool::aimJet(Particles& jet, const std::optional<CarHit>& hit) {
    vec3 target = hit ? hit->point : MainCam->toWorld(CurScreenPos, MainCam->toScreen(workMiddle()).z);
    vec2 nozzle = vec2(CurScreenPos) + NozzleOffset;
    nozzle.x -= ui::placeAt(CurScreenPos).x * 0.4f;  // as from a wrist: it stays on the screen, and points to the edge
    setWorldPosition(MoveRoot, MainCam->toWorld(nozzle, PosZ));
    lookAt(MoveRoot, target, upOf(&MainCam->node()));
    // Particles are to reach the target at the end of their life: 3 m in 0.5 s needs 6 m/s, spread
    // from 5.4 to 6.3. The nozzle must be in place before this is measured.
    float speed = distance(target, worldPosition(MoveRoot)) / jet.life.most;
    jet.speed = {speed * 0.9f, speed * 1.05f};
    return target;
}

/// A fast finger jumps from one side of the car to the other; all that lay between counts.
void PaintTool::paint(const std::optional<CarHit>& hit) {
    constexpr float stepLength = 70;  // canvas units
    vec2 to = CurScreenPos, from = std::exchange(lastSpot, to);
    int steps = int(std::ceil(distance(from, to) / stepLength));
    bool painted = false;
    // Covers the spots in between; the end is `hit` itself. For 200 units there are three steps,
    // so two rays are cast here, and none when the spot has not moved.
    for (int step = 1; step < steps; ++step) painted |= strokeTo(hitAt(glm::mix(from, to, float(step) / float(steps))));
    // `strokeTo` comes first on purpose: behind `painted`, it would be skipped whenever an earlier
    // stroke had landed.
    if (strokeTo(hit) || painted) showProgress();
}

bool PaintTool::strokeTo(std::optional<CarHit> hit) {
    constexpr float longestStroke = 1.5f;  // metres; between hits further apart the line would run through the car
    if (hit && !worksOn(hit->surface)) hit.reset();
    // A miss is stored too, so the stroke breaks there and the next hit begins a new one as a
    // single dab.
    auto from = std::exchange(lastHit, hit);
    if (!hit) return false;
    if (!from || distance(from->rest, hit->rest) > longestStroke) from = hit;
    CurCarHandler->treat(SelfOpe->Type, *from, *hit, PaintBrushSize, PaintStrength);
    return true;
}

void PaintTool::showProgress() {
    float progress = Progress();
    CurProgressBar->SetProgress(progress);
    if (progress >= 1) return ClickFinishBtn();
    // The key appears once. Painting may go on beside it, and reaching 1 still finishes the tool.
    if (FinishBtn->shown() || progress <= ShowFinishPercent) return;
    CurProgressBar->SetBarVisible(false);
    hideHint();
    FinishBtn->show();
    FinishBtn->scale = vec3(0);
    scaleTo(FinishBtn, 1, 0.3f, Ease::backOut);
}

void PaintTool::ClickFinishBtn() {
    // The key, `showProgress` and `slideIn` all lead here; the first call wins.
    if (CurStep != playing) return;
    CurStep = finished;
    // Follows the change of `CurStep`, which `setWorking` may look at: the wash tools hide their
    // turn marks by it.
    putDown();
    CurProgressBar->SetProgress(1);
    FinishBtn->hide();
    ProcessFinalPaint();
    ShowFinishedEffect();
    HideTool();
    leave();
}

void PaintTool::HideTool() {
    glideTo(HidePos, 0.3f, Ease::quadIn);
    // The delay equals the glide, so the tool is hidden once it has left.
    tweenDelay(MoveRoot, 0.3f).then([this] { MoveRoot->hide(); });
}
