/*
 * Carries the player's input to the car's controller frame by frame, and lets nitro and braking
 * steer the speed streaks and the camera's distance. `drive` has to run first, because it supplies
 * the controller and the camera that the other methods use; until then `onFrame` sends nothing.
 * With `plainInputs` the values come from `Update1`, otherwise from the inherited `ProcessInputs`.
 */
#include "racing/scene/player_control.h"
#include "core/game_config.h"
#include "engine/device/gyroscope.h"
#include "racing/scene/race_manager.h"
#include "racing/screens/controls.h"

namespace Rundo {
COMPONENT(PlayerControl);

void PlayerControl::drive(CarController& car) {
    controller = &car;
    PlayerCam = CameraManager::instance->playerCamera->node().find<PlayerCamera>();
    // Or-ing starts nitro on a press and leaves it alone on the release; the brake's and-ing below
    // likewise clears it on a press only.
    RaceUiControl::Instance->NOSButton->OnPressEvent.set(
        this, [this](bool pressed, const Pointer&) { controller->ActiveNitro |= pressed; });
    RaceUiControl::Instance->brakeButton->OnPressEvent.set(
        this, [this](bool pressed, const Pointer&) { controller->ActiveNitro &= !pressed; });
}

void PlayerControl::onFrame() {
    float seconds = world().clocks.frame;
    // Stands before the return for frames without time: pausing sets the clock's scale to 0, and
    // the same key must still resume.
    if (plainInputs && controller && world().keys.pressed(KeyCode('p'))) RaceManager::instance->PauseRace();
    if (!controller || seconds <= 0) return;
    if (controller->controllable && world().keys.pressed(RaceUiControl::nitroKey)) controller->ActiveNitro = true;
    // Comes after the nitro key, so the brake wins when both go down in one frame.
    if (world().keys.pressed(RaceUiControl::brakeKey)) controller->ActiveNitro = false;
    if (plainInputs) Update1();
    else ProcessInputs(RaceUiControl::Instance->heldKeys(), *controller, seconds);

    Particles& streaks = *PlayerCam->SpeedParticle;
    if (!controller->usingNitro() || !controller->controllable) stopParticles(&streaks.node());
    else if (!streaks.emitting()) playParticles(&streaks.node());

    const GameConfig& config = GameConfig::Instance();
    // The two settings are ordered oppositely: braking takes x of the distances but y of the
    // rates.
    float target = braking() ? config.NosCameDisVec.x : config.NosCameDisVec.y;
    float rate = braking() ? config.CameDisChangeVec.y : config.CameDisChangeVec.x;
    PlayerCam->distanceMultiplier += (target - PlayerCam->distanceMultiplier) * flat::share(seconds * rate);
}

void PlayerControl::Update1() {
    constexpr float steerByTilt = 2;
    DriveKeys held = RaceUiControl::Instance->heldKeys();
    float steer = float(held.right) - float(held.left);
    if (inputType == InputTypes::Mobile || (inputType == InputTypes::Automatic && gyroscope().enabled)) {
        if (mobileSteerType == MobileSteerType::TiltToSteer)
            steer = flat::eitherWay(gyroscope().gravity.x * steerByTilt);
        return SendInputs(1, held.brake, steer, 0);
    }
    const Keyboard& keys = world().keys;
    SendInputs(keys.held(KeyCode::up), held.brake || keys.held(KeyCode::down), steer, keys.held(KeyCode::space));
    if (keys.pressed(KeyCode('r'))) Respawn();
}

void PlayerControl::SendInputs(float accel, float brake, float steer, float handbrake) {
    // Any brake cuts the throttle, so a phone's constant 1 becomes 0 while the brake is held.
    controller->motorInput = brake > 0 ? 0 : accel;
    controller->brakeInput = brake;
    controller->steerInput = steer;
    controller->handbrakeInput = handbrake;
}

void PlayerControl::Respawn() {
    Racer& player = *RaceManager::instance->PlayerStatis;
    RaceManager::instance->race->RespawnRacer(player, player.lastPassedNode, Race::ghostSeconds);
}

void PlayerControl::SetFinished() {
    enabled = false;
    controller->ActiveNitro = controller->brakeHeld = false;
    stopParticles(&PlayerCam->SpeedParticle->node());
    node().find<DrivenCar>()->exhaustIsHot = false;
}
}
