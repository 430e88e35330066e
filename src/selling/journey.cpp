/*
 * Gives a drive one place per frame and finds a start that keeps it clear of the drives already
 * planned. advance() searches for the wait through isFree(), meets() and touches(), then counts
 * frame up from minus that wait. The places must be added before its first call, since the search
 * compares them.
 */
#include "selling/journey.h"
#include "engine/core/world.h"
#include <algorithm>

namespace {
constexpr int lookEvery = 6;   // frames, in which a car drives a metre
constexpr float apart = 0.4f;  // metres between two vehicles

vec2 across(vec2 ahead) { return {-ahead.y, ahead.x}; }
}

void Journey::add(vec3 middle, vec3 ahead) {
    places.push_back({{middle.x, middle.z}, glm::normalize(vec2(ahead.x, ahead.z))});
}

void Journey::clear() {
    places.clear();
    frame.reset();
}

bool Journey::isFree(int wait) const {
    return std::ranges::none_of(all(), [&](const Journey* other) { return meets(*other, wait); });
}

bool Journey::advance() {
    if (world().clocks.scale == 0) return false;
    if (!frame) {
        // A wait of 12 gives twelve calls that return false, and the thirteenth returns true.
        int wait = 0;
        while (!isFree(wait)) wait += lookEvery;
        frame = -wait;
    }
    return ++*frame > 0;
}

bool Journey::meets(const Journey& other, int wait) const {
    if (&other == this || !other.frame) return false;
    // theirs is negative while the other still waits to start, and such moments are skipped.
    int mine = 0, theirs = *other.frame + wait;
    for (; mine < int(places.size()) && theirs < int(other.places.size()); mine += lookEvery, theirs += lookEvery)
        if (theirs >= 0 && touches(places[size_t(mine)], other, other.places[size_t(theirs)])) return true;
    return false;
}

/// Two rectangles are apart where there is a gap between them along a side of either.
bool Journey::touches(const Place& place, const Journey& other, const Place& otherPlace) const {
    // Half the rectangle's shadow on the axis. Two cars 2 metres wide, side by side, touch below 1
    // + 1 + 0.4 = 2.4 metres.
    auto reach = [](const Place& of, vec2 size, vec2 axis) {
        return (std::abs(glm::dot(of.ahead, axis)) * size.x + std::abs(glm::dot(across(of.ahead), axis)) * size.y) / 2;
    };
    const vec2 way = otherPlace.middle - place.middle;
    const std::array sides{place.ahead, across(place.ahead), otherPlace.ahead, across(otherPlace.ahead)};
    return std::ranges::all_of(sides, [&](vec2 side) {
        return std::abs(glm::dot(way, side)) < reach(place, size, side) + reach(otherPlace, other.size, side) + apart;
    });
}
