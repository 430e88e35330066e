#pragma once
#include "engine/engine.h"

enum class EGyroType { NoRotate, ToUp, ToDown, ToLeft, ToRight };

/// Turns the device's gravity into a direction and a strength of tilt, and tells both in every frame.
class GyroManager : public Component {
public:
    /// One way of holding the device.
    struct Tilt {
        Event<> TransToDefault;
        Event<int> TransToAdd, TransToReduce;  ///< to the right or up, to the left or down: the strength
        EGyroType direction = EGyroType::NoRotate;
        int strength = 0;
        vec2 last{0};  ///< gravity along the screen, and through it
    };
    Tilt Landscape, Portrait;
    SETTING(float, mPrecision, 0.015f);  ///< the smallest change that keeps a movement going

    void SetGyroEnable(bool isEnable);
    void ResetLandscape();
    void ResetPortrait();
    bool IsEquals(float a, float b, bool isLandscape) const;

    void onFirstFrame() override { SetGyroEnable(true); }
    void onFrame() override;

private:
    void classify(vec2 reading, bool isLandscape);
    bool mIsEnable = false;
};

/// A value that a tilt pushes up or down, and that eases back after a second without one.
class GyroBase : public Component {
public:
    float MaxValue = 0, DefaultValue = 0;  ///< it stays within `MaxValue` of the default
    float Speed = 0;
    std::function<void(float)> ValueChanged;

    /// Follows the nearest `GyroManager` above, until `Clear`.
    void Init(float maxValue, float defaultValue, float speed, bool isLandscape, std::function<void(float)> action);
    void Clear();
    void ValueAddSpeed(int difference);
    void ValueReduceSpeed(int difference);

private:
    GyroManager::Tilt& tilt() const { return mIsLandScape ? mManager->Landscape : mManager->Portrait; }
    void TransToDefault();
    void TransToAdd(int difference);
    void TransToReduce(int difference);
    void ResetBackProperty();
    void ValueToDefault();
    void tell() const;

    Ref<GyroManager> mManager;
    float mCurrentValue = 0, mBackSpeed = 0, mMinSpeed = 0;
    float mCurrentDuringTime = 0;  ///< seconds without a tilt
    float mDeltaTime = 0;          ///< of the last frame without one
    bool mIsLandScape = false, mIsResetBackProperty = false;
};

enum class EGyroInputType { RotateRate, RotateRateUniased, UserAcceleration, attitude };

/// Turns its camera a little about the upright axis as the device moves.
class GyroCamera : public Component {
public:
    SETTING(float, m_gyro_max_x, 15);  ///< degrees
    SETTING(float, m_gyro_max_y, 15);
    SETTING(int, m_upate_rate, 30);  ///< readings a second
    SETTING(float, GyroFactor, 1);
    EGyroInputType GyroInputType = EGyroInputType::RotateRate;
    vec3 GyroInput{0};
    vec3 CurEuler{0};  ///< its angles at the start

    void ChangeMode(int i) { GyroInputType = i >= 1 && i <= 3 ? EGyroInputType(i - 1) : EGyroInputType::attitude; }
    static float ClampFloat(float value, float init, float offset);

    void onFirstFrame() override;
    void onFrame() override;
};

/// Widens the view of its camera on a screen taller than the usual, so that it shows the same width.
class ZubCameraAdjuster : public Component {
public:
    SETTING(int, ScreenWidth, 768);
    SETTING(int, ScreenHeight, 1366);
    SETTING(float, RecordFieldOfView, 41);

    void UpdateCameraView();
    void onFirstFrame() override { UpdateCameraView(); }

private:
    vec2 adjustedFor{0};
};
