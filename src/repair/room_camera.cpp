// The room's one camera: moves between stored views, and the orbit under a finger.
#include "core/game_config.h"
#include "repair/room.h"

namespace {
constexpr float nearWhileWorking = 0.2f, nearWhileOrbiting = 0.7f;  // metres
constexpr float widestForVideo = 65;                                // degrees
constexpr vec2 orbitPitch{13, 60};
constexpr vec2 idleTurn{0.1f, 0};  // as a finger's way in each frame

float moveTime(float distance, float longest) { return distance < 1 ? 0.5f : std::min(distance / 2, longest); }

/// Metres by which a move from one flank to the other must rise in its middle to clear the car.
float riseOverCar(vec3 from, vec3 to) {
    constexpr float halfLength = 3, clearHeight = 3.1f;
    if (from.z * to.z >= 0) return 0;
    vec3 crossing = glm::mix(from, to, from.z / (from.z - to.z));
    return std::abs(crossing.x) < halfLength ? std::max(0.0f, clearHeight - crossing.y) : 0;
}

/// The share of the way that something closing in at `rate` covers in this frame.
float closingShare(float rate) { return std::clamp(float(world().clocks.frame) * rate, 0.0f, 1.0f); }

RefList<Camera> viewsNamed(Node& place, const std::string& prefix) {
    RefList<Camera> views;
    while (auto view = place.findNode(prefix + std::to_string(views.size()))) views.push_back(view->find<Camera>());
    return views;
}
}

void GameRepairRoomManager::findViews() {
    StartCamList = viewsNamed(node(), "StartCamList_");
    EndCamList = viewsNamed(node(), "EndCamList_");
}

Tween GameRepairRoomManager::ChangeCamPos(const Camera* pCamTrans, std::function<void()> pEndAc, float pAnimTime) {
    cancelTweens(&MainCam->node());
    CameraView = GameData::EnableVideo ? std::min(pCamTrans->fov, widestForVideo) : pCamTrans->fov;
    MainCam->nearPlane = nearWhileWorking;
    View from = MainCam->now(), to = pCamTrans->now();
    float duration = moveTime(distance(from.eye, to.eye), pAnimTime);
    tween(MainCam, from.fov, CameraView * GameConfig::ScreenRatio, duration, Ease::linear,
          [this](float fov) { MainCam->fov = fov; });
    Tween move = poseTo(&MainCam->node(), &pCamTrans->node(), duration, Ease::cubicOut);
    if (float rise = riseOverCar(from.eye, to.eye); rise > 0)
        tween(MainCam, 0, 1, duration, Ease::cubicOut, [this, rise](float share) {
            Node* camera = &MainCam->node();
            setWorldPosition(camera, worldPosition(camera) + vec3(0, rise * 4 * share * (1 - share), 0));
        });
    return pEndAc ? move.then(std::move(pEndAc)) : move;
}

void GameRepairRoomManager::JumpToView(const Camera* view) {
    cancelTweens(&MainCam->node());
    takeWorldPose(&MainCam->node(), &view->node());
    MainCam->fov = view->fov * GameConfig::ScreenRatio;
}

void GameRepairRoomManager::ReleaseCamera() {
    setParentInPlace(&MainCam->node(), &node());
    for (auto& pivot : {CamRotateY, CamRotateX}) {
        cancelTweens(pivot);
        pivot->angles = vec3(0);
    }
}

void GameRepairRoomManager::SetCamDragEnable(bool pEnable, bool pAutoRotate) {
    if (CamRotateYaw) {
        CamRotateYaw->enabled = false;
        CamRotateYaw->removeSelf();
    }
    CamRotateYaw = nullptr;
    ReleaseCamera();
    MainCam->nearPlane = pEnable ? nearWhileOrbiting : nearWhileWorking;
    EnableAutoRotateCar = pEnable && pAutoRotate;
    EnablePress = m_DragLerp = false;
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
    float wanted = (CameraView + widening) * GameConfig::ScreenRatio;
    pCam.fov = glm::mix(pCam.fov, wanted, pUseLerp ? closingShare(5) : 1);
}

void GameRepairRoomManager::ProcessUiDrag(int, const Pointer& pData) {
    if (!CamRotateYaw) return;
    m_DragLerp = true;
    m_DragDelta = pData.delta * 0.5f;
    CamRotateYaw->rotate(m_DragDelta);
    SetCamViewByCurve(*CamRotateYaw, *MainCam, false);
}

void GameRepairRoomManager::onLateFrame() {
    if (!EnableAutoRotateCar || !CamRotateYaw || EnablePress) return;
    if (m_DragLerp) {
        m_DragLerp = length(m_DragDelta) >= 1;
        m_DragDelta *= 1 - closingShare(10);
        CamRotateYaw->rotate(m_DragDelta);
    } else {
        CamRotateYaw->rotate(idleTurn);
    }
    SetCamViewByCurve(*CamRotateYaw, *MainCam, true);
}
