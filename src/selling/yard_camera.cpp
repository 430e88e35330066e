/*
 * Moves and zooms the yard's camera in two stages. onFrame adapts the sizes to the screen, reads
 * the fingers and counts the idle time; onLateFrame then carries out a glide or holds the camera
 * within its limits, and lets an overdone zoom spring back. CurCamMoveType links the two: glideTo
 * starts a glide, and a pan, a pinch or stay breaks it off. The limits for the place depend on the
 * zoom, so they are worked out anew whenever they are applied.
 */
#include "selling/yard_camera.h"
#include "core/game_config.h"
#include "engine/space/pose.h"
#include <algorithm>
#include <cmath>

COMPONENT(YardCamera);

namespace {
constexpr float overZoomIn = 2, overZoomOut = 4;  // how far a pinch may pass the limits
constexpr float pinchHold = 0.1f, springRate = 20;
constexpr float pinchUnitsForWholeSize = 500;
constexpr float nearEnough = 0.01f;

// Lands on the target once it is within the step plus nearEnough. A step of 0 lands as well, which
// also keeps a way of 0 from being divided by.
template<class Value> Value moveTowards(Value from, Value to, float step) {
    float way = glm::distance(from, to);
    return way <= step + nearEnough || step <= 0 ? to : from + (to - from) * (step / way);
}
}

void YardCamera::onCreate() {
    m_camera = node().find<Camera>();
    CarmrePos = node().position;
    followScreen();
}

/// Sizes are heights: a taller screen must see more, or the outer ports are cut off.
void YardCamera::followScreen() {
    // The exchange keeps the new ratio, so sizes grow only by the change since the last call. From
    // the initial 1 to a ratio of 2, a home size of 18 becomes 36; later frames multiply by 1.
    const float taller = GameConfig::ScreenRatio / std::exchange(screenRatio, GameConfig::ScreenRatio);
    for (float* size : {&m_camera->size, &CamPinchLimit.z, &CamOrSize}) *size *= taller;
}

void YardCamera::onFrame() {
    followScreen();
    m_IsPinched = ui::fingers().size() >= 2 ? pinchHold : std::max(m_IsPinched - world().clocks.frame, 0.0f);
    followFingers();
    if (!MoveTouchStop) countIdleTime();
}

void YardCamera::followFingers() {
    auto fingers = ui::fingers();
    if (fingers.empty()) panning = false;
    if (float apart = ui::pinch(); apart != 0) {
        OnPinchEvent(apart * m_camera->size / pinchUnitsForWholeSize);
        // The finger left over after a pinch goes on panning without a new drag.
        panning = true;
    }
    // Forgetting the last place keeps the view from jumping when a single finger takes over again.
    if (fingers.size() != 1 || MoveTouchStop || scripted) return lastFinger.reset();

    const Pointer& finger = fingers[0];
    panning = panning || finger.dragged;
    if (panning && lastFinger) panBy(finger.position - *lastFinger);
    lastFinger = finger.position;
}

/// The ground stays under the finger.
void YardCamera::panBy(vec2 screenWay) {
    auto groundAt = [this](vec2 point) {
        Ray ray = m_camera->rayThrough(point);
        return ray.at(-ray.from.y / ray.direction.y);
    };
    // Only the difference between two ground points counts, so the way may be measured from the
    // screen's corner. Height is left alone.
    vec3 way = groundAt(screenWay) - groundAt({0, 0});
    node().position -= vec3(way.x, 0, way.z);
    CurCamMoveType = CamMoveType::None;
}

void YardCamera::OnPinchEvent(float pDelta) {
    if (MoveTouchStop || scripted) return;
    // With the default limits a pinch can reach sizes from 12 to 42; springBack later returns them
    // to 14 to 38.
    m_camera->size = std::clamp(m_camera->size - pDelta, CamPinchLimit.x - overZoomIn, widest() + overZoomOut);
    m_IsPinched = pinchHold;
    CurCamMoveType = CamMoveType::None;
    keepWithinLimits();
}

