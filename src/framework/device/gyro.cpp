/*
 * Turns the tilt of the device into movement on the screen. While enabled, GyroManager compares
 * gravity with its last reading in each frame, for landscape and portrait apart, and announces a
 * direction with a strength, or rest. GyroBase subscribes to one of the two, shifts a value within
 * limits and lets it drift back after a second of rest, so the announcements of rest are also its
 * clock. GyroCamera reads the sensor without the manager, and ZubCameraAdjuster fits the view to
 * the shape of the screen.
 */
#include "framework/device/gyro.h"
#include "engine/device/gyroscope.h"
#include "engine/space/camera.h"
#include <algorithm>

COMPONENT(GyroManager);
COMPONENT(GyroBase);
COMPONENT(GyroCamera);
COMPONENT(ZubCameraAdjuster);

namespace {
constexpr float changeThatStarts = 0.025f, strengthPerChange = 60;
constexpr float secondsBeforeReturn = 1, firstReturnSpeed = 0.8f, leastReturnSpeed = 0.4f;  // shares of `Speed`

vec2 landscapeReading() { return {gyroscope().gravity.x, gyroscope().gravity.z}; }
vec2 portraitReading() { return {gyroscope().gravity.y, gyroscope().gravity.z}; }

/// To the right, or up. With the screen facing down, the same change means the other way.
bool tiltsToMore(vec2 now, vec2 last, bool isLandscape) {
    if (now.y < 0 && last.y < 0) return now.x >= last.x;
    if (now.y > 0 && last.y > 0) return now.x < last.x;
    // Here z has crossed or touched zero, so its own change decides. In landscape, an x of 0.3
    // while z goes from -0.01 to 0.02 means to the right; an x of -0.3 would mean to the left.
    if (!isLandscape) return now.y < last.y;
    return now.y >= last.y ? now.x >= 0 : now.x <= 0;
}

void announce(GyroManager::Tilt& tilt) {
    if (tilt.direction == EGyroType::NoRotate) tilt.TransToDefault();
    else if (tilt.direction == EGyroType::ToRight || tilt.direction == EGyroType::ToUp) tilt.TransToAdd(tilt.strength);
    else tilt.TransToReduce(tilt.strength);
}

void rest(GyroManager::Tilt& tilt, vec2 reading) {
    tilt.direction = EGyroType::NoRotate;
    tilt.strength = 0;
    tilt.last = reading;
}
}

void GyroManager::SetGyroEnable(bool isEnable) {
    if (std::exchange(mIsEnable, isEnable) == isEnable) return;
    ResetLandscape();
    ResetPortrait();
    gyroscope().enabled = isEnable;
}

void GyroManager::ResetLandscape() { rest(Landscape, landscapeReading()); }
void GyroManager::ResetPortrait() { rest(Portrait, vec2(0)); }

bool GyroManager::IsEquals(float a, float b, bool isLandscape) const {
    bool resting = (isLandscape ? Landscape : Portrait).direction == EGyroType::NoRotate;
    // At rest a change must reach 0.025 to count; once a tilt is under way, mPrecision alone
    // decides whether it goes on.
    return (resting && std::abs(a - b) < changeThatStarts) || std::abs(a - b) < mPrecision;
}

void GyroManager::onFrame() {
    if (!mIsEnable) return;
    classify(landscapeReading(), true);
    classify(portraitReading(), false);
    announce(Landscape);
    announce(Portrait);
}

void GyroManager::classify(vec2 reading, bool isLandscape) {
    Tilt& tilt = isLandscape ? Landscape : Portrait;
    // Rest takes over the reading too, so slow drift never adds up: 0.02 a frame starts no tilt,
    // however long it lasts.
    if (IsEquals(reading.x, tilt.last.x, isLandscape)) return rest(tilt, reading);
    bool more = tiltsToMore(reading, tilt.last, isLandscape);
    if (isLandscape) tilt.direction = more ? EGyroType::ToRight : EGyroType::ToLeft;
    else tilt.direction = more ? EGyroType::ToUp : EGyroType::ToDown;
    // A change of 0.05 gives strength 3. Below 1/60 it is cut to 0: the direction holds, but the
    // value stands still.
    tilt.strength = truncateToInt(std::abs(reading.x - tilt.last.x) * strengthPerChange);
    tilt.last = reading;
}

