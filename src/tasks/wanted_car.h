#pragma once
#include "core/store/save_wide.h"
#include "core/tables/task_tables.h"
#include "engine/core/world.h"

/// The car that the player is asked to buy: one after the other, with a rest after each reward.
struct WantedCar {
    enum State { open, bought, claimed };
    static constexpr int CoinCarTimer = 15;                             ///< minutes of the device's clock
    static inline SaveWide<const GameCoinCarTaskGLD*> GameCoinCarTask;  ///< null before the first, and after a launch
    static inline const Saved<DateTime> CoinCarRefrushCountDown{"CoinCarRefrushCountDown"};

    static bool EnableCoinCarTask();
    static bool isOnOffer();       ///< a task is open, or waits for its claim
    static void InitCoinTask();    ///< the first that is not claimed, once its market is reached
    static void beginWithFirst();  ///< later ones come only after their rest
    static bool moveOnIfRested();  ///< true when it looked for the next
    static void UpdateCoinCarState(const std::string& carType);  ///< such a car was bought
    static bool FinshedCoinCarTask();                            ///< false when there was nothing to claim
};
