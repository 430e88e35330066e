#pragma once
#include "core/market/market.h"
#include "core/tutorial_steps.h"

/// The cars of one visit to the market, all of the level `Market::CurLevel`. They are not saved.
struct Offers {
    using Cars = std::vector<CarPtr>;
    static constexpr int CarCount = 3;
    /// The steps of the tutorial whose offers are fixed.
    static constexpr int CheckFtueStep1 = TutorialStep::firstPurchase, CheckFtueStep2 = TutorialStep::secondPurchase,
                         CheckFtueStep3 = TutorialStep::thirdPurchase;

    static bool isLessonStep(int step);
    /// The next visit to this level belongs to a lesson: a five-star card would change nothing there.
    static bool areFixed(const std::string& level);
    /// What the player finds on entering. It begins the third lesson when its level is first entered, and uses up a
    /// five-star card that was played.
    static Cars forVisit();
    static Cars rerolled();  ///< three stars or better, and no wreck

    static std::vector<int> ChangeCarStar();  ///< one has three stars, and at most one has five
    static int ChangeStarWeight();
};
