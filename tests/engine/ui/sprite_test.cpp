/*
 * Checks that a sprite can give up its pixels without loss: those from a file are read again,
 * those made in memory are kept.
 */
#include "engine/test/driver.h"
#include "engine/ui/canvas/sprite_pixels.h"
#include <gtest/gtest.h>

TEST(Sprites, GivenUpPixelsAreReadAgainAndMadeOnesStay) {
    TestGame game;
    const Picture red{2, 1, {{255, 0, 0, 255}, {90, 0, 0, 255}}};
    game.addFile("red.png", red.toPng());
    auto fromFile = sprites::get("red"), made = std::make_shared<Sprite>(red);
    for (auto& sprite : {fromFile, made}) {
        sprites::giveUpPixels(*sprite);
        EXPECT_EQ(sprites::pixelsOf(*sprite).pixels, red.pixels);
        EXPECT_EQ(sprite->size(), glm::vec2(2, 1));
    }
    // Asking for the pixels hands them out without putting them back into the sprite.
    EXPECT_TRUE(fromFile->picture.pixels.empty());
    EXPECT_EQ(made->picture.pixels, red.pixels) << "nobody else has them";
}
