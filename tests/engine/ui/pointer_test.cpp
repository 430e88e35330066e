/*
 * Checks how fingers, thumbs and the wheel turn into taps, drags, pinches and scrolling. Each test
 * builds a screen from markup with `show`, feeds it input and compares what the listeners noted.
 * The `game` helpers act out gestures over frames, while `ui::finger` and `ui::wheel` put in
 * single events, so that several can fall into one frame. `Ear` spells out the calls it gets, and
 * `countTaps` adds up taps in `taps`, which the tests set back by hand between cases. Positions
 * count from the top left of a screen of 768 by 1366, with y downwards.
 */
#include "engine/ui/key_parts.h"
#include "support/screen_test.h"

/// Writes down what it hears: v down, ( begin, m move, ) end, ^ up, x up without lifting.
class Ear : public Component, public PointerListener {
public:
    std::string heard;
    // Sum of the deltas of a drag and of its end, so that a lost or doubled piece of the way
    // shows. Its y grows upwards, against that of the positions: a finger that goes from y 100 to
    // y 90 adds 10.
    vec2 way{0};

    void onPointerDown(const Pointer&) override { heard += 'v'; }
    void onDragBegin(const Pointer&) override { heard += '('; }
    void onDrag(const Pointer& pointer) override {
        heard += 'm';
        way += pointer.delta;
    }
    void onDragEnd(const Pointer& pointer) override {
        heard += ')';
        way += pointer.delta;
    }
    // A cancelled pointer comes through the same call as a lifted one; the flag alone tells them
    // apart.
    void onPointerUp(const Pointer& pointer) override { heard += pointer.cancelled ? 'x' : '^'; }
};
COMPONENT(Ear);

class Fingers : public ScreenTest {
protected:
    Ref<Ear> showEar() { return show(R"(<TouchArea code="Ear"/>)")->find<Ear>(); }
    // Taps on different keys go into the same sum, so `taps` tells how many there were, not where.
    void countTaps(const std::string& name) {
        the<Touchable>(name)->onTap.add(nodeOf(name), [this] { ++taps; });
    }
    // Ten rows of 400 units without gaps make 4000, so a Scroll on this screen can move by 4000 -
    // 1366 = 2634. The tag chooses the direction: Scroll moves up and down, Strip sideways.
    Ref<Slides> showList(const std::string& tag, const std::string& attributes = "") {
        std::string rows;
        for (int i = 0; i < 10; ++i) rows += formatText(R"(<Box name="Row{0}" code="Touchable" w="400" h="400"/>)", i);
        return show("<" + tag + R"( gap="0" )" + attributes + ">" + rows + "</" + tag + ">")->find<Slides>();
    }
    int taps = 0;
};

// Puts 26 finger events into one frame and expects a single `onDrag` for them. The way counts from
// the press at 100, not from where the drag began, so the 4 units below the threshold are part of
// the 30.
TEST_F(Fingers, ManyMovesOfAFrameAreOneAndNoWayIsLost) {
    auto ear = showEar();
    game.pressAt({100, 100});
    game.moveFinger({104, 100});
    EXPECT_EQ(ear->heard, "v") << "below the threshold";
    for (float x = 105; x <= 130; ++x) ui::finger({x, 90}, true);
    game.moveFinger({130, 90});
    game.frames(2);
    game.release();
    EXPECT_EQ(ear->heard, "v(m)^");
    EXPECT_EQ(ear->way, vec2(30, 10));
    ear->enabled = false;
    game.tapAt({100, 100});
    EXPECT_EQ(ear->heard, "v(m)^");
}

// Each switch goes off with a finger down, once at rest and once in mid-drag. The listener must
// hear a cancel, so that nothing stays pressed. The old finger then counts for nothing when input
// is back: its move and lift add no letter, and the next tap is heard as `v^`.
TEST_F(Fingers, NoPressHangsWhenInputGoesOffOrTheScreenTurns) {
    // Each entry undoes itself when called with true. `inputLocks` is a number that has to be 0
    // for input to work, hence the `!on`.
    const std::function<void(Node&, bool)> switches[] = {
        [](Node&, bool on) { ui::input().enabled = on; },
        [](Node&, bool on) { world().inputLocks = !on; },
        [](Node& node, bool on) { node.show(on); },
        [](Node&, bool on) { ui::setScreen(on ? vec2(768, 1366) : vec2(1366, 768)); },
    };
    for (auto& turn : switches)
        for (std::string before : {"v", "v(m)"}) {
            auto ear = showEar();
            game.pressAt({100, 100});
            if (before != "v") game.moveFinger({200, 100});
            turn(ear->node(), false);
            game.frames();
            // `before` already holds the `)` that the switch itself brings about: a drag still
            // open at that moment is ended first and cancelled after that.
            EXPECT_EQ(ear->heard, before + "x");
            turn(ear->node(), true);
            game.moveFinger({300, 100});
            game.release();
            game.tapAt({100, 100});
            EXPECT_EQ(ear->heard, before + "xv^");
            game.play(1);
        }
}

