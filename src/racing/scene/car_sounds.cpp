/*
 * Turns the state of a driven car into the pitch and volume of four audio sources. listenTo must
 * come first: it stores the car that onFrame dereferences, picks the engine loop and starts it
 * silently. Then onFrame eases pitch and volume towards what the car does, scaled by the distance
 * to the camera and a fade around loading.
 */
#include "racing/scene/car_sounds.h"
#include "core/cars/car_data.h"
#include "engine/data/files.h"
#include "framework/game/game_manager.h"
#include "racing/scene/driven_car.h"
#include "racing/scene/race_sounds.h"
#include <cmath>

COMPONENT(CarSounds);

namespace {
constexpr float heardFully = 9, heardUpTo = 70;  // metres
constexpr float rpmOfLoops = 4800, lowestPitch = 0.45f, highestPitch = 2.2f;
constexpr int crashClips = 4;

std::string engineClip(const CarData& record) {
    PartPtr engine = record.CurPartDic.valueOr(groupKey(PartType::Engine));
    // Reading the file is the test whether the engine's folder has a loop; with no engine or no
    // file the common clip is used.
    std::string clip = engine ? "engine_sound/" + engine->SoundFolder + "/high_off" : "", content;
    return engine && resources().read(clip + ".ogg", content) ? clip : "_Sounds/Engine1";
}
}

void CarSounds::listenTo(const CarController& car, const CarData& record) {
    controller = &car;
    EngineAudio->clip = engineClip(record);
    EngineAudio->volume = 0;
    // Comes before play, so that the loop starts at its own place.
    tellApart();
    EngineAudio->play();
}

/// Engines alike that start together would sound as one. Each begins elsewhere in its loop, up to 3 % higher or lower;
/// the first car's is true, and the player's, whichever that is, within 1 %.
void CarSounds::tellApart() {
    constexpr double goldenRatio = 0.618034;  // no two come close to each other
    // Index 0 gives 0.5 and a tuning of exactly 1; index 1 gives 0.118 and about 0.977.
    const auto place = float(std::fmod(0.5 + goldenRatio * double(node().index()), 1));
    EngineAudio->beginAt = place;
    tuning = 1 + 0.03f * (2 * place - 1);
}

float CarSounds::nearness() const {
    auto camera = Camera::main();
    if (!camera) return 0;
    float away = std::max(distance(worldPosition(&camera->node()), node().position), heardFully);
    // Full volume up to 9 m, then falling with distance: about 0.26 at 35 m. From there a second
    // factor fades it further, to reach 0 at 70 m.
    return heardFully / away * flat::share(2 - 2 * away / heardUpTo);
}

void CarSounds::onFrame() {
    const CarController& car = *controller;
    float seconds = world().clocks.frame;
    fadedIn = flat::share(fadedIn + (GameManager::InLoading ? -3 : 2) * seconds);
    float volume = loudness * fadedIn * nearness();
    for (AudioSource* source : {EngineAudio, NitroAudio, SkidAudio, CrashAudio})
        source->mute = Rundo::SoundManager::drivingIsMute();

    // At 2400 rpm the pitch aims at 0.5. Capping the step at 1 keeps a long frame from
    // overshooting.
    revs += (std::clamp(car.rpm() / rpmOfLoops, lowestPitch, highestPitch) - revs) * flat::share(16 * seconds);
    push += (float(car.usingNitro()) - push) * flat::share(5 * seconds);
    EngineAudio->pitch = tuning * revs * (1 + 0.16f * push);
    EngineAudio->volume = volume * (0.5f + 0.3f * car.motorInput + 0.15f * push);

    SkidAudio->volume += (volume * 1.3f * DrivenCar::skidding(car) - SkidAudio->volume) * flat::share(12 * seconds);
    if (SkidAudio->volume < 0.01f) SkidAudio->stop();
    else if (!SkidAudio->isPlaying()) SkidAudio->play();
    SkidAudio->pitch = tuning * (0.86f + 1.2f * std::abs(car.slide()));

    NitroAudio->volume = volume * 1.2f;
    // Acts only when the two differ, so a playing loop is not restarted every frame.
    if (car.usingNitro() != NitroAudio->isPlaying()) car.usingNitro() ? NitroAudio->play() : NitroAudio->stop();

    float hit = std::max(car.wallHit, car.carHit);
    // Weak hits are ignored, a crash that still sounds is left to finish, and none starts while
    // the clock stands.
    if (hit < 1.5f || CrashAudio->isPlaying() || seconds <= 0) return;
    CrashAudio->clip = formatText("_Sounds/Crash{0}", 1 + crashes++ % crashClips);
    // A hit of 1.5 gives 0.45 of the volume, and 7 or more gives all of it.
    CrashAudio->volume = volume * flat::share(0.3f + hit / 10);
    CrashAudio->play();
}
