#pragma once
#include "engine/data/saved.h"

/// What makes customers write of their own accord. The game manager runs it in every scene.
struct MessageClock {
    static inline Saved<int> RefreshOrderTime{"RefreshOrderTime"};  ///< seconds since the daily sell order was tried

    static void runSecond();  ///< tops the loop orders up, and sends the daily sell order and the discount when due
    /// The next group of the round of loop orders; empty when the sheet has none that the player may get yet.
    static std::string GetRefreshDialog();
    static void CheckUserState();  ///< queues the stories that a level has earned, once each
};
