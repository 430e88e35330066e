/*
 * Tests the tutorial's helpers: the speech card, the hand with its light, and the swipe hint. They
 * lie over the real screen and must catch taps, let the waiting routine go on and then remove
 * themselves. The fixture supplies a key to point at, and the tests move the clock, tap lit and
 * unlit places, and watch references that turn empty once a popup is destroyed.
 */
#include "config/localization.h"
#include "framework/guide/hand_popups.h"
#include "framework/guide/speech_popup.h"
#include "support/screen_check.h"
#include <gtest/gtest.h>

class Guide : public testing::Test {
protected:
    void SetUp() override {
        game.addFile("Room.xml", R"(<Box><Box name="BuyBtn" code="Touchable" w="99" h="99" at="100 -400"/></Box>)");
        key = createTemplate("Room")->findNode("BuyBtn");
        // The guide has to take the taps itself, so one that reaches the key fails the test.
        key->find<Touchable>()->onTap.add(key.get(), [] { ADD_FAILURE() << "a tap got through"; });
    }
    void tapOnKey() {
        // Layout places are measured from the middle of the screen, while taps need screen points;
        // pointAt converts between them.
        game.tapAt(ui::pointAt(ui::placeOf(key)));
        game.play(0.12);
    }
    // Counts letters as laid out, so colour tags do not add to the number.
    static long typed(const GameDialogPopup& speech) {
        return std::ranges::count(speech.DialogText->placedLetters(), true, &Letter::shown);
    }
    void TearDown() override { EXPECT_EQ(game.faults(), 0); }

    LoadedGame game;
    Ref<Node> key;
};

TEST_F(Guide, ATapCompletesALineAndTheNextGoesOn) {
    auto speech = GameDialogPopup::say({"Good morning, boss, and welcome!", "<color=red>Bye</color>"});
    game.play(0.5);
    EXPECT_NEAR(typed(*speech), 10, 2);
    tapOnKey();
    // The first tap only completes the line, all 32 characters of it. It takes a second tap to
    // move on.
    EXPECT_EQ(typed(*speech), 32);
    EXPECT_TRUE(ui::isVisible("TipCanvas"));
    EXPECT_TRUE(speech->ProcessBackKeyEvent());
    tapOnKey();
    game.play(0.1);
    EXPECT_EQ(speech->CurDialog, 2);
    // Bye has 3 letters, but 22 characters with its tags. Typing those as well would take far
    // longer than the time given here.
    EXPECT_EQ(speech->CurState, GameDialogPopup::waitingForTap) << "tags are not typed";
    tapOnKey();
    EXPECT_TRUE(game.playUntil([&] { return !speech; }, 0.5));
}

TEST_F(Guide, AHeldLineWaitsForTheHandAndForItsRelease) {
    auto speech = GameDialogPopup::say({"Buy the XXX!"});
    speech->CarId = "1001000";
    // Holds the popup after its last line. The routine waiting in heldAt goes on only after a tap,
    // not when the typing ends.
    speech->ShouldStay = 1;
    Wait held = speech->heldAt(1);
    game.play(2);
    EXPECT_EQ(game.text("DialogText"),
              "Buy the " + GameLocalization::Get("txt_name_CarConfiguration_id_1001000") + "!");
    EXPECT_FALSE(held.await_ready());
    tapOnKey();
    EXPECT_TRUE(held.await_ready());

    Routine pointing = speech->ShowHandTip(ui::placeOf(key), {}, 100);
    game.play(0.5);
    game.tapAt({384, 300});
    game.frames();
    EXPECT_TRUE(pointing.running());
    tapOnKey();
    EXPECT_FALSE(pointing.running());

    // This alone does not close the card: it clears ShouldStay to 0 and the card remains. Only a
    // ShouldStay of -1 lets it go.
    speech->WaitDialog = -1;
    game.play(1);
    ASSERT_TRUE(speech);
    EXPECT_EQ(speech->ShouldStay, 0);
    speech->ShouldStay = -1;
    EXPECT_TRUE(game.playUntil([&] { return !speech; }, 0.5));
}

