#pragma once
#include "core/cars/car_data.h"
#include "engine/engine.h"

/// From where the refit screen looks at one group of parts.
class RefitView : public Component {
public:
    SETTING(int, group);
    SETTING(float, yaw);
    SETTING(float, pitch);
    SETTING(float, depth);       ///< metres nearer than the room's wide view
    SETTING(float, sink, 0.2f);  ///< metres lower than that: it lifts the car clear of the tray
};

/// Holds the views, and has the workshop's camera circle the car while the refit screen is open.
class RefitCamera : public Component {
public:
    SETTING(vec2, pitchRange, vec2(5, 60));
    SETTING(float, swingTime, 0.6f);

    void SetCamDragEnable(bool pEnable);
    void AdjustCameraByGroup(PartType pGroup, const CarData& car);  ///< a finger turns nothing meanwhile
};