// `pinch` is the change of the distance between two fingers within a frame: one goes from 200 to
// 260, so the gap grows by 60. It is 0 in the frame in which they come down. A notch of the wheel
// counts as 90, so two make 180.
TEST_F(Fingers, TwoPinchUnlessMultiTouchIsOff) {
    Ref<Ear> ear;
    for (bool atTheSide : {true, false}) {
        ear = showEar();
        ui::finger({atTheSide ? 30 : 100, 100}, true, 0);
        ui::finger({200, 100}, true, 1);
        game.frames();
        EXPECT_TRUE(ui::fingerCameDown());
        EXPECT_EQ(ui::pinch(), 0);
        ui::finger({260, 100}, true, 1);
        game.frames();
        EXPECT_EQ(ui::pinch(), 60);
        for (int notch = 0; notch < 2; ++notch) ui::wheel({100, 100}, {0, 1});
        game.frames();
        EXPECT_EQ(ui::pinch(), 180) << "as a wheel does";
        // Lifts the fingers in the first round only. In the second they stay down, so that
        // multi-touch is turned off below with both on the screen.
        for (int finger = 0; atTheSide && finger < 2; ++finger) ui::finger({100, 100}, false, finger);
        game.frames();
    }
    ui::input().multiTouch = false;
    ui::finger({300, 300}, true, 2);
    game.frames();
    EXPECT_EQ(ui::fingers().size(), 1);
    EXPECT_EQ(ear->heard, "vv(m)x");
}

// Beside another finger a tap has to be quick, and the gap has to stay about the same. From 200 to
// 210 apart within 0.1 s is a tap, to 250 is a pinch, and so is 200, 250, 200: the change on the
// way counts even if the fingers end where they began.
TEST_F(Fingers, TapAThingInASceneUnlessTheyPinchItOrOnlyRestThere) {
    const struct {
        const char* what;
        std::vector<float> apart;  // from the other finger, if there is one
        double seconds;
        int taps;
    } hands[] = {{"a long press", {}, 1.5, 1},
                 {"a tap beside another", {200, 210}, 0.1, 1},
                 {"a rest beside another", {200, 210}, 1.5, 0},
                 {"a quick pinch", {200, 250}, 0.1, 0},
                 {"a quick pinch to and fro", {200, 250, 200}, 0.1, 0}};
    show(R"(<Box><Box name="Thing" code="Touchable" pin="top" w="*" h="500"/></Box>)");
    countTaps("Thing");
    the<Touchable>("Thing")->movesWithView = true;
    for (auto& hand : hands) {
        taps = 0;
        game.pressAt({384, 400});
        for (float apart : hand.apart) {
            ui::finger({384, 400 + apart}, true, 1);
            game.frames();
        }
        game.play(hand.seconds);
        game.release();
        EXPECT_EQ(taps, hand.taps) << hand.what;
        ui::finger({384, 600}, false, 1);
        game.play(1);
    }
}

// With multi-touch off, a thumb resting near either edge is cancelled when a second finger taps,
// and the tap is heard. A slip of 6 by 10 units does not change that, though it has begun a drag.
// A thumb that has moved 54 units inwards, or came down 60 from the edge, keeps its press, and the
// tap is not heard.
TEST_F(Fingers, WhereOnePlaysAThumbThatHoldsTheSideGivesWay) {
    const struct {
        const char* what;
        vec2 start, end;
        const char* heard;
    } firsts[] = {{"rests at the side", {30, 800}, {36, 810}, "v(m)xv^"},
                  {"rests at the other one", {765, 800}, {765, 800}, "vxv^"},
                  {"plays from there", {6, 800}, {60, 800}, "v(m)^"},
                  {"holds something", {60, 800}, {60, 800}, "v^"}};
    for (auto& first : firsts) {
        auto ear = showEar();
        ui::input().multiTouch = false;
        ui::finger(first.start, true, 1);
        game.frames();
        ui::finger(first.end, true, 1);
        game.frames();
        game.tapAt({384, 600});
        ui::finger(first.end, false, 1);
        game.frames();
        EXPECT_EQ(ear->heard, first.heard) << first.what;
        game.play(1);
    }
}

// After the thumb has rested for a second, a touch below it and near the same edge is taken for
// its palm, and the ear hears just the thumb's `v^`. A touch above it, at the other edge, 100
// units in or on a key is heard, and the thumb is cancelled.
TEST_F(Fingers, WhereOnePlaysOnlyThePalmOfAThumbThatHoldsTheSideIsNotHeard) {
    const struct {
        const char* what;
        vec2 start, end;
        const char* heard;  // with the thumb's own
        bool multiTouch = false;
    } seconds[] = {{"its palm", {30, 1000}, {50, 1010}, "v^"},
                   {"its palm, sliding in", {20, 1000}, {100, 1000}, "vxv^"},
                   {"a finger beside the edge", {100, 1000}, {100, 1000}, "vxv^"},
                   {"a finger above it", {20, 500}, {20, 500}, "vxv^"},
                   {"the other hand", {748, 1200}, {748, 1200}, "vxv^"},
                   {"a finger on a key", {20, 1300}, {20, 1300}, "vx"},
                   {"where two play", {20, 1000}, {100, 1000}, "vv(m)^^", true}};
    for (auto& second : seconds) {
        SCOPED_TRACE(second.what);
        auto ear = showEar();
        // Lies over the ear in the lower left corner, from y 1266 down. Of the places in the table
        // it covers just (20, 1300).
        auto key = show(R"(<Box order="1"><Box name="Key" code="Touchable" pin="bottom left" w="200" h="100"/></Box>)");
        countTaps("Key");
        taps = 0;
        ui::input().multiTouch = second.multiTouch;
        ui::finger({20, 800}, true, 1);
        game.play(1);
        game.drag(second.start, second.end, 0);
        ui::finger({20, 800}, false, 1);
        game.frames();
        EXPECT_EQ(ear->heard, second.heard);
        // The comparison serves as the expected number: one tap if the touch starts on the key,
        // else none.
        EXPECT_EQ(taps, ui::listenerAt(second.start) == nodeOf("Key"));
        key->destroy();
        game.play(1);
    }
    // The tap in the middle has cancelled the thumb, so a touch in the palm's place is heard in
    // full. In the table the same touch from 20 to 100 was heard without its drag.
    auto ear = showEar();
    ui::input().multiTouch = false;
    ui::finger({20, 800}, true, 1);
    game.tapAt({384, 600});
    game.drag({20, 1000}, {100, 1000}, 0);
    EXPECT_EQ(ear->heard, "vxv^v(m)^") << "who has given way has no palm";
}

