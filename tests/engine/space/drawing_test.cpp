/*
 * Draws small scenes into an off-screen window and compares pixels. The renderer keeps parts of
 * earlier pictures, so the usual test lets a scene come to rest, changes something, plays some
 * frames and compares the result with a picture drawn afresh. Games and pictures advance together
 * through play(), which also counts the new pictures, so that tests can require the renderer to
 * rest. Studios, which take pictures of their own little scenes, are checked in the same way, both
 * on the screen and as photographs.
 */
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "engine/draw/scene_loader.h"
#include "engine/space/space.h"
#include "engine/test/driver.h"
#include <gtest/gtest.h>
#include <thread>

namespace {
class Drawing : public testing::Test {
protected:
    // Replaces the file of the previous call but leaves the nodes made from it in the scene, so a
    // test that builds more than once has to destroy them itself.
    Ref<Node> build(const std::string& inside) {
        game.addFile("Things.xml", "<node>" + inside + "</node>");
        return createTemplate("Things");
    }
    /// How many of so many frames gave a new picture.
    int play(int frames) {
        int drawn = 0;
        while (frames--) {
            // The game moves on before the picture is drawn, so a change made by the test is seen
            // in the first frame played after it.
            game.frames();
            drawn += renderer.draw();
        }
        return drawn;
    }
    // The place is given in shares of the width and height, from 0 up to but not including 1. In a
    // picture of 192 by 342, 81.5 / 192 and 0.5 lead to column 81 of row 171.
    static glm::ivec4 pixelAt(const Picture& picture, float right, float down) {
        return picture.pixels[int(down * picture.height) * picture.width + int(right * picture.width)];
    }
    // Compares colours without alpha, as a distance between the two; the default leeway lets small
    // rounding differences pass. Both pictures must have the same size, since the first one sets
    // the range.
    static int differences(const Picture& a, const Picture& b, float leeway = 4) {
        int count = 0;
        for (size_t i = 0; i < a.pixels.size(); ++i)
            count += glm::distance(vec3(a.pixels[i]), vec3(b.pixels[i])) > leeway;
        return count;
    }
    /// What a window would show now.
    Picture shown() const { return {192, 342, renderer.picture().read()}; }
    /// Pixels that differ together with all their neighbours: more than an edge that is not smooth yet.
    static int blotches(const Picture& a, const Picture& b) {
        int count = 0;
        // Starts a row and a pixel in and stops before the last row, so that the neighbours above,
        // below and beside are within the picture.
        for (int i = a.width + 1; i + a.width + 1 < int(a.pixels.size()); ++i)
            count += std::ranges::all_of(std::array{i, i - 1, i + 1, i - a.width, i + a.width}, [&](int each) {
                return glm::distance(vec3(a.pixels[each]), vec3(b.pixels[each])) > 60;
            });
        return count;
    }
    /// With nothing kept from before.
    Picture drawnAtOnce() {
        // Resizing throws away what was kept even when the size stays the same. A test that calls
        // this in the middle therefore starts afresh with its next frame, and what it wants to
        // know of the kept picture must be read before.
        renderer.resize(192, 342);
        return renderer.capture();
    }
    // Runs after each test of this fixture, so a graphics error or a logged fault fails it even
    // when its pixels are right.
    void TearDown() override {
        EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
        EXPECT_EQ(game.faults(), 0);
    }

    // Members are made in this order and destroyed in reverse, so the window and its graphics
    // context are there before the renderer and outlive it.
    Window window{Window::OffScreen()};
    TestGame game;
    Renderer renderer{192, 342};
};
}

