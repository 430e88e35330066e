#pragma once
#include "core/messages/order_debt.h"
#include "messages/rules/line_rules.h"

/// What changes hands in the running chat. Each step books at once and keeps `OrderDebt` true, so an order pays exactly
/// once wherever the game is ended. Screens only show what these functions hand back.
struct OrderDeal {
    /// Cars change owner, the order leaves the list, the story moves on, and all further pay is owed.
    /// Returns the car that the player has got by it, if any.
    static CarPtr Complete();
    static void refuse();
    static void startDiscount();

    static RedPack payRedPack(const DialogLine& line);
    static int payExperience(const DialogLine& line);
    static void goOnAt(const std::string& line);  ///< the player has chosen the way
    static OrderDebt::Amounts payReward(int cashFactor);
    /// The chat is over, at its end or before. True when that has changed the player's money.
    static bool close();

private:
    static inline bool completed = afresh(completed);  ///< the closing lines play, and the reward is still to come
};
