/*
 * Lays out small screens from XML and compares rectangles, images and drawn output with numbers
 * worked out by hand. Most tests go through show, let frames pass and then look widgets up by
 * name; the drawing tests also fill a Canvas and inspect its quads, runs or changed areas. The
 * last ones check styles, from the shape of a bar to reloading. The canvas is 768 by 1366 unless a
 * test sets another screen.
 */
#include "engine/core/missing.h"
#include "engine/ui/canvas/sprite_pixels.h"
#include "support/screen_test.h"
#include <algorithm>
#include <turbojpeg.h>

using Layout = ScreenTest;
using Rect = glm::vec4;

TEST_F(Layout, PutsAWidgetWhereItsWordsSay) {
    // A Rect is left, top, width and height, counted from the top left, while at counts upwards:
    // pinned top right, 768 - 100 - 16 - 2 = 650 and 14 - 4 = 10. In the Row, 768 less padding 20,
    // gaps 16 and the fixed 100 leaves 632, or 316 for each star. A hidden child takes neither
    // room nor gap. The Grid fits two columns of at least 300, and its second row starts below the
    // taller box, at 70 + 16. With art 80 in a width of 40, the content is drawn at half size.
    const std::pair<const char*, Rect> cases[] = {
        {R"(<Box><Box name="It" w="100" h="50"/></Box>)", {334, 658, 100, 50}},
        {R"(<Box><Box name="It" w="100" h="50" pin="top right" in="16 14" at="-2 4"/></Box>)", {650, 10, 100, 50}},
        {R"(<Box><Box name="It" pin="bottom" w="*" h="50" in="20 10"/></Box>)", {20, 1306, 728, 50}},
        {R"(<Row pad="10" gap="8"><Box w="100"/><Box w="*"/><Box name="It" w="*" h="*"/></Row>)", {442, 10, 316, 1346}},
        {R"(<Column side="top" gap="6"><Box h="40"/><Box h="99" hidden="true"/><Box name="It" h="30+"/></Column>)",
         {0, 46, 768, 30}},
        {R"(<Column side="top"><Box h="40"/><node><Box name="It" w="68" h="30"/></node></Column>)", {350, 40, 68, 30}},
        {R"(<Grid cell="300"><Box h="50"/><Box h="70"/><Box name="It" h="20"/></Grid>)", {0, 86, 376, 20}},
        {R"(<Box><Box w="40" art="80" pin="top left"><Box name="It" w="80" h="60"/></Box></Box>)", {0, 0, 40, 30}},
        {R"(<Box><Box name="It" w="100" h="100" pin="top left" pivot="bottom" scale="0.5"/></Box>)", {25, 50, 50, 50}},
        {R"(<Scroll gap="0"><Box h="66"/><Box name="It" h="*"/></Scroll>)", {0, 66, 768, 1300}},
        {R"(<Strip><Box name="It" w="100" h="50"/></Strip>)", {334, 658, 100, 50}},
        {R"(<node at="5 5 5"><node scale="3"><Box name="It"/></node></node>)", {0, 0, 768, 1366}},
    };
    for (auto& [xml, wanted] : cases) {
        auto screen = show(xml);
        EXPECT_EQ(rectOf("It"), wanted) << xml;
        // The next case has a widget named It as well, so this one must be gone before it is
        // looked up.
        screen->destroy();
        game.frames();
    }
}

