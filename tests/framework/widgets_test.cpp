/*
 * Builds small screens from markup and checks the widgets on them by their visible results:
 * positions, draw orders, words, colours and whether input is taken. `show` puts the markup up,
 * `the` and `nodeOf` find its parts by name, and `game` moves time on or touches the screen. Many
 * steps depend on the time already played in the same test, so a changed wait shifts the checks
 * after it. Some tests also set wider state, such as the screen's size or the clock's scale.
 */
#include "config/platform_config.h"
#include "core/events.h"
#include "engine/core/missing.h"
#include "engine/space/space.h"
#include "framework/widgets/canvas_group.h"
#include "framework/widgets/effects.h"
#include "framework/widgets/fitting.h"
#include "framework/widgets/movers.h"
#include "framework/widgets/numbers.h"
#include "framework/widgets/operation_control.h"
#include "framework/widgets/relays.h"
#include "framework/widgets/timed_particles.h"
#include "framework/widgets/tip_message.h"
#include "framework/widgets/ui_layer.h"
#include "support/near.h"
#include "support/screen_check.h"
#include "support/screen_test.h"

using Widgets = ScreenTest;

TEST_F(Widgets, TheTopBarStaysRaisedUntilTheLastPopupLetsGo) {
    show(
        R"(<Box order="2"><Box name="Bar" code="ZubUiLayer Touchable" GroupId="TopCenter" OffsetLayer="1" w="99" h="99"/></Box>)");
    show(R"(<TouchArea order="10"/>)");
    // The touch area at order 10 covers the bar at order 2 and takes the tap.
    EXPECT_FALSE(game.tap("Bar"));
    RaisedLayer first;
    first.raise();
    {
        RaisedLayer second;
        second.raise();
        // Lowering twice must count once: `second` still holds the bar up, at 90 plus the 1 of
        // OffsetLayer. Only the end of the block, where `second` dies, brings it back to 2.
        first.lower();
        first.lower();
        EXPECT_EQ(the("Bar")->drawOrder(), 91);
        EXPECT_TRUE(game.tap("Bar"));
    }
    EXPECT_EQ(the("Bar")->drawOrder(), 2);
    // Lowering a group nobody raised must not push the shared count below 0.
    ZubUiLayer::SetAsLowLayerByGroup("Unknown");
    EXPECT_EQ(*ZubUiLayer::AsTopCount, 0);
}

TEST_F(Widgets, ALayerRaisedBeforeItsFirstFrameFindsHome) {
    game.addFile("Early.xml", R"(<Box name="Bar" code="ZubUiLayer" UnqueId="Kings" order="3"/>)");
    createTemplate("Early");
    // No frame has run since the template was made, so the layer must know its own order of 3
    // before it is raised, or lowering would not lead back there.
    ZubUiLayer::SetAsTopLayerById("Kings", 90);
    game.frames(2);
    ZubUiLayer::SetAsLowLayerById("Kings");
    EXPECT_EQ(the("Bar")->drawOrder(), 3);
}

TEST_F(Widgets, GroupsLoseInputAtOnceAndGetItBackOnArrival) {
    show(R"(<Box><Box name="Top" code="ZubCanvasGroup" SelfName="Top" HidePos="0 240"/>
                 <Box name="Low" code="ZubCanvasGroup" SelfName="Low" HidePos="0 -240"/></Box>)");
    // Input goes at the start of a slide out. On the way in it returns on arrival: still off after
    // 0.1 of the 0.2 seconds, on after 0.3.
    ZubEvents::MoveCanvasAc("AllCanvas", false, 0.2f);
    EXPECT_FALSE(the("Low")->takesInput);
    game.play(0.3);
    // Within a list, "AllCanvas" does not stand for all groups: Low stays at its hidden -240.
    ZubEvents::MoveListCanvasAc({"Top", "AllCanvas"}, true, 0.2f);
    game.play(0.1);
    EXPECT_FALSE(the("Top")->takesInput);
    game.play(0.2);
    EXPECT_TRUE(the("Top")->takesInput);
    EXPECT_EQ(nodeOf("Top")->position.y, 0);
    EXPECT_EQ(nodeOf("Low")->position.y, -240);

    ZubEvents::SetListCanvasAlphaAc({"Top"}, true, 0.5f, 0.2f);
    // Overrides the fade just begun for Top. Neither the rest of that fade nor a later slide in
    // may give input back to a group switched off this way.
    ZubEvents::SetCanvasAlphaAc("AllCanvas", false, 0, 0);
    EXPECT_EQ(the("Top")->alpha, 0);
    game.play(0.5);
    EXPECT_FALSE(the("Top")->takesInput) << "the cancelled fade gives no input back";
    ZubEvents::MoveCanvasAc("AllCanvas", true, 0.2f);
    game.play(0.5);
    EXPECT_FALSE(the("Top")->takesInput) << "nor does a slide, to what was switched off";
}

