/*
 * Checks when a tap is dropped because it was probably meant for what lay there before. A test
 * taps, lets something open, close or move under the finger, taps again after a set pause and
 * distance, and counts in `heard` what got through. Plain keys are guarded for a short time near
 * the first tap, those with `LosesSecondTap` for longer and by more rules. Strings of `x` and `.`
 * note taps one by one as heard or lost. Earlier taps have an effect on later ones, so the loops
 * pause between cases to let them be forgotten.
 */
#include "engine/ui/second_tap.h"
#include "support/screen_test.h"

class SecondTap : public ScreenTest {
protected:
    // Order 1 puts this screen above those shown without an order. `Late` fills `Page`, and `Page`
    // the screen, so hiding `Page` makes the whole screen step aside.
    static constexpr const char* late = R"(<Box order="1"><Box name="Page" w="*" h="*">
        <Box name="Late" code="Touchable" w="*" h="*"/></Box></Box>)";
    static constexpr vec2 spot{384, 683};

    Ref<Node> showLate() {
        auto screen = show(late);
        the<Touchable>("Late")->onTap.add(nodeOf("Late"), [this] { ++heard; });
        return screen;
    }
    // `between` runs right after the first tap and before the pause, so `gap` is also the age of
    // whatever it brings up.
    void tapTwice(double gap, vec2 second = spot, const std::function<void()>& between = {}) {
        heard = 0;
        game.tapAt(spot);
        if (between) between();
        game.play(gap);
        game.tapAt(second);
    }
    /// Six taps, every second one so many units aside.
    void tapToAndFro(float way, double pace) {
        heard = 0;
        for (float aside : {0.f, way, 0.f, way, 0.f, way}) {
            game.tapAt(spot + vec2(aside, 0));
            // The press and the lift take a frame each. Both are taken off, so that `pace` is the
            // time from one press to the next.
            game.play(pace - 2 * World::frameLength);
        }
    }
    int heard = 0;
};

// Both time and place count. 0.45 s later and 20 units off on both axes, about 28 in all, the tap
// is still lost; after 0.55 s, or 60 units aside, it is heard.
TEST_F(SecondTap, IsLostOnWhatHasOpenedSinceTheFirst) {
    const struct {
        double gap;
        vec2 second;
        int heard;
    } cases[] = {{0.35, spot, 0}, {0.45, spot + vec2(20), 0}, {0.55, spot, 1}, {0.35, spot + vec2(60, 0), 1}};
    show(R"(<Box name="Key" code="Touchable" w="*" h="*"/>)");
    for (auto& each : cases) {
        SCOPED_TRACE(each.gap);
        Ref<Node> popup;
        logs::Capture log;
        tapTwice(each.gap, each.second, [&] { popup = showLate(); });
        EXPECT_EQ(heard, each.heard);
        EXPECT_EQ(log.text, each.heard ? "" : "Late loses a second tap: another screen lies there since the first\n");
        // 0.3 s would be too soon after a first tap, but a lost tap does not start the wait again.
        game.play(0.3);
        game.tapAt(each.second);
        EXPECT_EQ(heard, each.heard + 1) << "a lost tap keeps the next one out no longer";
        popup->destroy();
        game.play(1);
    }
}

// With `unasked`, the first tap in the old place is lost even after a calm 0.7 s, and the next
// ones pay. 60 units aside nothing is lost.
TEST_F(SecondTap, IsLostAlsoIfItIsCalmOnAPriceThatNobodyAskedFor) {
    const struct {
        const char* settings;
        float aside;
        std::string paid;  // x: heard; the taps after the one that opens it
        bool waitsHidden = false;
    } cases[] = {{"", 0, "xxx"},
                 {R"(unasked="true")", 0, ".xx"},
                 {R"(unasked="true")", 60, "xxx"},
                 {R"(unasked="true")", 0, ".xx", true}};
    show(R"(<Box name="Key" code="Touchable" w="*" h="*"/>)");
    for (auto& each : cases) {
        SCOPED_TRACE(std::string(each.settings) + " " + std::to_string(each.aside));
        if (!each.waitsHidden) game.tapAt(spot);
        auto offer =
            show(std::string(R"(<Box order="1"><Box name="Buy" code="Touchable LosesSecondTap" w="*" h="*" )") +
                 each.settings + "/></Box>");
        // The price was built two seconds before the tap but is shown after it. Its showing
        // counts, not its making.
        if (each.waitsHidden) {
            nodeOf("Buy")->hide();
            game.play(2);
            game.tapAt(spot);
            nodeOf("Buy")->show();
        }
        the<Touchable>("Buy")->onTap.add(nodeOf("Buy"), [this] { ++heard; });
        std::string paid;
        while (paid.size() < each.paid.size()) {
            game.play(0.7);
            heard = 0;
            game.tapAt(spot + vec2(each.aside, 0));
            paid += heard ? 'x' : '.';
        }
        EXPECT_EQ(paid, each.paid);
        offer->destroy();
        game.play(4);
    }
}

