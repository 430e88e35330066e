/*
 * Follows foam and water as time passes: on a car's paint, on the floor of a repair and in
 * rendered pictures. The `Wash` tests stroke a `CarPaint` without building a car, and `pass` plays
 * time before it develops the pixels they look at. The floor is tested by running a whole repair
 * from script commands. The `DrawnCar` tests render off screen and compare pixels or redrawn
 * areas, so each needs its window and game before its renderer.
 */
#include "car/model/paint_atlas.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "engine/space/wet_floor.h"
#include "support/repair_game.h"
#include "support/test_cars.h"
#include <gtest/gtest.h>

namespace {

class Wash : public testing::Test {
protected:
    static constexpr int width = 512;
    static constexpr float radius = 0.25f;

    // Start and end are the same point, so the stroke is one round dab. True lays foam and false
    // washes it off.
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
    // The paint and the door point are made from the shape, and members are initialised in the
    // order they stand here, so it has to come before them.
    std::shared_ptr<const CarShape> shape = CarShape::of("1001000", CarForm::fine);
    CarPaint paint{*shape, width, 1};
    const vec3 door{shape->bounds.high.x - 0.12f, 0.75f, 0.2f};
};

}

TEST_F(Wash, RunsCreepDownFromFoamAndCountForNothing) {
    spray(true);
    // No time passes, so the foam is measured before any run has formed.
    pass(0);
    const Bounds fresh = whitePart();
    const int counted = paint.covered(PaintLayer::foam, CarSurface::body);
    EXPECT_NEAR(fresh.size().z, 2 * radius, 0.15f);

    pass(6);
    EXPECT_LT(whitePart().low.y, fresh.low.y - 0.03f);
    EXPECT_NEAR(whitePart().high.y, fresh.high.y, 0.01f);
    // Runs are drawn but not counted, or a player would gain foam by waiting.
    EXPECT_EQ(paint.covered(PaintLayer::foam, CarSurface::body), counted);
    game.play(1);
    // A false result means that nothing changed any more, after seven seconds in all.
    EXPECT_FALSE(paint.develop(1 << 30)) << "they must come to rest";
}

TEST_F(Wash, WaterDriesInTwoSecondsAndLeavesNothingBehind) {
    // Foam must be there for the spray to wash off. Clearing the rest afterwards leaves water as
    // the only thing on the paint.
    paint.fill(PaintLayer::foam, true);
    spray(false);
    paint.fill(PaintLayer::foam, false);
    pass(1.9);
    EXPECT_TRUE(paint.water()) << "also when nobody has looked before";
    EXPECT_TRUE(whitePart().empty());
    // Together 2.4 seconds have passed, beyond the two that water lasts.
    pass(0.5);
    EXPECT_FALSE(paint.water());
    EXPECT_TRUE(paint.blank());
}

TEST(WashedFloor, GoesFromTheFoamToTheWaterAndThenDries) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1012000 Bubble Water \n play tool fast"), "");
    const auto floor = game.room()->node().findBelow<WetFloor>();
    EXPECT_FALSE(floor->wetPart().empty());
    ASSERT_EQ(game.run("wait tool Water \n wait 4"), "");
    ASSERT_TRUE(floor);
    // Four seconds after the foam the floor is still fully wet; drying must not begin before the
    // water has been used.
    EXPECT_EQ(floor->left(), 1);
    ASSERT_EQ(game.run("play tool fast \n wait 5"), "");
    EXPECT_FALSE(game.room()->node().findBelow<WetFloor>());
}