TEST_F(Widgets, ATipWrapsOnTheScreenRisesAndGoes) {
    ZubTipMessage::Show("This is a very long message, far wider than any phone that was ever made.", "Gem");
    auto tip = world().root().findBelow<ZubTipMessage>();
    game.play(0.35);
    EXPECT_TRUE(ui::isVisible("Gem"));
    EXPECT_FALSE(ui::isVisible("Gold"));
    EXPECT_GT(rectOf("BgRectTrans").x, 0);
    // Lines count from 0, so the last letter stands on the second line.
    EXPECT_EQ(tip->TipText->placedLetters().back().line, 1);
    EXPECT_EQ(tip->BgCanvas->alpha, 1);
    // Brings the time to 1.45 seconds, when the tip has risen to 400; at 1.55 it has destroyed
    // itself and the reference is empty.
    game.play(1.1);
    EXPECT_NEAR(ui::placeOf(&tip->BgCanvas->node()).y, 400, 1);
    game.play(0.1);
    EXPECT_FALSE(tip);
}

TEST_F(Widgets, TheSurfaceTellsBeforeItsOwnStateChanges) {
    logs::Capture quiet;
    auto surface = show(R"(<TouchArea code="GameOperationControl" StatePress="down" StateNormal="up|up">
        <Image name="StateImage[0]"/><Image name="StateImage[1]"/></TouchArea>)")
                       ->find<GameOperationControl>();
    std::string heard;
    // Each entry holds the value passed to the listener, then the state the surface reports at
    // that moment.
    surface->OnPressEvent.add(surface.get(), [&](bool down, auto&) {
        heard += formatText("p{0}{1} ", int(down), int(surface->PressState()));
    });
    surface->OnDragEvent.add(surface.get(),
                             [&](int step, auto&) { heard += formatText("d{0}{1} ", step, surface->DragState()); });
    game.pressAt({100, 100});
    // StatePress names one sprite for two images, so the second is left without any.
    EXPECT_EQ(surface->StateImage[0]->sprite + "," + surface->StateImage[1]->sprite, "down,");
    game.moveFinger({200, 100});
    game.release();
    // The state lags one behind: the press reports 1 while the state is 0, the drag's steps 0, 1,
    // 2 meet -1, 0, 1, and the release reports 0 while it is still 1.
    EXPECT_EQ(heard, "p10 d0-1 d10 d21 p01 ");
}

TEST_F(Widgets, ATapFindsTheObjectInSpace) {
    show(R"(<node><Camera at="0 0 -10"/><BoxCollider name="Car" code="GameTappedHandler"/></node>)");
    // The middle of a 768 by 1366 screen looks straight at the collider in front of the camera; a
    // point near the corner meets nothing.
    EXPECT_EQ(GameTappedHandler::at({384, 683}).get(), the<GameTappedHandler>("Car").get());
    EXPECT_FALSE(GameTappedHandler::at({10, 10}));
}

