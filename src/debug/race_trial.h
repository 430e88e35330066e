#pragma once
#include "core/records.h"
#include "debug/hands/race_hand.h"
#include "engine/engine.h"

class RundoTrackHandler;
class Race;
class CarController;

/// Whole races of a pretended player without scene or pictures, on the game's own track, cars and drivers.
/// It needs a world with the sheets loaded, and overwrites the race fields and the balance of wins.
class RaceTrial {
public:
    enum class Tuning { bare, speedOnly, half, full, king };  ///< the last as it was blended
    struct Entry {
        const RaceLevel* level;  ///< null: the race for fun
        CarPtr car;
        const RaceHand::Skill* skill = RaceHand::skillNamed("average");
        float recentFirsts = 0.6f;  ///< before each race: what the rivals' strength follows
    };
    /// Sums over `races`.
    struct Result {
        float races = 0, first = 0, counted = 0, threeStars = 0;
        float near = 0, nearInLastLap = 0;  ///< shares of the time with a rival within 12 m
        float seconds = 0, gap = 0;         ///< the player's time; between the first two
        float fastestRival = 0;    ///< of those within 40 m, as a share of what the player's car reaches with nitro
        int unfinished = 0;        ///< cars
        std::vector<float> times;  ///< of the player

        float mean(float Result::* sum) const { return this->*sum / races; }
    };
    using Climb = std::map<int, Result>;  ///< by level

    RaceTrial();
    /// The cheapest or the dearest model that the level takes.
    static CarPtr carFor(const RaceLevel& level, bool dearest, Tuning tuning);
    Result run(const Entry& entry, int races);
    /// So many players climb the whole ladder with the cheapest cars, each with his own balance of wins and luck.
    Climb climb(const std::string& skill, int players, int winBalance = 0);

private:
    void race(const Entry& entry, Result& sums);
    static bool watchRivals(const Race& race, const CarController& own, Result& sums);

    Ref<RundoTrackHandler> track;
};
