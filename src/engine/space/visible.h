#pragma once
#include "engine/core/node.h"
#include "engine/space/listed.h"

/// A component that shows in space while it is active and enabled. It is plain data: a `Mover` (engine/draw/mover.h)
/// reads it and draws it, when there is a renderer at all.
class Visible : public Component, public Listed<Visible> {
public:
    Visible() : Listed(this) {}
    /// Tells objects apart for good; an address may be used again.
    const uint64_t serial = ++made;
    /// Among see-through things: higher ones are drawn later, however far away. What is below 0 lies on the floor, and
    /// shadows fall on it.
    SETTING(int, drawOrder);

private:
    static inline uint64_t made = 0;
};
