/*
 * Builds the race on the scene's first frame and then advances it in physics steps. `StartGame`
 * stages the track, adds racers with their visible cars, hooks up the race's events and waits for
 * the models before it lets loading end. The order matters: the rules fix the number of racers,
 * spawning fills the player's pointers, and naming, events and cameras rely on both. Pausing works
 * through the clock's scale and the sound volume, which `onDestroy` therefore has to restore.
 */
#include "racing/scene/race_manager.h"
#include "core/analytics.h"
#include "core/events.h"
#include "core/game_data.h"
#include "core/racing/races.h"
#include "core/scene_id.h"
#include "engine/device/services.h"
#include "framework/game/game_manager.h"
#include "framework/popups/order_chat.h"
#include "framework/widgets/tip_message.h"
#include "racing/scene/player_control.h"
#include "racing/scene/race_sounds.h"
#include "racing/scene/replay.h"
#include "racing/scene/time_trial.h"
#include "racing/screens/controls.h"
#include "racing/screens/hud.h"
#include "racing/screens/racer_tag.h"

namespace {
constexpr int racersInChallenge = 4, racersInCompetition = 6, mostLaps = 1000;

/// The phone of a customer who has ordered the race only waits, unseen.
RefList<ZubPopupBase> popupsInSight() {
    RefList<ZubPopupBase> popups = ZubDialogManager::existPopupList();
    std::erase_if(popups, [](auto& popup) { return popup.get() == OrderChat::current.get(); });
    return popups;
}
}

