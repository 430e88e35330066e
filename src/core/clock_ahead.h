#pragma once
#include "core/game_data.h"

// While a device's clock is ahead, the game stores times that lie far in the future. Once the clock is right again,
// they must not hold anybody up for longer than usual.

/// For a time that is never further ahead than so many seconds.
inline void limitWait(const Saved<DateTime>& time, int64_t longest) {
    DateTime latest = GameData::NowTime() + longest;
    if (time > latest) time = latest;
}

/// For what happens once a day, and notes that day: whether it has happened today. A day to come turns into today, so
/// that the next one is tomorrow's.
inline bool wasToday(const Saved<DateTime>& lastDay) {
    if (lastDay > GameData::Today()) lastDay = GameData::Today();
    return lastDay == GameData::Today();
}