TEST_F(Fingers, PressNothingMoreInTheFrameInWhichTheFirstHasTurnedInputOff) {
    show(
        R"(<Row gap="0"><Box name="A" code="Touchable" w="300" h="300"/><Box name="B" code="Touchable" w="300" h="300"/></Row>)");
    for (std::string key : {"A", "B"}) {
        countTaps(key);
        the<Touchable>(key)->onTap.add(nodeOf(key), [] { ++world().inputLocks; });
    }
    // Both fingers come down in one frame and lift in another. The row is 600 wide and starts at
    // 84, so the keys' middles are at 234 and 534. The first tap raises `inputLocks`, and the
    // second must not go through although it was lifted at the same time.
    for (bool down : {true, false}) {
        for (int finger : {0, 1}) ui::finger({234 + 300 * finger, 683}, down, finger);
        game.frames();
    }
    EXPECT_EQ(taps, 1);
}

// A thumb that has rested for 1 s lets another finger tap the area; one that came down 0.1 s
// before does not. Once the thumb lifts there is one tap either way: the resting thumb adds none,
// the fresh one taps by itself.
TEST_F(Fingers, PressAKeyAlsoWhileAThumbRestsOnItsEndAtTheSide) {
    show(R"(<TouchArea name="Dark" code="Touchable"/>)");
    countTaps("Dark");
    for (bool multiTouch : {false, true})
        for (bool rests : {true, false}) {
            ui::input().multiTouch = multiTouch;
            taps = 0;
            ui::finger({20, 800}, true, 1);
            game.play(rests ? 1 : 0.1);
            game.tapAt({200, 1340});
            EXPECT_EQ(taps, rests) << "else it is about to press the key itself";
            ui::finger({20, 800}, false, 1);
            game.play(1);
            EXPECT_EQ(taps, 1) << multiTouch << rests;
        }
}

// The key ends 20 units from its middle, and a tap 20 units beyond still gets it. At half its
// scale the edge is at 10, yet the same point, 40 from the middle, stays in reach.
TEST_F(Fingers, ATapNeedsAFreeWayToTheKey) {
    show(R"(<Box><Box name="Group" w="*" h="*"><Box name="Key" code="Touchable" w="40" h="40"/></Box></Box>)");
    countTaps("Key");
    game.tapAt({384 + 40, 683});
    EXPECT_EQ(taps, 1) << "small keys reach further";
    the("Group")->node().scale = vec3(0.5f);
    game.tapAt({384 + 40, 683});
    EXPECT_EQ(taps, 2) << "just as far if they are drawn smaller";
    the("Group")->node().scale = vec3(1);
    taps = 1;
    game.drag({384, 683}, {384, 900});
    EXPECT_EQ(taps, 1) << "lifted elsewhere";

    // An `alpha` of 0 does not let taps through. The key gets above this screen by an order of 90
    // against 10, but `takesInput` of its group still holds for it.
    show(R"(<Box order="10"><Box name="Dim" look="dim" alpha="0" w="*" h="*"/></Box>)");
    EXPECT_FALSE(game.tap("Key")) << "what is faded out still covers";
    the("Key")->order = 90;
    EXPECT_TRUE(game.tap("Key"));
    the("Group")->takesInput = false;
    EXPECT_FALSE(game.tap("Key")) << "lifted out, it still belongs to its group";
    EXPECT_EQ(taps, 2);
}

// The panel spans 90 to 150 units right of the key's middle, while key and list both end at 100.
// The tap at 130 hits just what hangs out, which answers as the key unless the list clips it.
TEST_F(Fingers, GetToWhatHangsOutOfAListUnlessItIsCutOff) {
    for (bool clips : {false, true}) {
        auto screen = show(formatText(R"(<Box><Scroll w="200" h="300" clips="{0}">
            <Box name="Key" code="Touchable" w="200" h="100"><Box look="panel" w="60" h="60" at="120 0"/></Box></Scroll></Box>)",
                                      clips ? "true" : "false"));
        countTaps("Key");
        taps = 0;
        game.tapAt(ui::pointAt(ui::placeOf(nodeOf("Key"))) + vec2(130, 0));
        EXPECT_EQ(taps, !clips);
        screen->destroy();
        game.play(1);
    }
}

// The two keys meet at 384. The tap at 380 is on the first, but also within the reach of the
// second; what is really hit wins.
TEST_F(Fingers, TheReachOfASmallKeyTakesNothingFromItsNeighbour) {
    show(R"(<Row gap="0"><Box name="Key" code="Touchable" w="40" h="40"/><Box code="Touchable" w="40" h="40"/></Row>)");
    countTaps("Key");
    game.tapAt({380, 683});
    EXPECT_EQ(taps, 1);
}

