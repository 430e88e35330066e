#pragma once
#include "engine/engine.h"
#include "racing/drive/race.h"

namespace Rundo {
/// Records every step of a race, and plays it back by putting the cars where they were. The race itself stands still
/// meanwhile, and goes on from there afterwards.
class ReplayManager : public Component {
public:
    enum ReplayState { Recording, Playing, NONE };
    static inline Ref<ReplayManager> instance;

    ReplayState replayState = NONE;
    int CurrentFrame = 0, TotalFrames = 0;
    int PlaybackSpeed = 1;
    float ReplayPercent() const { return float(CurrentFrame) / float(std::max(TotalFrames, 1)); }

    void GetRacersAndStartRecording(Race& race);
    void StopRecording();
    void ViewReplay();  ///< nothing without a recorded frame
    void ExitReplay();

    void onCreate() override { instance = this; }
    void onPhysicsStep() override;

private:
    struct Recorded {
        CarController* car;
        std::vector<CarMotion> frames;
        CarMotion beforeReplay;
    };

    void changeShot();
    void aimCamera();
    std::optional<vec3> standAhead() const;
    float timeInSight(vec3 stand) const;
    vec3 freeWayToTravel() const;
    int framesHiddenByRivals(vec3 offset) const;
    const CarMotion& playerAt(int frame) const;

    std::vector<Recorded> racers;
    float CamChangeTimer = 0;
    int shots = 0;
    std::optional<vec3> trackside;  ///< where the camera stands; none while it travels with the car
    vec3 travelling{0};             ///< where it does, in the car's frame
};
}
