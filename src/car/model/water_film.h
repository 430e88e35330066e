#pragma once
#include "engine/data/picture.h"
#include "engine/space/bounds.h"
#include <deque>

/// Water on a car's skin, which dries in two seconds, and the suds that slide off in it. Its picture is laid out like
/// the paint's, only smaller: red is water, green is suds, blue the shine after a wash. Times are seconds of the game.
class WaterFilm {
public:
    WaterFilm(int paintWidth, int paintHeight);

    /// Lets it dry, in steps; false between two of them.
    bool dryUntil(double now);
    void noteWetted(const Bounds& where, double when);  ///< before the calls of `wet` for that place and time
    void wet(uint32_t paintPixel, float water, float suds);
    void leaveBeads();  ///< what is left of it all over a clean car, and a shine

    bool dry() const { return wetted.empty(); }
    Bounds wetPart() const;
    const Picture& picture() const { return amounts; }
    double time() const { return driedUntil; }

private:
    struct Wetted {
        Bounds where;
        double when;
    };

    Picture amounts;
    std::deque<Wetted> wetted;  ///< oldest first
    double driedUntil = 0;
    glm::ivec2 driedSince{0};  ///< what the latest wetting has lost already
};