// The points are offsets from the tile's middle with y downwards, whereas `at` in the markup has y
// upwards: the neighbour at `90 -70` is hit at (90, 70). The tile ends 50 units from its middle,
// and word and badge hang out beyond that.
TEST_F(Fingers, WhatIsDrawnOnAKeyIsPartOfItAlsoWhereItHangsOut) {
    show(R"(<Box><TouchArea name="Ground" code="Touchable"/>
        <Box name="Tile" code="Touchable" w="100" h="100">
          <Text text="LONG WORD" size="40" pin="bottom" in="0 -40" w="300"/>
          <Box look="panel" pin="top right" in="-40 -40" w="60" h="60"/>
          <Icon is="star" size="30" at="-10 10"/>
          <Box name="Small" code="Touchable" pin="top left" w="20" h="20"/>
        </Box>
        <Box name="Neighbour" code="Touchable" w="40" h="40" at="90 -70"/>
        <Box name="Hand" look="panel" w="40" h="40" at="-200 0"/></Box>)");
    // Makes a node that lies elsewhere answer as the key it names.
    nodeOf("Hand")->findOrAdd<PartOfKey>()->key = nodeOf("Tile");
    const struct {
        const char* what;
        vec2 fromMiddle;
        const char* key;
    } taps[] = {{"the word's end", {-80, 68}, "Tile"},
                {"above the word's end", {-80, 20}, "Ground"},
                {"the badge's corner", {85, -85}, "Tile"},
                {"the reach of a small key on it", {-15, -35}, "Small"},
                {"that reach over a drawing on it", {-10, -10}, "Small"},
                {"the other end of the word, near a small key", {62, 68}, "Tile"},
                {"that key", {90, 70}, "Neighbour"},
                {"the reach of that key", {125, 40}, "Neighbour"},
                {"the hand that points at it", {-200, 0}, "Tile"}};
    for (auto& [what, fromMiddle, key] : taps) {
        // The tile's word at (62, 68) wins although the neighbour's edge is 8 units away, as a hit
        // goes before a reach. A small key on the tile still reaches over the tile's own drawings:
        // (-10, -10) is on the star, 20 units from the edge of `Small`, and belongs to `Small`.
        Node* found = ui::listenerAt(vec2(384, 683) + fromMiddle);
        EXPECT_EQ(found ? found->name : "nothing", key) << what;
    }
}

TEST_F(Fingers, AListTakesTheFingerOverRunsOutAndSpringsBack) {
    auto list = showList("Scroll");
    countTaps("Row1");
    game.drag({384, 700}, {384, 500});
    EXPECT_EQ(taps, 0);
    EXPECT_NEAR(list->scrolled, 200, 15);
    game.play(3);
    EXPECT_GT(list->scrolled, 300);
    EXPECT_EQ(list->velocity, 0);
    game.drag({384, 100}, {384, 1300});
    game.play(2);
    EXPECT_EQ(list->scrolled, 0);
    // `beyond` is how far the list is pulled over its end. Back by 30, from 320 to 290, takes the
    // same 30 off, 80 to 50. Outwards it resists: 980 more units, down to 1300, bring it from 80
    // to just 160.
    for (auto [y, beyond] : {std::pair{320, 80}, {290, 50}, {1300, 160}}) {
        game.pressAt({384, 100});
        game.moveFinger({384, 320}, 0.2);
        game.moveFinger({384, y}, 0.2);
        EXPECT_NEAR(list->scrolled, -beyond, 1) << "beyond its end it resists, but comes back with the finger";
        game.release();
        game.play(2);
    }

    game.pressAt({384, 700});
    // No frame runs between these moves and the lift, so the list meets the whole flick of 200
    // units at once.
    for (float y : {600, 500}) ui::finger({384, y}, true);
    ui::finger({384, 500}, false);
    game.frames();
    EXPECT_EQ(taps, 0) << "a flick within one frame is none, either";
    EXPECT_GT(list->scrolled, 150);
    list->scrollTo(0);

    // Row 9 starts at 3600, out of sight while the list is at 0, so a tap finds no way to it.
    EXPECT_FALSE(game.tap("Row9"));
    list->scrollToShare(1);
    EXPECT_TRUE(game.tap("Row9"));
    EXPECT_EQ(list->scrolled, 4000 - 1366);
    list->inertia = false;
    game.drag({384, 500}, {384, 700}, 0.1);
    EXPECT_EQ(list->velocity, 0);
    list->inertia = true;
    list->scrollToShare(1);
    list->scrolls = false;
    for (float x : {384, 20}) game.drag({x, 100}, {x, 1300});
    EXPECT_EQ(list->share(), 1);
}

// The list takes over before the row hears of a drag: the row gets its press and a cancel, but no
// `(`.
TEST_F(Fingers, TellARowThatTheyMeanItNoMoreOnceTheListTakesThemOver) {
    auto row = show(R"(<Scroll><Box code="Ear" w="400" h="4000"/></Scroll>)")->findBelow<Ear>();
    game.drag({384, 700}, {384, 500});
    EXPECT_EQ(row->heard, "vx");
}

// Finger 1 goes from 900 to 600 while finger 0 goes from 900 to 750. The list ends near 300 and
// not at their sum of 450.
TEST_F(Fingers, TwoMoveAListNoFartherThanOne) {
    auto list = showList("Scroll");
    auto touch = [&](int finger, float y, bool down = true) { ui::finger({200 + 300 * finger, y}, down, finger); };
    for (float y = 900; y >= 600; y -= 10) {
        touch(0, 450 + y / 2);
        touch(1, y);
        game.frames();
    }
    EXPECT_NEAR(list->scrolled, 300, 20) << "the last one leads";
    touch(1, 600, false);
    game.frames();
    EXPECT_TRUE(list->held());
    touch(0, 650);
    game.play(0.1);
    EXPECT_NEAR(list->scrolled, 400, 20) << "the other one goes on";
    touch(0, 500, false);
    game.play(0.1);
    EXPECT_FALSE(list->held());

    // One finger rests while another throws the list. From 400, the pull of 300 alone would give
    // 700, so more than 800 means that it rolled on. The resting finger stirs by 3 units
    // meanwhile, which must not catch the list; its pull to 700 must.
    for (float slip : {0, 25}) {
        list->scrollTo(400);
        touch(1, 900);
        game.play(1);
        touch(1, 900 - slip);
        game.drag({200, 900}, {200, 600}, 0.1f);
        touch(1, 897 - slip);
        game.play(1);
        const float thrown = list->scrolled;
        EXPECT_GT(thrown, 800) << "a thumb that rests there does not stop it, also if it has slipped by " << slip;
        touch(1, 700);
        game.frames();
        EXPECT_GT(list->scrolled, thrown + 100) << "but it may pull, too";
        touch(1, 700, false);
        game.play(1);
    }
}

