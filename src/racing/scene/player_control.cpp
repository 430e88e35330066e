#include "racing/scene/player_control.h"
#include "core/game_config.h"
#include "racing/screens/controls.h"

namespace Rundo {
COMPONENT(PlayerControl);

void PlayerControl::drive(CarController& car) {
    controller = &car;
    PlayerCam = CameraManager::instance->playerCamera->node().find<PlayerCamera>();
    RaceUiControl::Instance->NOSButton->OnPressEvent.set(
        this, [this](bool pressed, const Pointer&) { controller->ActiveNitro |= pressed; });
    RaceUiControl::Instance->brakeButton->OnPressEvent.set(
        this, [this](bool pressed, const Pointer&) { controller->ActiveNitro &= !pressed; });
}

void PlayerControl::onFrame() {
    float seconds = world().clocks.frame;
    if (!controller || seconds <= 0) return;
    if (controller->controllable && world().keys.pressed(RaceUiControl::nitroKey)) controller->ActiveNitro = true;
    if (world().keys.pressed(RaceUiControl::brakeKey)) controller->ActiveNitro = false;
    ProcessInputs(RaceUiControl::Instance->heldKeys(), *controller, seconds);

    Particles& streaks = *PlayerCam->SpeedParticle;
    if (!controller->usingNitro() || !controller->controllable) streaks.stop();
    else if (!streaks.emitting()) streaks.play();

    const GameConfig& config = GameConfig::Instance();
    float target = braking() ? config.NosCameDisVec.x : config.NosCameDisVec.y;
    float rate = braking() ? config.CameDisChangeVec.y : config.CameDisChangeVec.x;
    PlayerCam->distanceMultiplier += (target - PlayerCam->distanceMultiplier) * flat::share(seconds * rate);
}

void PlayerControl::SetFinished() {
    enabled = false;
    PlayerCam->SpeedParticle->stop();
    node().find<DrivenCar>()->exhaustBurns = false;
}
}
