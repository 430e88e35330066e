/*
 * Shows the state of the race and of its replay, and passes the player's choices back to their
 * managers. prepareRace() sets what holds for the whole race, UpdateUIPanels() picks the panels
 * for the current state, and onFrame() refreshes only those that are shown. Exit() and Restart()
 * both pass through beginExit(), which lets in just the first of them, and both end in a fade to
 * another scene.
 */
#include "racing/screens/hud.h"
#include "config/localization.h"
#include "core/activities/trophy.h"
#include "core/game_data.h"
#include "core/racing/races.h"
#include "core/scene_id.h"
#include "framework/game/game_manager.h"
#include "framework/popups/order_chat.h"
#include "racing/scene/race_manager.h"
#include "racing/scene/replay.h"
#include "racing/screens/controls.h"

namespace {
using State = Rundo::RaceManager::RaceState;
constexpr float infoAside = 1080, infoSlides = 0.25f, infoLeavesAfter = 1.25f;
constexpr int fastReplay = 3;
constexpr float exitFadeFactor = 5;

void showIfGiven(Text* text, const char* format, const std::string& value) {
    // Without a value the text is neither filled in nor shown, so the caller can pass all rewards
    // and leave the missing ones empty.
    if (value.empty()) return;
    text->text = formatText(texts::of(format), value);
    text->node().show();
}
}

