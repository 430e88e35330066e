/*
 * Feeds made-up costs and changes, picture by picture, into the code that decides when a picture
 * is due, how long a finished one is held back and how far the view shrinks under load. The order
 * of the steps matters, since the pacer, the pace and the scaler carry what they were told from
 * one step into the next.
 */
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

TEST(Pacing, QuickPicturesWaitForTheirSlowerNeighboursAndNoneForLong) {
    constexpr double beat = 1000 / 60.0;  // all in milliseconds
    ShowingPace pace;
    auto shownAfter = [&](double ready) { return 1000 * pace.showAfter(ready / 1000); };
    double before = 0;
    for (int picture = 0; picture < 120; ++picture) {
        // Every third picture takes 12 ms and the others 6, yet they must appear one beat of about
        // 16.7 ms apart, so the quick ones have to be held back by about 6 ms.
        const double shown = picture * beat + shownAfter(picture % 3 == 0 ? 12 : 6);
        if (picture > 0) ASSERT_NEAR(shown - before, beat, 0.2) << picture;
        before = shown;
    }
    EXPECT_EQ(shownAfter(40), 40) << "one that is late goes out at once";
    EXPECT_LT(shownAfter(6), beat - 3) << "and the next frame begins in time";
    for (int picture = 0; picture < 300; ++picture) shownAfter(6);
    EXPECT_NEAR(shownAfter(6), 6, 0.1) << "nobody waits for a slow picture of long ago";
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
            // The cost is 40 % fixed, and the rest goes with the square of the scale. At 24 ms a
            // scale of 0.75 gives 17.7 ms, too long for a beat of 16.7, while 2/3 gives 16. At 45
            // ms, 2/3 gives 30 ms, which fits into two beats.
            scaler.notePicture(milliseconds / 1000 * (0.4 + 0.6 * scaler.scale() * scaler.scale()) + hitch);
            if (picture > 60) ASSERT_EQ(scaler.scale(), scale) << milliseconds << " ms";
        }
    }
}
