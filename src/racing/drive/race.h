#pragma once
#include "racing/drive/racer.h"
#include <functional>
#include <memory>

enum class RaceType { Circuit, LapKnockout, TimeTrial, SpeedTrap, Checkpoints, Elimination, Drift };
ENUM_NAMES(RaceType, Circuit, LapKnockout, TimeTrial, SpeedTrap, Checkpoints, Elimination, Drift);
enum class TimerType { CountUp, CountDown };
ENUM_NAMES(TimerType, CountUp, CountDown);

struct RaceRules {
    RaceType raceType = RaceType::Circuit;
    TimerType timerType = TimerType::CountUp;
    int totalLaps = 3;
    float timeAllowed = 60;  ///< seconds on a timer that counts down
    bool continueAfterFinish = true, forceWrongwayRespawn = false;

    bool infiniteLaps() const { return raceType == RaceType::TimeTrial; }
    bool counts(CheckpointType type) const {
        return raceType == (type == CheckpointType::Speedtrap ? RaceType::SpeedTrap : RaceType::Checkpoints);
    }
};

namespace Rundo {
/// Who is where.
class RankManager {
public:
    std::vector<Racer*> racerRanks;  ///< the leader first; those who are knocked out last
    float interval = 0;              ///< seconds between two rankings

    int totalRacers() const { return int(racerRanks.size()); }
    int currentRacers() const;  ///< who are not knocked out
    void update(RaceType type, float seconds);

private:
    float sinceLast = 0;
};
}

/// A race without pictures: cars that drive, meet, take nitro, count laps and are ranked. A scene shows it and steps
/// it.
class Race {
public:
    static constexpr float boxReturnsAfter = 1, ghostSeconds = 3;  ///< seconds; the latter after a respawn

    Race(Course course, const RaceRules& rules);
    Race(const Race&) = delete;

    template<class Kind> Kind& add(const CarFigures& figures, const flat::Pose& slot) {
        auto& racer = static_cast<Kind&>(*racers.emplace_back(std::make_unique<Kind>(*this)));
        enter(racer, figures, slot);
        return racer;
    }
    void step(float seconds);

    void RespawnRacer(Racer& racer, size_t node, float ignoreCollisionTime);  ///< nothing before the start
    void KnockoutRacer(Racer& racer);
    Racer* player() const;  ///< null until he is added
    Racer& GetLastPlace() const;
    bool AllRacersFinished() const;
    void noteFinish(Racer& racer) { justFinished.push_back(&racer); }
    bool nitroBoxIsThere(size_t box) const { return boxAwayFor[box] <= 0; }

    const Course course;
    RaceRules rules;
    std::vector<std::unique_ptr<Racer>> racers;
    Rundo::RankManager ranks;
    bool raceStarted = false;
    float time = 0;  ///< seconds since it was set up

    /// `onFinish` comes when the racer's rank is settled.
    std::function<void(Racer&)> onNewLap = [](Racer&) {}, onFinish = onNewLap, onKnockout = onNewLap;
    std::function<void(Racer&, const Course::Gate&)> onCheckpoint = [](Racer&, const Course::Gate&) {};
    std::function<void(Racer&, Racer&)> onTouch = [](Racer&, Racer&) {};
    std::function<void(Racer&, size_t box)> onNitroBox = [](Racer&, size_t) {};

private:
    void enter(Racer& racer, const CarFigures& figures, const flat::Pose& slot);
    void partCars();
    void takeNitroBoxes(Racer& racer, glm::vec2 cameFrom);

    std::vector<float> boxAwayFor;  ///< seconds
    std::vector<Racer*> justFinished;
};
