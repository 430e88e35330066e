/*
 * Spreads out the true progress of the racers for display: a pass from the leader back adds up how
 * far they are held back, then a pass from the last car forward settles the percents from that,
 * the former values and the true progress.
 */
#include "racing/drive/shown_progress.h"
#include "racing/drive/race.h"
#include <numeric>
#include <ranges>

namespace Rundo {
void ShownProgress::update(const Race& race) {
    constexpr float gapGrowsBy = 5, atMost = 5, slowest = 0.25f, wholeRace = 100;
    size_t count = race.racers.size();
    percents.resize(count);
    driven.resize(count);
    std::vector<float> before = driven, spacedOut(count);
    for (size_t car = 0; car < count; ++car) driven[car] = std::max(race.racers[car]->tracker.raceCompletion, 0.0f);
    std::vector<size_t> leaderFirst(count);
    std::iota(leaderFirst.begin(), leaderFirst.end(), 0);
    std::ranges::sort(leaderFirst, std::greater(), [&](size_t car) { return driven[car]; });

    for (float carAhead = driven[leaderFirst[0]], heldBack = 0; size_t car : leaderFirst) {
        float now = driven[car];
        heldBack += std::min((carAhead - now) * gapGrowsBy, atMost);
        // With the leader at 50, a car at 49 loses 5 and comes to 44; one at 48.8 loses 6 in sum
        // and comes to 42.8.
        spacedOut[car] = now - std::min({heldBack, now * (1 - slowest), wholeRace - now});
        carAhead = now;
    }
    // Gaps that grow hold a dot back, but never still; and who is passed stays behind.
    for (float carBehind = 0; size_t car : std::views::reverse(leaderFirst)) {
        float movedOn = percents[car] + (driven[car] - before[car]) * slowest;
        carBehind = percents[car] = std::min(std::max({spacedOut[car], movedOn, carBehind}), driven[car]);
    }
}
}
