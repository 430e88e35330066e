#pragma once
#include "engine/draw/scenery.h"

/// What a polished floor shows: the place upside down, small and soft; over it the things that stand on it, larger and
/// sharper, for they are nearer.
class FloorMirror {
public:
    explicit FloorMirror(glm::ivec2 screen);

    /// `hurried`: smaller and less evenly blurred, for a view that moves.
    void draw(const Sight& sight, const Shot& shot, bool hurried);
    const Texture& picture() const { return (lastHurried ? quick : fine).soft.colour; }

private:
    struct Size {
        Target sharp, soft;
    };

    Target room;
    Size fine, quick;
    bool lastHurried = false;
};
