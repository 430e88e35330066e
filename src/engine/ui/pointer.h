#pragma once
#include "engine/ui/widget.h"

/// One finger on the screen, or the mouse with its button held.
struct Pointer {
    int finger = 0;
    vec2 position{0};        ///< screen position: canvas units from the lower left corner, y up
    vec2 delta{0};           ///< since the last drag event
    vec2 speed{0};           ///< units a second, over the last few frames: what it throws as it lifts
    vec2 start{0};           ///< where it came down
    float farthest = 0;      ///< that it has been from there
    float pinched = 0;       ///< the farthest that it and another have moved apart, or together
    float seconds = 0;       ///< since it came down
    bool dragged = false;    ///< a drag has begun
    bool cancelled = false;  ///< it means nothing: taken over by a list, cut off, or lost as a second tap
    bool isTap = false;      ///< it has lifted, and means what lay at `start`, which may have followed it a little
    Ref<Widget> over;        ///< what it came down on; null for the bare scene

    static constexpr float shortestDrag = 10;  ///< units, of a thing in a scene
    static constexpr float longestSlip = 30;   ///< units by which a thumb slides as it taps, or rests
    bool isFar() const { return farthest > longestSlip; }
    float strayed() const { return std::max(farthest, pinched); }
    vec2 place() const;  ///< the same spot from the middle of the canvas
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
    bool multiTouch = true;  ///< false: only one finger is heard at a time
};

namespace ui {
// The way in, for devices and tests. It is heard at the start of the next frame.
void finger(vec2 point, bool down, int which = 0);  ///< for each change; `point` from the upper left, y down
void wheel(vec2 point, vec2 notches);               ///< to the right, and away from the player; scrolls, or pinches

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
