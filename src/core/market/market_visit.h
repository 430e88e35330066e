#pragma once
#include "engine/data/saved.h"

/// What the player has staked on the running visit to the market. Who walks away loses it. The offers are not saved,
/// so when the game ends in the middle of a visit, the next launch gives the stake back.
struct MarketVisit {
    static inline const Saved<float> deposit{"MarketVisitDeposit"};  ///< 0 between visits
    /// The price of a wreck that is paid for, but neither scrapped nor refunded yet; else 0. A launch asks about it.
    static inline const Saved<int> unsettledWreck{"UnsettledWreckPriceKey"};

    static void begin(float paid, const std::string& typeOfFiveStarCard);  ///< no type: no card was used
    static bool hasCard();                                                 ///< a five-star card is part of the stake
    static void end();                                                     ///< the stake is spent
    static void undoIfCutOff();  ///< gives back what stands, without a visit that could still use it
};