TEST_F(Drawing, WhatIsDrawnInPiecesEqualsWhatIsDrawnAtOnce) {
    auto things = build(R"(<Place model="models/places/repair_room" reflects="false"/>
        <Camera view="StartCamList_0"><Shape name="Tool" form="cylinder" size="0.05 1 0.05" angles="80 0 0" at="0.1 -0.2 0.3"/></Camera>
        <Shape name="Box" at="0 1 0" size="0.6 0.6 0.6"/><Shape name="Marker" form="quad" picture="ring" facesCamera="true" scale="0.3 1 1"/>
        <Fx.Foam at="0 2 0"/><Fx.Sparks at="1 0.5 0"/>)");
    auto box = things->findNode("Box");
    // The changes build on each other in one scene: the box is moved, faded, hidden and shown
    // before it is destroyed, and no later change may use it.
    const std::function<void()> changes[] = {
        [&] { moveTo(box, {1, 2, 0}, 0.2f); },
        [&] { moveXTo(things->findNode("Tool"), -0.1f, 0.2f); },
        [&] { fadeTo(box->find<Surface>(), 0.5f, 0.1f); },
        [&] { moveYTo(things->findNode("Marker"), 1, 0.1f); },
        [&] { box->hide(); },
        [&] { box->show(); },
        [&] { box->destroy(); },
        [&] { things->findNode("Props")->hide(); },
        [&] { things->findNode("Lamps")->position.y = -1; },
        [&] { stopParticles(things); },
    };
    for (auto& change : changes) {
        Picture before = drawnAtOnce();
        change();
        play(15);
        Picture inPieces = renderer.capture();
        // Makes sure that the change can be seen at all; without it, the next comparison could
        // pass for a change that did nothing.
        EXPECT_GT(differences(inPieces, before), 0);
        EXPECT_EQ(differences(inPieces, drawnAtOnce()), 0) << "change " << &change - changes;
    }
}

TEST_F(Drawing, NoPictureOfAPlayedSequenceShowsLeftoversOrHidesGlass) {
    const std::string scene = R"(<Camera at="0 0 -6" background="#303030"/>
        <Shape name="Wall" at="0 2 3" size="3 1 1" colour="#0000FF" shines="true"/>
        <Shape name="Pane" form="quad" size="2 2 1" colour="#00FF00/70" blend="cover" shines="true"/>
        <Shape name="Ball" at="-1.6 0 2" size="0.6 0.6 0.6" colour="#FF0000" shines="true"/>
        <Shape name="Smoke" form="quad" at="0 -2 1" colour="#FFFFFF/80" blend="cover" shines="true"/>
        <Shape name="Mist" form="quad" at="0 9 -1" size="6 3 1" colour="#8080FF/50" blend="cover" shines="true"/>
        <Shape name="Mark" form="quad" at="1 -1 4" colour="#FFFF00/60" onTop="true" picture="spot" shines="true"/>)";
    // What happens depends on the frame number alone, so both passes play the same sequence and
    // their pictures can be compared frame by frame.
    auto act = [](Node& things, int frame) {
        if (frame == 45) moveXTo(things.findNode("Ball"), 1.5f, 0.3f);  // behind the pane, which is kept by now
        if (frame == 110) moveYTo(things.findNode("Smoke"), 0, 0.2f);
        if (frame == 125) things.findNode("Wall")->hide();
        if (frame == 140) moveXTo(&Camera::main()->node(), 0.5f, 0.1f);
        if (frame == 150) moveTo(things.findNode("Ball"), {0.5f, -1, -2}, 0.2f);  // while the bands are being smoothed
        if (frame == 151) moveYTo(things.findNode("Mist"), -9, 0.8f);  // they become smaller strips beside it
        if (frame == 200) things.findNode("Pane")->destroy();
    };
    constexpr int frames = 215, lookEvery = 3;
    std::vector<Picture> truths;
    // The first pass draws afresh at each look and stores the results; the second draws every
    // frame and keeps what it can, as a game does. A look comes every third frame, so frame 45 is
    // compared with stored picture 15.
    for (bool afresh : {true, false}) {
        // The things of the first pass have to go, or they would stand in the second one at their
        // last places.
        world().scene().destroyChildren();
        auto things = build(scene);
        renderer.movingScale = 2 / 3.f;
        for (int frame = 0; frame < frames; ++frame) {
            act(*things, frame);
            game.frames();
            if (!afresh) renderer.draw();
            if (frame % lookEvery) continue;
            // With a graphics card the kept picture must match at once. Without one, edges may
            // still be rough during movement, so just the spots larger than an edge are counted,
            // and a few of them are allowed.
            if (afresh) truths.push_back(drawnAtOnce());
            else if (hasGraphicsCard())
                ASSERT_EQ(differences(shown(), truths[frame / lookEvery]), 0) << "frame " << frame;
            else ASSERT_LT(blotches(shown(), truths[frame / lookEvery]), 10) << "frame " << frame;
        }
    }
    // Once nothing moves any more, the rough edges have to be gone with or without a graphics
    // card.
    play(50);
    const Picture atRest = shown();
    EXPECT_EQ(differences(atRest, drawnAtOnce()), 0);
}

