#pragma once
#include "core/reward_data.h"
#include "core/rewards/energy.h"
#include "engine/core/world.h"
#include "engine/data/saved.h"

/// The fireworks event: charges that refill, launches, and what they bring. The counts are kept by `GameData`.
struct Fireworks {
    static inline Event<> CountChangeAc;      ///< of the charges
    static inline Event<> FireworksPlayedAc;  ///< after each launch

    /// The launch has stored the car, but the player has not seen it yet: he may have left the yard, or the game.
    static inline const Saved<bool> prizeIsUntold{"FireworksPrizeUntold"};

    static RewardData prize();  ///< the king car of the last launch that counts
    static bool isWon();

    static void AddFireworks(int pCount);
    static RefillState refill();

    /// Spends a charge, which must be there. True when this launch has won the car.
    static bool launch();
    static int drawFirework(int kinds);  ///< from a bag that holds each kind twice
    static int dropCash();               ///< for a firework that has burnt out: stores and returns it, often 0

private:
    static inline ClassWide<std::vector<int>> FireworkList;
};
