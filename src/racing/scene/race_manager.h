#pragma once
#include "core/racing/races.h"
#include "framework/popups/back_key.h"
#include "racing/scene/cameras.h"
#include "racing/scene/driven_car.h"
#include "racing/scene/track.h"

struct Pointer;

namespace Rundo {
enum class PlayerSpawnPosition { Randomized, Selected };
ENUM_NAMES(PlayerSpawnPosition, Randomized, Selected);

/// What a scene pays for one place, apart from the stars. In a template: "500", or "500,Roadster,Coast".
struct RaceRewards {
    int currency = 0;
    std::string vehicleUnlock, trackUnlock;
};
bool fromText(const std::string& text, RaceRewards& value);

struct PlayerData {
    static inline const Saved<int> currency{"Currency"};
    static void AddCurrency(int amount) { currency += amount; }
};

/// The race scene: it sets up the `Race` that the race fields of `GameData` ask for, counts down, steps it, and rates
/// the player's result.
class RaceManager : public Component, public IBackEventLister {
public:
    enum class RaceState { StartingGrid, Racing, Paused, Complete, KnockedOut, Replay, InRace };
    enum BoostStart { none, perfect, late };
    static inline Ref<RaceManager> instance;

    SETTING(RaceType, _raceType);
    SETTING(AiDifficulty, aiDifficulty);
    SETTING(PlayerSpawnPosition, _playerSpawnPosition);
    SETTING(int, playerStartRank, 4);  ///< from 1; beyond the grid it is the last slot
    SETTING(int, totalLaps, 3);        ///< a circuit race takes the lobby's
    SETTING(float, countdownDelay, 3);
    SETTING(float, eliminationTime, 30);
    SETTING(float, initialCheckpointTime, 10);
    SETTING(float, driftTimeLimit, 60);
    SETTING(float, ghostAlpha, 0.3f);
    SETTING(vec3, driftPoints, vec3(10000, 5000, 1000));  ///< for the first, second and third place
    SETTING(std::vector<RaceRewards>, raceRewards);
    SETTING(std::string, playerPointer);  ///< templates of what floats over the cars
    SETTING(std::string, opponentPointer);
    SETTING(std::string, racerName);
    SETTING(bool, continueAfterFinish, true);
    SETTING(bool, assignPlayerName, true);  ///< else he is "Player", and the others "Opponent0" and so on
    SETTING(bool, assignAiRacerNames, true);
    SETTING(bool, showRacerNames, true);
    SETTING(bool, showRacerPointers, true);
    SETTING(bool, showRaceInfoMessages, true);
    SETTING(bool, enableGhostVehicle, true);
    SETTING(bool, enableReplay, true);
    SETTING(bool, timeTrialAutoDrive, true);
    SETTING(bool, autoStartReplay);
    SETTING(bool, showStartingGrid);
    SETTING(bool, forceWrongwayRespawn);
    SETTING(bool, timeLimit);
    BIND(Node, Cars);

    RaceState _raceState = RaceState::StartingGrid;
    RaceState CurState = RaceState::StartingGrid;  ///< follows the other; it alone takes `InRace`
    int totalRacers = 4;
    bool raceCompleted = false;
    BoostStart m_BoostStartState = none;
    float eliminationCounter = 0;

    // Empty until the grid stands.
    Race* race = nullptr;        ///< the track's
    RefList<DrivenCar> AllCars;  ///< in the order of the grid, as `race->racers`
    Ref<Node> PlayerModel;
    Ref<GameCarHandler> PlayerCarHander;
    Statistics* PlayerStatis = nullptr;
    CarController* PlayerCarCtrl = nullptr;

    bool raceStarted() const { return race && race->raceStarted; }
    void SwitchRaceState(RaceState state);
    void PauseRace();  ///< or goes on; nothing on the grid, nor after the finish
    void pauseWithoutDriver();
    void leaveRace();  ///< before the finish: a countdown ends, and the car drives on without its player

    // race_manager_start.cpp
    Routine Countdown(float delay);
    void ProcessBoostStart(bool pressed, const Pointer& pointer);

    bool ProcessBackKeyEvent() override;
    void onCreate() override;
    void onFirstFrame() override;
    void onPhysicsStep() override;
    void onLateFrame() override;
    void onDestroy() override;

private:
    RaceRules rulesOfRaceType(int gridSlots);
    Routine StartGame();
    void SpawnRacers();
    void spawn(const Entrant& entrant, const flat::Pose& slot, const std::string& path, bool isPlayer);
    void SetRacerPreferences();

    void count(const char* digit);
    void flyIn(Camera* camera);
    void offerBoostStart();
    void showControls();
    void StartRace();
    void handOverCar();

    // race_manager_end.cpp
    void listenToRace();
    void onNewLap(const Racer& racer);
    void onCheckpoint(Racer& racer, const Course::Gate& gate);
    void onKnockout(Statistics& racer);
    void CalculateEliminationTime(float seconds);
    void EndRace(int rank);
    Routine EndRaceRoutine(int rank, Races::Stars stars);
    Routine showNewStars(int rank, Races::Stars stars);
    void CalculateRaceRewards(int position);

    float m_CarEngineTorque = 100;
    bool m_EndGameCamEnable = false;
};
}