TEST_F(Drawing, WhatLiesFlatOnTheGroundHidesItAndWhatLiesUnderItStaysHidden) {
    // The carpet lies 0.003 above the ground and the cellar 0.003 below it, so a small error in
    // depth is enough to show the wrong one.
    auto things = build(R"(<Camera at="0 1.6 -6" angles="12 0 0" background="#303030"/>
        <Shape form="plane" size="9 1 9" colour="#808080" shines="true"/>
        <Shape name="Carpet" form="plane" at="-0.6 0.003 0" size="1 1 1" colour="#FF0000" shines="true"/>
        <Shape name="Cellar" form="plane" at="0.6 -0.003 0" size="1 1 1" colour="#00FF00" shines="true"/>)");
    // Gives the picture time to come to rest, so that the ground is already kept when the two
    // plates begin to move.
    play(60);
    for (const char* name : {"Carpet", "Cellar"}) things->findNode(name)->position.z += 0.2f;
    play(10);
    const Picture moved = shown();
    EXPECT_EQ(blotches(moved, drawnAtOnce()), 0);
}

TEST_F(Drawing, WhatMovesInsideAThingDoesNotShowAtItsEdges) {
    // The red box is smaller than the grey one by 0.01 on each side and starts 0.005 off its
    // middle, so it stays enclosed before and after the move. No red may come through.
    auto things = build(R"(<Camera at="0 1.6 -6" angles="12 0 0" background="#303030"/>
        <Shape form="plane" size="9 1 9" colour="#808080" shines="true"/>
        <Shape at="0 0.2 0" size="1.5 0.4 1.5" angles="0 20 0" colour="#808080" shines="true"/>
        <Shape name="Inside" at="0 0.2 0.005" size="1.48 0.39 1.48" angles="0 20 0" colour="#FF0000" shines="true"/>)");
    play(60);
    things->findNode("Inside")->position.z = 0;
    play(10);
    const Picture moved = shown();
    // A leeway of 30 forgives edges that were smoothed a little differently, while red in place of
    // grey would be far beyond it.
    EXPECT_EQ(differences(moved, drawnAtOnce(), 30), 0);
}

TEST_F(Drawing, AThinPoleHidesWhatMovesBehindIt) {
    // The red box spans the pole's x of -0.3 both before and after its move and stands further
    // from the camera, so green has to win although the pole is barely more than a pixel wide.
    auto things = build(R"(<Camera at="0 1 -6" background="#303030"/>
        <Shape at="-0.3 1 0" size="0.03 3 0.03" colour="#00FF00" shines="true"/>
        <Shape name="Passing" at="-0.1 1 1" size="1 1 0.2" colour="#FF0000" shines="true"/>)");
    play(60);
    things->findNode("Passing")->position.x = 0;
    play(10);
    EXPECT_EQ(pixelAt(shown(), 81.5f / 192, 0.5f), glm::ivec4(0, 255, 0, 255));  // the pole fills this pixel
}

TEST_F(Drawing, ComesToRestWithSmoothEdgesAndATrueReflection) {
    auto things = build(R"(<Place model="models/places/repair_room"/><Camera view="StartCamList_0"/>
        <Shape name="Box" at="0 0.5 0" colour="#FF0000"/><Fx.Coins/>)");
    play(30);
    things->findNode("Box")->position.z = 1;
    play(90);
    // Not one of these frames may give a new picture: a scene at rest should cost no drawing.
    EXPECT_EQ(play(20), 0);
    const Picture atRest = shown();
    EXPECT_EQ(differences(atRest, drawnAtOnce()), 0);
    EXPECT_FALSE(renderer.draw());

    things->findNode("Box")->position.z = 0;
    // With a graphics card, a single frame after the change has to look like a picture drawn
    // afresh, without time to settle.
    play(1);
    const Picture moved = shown();
    if (hasGraphicsCard()) EXPECT_EQ(differences(moved, drawnAtOnce()), 0);
}