namespace Rundo {
COMPONENT(RaceManager);

void RaceManager::onCreate() {
    if (GameManager::restartsWithoutGame(*this)) return;
    instance = this;
    // Stays set until `StartGame` clears it, which it does on both of its paths: when no car is
    // chosen, and when the cars are built.
    GameManager::WaitSceneInit = true;
}

void RaceManager::onFirstFrame() {
    ZubBackEventService::AddListener(this);
    world().appPaused.add(this, [this](bool putAway) {
        // Coming back does not resume the race; the player has to do that himself.
        if (putAway) pauseWithoutDriver();
    });
    deviceServices().focusLost.add(this, &RaceManager::pauseWithoutDriver);
    StartGame();
}

void RaceManager::onDestroy() {
    // The scene may be left while paused, with the scale at 0 and the sound muted, and both
    // outlast this component.
    world().clocks.scale = 1;
    SoundManager::SetVolume();
    if (GameManager::inScene(SceneId::CarRace)) return;  // it is run again
    if (GameManager::Instance) GameManager::SetGlobalCameraState(true);
    ui::input().multiTouch = false;
}

Routine RaceManager::StartGame() {
    ZubEvents::MoveCanvasAc("AllCanvas", false, 0);
    co_await nextFrame();
    if (!GameData::CurCar) {
        GameManager::WaitSceneInit = false;
        co_await GameManager::loadingOver();
        ZubTipMessage::Show("ui_race_no_car_named");
        GameManager::EnterScene(SceneId::CarsSell);
        co_return;
    }
    // Rewards that are already there are kept, so they are rolled only when the list is empty.
    if (GameData::RaceRewards.empty()) GameData::RaceRewards = Races::rollStarRewards(Races::ratedLevel());
    SpawnRacers();
    SetRacerPreferences();
    listenToRace();
    RaceUI::instance->prepareRace();
    CameraManager::instance->playerCamera->node().find<PlayerCamera>()->follow(*PlayerCarCtrl, race->course.line);
    // An index is used because the routine sleeps inside the loop; the list's size is read again
    // after each wait.
    for (size_t car = 0; car < AllCars.size(); ++car) co_await AllCars[car]->CarHandler->built();
    co_await PlayerModel->find<DrivenCar>()->poseOnGrid()->built();
    co_await seconds(1);

    for (auto& popup : popupsInSight()) popup->ForceClosePopup();  // opened in the last moment before the change
    GameManager::WaitSceneInit = false;
    takeWorldPose(RaceUiControl::Instance->CountDownRig, PlayerModel);
    if (showStartingGrid) {
        CameraManager::instance->ActivateStartingGridCamera();
    } else {
        // `Racing` does not yet mean that the cars are released: `race->raceStarted` stays false
        // until `StartRace` at the end of the countdown.
        SwitchRaceState(RaceState::Racing);
        CameraManager::instance->activate(RaceUiControl::Instance->CountDownCams.back());
    }
    RundoTrackHandler::Instance->setStartLight(vec3(0));
    co_await GameManager::loadingOver();

    RaceUiControl::Instance->RegisterOpe();
    Analytics::SendEvent("Race_Start");
    if (!showStartingGrid) co_await Countdown(countdownDelay);
}

// Also writes the fields that the rest of the setup reads. `totalRacers` must be settled before
// `totalLaps`, since a lap knockout derives its laps from it: a competition on 5 slots has min(6,
// 5) = 5 racers and so 4 laps.
RaceRules RaceManager::rulesOfRaceType(int gridSlots) {
    using enum RaceType;
    bool alone = _raceType == TimeTrial || _raceType == Drift;
    totalRacers = alone ? 1 : std::min(Races::isChallenge() ? racersInChallenge : racersInCompetition, gridSlots);
    if (alone) showStartingGrid = false;
    if (_raceType == Circuit) totalLaps = GameData::RaceLap;
    if (_raceType == LapKnockout) totalLaps = totalRacers - 1;
    if (_raceType == TimeTrial) enableReplay = false;
    // A lap knockout with one racer would come to 0 laps; the clamp lifts it to 1.
    totalLaps = std::clamp(totalLaps, 1, mostLaps);
    eliminationCounter = eliminationTime;

    bool countsDown = _raceType == Checkpoints || _raceType == Elimination || (_raceType == Drift && timeLimit);
    return {.raceType = _raceType,
            .timerType = countsDown ? TimerType::CountDown : TimerType::CountUp,
            .totalLaps = totalLaps,
            .timeAllowed = _raceType == Drift ? driftTimeLimit : initialCheckpointTime,
            .continueAfterFinish = continueAfterFinish,
            .forceWrongwayRespawn = forceWrongwayRespawn};
}

void RaceManager::SpawnRacers() {
    // Must come first: computing the rules sets `totalRacers`, on which the start rank, the draw
    // of opponents and the loop depend.
    race =
        &RundoTrackHandler::Instance->stage(rulesOfRaceType(int(SpawnpointContainer::Instance->spawnpoints().size())));
    const auto& grid = race->course.grid;
    playerStartRank = std::clamp(playerStartRank, 1, totalRacers);
    if (_playerSpawnPosition == PlayerSpawnPosition::Randomized)
        playerStartRank = world().random.whole(1, std::max(totalRacers, 2));

    auto opponents = drawOpponents(*GameData::CurCar, totalRacers - 1, Races::isChallenge());
    // Opponents fill the slots around the player. With 4 racers and start rank 3, opponents 0 and
    // 1 take slots 0 and 1, the player slot 2, and opponent 2 slot 3. The draw has one entry fewer
    // than there are racers, so the rank must lie within the grid for the index to stay in range.
    // A lone player takes the grid's last slot.
    for (int slot = 0, opponent = 0; slot < totalRacers; ++slot) {
        if (slot != playerStartRank - 1) spawn(opponents[opponent++], grid[slot], "_Car/RivalCar", false);
        else spawn(enterPlayer(GameData::CurCar), totalRacers == 1 ? grid.back() : grid[slot], "_Car/RaceCar", true);
    }
    matchRivals(*race, *PlayerStatis, aiDifficulty);
}

// Adds one racer and its visible car together, which keeps `AllCars` and `race->racers` in step;
// `SetRacerPreferences` pairs them by index. The player's pointers refer to the racer that the
// race holds, so it must not be moved or removed while they are in use.
void RaceManager::spawn(const Entrant& entrant, const flat::Pose& slot, const std::string& path, bool isPlayer) {
    Statistics& racer = addRacer(*race, entrant, slot, isPlayer);
    auto car = DrivenCar::create(path, Cars, entrant, racer.CarCtrl);
    AllCars.push_back(car);
    if (!isPlayer) return;
    PlayerModel = &car->node();
    PlayerModel->name = formatText("PlayerCar({0})", entrant.car->Type);
    PlayerCarHander = car->CarHandler;
    PlayerStatis = &racer;
    PlayerCarCtrl = &racer.CarCtrl;
    // Remembered before the start can reduce it; `handOverCar` puts this value back.
    m_CarEngineTorque = racer.CarCtrl.engineTorque;
    PlayerControl::Instance->drive(racer.CarCtrl);
    if (_raceType == RaceType::TimeTrial) PlayerModel->add<TimeTrial>();
}

void RaceManager::SetRacerPreferences() {
    for (int index = 0, opponent = 0; index < int(AllCars.size()); ++index) {
        auto& racer = static_cast<Statistics&>(*race->racers[index]);
        // Opponents are numbered apart from the grid: with the player second of three, the names
        // are "Opponent0", "Player", "Opponent1". A set assign flag keeps the name the racer
        // already has.
        std::string plainName = racer.IsPlayer ? "Player" : formatText("Opponent{0}", opponent++);
        if (!(racer.IsPlayer ? assignPlayerName : assignAiRacerNames)) racer.racerDetails.racerName = plainName;
        auto hang = [&](const std::string& path) {
            if (path.empty()) return;
            create<RacerTag>(path, RaceUI::instance->RacerTags)->follow(&AllCars[index]->node(), racer);
        };
        if (showRacerPointers) hang(racer.IsPlayer ? playerPointer : opponentPointer);
        if (showRacerNames && !racer.IsPlayer) hang(racerName);
    }
}

void RaceManager::SwitchRaceState(RaceState state) {
    _raceState = CurState = state;
    RaceUI::instance->UpdateUIPanels();
}

void RaceManager::PauseRace() {
    bool paused = _raceState == RaceState::Paused;
    // These conditions guard only the way into a pause. Resuming is always possible from `Paused`,
    // even with a popup in sight.
    bool mayPause = _raceState == RaceState::Racing && !raceCompleted && !GameManager::InLoading &&
                    !RaceUI::instance->m_InExit && popupsInSight().empty();
    if (!paused && !mayPause) return;
    SwitchRaceState(paused ? RaceState::Racing : RaceState::Paused);
    world().clocks.scale = paused ? 1 : 0;
    if (paused) {
        // Has to follow `SwitchRaceState`, which has just set both states to `Racing`.
        CurState = RaceState::InRace;
        SoundManager::SetVolume();
    } else {
        sounds().volume = 0;
    }
}

void RaceManager::pauseWithoutDriver() {
    // `PauseRace` toggles, so calling it while already paused would set the race going with nobody
    // at the wheel.
    if (_raceState == RaceState::Racing) PauseRace();
}

void RaceManager::leaveRace() {
    // Comes first, so that a countdown under way cannot go on to `StartRace` after the car has
    // been given to the AI.
    stopRoutines();
    PlayerControl::Instance->SetFinished();
    PlayerStatis->AIMode();
    SoundManager::instance->raceIsLeft = true;
}

bool RaceManager::ProcessBackKeyEvent() {
    if (_raceState == RaceState::Replay) ReplayManager::instance->ExitReplay();
    else PauseRace();
    return true;
}

void RaceManager::onPhysicsStep() {
    // There is no race until `SpawnRacers` has run, and during a replay the race itself stands
    // still.
    if (!race || _raceState == RaceState::Replay) return;
    if (_raceType == RaceType::Elimination && raceStarted()) CalculateEliminationTime(world().clocks.frame);
    race->step(world().clocks.frame);
}
}