TEST_F(Widgets, AWheelAlwaysEndsOnItsDigit) {
    auto wheel = show("<Box><Digit/></Box>")->findBelow<ComNumberScroll>();
    // Collects the words of texts within 20 of the middle, so a wheel resting between digits would
    // give an empty string.
    auto shown = [&] {
        game.frames();
        std::string digits;
        for (auto& text : wheel->node().findAll<Text>())
            if (std::abs(ui::placeOf(&text->node()).y) < 20) digits += text->words();
        return digits;
    };
    wheel->InitNumber(7);
    EXPECT_EQ(shown(), "7");
    for (int digit : {3, 9, 0}) {
        wheel->SetFinalNumber(digit, 1);
        game.play(1.1);
        // The wheel rests at 3000 plus 100 per digit: 3 ends at 3300, 9 at 3900 and 0 at 3000.
        EXPECT_FLOAT_EQ(wheel->GroupRoot->position.y, 3000 + 100 * digit);
        EXPECT_EQ(shown(), std::to_string(digit));
    }
    wheel->InitNumber(4);
    EXPECT_EQ(shown(), "4");
}

TEST_F(Widgets, BarsAndClocksShowTheirNumbers) {
    show(R"(<Column><ProgressBar name="Bar"/><Text name="CountDownText" code="GameCountDown"/></Column>)");
    // Values are held between 0 and 1 and rounded, so 0.456 reads 46%, and NAN counts as 0.
    for (auto [value, text] : {std::pair{1.7f, "100%"}, {-0.2f, "0%"}, {0.456f, "46%"}, {NAN, "0%"}}) {
        the<GameProgressBar>("Bar")->SetProgress(value);
        EXPECT_EQ(game.text("Bar"), text);
    }
    // Hours are dropped: 3900 seconds are 65 minutes and read 05:00. Fractions are cut, not
    // rounded, and negative times read as zero.
    for (auto [seconds, text] : {std::pair{65.f, "01:05"}, {3900, "05:00"}, {59.6f, "00:59"}, {-3, "00:00"}}) {
        the<GameCountDown>("CountDownText")->SetCountDown(seconds);
        EXPECT_EQ(game.text("CountDownText"), text);
    }
}

TEST_F(Widgets, ACountGoesOnFromItsLastTarget) {
    auto count = show(R"(<Text name="It" code="TextAnim"/>)")->find<TextAnim>();
    count->PlayTextAnim(100, 1, "{0:F0}");
    game.play(0.2);
    // A target this close to the last one does not restart the count, which stays at 36. That is
    // the value of a run that slows down, after 0.2 of its second: 100 * (1 - 0.8 * 0.8).
    count->PlayTextAnim(100.03f, 1, "{0:F0}");
    EXPECT_EQ(game.text("It"), "36");
    // A new target makes the count jump to the old one, 100, and go on from there rather than from
    // the 36 on show.
    count->PlayTextAnim(200, 1, "{0:F0}");
    EXPECT_EQ(game.text("It"), "100");
    // Setting a text ends the running count, which would otherwise overwrite the word during the
    // next second.
    count->SetText("sold");
    game.play(1);
    EXPECT_EQ(game.text("It"), "sold");
    count->PlayTextAnim(50, 1);
    game.play(1.1);
    EXPECT_EQ(game.text("It"), "50");
}

TEST_F(Widgets, AFloatingNumberLastsASecondAndAToggleStaysQuiet) {
    show(R"(<Box name="It" code="Toggle ComToggle"><Box name="OnUi"/></Box>)");
    // The listener fails the test if it is called: SetOnOff must switch the toggle without
    // announcing it.
    the<Toggle>("It")->onChange.add(nodeOf("It"), [](bool) { ADD_FAILURE(); });
    EXPECT_FALSE(nodeOf("OnUi")->shown());
    the<ComToggle>("It")->SetOnOff(true);
    EXPECT_TRUE(nodeOf("OnUi")->shown() && the<Toggle>("It")->on);

    auto number = ComReducingAnim::Create(nodeOf("It"));
    game.play(0.9);
    EXPECT_TRUE(number);
    game.play(0.2);
    EXPECT_FALSE(number);
}

