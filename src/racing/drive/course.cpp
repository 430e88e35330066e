/*
 * Builds a closed line by sampling curves between nodes finely, then laying evenly spaced spots
 * over the samples. Equal spacing lets a distance become a spot index by one division, and every
 * lookup wraps round the loop. Places are turned back into distances by stepping along the line
 * from a guess.
 */
#include "racing/drive/course.h"

using namespace flat;

namespace {
constexpr int stepsBetweenNodes = 24;
constexpr size_t bendReach = 5;  // spots to either side over which a bend is measured: nodes are ten metres apart

// Passes through both places along their yaws, so neighbouring curves meet at a node without a
// corner. The tangents grow with the gap between the nodes.
vec2 cubicBetween(const Pose& from, const Pose& to, float t) {
    float reach = glm::distance(from.place, to.place), t2 = t * t, t3 = t2 * t;
    return from.place * (2 * t3 - 3 * t2 + 1) + ahead(from.yaw) * reach * (t3 - 2 * t2 + t) +
           to.place * (3 * t2 - 2 * t3) + ahead(to.yaw) * reach * (t3 - t2);
}
}

/// Cubic curves between the nodes, then spots at equal distances of about a metre.
RacingLine::RacingLine(const std::vector<Pose>& nodes) {
    std::vector<vec2> fine{nodes[0].place};
    std::vector<float> reached{0};
    for (size_t node = 0; node < nodes.size(); ++node) {
        nodeDistances.push_back(reached.back());
        for (int step = 1; step <= stepsBetweenNodes; ++step) {
            vec2 point = cubicBetween(nodes[node], nodes[(node + 1) % nodes.size()], float(step) / stepsBetweenNodes);
            reached.push_back(reached.back() + glm::distance(point, fine.back()));
            fine.push_back(point);
        }
    }

    // Rounding the count, not the spacing, makes the loop close evenly: 1000.4 m becomes 1000
    // spots 1.0004 m apart.
    size_t count = std::max<size_t>(std::lround(reached.back()), 2 * bendReach);
    spacing = reached.back() / float(count);
    spots.resize(count);
    // `piece` only moves forward, as the distances rise. Pieces of no length are skipped, which
    // keeps the division below from having a zero divisor.
    for (size_t spot = 0, piece = 0; spot < count; ++spot) {
        float distance = float(spot) * spacing;
        while (reached[piece + 1] <= distance) ++piece;
        float part = (distance - reached[piece]) / (reached[piece + 1] - reached[piece]);
        spots[spot].place = glm::mix(fine[piece], fine[piece + 1], part);
    }
    // Going back is written as `count - by`, because an unsigned index must not drop below zero.
    auto after = [&](size_t spot, size_t by) -> Spot& { return spots[(spot + by) % count]; };
    for (size_t spot = 0; spot < count; ++spot)
        spots[spot].yaw = yawOf(after(spot, 1).place - after(spot, count - 1).place);
    // Needs all yaws from the loop before. A turn of 0.2 rad over ten spots a metre apart gives
    // 0.02, a radius of 50 m.
    for (size_t spot = 0; spot < count; ++spot)
        spots[spot].curvature =
            shortest(after(spot, bendReach).yaw - after(spot, count - bendReach).yaw) / (2 * bendReach * spacing);
}

RacingLine::Spot RacingLine::GetRoutePoint(float distance) const {
    // Rounding down and the double remainder make negative distances work: with a spacing of 1,
    // -0.5 lies halfway between the last spot and the first.
    float steps = distance / spacing, whole = std::floor(steps), part = steps - whole;
    long count = long(spots.size()), index = (long(whole) % count + count) % count;
    const Spot &from = spots[index], &to = spots[(index + 1) % count];
    return {{glm::mix(from.place, to.place, part), from.yaw + shortest(to.yaw - from.yaw) * part},
            glm::mix(from.curvature, to.curvature, part)};
}

// Corrects the guess by how far the place lies ahead of it, in up to four tries. The guess is
// never wrapped, so its laps survive, but it must start near the place or another stretch of road
// may be found.
float RacingLine::nearest(vec2 place, float guess) const {
    for (int tries = 0; tries < 4; ++tries) {
        Spot spot = GetRoutePoint(guess);
        vec2 off = place - spot.place;
        float bend = 1 - dot(off, right(spot.yaw)) * spot.curvature;  // inside a bend the line is longer than the way
        float step = dot(off, ahead(spot.yaw)) / std::max(bend, 0.3f);
        guess += step;
        if (std::abs(step) < 0.01f) break;
    }
    return guess;
}

float RacingLine::distanceOf(vec2 place) const {
    auto closest = std::ranges::min_element(spots, {}, [&](auto& spot) { return glm::distance(spot.place, place); });
    return nearest(place, float(closest - spots.begin()) * spacing);
}

// Compares how often each end has passed the mark. On a lap of 1000 m with the mark at 100, going
// from 1090 to 1110 raises the count from 0 to 1. Arriving exactly on the mark counts; starting
// from it does not.
bool RacingLine::passes(float from, float to, float mark) const {
    return std::floor((to - mark) / Length()) > std::floor((from - mark) / Length());
}
