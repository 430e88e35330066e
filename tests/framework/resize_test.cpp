/*
 * Changes the screen's size under a running yard or workshop and checks through the camera that
 * the picture adapts.
 */
#include "support/repair_game.h"
#include "support/yard_game.h"
#include <gtest/gtest.h>

static const vec2 usual(768, 1366), tall(768, 1366 * 1.25f);

TEST(Resize, TheYardKeepsItsWidthInSight) {
    YardGame game;
    game.openYard();
    const vec2 port = game.pointOf(&game.tag(0).node());
    // Tall comes first and usual last, so the width is checked both after stretching and after
    // shrinking back.
    for (vec2 pixels : {tall, usual}) {
        ui::setScreen(pixels);
        game.play(0.1);
        EXPECT_NEAR(game.pointOf(&game.tag(0).node()).x, port.x, 1);
    }
}

TEST(Resize, TheWorkshopsLensFollows) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 Rust \n wait tool Rust \n wait 2"), "");
    const float fov = game.room()->MainCam->fov;
    ui::setScreen(tall);
    game.play(0.1);
    // `tall` has 1.25 times the height at the same width, so a lens of 40 would have to become 50.
    EXPECT_NEAR(game.room()->MainCam->fov, fov * 1.25f, 0.01f);
}

TEST(Resize, TheWorkshopStaysUprightAndItsCarLargeInAVeryTallWindow) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 Bubble \n wait tool Bubble \n wait 2"), "");
    ui::setScreen({400, 1800});
    game.play(0.1);
    auto heightOf = [&](vec3 place) { return game.room()->MainCam->toScreen(place).y; };
    EXPECT_GT(heightOf({0, 1.4f, 0}) - heightOf({0, 0, 0}), 80);
}
