// The countdown, the boost start and the release.
#include "engine/device/services.h"
#include "racing/scene/race_manager.h"
#include "racing/scene/race_sounds.h"
#include "racing/scene/replay.h"
#include "racing/screens/controls.h"
#include "racing/screens/hud.h"

namespace {
constexpr vec3 lightCounting{1, 0.16470589f, 0}, lightOff{0}, lightGo{0, 1, 0.011764706f};
// The green light comes 0.8 + 0.2 = 1 second after the "1", so the window reaches 0.2 seconds to
// either side of it.
constexpr double perfectFrom = 0.8, perfectUntil = 1.2;  // seconds after the "1"
constexpr float boostOfferEnds = 1.3f, handicapLasts = 0.3f, handicapTorque = 0.8f, boostNitro = 0.5f;
}

namespace Rundo {
Routine RaceManager::Countdown(float delay) {
    Ref<RaceUiControl> controls = RaceUiControl::Instance;
    Ref<RundoTrackHandler> track = RundoTrackHandler::Instance;
    Ref<SoundManager> sound = SoundManager::instance;
    if (_raceState == RaceState::StartingGrid) SwitchRaceState(RaceState::Racing);  // it may be paused already
    if (!deviceServices().inFocus) pauseWithoutDriver();  // he has turned away while the race was loading
    if (sound->musicStart == MusicStart::BeforeCountdown) sound->StartMusic();

    // A time trial skips the digits and the boost offer and goes straight to the green light.
    if (_raceType != RaceType::TimeTrial) {
        CameraManager::instance->activate(controls->CountDownCams[2]);
        co_await seconds(delay);
        count("3");
        flyIn(controls->CountDownCams[2]);
        track->setStartLight(lightCounting);
        co_await seconds(1);
        count("2");
        flyIn(controls->CountDownCams[1]);
        co_await seconds(1);
        count("1");
        offerBoostStart();
        co_await seconds(0.8);
        track->setStartLight(lightOff);
        co_await seconds(0.2);
    }
    track->setStartLight(lightGo);
    SoundManager::PlayDefaultSound(sound->startRaceSound);
    RaceUI::instance->SetCountDownText("");
    CameraManager::instance->ActivatePlayerCamera();
    showControls();
    StartRace();
    co_await seconds(0.2);
    // Set directly, because `SwitchRaceState` would change `_raceState` too, and that must stay
    // `Racing` for `PauseRace` to work.
    CurState = RaceState::InRace;
}

void RaceManager::count(const char* digit) {
    SoundManager::PlayDefaultSound(SoundManager::instance->countdownSound);
    RaceUI::instance->SetCountDownText(digit);
}

void RaceManager::flyIn(Camera* camera) {
    CameraManager::instance->activate(camera);
    // The camera's first child marks where the flight ends; the one second matches the wait
    // between the digits.
    poseTo(&camera->node(), camera->node().child(0), 1);
}

/// The last camera glides into the place of the player's own while the ring around the boost key closes.
void RaceManager::offerBoostStart() {
    Ref<RaceUiControl> controls = RaceUiControl::Instance;
    PlayerModel->find<DrivenCar>()->endPose();
    Camera *last = controls->CountDownCams[0], *chase = CameraManager::instance->playerCamera;
    last->takeView(chase);
    // The camera starts one unit behind the chase camera with its target one unit ahead, so it
    // arrives where the chase camera stands and the switch at the green light does not jump.
    last->node().child(0)->position = {0, 0, 1};
    setWorldPosition(&last->node(), worldPosition(&chase->node()) - forwardOf(&chase->node()));
    flyIn(last);

    // `ProcessBoostStart` measures the press from this moment, so it must be taken together with
    // the "1".
    controls->BoostStartTime = world().clocks.game;
    Ref<Node> key = &controls->BoostStartOpe->node();
    key->show();
    // The ring shrinks from full to half size in one second and so is done just as the light turns
    // green.
    key->child(0)->scale = vec3(1);
    scaleTo(key->child(0), 0.5f, 1);
    controls->BoostStartOpe->OnPressEvent.set(this, &RaceManager::ProcessBoostStart);
    after(boostOfferEnds, [key] {
        // A press hides the key, so a key still shown means that nobody pressed. The boost state
        // then stays `none`, which starts the car with the handicap.
        if (key->shown()) RaceUI::instance->ShowRaceInfo(texts::of("scene_race_boost_late"));
        key->hide();
    });
}

void RaceManager::ProcessBoostStart(bool pressed, const Pointer&) {
    RaceUiControl& controls = *RaceUiControl::Instance;
    if (!pressed) return;
    playParticles(controls.BoostStartParticle);
    // Hiding the key makes the first press count and tells the timer in `offerBoostStart` that
    // there was one.
    controls.BoostStartOpe->node().hide();

    double elapsed = world().clocks.game - controls.BoostStartTime;
    // A press at 0.5 seconds matches neither branch, stays `none` and is called early; 1.0 is
    // perfect and 1.25 late. The slack narrows the perfect window a little at both ends.
    if (elapsed > perfectUntil - Clocks::slack) m_BoostStartState = late;
    else if (elapsed > perfectFrom + Clocks::slack) m_BoostStartState = perfect;
    RaceUI::instance->ShowRaceInfo(texts::of(m_BoostStartState == late      ? "scene_race_boost_late"
                                             : m_BoostStartState == perfect ? "scene_race_boost_perfect"
                                                                            : "scene_race_boost_early"));
    if (m_BoostStartState != perfect) return;
    PlayerModel->find<DrivenCar>()->exhaustIsHot = true;
    PlayerCarCtrl->ActiveNitro = PlayerCarCtrl->InBoost = true;
    PlayerCarCtrl->nitroCapacity = boostNitro;
    // The window reaches past the green light. A press before it is honoured by `StartRace`; one
    // after it finds the handicap already in force and has to lift it here.
    if (raceStarted()) handOverCar();
}

void RaceManager::showControls() {
    // Input opens after 0.2 + 0.1 = 0.3 seconds, about when the handicap ends, so the controls do
    // not answer while still faded out.
    for (Ref<Widget> canvas : {RaceUiControl::Instance->RacePanelCanvas, RaceUiControl::Instance->OpeCanvas})
        fadeTo(canvas, 1, 0.1f).delay(0.2f).then([canvas] { canvas->takesInput = true; });
}

void RaceManager::StartRace() {
    PlayerModel->find<DrivenCar>()->endPose();  // a time trial has no countdown
    // Rivals may drive at once, while the player waits for `handOverCar`: immediately after a
    // perfect start, otherwise 0.3 seconds later.
    for (auto& racer : race->racers) racer->CarCtrl.controllable = !racer->IsPlayer;
    // Also runs after a perfect start; the second call merely sets the same values again.
    after(handicapLasts, [this] { handOverCar(); });
    if (m_BoostStartState == perfect) handOverCar();
    else PlayerCarCtrl->engineTorque = std::trunc(m_CarEngineTorque * handicapTorque);

    if (enableReplay) ReplayManager::instance->GetRacersAndStartRecording(*race);
    if (SoundManager::instance->musicStart == MusicStart::AfterCountdown) SoundManager::instance->StartMusic();
    // Set last, once the cars and the recording are ready: the elimination clock and a late boost
    // press both go by it.
    race->raceStarted = true;
}

void RaceManager::handOverCar() {
    PlayerCarCtrl->controllable = true;
    PlayerCarCtrl->engineTorque = m_CarEngineTorque;
}
}
