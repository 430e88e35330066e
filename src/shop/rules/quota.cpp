/*
 * Tracks for one pack how many times it can still be taken, when that renews and how many videos
 * were watched, all in saved values. The keys include the current level, so each level has its own
 * counts. UpdateData renews or closes the pack, isOnOffer answers the same question without
 * writing, and countTaking uses one up.
 */
#include "shop/rules/quota.h"
#include "core/shop/shop.h"
#include <algorithm>

using enum GameStoreQuotaType;

namespace {
constexpr int unlimited = 999999, mostCounted = 9999999, yearsOfNever = 10;

std::string keyOf(const char* what, const std::string& pack) {
    return formatText("{0}_Store_{1}_{2}", GameData::CurLevel.get(), what, pack);
}

Saved<int> counter(const std::string& key, int initial) {
    // The clamp runs on each write, so taking one from 0 leaves 0 and not a negative count.
    return Saved<int>::with(
        key, {.initial = initial, .beforeWrite = [](int count) { return std::clamp(count, 0, mostCounted); }});
}
}

PackQuota::PackQuota(const GameStoreGLD& pack, float hoursToWait)
    : pack(pack), secondsToWait(hoursToWait > 0 ? int64_t(hoursToWait * hours) : hours) {}

std::string PackQuota::GetLastTimeSaveKey(const std::string& GldId) { return keyOf("LastTime", GldId); }
std::string PackQuota::GetRemainSaveKey(const std::string& GldId) { return keyOf("GetCount", GldId); }

Saved<DateTime> PackQuota::LastTime() const { return {GetLastTimeSaveKey(pack.Id), GameData::yesterday}; }
Saved<int> PackQuota::GetRemainCount() const { return counter(GetRemainSaveKey(pack.Id), 1); }
Saved<int> PackQuota::GetWatchRvCount() const { return counter(keyOf("WatchRv", pack.Id), 0); }

bool PackQuota::isOverForGood() const {
    return pack.QuotaType == PermanentQuota &&
           (!hasSomeLeft() || Shop::isOneTimePack(pack.Id) || Shop::SinglePurchaseFinished(pack.Id));
}

DateTime PackQuota::nextRenewal() const {
    // A quota by the hour counts from this moment; the other kinds renew when the next day begins.
    return pack.QuotaType == HourQuota ? GameData::NowTime() + secondsToWait : GameData::Today() + days;
}

void PackQuota::UpdateData() const {
    DateTime now = GameData::NowTime();
    bool due = LastTime() < now;
    if (isOverForGood()) {
        // A closed pack with nothing left and its time still ahead needs no write, so repeated
        // calls stop here.
        if (!due && !hasSomeLeft()) return;
        GetRemainCount() = 0;
        // The far date keeps the pack from falling due on the next call.
        LastTime() = now.plusYears(yearsOfNever);
    } else if (due) {
        GetRemainCount() = pack.QuotaType == NoneQuota ? unlimited : 1;
        LastTime() = nextRenewal();
    } else if (nextRenewal() < LastTime()) {
        LastTime() = nextRenewal();  // the clock was ahead when it was taken
    }
}

bool PackQuota::isOnOffer() const {
    // A time that was never stored counts as due, so a pack not yet touched on this level is on
    // offer.
    return !isOverForGood() && (hasSomeLeft() || !LastTime().isStored() || LastTime() < GameData::NowTime());
}

// With a CostValue of 3 the third video returns true. The count stays until countTaking sets it
// back to 0.
bool PackQuota::countVideo() const { return float(GetWatchRvCount() += 1) >= pack.CostValue; }

void PackQuota::countTaking() const {
    UpdateData();  // else a renewal that has fallen due unseen would give the pack again at once
    GetRemainCount() -= 1;
    GetWatchRvCount() = 0;
    // The wait starts at the taking, not at the last renewal. Daily packs keep the time they have.
    if (pack.QuotaType == HourQuota) LastTime() = nextRenewal();
}