// The finger lifts 60 units away from where the next tap lands, but it came down right there.
TEST_F(SecondTap, IsLostAlsoIfThePriceThatLayThereHadIgnoredTheFirst) {
    show(R"(<Box name="Buy" code="Touchable LosesSecondTap" w="*" h="*"/>)");
    game.drag(spot, spot + vec2(60, 0), 0.1f);
    showLate();
    game.play(0.2);
    game.tapAt(spot);
    EXPECT_EQ(heard, 0);
}

// `Late` is there from the start and merely gets uncovered. A key or a panel had hidden it, so the
// second tap is lost. Under a faded panel or a bare touch area it could be seen, and one of the
// two taps gets through.
TEST_F(SecondTap, IsLostOnWhatHasComeToLightUnlessItWasSeenBefore) {
    const struct {
        const char* above;
        int heard;
    } cases[] = {{R"(<Box order="2"><Box code="Touchable" w="*" h="*"/></Box>)", 0},
                 {R"(<Box order="2"><Box look="panel" w="*" h="*"/></Box>)", 0},
                 {R"(<Box order="2"><Box look="panel" alpha="0" w="*" h="*"/></Box>)", 1},
                 {R"(<TouchArea order="2"/>)", 1}};
    showLate();
    for (auto& [above, expected] : cases) {
        SCOPED_TRACE(above);
        auto popup = show(above);
        tapTwice(0.45, spot, [&] { popup->destroy(); });
        EXPECT_EQ(heard, expected);
        game.play(1);
    }
}

TEST_F(SecondTap, IsLostOnAScreenThatHadSteppedAside) {
    show(R"(<Box><Box name="Key" code="Touchable" w="*" h="*"/></Box>)");
    showLate();
    nodeOf("Page")->hide();
    tapTwice(0.45, spot, [&] { nodeOf("Page")->show(); });
    EXPECT_EQ(heard, 0);
}

// Both tabs are as wide as the screen, so scrolling by 768 puts `Tab1` right where `Tab0` was
// tapped.
TEST_F(SecondTap, IsLostOnTheNeighbourThatAListHasSlidUnderTheFinger) {
    auto list = show(R"(<Strip gap="0"><Box name="Tab0" code="Touchable" w="768" h="*"/>
        <Box name="Tab1" code="Touchable" w="768" h="*"/></Strip>)")
                    ->find<Slides>();
    the<Touchable>("Tab1")->onTap.add(nodeOf("Tab1"), [this] { ++heard; });
    tapTwice(0.45, spot, [&] { list->scrollTo(768, true); });
    EXPECT_EQ(heard, 0);
    game.play(1);
    list->scrollTo(0);
    game.play(1);
    // Here the first row goes away and `Tab1` takes its place with the list at 0. It is a new key
    // under the finger again, but this time the tap counts.
    tapTwice(0.45, spot, [&] {
        nodeOf("Tab0")->hide();
        list->scrollTo(0);
    });
    EXPECT_EQ(heard, 1) << "a row that was claimed makes room for the next";
}

