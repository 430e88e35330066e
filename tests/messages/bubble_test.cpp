/*
 * Checks that a chat bubble shrinks to the text that it wraps, and which edge of its box it keeps
 * to.
 */
#include "support/screen_test.h"

using ChatBubbles = ScreenTest;

/// The last word takes others along to its line, which leaves room behind both.
TEST_F(ChatBubbles, FitTheirLinesAndStayAtTheirSide) {
    for (std::string side : {"left", "right"}) {
        show("<Box><Box w='600' h='400'><ChatBubble name='" + side + "' side='" + side +
             "' pad='30 20'><Text size='32' side='left' text='The pony reads the map and drives the old lorry.'/>"
             "</ChatBubble></Box></Box>");
        auto bubble = the(side);
        auto letters = the<Text>(side)->placedLetters();
        ASSERT_EQ(letters.back().line, 1);
        float end = 0;
        // Spaces are skipped, since one left at the end of a line would widen the expected bubble.
        // The two 30s below are the horizontal pad.
        for (const Letter& letter : letters)
            if (letter.code != U' ') end = std::max(end, letter.pen.x + letter.width());
        EXPECT_NEAR(bubble->extent.x, 30 + end + 30, 1);
        EXPECT_LT(bubble->extent.x, 560);
        EXPECT_EQ(side == "left" ? bubble->corner.x : bubble->corner.x + bubble->extent.x, side == "left" ? 0 : 600);
    }
}
