#pragma once
#include "engine/draw/scenery.h"

/// The picture of a `Studio`: smooth edges on a clear ground, colours multiplied by their cover.
class Film {
public:
    explicit Film(glm::ivec2 pixels);

    /// Draws it again if anything has changed, and tells whether it did. `smooth` is a target to work in, with
    /// several samples and at least as large.
    bool expose(const Sight& sight, const Target& smooth);
    void spoil() { view.reset(); }  ///< somebody else has gathered its changes
    Picture read() const;           ///< with plain colours

    Target picture;

private:
    std::optional<View> view;
    std::vector<uint64_t> shown;  ///< serials of the place and the things
};
