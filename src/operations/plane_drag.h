#pragma once
#include "engine/engine.h"
#include "engine/space/camera.h"

/// A part in space that a finger carries over a plane, towards the place where it snaps in. Points of the screen are
/// those of a finger.
class PlaneDrag {
public:
    /// Whether a finger there is on a collider of the part, or of anything below it.
    static bool touches(const Camera& camera, vec2 finger, const Node* part);

    /// The plane goes through the part as it stands. The part keeps its offset from the finger, unless `lift` is given:
    /// then it glides to that many canvas units above the finger, where that does not hide it.
    void take(Camera* camera, Node* part, vec2 finger, std::optional<float> lift = {}, vec3 normal = {0, 1, 0});
    void keepTo(vec3 direction) { rail = direction; }  ///< after `take`: it slides only along this line of the world
    void follow(vec2 finger);
    /// Whether its last move came so near to a point of the screen. All of the way counts, however fast the finger.
    bool passed(vec2 point, float reach) const;
    vec3 spotUnder(vec2 point) const;  ///< where it would stand to show there
    void drop() { carried = nullptr; }
    Ref<Node> part() const { return carried; }

private:
    Ref<Camera> camera;
    Ref<Node> carried;
    vec3 normal{0, 1, 0};
    std::optional<vec3> rail;
    vec2 grabbedAt{0}, firstOffset{0}, lastOffset{0};
    float glided = 0;  ///< from the first offset to the last, 0 to 1
    vec2 from{0}, to{0};
};
