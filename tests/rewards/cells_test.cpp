/*
 * Checks two reward displays by what a player sees and touches: a row whose amount counts up, and
 * a cell that opens a car preview. The preview test follows the camera's yaw from turning by
 * itself through hold, drag, coasting and stop, so each step starts from the yaw that the last one
 * left.
 */
#include "rewards/car_showcase.h"
#include "rewards/reward_cells.h"
#include "rewards/reward_popups.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

TEST(RewardCells, AnAmountIsShortenedAndCountsOn) {
    LoadedGame game;
    auto row = create<ComRewardHandler>("_Reward/Amount");
    row->InitUi("Gold", 1500, false);
    EXPECT_EQ(game.text("AmountText"), "+1500");
    row->RefreshValue(2500);
    // The text needs time to count to its new sum, 2500, which is then shortened to 2.50K.
    game.play(0.6);
    EXPECT_EQ(game.text("AmountText"), "+2.50K");
    EXPECT_EQ(row->RewardValue, 2500);
}

TEST(RewardCells, ACarOpensItsPreviewWhichTurnsAndFollowsAFinger) {
    LoadedGame game;
    auto cell = create<StorePreviewRewardHandler>("_Popup/StorePreviewRewardHandler");
    cell->SelfGld = MixRewardGld{.Type = 22};
    // A car type that is not in the tables still takes the tap but must open nothing.
    cell->Init({"Car", -1, "no such type", 1});
    game.frames();
    ASSERT_TRUE(game.tap("StorePreviewRewardHandler"));
    EXPECT_FALSE(ZubDialogManager::hasPopup());

    cell->Init({"Car", 100, "1004000", 1});
    EXPECT_TRUE(cell->KingBg->shown());
    game.play(0.2);
    ASSERT_TRUE(game.tap("StorePreviewRewardHandler"));
    game.play(1);
    auto orbit = ZubDialogManager::existPopupList()[0]->node().findBelow<CarShowcase>()->ShowCarmre->CamYaw;
    EXPECT_GT(orbit->yaw, 0);

    game.pressAt({500, 650});
    game.frames(2);
    float held = orbit->yaw;
    game.play(0.5);
    // Exactly equal: a resting finger stops the turning altogether.
    EXPECT_EQ(orbit->yaw, held);
    game.moveFinger({200, 650}, 0.2);
    game.release();
    EXPECT_LT(orbit->yaw, held - 60);
    held = orbit->yaw;
    game.play(0.5);
    EXPECT_LT(orbit->yaw, held - 15) << "it coasts";

    game.drag({500, 650}, {400, 650}, 0.1);
    held = orbit->yaw;
    game.tapAt({400, 650});
    game.play(0.1);
    // Coasting took more than 15 off the yaw; less than 5 here means that the tap ended it.
    EXPECT_GT(orbit->yaw, held - 5) << "a finger stops it for good";
    EXPECT_EQ(game.faults(), 0);
}