TEST_F(Widgets, AFloatingNumberStaysOnTheScreenAndOffTheBars) {
    vec2 half = ui::screen().size / 2.f;
    for (vec2 corner : {half, -half, vec2(half.x, -half.y)}) {
        auto number = ComReducingAnim::Create(&world().scene());
        number->PriceTxt->text = "-132.50K";
        number->startAt(corner);
        // The comma plays a frame first and then asks whether the number still exists, so the body
        // never touches one that has destroyed itself.
        while (game.frames(), number) {
            auto [low, high] = ui::poseOf(*number->PriceTxt).around(vec2(0), number->PriceTxt->extent);
            // The whole text must stay within the screen and above 108 in y, yet within 350 of the
            // corner it was started at.
            ASSERT_TRUE(low.x > 0 && low.y > 108 && high.x < 2 * half.x && high.y < 2 * half.y);
            ASSERT_LT(glm::distance(ui::placeOf(&number->PriceTxt->node()), corner), 350);
        }
    }
}

TEST_F(Widgets, EffectsChangeLetters) {
    show(
        R"(<Column><Text name="Plain" text="ab&#10;cd"/><Text name="Wide" text="ab&#10;cd" code="TextSpacing" _textSpacing="5"/>
        <Text name="Typed" text="a&lt;size=40&gt;bc&lt;/size&gt;d" code="TextWriterTool"/>
        <Text name="Shaded" text="abcd" code="TextGradient" topLeft="#FF0000" topRight="#0000FF"/></Column>)");
    auto letters = [&](const char* name) { return the<Text>(name)->placedLetters(); };
    // The line break takes index 2, so 3 and 4 are c and d. The added space starts anew on each
    // line: 0 and 5, then 0 and 5 again.
    for (auto [index, shift] : {std::pair{0, 0}, {1, 5}, {3, 0}, {4, 5}})
        EXPECT_NEAR(letters("Wide")[index].pen.x - letters("Plain")[index].pen.x, shift, 0.01);

    // The size tags do not count as letters: index 3 shows three of the four, and an index past
    // the end shows all and sets Finished.
    for (auto [index, shown] : {std::pair{3, 3}, {999, 4}}) {
        the<TextWriterTool>("Typed")->SetIndex(index);
        game.frames();
        EXPECT_EQ(std::ranges::count(letters("Typed"), true, &Letter::shown), shown);
        EXPECT_EQ(the<TextWriterTool>("Typed")->Finished, shown == 4);
    }

    // The first of four letters ends a quarter of the way from red to blue: red falls from FF to
    // BF and blue rises to 40.
    EXPECT_EQ(letters("Shaded")[0].right, Colour(0xBF0040));
    EXPECT_EQ(letters("Shaded")[3].right, Colour(0x0000FF));
    the<Text>("Shaded")->text = "later";
    game.frames();
    // A changed text no longer carries the gradient's colours.
    EXPECT_FALSE(letters("Shaded")[0].left);
    // A gradient of a single step is just its first colour.
    EXPECT_EQ(TextGradient::GetGradients(0xFF0000, 0x0000FF, 1), std::vector{Colour(0xFF0000)});
}

TEST_F(Widgets, DotsComeAndGoBehindWordsThatStandStill) {
    show(R"(<Text name="Busy" w="400" text=""/>)");
    auto busy = the<Text>("Busy");
    std::optional<float> start;
    for (size_t dots : {0, 1, 3}) {
        showDots(busy.get(), "Écrit", dots);
        game.frames();
        // Counts letters, not bytes: "Écrit" is 5 although its accented letter takes two bytes in
        // UTF-8.
        EXPECT_EQ(busy->letters, int(5 + dots));
        float now = busy->placedLetters()[0].pen.x;
        // The first round has no start yet and compares the value with itself; later rounds must
        // match it to show that added dots do not move the word.
        EXPECT_EQ(now, start.value_or(now));
        start = now;
    }
}

