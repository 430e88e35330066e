/*
 * Tests painting and wiping on a picture so small that each pixel can be counted. The Brush
 * fixture sets up the PaintData under test with start and paints with dab, after which the tests
 * read the pixel data, the count still to do and the picture on show. The last test leaves the
 * fixture and drives the debug paint tools in two other set-ups by script.
 */
#include "debug/paint/paint_data.h"
#include "engine/test/play_script.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

namespace {
Picture plain(int side, glm::u8vec4 colour) { return {side, side, std::vector(side * side, colour)}; }

/// A picture of 4 x 4 and a solid brush of 2 x 2.
struct Brush : testing::Test {
    void start(PaintType type, uint8_t cover, int brushSide = 2) {
        image->show(plain(4, {0, 0, 0, cover}));
        data.InitData(image, plain(brushSide, glm::u8vec4(255)), plain(4, {200, 100, 50, 255}));
        data.CurType = type;
    }
    // Lets two frames pass first, so that the next update of the shown picture is due. Calling
    // PaintColor directly skips that wait.
    bool dab(vec2 uv) {
        game.frames(2);
        return data.PaintColor(uv, painted);
    }

    TestGame game;
    Ref<Image> image = world().scene().addChild("Image")->add<Image>();
    PaintData data;
    bool painted = false;
};
}

// At the corner just one pixel of the brush falls on the picture, and it counts as painted with
// the tenth dab. Rows of the shown picture start at the top, so the lower left is 3 * 4 + 0 = 12.
TEST_F(Brush, TenDabsOnACornerPaintItsOnePixel) {
    start(PaintType::Paint, 255);
    for (int count = 0; count < 9; ++count) dab({0, 0});
    EXPECT_EQ(data.CurNeexPaintCount, 16);
    dab({0, 0});
    EXPECT_EQ(data.CurNeexPaintCount, 15);
    EXPECT_EQ(image->picture->picture.pixels[12], glm::u8vec4(200, 100, 50, 255)) << "the lower left";
    // One pixel of 16 gives an eighth and not a sixteenth, because half the picture is enough to
    // finish.
    EXPECT_EQ(data.GetFinishedPercent(), 0.125f);
}

TEST_F(Brush, HalvesGoToTheEvenPixel) {
    start(PaintType::Paint, 255, 1);
    // Rounding halves up would give column 1 and miss the pixel checked below; to even, 0.5
    // becomes 0 and 1.5 becomes 2.
    dab({0.25f, 0.5f});  // 0.5 and 1.5
    EXPECT_GT(data.PaintPercent[0 + 4 * 2], 0);
}

TEST_F(Brush, WipingIsDoneBelowHalfAndShownAtMostEveryFiftiethOfASecond) {
    start(PaintType::Clear, 121);
    // Each dab wipes four of the 16 pixels, so 12 are left here and eight after the next.
    EXPECT_FALSE(dab({0.25f, 0.25f}));
    EXPECT_TRUE(painted);
    EXPECT_EQ(data.ColorArray[0].a, 95);
    EXPECT_FALSE(dab({0.75f, 0.25f})) << "eight are left, and that is not fewer than eight";
    // No frame has passed since the last dab: the data changes, but neither the shown picture nor
    // the result follows until the next dab.
    EXPECT_FALSE(data.PaintColor({0.25f, 0.75f}, painted));
    EXPECT_EQ(data.ColorArray[12].a, 95);
    EXPECT_EQ(image->picture->picture.pixels[0].a, 121);
    painted = false;
    EXPECT_TRUE(dab({0.25f, 0.75f}));
    // These pixels had been wiped already, so the dab finishes the job without painting anything.
    EXPECT_FALSE(painted);

    start(PaintType::Clear, 120);
    EXPECT_FALSE(dab({0.5f, 0.5f}));
}

TEST(PaintTools, TheOtherTwoSetUpsPaintToo) {
    const std::pair<const char*, const char*> cases[] = {
        {R"(TestPaintCode="true")", "drag 300 720 460 720 \n expect test car Bubble 0.003 and test car Rust 1"},
        {R"(UseOneUv="false")", "tap RustBtn \n drag 130 720 640 720 in 1 \n expect test car Rust 0.1"}};
    // The wait makes sure that the test car is there before the drag begins.
    for (auto& [setting, lines] : cases) {
        LoadedGame game;
        game.addFile("Variant.xml", std::string("<Debug.PaintTools ") + setting + "/>");
        createTemplate("Variant");
        EXPECT_EQ(playScript(game, std::string("wait test car Bubble 0 \n") + lines), "") << setting;
    }
}
