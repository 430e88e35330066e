#include "core/cars/car_stock.h"
#include "core/cars/king_cars.h"
#include "core/messages/messages.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

TEST(KingCars, ABlendWaitsForEarlierKingCarsAndThenForTheLevel) {
    LoadedGame game;
    CarKingGld king{.CarId = "1012000", .UnlockTypeLevel = "D", .UnlockTypeNum = 1};  // of chapter 2
    KingCars::SetCarKingState("1036000", 100, 1);
    EXPECT_EQ(KingCars::BlendState(king), KingCars::Blend::needsKingCars);
    KingCars::SetCarKingState("1001000", 100, 1);
    EXPECT_EQ(KingCars::BlendState(king), KingCars::Blend::needsPopularity);
    game.reachLevel(2);
    EXPECT_EQ(KingCars::BlendState(king), KingCars::Blend::open);
    EXPECT_EQ(KingCars::ObtainedCount(), 2);
}

TEST(KingCars, OnlyPlainFiveStarCarsCountTowardsABlend) {
    LoadedGame game;
    const CarKingGld& king = *CarKingGld::Find("1001000", 100);
    ASSERT_EQ(KingCars::BlendSlots(king), (std::vector<std::string>{"1001000", "1001000"}));
    game.ownCar("1001000", 5);
    game.ownCar("1001000", 4);
    game.ownCar("1001000", 5)->TrumpIndex = 7;
    EXPECT_FALSE(KingCars::HasCarsForABlend());
    game.ownCar("1001000", 5);
    EXPECT_TRUE(KingCars::HasCarsForABlend());
    CarStock::Keep(CarStock::MakeKing(king));
    EXPECT_FALSE(KingCars::HasCarsForABlend()) << "it is obtained";
}

TEST(KingCars, ABlendOfSeveralTypesNeedsEachOfThem) {
    LoadedGame game;
    CarKingGld king{.CarId = "1036000", .NeedCarNum = 3};
    for (const char* type : {"1029000", "1029000", "1031000"}) game.ownCar(type, 5);
    EXPECT_EQ(KingCars::BlendProgress(king).cars, 3);
    EXPECT_FALSE(KingCars::BlendProgress(king).ready);
    game.ownCar("1032000", 5);
    EXPECT_TRUE(KingCars::BlendProgress(king).ready);
}

TEST(KingCars, TheReunionIsToldOnceFromLevelThirteen) {
    LoadedGame game;
    game.addFile("_Scene/CarRace.xml", "<node/>");  // it is a race
    KingCars::SetCarKingState("1036000", 100, 1);
    for (auto [level, orders] : {std::pair{12, 0u}, {13, 1u}, {14, 1u}}) {
        game.reachLevel(level);
        KingCars::CheckReunionStory();
        Messages::DeliverWaitingMessages();
        EXPECT_EQ(GameData::MessageItemList.size(), orders) << level;
    }
}