// How far a tap may slip depends on how much the list can scroll. With 4000 units of content 19
// still taps and 25 does not. With 300, all in sight, or 1368, just 2 more than the screen, 29
// still taps and 35 does not.
TEST_F(Fingers, PressARowWhenTheySlipAndScrollWithoutAJumpWhenTheyGoOn) {
    const struct {
        const char* height;
        float slip, longer;
    } lists[] = {{"4000", 19, 25}, {"300", 29, 35}, {"1368", 29, 35}};
    for (auto& [height, slip, longer] : lists) {
        auto list = show(formatText(R"(<Scroll><Box name="{0}" code="Touchable" w="400" h="{0}"/></Scroll>)", height))
                        ->find<Slides>();
        countTaps(height);
        taps = 0;
        game.drag({384, 200}, {384, 200 - slip});
        EXPECT_EQ(taps, 1) << height;
        game.drag({384, 200}, {384, 200 - longer});
        EXPECT_EQ(taps, 1) << height;
        game.pressAt({384, 200});
        // 35 units aside, then 60 up. The long list takes that for a pull, so `taps` stays 1; for
        // the other two it is one more tap.
        for (vec2 point : {vec2(419, 200), vec2(419, 140)}) game.moveFinger(point, 0.1);
        game.release();
        EXPECT_EQ(taps, slip < 20 ? 1 : 2) << "in a wide bow, where the list has next to nothing more to show";
        game.play(1);

        game.pressAt({384, 200});
        float before = list->scrolled;
        for (float y = 198; y > 140; y -= 2) {
            game.moveFinger({384, y});
            // `std::exchange` hands back the last position and stores the new one. The finger
            // moves 2 units a frame and the list may move no more than that, so what was lost
            // before the pull began is not made up in a leap.
            EXPECT_LE(std::abs(list->scrolled - std::exchange(before, list->scrolled)), 2.01f) << height;
        }
        EXPECT_GT(before, 5) << height;
        game.release();
        game.play(1);
    }
}

// Each way has two legs of 20 steps: at step 30 the finger has gone `first` and half of `then`. A
// way that does not pull the list has to end as a tap on the row.
TEST_F(Fingers, ScrollAlsoInAThumbsArcButNeitherInABowNorAcross) {
    const struct {
        const char *what, *list;
        vec2 first, then;
        bool scrolls;
    } ways[] = {{"a thumb pulls the list up", "Scroll", {60, -20}, {40, -200}, true},
                {"turns late", "Scroll", {150, 0}, {0, -300}, true},
                {"sets out a little aside", "Scroll", {6, 0}, {0, -145}, true},
                {"pulls a row aside", "Strip", {-20, -60}, {-200, -40}, true},
                {"slips aside and then up, as it taps", "Scroll", {25, 0}, {0, -40}, false},
                {"goes across", "Scroll", {100, 0}, {100, -80}, false},
                {"goes nearly upright over a row", "Strip", {-10, -100}, {-60, -100}, false}};
    for (auto& [what, tag, first, then, scrolls] : ways) {
        auto list = showList(tag);
        for (auto& row : list->node().children()) row->find<Touchable>()->onTap.add(&*row, [this] { ++taps; });
        taps = 0;
        const vec2 start(200, 700);
        game.pressAt(start);
        float before = 0;
        for (int step = 1; step <= 40; ++step) {
            const vec2 way = step <= 20 ? first * (step / 20.f) : first + then * (step / 20.f - 1);
            game.moveFinger(start + way);
            // The fastest leg is 300 units in 20 steps, 15 a frame. A limit of 16 lets the list
            // keep up with the finger but not catch up in one go.
            EXPECT_LE(list->scrolled - std::exchange(before, list->scrolled), 16) << what << ": it jumps";
        }
        game.release();
        EXPECT_EQ(taps, !scrolls) << what;
        EXPECT_EQ(list->scrolled > 100, scrolls) << what;
        EXPECT_EQ(list->velocity > 400, scrolls) << what << ": it runs on as fast as the finger";
        game.play(1);
    }
}

// With `LosesSecondTap` the farthest point counts, not the last: 200 units out and back to 20 does
// not pay, while 40 does. The key without it still takes 200 as a tap.
TEST_F(Fingers, WhoSwipesOverAPriceDoesNotPayButASloppyTapDoes) {
    show(R"(<Column><Box name="Buy" code="Touchable LosesSecondTap" w="600" h="100"/>
                    <Box name="Look" code="Touchable" w="600" h="100"/></Column>)");
    const std::tuple<const char*, float, float, int> hands[] = {
        {"Buy", 40, 40, 1}, {"Buy", 200, 200, 0}, {"Buy", 200, 20, 0}, {"Look", 200, 200, 1}};
    for (auto [key, farthest, end, pressed] : hands) {
        countTaps(key);
        taps = 0;
        // Starts 100 left of the middle of a key 600 wide. Even 200 units to the right is still on
        // it, so the way decides and not the edge.
        const vec2 from = ui::pointAt(ui::placeOf(nodeOf(key))) - vec2(100, 0);
        game.pressAt(from);
        for (float way : {farthest, end}) game.moveFinger(from + vec2(way, 0), 0.1);
        game.release();
        EXPECT_EQ(taps, pressed) << key << " " << farthest << " " << end;
        game.play(1);
    }
}