TEST_F(Guide, TheSpotClosesInAndStaysUntilItsTapsAreUsed) {
    auto hand = GameFtueHandPopup::pointAt(key, {}, 50);
    hand->MaxTipCount = 2;
    int taps = 0;
    hand->ClickHandAc.add(key.get(), [&] { ++taps; });
    game.play(1);
    EXPECT_EQ(hand->SpotLight->radius, 114);
    EXPECT_EQ(hand->SpotLight->centre, vec2(100, -400));
    // A tap away from the key uses up neither of the two allowed taps.
    game.tapAt({384, 300});
    tapOnKey();
    game.play(1);
    ASSERT_TRUE(hand);
    tapOnKey();
    tapOnKey();
    EXPECT_FALSE(hand);
    // The key's place was tapped three times but only two are counted. The extra tap is swallowed
    // as well, or the key's handler would have failed the test.
    EXPECT_EQ(taps, 2);
}

/// Light reaches 12 units beyond the key, and the line around it 7 more.
TEST_F(Guide, AllThatIsLitTakesTheTapAndSoDoesTheHandWhateverShapeTheWindowGets) {
    game.addFile("Row.xml",
                 R"(<Box><Box name="RowBtn" code="Touchable" pin="bottom" in="0 300" w="600" h="90"/></Box>)");
    Ref<Node> row = createTemplate("Row")->findNode("RowBtn");
    // Offsets are from the middle of the 600 x 90 key. To the side the lit area ends at 300 + 12 +
    // 7 = 319, so 315 answers and 325 does not; upwards it ends at 45 + 12 + 7 = 64, between 60
    // and 70. The point (315, 60) is within both limits, but cut off by the rounded corner.
    const struct {
        const char* where;
        vec2 fromKey;
        bool answers;
    } taps[] = {{"left end", {-315, 0}, true},
                {"beyond it", {-325, 0}, false},
                {"upper edge", {200, 60}, true},
                {"beyond it", {200, 70}, false},
                {"finger", {10, -70}, true},
                {"palm", {80, -130}, true},
                {"between hand and light", {-60, -90}, false},
                {"outside of the round corner", {315, 60}, false}};
    for (vec2 shape : {vec2(768, 1366), vec2(1024, 1366), vec2(768, 1700)})
        for (auto& [where, fromKey, answers] : taps) {
            SCOPED_TRACE(formatText("{0}, {1:F0} x {2:F0}", where, shape.x, shape.y));
            ui::setScreen({768, 1366});
            auto hand = GameFtueHandPopup::pointAt(row);
            auto speech = GameDialogPopup::say({"Buy it!"});
            game.play(1);
            Routine pointing = speech->ShowHandTip(row, {}, 100);
            game.play(0.6);
            // The window changes only after hand and light are in place, so both have to follow
            // the key to its new position.
            ui::setScreen(shape);
            game.frames();
            game.tapAt(ui::pointAt(ui::placeOf(row) + fromKey));
            game.frames();
            EXPECT_EQ(!pointing.running(), answers);
            // The same spot is tried twice: first against the hand of the speech card, then, with
            // the card gone, against the separate hand popup.
            speech->node().destroy();
            game.play(0.6);
            game.tapAt(ui::pointAt(ui::placeOf(row) + fromKey));
            game.play(0.5);
            EXPECT_EQ(!hand, answers);
            // A hand that did not answer is still open and would catch the taps of the next case.
            if (hand) hand->node().destroy();
        }
}

TEST_F(Guide, ItsCardStaysOnTheScreenAndOffTheLightWhateverShapeTheWindowGets) {
    ui::setScreen({768, 1800});
    auto speech = GameDialogPopup::say({"Buy it!"});
    // Given as a function and not a number, so that the card's home, 143 above the lower edge,
    // moves with the window's height.
    speech->standAt([] { return 143 - ui::screen().size.y / 2; });
    game.play(1);
    Routine pointing = speech->spotlight(key, 0, 100);
    for (float height : {1800, 1366, 1500}) {
        ui::setScreen({768, height});
        game.play(1);
        const float middle = ui::placeOf(speech->DialogRoot).y, half = ui::sizeOf(speech->DialogRoot).y / 2;
        // Heights count from the middle, so the whole card is on screen when its distance plus
        // half its own height stays below half the window.
        EXPECT_LT(std::abs(middle) + half, height / 2) << height;
        EXPECT_GT(std::abs(middle - ui::placeOf(key).y), half + 50) << height;
    }
}

