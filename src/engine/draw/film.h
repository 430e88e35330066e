#pragma once
#include "engine/draw/scenery.h"

/// The picture of a `Studio`: smooth edges on a clear ground, the top row first like any other sprite.
class Film {
public:
    explicit Film(glm::ivec2 pixels);

    /// Draws it again if anything has changed, and tells whether it did.
    bool expose(const Sight& sight);
    Picture read() const;

    Target developed;

private:
    Target smooth, resolved;
    std::optional<View> view;
    std::vector<uint64_t> shown;  ///< serials of the place and the things
};
