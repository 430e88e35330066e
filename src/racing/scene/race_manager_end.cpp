// What happens on the way, the finish, and the stars.
#include "config/localization.h"
#include "core/analytics.h"
#include "core/events.h"
#include "core/game_data.h"
#include "core/tables/task_tables.h"
#include "core/tasks/tasks.h"
#include "framework/game/game_manager.h"
#include "racing/scene/player_control.h"
#include "racing/scene/race_manager.h"
#include "racing/scene/race_sounds.h"
#include "racing/scene/replay.h"
#include "racing/screens/controls.h"
#include "racing/screens/hud.h"
#include "racing/screens/reward_popup.h"

namespace {
constexpr float endTipAfter = 15;    // seconds into the last lap
constexpr float barsStayFor = 1.8f;  // until the rewards have flown in and are counted

std::string reportedKind() { return Races::isChallenge() ? "挑战比赛" : "普通比赛"; }

/// The name, when it was not unlocked before.
std::string unlockOnce(const std::string& name) {
    // The name itself is the key under which the unlock is saved, so it shares one set of keys
    // with other saved values. A reward must not be named like one of them, such as "Currency", or
    // it would count as unlocked already.
    if (name.empty() || Saved<int>(name).isStored()) return "";
    Saved<int>{name} = 1;
    return name;
}
}

