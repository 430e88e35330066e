/// Whatever moves, bends or changes its looks in front of the kept place: cars, tools, particles.
#pragma once
#include "engine/draw/lighting.h"
#include "engine/space/camera.h"
#include "engine/space/visible.h"

/// The picture that something is drawn into.
struct Shot {
    const Lighting& light;
    View view;
    mat4 toScreen;                        ///< from the world; the floor's mirror is in it
    bool mirrored = false;                ///< it is what the floor reflects: small and soft, so details may be left out
    mat4 crop{1};                         ///< stretches the part of the screen that is being drawn over all of it
    const Texture* floorShows = nullptr;  ///< where the floor reflects; it covers the whole picture
    vec2 pixels{1};                       ///< of that picture
    glm::ivec2 shift{0};                  ///< where in the picture the bound target begins
    vec4 pixelToPicture() const { return vec4(1, 1, shift) / vec4(pixels, pixels); }  ///< a factor, and what is added

    Shot croppedTo(Area part, Area whole) const;
    /// False when nothing of the box can show in what is being drawn. `place`: from its frame to the world.
    bool sees(const Bounds& box, const mat4& place) const { return box.inView(crop * toScreen * place); }

    /// Tells which side of a triangle is its front, in what is drawn with that matrix (own frame to world).
    void faceFront(const mat4& place) const;
    bool turnsAnticlockwise(const mat4& place) const;  ///< a front does, on the screen
    void beginSolid(const mat4& place) const;  ///< the same, with the depth test, culled back faces and no blending
};

/// Draws one `Visible`, as long as that lives. It is made when the component is first in a picture.
/// `Shot::beginSolid(place)` is called before each `draw...`, which may leave whatever state it likes.
class Mover {
public:
    virtual ~Mover() = default;

    /// Before each picture: reads the component, and calls `touch` when it looks different. A new `place` needs none.
    virtual void update() {}
    /// What it fills, in its own frame. The closer this is, the more of a picture can be kept.
    struct Extent {
        Bounds all;          ///< with its shadow
        Bounds clear = all;  ///< what `drawClear` draws
        bool solid = true;   ///< it has a `draw` or a shadow
        bool onTop = false;  ///< it has a `drawOnTop`
    };
    virtual Extent extent() const = 0;               ///< asked only after a change
    virtual bool reflected() const { return true; }  ///< in a floor that reflects

    virtual void draw(const Shot&) const {}        ///< what is solid
    virtual void drawShadow(const Shot&) const {}  ///< on the ground, after all solids
    virtual void drawClear(const Shot&) const {}   ///< what lets the rest shine through: after all solids, far first
    virtual void drawOnTop(const Shot&) const {}   ///< last, and without the depth test

    mat4 place{1};  ///< own frame to world: that of its node, set before `update`

protected:
    void touch() { changed = true; }                       ///< all of it has to be drawn again
    void touch(const Bounds& part) { touched.add(part); }  ///< only this much, in its own frame

private:
    friend class Scenery;
    bool changed = true;
    Bounds touched;
};

/// Gives the components of a class, and of its subclasses, their drawing. Once, in the mover's source file:
///     DRAWN_BY(CarModel, CarMover);      // CarMover(CarModel&)
#define DRAWN_BY(ComponentType, MoverType)                                                                             \
    static const bool drawn##ComponentType = enterMover([](Visible& visible) -> std::unique_ptr<Mover> {               \
        auto* component = dynamic_cast<ComponentType*>(&visible);                                                      \
        return component ? std::make_unique<MoverType>(*component) : nullptr;                                          \
    })
bool enterMover(std::unique_ptr<Mover> (*make)(Visible&));