TEST_F(Layout, AListBringsAnythingInsideToItsMiddle) {
    // Drawn shows its 800 wide content in a width of 400, so Deep sits inside a halved scale that
    // reveal has to reckon with.
    auto list = show(R"(<Scroll gap="0"><Box h="2000"/>
        <Column name="Drawn" w="400" art="800" gap="0"><Box h="300"/><Box name="Deep" h="100"/></Column>
        <Box h="2000"/></Scroll>)")
                    ->find<Slides>();
    for (const char* name : {"Drawn", "Deep"}) {
        list->reveal(nodeOf(name));
        game.frames();
        // Places are measured from the middle of the screen, so 0 means that the item is centred.
        EXPECT_EQ(glm::round(ui::placeOf(nodeOf(name))).y, 0) << name;
    }
    list->node().hide();
    // The wish is made while the list is hidden, and its target goes before the list is laid out
    // again.
    list->reveal(nodeOf("Deep"));
    nodeOf("Drawn")->destroy();
    game.frames(2);
    list->node().show();
    game.frames();
    EXPECT_GT(list->scrolled, 0) << "what has gone before the list was seen again is not looked for";
    EXPECT_EQ(show(R"(<Strip snaps="true"/>)")->find<Slides>()->range(), 0);
}

TEST_F(Layout, CanvasGrowsOneWayAndKeepsClearOfTheNotch) {
    show(R"(<Box safe="true"><Box name="It" pin="top right" w="10" h="10"/></Box>)");
    // The width of 384 is stretched to 768, a factor of 2; so the height becomes 1664 and the 40
    // kept clear at the top become 80.
    ui::setScreen({384, 832}, {0, 40, 0, 0});
    game.frames();
    EXPECT_EQ(ui::screen().size, vec2(768, 1664));
    EXPECT_EQ(rectOf("It"), Rect(758, 80, 10, 10));
}

TEST_F(Layout, PlacesWorkThroughTurnedParentsAndBeforeAnyLayout) {
    game.addFile("Fresh.xml", R"(<Box><Row pin="top left" w="300" h="200" angle="90" scale="2">
                                   <Box w="50" h="50"/><Box name="It" w="20" h="20" hidden="true"/></Row></Box>)");
    // Made without show and without a frame, so the place below is set before anything has been
    // laid out.
    createTemplate("Fresh");
    ui::setPlace(nodeOf("It"), {100, -200});
    nodeOf("It")->show();
    game.frames();
    // Place (100, -200) is right of and below the middle (384, 683). The row doubles the box to
    // 40, and 20 is half of that.
    EXPECT_EQ(rectOf("It"), Rect(384 + 100 - 20, 683 + 200 - 20, 40, 40));
    // The point 10 to the right inside the box is turned upwards by the row's 90 degrees and
    // doubled, so it lies 20 higher than the box's middle.
    EXPECT_EQ(glm::round(ui::placeOf(nodeOf("It"), {10, 0})), vec2(100, -180));
    EXPECT_EQ(glm::round(ui::localIn(nodeOf("It"), {100, -180})), vec2(10, 0));
}

TEST_F(Layout, AFollowerKeepsItsPivotOnThePlaceAndItsOwnOffset) {
    show(R"(<Box><Box name="It" w="100" h="40" pivot="bottom" at="0 10"/></Box>)");
    vec2 place{0, 0};
    // The function reads place anew when it is called, so the change in the next line counts. It
    // holds a reference, and place must outlive its use.
    the("It")->follows = [&] { return place; };
    place = {-84, 83};
    game.frames(2);
    // The bottom middle goes to x = 384 - 84 = 300 and, with the box's own 10 upwards, to y = 683
    // - 93 = 590. Half the width and the full height less gives 250 and 550.
    EXPECT_EQ(rectOf("It"), Rect(250, 550, 100, 40));
}

TEST_F(Layout, ChildrenKeepTheirPlacesOnRequest) {
    show(R"(<Row name="Row"><Box name="First" w="100"/><Box name="It" w="100" h="10"/></Row>)");
    Rect before = rectOf("It");
    the("Row")->keepsPlaces = true;
    nodeOf("First")->destroy();
    game.frames(2);
    EXPECT_EQ(rectOf("It"), before);
    the("Row")->keepsPlaces = false;
    game.frames();
    // Alone in the row, the box moves to the middle: (768 - 100) / 2 = 334.
    EXPECT_EQ(rectOf("It").x, 334);
}