TEST_F(Guide, ItsCardDoesNotLeapForALightThatLeavesItRoom) {
    auto speech = GameDialogPopup::say({"Buy it!"});
    speech->standAt([] { return 143 - ui::screen().size.y / 2; });
    game.play(1);
    GuideTarget target(key);
    target.lift = 300;
    const float home = ui::placeOf(speech->DialogRoot).y;
    Routine pointing = speech->spotlight(target, 0, 100);
    for (int frame = 0; frame < 60; ++frame) {
        game.frames();
        // Compared exactly and in each frame, since a card that jumps away and returns would pass
        // a check made at the end.
        ASSERT_EQ(ui::placeOf(speech->DialogRoot).y, home) << "frame " << frame;
    }
}

TEST_F(Guide, TheLightFitsAKeyInAFrameThatIsDrawnSmaller) {
    game.addFile("Bill.xml",
                 R"(<Box><Box scale="0.5"><Box name="PayBtn" code="Touchable" w="400" h="100"/></Box></Box>)");
    // The key's 400 x 100 is drawn at half scale as 200 x 50, and half of that is 100 x 25.
    EXPECT_EQ(GuideTarget(createTemplate("Bill")->findNode("PayBtn")).half, vec2(100, 25));
}

TEST_F(Guide, TheHandStaysOnTheScreen) {
    constexpr float handLength = 150;
    for (float width : {100, 600, 700})
        for (float height : {0, -400, -560, -620}) {
            GuideTarget target(vec2(0, height));
            target.half = {width / 2, 55};
            // The fixture's key serves as the hand here. reach places it relative to the target
            // and may turn it, with -683 as the lower edge of the screen.
            target.reach(*key, {}, -683);
            float fingertip = height + key->position.y;
            // An unturned hand hangs 150 below its fingertip. With the fingertip at -620 it would
            // end at -770, off the screen, so low targets call for a turn or a higher place.
            EXPECT_GE(fingertip - (key->angles.z == 0 ? handLength : 0), -683) << width << " wide, at " << height;
        }
}

TEST_F(Guide, AnEarlyTapOnTheSpotIsNotLost) {
    auto hand = GameFtueHandPopup::pointAt(key);
    game.frames(2);
    // The light is still closing in after two frames. The tap must be remembered and close the
    // hand once it is ready.
    tapOnKey();
    EXPECT_TRUE(game.playUntil([&] { return !hand; }, 0.35));
}

TEST_F(Guide, TheSpotGoesWithAnObjectInSpace) {
    game.addFile("Yard.xml", R"(<node><Camera at="0 2 -10"/><node name="Car" at="-5 0 0"/></node>)");
    auto tip = ZubDialogManager::CreatePopup<GameFtueTipPopup>("_Popup/GameFtueTipPopup");
    // The target is an object in space, so its place on the screen has to be worked out again as
    // it moves; one frame after the move the light is in the middle.
    tip->TargetModel = createTemplate("Yard")->findNode("Car");
    game.play(1);
    tip->TargetModel->position.x = 0;  // it drives on
    game.frames();
    game.tapAt({384 + 90, 683 + 90});  // lit is a circle, not the square around it
    game.play(0.5);
    ASSERT_TRUE(tip);
    // This point is 100 from the middle and lit, while the one before was about 127 away along the
    // diagonal, so the radius lies between the two.
    game.tapAt({384, 683 + 100});
    EXPECT_TRUE(game.playUntil([&] { return !tip; }, 0.5));
}

TEST_F(Guide, TheSwipeHintStaysUntilASwipeIsLongEnough) {
    auto hint = openPopup("_Popup/GameFtueDragPopup");
    game.play(0.5);
    // A swipe of 150 is too short and leaves the hint in place; the one of 250 below is long
    // enough.
    game.drag({200, 600}, {350, 600});
    game.play(1);
    EXPECT_TRUE(ui::isVisible("HandRoot"));
    game.drag({200, 600}, {450, 600});
    EXPECT_TRUE(game.playUntil([&] { return !hint; }, 0.5));
}

TEST(GuideLooks, LongLinesHaveRoom) {
    auto open = [](LoadedGame&) -> Ref<Node> {
        // The line is passed as a text key, so each language brings its own wording and length to
        // the card.
        return &GameDialogPopup::say({"txt_ftue_dialog_90000"}, "", GameDialogPopup::granny)->node();
    };
    EXPECT_EQ(flawsOf(open, allLanguages), "");
}
