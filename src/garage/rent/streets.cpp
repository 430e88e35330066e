/*
 * Finds random ways for the rented cars by searching the streets breadth first from a junction.
 */
#include "garage/rent/streets.h"
#include "core/draws.h"
#include <algorithm>

COMPONENT(RentStreets);

vec2 RentStreets::anyJunction() const { return vec2(drawOne(streets)); }

std::vector<vec2> RentStreets::anyWayFrom(vec2 start) const {
    struct Reached {
        vec2 junction;
        int cameFrom;
    };
    std::vector<Reached> reached{{start, -1}};
    // The list grows while it is walked, nearest junctions first, so each cameFrom leads back by a
    // shortest way. With streets A-B, B-C and A-D, a start at A reaches A, B, D, C; drawing C
    // gives A, B, C.
    for (int next = 0; next < int(reached.size()); ++next)
        for (vec4 street : streets) {
            vec2 one(street.x, street.y), other(street.z, street.w), here = reached[next].junction;
            // A street can be driven from either end. Ends are compared exactly, so they must be
            // written alike.
            if (other == here) std::swap(one, other);
            if (one == here && !std::ranges::count(reached, other, &Reached::junction))
                reached.push_back({other, next});
        }

    std::vector<vec2> way;
    int last = int(reached.size()) - 1;
    // Entry 0 is the start itself, drawn only if no street leaves it.
    for (int at = drawBetween(std::min(1, last), last); at >= 0; at = reached[at].cameFrom)
        way.insert(way.begin(), reached[at].junction);
    return way;
}