TEST_F(Widgets, TheAdaptorDrawsInOnlyItsSides) {
    show(
        R"(<node><Box name="All" code="ZubIphoneXAdaptor"/><Box name="Top" code="ZubIphoneXAdaptor" _fitMode="Top"/></node>)");
    // The insets are 80 at the top and 40 at the bottom. "All" loses both, 1600 - 120 = 1480,
    // while "Top" loses just the upper one and keeps 1520.
    ui::setScreen({768, 1600}, {0, 80, 0, 40});
    game.frames();
    EXPECT_EQ(rectOf("All"), glm::vec4(0, 80, 768, 1480));
    EXPECT_EQ(rectOf("Top"), glm::vec4(0, 80, 768, 1520));

    developmentBuild = true;
    ui::setScreen({1080, 2400});
    // No insets are given here, so a development build takes 0.048 of a tall screen's height,
    // 115.2 of 2400. The 1080 by 1920 screen keeps its full area.
    EXPECT_NEAR(ZubIphoneXAdaptor::GetSafeArea().y, 2400 * 0.048, 0.1);
    ui::setScreen({1080, 1920});
    EXPECT_EQ(ZubIphoneXAdaptor::GetSafeArea(), glm::vec4(0, 0, 1080, 1920));
    // The switch is global and must be off for the next check, where the tall screen gets no inset
    // until the device is Android.
    developmentBuild = false;

    ui::setScreen({1080, 2400});
    EXPECT_EQ(ZubIphoneXAdaptor::GetSafeArea().y, 0);
    PlatformConfig::Instance().Device = DeviceType::Android;
    EXPECT_NEAR(ZubIphoneXAdaptor::GetSafeArea().y, 2400 * 0.048, 0.1);
}

TEST_F(Widgets, PagesTurnOnlyWhenADragEndsNearOne) {
    auto pages = show(R"(<Strip code="ZubScrollRectHelper" gap="0"><Box w="300" h="99"/><Box w="300" h="99"/>
        <Box name="Last" w="300" h="99"/></Strip>)")
                     ->find<ZubScrollRectHelper>();
    pages->InitScroll(0);
    // Pages are 300 wide. A drag of 200 is past the middle but still 100 short of the next page,
    // so it falls back; one of 290 ends 10 short and turns.
    for (auto [way, page] : {std::pair{-200.f, 0}, {-290, 1}}) {
        game.drag({600, 683}, {600 + way, 683});
        game.play(2);
        EXPECT_EQ(pages->getCurIndex(), page);
        EXPECT_EQ(pages->node().find<Slides>()->page(), page);
    }
    // An index past the last page stops at the last, 2.
    pages->MovePos(5);
    game.play(2);
    EXPECT_EQ(pages->getCurIndex(), 2);
    EXPECT_EQ(ui::placeOf(nodeOf("Last")).x, 0);
}

TEST_F(Widgets, ThingsSpinWrapAndFollow) {
    show(R"(<node><node name="Even" code="ZubRotateByAxis" rotateAxis="0 0 1"/>
        <node name="Steps" code="ZubRotateByAxis" rotateSpeed="45" RatateDuration="0.5"/>
        <node name="Road" code="ComMoveBg" MoveDir="1 0 0" at="1995 0 0"/>
        <node name="Car" at="7 1 20" angles="10 90 0"/><node name="Eye" code="ComCameraFollow" PosOffset="4 2 0"/>
        <Box code="ComRectTransAdjust" AdjustType="Width" SizeOffset="-68 0"><Box name="TartgetRect" h="5"/></Box></node>)");
    the<ComCameraFollow>("Eye")->TargetTrans = nodeOf("Car");
    game.play(0.9);
    EXPECT_TRUE(near(nodeOf("Steps")->angles, {0, 90, 0}, 0.1f));
    // The road starts just below the point where it wraps and must have come round to the negative
    // end within 0.9 seconds.
    EXPECT_NEAR(nodeOf("Road")->position.x, -1996, 1);
    // The car is turned by 90 degrees, so the offset's 4 along its own x becomes -4 along z: 20 -
    // 4 = 16. The eye's x stays at 0 instead of following the car's 7, and the car's tilt of 10 is
    // not taken over.
    EXPECT_NEAR(nodeOf("Eye")->position.z, 16, 0.01);
    EXPECT_EQ(nodeOf("Eye")->position.x, 0);
    EXPECT_TRUE(near(nodeOf("Eye")->angles, {0, 90, 0}, 2));
    // The width is the screen's 768 less 68, and the height of 5 is left as it was.
    EXPECT_EQ(the("TartgetRect")->extent, vec2(700, 5));
    float before = nodeOf("Even")->angles.z;
    // Stopping the clock must not stop this turning: half a second still adds 60 degrees, which
    // makes 120 a second.
    world().clocks.scale = 0;
    game.play(0.5);
    EXPECT_NEAR(nodeOf("Even")->angles.z - before, 60, 0.1);
}

