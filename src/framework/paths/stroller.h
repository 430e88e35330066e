#pragma once
#include "engine/engine.h"
#include "engine/space/listed.h"
#include "engine/space/surface.h"

/// Somebody who walks a route there and back, and lingers at each of its stops. Without a route they only stand.
class Stroller : public Component, public Listed<Stroller> {
public:
    static constexpr int mostWalking = 1;  ///< at a time: each is a rectangle of the picture to be drawn anew

    SETTING(std::vector<vec3>, route);  ///< in the parent's frame
    SETTING(float, pace, 1);            ///< metres a second
    BIND(Surface, Figure);

    Stroller() : Listed(this) {}
    bool walks() const { return walking; }

    void onFirstFrame() override;

private:
    Routine stroll();
    Routine walkTo(vec3 stop);
    static bool mayWalk();

    bool walking = false;
};
