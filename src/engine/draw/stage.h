#pragma once
#include "engine/draw/kept_picture.h"
#include "engine/draw/scenery.h"

/// Draws what the main camera sees and keeps what did not change. While the camera moves, everything is drawn afresh
/// with one sample a pixel. Once it rests, the place alone is drawn with four and kept with its depth, and only what
/// changes is drawn into a copy, inside the parts of the screen that it touches.
class Stage {
public:
    Stage();
    void resize(int width, int height);

    /// Brings the picture up to date and returns the part that changed. Smooth edges and reflections follow a change
    /// by a few calls, unless it has to `settle` at once.
    Area draw(const Sight& sight, bool settle);
    Area drawNothing();  ///< for want of a camera

    Target picture;  ///< the finished view, without the interface
    Target work;     ///< several samples a pixel; between two pictures others may draw in it

private:
    struct Shown {
        Area area;
        bool reflected;
    };
    bool takeView(const Sight& sight);
    std::vector<Area> takeChanges(const Sight& sight, const Shot& shot, bool newView);
    void drawAll(const Sight& sight, const Shot& shot);
    void keepPlace(const Sight& sight, const Shot& shot);
    void refresh(const Sight& sight, const Shot& shot, Area area);
    void drawPlace(const Sight& sight, const Shot& shot) const;
    void reflect(const Sight& sight, const Shot& shot);

    std::optional<KeptPicture> still;          ///< the place alone
    Target farMirror, nearMirror, softMirror;  ///< what the floor shows
    bool software;  ///< there is no graphics card, so a moving view cannot afford smooth edges

    std::optional<View> view;  ///< of the last picture; none when that is blank or lost
    vec4 background{0};
    uint64_t place = 0;  ///< its serial
    std::map<uint64_t, Shown> shown;
    int rests = 0, calm = 0;  ///< pictures without a move of the camera; without a change in the floor's mirror
    bool blank = false;
    bool placeKept = false;  ///< `still` holds this view
    bool smooth = false;     ///< `picture` is made from `still`
    bool oldMirror = false;  ///< the floor in `still` shows things as they were
};
