/*
 * Checks when a king car can be blended, which owned cars count towards a blend and when the
 * reunion story is sent. Each test creates its own LoadedGame before touching anything else,
 * because the calls work on static game tables and stock that the game object sets up. The tests
 * then change king states, cars or level one step at a time and ask again after each step.
 */
#include "core/cars/car_stock.h"
#include "core/cars/king_cars.h"
#include "core/messages/messages.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

TEST(KingCars, ABlendWaitsForEarlierKingCarsAndThenForTheLevel) {
    LoadedGame game;
    CarKingGld king{.CarId = "1012000", .UnlockTypeLevel = "D", .UnlockTypeNum = 1};  // of chapter 2
    // An obtained king that does not fit the unlock condition leaves the state unchanged: one king
    // of level D is asked for, and only 1001000 moves the blend on. Both still count in
    // obtainedCount, hence the 2 at the end.
    KingCars::SetCarKingState("1036000", 100, 1);
    EXPECT_EQ(KingCars::blendState(king), KingCars::Blend::needsKingCars);
    KingCars::SetCarKingState("1001000", 100, 1);
    EXPECT_EQ(KingCars::blendState(king), KingCars::Blend::needsPopularity);
    game.reachLevel(2);
    EXPECT_EQ(KingCars::blendState(king), KingCars::Blend::open);
    EXPECT_EQ(KingCars::obtainedCount(), 2);
}

TEST(KingCars, OnlyPlainFiveStarCarsCountTowardsABlend) {
    LoadedGame game;
    // Two needed cars of one type become two equal slots, so the type is repeated in the list and
    // not stored with a count.
    GameData::AllCarKingTypeDic.at("1001000_100").NeedCarNum = 2;
    const CarKingGld& king = *CarKingGld::find("1001000", 100);
    ASSERT_EQ(KingCars::blendSlots(king), (std::vector<std::string>{"1001000", "1001000"}));
    game.ownCar("1001000", 5);
    // After these lines only one car counts: the second has four stars and the third carries a
    // TrumpIndex. The next plain five-star car is therefore the second of two.
    game.ownCar("1001000", 4);
    game.ownCar("1001000", 5)->TrumpIndex = 7;
    EXPECT_FALSE(KingCars::hasCarsForABlend());
    game.ownCar("1001000", 5);
    EXPECT_TRUE(KingCars::hasCarsForABlend());
    CarStock::keep(CarStock::makeKing(king));
    EXPECT_FALSE(KingCars::hasCarsForABlend()) << "it is obtained";
}

TEST(KingCars, CarsForAKingThatIsNoBlendOrNotOpenYetPromiseNothing) {
    LoadedGame game;
    for (auto& [key, king] : GameData::AllCarKingTypeDic)
        if (!KingCars::isBlended(king)) game.ownCar(king.CarId, 5);
    EXPECT_FALSE(KingCars::hasCarsForABlend());

    for (const char* type : {"1001000", "1003000"}) KingCars::SetCarKingState(type, 100, 1);
    const CarKingGld& third = *CarKingGld::find("1012000", 100);  // of chapter 2
    // The earlier kings and all the cars are in place here, so the level is the one thing left
    // that can hold the blend back.
    for (int car = 0; car < third.NeedCarNum; ++car) game.ownCar(third.CarId, 5);
    EXPECT_FALSE(KingCars::hasCarsForABlend());
    game.reachLevel(2);
    EXPECT_TRUE(KingCars::hasCarsForABlend());
}

TEST(KingCars, ABlendOfSeveralTypesNeedsEachOfThem) {
    LoadedGame game;
    CarKingGld king{.CarId = "1036000", .NeedCarNum = 3};
    // Three cars meet NeedCarNum in number, but two share a type. The count alone must not make
    // the blend ready; 1032000 fills the slot that the spare 1029000 cannot.
    for (const char* type : {"1029000", "1029000", "1031000"}) game.ownCar(type, 5);
    EXPECT_EQ(KingCars::blendProgress(king).cars, 3);
    EXPECT_FALSE(KingCars::blendProgress(king).ready);
    game.ownCar("1032000", 5);
    EXPECT_TRUE(KingCars::blendProgress(king).ready);
}

TEST(KingCars, TheReunionIsToldOnceFromLevelThirteen) {
    LoadedGame game;
    KingCars::SetCarKingState("1036000", 100, 1);
    // The step from 13 to 14 is the one that proves "once": the check runs again and the list must
    // stay at one order.
    for (auto [level, orders] : {std::pair{12, 0u}, {13, 1u}, {14, 1u}}) {
        game.reachLevel(level);
        KingCars::checkReunionStory();
        Messages::deliverWaitingMessages();
        EXPECT_EQ(GameData::MessageItemList.size(), orders) << level;
    }
}