void GyroBase::Init(float maxValue, float defaultValue, float speed, bool isLandscape,
                    std::function<void(float)> action) {
    // Drops the old subscriptions while mManager still names the manager they were made with; a
    // second Init would otherwise subscribe twice.
    Clear();
    MaxValue = maxValue;
    mCurrentValue = DefaultValue = defaultValue;
    Speed = speed;
    mMinSpeed = leastReturnSpeed * Speed;
    mIsLandScape = isLandscape;
    ValueChanged = std::move(action);
    mManager = node().findAbove<GyroManager>();
    if (!mManager) return logs::error(node().path() + " has no GyroManager above it, so no tilt moves it");
    tilt().TransToDefault.add(this, &GyroBase::TransToDefault);
    tilt().TransToAdd.add(this, &GyroBase::TransToAdd);
    tilt().TransToReduce.add(this, &GyroBase::TransToReduce);
}

void GyroBase::Clear() {
    if (!mManager) return;
    tilt().TransToDefault.remove(this, &GyroBase::TransToDefault);
    tilt().TransToAdd.remove(this, &GyroBase::TransToAdd);
    tilt().TransToReduce.remove(this, &GyroBase::TransToReduce);
}

void GyroBase::TransToAdd(int difference) {
    ResetBackProperty();
    ValueAddSpeed(difference);
    tell();
}

void GyroBase::TransToReduce(int difference) {
    ResetBackProperty();
    ValueReduceSpeed(difference);
    tell();
}

void GyroBase::TransToDefault() {
    mIsResetBackProperty = false;
    mDeltaTime = world().clocks.frame;
    mCurrentDuringTime += mDeltaTime;
    if (mCurrentDuringTime <= secondsBeforeReturn) return;
    ValueToDefault();
    tell();
}

void GyroBase::ResetBackProperty() {
    // Only the first tilt after a rest gets past this line, to restart the waiting time and the
    // speed of the return.
    if (std::exchange(mIsResetBackProperty, true)) return;
    mCurrentDuringTime = 0;
    mBackSpeed = firstReturnSpeed * Speed;
}

void GyroBase::ValueAddSpeed(int difference) {
    mCurrentValue = std::min(mCurrentValue + Speed * mDeltaTime * float(difference), DefaultValue + MaxValue);
}

void GyroBase::ValueReduceSpeed(int difference) {
    mCurrentValue = std::max(mCurrentValue - Speed * mDeltaTime * float(difference), DefaultValue - MaxValue);
}

void GyroBase::ValueToDefault() {
    if (mCurrentValue == DefaultValue) return;
    // With a Speed of 10 and frames of 0.1 seconds, the return runs at 7, 6, 5 and then steadily
    // at 4. The limits below end it exactly on the default, which the test above relies on.
    if (mBackSpeed > mMinSpeed) mBackSpeed = std::max(mBackSpeed - Speed * mDeltaTime, mMinSpeed);
    float step = mBackSpeed * mDeltaTime;
    mCurrentValue = mCurrentValue > DefaultValue ? std::max(mCurrentValue - step, DefaultValue)
                                                 : std::min(mCurrentValue + step, DefaultValue);
}

void GyroBase::tell() const {
    if (ValueChanged) ValueChanged(mCurrentValue);
}

float GyroCamera::ClampFloat(float value, float init, float offset) {
    // The sign of the offset is dropped because std::clamp needs its lower bound first.
    return std::clamp(value, init - std::abs(offset), init + std::abs(offset));
}

void GyroCamera::onFirstFrame() {
    gyroscope().enabled = true;
    CurEuler = node().angles;
}

void GyroCamera::onFrame() {
    Gyroscope& sensor = gyroscope();
    // A rate below 1 counts as 1, which also keeps the division from zero.
    sensor.updateInterval = 1 / float(std::max(m_upate_rate, 1));
    switch (GyroInputType) {
    case EGyroInputType::RotateRate: GyroInput = sensor.rotationRate; break;
    case EGyroInputType::RotateRateUniased: GyroInput = sensor.rotationRateUnbiased; break;
    case EGyroInputType::UserAcceleration: GyroInput = sensor.userAcceleration; break;
    case EGyroInputType::attitude: GyroInput = anglesOf(sensor.attitude); break;
    }
    GyroInput *= GyroFactor;
    node().angles = {std::max(-m_gyro_max_x, 0.0f), wrappedAngle(ClampFloat(GyroInput.y, 0, m_gyro_max_y)), 0};
}

void ZubCameraAdjuster::UpdateCameraView() {
    vec2 pixels = ui::screen().pixels;
    if (std::exchange(adjustedFor, pixels) == pixels) return;
    // On a screen of 1080 by 2400 with a design of 1080 by 1920 this gives 1.25, and the angle
    // grows by a quarter. A relatively wider screen keeps the recorded angle.
    float taller = pixels.y / pixels.x * float(ScreenWidth) / float(ScreenHeight);
    node().find<Camera>()->fov = RecordFieldOfView * std::max(taller, 1.0f);
}
