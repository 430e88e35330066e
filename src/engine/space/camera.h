#pragma once
#include "engine/space/listed.h"
#include "engine/space/pose.h"
#include "engine/space/tint.h"

/// Where a camera stands and what lens it has, at one moment.
struct View {
    vec3 eye{0};
    quat turn{1, 0, 0, 0};
    float fov = 60;  ///< vertical, degrees
    float size = 0;  ///< half the height of a view without perspective; 0: with perspective
    float nearPlane = 0.2f, farPlane = 1500;

    static View lookingAt(vec3 target, float yaw, float pitch, float distance, float fov);
    mat4 matrix(float aspect) const;  ///< from the world to the screen
    bool operator==(const View&) const = default;
};

/// Looks along its node's +z. One that is not `enabled` is a stored view: a pose and a lens for another to take.
/// Points of the screen are those of a finger: canvas units from the lower left corner, y upwards.
class Camera : public Component, public Listed<Camera> {
public:
    SETTING(float, fov, 60);  ///< vertical, degrees
    SETTING(float, size);     ///< half the height of a view without perspective, metres; 0: with perspective
    SETTING(float, nearPlane, 0.2f);
    SETTING(float, farPlane, 1500);
    SETTING(Tint, background, Tint(0x0B2748));  ///< where nothing stands
    SETTING(bool, stored);                      ///< starts disabled
    SETTING(std::string, view);                 ///< starts as the stored view of that name, in the same template

    Camera() : Listed(this) {}
    void onBuild() override;
    void onCreate() override;

    /// The one that draws the screen: the newest that is active, enabled and in no `Studio`. Null when there is none.
    static Ref<Camera> main();

    View now() const;
    void takeView(const Camera* other);  ///< its world pose, `fov` and `size`

    vec3 toScreen(vec3 point) const;              ///< z: metres ahead of the camera, less than nothing behind it
    vec3 toWorld(vec2 point, float ahead) const;  ///< what shows at a point of the screen, so many metres ahead
    Ray rayThrough(vec2 point) const;             ///< starts on the near plane; its direction is a metre long

private:
    vec2 screenSize() const;
    vec2 halfExtent(float ahead) const;
};
