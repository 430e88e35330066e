#pragma once
#include "core/clock_ahead.h"
#include "engine/data/clock_text.h"

/// For what comes back one unit every few minutes, also while the game is closed: how many units have fallen due.
/// `timer` holds when the next one is, and is moved on in the same rhythm.
inline int takeDueRefills(const Saved<DateTime>& timer, int minutesEach) {
    limitWait(timer, minutesEach * minutes);
    DateTime now = GameData::NowTime();
    if (timer >= now) return 0;
    int64_t overdue = (now - timer) / minutes;
    timer = now + (minutesEach - overdue % minutesEach) * minutes;
    return truncateToInt(double(overdue / minutesEach + 1));
}

/// "04:59". Whole hours are not shown.
inline std::string minutesUntil(DateTime time) {
    int64_t left = std::max<int64_t>(time - GameData::NowTime(), 0);
    return minuteClock(left % hours);
}
