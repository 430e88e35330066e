#include "engine/app/picture_pacer.h"
#include <gtest/gtest.h>

namespace {
/// Pictures in the next second, each of which changes that share of the screen.
int picturesInASecond(PicturePacer& pacer, float change = 0.01f) {
    int pictures = 0;
    for (int frame = 0; frame < 60; ++frame) {
        if (!pacer.due(1)) continue;
        ++pictures;
        pacer.noteChange(change);
    }
    return pictures;
}
}

TEST(Pacing, SlowsDownAtRestAndWakesAtOnce) {
    PicturePacer pacer(60);
    for (int second = 0; second < 4; ++second) EXPECT_EQ(picturesInASecond(pacer), 60);
    EXPECT_EQ(picturesInASecond(pacer), 20);

    EXPECT_GT(picturesInASecond(pacer, 0.8f), 55) << "a page slides in";
    picturesInASecond(pacer, 0.8f);
    EXPECT_EQ(picturesInASecond(pacer, 0.8f), 20) << "its rays turn on and on";

    pacer.stir();
    EXPECT_EQ(picturesInASecond(pacer), 60);

    PicturePacer slow(10);
    for (int second = 0; second < 6; ++second) EXPECT_EQ(picturesInASecond(slow), 10);
}

TEST(Pacing, AMovingViewIsNoSmallerThanTheMachineNeedsAndDoesNotFlicker) {
    struct Machine {
        double milliseconds;  ///< of a picture at full size; 60 % of it goes with the pixels
        float scale;
    };
    ViewScaler scaler(60);
    for (auto [milliseconds, scale] :
         {Machine{12, 1}, {18, 0.75f}, {24, 2 / 3.f}, {45, 2 / 3.f}, {60, 0.5f}, {12, 1}}) {
        for (int picture = 0; picture < 300; ++picture) {
            const double hitch = picture % 20 == 0 ? 0.1 : 0;
            scaler.notePicture(milliseconds / 1000 * (0.4 + 0.6 * scaler.scale() * scaler.scale()) + hitch);
            if (picture > 60) ASSERT_EQ(scaler.scale(), scale) << milliseconds << " ms";
        }
    }
}