TEST_F(Drawing, WhatGoesTakesItsReflectionAlong) {
    // Counts the pixels whose green is more than a fifth above both red and blue, which finds the
    // disc as well as its tinted reflection on the floor.
    auto greens = [](const Picture& picture) {
        return std::ranges::count_if(picture.pixels,
                                     [](auto pixel) { return pixel.g > 1.2f * std::max(pixel.r, pixel.b); });
    };
    // Shrinking, hiding and destroying each end the disc in another way, and all of them must take
    // the reflection along.
    const std::function<void(Node*)> ways[] = {[](Node* disc) { scaleTo(disc, 0, 0.2f); },
                                               [](Node* disc) { disc->hide(); }, [](Node* disc) { disc->destroy(); }};
    for (auto& go : ways) {
        auto things = build(R"(<Place model="models/places/repair_room"/><Camera view="StartCamList_0"/>
            <Shape name="Disc" form="cylinder" size="5 0.1 5" at="0 0.3 0" colour="#00FF00" shines="true"/>)");
        play(60);
        const Picture before = shown();
        go(things->findNode("Disc"));
        play(14);
        const Picture gone = shown();
        // The disc has to have covered more than 1000 pixels, or the next check could pass without
        // there having been anything to leave behind.
        EXPECT_GT(greens(before), greens(gone) + 1000);
        EXPECT_NEAR(greens(gone), greens(drawnAtOnce()), 5) << "way " << &go - ways;
        // Clears the place for the next way, which builds its own room and disc.
        things->destroy();
    }
}

TEST_F(Drawing, SmoothTilesLeaveNoSeamsAndALargeFilmNoTrail) {
    auto things = build(R"(<Place model="models/places/repair_room"/><Camera view="StartCamList_0"/>
        <Shape name="Box" at="0 0.5 0" colour="#FF0000"/>
        <Studio pixels="640 640"><Camera at="0 0 -3" size="1"/><Shape name="Ball" form="sphere" scale="1.9"/></Studio>
        <Screen><Image name="Preview" pin="top left" w="384" h="384"/></Screen>)");
    auto studio = things->findBelow<Studio>();
    things->findBelow<Image>()->sprite = studio->sprite();
    // This is not the size that shown() and drawnAtOnce() use, so the test reads the pictures
    // itself from here on.
    renderer.resize(300, 700);
    // Finishes a whole picture first, so that the steps below start from something kept.
    renderer.capture();
    play(2);
    // The ball moves 0.4 to the right in all, while the camera moves too, so both the film and the
    // screen around it change in each step.
    for (int step = 0; step < 4; ++step) {
        things->findNode("Ball")->position.x += 0.1f;
        moveYTo(&Camera::main()->node(), 3 + float(step) / 10, 0);
        play(1);
    }
    // The two are initialised from left to right, which matters here: the rough picture must be
    // read before capture() completes it.
    const Picture rough{300, 700, renderer.picture().read()}, smooth = renderer.capture();
    if (!hasGraphicsCard()) EXPECT_GT(differences(rough, smooth), 0);
    EXPECT_LT(blotches(rough, smooth), 10);

    const Picture photo = *studio->photograph();
    // Having moved right, the ball covers 0.9 of the film's width but no longer 0.15, where it was
    // at first. The film must be clear there again, with no trace of the earlier steps.
    EXPECT_EQ(pixelAt(photo, 0.9f, 0.4f).a, 255);
    EXPECT_EQ(pixelAt(photo, 0.15f, 0.5f).a, 0);
    things->findBelow<Image>()->node().hide();
    // The image takes up 150 of the 300 pixels across, so 0.075 of the screen is 0.15 of the film.
    // Hiding the image must change nothing at that place, as the film is clear there.
    EXPECT_EQ(pixelAt(smooth, 0.075f, 0.107f), pixelAt(renderer.capture(), 0.075f, 0.107f)) << "where the ball was";
}

