#include "car/model/paint_atlas.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "engine/script/player.h"
#include "engine/space/prop.h"
#include "engine/space/wet_floor.h"
#include "support/repair_game.h"
#include <gtest/gtest.h>

namespace {

class Wash : public testing::Test {
protected:
    static constexpr int width = 512;
    static constexpr float radius = 0.25f;

    void spray(bool foam) { paint.stroke(PaintLayer::foam, foam, door, door, radius, 1, allSurfaces); }
    void pass(double seconds) {
        game.play(seconds);
        paint.develop(1 << 30);
    }
    Bounds whitePart() const {
        Bounds white;
        for (const AtlasTexel& texel : findAtlasTexels(*shape, width))
            if (texel.surface == CarSurface::body && paint.pixels()[texel.pixel].b > 200) white.add(texel.position);
        return white;
    }

    TestGame game;
    std::shared_ptr<const CarShape> shape = CarShape::of("1001000", CarForm::fine);
    CarPaint paint{*shape, width, 1};
    const vec3 door{shape->bounds.high.x - 0.12f, 0.75f, 0.2f};
};

/// Draws every few frames, as a slow machine would.
class Watcher : public ScriptStage {
public:
    explicit Watcher(Renderer& renderer) : renderer(renderer) {}
    void playFrame() override {
        world().frame();
        if (world().frameNumber % 5 == 0) renderer.draw();
    }

private:
    Renderer& renderer;
};

}

TEST_F(Wash, RunsCreepDownFromFoamAndCountForNothing) {
    spray(true);
    pass(0);
    const Bounds fresh = whitePart();
    const int counted = paint.covered(PaintLayer::foam, CarSurface::body);
    EXPECT_NEAR(fresh.size().z, 2 * radius, 0.15f);

    pass(6);
    EXPECT_LT(whitePart().low.y, fresh.low.y - 0.03f);
    EXPECT_NEAR(whitePart().high.y, fresh.high.y, 0.01f);
    EXPECT_EQ(paint.covered(PaintLayer::foam, CarSurface::body), counted);
    game.play(1);
    EXPECT_FALSE(paint.develop(1 << 30)) << "they must come to rest";
}

TEST_F(Wash, WaterDriesInTwoSecondsAndLeavesNothingBehind) {
    paint.fill(PaintLayer::foam, true);
    spray(false);
    pass(0.1);
    ASSERT_TRUE(paint.water());
    paint.fill(PaintLayer::foam, false);
    pass(1.8);
    EXPECT_TRUE(paint.water());
    EXPECT_TRUE(whitePart().empty());
    pass(0.5);
    EXPECT_FALSE(paint.water());
    EXPECT_TRUE(paint.blank());
}

TEST(SlowDrawnRepair, WhatIsKeptThroughEachToolEqualsWhatIsDrawnAfresh) {
    constexpr int width = 144, height = 256;
    Window window{Window::OffScreen()};
    RepairGame game;
    ASSERT_EQ(game.run("repair 1012000 Bubble Water ChangeBumper SheetMetal:1 ChangeWheel:2"), "");
    game.room()->node().findBelow<Place>()->reflects = false;  // or each change would have all drawn anew
    Renderer renderer(width, height);
    Watcher watcher(renderer);
    for (std::string tool : {"Bubble", "Water", "ChangeBumper", "SheetMetal", "ChangeWheel"}) {
        ASSERT_EQ(game.run("wait tool " + tool + "\n wait 1"), "");
        renderer.capture();
        ScriptPlayer::Progress progress;
        ScriptPlayer(watcher, progress).play(Script::fromText("play tool slow for 2"));
        const Picture kept = renderer.capture();
        renderer.resize(width, height);
        EXPECT_TRUE(kept.pixels == renderer.capture().pixels) << tool;
        if (tool == "Water") EXPECT_EQ(game.room()->node().findAll<WetFloor>().size(), 1u) << "it is handed on";
        ASSERT_EQ(game.run("play tool fast"), "");
    }
    EXPECT_FALSE(game.room()->node().findBelow<WetFloor>()) << "it has dried";
}