// The guard sits on `Late` and covers the key inside it. Each hand first taps on the key that has
// just come up, then, after a second's rest, on the same key again, where every payment calls
// `startAnew` and so begins the guard afresh.
TEST_F(SecondTap, AndAllThatFollowInHasteAreLostOnWhatMayCostSomething) {
    const struct {
        double pace, pressed;  // seconds; the pace from press to press
        float slide;
        std::string onNewKey, onOldKey;  // x: heard, and paid; the first tap brings the new key up
    } hands[] = {{0.12, 0.05, 0, "......", "x......"},  {0.2, 0.1, 12, "......", "x......"},
                 {0.3, 0.1, 40, "......", "x......"},   {0.45, 0.1, 0, "......x", "x......x"},
                 {0.45, 0.35, 40, "......", "x......"}, {0.5, 0.1, 0, ".x.x.x", "x.x.x.x"},
                 {0.5, 0.4, 12, ".x.x.x", "x.x.x.x"},   {0.65, 0.1, 0, "xxxxxx", "xxxxxxx"},
                 {0.65, 0.4, 12, ".x.x.x", "x.x.x.x"},  {0.75, 0.4, 0, "xxxxxx", "xxxxxxx"}};
    show(R"(<Box><Box name="First" code="Touchable" w="*" h="*"/>
        <Box name="Late" code="LosesSecondTap" w="*" h="*" hidden="true">
          <Box name="Key" code="Touchable" w="*" h="*"/></Box></Box>)");
    the<Touchable>("First")->onTap.add(nodeOf("First"), [this] { nodeOf("Late")->show(); });
    the<Touchable>("Key")->onTap.add(nodeOf("Key"), [this] {
        ++heard;
        the<LosesSecondTap>("Late")->startAnew();
    });
    // At a pace of 0.45 s the sixth tap comes 2.7 s after the one that opened the key and is still
    // lost; the seventh, after 3.15 s, is heard. At 0.5 s a lost tap lets the next one through,
    // which gives `.x.x.x`.
    for (auto& hand : hands) {
        SCOPED_TRACE(formatText("{0} s, each {1} s long, over {2} units", hand.pace, hand.pressed, hand.slide));
        auto tap = [&] {
            heard = 0;
            game.pressAt(spot);
            game.moveFinger(spot + vec2(hand.slide, 0), hand.pressed);
            game.release();
            // Takes off the time held down and the frames of press and lift. A longer press thus
            // shortens the pause and leaves the pace as it is.
            game.play(hand.pace - hand.pressed - 2 * World::frameLength);
            return heard ? 'x' : '.';
        };
        auto expect = [&](const std::string& expected) {
            std::string taps;
            while (taps.size() < expected.size()) taps += tap();
            EXPECT_EQ(taps, expected);
            game.play(1);
        };
        nodeOf("Late")->hide();
        // Lands on `First` and brings the key up, so its result is not part of the strings.
        tap();
        expect(hand.onNewKey);
        expect(hand.onOldKey);
    }
    heard = 0;
    // The taps are 600 units apart, yet distance does not clear them on one and the same key: the
    // first of four is heard.
    for (float side : {-1, 1, -1, 1}) {
        game.tapAt(spot + vec2(300 * side, 0));
        game.play(0.15);
    }
    EXPECT_EQ(heard, 1) << "two thumbs on one wide key";
}

TEST_F(SecondTap, IsLostAlsoIfOneWentAstrayInBetweenAndClosedWhatThePaymentHadShown) {
    const std::string key = R"(<Box name="Key" code="Touchable LosesSecondTap" w="*" h="*"/>)",
                      thanks = R"(<Box name="Thanks" layer="1" code="Touchable" w="*" h="*"/>)";
    const struct {
        float way;
        double pace;
        int paid;
    } hands[] = {{60, 0.15, 1}, {60, 0.42, 1}, {105, 0.3, 1}, {105, 0.42, 1}, {60, 0.6, 3}};
    // Runs with the thanks on a screen of their own and as a layer over the key. If every tap
    // counts, the odd ones pay and the even ones, set aside by `way`, close the thanks: three
    // payments, as at 0.6 s. A hastier hand pays once.
    for (bool ownScreen : {true, false}) {
        auto shop = show("<Box>" + key + (ownScreen ? "" : thanks) + "</Box>");
        Ref<Node> above;
        if (ownScreen) above = show(R"(<Box order="1">)" + thanks + "</Box>");
        nodeOf("Thanks")->hide();
        the<Touchable>("Thanks")->onTap.add(nodeOf("Thanks"), [this] { nodeOf("Thanks")->hide(); });
        the<Touchable>("Key")->onTap.add(nodeOf("Key"), [this] {
            ++heard;
            the<LosesSecondTap>("Key")->startAnew();
            nodeOf("Thanks")->show();
        });
        for (auto& hand : hands) {
            SCOPED_TRACE(formatText("{0} units, {1} s, own screen: {2}", hand.way, hand.pace, ownScreen));
            tapToAndFro(hand.way, hand.pace);
            EXPECT_EQ(heard, hand.paid);
            // The tap that should have closed the thanks may have been lost, and the next hand has
            // to find the key free.
            nodeOf("Thanks")->hide();
            game.play(1);
        }
        shop->destroy();
        if (above) above->destroy();
        game.frames(2);
    }
}

