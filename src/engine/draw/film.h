#pragma once
#include "engine/draw/scenery.h"
#include "engine/draw/smoother.h"

/// The picture of a `Studio`: smooth edges on a clear ground, colours multiplied by their cover.
class Film {
public:
    explicit Film(glm::ivec2 pixels);

    /// Draws it again if anything has changed, and tells whether it did. A large one that moves gets its smooth edges
    /// only when it rests, or has to `settle`.
    bool expose(const Sight& sight, const Smoother& smoother, bool settle);
    void spoil() { view.reset(); }  ///< somebody else has gathered its changes
    Picture read() const;           ///< with plain colours

    Target picture;  ///< with a depth only if it is large

private:
    std::optional<View> view;
    std::vector<uint64_t> shown;  ///< serials of the place and the things
    Area filled;                  ///< all else is clear
    int rests = 0;                ///< calls since the last change
    bool rough = false;
};
