#pragma once

/// The values of `GameData::CurFtueStep`, in the order in which a new player meets them. Saves hold these numbers.
struct TutorialStep {
    static constexpr int welcome = 0;
    static constexpr int firstPurchase = 10000;
    static constexpr int firstRepair = 20000;
    static constexpr int firstSale = 30000;
    static constexpr int firstSpeedUp = 30001;
    static constexpr int firstMessage = 30002;

    // On the seat market, which has `firstSale` as its first step. No road leads there.
    static constexpr int secondSeat = 30010;
    static constexpr int thirdSeat = 30020;

    // A second round with a cheap car. The first chat leads past it.
    static constexpr int secondCard = 40000;
    static constexpr int secondPurchase = 50000;
    static constexpr int secondRepair = 60000;
    static constexpr int secondSale = 70000;
    static constexpr int secondMessage = 70001;

    static constexpr int secondStory = 79999;
    static constexpr int freePurchase = 80000;  ///< the player is on his own; a hand still points at the market
    static constexpr int freePlay = 80001;

    // The first car of five stars, from the market to the showroom and its first parts.
    static constexpr int thirdPurchase = 86000;
    static constexpr int thirdRepair = 87000;
    static constexpr int showroomKey = 88000;
    static constexpr int showroom = 89000;
    static constexpr int refitKey = 89100;
    static constexpr int secondStand = 89200;  ///< of older builds, whose lesson opened one for nothing
    static constexpr int refit = 90000;

    static constexpr int over = 100000;
};