// The pause from lift to press counts here, not the pace. Held for 0.6 s at a pace of 1.4 s, it is
// 0.8 s and the taps are lost; at 1.3 s with 0.1 s held it is 1.2 s and they are heard. At 1 s the
// price stays deaf for three taps and hears the fourth.
TEST_F(SecondTap, AndAllThatCalmlyFollowAreLostOnAPriceThatLayBelowWhatTheFirstHasClosed) {
    const struct {
        double pace, pressed;
        float aside;
        std::string keyAbove, paid;  // x: heard; the taps after the one that closes
    } hands[] = {{0.55, 0.1, 0, "", "....."},
                 {0.8, 0.1, 30, "", "..."},
                 {1, 0.1, 0, "", "...x"},
                 {1.4, 0.6, 10, "", ".."},
                 {1.3, 0.1, 0, "", "xxx"},
                 {0.8, 0.1, 60, "", "xxx"},
                 {0.8, 0.1, 0, "HearsEveryTap", "xxx"}};
    show(R"(<Box><Box name="Key" code="Touchable LosesSecondTap" w="*" h="*"/></Box>)");
    the<Touchable>("Key")->onTap.add(nodeOf("Key"), [this] { ++heard; });
    for (auto& hand : hands) {
        SCOPED_TRACE(formatText("{0} s, each {1} s long, {2} units aside", hand.pace, hand.pressed, hand.aside));
        auto popup =
            show(R"(<Box order="1"><Box name="Ok" code="Touchable )" + hand.keyAbove + R"(" w="*" h="*"/></Box>)");
        the<Touchable>("Ok")->onTap.add(nodeOf("Ok"), [popup] { popup->destroy(); });
        std::string paid;
        // `aside` flips between 0 and `hand.aside`. The loop makes one tap more than `hand.paid`
        // has letters, for the one that closes the popup.
        for (float aside = 0; paid.size() <= hand.paid.size(); aside = hand.aside - aside) {
            heard = 0;
            game.pressAt(spot + vec2(aside, 0));
            game.play(hand.pressed);
            game.release();
            game.play(hand.pace - hand.pressed - 2 * World::frameLength);
            paid += heard ? 'x' : '.';
        }
        EXPECT_EQ(paid, "." + hand.paid);
        game.play(4);
    }
}

// The first tap only fades the popup, which goes for good before the third. The four taps after
// that fall where the price lies, alternating by 50 units, and are lost as well.
TEST_F(SecondTap, IsLostIfTheHandStrayedToAndFroWhileThePopupAboveWasClosing) {
    show(R"(<Box><Box name="Key" code="Touchable LosesSecondTap" w="*" h="*"/></Box>)");
    the<Touchable>("Key")->onTap.add(nodeOf("Key"), [this] { ++heard; });
    auto popup = show(R"(<Box name="Popup" order="1"><Box name="Ok" code="Touchable" w="*" h="*"/></Box>)");
    the<Touchable>("Ok")->onTap.add(nodeOf("Ok"), [this] { the<Widget>("Popup")->alpha = 0; });
    for (int tap = 0; tap < 6; ++tap) {
        if (tap == 2) popup->destroy();
        game.tapAt(spot + vec2(tap % 2 ? 50 : 0, 0));
        game.play(0.28);
    }
    EXPECT_EQ(heard, 0);
}

// The first tap closes the popup, the second is lost on the price, and the third decides. In the
// same place it is lost, too; 100 units aside it counts as aimed anew. With `costsLater` one lost
// tap is enough.
TEST_F(SecondTap, IsHeardIfTheHandHasAimedAnewAtTheSameKeyOrItCostsNothingYet) {
    const struct {
        std::string settings;
        float aside;
        std::string heard;
    } cases[] = {{"", 0, "..."}, {"", 100, "..x"}, {R"( costsLater="true")", 0, "..x"}};
    for (auto& each : cases) {
        SCOPED_TRACE(each.settings + " " + std::to_string(each.aside));
        auto page = show("<Box><Box name=\"Key\" code=\"Touchable LosesSecondTap\"" + each.settings +
                         " w=\"*\" h=\"*\"/></Box>");
        the<Touchable>("Key")->onTap.add(nodeOf("Key"), [this] { ++heard; });
        auto popup = show(R"(<Box order="1"><Box name="Ok" code="Touchable" w="*" h="*"/></Box>)");
        the<Touchable>("Ok")->onTap.add(nodeOf("Ok"), [popup] { popup->destroy(); });
        std::string taps;
        for (float aside : {0.f, 0.f, each.aside}) {
            heard = 0;
            game.tapAt(spot + vec2(aside, 0));
            game.play(0.6);
            taps += heard ? 'x' : '.';
        }
        EXPECT_EQ(taps, each.heard);
        page->destroy();
        game.play(4);
    }
}

