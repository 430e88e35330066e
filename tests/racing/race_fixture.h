/*
 * Gives tests a race they can step by hand: SetUp stages two laps, add fills the grid, setDown
 * moves a car and play advances time in fixed steps of a sixtieth of a second.
 */
#pragma once
#include "core/game_data.h"
#include "racing/drive/race.h"
#include "racing/drive/statistics.h"
#include "racing/scene/track.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

/// A race on the shipped track, without a scene.
class OnTrack : public testing::Test {
protected:
    static constexpr float frame = 1 / 60.0f;

    void SetUp() override { begin({.totalLaps = 2}); }
    // Stages the race anew under other rules, so racers must be added after it.
    void begin(const RaceRules& rules) {
        race = &track->stage(rules);
        race->raceStarted = true;
    }
    template<class Kind = Rundo::Statistics> Kind& add(bool isPlayer = false, const CarFigures& figures = {}) {
        // The number of racers so far picks the next grid place; at() throws once the grid is
        // full.
        Kind& racer = race->add<Kind>(figures, race->course.grid.at(race->racers.size()));
        racer.IsPlayer = isPlayer;
        racer.CarCtrl.controllable = true;
        return racer;
    }
    void play(float seconds, const std::function<void()>& eachStep = [] {}) {
        // Adding a half rounds to the nearest step, as a product like 5.9999 would otherwise lose
        // one.
        for (int step = 0; step < int(seconds * 60 + 0.5f); ++step) {
            eachStep();
            race->step(frame);
        }
    }
    /// Stands the car so far along the line, turned by so many degrees from it.
    void setDown(Racer& racer, float distance, float degrees = 0) {
        flat::Pose pose = race->course.line.GetRoutePoint(distance);
        pose.yaw += glm::radians(degrees);
        racer.CarCtrl.place(pose, distance);
    }

    LoadedGame game;
    Ref<RundoTrackHandler> track =
        create<RundoTrackHandler>("_Racing/Track", nullptr, {{"model", "models/places/track"}});
    Race* race = nullptr;
};
