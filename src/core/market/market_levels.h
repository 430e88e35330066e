#pragma once
#include "engine/core/event.h"
#include "engine/data/afresh.h"
#include "engine/data/saved.h"

struct CurGLD;

/// Which of the market's level cards are open, new and chosen. A level goes by its `LockOrder`.
struct MarketLevels {
    static constexpr float CarDeposit = 0.1f;  ///< share of a level's price

    static inline const Saved<int> lastSelectLevel{
        "lastSelectLevelKey"};  ///< place of the chosen card: its `index` - 1
    static inline bool ScrollAtStart =
        afresh(ScrollAtStart, true);        ///< false: the cards open on `lastSelectLevel`, new or not
    static inline Event<> ShouCloseAc;      ///< closes the cards
    static inline Event<bool> AnimStateAc;  ///< the market button calls for attention, or stops
    static inline Event<> RedPointAc;       ///< the market button asks `hasNewLevel` again

    static bool IsUnLock(int index);  ///< of the lock alone: false for a level that never had one
    static void SetUnLock(int index, bool state);
    static bool IsNew(int index);  ///< until the market was entered for it or, where a king stands, its card was seen
    static void SetNew(int index, bool state);
    static bool hasNewLevel();                          ///< one that the player can enter
    static bool isOpen(const CurGLD& level);            ///< the player can enter it
    static bool isReached(const std::string& carType);  ///< its card stands among those of the player's level or below

    static void SetNowIndexCur();                     ///< chooses the first new level within reach, if there is one
    static void showCar(const std::string& carType);  ///< has the cards open on this car's level
    static void unlockByVideo(const CurGLD& level);   ///< some levels bring a story
    static void unlockAsGift(const std::string& carType);  ///< the market button points to it

    // The older level map.
    static int GameUnLockCurLevel();  ///< its highest open market, from 1
    static void setGameUnLockCurLevel(int value);
    static int selectedMarket();  ///< from 0: `lastSelectLevel`, which the cards may have moved beyond the last market
};
