/*
 * Plays short scripts against a small desk and checks what the game's own listeners notice of
 * them: finger paths, pinches, typed text, pauses and sounds. A pad on the desk records the
 * fingers frame by frame, and the tests turn seconds into an index of that record. An empty string
 * from playScript means that the script succeeded; otherwise it holds the complaint.
 */
#include "engine/device/sound.h"
#include "engine/script/player.h"
#include "engine/test/play_script.h"
#include "engine/ui/widgets/text_field.h"
#include <gtest/gtest.h>

namespace {
/// Notes where a finger is in each frame, as points, and how long it stays.
class FingerPad : public Component, public PointerListener {
public:
    std::vector<vec2> path;
    int downs = 0, ups = 0;
    float pinched = 0;

    float secondsDown() const { return float(path.size()) * World::frameLength; }
    // The index counts frames, which holds while one finger is down, because onFrame adds one
    // point per finger. A moment after the finger has gone makes at() throw, which fails the test.
    vec2 at(float seconds) const { return path.at(size_t(seconds / World::frameLength)); }

    void onPointerDown(const Pointer&) override { ++downs; }
    void onPointerUp(const Pointer&) override { ++ups; }
    void onFrame() override {
        // Turns the height round, so that the recorded points count downwards from the top as the
        // points in the scripts do.
        for (const Pointer& finger : ui::fingers()) path.emplace_back(finger.position.x, 1366 - finger.position.y);
        pinched += ui::pinch();
    }
};
COMPONENT(FingerPad);

class ScriptedFingers : public testing::Test {
protected:
    ScriptedFingers() {
        game.addFile("Desk.xml", R"(
            <Box>
              <Box name="Pad" code="FingerPad" w="600" h="600"/>
              <Field name="Name" w="400" pin="top"/>
              <AudioSource clip="_Sounds/money"/>
            </Box>)");
        desk = createTemplate("Desk");
        pad = desk->findBelow<FingerPad>();
    }
    TestGame game;
    Ref<Node> desk;
    Ref<FingerPad> pad;
};

TEST_F(ScriptedFingers, FollowTheirPathInTheirTime) {
    struct Moment {
        float seconds;
        vec2 point;
    };
    // Moments count from the touch. The first drag is 300 + 100 points long and takes 4 s, so
    // after 3.5 s it has gone 350 points and is at (500, 550). A circle starts at its top and
    // turns clockwise: a quarter of 8 s leads to the right-hand side, while half a turn backwards
    // passes the left and ends at the bottom.
    const struct {
        const char* lines;
        float seconds;
        std::vector<Moment> moments;
    } cases[] = {
        {"hold Pad for 2", 2, {{0, {384, 683}}, {1.9f, {384, 683}}}},
        {"drag 200 500 500 500 500 600 in 4 hold 1", 5, {{1, {300, 500}}, {3.5f, {500, 550}}, {4.9f, {500, 600}}}},
        {"drag Pad Pad by 100 -50", 0.5f, {{0, {384, 683}}, {0.25f, {434, 658}}}},
        {"circle Pad radius 100 in 8", 8, {{0, {384, 583}}, {2, {484, 683}}, {4, {384, 783}}}},
        {"circle Pad radius 100 turns -0.5 in 4 hold 1", 5, {{2, {284, 683}}, {4.9f, {384, 783}}}},
        {"press 200 500 \n wait 1 \n move 400 700 in 2 \n release", 3, {{0.9f, {200, 500}}, {2, {300, 600}}}},
    };
    for (auto& [lines, seconds, moments] : cases) {
        SCOPED_TRACE(lines);
        // One pad serves all the cases, so what the last script left must go before the next one
        // is measured.
        pad->path.clear();
        pad->downs = pad->ups = 0;
        ASSERT_EQ(playScript(game, lines), "");
        EXPECT_EQ(pad->downs, 1);
        EXPECT_EQ(pad->ups, 1);
        EXPECT_NEAR(pad->secondsDown(), seconds, 0.1);
        for (auto& moment : moments)
            EXPECT_LT(glm::distance(pad->at(moment.seconds), moment.point), 8) << moment.seconds;
    }
}

TEST_F(ScriptedFingers, TheWheelPinchesBothWays) {
    ASSERT_EQ(playScript(game, "wheel Pad 2"), "");
    // Takes the sum and sets it back to 0, so that the second script is measured alone. Two steps
    // one way give twice the pinch of one step the other way, with the opposite sign.
    float apart = std::exchange(pad->pinched, 0);
    ASSERT_EQ(playScript(game, "wheel Pad -1"), "");
    EXPECT_GT(apart, 0);
    EXPECT_FLOAT_EQ(pad->pinched, -apart / 2);
}

TEST_F(ScriptedFingers, TypingFillsTheTappedFieldAndEndsTheEdit) {
    std::string entered;
    desk->findBelow<TextField>()->onEndEdit.add(&*pad, [&](std::string value) { entered = value; });
    ASSERT_EQ(playScript(game, "tap Name \n type \"Zoë 车\""), "");
    EXPECT_EQ(entered, "Zoë 车");
    EXPECT_FALSE(ui::typing());
}

TEST_F(ScriptedFingers, PauseAndResumeAreHeard) {
    std::string heard;
    game.world.appPaused.add(&*pad, [&](bool paused) { heard += paused ? "away " : "back "; });
    ASSERT_EQ(playScript(game, "pause \n resume"), "");
    EXPECT_EQ(heard, "away back ");
}

TEST_F(ScriptedFingers, ASoundHoldsForAsLongAsItPlays) {
    // The sound is not playing yet, so this script has to fail; otherwise the check after play()
    // would prove nothing.
    EXPECT_NE(playScript(game, "expect sound _Sounds/money"), "");
    desk->findBelow<AudioSource>()->play();
    EXPECT_EQ(
        playScript(game, "expect sound _Sounds/money and not sound _Sounds/drill \n wait not sound _Sounds/money"), "");
}
}
