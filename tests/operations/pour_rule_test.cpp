/*
 * Checks the rule behind pouring a liquid, without any scene: a press tilts and starts the stream,
 * a marker climbs with it and coasts on after the release, and its resting place decides the
 * verdict. The helpers press, step and release in sixtieths of a second, so a pour always takes
 * the same course.
 */
#include "operations/bay/pour_rule.h"
#include <gtest/gtest.h>

namespace {
using Verdict = PourRule::Verdict;

// Adding a half rounds to whole steps: 0.38 seconds are 22.8 steps and become 23.
void play(PourRule& pour, float seconds) {
    for (int frames = int(seconds * 60 + 0.5f); frames > 0; --frames) pour.step(1.0f / 60);
}

void holdFor(PourRule& pour, float seconds) {
    pour.press();
    play(pour, seconds);
    pour.release();
}
}

TEST(PourRule, TheMarkerStartsWithTheStreamAndCoastsAsForetold) {
    struct Case {
        float held, restsAt;
        Verdict verdict;
    };
    // From 1 to 1.75 seconds the marker gains 300 for each second held: 340, 445, 565. Three
    // seconds would give 940, but it stops at 600, and 0.3 seconds are too short to move it.
    for (auto [held, restsAt, verdict] :
         {Case{0.3f, 0, Verdict::open}, Case{1, 340, Verdict::open}, Case{1.35f, 445, Verdict::good},
          Case{1.75f, 565, Verdict::spilled}, Case{3, 600, Verdict::spilled}}) {
        SCOPED_TRACE(held);
        PourRule pour;
        holdFor(pour, held);
        // Asked at the moment of release, the forecast must equal the later resting place exactly.
        float foretold = pour.restingPlace();
        play(pour, 2);
        EXPECT_NEAR(pour.marker(), restsAt, 11);
        EXPECT_EQ(pour.marker(), foretold);
        EXPECT_EQ(pour.verdict(), verdict);
        EXPECT_EQ(pour.tilt() + pour.flow(), 0);
    }
}

TEST(PourRule, BothEndsOfTheGreenAreOutside) {
    EXPECT_EQ(PourRule::verdictAt(375), Verdict::open);
    EXPECT_EQ(PourRule::verdictAt(375.5f), Verdict::good);
    EXPECT_EQ(PourRule::verdictAt(524.5f), Verdict::good);
    EXPECT_EQ(PourRule::verdictAt(525), Verdict::spilled);
}

TEST(PourRule, ShortPoursAddUp) {
    PourRule pour;
    int pours = 0;
    // The second of rest lets the marker settle before the verdict is read, and 20 ends the loop
    // if it never changes.
    for (; pour.verdict() == Verdict::open && pours < 20; ++pours) {
        holdFor(pour, 0.5f);
        play(pour, 1);
    }
    EXPECT_EQ(pour.verdict(), Verdict::good);
    EXPECT_GT(pours, 3);
}

TEST(PourRule, APressWhileTheMarkerCoastsDryStopsItUnlessTheReserveIsKept) {
    for (bool emptiesReserve : {true, false}) {
        PourRule pour(emptiesReserve);
        holdFor(pour, 1.35f);
        // Left alone, this pour would rest near 445, in the green. Here the stream has ended but
        // the marker is still short of 375, and the new press, held to the end, must give good or
        // spilled depending on the reserve.
        play(pour, 0.38f);
        ASSERT_FALSE(pour.running());
        ASSERT_EQ(pour.verdict(), Verdict::open);
        pour.press();
        play(pour, 1);
        EXPECT_EQ(pour.verdict(), emptiesReserve ? Verdict::good : Verdict::spilled);
    }
}
