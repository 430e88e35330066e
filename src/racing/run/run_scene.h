#pragma once
#include "framework/popups/back_key.h"
#include "racing/run/run_racer.h"
#include "racing/scene/cameras.h"
#include "racing/scene/driven_car.h"
#include "racing/scene/track.h"

/// The rules of the test race on this track.
class RaceTrackHandler : public Component {
public:
    static inline Ref<RaceTrackHandler> Instance;

    SETTING(::RaceType, RaceType);
    SETTING(::TimerType, TimerType);
    SETTING(int, totalLaps, 3);
    SETTING(bool, continueAfterFinish, true);
    SETTING(bool, showRaceInfoMessages, true);
    SETTING(bool, forceWrongwayRespawn);
    bool raceCompleted = false;

    RaceRules rules() const;
    void onCreate() override { Instance = this; }
};

/// The test race of the cheat panel: the current car against three plain ones, with numbers that can be edited while it
/// runs. It has no end screen and pays nothing.
class GameRunSceneManager : public Component, public IBackEventLister {
public:
    static inline Ref<GameRunSceneManager> Instance;
    static constexpr int AiAmount = 3;

    BIND(Node, Cars, PlayerFigures);
    BIND(Rundo::PlayerCamera, CarCamera);
    BIND(Text, CountDownText, RankText, LapText, totalTimeText, CurSpeedText);
    SETTING(Curve, SteerCurve);
    SETTING(Curve, MoveDirCurve);

    Race* race = nullptr;        ///< the track's; the player is its first racer
    RefList<DrivenCar> AllCars;  ///< in the same order
    bool MoveEnable = false;

    void ClickChildBtn(std::string pName);
    ACTIONS(ClickChildBtn);
    bool ProcessBackKeyEvent() override;

    void onCreate() override;
    void onFirstFrame() override;
    void onPhysicsStep() override;
    void onFrame() override;
    void onDestroy() override;

private:
    Routine StartGame();
    void spawnCars();
    DrivenCar& spawn(const CarPtr& car, const std::string& name, std::vector<flat::Pose>& freeSlots);
    void listenToRace();
    Ref<Node> nodeOf(const Racer& racer) const;
    Routine countDown();
    void startRace();
    void showFigures();

    RunInputs inputs;
};
