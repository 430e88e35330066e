/*
 * Borrows the workshop room's camera for the refit screen. Enabling the drag hangs the camera
 * under the room's orbit node; choosing a part group then swings that orbit to the group's view
 * and slides the camera within it. Without a room, or without a view for the group, nothing moves.
 */
#include "refit/screen/refit_camera.h"
#include "repair/room.h"

COMPONENT(RefitView);
COMPONENT(RefitCamera);

void RefitCamera::SetCamDragEnable(bool pEnable) {
    auto room = GameRepairRoomManager::Instance;
    if (!room || !room->MainCam) return;
    cancelTweens(&node());
    Node* camera = &room->MainCam->node();
    cancelTweens(camera);
    room->SetCamDragEnable(pEnable, false);
    if (!pEnable) return;
    room->CamRotateYaw->pitchRange = pitchRange;
    room->CamRotateX->position = camera->position;
    setParentInPlace(camera, room->CamRotateX);
}

void RefitCamera::AdjustCameraByGroup(PartType pGroup, const CarData& car) {
    auto room = GameRepairRoomManager::Instance;
    auto views = node().findAll<RefitView>();
    auto view = std::ranges::find(views, int(pGroup), [](auto& each) { return each->group; });
    if (!room || !room->CamRotateYaw || view == views.end()) return;

    Ref<Orbit> orbit = room->CamRotateYaw;
    orbit->yaw = signedAngle(orbit->node().angles.y);
    orbit->pitch = signedAngle(orbit->node().angles.x);
    // A car with its engine at the back is seen from the other side for that group: a view at yaw
    // 30 becomes 210.
    vec2 target((*view)->yaw + (pGroup == PartType::Engine && car.RearEngine() ? 180 : 0), (*view)->pitch);
    Node* camera = &room->MainCam->node();
    cancelTweens(&node());
    cancelTweens(camera);
    room->m_DisableDrag = true;
    tween(this, vec2(orbit->yaw, orbit->pitch), target, swingTime, Ease::quadInOut, [room, orbit](vec2 angles) {
        // The orbit's node can be gone before the swing has ended.
        if (!orbit) return;
        orbit->yaw = angles.x;
        orbit->pitch = angles.y;
        orbit->snap();
        room->SetCamViewByCurve(*orbit, *room->MainCam, false);
    }).then([room] {
        if (room) room->m_DisableDrag = false;
    });
    moveTo(camera, vec3(0, -(*view)->sink, (*view)->depth), swingTime, Ease::quadInOut);
}