namespace Rundo {
COMPONENT(RaceUI);

void RaceUI::onCreate() {
    instance = this;
    inRaceStandings = Standings->findAll<RacerInfoUI>();
    startingGrid = startingGridPanel->findAll<RacerInfoUI>();
    raceResults = raceCompletePanel->findAll<RacerInfoUI>();
    if (fadeOnStart) ScreenFadeOut(fadeSpeed);
}

void RaceUI::prepareRace() {
    const RaceManager& manager = *RaceManager::instance;
    rank_Max->text = formatText("/{0}", manager.totalRacers);
    lap_Max->text = manager.race->rules.infiniteLaps() ? "" : formatText("/{0}", manager.totalLaps);
    for (Node* aboutOthers : {Standings, rank->node().parent()}) aboutOthers->show(manager.totalRacers > 1);
    PosDot->parent()->show(!manager.race->rules.infiniteLaps());
    // One dot for each rival: with four racers, dots 0 to 2 are shown.
    for (int dot = 0; dot < int(AiDot.size()); ++dot) AiDot[dot]->show(dot < manager.totalRacers - 1);
    UpdateUIPanels();
}

void RaceUI::UpdateUIPanels() {
    State state = RaceManager::instance->_raceState;
    // No panel below belongs to this state, so going on would hide them all. Returning leaves on
    // screen what was there.
    if (state == State::InRace) return;
    startingGridPanel->show(state == State::StartingGrid && RaceManager::instance->showStartingGrid);
    racePanel->show(state == State::Racing);
    pausePanel->show(state == State::Paused);
    raceCompletePanel->show(state == State::Complete);
    failRacePanel->show(state == State::KnockedOut);
    replayPanel->show(state == State::Replay);
    RacerTags->show(state == State::Racing || state == State::Replay);
}

void RaceUI::CloseAllUIPanels() {
    for (Node* panel :
         {startingGridPanel, racePanel, pausePanel, failRacePanel, raceCompletePanel, replayPanel, RacerTags})
        panel->hide();
}

void RaceUI::onFrame() {
    const RaceManager* manager = RaceManager::instance;
    // Frames may come before there is a manager or a race, and everything below reads both.
    if (!manager || !manager->race) return;
    if (racePanel->shown()) {
        showProgress();
        showVehicle();
    }
    if (startingGridPanel->shown()) RacerInfoUI::showRanks(startingGrid, *manager->race);
    if (raceCompletePanel->shown()) RacerInfoUI::showRanks(raceResults, *manager->race);
    if (replayPanel->shown()) {
        ReplayProgress->fill = ReplayManager::instance->ReplayPercent();
        ReplaySpeedKey->text = formatText("x{0}", ReplayManager::instance->PlaybackSpeed);
    }
}

void RaceUI::showProgress() {
    const RaceManager& manager = *RaceManager::instance;
    const Statistics& player = *manager.PlayerStatis;
    rank->text = std::to_string(player.rank);
    // The lap number is capped where laps are counted: lap 4 of 3 still reads 3. Without a last
    // lap it runs on.
    lap->text =
        std::to_string(manager.race->rules.infiniteLaps() ? player.lap : std::min(player.lap, manager.totalLaps));
    totalTime->text =
        formatRaceTime(manager.race->rules.infiniteLaps() ? player.lapTimeCounter : player.totalTimeCounter);
    TypeText->text = figureOfRaceType();
    RacerInfoUI::followRanks(inRaceStandings, *manager.race);
    wrongwayImage->show(player.goingWrongway && player.racing());
    RespawnPanel->node().show(player.respawnShare() > 0 && player.racing());
    RespawnProgress->fill = player.respawnShare();

    dots.update(*manager.race);
    // The second index advances only at rivals, so the player may stand anywhere in the list. With
    // the player at 1, racers 0, 2 and 3 move dots 0, 1 and 2. An empty slot still uses up its
    // number.
    for (size_t car = 0, opponent = 0; car < manager.race->racers.size(); ++car)
        if (Node* dot = manager.race->racers[car]->IsPlayer ? PosDot : AiDot[opponent++])
            dot->position.y = std::floor(dots.percents[car] * PosFactor);
}

std::string RaceUI::figureOfRaceType() const {
    const RaceManager& manager = *RaceManager::instance;
    const Statistics& player = *manager.PlayerStatis;
    switch (manager._raceType) {
    // A best lap of 0 means that none is finished yet, and leaves the figure blank.
    case RaceType::TimeTrial: return player.bestLapCounter > 0 ? formatRaceTime(player.bestLapCounter) : "";
    case RaceType::Checkpoints: return formatRaceTime(player.lapTimeCounter);
    case RaceType::Elimination: return formatRaceTime(manager.eliminationCounter);
    case RaceType::Drift:
        return formatText("{0}\n{1}", GameLocalization::number(player.driftPoints),
                          manager.timeLimit ? formatRaceTime(player.lapTimeCounter) : "");
    default: return "";
    }
}

void RaceUI::showVehicle() {
    const CarController& car = *RaceManager::instance->PlayerCarCtrl;
    constexpr float comes = 8, goes = 1.2f;  // 1/s: what nitro adds leaves the speedometer slowly
    float burns = float(car.usingNitro());
    // Each frame closes a part of the gap to 0 or 1. At 60 frames a second that is about 13% while
    // nitro burns and 2% afterwards.
    nitroShown += (burns - nitroShown) * flat::share((burns > 0 ? comes : goes) * world().clocks.frame);
    currentSpeed->text = formatText("{0:F0}", car.shownSpeed(nitroShown));
    // Bar and needle go by the car's speed as a part of its top speed; only the number takes in
    // nitroShown.
    float speed = flat::share(car.currentSpeed() / car.topSpeed);
    SpeedProgress->fill = speed;
    needle->angles.z = wrappedAngle(glm::mix(minNeedleAngle, maxNeedleAngle, speed));
    currentGear->text = std::to_string(car.currentGear());
    RaceUiControl::Instance->showNitro(car.nitroCapacity);
}

void RaceUI::ShowRaceInfo(const std::string& text) {
    Node* banner = &raceInfoBg->node();
    raceInfo->text = text;
    // A slide left over from the last message would pull the new one away, so it has to end before
    // the banner is put back at its start.
    cancelTweens(banner);
    banner->position.x = -infoAside;
    raceInfoBg->alpha = text.empty() ? 0 : 1;
    if (text.empty()) return;
    moveXTo(banner, 0, infoSlides, Ease::quadOut);
    // Counted from the call, the text is in place at 0.25 s, leaves at 1.25 s and is gone at 1.5
    // s. The alpha goes to 0 only then, or the slide out would not be seen.
    moveXTo(banner, infoAside, infoSlides, Ease::quadIn).delay(infoLeavesAfter).then([this] { raceInfoBg->alpha = 0; });
}

void RaceUI::SetCountDownText(const std::string& text) {
    countImage->node().show(!text.empty());
    if (text.empty()) return;
    countImage->sprite = formatText("_race/nu_{0}", text);
    // Each number starts from nothing, so that it pops up anew even though the image is already
    // shown.
    countImage->node().scale = vec3(0);
    scaleTo(&countImage->node(), 1, 0.5f, Ease::backOut);
}

void RaceUI::showFinish(int place) {
    // Only the direct children are switched: the panel itself stays, and the parts inside the
    // banner keep their own state until the confetti is set below.
    for (Node* child : racePanel->children()) child->show(child == FinishBanner);
    finishedText->text = formatText(texts::of("scene_race_rank_x"), place);
    FinishConfetti->show(Races::isWin(place));
}

void RaceUI::SetFailRace(const std::string& title, const std::string& reason) {
    failTitle->text = title;
    failReason->text = reason;
}

void RaceUI::SetRewardText(const std::string& currency, const std::string& vehicle, const std::string& track) {
    showIfGiven(rewardCurrency, "ui_race_won_credits", currency);
    showIfGiven(rewardVehicle, "ui_race_unlocked", vehicle);
    showIfGiven(rewardTrack, "ui_race_unlocked", track);
}

void RaceUI::PauseResume() { RaceManager::instance->PauseRace(); }

void RaceUI::StartCountDown() { RaceManager::instance->Countdown(RaceManager::instance->countdownDelay); }

void RaceUI::closeReplay() { ReplayManager::instance->ExitReplay(); }

void RaceUI::changeReplaySpeed() {
    // A reference, so the choice reaches the replay at once: 1 becomes 3, and anything else goes
    // back to 1. At 3 the replay moves on three recorded frames per physics step.
    int& speed = ReplayManager::instance->PlaybackSpeed;
    speed = speed == 1 ? fastReplay : 1;
}

bool RaceUI::beginExit() {
    // The flag is not cleared again here, so a second press, or Restart() after Exit(), does
    // nothing.
    if (m_InExit) return false;
    // Resuming comes before the panels are closed, so that any panel it brings up is closed with
    // the rest.
    if (RaceManager::instance->_raceState == State::Paused) PauseResume();
    m_InExit = true;
    CloseAllUIPanels();
    dusk->alpha = 1;
    dusk->node().show();
    return true;
}

void RaceUI::Exit() {
    if (!beginExit()) return;
    // Only a race that was given up is reported as left; a completed one goes straight to the
    // exit.
    if (!RaceManager::instance->raceCompleted) RaceManager::instance->leaveRace();
    ProcessExit();
}

void RaceUI::Restart() {
    if (beginExit()) ScreenFadeIn(fadeSpeed * exitFadeFactor, SceneId::CarRace);
}

Routine RaceUI::ProcessExit() {
    // Both questions are settled first, since either one needs the camera. Then the steps wait for
    // each other: the popup must be gone before the customer pays, and the fade comes last.
    bool trophyIsWon = TrophyEvent::isDue();
    bool customerPays = Races::orderIsDone() && OrderChat::current;
    if (trophyIsWon || customerPays) GameManager::SetGlobalCameraState(true);  // they need the main screen's bars
    if (trophyIsWon) co_await gone(openPopup("GameModelWorker2022RewardPopup"));
    if (customerPays) co_await OrderChat::current->ProcessFinishTask(true);
    co_await ScreenFadeIn(fadeSpeed * exitFadeFactor, SceneId::CarsSell);
}

// The speed is a rate, not a duration: 2 fades in half a second, and 0 is not allowed. The node is
// hidden only once the fade is over.
Routine RaceUI::ScreenFadeOut(float speed) {
    screenFade->alpha = 1;
    screenFade->node().show();
    co_await fadeTo(screenFade, 0, 1 / speed);
    screenFade->node().hide();
}

Routine RaceUI::ScreenFadeIn(float speed, SceneId scene) {
    // Without the fade the scene is entered at once; with it, only when the screen is fully
    // covered.
    if (fadeOnExit) {
        screenFade->alpha = 0;
        screenFade->node().show();
        co_await fadeTo(screenFade, 1, 1 / speed);
    }
    GameManager::EnterScene(scene);
}
}
