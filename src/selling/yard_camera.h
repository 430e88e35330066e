#pragma once
#include "core/selling/sell_yard.h"
#include "engine/engine.h"
#include "engine/space/camera.h"

/// Steers the camera on its node: one finger pans, two pinch, and left alone it finds its way home.
class YardCamera : public Component {
public:
    static constexpr float idleSeconds = 5;

    SETTING(vec4, MoveLimitBaseV4);                  ///< least and most x, least and most z, at the widest zoom
    SETTING(vec3, CamPinchLimit, vec3(14, 38, 18));  ///< smallest size, largest size, size at home
    SETTING(float, CamMoveFactor, 1.25f);            ///< ways home a second

    Ref<Camera> m_camera;
    vec3 CarmrePos{0};  ///< home
    vec4 MoveLimitVec{0};
    CamMoveType CurCamMoveType = CamMoveType::None;
    float moveTimer = idleSeconds;  ///< until it goes home; whoever steers it sets this below 0
    bool MoveTouchStop = false;     ///< a popup or the loading screen has the fingers
    bool scripted = false;          ///< a lesson has the camera

    void OnPinchEvent(float pDelta);  ///< positive: so much smaller a size
    void glideTo(vec3 position, float size);
    void goHome() { glideTo(CarmrePos, CamPinchLimit.z); }
    void stay();  ///< no glide of its own, and none home, until a finger lifts
    bool stepTowards(vec3 position, float size, float way);  ///< so many metres; true once it is there
    vec3 placeToSee(vec3 ground) const;                      ///< where it has that spot in the middle of the screen
    bool seesCar(vec3 ground) const;                         ///< any of one that stands there
    vec3 outOfSight(vec3 onRoad) const;  ///< that place, or the nearest farther out where nobody sees a car

    void onCreate() override;
    void onFrame() override;
    void onLateFrame() override;

private:
    void followScreen();
    /// In a very tall window home is wider than that limit, and must be reached all the same.
    float widest() const { return std::max(CamPinchLimit.y, CamPinchLimit.z); }
    void followFingers();
    void panBy(vec2 screenWay);
    void countIdleTime();
    void glide();
    void springBack();
    void UpdateMoveLimit();
    void keepWithinLimits();

    vec3 CamMoveToPos{0};
    float CamOrSize = 5;
    float CamMoveLerp = 1, CamPinchLerpSpeed = 1;  ///< metres a second, of place and of size
    float m_IsPinched = 0;                         ///< seconds until the zoom may spring back
    std::optional<vec2> lastFinger;
    float screenRatio = 1;  ///< that the sizes are made for
    bool panning = false;
};