// Packs a plain orange picture as JPEG in memory, so the tests need no image file on disk.
std::string jpegOf(int width, int height) {
    std::vector<unsigned char> orange;
    for (int pixel = 0; pixel < width * height; ++pixel) orange.insert(orange.end(), {230, 120, 20});
    std::unique_ptr<void, decltype(&tjDestroy)> writer(tjInitCompress(), tjDestroy);
    // Null and zero let TurboJPEG allocate the buffer itself, which is why it has to go back
    // through tjFree once the bytes are copied.
    unsigned char* data = nullptr;
    unsigned long size = 0;
    // The 0 after the width means rows without padding, as orange is filled. Full colour
    // resolution and quality 90 keep the result close to the input.
    tjCompress2(writer.get(), orange.data(), width, 0, height, TJPF_RGB, &data, &size, TJSAMP_444, 90, 0);
    std::string bytes(reinterpret_cast<char*>(data), size);
    tjFree(data);
    return bytes;
}

TEST_F(Layout, ImagesMayBeJpegFiles) {
    const std::string whole = jpegOf(40, 24);
    game.addFile("photo.jpg", whole);
    game.addFile("torn.jpg", whole.substr(0, whole.size() / 2));
    logs::Capture log;
    show(R"(<Row><Image name="Photo" sprite="photo"/><Image sprite="torn"/></Row>)");
    EXPECT_EQ(the("Photo")->extent, vec2(40, 24));
    auto sprite = sprites::get("photo");
    // Gives up the pixels in memory, so the next line has to get them in another way.
    sprites::giveUpPixels(*sprite);
    const Picture photo = sprites::pixelsOf(*sprite);  // once more from its file
    EXPECT_EQ(photo.pixels.size(), 40 * 24);
    EXPECT_TRUE(std::ranges::all_of(photo.pixels, [](glm::ivec4 pixel) {
        // JPEG does not keep colours exactly, so a channel may be off by up to 3. Signed numbers
        // let the difference fall below zero before abs.
        return glm::all(glm::lessThan(glm::abs(pixel - glm::ivec4(230, 120, 20, 255)), glm::ivec4(4)));
    }));
    EXPECT_EQ(missingThings(), std::set<std::string>{"picture torn"});
}

TEST_F(Layout, ImagesTakeTheirFormFromThePicture) {
    // The 800 pixels are 40 * 20; just the ratio of 2 to 1 matters, from which the missing side is
    // found: w 100 gives h 50, and h 100 gives w 200.
    game.addFile("wide.png", Picture{40, 20, std::vector<glm::u8vec4>(800)}.toPng());
    logs::Capture log;
    show(R"(<Row><Image name="Native" sprite="wide"/><Image name="ByWidth" sprite="wide" w="100"/>
                 <Image name="ByHeight" sprite="wide" h="100"/><Image name="Lost" sprite="nowhere"/></Row>)");
    EXPECT_EQ(the("Native")->extent, vec2(40, 20));
    EXPECT_EQ(the("ByWidth")->extent, vec2(100, 50));
    EXPECT_EQ(the("ByHeight")->extent, vec2(200, 100));
    EXPECT_GT(the("Lost")->extent.x, 0) << "a stand-in";
    EXPECT_EQ(missingThings(), std::set<std::string>{"picture nowhere"});
}

