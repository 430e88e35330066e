#pragma once
#include "engine/core/world.h"
#include <iterator>

/// Both ends are included.
inline int drawBetween(int least, int most) { return world().random.whole(least, most + 1); }

/// One item of a list that is not empty.
template<class List> auto drawOne(const List& list) {
    return *std::next(std::begin(list), world().random.whole(0, int(std::size(list))));
}

/// The place of one weight, as likely as it is heavy; -1 when all are 0.
inline int drawByWeight(const std::vector<int>& weights) {
    int total = 0;
    for (int weight : weights) total += weight;
    if (total <= 0) return -1;
    int left = world().random.whole(0, total);
    for (size_t place = 0; place < weights.size(); ++place)
        if ((left -= weights[place]) < 0) return int(place);
    return -1;
}