TEST_F(Widgets, AnEffectPlaysOnlyForItsTime) {
    logs::Capture quiet;
    EXPECT_FALSE(GameEiffectControl::GetEffect("Nowhere", nullptr, {}, 1));
    game.addFile("Sparks.xml", R"(<Particles rate="20"/>)");
    auto effect = GameEiffectControl::Create("Sparks", nullptr, 1, 2);
    auto sparks = effect->node().find<Particles>();
    game.play(0.2);
    // Creating the effect does not start it; that takes StarUse.
    EXPECT_FALSE(sparks->playing());
    effect->StarUse({1, 0, 0}, 0.5f);
    game.play(0.4);
    EXPECT_TRUE(sparks->emitting());
    // The effect stands at height 6, though the place given had 0.
    EXPECT_TRUE(near(effect->node().position, {1, 6, 0}));
    game.play(0.2);
    // After 0.6 of its 0.5 seconds the effect is out of use and hidden, but it still exists and
    // can be read.
    EXPECT_FALSE(effect->InUse || effect->node().shown());
}

TEST_F(Widgets, WhatTemplatesMayAddWorksThoughNoneDoesYet) {
    show(R"(<node><Image name="Sky" w="9" h="9" code="ComImageGradient" topColor="#FF0000" bottomColor="#0000FF"/>
        <Box name="Front" code="ZubRenderSortOrder" sortOrder="7"/>
        <Box code="RvTicketChangeHandler"><Text name="NumText" text="3"/><Box name="InfinityGo" hidden="true"/></Box>
        <node code="ComParticleAutoPlay"><Particles name="Jet" plays="false" rate="20"/></node>
        <BoxCollider size="9 1 9" at="0 -0.5 0"/>
        <Body name="Ball" at="0 1 0" code="SphereCollider ComCollisionEvent" radius="0.2"/></node>)");
    // The floor's top lies at 0: centre -0.5 plus half its height of 1. The ball of radius 0.2
    // falls 0.8 from its start at 1, so it lands well within the second played below.
    Ref<Collider> met;
    the<ComCollisionEvent>("Ball")->OnCollisionEnterAc.add(nodeOf("Ball"), [&](auto other) { met = other; });
    game.play(1);
    EXPECT_EQ(the<Image>("Sky")->top, Colour(0xFF0000));
    EXPECT_EQ(the<Image>("Sky")->bottom, Colour(0x0000FF));
    EXPECT_EQ(the("Front")->layer, 7);
    // The handler empties the number and shows the box that the markup had hidden.
    EXPECT_TRUE(nodeOf("InfinityGo")->shown() && the<Text>("NumText")->text.empty());
    EXPECT_TRUE(the<Particles>("Jet")->playing());
    EXPECT_TRUE(met);
}

TEST(Gallery, HasRoomForEverything) {
    // Each gallery sheet is checked for flaws in English and German, and a failure names its
    // sheet.
    for (const char* sheet : {"_Gallery/Widgets", "_Gallery/Tokens", "_Gallery/Controls"})
        EXPECT_EQ(flawsOf(sheet, {"en", "de"}), "") << sheet;
}

TEST_F(Widgets, TheLevelsBarIsAsLongAsItsShareFromTheBadgeOn) {
    show(R"(<LevelFill name="Fill"/>)");
    Ref<Widget> bar = the("Fill");
    for (float share : {0.25f, 0.5f, 1.f}) {
        bar->fill = share;
        game.frames();
        Canvas canvas;
        canvas.begin(ui::screen().pixels);
        ui::draw(canvas);
        canvas.end();
        // The bar is the one thing shown, so its quad is taken to be the last drawn. Corner 3
        // gives its right end, measured from the bar's own position: a share of 0.25 must reach a
        // quarter of its width, within 8 pixels.
        EXPECT_NEAR(canvas.quads().back()[3].pixel.x - ui::poseOf(*bar).at.x, bar->extent.x * share, 8);
    }
}
