#pragma once
#include "engine/draw/mover.h"

/// Draws with smooth edges: four samples a pixel. Those take eight times the memory of a picture, so without a graphics
/// card there is room only for a part of the screen, and what is larger is drawn in tiles.
class Smoother {
public:
    explicit Smoother(glm::ivec2 screen);

    /// Replaces an area of a picture; `what`: its colour, or its depth too. `drawTile` finds a target bound, in which
    /// a tile of the picture lies `Shot::shift` pixels further to the lower left.
    void draw(const Target& into, Area area, GLbitfield what, const Shot& shot,
              const std::function<void(const Shot&)>& drawTile) const;
    const Target& target() const { return samples; }  ///< holds nothing between two calls of `draw`

private:
    Target samples, resolved;
};

/// The same with one sample a pixel, straight into a picture that has a depth.
void drawRoughly(const Target& into, Area area, const Shot& shot, const std::function<void(const Shot&)>& draw);
