#pragma once
#include "core/records.h"
#include "debug/hands/race_hand.h"
#include "engine/engine.h"

class RundoTrackHandler;

/// Whole races of a pretended player without scene or pictures, on the game's own track, cars and drivers.
/// It needs a world with the sheets loaded, and overwrites the race fields and the balance of wins.
class RaceTrial {
public:
    enum class Tuning { bare, speedOnly, half, full, king };  ///< the last as it was blended
    struct Entry {
        const RaceLevel* level;  ///< null: the race for fun
        CarPtr car;
        const RaceHand::Skill* skill = RaceHand::skillNamed("average");
        int winBalance = 0;  ///< before the first race; it then follows the results
    };
    /// All are shares or means.
    struct Result {
        float first = 0, counted = 0, threeStars = 0;
        float inView = 0;            ///< of the time: a rival is on the screen and near enough to be told apart
        float seconds = 0, gap = 0;  ///< the player's time; between the first two
        int unfinished = 0;          ///< cars, not a share
        std::vector<float> times;    ///< of the player, sorted
    };

    RaceTrial();
    /// The cheapest or the dearest model that the level takes.
    static CarPtr carFor(const RaceLevel& level, bool dearest, Tuning tuning);
    Result run(const Entry& entry, int races);

private:
    void race(const Entry& entry, Result& sums);

    Ref<RundoTrackHandler> track;
};
