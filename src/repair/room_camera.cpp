// The room's one camera: moves between stored views, and the orbit under a finger.
#include "core/game_config.h"
#include "core/game_data.h"
#include "framework/widgets/operation_control.h"
#include "repair/room.h"

namespace {
constexpr float nearWhileWorking = 0.2f, nearWhileOrbiting = 0.7f;  // metres
constexpr float widestForVideo = 65;                                // degrees
constexpr vec2 orbitPitch{13, 60};
constexpr vec2 idleTurn{0.1f, 0};  // as a finger's way in each frame

float moveTime(float distance, float longest) { return distance < 1 ? 0.5f : std::min(distance / 2, longest); }

/// The way between two views. One that leads far round the car swings about it, clear of its ends and with the car in
/// sight all the time; any other is straight.
class CameraWay {
public:
    CameraWay(const View& from, const View& to)
        : from(from), to(to), start(bearing(from)), swing(signedAngle(bearing(to) - start)) {}

    /// At full speed from the start, a swing would whip the room past.
    Ease ease() const { return isStraight() ? Ease::cubicOut : Ease::sineInOut; }

    View at(float share) const {
        constexpr float clearRadius = 4.8f;  // metres
        constexpr vec3 carMiddle{0, 0.6f, 0};
        if (isStraight()) return between(from, to, share);

        View view = between(turned(from, -start), turned(to, -start - swing), share);
        float bulge = std::max(0.0f, clearRadius - (radius(from) + radius(to)) / 2);
        float onTheWay = 4 * share * (1 - share);  // 0 at both ends
        view.eye += onTheWay * bulge * vec3(0, 0.2f, 1);
        view.turn = glm::slerp(view.turn, turnTowards(carMiddle - view.eye), onTheWay);
        return turned(view, start + swing * share);
    }

private:
    bool isStraight() const {
        constexpr float widest = 55;  // degrees
        return std::abs(swing) < widest;
    }
    static float bearing(const View& view) { return glm::degrees(std::atan2(view.eye.x, view.eye.z)); }
    static float radius(const View& view) { return std::hypot(view.eye.x, view.eye.z); }
    static View turned(const View& view, float yaw) {
        quat turn = turnOf({0, yaw, 0});
        return {turn * view.eye, turn * view.turn};
    }
    static View between(const View& one, const View& other, float share) {
        return {glm::mix(one.eye, other.eye, share), glm::slerp(one.turn, other.turn, share)};
    }

    View from, to;
    float start, swing;  ///< degrees about the car
};

/// Keeps the width that the camera beside it sees when the window gets another shape.
class ScreenLens : public Component {
public:
    void onFrame() override {
        const float now = GameRepairRoomManager::lensRatio();
        node().find<Camera>()->fov *= now / std::exchange(ratio, now);
    }

private:
    float ratio = GameRepairRoomManager::lensRatio();
};

/// The share of the way that something closing in at `rate` covers in this frame.
float closingShare(float rate) { return std::clamp(float(world().clocks.frame) * rate, 0.0f, 1.0f); }

RefList<Camera> viewsNamed(Node& place, const std::string& prefix) {
    RefList<Camera> views;
    while (auto view = place.findNode(prefix + std::to_string(views.size()))) views.push_back(view->find<Camera>());
    return views;
}
}

float GameRepairRoomManager::lensRatio() {
    constexpr float most = 1.7f;  // of a window three times as tall as wide
    return std::min(GameConfig::ScreenRatio, most);
}

void GameRepairRoomManager::findViews() {
    MainCam->node().add<ScreenLens>();
    StartCamList = viewsNamed(node(), "StartCamList_");
    EndCamList = viewsNamed(node(), "EndCamList_");
}

Tween GameRepairRoomManager::ChangeCamPos(const Camera* pCamTrans, std::function<void()> pEndAc, float pAnimTime) {
    cancelTweens(&MainCam->node());
    CameraView = GameData::EnableVideo ? std::min(pCamTrans->fov, widestForVideo) : pCamTrans->fov;
    MainCam->nearPlane = nearWhileWorking;
    View from = MainCam->now(), to = pCamTrans->now();
    float duration = moveTime(distance(from.eye, to.eye), pAnimTime);
    tween(MainCam, from.fov / lensRatio(), CameraView, duration, Ease::linear,
          [this](float fov) { MainCam->fov = fov * lensRatio(); });
    const CameraWay way(from, to);
    Tween move = tween(MainCam, 0, 1, duration, way.ease(), [this, way](float share) {
        View view = way.at(share);
        setWorldPosition(&MainCam->node(), view.eye);
        setWorldTurn(&MainCam->node(), view.turn);
    });
    return pEndAc ? move.then(std::move(pEndAc)) : move;
}

void GameRepairRoomManager::jumpToView(const Camera* view) {
    cancelTweens(&MainCam->node());
    takeWorldPose(&MainCam->node(), &view->node());
    MainCam->fov = view->fov * lensRatio();
}

void GameRepairRoomManager::releaseCamera() {
    setParentInPlace(&MainCam->node(), &node());
    for (auto& pivot : {CamRotateY, CamRotateX}) {
        cancelTweens(pivot);
        pivot->angles = vec3(0);
    }
    CamRotateX->position = vec3(0);
}

void GameRepairRoomManager::SetCamDragEnable(bool pEnable, bool pAutoRotate) {
    if (CamRotateYaw) {
        CamRotateYaw->enabled = false;
        CamRotateYaw->removeSelf();
    }
    CamRotateYaw = nullptr;
    releaseCamera();
    MainCam->nearPlane = pEnable ? nearWhileOrbiting : nearWhileWorking;
    EnableAutoRotateCar = pEnable && pAutoRotate;
    EnablePress = m_DisableDrag = false;
    turning = {};
    if (!pEnable) return;

    CamRotateY->angles = worldAngles(&MainCam->node());
    setParentInPlace(&MainCam->node(), CamRotateY);
    CamRotateYaw = CamRotateY->add<Orbit>();
    CamRotateYaw->pitchRange = orbitPitch;
    CamRotateYaw->sensitivity = {0.6f, 0.3f};
    CamRotateYaw->takeAngles();
}

void GameRepairRoomManager::SetCamViewByCurve(const Orbit& pYaw, Camera& pCam, bool pUseLerp) {
    const auto& config = GameConfig::Instance();
    float widening = config.DragCamCurve.at(wrappedAngle(pYaw.yaw) / 360) * config.DragCamMax;
    float wanted = (CameraView + widening) * lensRatio();
    pCam.fov = glm::mix(pCam.fov, wanted, pUseLerp ? closingShare(5) : 1);
}

void GameRepairRoomManager::ProcessUiDrag(int, const Pointer& pData) {
    if (!CamRotateYaw || m_DisableDrag) return;
    turning.drag(*CamRotateYaw, pData.delta * 0.5f, pData.speed * 0.5f);
    SetCamViewByCurve(*CamRotateYaw, *MainCam, false);
}

void GameRepairRoomManager::onLateFrame() {
    if (m_DisableDrag) turning = {};
    if (!CamRotateYaw || EnablePress || !(turning.runsOut() || EnableAutoRotateCar)) return;
    turning.step(*CamRotateYaw, idleTurn);
    SetCamViewByCurve(*CamRotateYaw, *MainCam, EnableAutoRotateCar);
}