// `startAnew` is given the key that was sold, or null. If the same key is tapped again, one tap is
// lost and the others pay. With null, another key, or a page that was hidden in between, all four
// are lost.
TEST_F(SecondTap, IsTheOnlyOneOfManyCalmOnesThatIsLostWhereTheSameIsSoldAgain) {
    const struct {
        const char* how;
        bool samePrice, goes, comesUpLate;
        std::string key, paid;  // x: heard; the calm taps after the one that closes what lay over the price
    } cases[] = {{"the same again", true, false, false, "Key", ".xxx"},
                 {"at another price", false, false, false, "Key", "...."},
                 {"after the page was left", true, true, false, "Key", "...."},
                 {"that comes up as the window closes", true, true, true, "Key", "...."},
                 {"beside it", true, false, false, "Other", "...."}};
    for (auto& each : cases) {
        SCOPED_TRACE(each.how);
        auto shop = show(R"(<Box><Row name="Prices" code="LosesSecondTap" w="*" h="*" gap="0">
            <Box name="Key" code="Touchable" w="*" h="*"/><Box name="Other" code="Touchable" w="*" h="*"/></Row></Box>)");
        for (std::string key : {"Key", "Other"}) the<Touchable>(key)->onTap.add(nodeOf(key), [this] { ++heard; });
        the<LosesSecondTap>("Prices")->startAnew(each.samePrice ? nodeOf("Key") : nullptr);
        if (each.goes) nodeOf("Prices")->hide();
        game.play(4);
        // The page is back before the popup opens, or with `comesUpLate` stays hidden until the
        // popup's key shows it.
        nodeOf("Prices")->show(!each.comesUpLate);
        auto popup = show(R"(<Box order="1"><Box name="Ok" code="Touchable" w="*" h="*"/></Box>)");
        the<Touchable>("Ok")->onTap.add(nodeOf("Ok"), [popup, this] {
            popup->destroy();
            nodeOf("Prices")->show();
        });
        std::string paid;
        for (size_t tap = 0; tap <= each.paid.size(); ++tap) {
            heard = 0;
            game.tapAt(spot + vec2(each.key == "Key" ? -200 : 200, 0));
            game.play(0.6);
            paid += heard ? 'x' : '.';
        }
        EXPECT_EQ(paid, "." + each.paid);
        shop->destroy();
        game.play(4);
    }
}

// The two keys take turns in the same place. If all six taps count, the even ones melt, three in
// all. 120 units at 0.36 s is still haste, 105 at 0.42 s is a new aim, and at 0.6 s even 45 will
// do.
TEST_F(SecondTap, IsLostIfItWentAstrayButNotOnAnotherKeyThatABriskHandAimedAt) {
    show(R"(<Box><Box name="Part" code="Touchable" w="*" h="*"/>
        <Box name="Melt" code="Touchable LosesSecondTap" w="*" h="*" hidden="true"/></Box>)");
    auto offer = [this](bool melt) {
        nodeOf("Melt")->show(melt);
        nodeOf("Part")->show(!melt);
    };
    the<Touchable>("Part")->onTap.add(nodeOf("Part"), [offer] { offer(true); });
    the<Touchable>("Melt")->onTap.add(nodeOf("Melt"), [this, offer] {
        ++heard;
        offer(false);
    });
    const struct {
        float way;
        double pace;
        int melted;
    } hands[] = {{45, 0.18, 0}, {120, 0.36, 0}, {105, 0.42, 3}, {45, 0.6, 3}};
    for (auto& hand : hands) {
        SCOPED_TRACE(formatText("{0} units, {1} s", hand.way, hand.pace));
        tapToAndFro(hand.way, hand.pace);
        EXPECT_EQ(heard, hand.melted);
        // If the last tap was lost, `Melt` is still up, but each hand has to begin with `Part`.
        offer(false);
        game.play(1);
    }
}

