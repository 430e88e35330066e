#pragma once
#include "core/tables/shop_tables.h"
#include "engine/data/saved.h"

/// How often a pack may still be taken, when that renews, and how many videos count towards the next time.
class PackQuota {
public:
    /// `hoursToWait` is for a quota by the hour; 0 or less means one.
    explicit PackQuota(const GameStoreGLD& pack, float hoursToWait = 0);

    static std::string GetLastTimeSaveKey(const std::string& GldId);
    static std::string GetRemainSaveKey(const std::string& GldId);
    Saved<DateTime> LastTime() const;  ///< when it is next renewed
    Saved<int> GetRemainCount() const;
    Saved<int> GetWatchRvCount() const;

    void UpdateData() const;  ///< renews it when that is due
    bool hasSomeLeft() const { return GetRemainCount() > 0; }
    bool isOnOffer() const;   ///< some are left, or `UpdateData` would bring some; stores nothing
    bool countVideo() const;  ///< true: that was the last one that the pack costs
    void countTaking() const;

private:
    DateTime nextRenewal() const;  ///< of one that is taken now
    bool isOverForGood() const;

    const GameStoreGLD& pack;
    int64_t secondsToWait;
};
