/*
 * Runs scripts against a small counter screen and compares the taps it noted, the stored values
 * and the wording of failures with what is expected. The screen keeps a running list of tapped
 * names and a count, so the order in which lines took effect can be read from it. Some tests add
 * words of their own to the language, and the last one lets a whole application crash.
 */
#include "engine/app/application.h"
#include "engine/app/options.h"
#include "engine/script/player.h"
#include "engine/script/words.h"
#include "engine/test/play_script.h"
#include "support/scratch_disk.h"
#include <gmock/gmock.h>

using testing::AllOf;
using testing::HasSubstr;

namespace {
/// A screen that counts taps and follows a drag.
class ScriptedScreen : public Component {
public:
    BIND(Text, Count);
    BIND(Node, Late);
    std::string tapped;
    int count = 0;

    void Add(std::string name) {
        tapped += name + " ";
        Count->text = std::to_string(++count);
    }
    // Calls through an empty reference on purpose: the case "tap Broken" expects this to end the
    // script with a logged fault.
    void Break() { Ref<Node>()->hide(); }
    ACTIONS(Add, Break);
    // Late appears 3 s after the screen is made, so a script that taps it at once has to wait, and
    // one that allows 1 s has to fail.
    void onCreate() override {
        after(3, [this] { Late->show(); });
    }
};
COMPONENT(ScriptedScreen);

class Scripts : public testing::Test {
protected:
    // Both cards and both buttons share their names, so a place needs a number to tell them apart,
    // and the argument shows which one was hit. Worded and Late have no argument and are noted
    // under their own names.
    Scripts() {
        game.addFile("Counter.xml", R"(
            <Column code="ScriptedScreen">
              <Text name="Count" text="0"/>
              <Box name="Card"><Box name="Plus" w="200" h="90" press="Add" argument="first"/></Box>
              <Box name="Card"><Box name="Plus" w="200" h="90" press="Add" argument="second"/></Box>
              <Box name="Worded" w="200" h="90" press="Add"><Text text="More"/></Box>
              <Box name="Late" w="200" h="90" press="Add" hidden="true"/>
              <Box name="Broken" w="200" h="90" press="Break"/>
            </Column>)");
        screen = create<ScriptedScreen>("Counter");
    }
    TestGame game;
    Ref<ScriptedScreen> screen;
};

TEST_F(Scripts, FindsPlacesByPathOrderAndTextAndWaitsForThem) {
    // Places with the same name are counted from 1. The quoted text lies inside Worded, so tapping
    // "More" is noted as Worded.
    EXPECT_EQ(playScript(game, "tap Card:1/Plus \n tap Counter/Card:2/Plus \n tap \"More\" \n tap Late"), "");
    EXPECT_EQ(screen->tapped, "first second Worded Late ");
    EXPECT_GE(game.world.clocks.game, 3);
}

TEST_F(Scripts, RepeatsAndChooses) {
    // The count goes to 2 in the repeat and to 4 in the next line; Late is still hidden, so the
    // conditional tap is left out. The loop then taps the first card at 4 and the second at 5, and
    // stops at 6. The last line succeeds although there is no place called Nowhere, since its
    // condition comes true by waiting.
    EXPECT_EQ(playScript(game, R"(
        repeat 2
            tap Worded
        end
        tap Worded until text Count "4"      # two more
        tap Worded if shown Late             # not yet
        while not text Count "6"
            if text Count "4"
                tap Card:1/Plus
            else
                tap Card:2/Plus
            end
        end
        tap Nowhere until shown Late and text "6"
        )"),
              "");
    EXPECT_EQ(screen->tapped, "Worded Worded Worded Worded first second ");
}

TEST_F(Scripts, ReachesTheKeyStoreAndTheClock) {
    // The key holds a double before the script sets it to the whole number 2, and it must still be
    // readable as a double afterwards.
    keyStore().setDouble("Share", 0.5f);
    // With 120 stored, "about 90" holds, though it is a third too high, but "about 80" does not,
    // being half too high. A # within quotes belongs to the text. The clock is set after the wait,
    // so 10:00 and 1.5 hours make 11:30.
    EXPECT_EQ(playScript(game, R"(
        set Gold 120
        set Share 2
        set Name "12 # monkeys"
        expect value Gold 120 and value Gold > 100 and not value Gold <= 119
        expect value Gold about 90 and not value Gold about 80 and not value Gold about 250
        expect value Other = 0 or not value Other
        wait 30
        clock 2022/05/01 10:00:00
        clock +1.5h
        )"),
              "");
    EXPECT_EQ(keyStore().getInt("Gold", 0), 120);
    EXPECT_EQ(keyStore().getDouble("Share", 0), 2);
    EXPECT_EQ(keyStore().getString("Name", ""), "12 # monkeys");
    EXPECT_EQ(game.world.clocks.device(), DateTime::of(2022, 5, 1, 11, 30));
}

TEST_F(Scripts, AFailureNamesTheLineWhatWasExpectedAndTheScreen) {
    EXPECT_THAT(playScript(game, "tap Worded \n\n expect text Count \"7\""),
                AllOf(HasSubstr("script:3"), HasSubstr("expected: text Count \"7\""), HasSubstr("found: \"1\""),
                      HasSubstr("More"), HasSubstr("Broken")));
}

TEST_F(Scripts, FailsOnWhatDoesNotComeTrueOrMakesNoSense) {
    const std::pair<const char*, const char*> cases[] = {
        {"tap Late within 1", "waited 1 s for: Late within a finger's reach"},
        {"wait gone Count within 1", "waited 1 s for: gone Count"},
        {"tap Worded until text \"never\" within 1", "still not: text \"never\""},
        {"tap Broken", "logged a fault"},
        {"expect value Nothing 0", "no such key"},
        {"wait 1 \n tpa Plus", "script:2: a word of scripts is needed in place of \"tpa\""},
        {"wait seen Plus", "a condition is needed in place of \"seen\""},
        {"wait 0 twice", "should end before: twice"},
        {"drag 1 2 3", "a number is needed"},
        {"expect text \"open", "script:1: a double quote is not closed"},
        {"repeat 2 \n back", "script:1: this block has no \"end\""},
        {"end", "belongs to no block"},
        {"while shown Count \n end", "does not end"},
        {"include nowhere.play", "there is no script nowhere.play"},
        {"clock +2weeks", "no span of time"},
        {"open Nowhere", "a template is needed in place of \"Nowhere\"; there are"},
        {"expect nothing missing", "template Nowhere"},
    };
    // No file was added for this template, which gives "expect nothing missing" something to
    // complain about.
    createTemplate("Nowhere");
    for (auto [lines, message] : cases) EXPECT_THAT(playScript(game, lines), HasSubstr(message)) << lines;
}

TEST_F(Scripts, ALineThatIsPassedOverLeavesNothingBehind) {
    struct Survey : ScriptStage {
        int passedOver = 0;
        // The count is above 0 from the first call on, so the answer is true each time and the
        // player goes on after the failed line.
        bool passesOver(const std::string&) override { return ++passedOver; }
    } survey;
    // Fails in two ways at once, with a logged fault and a thrown failure, and neither may spoil
    // the lines that follow.
    static const ScriptWord stumble("stumble", [](ScriptLine&, ScriptPlayer&) {
        logs::fault("a stone");
        throw ScriptFailure("stumbled");
    });
    ScriptPlayer::Progress progress;
    // Four lines fail: the first tap, the drag, the stumble and the move. The drag must not leave
    // its finger on Worded, or a tap there could be noted. The finger put down by "press" belongs
    // to an earlier line, so it stays down after the failed move, and its release completes the
    // tap on the second card.
    ScriptPlayer(survey, progress).play(Script::fromText(R"(
        tap Nowhere until shown Late within 1     # it shows later
        wait 3
        drag Worded Nowhere within 1
        stumble
        if shown Late
            tap Card:1/Plus
        end
        press Card:2/Plus
        move Nowhere within 1                     # that finger was down before
        release)"));
    EXPECT_EQ(screen->tapped, "first second ");
    EXPECT_EQ(survey.passedOver, 4);
}

TEST_F(Scripts, TheLongestWordOfAnyFloorWins) {
    // "tap again Worded" could also be read as "tap" with a place called "again", so the longer
    // word has to win. It taps twice through the ordinary word, and the second line makes it
    // three.
    static const ScriptWord tapAgain("tap again", [](ScriptLine& line, ScriptPlayer& player) {
        std::string name = line.word();
        player.run("tap " + name);
        player.run("tap " + name);
    });
    EXPECT_EQ(playScript(game, "tap again Worded \n tap Worded"), "");
    EXPECT_EQ(screen->count, 3);
}
}

TEST(ScriptDeathTest, ACrashIsToldWithItsLine) {
    static const ScriptWord crash("crash", [](ScriptLine&, ScriptPlayer&) { std::abort(); });
    ScratchDisk disk;
    disk.write("bad.play", "wait 0\ncrash\n");
    // The statement runs in a child process, so the abort does not end the other tests, and the
    // pattern is matched against what that process wrote to its error output.
    EXPECT_DEATH(Application{}.playScript({.script = disk.path + "/bad.play", .picturesFolder = disk.path}),
                 "bad.play:2: crash\n  the game has crashed: Aborted");
}
