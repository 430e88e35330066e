#pragma once
#include "debug/trader/trader.h"
#include "engine/data/date_time.h"
#include "support/auditor.h"
#include <deque>

/// All that outlasts the end of the program.
struct SavedGame {
    std::map<std::string, std::string> files;
    DateTime clock = DateTime::of(2024, 3, 5, 12);

    static SavedGame now();  ///< what a kill after this frame would leave
};

int careerOption(const char* name, int usual);  ///< from the environment, for runs by hand

/// One player's game over many launches. The trader plays, the auditor checks every frame, and the rest goes wrong.
///     Career career(seed);
///     career.troubles = {.mischief = 0.1f, .secondsBetweenKills = 60};
///     EXPECT_EQ(career.playUntil([] { return GameData::CurFtueStep >= 80000; }), "");
class Career {
public:
    struct Troubles {
        float mischief = 0;                ///< share of the moves in whose place a monkey taps and drags
        float secondsBetweenBackKeys = 0;  ///< on average, as the next two; 0 is never
        float secondsBetweenKills = 0;
        float secondsBetweenClockJumps = 0;  ///< mostly on, with the game put away or not; sometimes back
        /// Scenes load for seconds, the finger is heard seldom, and the device's clock outruns the frames.
        bool slowMachine = false;
    };

    explicit Career(int seed, SavedGame saved = {}) : saved(std::move(saved)), chance(seed) {}

    /// Launches the game as often as it takes, and kills it at the goal. Returns what went wrong, or nothing.
    std::string playUntil(const std::function<bool()>& goal);

    Troubles troubles;
    Trader::Pace pace = Trader::hasty;
    float skipShare = 0;                              ///< of the repairs
    std::function<void()> atFirstLaunch, afterFrame;  ///< the books are loaded in both

    SavedGame saved;
    Auditor auditor;
    int launches = 0;
    double secondsPlayed = 0;

private:
    class Launch;
    void noteWay();

    struct Progress {
        int count = -1;
        double changedAt = 0;

        /// How long the count has stood still, in seconds or whatever else `time` counts.
        double pause(int now, double time) {
            if (std::exchange(count, now) != now) changedAt = time;
            return time - changedAt;
        }
    };

    Random chance;
    Progress steps, purchases;
    std::deque<std::string> way;  ///< the last scenes and popups
};
