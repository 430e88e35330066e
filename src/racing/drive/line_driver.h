#pragma once
#include "racing/drive/racer.h"

enum class AiDifficulty { Custom, Easy, Meduim, Hard };
ENUM_NAMES(AiDifficulty, Custom, Easy, Meduim, Hard);
enum class AiState { FollowingPath, Overtaking };

/// What all computer drivers share: they aim at their look-ahead point, wander, and slow down for bends and spins.
class LineDriver {
public:
    AiDifficulty difficulty = AiDifficulty::Meduim;
    float accelerationSensitivity = 1, brakeSensitivity = 1;
    float accelerationWander = 0.1f, accelerationFluctationRate = 0.5f;
    float steerSensitivity = 0.01f, avoidanceSensitivity = 0.1f;
    float maxWanderDistance = 3, wanderRate = 0.1f;
    float cautionSpeed = 0.3f, cautionAngle = 45, cautionAmount = 30;
    float overtakeStrength = 1.5f, maxOvertakeTime = 5;
    float nitroProbability = 0.5f;
    bool randomBehaviour = true;
    float forwardDistance = 18, forwardLateralDistance = 1.5f, sidewayDistance = 2.5f, angleDistance = 8;

    AiState aiState = AiState::FollowingPath;
    float randomValue = 0;  ///< this driver's place in the noise
    float requiredSpeed = 0, cautionRequired = 0, throttle = 0, newSteer = 0;
    float avoidanceSteer = 0, avoidOffset = 0, overtakeCounter = 0;
    bool reverse = false, somethingFront = false, somethingLeft = false, somethingRight = false;

    void SetDifficulty(AiDifficulty level);
    void RandomizeAIBehaviour();
    /// Sets the inputs of the racer's car; `topSpeed` is what the driver wants on a clear straight.
    void NavigateAI(Racer& racer, float topSpeed, float time);

protected:
    void EndOvertake();

private:
    float noise(float place) const;  ///< smooth, 0 to 1
    void FeedInput(CarController& car) const;
};
