#pragma once
#include "engine/draw/patch.h"
#include "engine/draw/scenery.h"

/// Follows the things before one camera from picture to picture. What has not changed for half a second lies still
/// and belongs into the kept picture; the rest is restless, and is drawn over it.
///
/// The clear parts of a still thing are restless while something restless may lie behind them.
class Unrest {
public:
    struct Changes {
        Areas shown{60'000, 3};     ///< where the picture looks different; a car is transformed for each rectangle anew
        std::vector<Area> kept;     ///< where the kept picture does
        Areas mirrored{60'000, 3};  ///< where a floor that reflects would show the change
    };
    /// With `allStill` whatever can be kept counts as still.
    Changes follow(const Sight& sight, const Shot& shot, Area screen, bool allStill);

    bool keeps(const Sight::Thing& thing, Sight::Pass pass) const;
    Area restlessIn(Area area) const;  ///< around all that is restless there

private:
    struct Seen {
        Patch all, clear;
        Area image;                                  ///< in the floor, if that reflects it
        uint64_t stillFrom = 0, clearStillFrom = 0;  ///< frames of the world
        bool kept = false, clearKept = false;
    };
    void followThing(const Sight::Thing& thing, const mat4& toScreen, const mat4& toMirror, Area screen, bool allStill,
                     Changes& changes);
    void followClearParts(const Sight& sight, bool allStill, Changes& changes);

    std::unordered_map<uint64_t, Seen> seen, before;  ///< by serial
};
