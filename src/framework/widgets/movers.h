#pragma once
#include "engine/engine.h"

enum class TurnSpace { Self, World };
bool fromText(const std::string& text, TurnSpace& value);

/// Spins its object: evenly, also in a pause, or in steps. A widget turns about "0 0 1", anticlockwise.
class ZubRotateByAxis : public Component {
public:
    SETTING(vec3, rotateAxis, vec3(0, 1, 0));
    SETTING(float, rotateSpeed, 120);  ///< degrees a second, or a step
    SETTING(float, RatateDuration);    ///< seconds between steps; 0: evenly
    SETTING(TurnSpace, AnimSpace);
    double Timer = 0;  ///< game time of the next step

    void onLateFrame() override;
};

/// A background that moves on and on: too far from home, it starts again on the other side.
class ComMoveBg : public Component {
public:
    SETTING(vec3, MoveDir);
    SETTING(vec2, LimitRect, vec2(-2000, 2000));  ///< only the second counts
    SETTING(float, MoveSpeed, 10);

    void onFrame() override;
};

/// A camera that follows a target along a straight road: it stays at x = 0.
class ComCameraFollow : public Component {
public:
    Ref<Node> TargetTrans;
    SETTING(bool, FollowRotate, true);
    SETTING(bool, WorldPos);  ///< `PosOffset` is meant in the world, not in the target's frame
    SETTING(vec3, PosOffset);
    SETTING(bool, UsePosLerp);
    SETTING(float, PosLerpSpeed, 5);
    SETTING(float, EulrLerpSpeed, 5);

    void onLateFrame() override;
};