// A touch elsewhere 0.05 s before the tap passes for a hand being laid down, and the price hears
// nothing. After 0.15 s the tap counts.
TEST_F(Fingers, PayNothingWhenAHandIsLaidOnThePriceButDoWhileTheOtherOneRests) {
    show(R"(<Box><TouchArea code="Ear"/><Box name="Buy" code="Touchable LosesSecondTap" w="600" h="100"/></Box>)");
    countTaps("Buy");
    for (float secondsBetween : {0.05f, 0.15f}) {
        taps = 0;
        ui::finger({100, 1000}, true, 1);
        game.play(secondsBetween);
        game.tap("Buy");
        EXPECT_EQ(taps, secondsBetween > 0.1f);
        ui::finger({100, 1000}, false, 1);
        game.play(4);
    }
}

// The first tap stops the list, the second comes soon after and is swallowed as well, and the
// third presses a row.
TEST_F(Fingers, StopAListThatRollsAndPressNothingThere) {
    auto list = showList("Scroll");
    for (int row = 0; row < 10; ++row) countTaps("Row" + std::to_string(row));
    game.drag({384, 900}, {384, 500}, 0.1);
    game.play(0.2);
    game.tapAt({384, 700});
    const float stopped = list->scrolled;
    game.play(0.1);
    game.tapAt({384, 700});
    game.play(0.2);
    EXPECT_EQ(taps, 0) << "many people tap twice, also to stop it";
    EXPECT_EQ(list->scrolled, stopped);
    game.tapAt({384, 700});
    EXPECT_EQ(taps, 1);

    game.drag({384, 900}, {384, 600}, 0.1);
    // Slower than 180, the list still stops under the finger, but the press counts as a tap, too.
    // The `exchange` checks for 2 and sets `taps` back to 1 for the next part.
    EXPECT_TRUE(game.playUntil([&] { return list->seenSpeed < 180; }));
    const float slow = list->scrolled;
    game.pressAt({384, 700});
    game.play(0.5);
    game.release();
    EXPECT_NEAR(list->scrolled, slow, 3);
    EXPECT_EQ(std::exchange(taps, 1), 2) << "a row that hardly moves can be aimed at";

    // From 400 units before the end, the pull and its roll get there within 0.25 s. A tap at that
    // moment may have been meant to stop the list and is lost; the one 0.1 s later counts.
    list->scrollTo(list->range() - 400);
    game.play(1);
    game.drag({384, 700}, {384, 500}, 0.1);
    game.play(0.25);
    game.tapAt({384, 700});
    EXPECT_EQ(taps, 1) << "it has only just come to its end";
    game.play(0.1);
    game.tapAt({384, 700});
    EXPECT_EQ(taps, 2);
}

// The press at 900 is on Row2, which spans 800 to 1200 and is destroyed under the finger. The pull
// goes on: 200 units move the list by 180, as the first 20 are used up before it starts, and 100
// more move it by 100.
TEST_F(Fingers, GoOnPullingAListThatChangesUnderThem) {
    for (bool throws : {true, false}) {
        auto list = showList("Scroll");
        game.pressAt({384, 900});
        nodeOf("Row2")->destroy();
        game.moveFinger({384, 700}, 0.2);
        EXPECT_NEAR(list->scrolled, 180, 1) << "the row that was pressed has gone before the pull began";
        // Asks for a glide to the end while the finger holds the list. The finger goes first and
        // the wish waits: released at rest, the list goes there; thrown, it does not.
        list->scrollToShare(1, true);
        game.moveFinger({384, 600}, 0.1);
        EXPECT_NEAR(list->scrolled, 280, 1);
        if (!throws) game.play(0.2);
        game.release();
        game.play(3);
        EXPECT_EQ(list->share() == 1, !throws) << "a throw counts more than what has come in at the end";
    }
}

TEST_F(Fingers, MoveNoListWhileInputIsOff) {
    auto list = showList("Scroll");
    auto pull = [&] {
        game.pressAt({384, 900});
        game.moveFinger({384, 600}, 0.1);
    };
    pull();
    game.release();
    ++world().inputLocks;
    game.tapAt({384, 600});
    EXPECT_GT(list->velocity, 500) << "it rolls on";
    list->scrollTo(0);
    game.play(1);
    ui::wheel({384, 600}, {0, -1});
    game.play(1);
    EXPECT_EQ(list->scrolled, 0);
    for (bool isHidden : {false, true}) {
        // Takes back the lock set above, and in the second round that of the first, so that the
        // pull itself is made with input on.
        --world().inputLocks;
        pull();
        const float before = list->scrolled;
        if (isHidden) list->node().hide();
        else ++world().inputLocks;
        game.play(0.5);
        EXPECT_EQ(list->scrolled, before) << "it is not thrown";
        list->node().show();
        game.moveFinger({384, 400});
        game.release();
        EXPECT_EQ(list->scrolled, before);
    }
}

