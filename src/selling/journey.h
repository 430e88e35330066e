#pragma once
#include "engine/core/node.h"
#include "engine/space/listed.h"
#include <optional>

/// Where a vehicle in the yard, or on the road before it, will be in each frame of its drive. It sets off at the first
/// moment from which it meets nobody on the whole way, and then nothing stops it: nobody brakes for another, no two
/// wait for each other, and no wait outlasts the drives that were planned before.
class Journey : public Listed<Journey> {
public:
    Journey() : Listed(this) {}

    vec2 size{4.5f, 2};  ///< length and width of the vehicle, metres

    void add(vec3 middle, vec3 ahead);  ///< one frame more; of `ahead` only the direction counts
    void clear();                       ///< at the end of the drive
    bool isEmpty() const { return places.empty(); }
    bool isFree(int wait = 0) const;  ///< for who sets off after so many frames
    /// Once a frame: whether the vehicle drives in it. The first call plans the start; a pause of the clock stops all.
    bool advance();

private:
    struct Place {
        vec2 middle, ahead;
    };
    bool meets(const Journey& other, int wait) const;
    bool touches(const Place& place, const Journey& other, const Place& otherPlace) const;

    std::vector<Place> places;
    std::optional<int> frame;  ///< of the drive, below 0 before its start; none until that is planned
};