TEST_F(Drawing, ASmallPictureKeepsTheFineLinesOfALargeOne) {
    Picture lines{256, 256, {}};
    // One column in four is black; 256 can be divided by 4, so the columns line up from row to
    // row.
    for (int i = 0; i < 256 * 256; ++i) lines.pixels.emplace_back(glm::u8vec3(i % 4 ? 255 : 0), 255);
    auto image = build(R"(<Camera/><Screen><Image pin="top left" w="256" h="256"/></Screen>)")->findBelow<Image>();
    image->picture = std::make_shared<Sprite>(std::move(lines));
    play(1);
    const Picture screen = renderer.capture();  // four units a pixel
    // A screen pixel covers four columns, three white and one black, so it should come out near
    // 191. Picking a single column instead would give 0 or 255.
    for (float across : {0.1f, 0.15f, 0.2f}) EXPECT_NEAR(pixelAt(screen, across, 0.1f).r, 255 * 3 / 4, 25);
}

TEST_F(Drawing, WherePicturesMeetNothingShinesThrough) {
    // At four units a pixel, a piece is 9.325 pixels wide, so the seams fall within pixels. Two
    // edges that each cover a part of such a pixel would let the background through if they were
    // blended one after the other.
    game.addFile("Piece.xml", R"(<Image w="37.3" h="40"/>)");
    auto row = build(R"(<Camera/><Screen><Row pin="top left" gap="0"/></Screen>)")->findBelow<Row>();
    for (int i = 0; i < 20; ++i) {
        auto image = createTemplate("Piece", &row->node())->findBelow<Image>();
        image->picture = std::make_shared<Sprite>(Picture{8, 8, std::vector(64, glm::u8vec4(255))});
    }
    play(1);
    const Picture screen = renderer.capture();
    // Twenty pieces reach 186.5 pixels across, so the first 180 columns must be white without a
    // gap; row 3 lies well inside their height of 10 pixels.
    for (int x = 0; x < 180; ++x) EXPECT_EQ(screen.pixels[3 * screen.width + x].r, 255) << x;
}

TEST_F(Drawing, AStudioIsSeenOnlyInItsOwnPictures) {
    // The negative scale mirrors the box, which turns the winding of its faces round. The green
    // strip stands inside the box, so it shows if the back faces are drawn in place of the front
    // ones.
    auto things = build(R"(<Camera at="0 0 -3" background="#0000FF"/>
        <Studio pixels="64 32"><Camera at="0 0 -3" size="1"/>
          <Shape name="Box" at="0 0.5 0" size="9 1 1" scale="-1 1 1" colour="#FF0000" shines="true"/>
          <Shape at="0 0 0.4" form="quad" size="0.2 2 1" colour="#00FF00" shines="true"/></Studio>
        <Screen><Image name="Preview" pin="top left" w="384" h="192"/></Screen>)");
    auto studio = things->findBelow<Studio>();
    const glm::ivec4 red(255, 0, 0, 255), blue(0, 0, 255, 255);
    Picture photo = *studio->photograph();
    EXPECT_EQ(pixelAt(photo, 0.5f, 0.25f), red) << "the front of a mirrored box hides what is inside";
    // The box fills the upper half of the film, and where nothing stands the film stays clear.
    EXPECT_EQ(pixelAt(photo, 0.2f, 0.75f).a, 0);

    things->findBelow<Image>()->sprite = studio->sprite();
    play(10);
    Picture screen = renderer.capture();
    // The main camera looks the same way as the studio's but must not see the studio's box, so the
    // middle of the screen is plain background.
    EXPECT_EQ(pixelAt(screen, 0.5f, 0.45f), blue);
    EXPECT_EQ(pixelAt(screen, 0.1f, 0.03f), red);
    // The image is 48 pixels high and this is row 37, in its clear lower half, so the background
    // shows through.
    EXPECT_EQ(pixelAt(screen, 0.1f, 0.11f), blue);
    EXPECT_EQ(play(5), 0);
    things->findNode("Box")->position.y = -0.5f;
    // One change in the studio costs one new picture, although five frames are played; the box
    // then fills the lower half.
    EXPECT_EQ(play(5), 1);
    EXPECT_EQ(pixelAt(renderer.capture(), 0.1f, 0.11f), red);
}