TEST_F(Fingers, OnATouchpadMoveWhatLiesTheirWay) {
    const struct {
        const char* what;
        float below;  // units of the page below the cards
        std::vector<vec2> steps;
        double apart;  // seconds
        vec2 goes;     // the cards, the page
        vec2 at{300, 200};
    } swipes[] = {
        {"aside, in one frame", 4000, std::vector<vec2>(10, {0.2f, 0.1f}), 0, {180, 0}},
        {"down, in one frame", 4000, std::vector<vec2>(10, {0.1f, -0.2f}), 0, {0, 180}},
        {"down, straying", 4000, {{0, -0.5f}, {0.1f, -0.5f}, {0.3f, -0.1f}, {-0.2f, 0}, {0, -0.5f}}, 0.02, {0, 144}},
        {"aside soon after", 4000, {{0, -1}, {0, -1}, {1, 0}, {1, 0}}, 0.3, {180, 180}},
        {"back again", 4000, {{2, 0}, {-1, 0}}, 0.1, {90, 0}},
        {"a mouse's one wheel, with the page all in sight", 0, {{0, -1}, {0, -1}}, 0, {180, 0}},
        {"aside, below the cards", 4000, {{2, 0}}, 0, {0, 0}, {300, 900}},
        {"slanting, with the page all in sight", 0, {{0.8f, -1}}, 0, {162, 0}},
    };
    for (auto& swipe : swipes) {
        // With 0 below the cards the page has nowhere to go, and both axes move the cards: 0.8
        // aside and 1 down are 1.8 notches, at 90 units each 162.
        auto page = show(formatText(R"(<Scroll><Strip h="500"><Box w="4000" h="400"/></Strip><Box h="{0}"/></Scroll>)",
                                    swipe.below));
        for (vec2 step : swipe.steps) {
            ui::wheel(swipe.at, step);
            // The pause decides what is one swipe. At 0.02 s the stray steps keep to the first
            // direction, and 1.6 notches down give 144. At 0.3 s a step aside after one down moves
            // the cards.
            game.play(swipe.apart);
        }
        game.play(1);
        const vec2 gone{page->findBelow<Strip>()->scrolled, page->find<Scroll>()->scrolled};
        EXPECT_LT(glm::distance(gone, swipe.goes), 0.1f) << swipe.what << ": " << gone.x << ", " << gone.y;
    }
}

// The wheel sends the list off by 9 notches before the finger takes it. Neither the rest of that
// glide nor the notch turned meanwhile may move it after the release.
TEST_F(Fingers, KeepAListThatTheyHoldWhenTheWheelTurns) {
    auto list = showList("Scroll");
    ui::wheel({384, 800}, {0, -9});
    game.pressAt({384, 900});
    game.moveFinger({384, 800});
    ui::wheel({384, 800}, {0, 1});
    game.moveFinger({384, 400});
    game.play(0.2);
    const float held = list->scrolled;
    game.release();
    game.play(1);
    EXPECT_EQ(list->scrolled, held);
}

TEST_F(Fingers, SendAListThatRollsElsewhereAndItRestsThere) {
    auto list = showList("Scroll");
    // The minus makes positive notches go towards the end. 99 of them would be 8910 units, and the
    // list stops at its 2634.
    auto wheel = [](float notches) { return [=] { ui::wheel({384, 600}, {0, -notches}); }; };
    const struct {
        const char* what;
        std::function<void()> send;
        float goes, rests;  // on from where it was, or there
    } ways[] = {{"a notch of the wheel", wheel(1), 90, 0},
                {"the wheel, far beyond its end", wheel(99), 0, 4000 - 1366},
                {"the game", [&] { list->scrollTo(700, true); }, 0, 700},
                {"the game, far beyond its end", [&] { list->scrollTo(9999, true); }, 0, 4000 - 1366}};
    for (auto& way : ways) {
        list->scrollTo(0);
        game.play(1);
        game.drag({384, 900}, {384, 600}, 0.1);
        const float rests = way.goes > 0 ? list->scrolled + way.goes : way.rests;
        way.send();
        // Looks for an overshoot: the speed left from the throw must not carry the list past its
        // new goal, not even for a frame.
        float farthest = 0;
        for (int frame = 0; frame < 120; ++frame) {
            game.frames();
            farthest = std::max(farthest, list->scrolled);
        }
        EXPECT_NEAR(list->scrolled, rests, 0.1f) << way.what;
        EXPECT_NEAR(farthest, rests, 0.1f) << way.what;
    }
}

// Pages are 400 wide and rest in the middle, at (768 - 400) / 2 = 184. Each swipe starts from the
// page where the last one ended.
TEST_F(Fingers, AStripSnapsToTheNearestOrTheFlickedPage) {
    auto strip = showList("Strip", R"(snaps="true")");
    game.play(1);
    EXPECT_EQ(rectOf("Row0").x, 184);
    const struct {
        float way, seconds;
        int page;
    } swipes[] = {{100, 0.1f, 0},  {-100, 1, 0},   {-300, 1, 1}, {-100, 0.1f, 2},
                  {-300, 0.1f, 3}, {100, 0.1f, 2}, {300, 1, 1}};
    // A slow swipe goes to the nearest page: 100 of 400 falls back, 300 goes on. A flick of 0.1 s
    // turns one page even with 100 units, and no more than one with 300.
    for (auto [way, seconds, page] : swipes) {
        game.drag({384, 683}, {384 + way, 683}, seconds);
        EXPECT_EQ(strip->velocity, 0) << "else it shakes when it arrives";
        game.play(1);
        EXPECT_EQ(strip->page(), page);
        EXPECT_EQ(rectOf(formatText("Row{0}", page)).x, 184);
    }
    const struct {
        const char* what;
        std::vector<float> notches;
        int page;
    } turns[] = {{"a touchpad, straying", {0.3f, 0.3f, -0.1f, 0.3f, 0.3f, 0.3f}, 2},
                 {"a wheel", {1, 1}, 4},
                 {"a wheel, back", {-1}, 3}};
    // The touchpad's steps add up to 1.4 notches and turn one page, from 1 to 2. Two whole notches
    // turn two, on to 4.
    for (auto& [what, notches, page] : turns) {
        for (float step : notches) ui::wheel({384, 683}, {step, 0});
        game.play(1);
        EXPECT_EQ(strip->page(), page) << what;
    }
}