TEST_F(SecondTap, IsLostAlsoIfANudgeOfTheListCameBetweenThoughThatIsNoTap) {
    // 25 units are too far for a tap on a long list, but enough to scroll it a little.
    auto nudge = [&](float down) {
        game.pressAt(spot);
        game.moveFinger(spot + vec2(0, down));
        game.play(0.12);
        game.release();
        game.play(0.15);
    };
    show(R"(<Box name="First" code="Touchable" w="*" h="*"/>)");
    game.tapAt(spot);
    // `Upper` ends at 685, 2 units below `spot`, so a scroll by a few units puts `Lower` under the
    // finger, and a nudge back brings `Upper` there again.
    show(R"(<Scroll order="1" gap="0"><Box name="Upper" code="Touchable LosesSecondTap" h="685"/>
        <Box name="Lower" code="Touchable LosesSecondTap" h="4000"/></Scroll>)");
    for (std::string key : {"Upper", "Lower"}) the<Touchable>(key)->onTap.add(nodeOf(key), [this] { ++heard; });
    game.play(0.15);
    nudge(-25);
    game.tapAt(spot);
    EXPECT_EQ(heard, 0) << "hammering";
    game.play(1);
    nudge(25);
    game.tapAt(spot);
    EXPECT_EQ(heard, 1) << "calmly chosen";
}

// A tap this soon after the first would be lost. A pull must not suffer from that: it throws the
// list with its speed.
TEST_F(SecondTap, TakesNoSpeedFromAPullThatFollowsAtOnce) {
    show(R"(<Box name="Key" code="Touchable" w="*" h="*"/>)");
    game.tapAt(spot);
    auto list = show(R"(<Scroll order="1"><Box code="Touchable" h="4000"/></Scroll>)")->find<Slides>();
    game.play(0.15);
    game.drag(spot, spot - vec2(0, 300), 0.1f);
    EXPECT_GT(list->velocity, 500);
}

TEST_F(SecondTap, CountsOnAllThatWasThereHoweverFast) {
    showLate();
    // With a Touchable of its own, `Page` takes the first tap in the same screen while `Late` is
    // hidden. That is why `Late` may be tapped 0.1 s later, unlike a page that was away as a
    // whole.
    nodeOf("Page")->add<Touchable>();
    nodeOf("Late")->hide();
    tapTwice(0.1, spot, [&] { nodeOf("Late")->show(); });
    EXPECT_EQ(heard, 1) << "a key that moves under the finger within its screen";
    // The panel lies at the top and does not cover `spot`. `heard` is not set back, so eight taps
    // on top of the 1 make 9.
    for (int tap = 0; tap < 8; ++tap) {
        auto popup = show(R"(<Box order="2"><Box look="panel" w="100" h="100" pin="top"/></Box>)");
        game.tapAt(spot);
        popup->destroy();
        game.frames(3);
    }
    EXPECT_EQ(heard, 9) << "a key over which something else comes and goes";
}

// The key ends 50 units from its middle, so the tap at 65 misses it. The second is 35 units from
// the first and 0.3 s later, but the key was already in sight to aim at.
TEST_F(SecondTap, CountsOnASmallKeyThatTheFirstHasMissed) {
    show(R"(<Box name="Ground" code="Touchable" w="*" h="*"/>)");
    show(R"(<Box order="1"><Box name="Key" code="Touchable" w="100" h="100"/></Box>)");
    the<Touchable>("Key")->onTap.add(nodeOf("Key"), [this] { ++heard; });
    game.tapAt(spot + vec2(65, 0));
    EXPECT_EQ(heard, 0);
    game.play(0.3);
    game.tapAt(spot + vec2(30, 0));
    EXPECT_EQ(heard, 1);
}

// No pause is left between the tap, the new screen and the next tap; `HearsEveryTap` lets it
// through all the same.
TEST_F(SecondTap, CountsOnWhatIsTappedThrough) {
    show(R"(<Box name="Key" code="Touchable" w="*" h="*"/>)");
    game.tapAt(spot);
    show(R"(<Box name="Next" order="1" code="Touchable HearsEveryTap" w="*" h="*"/>)");
    the<Touchable>("Next")->onTap.add(nodeOf("Next"), [this] { ++heard; });
    game.tapAt(spot);
    EXPECT_EQ(heard, 1);
}

// The guard drops taps, not drags: the list moves although it opened right under the finger.
TEST_F(SecondTap, StillMovesAListThatHasOpened) {
    show(R"(<Box name="Key" code="Touchable" w="*" h="*"/>)");
    game.tapAt(spot);
    show(R"(<Scroll name="List" order="1"><Box h="4000" code="Touchable"/></Scroll>)");
    game.drag(spot, spot - vec2(0, 300));
    EXPECT_GT(the<Slides>("List")->scrolled, 200);
}
