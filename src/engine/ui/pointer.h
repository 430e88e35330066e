#pragma once
#include "engine/ui/widget.h"

/// One finger on the screen, or the mouse with its button held.
struct Pointer {
    int finger = 0;
    vec2 position{0};        ///< screen position: canvas units from the lower left corner, y up
    vec2 delta{0};           ///< since the last drag event
    vec2 speed{0};           ///< units a second, over the last few frames: what it throws as it lifts
    vec2 start{0};           ///< where it came down
    float strayed = 0;       ///< the farthest that it has been from there, or has pinched
    bool dragged = false;    ///< a drag has begun
    bool cancelled = false;  ///< it did not lift: a list took it over, input went off, or its widget was hidden
    Ref<Widget> over;        ///< what it came down on; null for the bare scene

    static constexpr float longestSlip = 30;               ///< units by which a thumb slides as it taps
    bool isTap() const { return strayed <= longestSlip; }  ///< so far; what moves under it may have followed a little
    vec2 place() const;                                    ///< the same spot from the middle of the canvas
};

/// A component that hears the fingers which come down on its widget, or on something inside that does not listen.
/// Each hears: down, [drag begin, at most one drag a frame, drag end], up. No down stays without its up.
class PointerListener {
public:
    virtual ~PointerListener() = default;
    virtual void onPointerDown(const Pointer&) {}
    virtual void onDragBegin(const Pointer&) {}
    virtual void onDrag(const Pointer&) {}
    virtual void onDragEnd(const Pointer&) {}
    virtual void onPointerUp(const Pointer&) {}
    virtual bool keepsDrags() const { return false; }  ///< a list around it takes no finger over
};

/// Switches for all touches; each world starts with these values. See also `InputLock`.
struct InputSwitches {
    bool enabled = true;
    bool multiTouch = true;    ///< false: others do nothing while one finger plays
    float dragThreshold = 10;  ///< units that a finger moves before a drag begins
};

namespace ui {
// The way in, for devices and tests. It is heard at the start of the next frame.
void finger(vec2 point, bool down, int which = 0);  ///< for each change; `point` from the upper left, y down
void wheel(vec2 point, float notches);              ///< away from the player is positive; scrolls a list, or pinches

InputSwitches& input();
bool takesTouches();  ///< input is enabled and nobody holds a lock

// For scenes that look at the fingers themselves.
std::vector<Pointer> fingers();  ///< those that are down, the oldest first
bool fingerCameDown();           ///< in this frame
float pinch();                   ///< how much two fingers moved apart in this frame, in units

Widget* hit(vec2 point);       ///< the topmost widget that stops a touch there
Node* listenerAt(vec2 point);  ///< the node whose listeners would hear it
bool listens(const Node& node);
}