// The finger goes 110 units aside but 240 up, and the list must not take it for a pull. 456 units
// for 8 steps make 57 a step, so 110 right of the middle is nearly two steps past 4.
TEST_F(Fingers, ASliderKeepsItsFingerInsideAList) {
    show(R"(<Scroll name="List"><Slider name="It" w="456" most="8" step="1"/><Box h="4000"/></Scroll>)");
    game.drag({384, 40}, {494, -200});
    EXPECT_EQ(the<Slider>("It")->value, 6);
    EXPECT_EQ(the<Slides>("List")->scrolled, 0);
}

TEST_F(Fingers, TheOldTabGoesOffBeforeTheNewOneComesOn) {
    show(
        R"(<Column><Tabs><Tab name="A" text="A" shows="PageA"/><Tab name="B" text="B"/></Tabs><Box name="PageA"/></Column>)");
    std::string heard;
    // Both listeners write into one string, which shows the order of the calls as well as their
    // number. The second tap on B adds nothing: a tab that is on stays on.
    for (std::string name : {"A", "B"})
        the<Toggle>(name)->onChange.add(nodeOf(name), [&, name](bool on) { heard += name + (on ? "+" : "-"); });
    game.tap("B");
    game.tap("B");
    EXPECT_EQ(heard, "A-B+");
    EXPECT_FALSE(nodeOf("PageA")->shown());
}

TEST_F(Fingers, TheMarkOfATabGlidesAfterATapAndNeverTakesOne) {
    show(
        R"(<Tabs name="Tabs" w="760"><Tab name="A" text="A"/><Tab name="B" text="B"/><Tab name="C" text="C"/></Tabs>)");
    // Finds the mark in what is drawn: the x of the first quad that starts with its colour, or -1
    // if there is none.
    auto markAt = [&] {
        Canvas canvas;
        canvas.begin(ui::screen().pixels);
        ui::draw(canvas);
        canvas.end();
        for (const Canvas::Quad& quad : canvas.quads())
            if (quad[0].colour == styles::look("key.yellow").top.value) return std::round(quad[0].pixel.x + 1);
        return -1.f;
    };
    game.frames();
    const float home = markAt();
    EXPECT_EQ(home, rectOf("A").x);
    for (std::string name : {"C", "B", "C", "A", "B", "A", "C"}) {
        float before = markAt();
        EXPECT_TRUE(game.tap(name));
        EXPECT_TRUE(the<Toggle>(name)->on) << name << " is tapped while the mark is on its way";
        // Three tabs in 760 units are about 250 wide each, so a mark that leapt to the next one
        // would move by more than 150.
        EXPECT_NEAR(markAt(), before, 150) << "it does not jump";
    }
    game.play(0.3);
    EXPECT_EQ(markAt(), rectOf("C").x);
    the<Choice>("Tabs")->choose(0);
    game.frames();
    EXPECT_EQ(markAt(), home) << "what the game chooses is there at once";
}

// What goes unnamed matters as much: `Faded` cannot be seen, one text lies behind a panel, and
// `Deep` is scrolled out of sight. `High` is centred 683 above the middle, right on the upper
// edge, so it runs off.
TEST_F(Fingers, FlawsNameTextsThatOverlapOrLeaveTheScreen) {
    auto screen = show(R"(<Box><Text name="Under" text="Price"/><Text name="Over" text="Sold" at="20 8"/>
        <Text name="Near" text="Next line" at="0 -30"/><Text name="Faded" text="Unseen" alpha="0"/>
        <Text name="High" text="Title" at="0 683"/>
        <Text text="Behind a card" at="0 300"/><Box look="panel" w="400" h="100" at="0 300"><Text text="Card"/></Box>
        <Scroll w="200" h="300" pin="left"><Box h="3000"/><Text text="Deep"/></Scroll></Box>)");
    EXPECT_EQ(ui::flaws(*screen), (std::vector<std::string>{R"("Title" in High runs off the screen)",
                                                            R"("Sold" in Over lies on "Price" in Under)"}));
}

// `Far` lies 900 above the middle, 217 past the edge, with no list to bring it in. `Deep` lies
// 3000 down but can be scrolled to. `Word` sits at the lower edge of its key and takes no input.
TEST_F(Fingers, FlawsNameTextsWithoutRoomAndKeysOutOfReach) {
    auto screen = show(R"(<Box><Text name="Cramped" text="Geschwindigkeit" w="50"/>
        <Box name="Far" code="Touchable" w="90" h="90" at="0 900"/>
        <Box name="Torn" code="Touchable" w="90" h="90" at="0 300"><Text text="Word" at="0 -50" takesInput="false"/></Box>
        <Scroll w="200" pin="left"><Box h="3000"/><Box name="Deep" code="Touchable" h="90"/></Scroll></Box>)");
    EXPECT_EQ(ui::flaws(*screen), (std::vector<std::string>{R"("Geschwindigkeit" in Cramped has no room)",
                                                            R"("Word" on the key Torn does not answer as that key)",
                                                            "a key in Far is out of reach"}));
}