TEST_F(Layout, OnlyWhatChangedIsDrawnAgain) {
    show(R"(<Box look="page"><Text name="Clock" text="11" pin="top left"/><Image name="Film" w="50" h="50"/></Box>)");
    auto film = the<Image>("Film")->picture = std::make_shared<Sprite>(Picture{1, 1, {glm::u8vec4(255)}});
    Canvas canvas;
    // Runs a frame, draws, and returns the size of the one box around all changed areas.
    auto changed = [&] {
        game.frames();
        canvas.begin(ui::screen().pixels);
        ui::draw(canvas);
        canvas.end();
        // Low starts beyond the screen and high at zero, so the first area sets both. Without a
        // change the difference is negative, and max turns it into 0.
        Canvas::Bounds all{vec2(1e6), vec2(0)};
        for (auto& each : canvas.changes()) all = {glm::min(all.low, each.low), glm::max(all.high, each.high)};
        return glm::max(vec2(0), all.high - all.low);
    };
    EXPECT_GE(changed().y, 1366);
    EXPECT_EQ(changed(), vec2(0));
    the<Text>("Clock")->text = "12";
    EXPECT_NEAR(changed().x, 20, 15);
    // The picture is still the same object, so the raised version is what tells that its pixels
    // are to be drawn again.
    ++film->version;
    EXPECT_EQ(changed(), vec2(50));
}

TEST_F(Layout, OnlyAnOpaqueBoxOverTheWholeScreenSparesWhatLiesBelow) {
    // The second value says whether the text below may be left out. One thing at a time spoils the
    // cover: a little transparency, a gap in height, a turn, or a look that lets light through.
    const std::pair<const char*, bool> covers[] = {{R"(<Box look="page" w="*" h="*"/>)", true},
                                                   {R"(<Box look="page" w="*" h="*" alpha="0.98"/>)", false},
                                                   {R"(<Box look="page" w="*" h="1300"/>)", false},
                                                   {R"(<Box look="page" w="*" h="*" angle="10"/>)", false},
                                                   {R"(<Box look="behindPopup" w="*" h="*"/>)", false}};
    for (int made = 0; auto [cover, spares] : covers) {
        // A fresh name for each case keeps a template read earlier from being used again.
        std::string name = "Covered" + std::to_string(++made);
        game.addFile(name + ".xml", std::string(R"(<Box w="*" h="*"><Text text="11"/>)") + cover + "</Box>");
        Ref<Node> screen = createTemplate(name);
        game.frames();
        Canvas canvas;
        canvas.begin(ui::screen().pixels);
        ui::draw(canvas);
        canvas.end();
        // The text makes one run of letters when it is drawn and none when it is spared.
        EXPECT_EQ(std::ranges::count(canvas.runs(), Canvas::Kind::letters, &Canvas::Run::kind), spares ? 0 : 1)
            << cover;
        screen->destroy();
    }
}

TEST_F(Layout, VeilsOverVeilsAreAsDarkAsTheDarkestOfThem) {
    // The third value is the darkness of both veils together. It is the same for dark and dim in
    // either order, so it must not depend on which one lies on top.
    const std::tuple<const char*, const char*, float> cases[] = {
        {"behindPopup", "behindPopup", 0.9f}, {"dark", "dim", 0.86f}, {"dim", "dark", 0.86f}};
    for (int made = 0; auto [below, above, darkness] : cases) {
        std::string popup = R"(<Box order="10"><Box look="{0}" w="*" h="*"/></Box>)", name = std::to_string(++made);
        game.addFile("Below" + name + ".xml", formatText(popup, below));
        game.addFile("Above" + name + ".xml", formatText(popup, above));
        Ref<Node> screens[] = {createTemplate("Below" + name), createTemplate("Above" + name)};
        game.frames();
        Canvas canvas;
        canvas.begin(ui::screen().pixels);
        ui::draw(canvas);
        canvas.end();
        // Each veil lets 1 - alpha of the light through, and the shares multiply. If the upper
        // lets 0.4 through, the lower has to let 0.35 through for a darkness of 0.86.
        float light = 1;
        for (const Canvas::Quad& quad : canvas.quads()) light *= 1 - quad[0].colour.a / 255.f;
        EXPECT_NEAR(1 - light, darkness, 0.01f) << below << " below " << above;
        // The last quad is the upper veil, which keeps its full strength; so it is the lower one
        // that gives way.
        EXPECT_NEAR(canvas.quads().back()[0].colour.a / 255.f, styles::look(above).top.value.a / 255.f, 0.01f);
        for (auto& screen : screens) screen->destroy();
    }
}

