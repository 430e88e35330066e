/*
 * Simulates one pour attempt in time steps, without drawing anything. Holding tips the bottle, a
 * fully tipped bottle starts the stream, a running stream fills the reserve, and a reserve above
 * zero moves the marker. When the reserve is empty or the line ends, the marker's place is judged.
 * After the verdict only the stream and the bottle go on moving.
 */
#include "operations/bay/pour_rule.h"
#include <algorithm>

namespace {
constexpr float markerSpeed = PourRule::LineLength / 2;  // a second
constexpr float fullReserve = 0.5f;
constexpr float OilDelaySpeed = 1.66f;  // at which the reserve drains
constexpr float tipTime = 0.15f, lastReturnTime = 0.25f, startTime = 0.2f, endTime = 0.1f;

/// One step of a share that takes `duration` from 0 to 1. The slack keeps rounding from costing a frame.
float advanced(float share, bool upwards, float seconds, float duration) {
    return std::clamp(share + (upwards ? 1 : -1) * 1.0001f * seconds / duration, 0.0f, 1.0f);
}
}

void PourRule::press() {
    if (outcome != Verdict::open) return;
    EnablePress = tipping = true;
    untilReturn.reset();
    // Pressing during the coast drops the rest of the reserve, so unless the stream still runs,
    // the marker stops and is judged where it stands.
    if (pressEmptiesReserve) CollectPower = 0;
}

void PourRule::release() {
    if (!EnablePress) return;
    EnablePress = false;
    untilReturn = CollectPower / OilDelaySpeed;
}

void PourRule::step(float seconds) {
    if (outcome == Verdict::open) moveMarker(seconds);
    moveStream(seconds);
    moveBottle(seconds);
}

void PourRule::moveMarker(float seconds) {
    // The stream still refills the reserve for a while after the release. A full 0.5 lasts about
    // 0.3 s against that refill and then about 0.18 s alone, so at 300 units a second the marker
    // coasts roughly 145 units.
    if (running()) CollectPower = std::min(CollectPower + seconds, fullReserve);
    if (!EnablePress) CollectPower = std::max(CollectPower - seconds * OilDelaySpeed, 0.0f);
    if (CollectPower > 0) place = std::min(place + seconds * markerSpeed, LineLength);
    // A marker that rests at or before greenFrom is judged open, so the attempt simply goes on
    // with the next press.
    if (CollectPower == 0 || place == LineLength) outcome = verdictAt(place);
    if (outcome == Verdict::open) return;
    EnablePress = tipping = false;
    CollectPower = 0;
}

void PourRule::moveBottle(float seconds) {
    if (untilReturn && (*untilReturn -= seconds) <= 0) {
        untilReturn.reset();
        tipping = false;
    }
    tilted = advanced(tilted, tipping, seconds, outcome == Verdict::open ? tipTime : lastReturnTime);
}

void PourRule::moveStream(float seconds) {
    if (stream == Stream::running && !tipping) stream = Stream::ending;
    // A stream that has begun to start reaches its full flow before it can end, even if the bottle
    // rights itself meanwhile.
    if (stream == Stream::off && tipping && tilted == 1) stream = Stream::starting;
    if (stream == Stream::starting) {
        flowing = advanced(flowing, true, seconds, startTime);
        if (flowing == 1) stream = Stream::running;
    } else if (stream == Stream::ending) {
        flowing = advanced(flowing, false, seconds, endTime);
        if (flowing == 0) stream = Stream::off;
    }
}

PourRule::Verdict PourRule::verdictAt(float restingPlace) {
    return restingPlace >= greenTo ? Verdict::spilled : restingPlace > greenFrom ? Verdict::good : Verdict::open;
}

float PourRule::restingPlace() const {
    // Plays the release out on a copy, so the forecast follows the same rules as the real coast.
    // The loop ends because the drain outpaces the refill, and because a verdict sets the reserve
    // to zero.
    PourRule future = *this;
    future.release();
    while (future.CollectPower > 0) future.step(1.0f / 60);
    return future.place;
}
