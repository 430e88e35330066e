#pragma once
#include "engine/engine.h"

/// The streets of the rental's town map, in its own units: from the middle, y up. They meet where their ends do.
/// The map's picture is drawn from the same setting.
class RentStreets : public Component {
public:
    SETTING(std::vector<vec4>, streets);  ///< each from x y to x y

    vec2 anyJunction() const;
    /// The junctions along a shortest way from one of them to another that is drawn at random.
    std::vector<vec2> anyWayFrom(vec2 start) const;
};
