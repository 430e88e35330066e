#pragma once
#include "core/game_data.h"

// While a device's clock is ahead, the game stores times that lie far in the future. Once the clock is right again,
// they must not hold anybody up for longer than usual.

/// For a time that is never further ahead than so many seconds.
inline void limitWait(const Saved<DateTime>& time, int64_t longest) {
    DateTime latest = GameData::NowTime() + longest;
    if (time > latest) time = latest;
}

/// For what begins anew each day, and notes that day: whether it has done so today. Whoever crosses midnight backwards,
/// on a journey say, is not given the same day twice.
inline bool hasBegunToday(const Saved<DateTime>& latestDay) {
    if (latestDay > GameData::Today() + days) latestDay = GameData::Today() + days;
    return latestDay >= GameData::Today();
}

/// The same where the screen promises the next for tomorrow: a day to come turns into today.
inline bool wasToday(const Saved<DateTime>& latestDay) {
    if (latestDay > GameData::Today()) latestDay = GameData::Today();
    return latestDay == GameData::Today();
}