namespace Rundo {
bool fromText(const std::string& text, RaceRewards& value) {
    std::vector<std::string> pieces = splitText(text, ',');
    // Pads missing pieces with empty names and drops surplus ones: "500" gives 500 and no unlocks.
    // The result tells only whether the number could be read.
    pieces.resize(3);
    value.vehicleUnlock = pieces[1];
    value.trackUnlock = pieces[2];
    // The leading `::` is needed, because inside `Rundo` this overload hides the global ones.
    return ::fromText(pieces[0], value.currency);
}

void RaceManager::listenToRace() {
    race->onNewLap = [this](Racer& racer) { onNewLap(racer); };
    race->onCheckpoint = [this](Racer& racer, const Course::Gate& gate) { onCheckpoint(racer, gate); };
    race->onKnockout = [this](Racer& racer) { onKnockout(static_cast<Statistics&>(racer)); };
    race->onFinish = [this](Racer& racer) {
        // Rivals crossing the line do not end the race, and neither does the player once he is
        // leaving or a scene is loading.
        if (!racer.IsPlayer || RaceUI::instance->m_InExit || GameManager::InLoading) return;
        if (_raceType == RaceType::Drift)  // alone on the road: the points give the place
            racer.rank = 1 + int(dot(vec3(greaterThan(driftPoints, vec3(racer.driftPoints))), vec3(1)));
        EndRace(racer.rank);
    };
}

// Speaks up once the player's lap number reaches the last lap; a race without a lap limit has
// none.
void RaceManager::onNewLap(const Racer& racer) {
    if (!racer.IsPlayer || racer.lap != totalLaps || race->rules.infiniteLaps() || !showRaceInfoMessages) return;
    RaceUI::instance->ShowRaceInfo(texts::of("scene_race_final_lap"));
    after(endTipAfter, [this] {
        if (auto tip = RundoTrackHandler::Instance->EndTipText) tip->show(!raceCompleted);
    });
}

void RaceManager::onCheckpoint(Racer& racer, const Course::Gate& gate) {
    bool isTrap = gate.type == CheckpointType::Speedtrap;
    // Both sums are kept for rivals too; just the sound and the message are the player's. The
    // message shows the same figure without decimals, so a bonus of 10 reads "+10".
    if (isTrap) racer.speedRecord += racer.CarCtrl.currentSpeed();
    else racer.lapTimeCounter += gate.timeBonus;
    if (!racer.IsPlayer) return;
    SoundManager& sound = *SoundManager::instance;
    SoundManager::PlayDefaultSound(isTrap ? sound.speedTrapSound : sound.checkpointSound);
    if (showRaceInfoMessages)
        RaceUI::instance->ShowRaceInfo(formatText("+{0:F0}", isTrap ? racer.CarCtrl.currentSpeed() : gate.timeBonus));
}

void RaceManager::onKnockout(Statistics& racer) {
    struct Words {
        const char *title, *reason, *news;
    };
    // Race types other than the two named here fall through to the words for running out of time.
    Words words = _raceType == RaceType::Elimination
                      ? Words{"ui_race_eliminated", "ui_race_eliminated_why", "ui_race_eliminated_news"}
                  : _raceType == RaceType::LapKnockout
                      ? Words{"ui_race_knocked_out", "ui_race_knocked_out_why", "ui_race_knocked_out_news"}
                      : Words{"ui_race_timed_out", "ui_race_timed_out_why", "ui_race_timed_out_news"};
    if (showRaceInfoMessages)
        RaceUI::instance->ShowRaceInfo(formatText(texts::of(words.news), racer.racerDetails.racerName));
    if (!racer.IsPlayer) return;
    // The race goes on with the AI at the wheel. `raceCompleted` stays false here, so it is the
    // state `KnockedOut` that keeps `PauseRace` from acting.
    racer.AIMode();
    PlayerControl::Instance->SetFinished();
    ReplayManager::instance->StopRecording();
    RaceUI::instance->SetFailRace(words.title, words.reason);
    SwitchRaceState(RaceState::KnockedOut);
}

void RaceManager::CalculateEliminationTime(float seconds) {
    // The order of the test matters: the counter runs down only while the player is still racing.
    // With the default of 30 seconds, the last car is taken out each time another 30 have passed.
    if (!PlayerStatis->racing() || (eliminationCounter -= seconds) > 0) return;
    eliminationCounter = eliminationTime;
    if (race->ranks.currentRacers() > 1) race->KnockoutRacer(race->GetLastPlace());
    // Asks again whether the player is racing, since the knockout just above may have been his
    // own. If he is the one left, he finishes at once instead of driving on alone.
    if (race->ranks.currentRacers() == 1 && PlayerStatis->racing()) PlayerStatis->FinishRace();
}

void RaceManager::EndRace(int rank) {
    PlayerControl::Instance->SetFinished();
    RaceUiControl::Instance->HideAllOpeUi();
    // The state remains `Racing` until the routine below ends with `Complete`; in between, this
    // flag is what stops `PauseRace`.
    raceCompleted = true;
    // `bookResult` is evaluated before the routine begins, so the result is booked ahead of all
    // its waits and leaving during the ending does not lose it.
    EndRaceRoutine(rank, Races::bookResult(rank, PlayerStatis->totalTimeCounter));
    CalculateRaceRewards(rank);
    Analytics::SendEventByDic(
        "Race_Score",
        {{"race_rank", std::to_string(rank)}, {"race_type", reportedKind()}, {"car_name", GameData::CurCar->Type}});
    ReplayManager::instance->StopRecording();
    Analytics::SendEventDicByAf("af_finish_race", {}, false);
}

/// Only shows what is stored already.
Routine RaceManager::EndRaceRoutine(int rank, Races::Stars stars) {
    Ref<RundoTrackHandler> track = RundoTrackHandler::Instance;
    if (track->EndParticle && Races::isWin(rank)) playParticles(track->EndParticle);
    if (track->EndTipText) track->EndTipText->hide();
    RaceUI::instance->showFinish(rank);
    RaceUiControl::Instance->UnRegisterOpe();
    co_await seconds(0.5);

    // `onLateFrame` uses the end camera without checking it, so the flag may be set only when the
    // track has one.
    m_EndGameCamEnable = bool(track->EndCamera);
    if (m_EndGameCamEnable) CameraManager::instance->activate(track->EndCamera);
    co_await seconds(2);
    CameraManager::instance->ActivatePlayerCamera();
    m_EndGameCamEnable = false;
    RaceUI::instance->CloseAllUIPanels();

    // Waits until the popup is gone, so the state does not become `Complete` while the stars are
    // still on show.
    if (stars.anyNew()) co_await showNewStars(rank, stars);
    int wins = Tasks::GetAchievementNum(GameAchievementType::CompetitionWinCount);
    Analytics::SendEventByDic(
        "Race_end_pop_show",
        {{"race_rank", std::to_string(rank)}, {"race_type", reportedKind()}, {"race_count", std::to_string(wins)}});
    SwitchRaceState(RaceState::Complete);
    if (!autoStartReplay) co_return;
    RaceUI::instance->ScreenFadeOut(0.5f);
    ReplayManager::instance->ViewReplay();
}

Routine RaceManager::showNewStars(int rank, Races::Stars stars) {
    Analytics::SendEvent("Race_General_Win");
    auto popup = ZubDialogManager::CreatePopup<RaceRewardPopup>("_Popup/RaceRewardPopup");
    popup->InitRewardList(Races::ratedLevel(), stars.earned, stars.best);
    popup->showResult(rank, PlayerStatis->totalRaceTime());
    Ref<Widget> dusk = RaceUI::instance->dusk;
    dusk->node().show();
    co_await gone(popup);
    fadeTo(dusk, 0, 0.2f, Ease::quadIn).then([dusk] { dusk->node().hide(); });
    after(barsStayFor, [] { ZubEvents::MoveCanvasAc("TopCenter_1", false, 0.2f); });
}

void RaceManager::CalculateRaceRewards(int position) {
    // Places count from 1, so `position` must be at least 1. With three rewards listed, fourth
    // place returns here and the reward text is left untouched.
    if (position > int(raceRewards.size())) return;
    const RaceRewards& reward = raceRewards[position - 1];
    if (reward.currency > 0) PlayerData::AddCurrency(reward.currency);
    // Currency is paid for each finish, but `unlockOnce` returns a name just the first time, so a
    // repeated win shows the money without the unlocks.
    RaceUI::instance->SetRewardText(reward.currency > 0 ? GameLocalization::number(reward.currency) : "",
                                    unlockOnce(reward.vehicleUnlock), unlockOnce(reward.trackUnlock));
}

void RaceManager::onLateFrame() {
    if (!m_EndGameCamEnable) return;
    Camera& camera = *RundoTrackHandler::Instance->EndCamera;
    lookAt(&camera.node(), PlayerModel->position + vec3(0, 1, 0));
    float away = distance(PlayerModel->position, node().position);
    // The target is 20 degrees when the car is within 20 units of this node, 30 at 40 units, and
    // nears 40 far away. Each frame closes a small share of the gap, which makes the zoom glide. A
    // distance of 0 is harmless, as the minimum caps the infinite quotient at 1.
    camera.fov += (40 - std::min(1.0f, 20 / away) * 20 - camera.fov) * float(World::frameLength);
}
}
