/*
 * Three per-frame movers that write straight to their node: a spinner, a looping background and a
 * follower. The spinner and the follower run in the late frame, the background in the ordinary
 * one.
 */
#include "framework/widgets/movers.h"
#include "engine/space/choices.h"
#include "engine/space/pose.h"

COMPONENT(ZubRotateByAxis);
COMPONENT(ComMoveBg);
COMPONENT(ComCameraFollow);

bool fromText(const std::string& text, TurnSpace& value) { return chooseByName(text, {"Self", "World"}, value); }

void ZubRotateByAxis::onLateFrame() {
    vec3 angles = rotateAxis * rotateSpeed;
    if (RatateDuration <= 0) angles *= float(World::frameLength);
    else if (world().clocks.game > Timer) Timer = world().clocks.game + RatateDuration;
    else return;
    if (AnimSpace == TurnSpace::Self) turnBy(&node(), angles);
    else setWorldTurn(&node(), turnOf(angles) * worldTurn(&node()));
}

void ComMoveBg::onFrame() {
    vec3& position = node().position;
    position += MoveDir * world().clocks.frame * MoveSpeed;
    // `MoveDir` must have length 1: past 2000 along (0, -1, 0) it restarts at (0, 2000, 0), but a
    // longer vector would land beyond the limit again.
    if (glm::length(position) > LimitRect.y) position = -MoveDir * LimitRect.y;
}

void ComCameraFollow::onLateFrame() {
    if (!TargetTrans) return;
    // At 60 frames a second and speed 5 a frame covers 0.083 of the gap; the clamp keeps a long
    // frame from overshooting.
    auto shareAt = [](float speed) { return glm::clamp(world().clocks.frame * speed, 0.f, 1.f); };
    vec3 point = WorldPos ? worldPosition(TargetTrans) + PosOffset : toWorld(TargetTrans, PosOffset);
    if (UsePosLerp) point = glm::mix(worldPosition(&node()), point, shareAt(PosLerpSpeed));
    setWorldPosition(&node(), {0, point.y, point.z});
    if (!FollowRotate) return;
    quat heading = turnOf({0, worldAngles(TargetTrans).y, 0});
    setWorldTurn(&node(), glm::slerp(worldTurn(&node()), heading, shareAt(EulrLerpSpeed)));
}