void YardCamera::countIdleTime() {
    if (ui::fingerCameDown() || panning) moveTimer = idleSeconds;
    else if (moveTimer > 0 && node().position != CarmrePos && (moveTimer -= world().clocks.frame) <= 0) goHome();
}

void YardCamera::glideTo(vec3 position, float size) {
    CurCamMoveType = CamMoveType::MoveTo;
    CamMoveToPos = position;
    CamOrSize = size;
    // Speeds in proportion to the way make place and size arrive together: at a factor of 1.25 a
    // glide of 20 metres runs at 25 a second and takes 0.8 s, as does one of 5.
    CamMoveLerp = glm::distance(node().position, position) * CamMoveFactor;
    CamPinchLerpSpeed = std::abs(size - m_camera->size) * CamMoveFactor;
}

void YardCamera::stay() {
    moveTimer = -1;
    CurCamMoveType = CamMoveType::None;
}

bool YardCamera::stepTowards(vec3 position, float size, float way) {
    float left = glm::distance(node().position, position);
    // Also true when nothing is left to go, so the divisions below never meet a 0.
    bool arrives = left <= way;
    node().position = arrives ? position : mix(node().position, position, way / left);
    m_camera->size = arrives ? size : glm::mix(m_camera->size, size, way / left);
    return arrives;
}

vec3 YardCamera::placeToSee(vec3 ground) const {
    vec3 ahead = forwardOf(&node());
    // Goes back along the line of sight up to home's height. Looking along (0, -0.6, 0.8) with
    // home 30 above the spot, the factor is -50 and the place lies 40 behind it.
    return ground + ahead * ((CarmrePos.y - ground.y) / ahead.y);
}

bool YardCamera::seesCar(vec3 ground) const {
    constexpr float reach = 4;  // metres from its middle, with its shadow
    // Turns metres into screen units: at size 20 on a screen 2000 high, 4 metres are 4 / 20 * 1000
    // = 200.
    const vec2 screen = ui::screen().size, margin(reach / m_camera->size * screen.y / 2);
    const vec2 point = m_camera->toScreen(ground);
    return glm::clamp(point, -margin, screen + margin) == point;
}

vec3 YardCamera::outOfSight(vec3 onRoad) const {
    // Steps one metre at a time away from x = 0, judged by where the camera is now.
    const float outwards = glm::sign(onRoad.x);
    while (seesCar(onRoad)) onRoad.x += outwards;
    return onRoad;
}

void YardCamera::onLateFrame() {
    if (CurCamMoveType == CamMoveType::MoveTo) glide();
    else keepWithinLimits();
    if (m_IsPinched <= 0 && !scripted) springBack();
}

void YardCamera::glide() {
    float time = world().clocks.frame;
    node().position = moveTowards(node().position, CamMoveToPos, time * CamMoveLerp);
    m_camera->size = moveTowards(m_camera->size, CamOrSize, time * CamPinchLerpSpeed);
    if (node().position == CamMoveToPos && m_camera->size == CamOrSize) CurCamMoveType = CamMoveType::None;
}

/// It ends exactly on the limit, for a camera that never rests is drawn in every frame.
void YardCamera::springBack() {
    float& size = m_camera->size;
    float allowed = std::clamp(size, CamPinchLimit.x, widest());
    // At 60 frames a second this covers a third of the gap in each: 40 goes to about 39.33 on its
    // way to 38.
    size = moveTowards(size, allowed, std::abs(allowed - size) * std::min(springRate * world().clocks.frame, 1.0f));
}

void YardCamera::UpdateMoveLimit() {
    // Zooming in widens the limits: at size 14 with 38 as the widest, each side gains 24. Beyond
    // the widest they shrink.
    float closer = widest() - m_camera->size;
    MoveLimitVec = MoveLimitBaseV4 + vec4(-closer, closer, -closer, closer);
}

void YardCamera::keepWithinLimits() {
    UpdateMoveLimit();
    vec3& position = node().position;
    // Shrunken limits can cross, where std::clamp would be undefined; here the upper one wins.
    position.x = std::min(std::max(position.x, MoveLimitVec.x), MoveLimitVec.y);
    position.z = std::min(std::max(position.z, MoveLimitVec.z), MoveLimitVec.w);
}