TEST_F(Drawing, AFilmThatNobodyShowsYetGetsReadyInStepsAndLeavesTheScreenAlone) {
    game.addFile("Photo.xml", R"(<node><Shape/><Camera at="0 0 -3"/>
        <Studio pixels="64 64"><Place model="models/places/market"/><Camera view="CamParent"/></Studio></node>)");
    auto studio = createTemplate("Photo")->findBelow<Studio>();
    play(10);
    const Picture before = renderer.capture();

    studio->sprite();
    // The version tells when the film gets its first real picture, so it is noted right after the
    // film was asked for and before any frame is played.
    const auto blank = studio->liveSprite()->version;
    int frames = 0;
    for (; studio->liveSprite()->version == blank && frames < 30'000; ++frames) {
        // Work on a film that is not on the screen must not count as a new picture of the screen.
        EXPECT_EQ(play(1), 0);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the place loads beside the frames
    }
    // More than five frames show that the work was spread out instead of holding up a single one.
    EXPECT_GT(frames, 5);
    EXPECT_NE(studio->liveSprite()->version, blank);
    // Moving the shape away and back forces the screen to be drawn again after the film's work. It
    // ends where it was, so every pixel must equal the picture taken before.
    world().scene().findBelow<Shape>()->node().position.x += 1;
    play(10);
    world().scene().findBelow<Shape>()->node().position.x -= 1;
    play(10);
    EXPECT_TRUE(renderer.capture().pixels == before.pixels);
}

TEST_F(Drawing, ASceneLoadedAheadShowsProgressAndLooksTheSame) {
    game.addFile("Market.xml", R"(<node><Place model="models/places/market"/><Camera view="CamParent"/></node>)");
    world().openScene("Market");
    play(2);
    // The scene is first opened without loading ahead, as the measure for the second time; then it
    // is removed so that nothing of it is left to be seen.
    const Picture plain = renderer.capture();
    world().scene().destroyChildren();
    play(2);

    SceneLoader loader;
    world().preloadScene = [&](const std::string& path) { return loader.prepare(path); };
    world().openScene("Market");
    // A set keeps different values once, so its size tells in how many steps the progress was seen
    // to move.
    std::set<float> shares;
    while (world().sceneLoading()) {
        play(1);
        shares.insert(world().sceneProgress());
    }
    EXPECT_GT(shares.size(), 3u);
    EXPECT_EQ(differences(renderer.capture(), plain), 0);
    EXPECT_TRUE(Studio::all().empty());
}

TEST_F(Drawing, AFarLampIsMirroredAsOneBrightLine) {
    const Texture around = Lighting::surroundingsFrom([](vec3 towards) {  // a ring overhead, seen as single dots
        // The ring lies at a height of about 0.8, and the cosine of 60 times the angle is above 0
        // in 60 stretches of 3 degrees, with gaps just as wide between them.
        bool lamp = std::abs(towards.y - 0.8f) < 0.01f && std::cos(std::atan2(towards.z, towards.x) * 60) > 0;
        return lamp ? vec4(1) : vec4(0.2f, 0.2f, 0.2f, 0);
    });
    Target target;
    target.make(around.width, around.height, false);
    target.bind();
    // Puts the finished texture in place of the target's own, so that read() returns its pixels.
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, around.name(), 0);
    const Picture disc{around.width, around.height, target.read()};
    float dimmest = 1, brightest = 0;
    for (float angle = 0; angle < glm::two_pi<float>(); angle += 0.01f) {
        // A direction with a height of 0.8 reaches 0.6 sideways. 0.6 / sqrt(3.6) is about 0.316,
        // and times 0.497 this gives a circle of radius 0.157 around the middle of the disc, on
        // which the whole ring lies.
        const vec2 place = vec2(std::cos(angle), std::sin(angle)) * (0.6f / std::sqrt(2 + 2 * 0.8f) * 0.497f) + 0.5f;
        const vec4 seen = vec4(pixelAt(disc, place.x, place.y)) / 255.f;
        dimmest = std::min(dimmest, seen.r * seen.r * seen.a);
        brightest = std::max(brightest, seen.r * seen.r * seen.a);
    }
    // The dimmest place on the circle must still be bright, and the brightest less than three
    // times as bright, so the dots have run together and no gap is left between them.
    EXPECT_GT(dimmest, 0.08f);
    EXPECT_LT(brightest, 3 * dimmest);
}