TEST(Canvas, DrawsABoxOnlyIfSomeOfItCanBeSeen) {
    const Colour clear(0xFFFFFF, 0), red(0xFF0000);
    // The values are top, bottom, edge width and expected quads. The edge colour is red
    // throughout, so with both fills clear the width alone decides whether there is something to
    // see.
    const std::tuple<Colour, Colour, float, size_t> cases[] = {
        {clear, clear, 0, 0}, {clear, clear, 4, 1}, {red, clear, 0, 1}, {clear, red, 0, 1}};
    for (auto& [top, bottom, edge, quads] : cases) {
        Canvas canvas;
        canvas.begin({100, 100});
        canvas.box({{10, 10}, {80, 80}}, top, bottom, edge, red);
        canvas.end();
        EXPECT_EQ(canvas.quads().size(), quads) << top.value.a << ' ' << bottom.value.a << ' ' << edge;
    }
}

TEST(Styles, ABarKeepsItsRoundEndsAndYetGrowsWithEachShare) {
    TestGame game;
    for (FillFrom from : {FillFrom::left, FillFrom::right}) {
        constexpr float whole = 400, ends = 40;
        // Starting from the ends' 40 demands that even a share of 0.01, which would be 4 long,
        // comes out longer than the two round ends.
        float before = ends;
        for (float share : {0.01f, 0.05f, 0.1f, 0.25f, 0.9f}) {
            SCOPED_TRACE(share);
            Canvas canvas;
            canvas.begin({whole, ends});
            styles::look("bar.blue").paint(canvas, {whole, ends}, {share, from});
            canvas.end();
            // Taking local from pixel gives the middle of the quad, and taking half its width from
            // that gives its left edge.
            const Canvas::Vertex& corner = canvas.quads().at(0)[0];
            const float length = corner.half.x * 2, start = corner.pixel.x - corner.local.x - corner.half.x;
            EXPECT_NEAR(start, from == FillFrom::left ? 0 : whole - length, 0.01f);
            // The exchange hands out the previous length for the comparison and keeps this one for
            // the next share.
            EXPECT_GT(length, std::exchange(before, length));
            // Large shares are exact, such as 0.25 * 400 = 100. Smaller ones are left out here,
            // since 0.1 would give 40, no more than the ends need.
            if (share > 0.2f) EXPECT_NEAR(length, whole * share, 0.01f);
        }
    }
}

TEST(Styles, ANameThatIsGivenTwiceNamesBothPlaces) {
    TestGame game;
    logs::Capture log;
    // The body style stands before the include, so it is read first and keeps its size of 50; the
    // second one is reported with both places.
    game.addFile("Styles.xml", "<styles>\n<text name='body' size='50'/><include file='Styles/room.xml'/></styles>");
    game.addFile("Styles/room.xml", "<styles>\n<text name='own' size='9'/>\n<text name='body' size='9'/></styles>");
    styles::load();
    EXPECT_EQ(styles::text("own").size, 9);
    EXPECT_EQ(styles::text("body").size, 50);
    EXPECT_TRUE(log.has("Styles/room.xml:3: the text body is at Styles.xml:2 already"));
}

TEST_F(Layout, StylesReloadAndSurviveABrokenFile) {
    logs::Capture log;
    game.addFile("Styles.xml", R"(<styles><text name="body" size="50"/></styles>)");
    // The text is on screen before the styles are loaded, so it has to take on the new size by
    // itself.
    show(R"(<Box><Text name="It" text="A"/></Box>)");
    EXPECT_TRUE(styles::load());
    EXPECT_FALSE(styles::load());
    game.addFile("Styles.xml", "<styles><text");
    // A broken file counts as no reload, and the styles loaded before stay in force.
    EXPECT_FALSE(styles::load());
    game.frames();
    // Size 50 gives a line of 60, which shows that the text still follows the last good file.
    EXPECT_FLOAT_EQ(the("It")->extent.y, 60);
}
