#pragma once
#include "engine/draw/floor_mirror.h"
#include "engine/draw/kept_picture.h"
#include "engine/draw/smoother.h"
#include "engine/draw/unrest.h"

/// Draws what the main camera sees and keeps what did not change. While the view moves, everything is drawn afresh
/// with one sample a pixel. Once it rests, the place and all still things are kept with their depth and get smooth
/// edges, one band a picture; only the restless things are drawn over a copy, inside the rectangles that they touch.
///
/// A graphics card draws all that lies in those rectangles afresh, with smooth edges: over a smooth copy, what is dark
/// behind a pane would shine through along its edges.
class Stage {
public:
    void resize(int width, int height);
    const Smoother& smoother();  ///< between two pictures others may use it

    /// Brings the picture up to date and returns the parts that changed. Smooth edges and reflections follow a change
    /// by a few calls, unless it has to `settle` at once. A moving view is drawn at `movingScale` of its size.
    /// A graphics card does all of it at once and in full size.
    std::vector<Area> draw(const Sight& sight, bool settle, float movingScale);
    std::vector<Area> drawNothing();               ///< for want of a camera
    bool viewMoved() const { return rests == 0; }  ///< in the last picture, so that it has the `movingScale`

    Target picture;  ///< the finished view, without the interface

private:
    bool takeView(const Sight& sight);
    bool largeReflectionsMove(const Sight& sight);
    std::vector<Area> drawAfresh(const Sight& sight, const Shot& plain, Unrest::Changes& changes, bool newView);
    void drawMoving(const Sight& sight, const Shot& shot, float scale);
    void drawAtRest(const Sight& sight, const Shot& shot, Areas& changed, bool settle);
    bool affordsSmooth(size_t pixels, float share) const;
    void keep(const Sight& sight, const Shot& shot, Area area, bool smooth);
    void compose(const Sight& sight, const Shot& shot, Area changed, bool settle);
    void drawScene(const Sight& sight, const Shot& shot, const Sight::Wanted& wanted) const;
    Shot overFloor(Shot shot, const Sight& sight, vec2 pixels) const;

    struct Reflection {
        float size;   ///< metres: the most since it last rested
        float scale;  ///< of its place
    };
    std::unordered_map<uint64_t, Reflection> reflections;  ///< in the floor, by serial

    const bool software = !hasGraphicsCard();
    Unrest unrest;
    std::optional<Smoother> work;
    std::optional<KeptPicture> kept;
    std::optional<FloorMirror> mirror;

    std::optional<View> view;  ///< of the last picture; none when that is blank or lost
    vec4 background{0};
    uint64_t place = 0;        ///< its serial
    int rests = 1;             ///< pictures since the view last moved
    int calm = 0;              ///< pictures without a change in the floor's mirror
    Area busy;                 ///< of the kept picture: too much changes there for smooth edges
    int busyFor = 0;           ///< more pictures
    int sinceSmoothing = 0;    ///< pictures
    bool blank = false;        ///< `picture` is
    bool stretched = false;    ///< `picture` is made from a small view
    bool quickMirror = false;  ///< the mirror is that of a moving view
    bool oldMirror = false;    ///< it shows things as they were
};