TEST(DrawnCar, WhatIsKeptThroughEachSmallChangeEqualsWhatIsDrawnAfresh) {
    constexpr int width = 320, height = 180;
    Window window{Window::OffScreen()};
    TestGame game;
    GameData::InitGame();
    game.addFile("Bay.xml", R"(<node><Place model="models/places/repair_room"/>
        <Camera at="0 1.8 -4.5" angles="15 0 0" fov="40"/><WetFloor/></node>)");
    const auto floor = createTemplate("Bay")->findBelow<WetFloor>();
    const auto car = builtCar(game, carNeeding("1001000", {OpeType::Bubble, OpeType::Water}));
    const CarHit door = *car->raycast({{0.3f, 0.75f, -4}, {0, 0, 1}});
    Renderer renderer(width, height);
    // Each change builds on those before it: foam has to be there before it can creep, and water
    // before it can dry. The empty ones leave all the work to the time played.
    const std::function<void()> changes[] = {
        [&] {
            for (int dent : {0, 1, 2}) car->PaintHandlerBody->setBlendShapeWeight(dent, 100);
        },
        [&] { car->PaintHandlerBumper->node().position.y += 0.3f; },
        [&] { car->PaintHandlerHood->node().hide(); },
        [&] { car->treat(OpeType::Bubble, door, door, 0.25f, 1); },
        [] {},  // runs creep
        [&] { car->treat(OpeType::Water, door, door, 0.5f, 1); },
        [] {},  // water dries
        [&] { floor->pour({-1, 0, -1.2f}, 0.6f, 1, 1); },
    };
    Picture before = renderer.capture();
    for (auto& change : changes) {
        change();
        // Several draws in a row let the renderer go on from its own kept picture more than once.
        for (int picture = 0; picture < 4; ++picture) {
            game.frames(6);
            renderer.draw();
        }
        const Picture kept = renderer.capture();
        // Resizing, even to the same size, makes the next picture start afresh to compare with the
        // kept one.
        renderer.resize(width, height);
        EXPECT_TRUE(kept.pixels == renderer.capture().pixels) << "change " << &change - changes;
        // The exchange compares with the picture of the previous step and stores this one. A
        // change that showed nothing would make the check above worthless.
        EXPECT_FALSE(kept.pixels == std::exchange(before, kept).pixels) << "change " << &change - changes;
    }
}

TEST(DrawnCar, ADentThatBlinksLeavesMostOfThePictureAsItWas) {
    constexpr int width = 540, height = 960;
    Window window{Window::OffScreen()};
    TestGame game;
    GameData::InitGame();
    game.addFile("Bay.xml", R"(<node><Place model="models/places/repair_room"/>
        <Camera at="-4 1.2 0" angles="15 90 0" fov="60"/></node>)");
    createTemplate("Bay");
    const auto car = builtCar(game, carNeeding("1001000", {OpeType::SheetMetal}));
    Renderer renderer(width, height);
    // A first full picture gives the draws below something to keep.
    renderer.capture();
    for (float brightness : {1.f, 0.5f}) {
        car->PaintHandlerBody->markBlendShape(0, brightness);
        game.frames();
        EXPECT_TRUE(renderer.draw());
        size_t drawn = 0;
        for (Area area : renderer.changes()) drawn += area.size();
        // The limit is a third of 518400 pixels, which is 172800. Areas are simply added, so any
        // overlap counts twice.
        EXPECT_LT(drawn, width * height / 3);
    }
}

TEST(DrawnCar, ItsShadowFallsOnAPoolOfLightOnTheFloor) {
    Window window{Window::OffScreen()};
    TestGame game;
    GameData::InitGame();
    game.addFile("Pool.xml", R"(<node><Camera at="0 6 0" angles="90 0 0" fov="60"/>
        <Shape form="plane" size="6 1 6" colour="#FFFFFF/99" shines="true" drawOrder="-1"/></node>)");
    createTemplate("Pool");
    Renderer renderer(200, 200);
    // Row 70, column 100 of a picture 200 wide: the middle column, 30 rows above the centre. The
    // camera looks straight down.
    auto besideTheDoor = [&] { return renderer.capture().pixels[70 * 200 + 100].g; };
    // The light is measured before the car is there; from 220 it would have to fall below 209.
    const int lit = besideTheDoor();
    builtCar(game, carNeeding("1001000", {}));
    EXPECT_GT(lit, 200);
    EXPECT_LT(besideTheDoor(), lit * 0.95);
}
