/*
 * Refills counters by elapsed time instead of ticking: each has a stored clock, and `refillSince`
 * works out how many whole periods have passed since then. `Energy` does this for named counters
 * and `Lives` for lives. Both store the moved clock and add the units whenever `refill` is called.
 */
#include "core/rewards/energy.h"
#include "core/clock_ahead.h"
#include "core/events.h"
#include "core/zub_keys.h"
#include <algorithm>

Refilled refillSince(DateTime clock, int missing, int fillTime) {
    int64_t passed = GameData::NowTime() - clock;
    if (passed < 0) return {0, clock, {RefillState::held, 0, fillTime}};
    int64_t periods = passed / fillTime;
    int rest = int(passed % fillTime);
    // The remainder stays on the clock. With 300 seconds a unit and 700 passed, 2 units are due,
    // the clock moves by 600, progress is a third and 200 seconds are left.
    DateTime moved = clock + periods * fillTime;
    if (periods >= missing) return {missing, moved, {}};
    return {int(periods), moved, {RefillState::filling, float(rest) / float(fillTime), fillTime - rest}};
}

void Energy::Add(const std::string& name, int value) {
    int before = ZubKeys::GetPower(name);
    ZubKeys::SetPower(name, before + value);
    // Only spending from a full counter starts the clock. Below that it already runs, and a
    // restart would lose the progress towards the next unit.
    if (value < 0 && before == ZubKeys::GetPowerCurUnlock(name)) ZubKeys::SetPowerDateTime(name, GameData::NowTime());
    if (value != 0) ZubEvents::PowerChangeAc(name);
}

RefillState Energy::refill(const std::string& name, int fillTime) {
    int missing = ZubKeys::GetPowerCurUnlock(name) - ZubKeys::GetPower(name);
    if (missing <= 0) return {};
    DateTime now = GameData::NowTime();
    bool isHeldBack = name == ZubKeys::DriveOilKey;  // by a clock in the future, until the race lesson hands it out
    if (!isHeldBack && ZubKeys::GetPowerDateTime(name) > now) ZubKeys::SetPowerDateTime(name, now);
    Refilled refilled = refillSince(ZubKeys::GetPowerDateTime(name), missing, std::max(fillTime, 1));
    if (refilled.units > 0) {
        // Stored before `Add`, which raises an event: a listener that calls `refill` again must
        // not receive the same periods twice.
        ZubKeys::SetPowerDateTime(name, refilled.clock);
        Add(name, refilled.units);
    }
    return refilled.state;
}

void Lives::AddLife(int count) {
    int before = GameData::CurLife;
    GameData::CurLife = before + count;
    if (count < 0 && before == GameData::UnlockedLife) GameData::LifeDateTime = GameData::NowTime();
    if (count != 0) LifeChangeAc();
}

RefillState Lives::refill() {
    int missing = GameData::UnlockedLife - GameData::CurLife;
    if (missing <= 0) return {};
    limitWait(GameData::LifeDateTime, 0);
    Refilled refilled = refillSince(GameData::LifeDateTime, missing, GameData::LifeFillTime);
    if (refilled.units > 0) {
        GameData::LifeDateTime = refilled.clock;
        AddLife(refilled.units);
    }
    return refilled.state;
}
