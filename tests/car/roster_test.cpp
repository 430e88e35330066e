/// Every car of the roster, with what the tools need of it.
#include "support/test_cars.h"
#include <gtest/gtest.h>

namespace {

using enum OpeType;

class Roster : public testing::Test {
protected:
    Roster() { GameData::InitGame(); }
    ~Roster() override { EXPECT_EQ(game.faults(), 0); }

    void eachCar(const std::vector<OpeType>& repairs, int position, const std::function<void(GameCarHandler&)>& check) {
        // An empty or short roster would let every loop below pass without a check.
        ASSERT_GT(GameData::AllCarConfigurationDic.size(), 30u);
        for (const auto& [type, configuration] : GameData::AllCarConfigurationDic) {
            SCOPED_TRACE(type + ", position " + std::to_string(position));
            auto car = builtCar(game, carNeeding(type, repairs, position));
            // This one leaves `eachCar` altogether, so the cars after it are not tried.
            ASSERT_TRUE(car->Inited());
            check(*car);
            car->node().destroy();
        }
    }

    TestGame game;
};

/// Whatever of the car the repair room's orbit shows.
void eachPlaceInSight(const GameCarHandler& car, const std::function<void(const CarHit&)>& visit) {
    for (float pitch : {25.f, 50.f})
        for (float yaw = 0; yaw < 360; yaw += 45) {
            // Adding the pitch to the yaw staggers the two rings: the lower one looks from 25, 70
            // and so on, the upper one from 50, 95 and so on.
            View view = View::lookingAt({0, 0.75f, 0}, yaw + pitch, pitch, 5.85f, 72);
            // About 15 by 13 rays go out from each of the 16 views, so one place may be visited
            // many times.
            for (float x = -0.4f; x <= 0.4f; x += 0.057f)
                for (float y = -0.48f; y <= 0.25f; y += 0.06f)
                    if (auto hit = car.raycast({view.eye, glm::normalize(view.turn * vec3(x, y, 1))})) visit(*hit);
        }
}

/// Rubs over the middle of the screen, where neither the list of repairs nor an edge is in the finger's way.
void treatFromView(GameCarHandler& car, OpeType treatment, const Camera& view) {
    // Seven columns by six rows of dabs, each with a radius of 0.15. Points where the ray misses
    // the car are passed over.
    for (float x = 130; x <= 640; x += 85)
        for (float y = 450; y <= 950; y += 100)
            if (auto hit = car.raycast(view.rayThrough({x, y}))) car.treat(treatment, *hit, *hit, 0.15f);
}

}

TEST_F(Roster, FoamReachesEverySurfaceFromTheOrbit) {
    eachCar({Bubble, Water}, 0, [](GameCarHandler& car) {
        EXPECT_EQ(car.treatedShare(Bubble), 0);
        EXPECT_EQ(car.treatedShare(Water), 0);
        eachPlaceInSight(car, [&](const CarHit& hit) { car.treat(Bubble, hit, hit); });
        EXPECT_GT(car.treatedShare(Bubble), 0.97f);
        const CarPaint& paint = car.CarModelRoot->find<CarModel>()->paint();
        // A car driven by muscle is checked on its first surface only.
        for (size_t index = 0; index < (car.isHumanPowered() ? 1 : carSurfaceCount); index++)
            EXPECT_GT(paint.covered(PaintLayer::foam, CarSurface(index)), 0.8 * paint.texelCount(CarSurface(index)))
                << "surface " << index;

        car.finishTreatment(Bubble);
        int bare = 0;  // as a wing without a place in the paint picture stays
        // This counts rays and not places, so one bare spot seen from several views adds up.
        eachPlaceInSight(car, [&](const CarHit& hit) { bare += !car.isWashed(Bubble, hit); });
        EXPECT_LT(bare, 15) << "wipers and rails have hardly a texel";
    });
}

TEST_F(Roster, DamageLiesOnTheBodyAndWithinItsView) {
    for (int position : {0, 1, 2})
        eachCar({Rust, Scratch, SheetMetal}, position, [&](GameCarHandler& car) {
            vec3 dent = worldPosition(car.dentAnchors[size_t(position)]);
            const Camera& view = *car.dentViews[size_t(position)];
            vec3 onScreen = view.toScreen(dent);
            EXPECT_LT(glm::distance(vec2(onScreen), vec2(384, 683)), 120);
            // The ray goes through the point where the dent appears on screen. If it hits the car
            // far from the dent, another part stands in front.
            auto seen = car.raycast(view.rayThrough(onScreen));
            ASSERT_TRUE(seen);
            EXPECT_LT(glm::distance(seen->point, dent), 0.15f) << "something hides the dent";
            // Rubbing away rust right at the dent must gain almost nothing, which shows that
            // hardly any lies there.
            car.treat(Rust, *seen, *seen, 0.2f);
            EXPECT_LT(car.treatedShare(Rust), 0.01f) << "rust hides the dent";

            for (auto [treatment, stamper] : {std::pair(Rust, car.RustCreater), {Scratch, car.ScratchCreater}}) {
                EXPECT_EQ(stamper->PaintModels[0], car.ModBody);
                // The share starts near 0, so what is measured afterwards comes from the strokes
                // made through this camera.
                EXPECT_LT(car.treatedShare(treatment), 0.01f);
                treatFromView(car, treatment, *stamper->PaintCameras[size_t(position)]);
                EXPECT_GT(car.treatedShare(treatment), 0.99f) << nameOf(treatment);
            }
        });
}

TEST_F(Roster, TheOpenLidShowsEveryPartOfTheBay) {
    eachCar({AddOil}, 0, [&](GameCarHandler& car) {
        car.InitEngine();
        // Only cars of type 0 have a bay to look into; the others must have no handler and are
        // left here.
        ASSERT_EQ(bool(car.EngineHandler), car.SelfConfig->CarType == 0);
        if (!car.EngineHandler) return;
        EXPECT_FALSE(car.EngineRootModel->active());
        car.SetCoverOpen(true);
        // The bay is looked at only after the lid has had time to move.
        game.play(0.4);
        const GameOpeEngineHandler& bay = *car.EngineHandler;
        // The sign folds both layouts into one check: with a rear engine, a part at x -1.2 gives
        // 1.2.
        float end = car.SelfData->RearEngine() ? -1 : 1;
        vec3 eye = toWorld(bay.EngineRoot, {1, 1.4f, 0});  // of somebody who leans over it
        for (Node* part : {bay.oilCover, bay.AntiFreezeCover, bay.GlassWaterCover, bay.AirChipModels[1],
                           bay.OilChipModels[1], bay.ElectricClip_1, bay.ElectricClip_2}) {
            EXPECT_TRUE(part->active()) << part->name;
            EXPECT_GT(worldPosition(part).x * end, 0.3f) << part->name;
            vec3 top = worldPosition(part) + vec3(0, 0.03f, 0);
            // The ray runs from just above the part towards the eye, so any hit is a piece of the
            // car in the way.
            EXPECT_FALSE(car.raycast({top, glm::normalize(eye - top)})) << part->name << " is covered";
        }
        EXPECT_NEAR(forwardOf(bay.oilCover).x, end, 1e-3);
    });
}

TEST_F(Roster, EveryCarHasADistantFormWithFewerTriangles) {
    eachCar({}, 0, [&](GameCarHandler& car) {
        auto distant = builtCar(game, car.SelfData, CarForm::distant);
        // There are three indices to a triangle in both forms, so their counts compare like
        // triangles. A car with 30000 must have a distant form with fewer than 22500.
        EXPECT_LT(distant->Shape().indices.size(), car.Shape().indices.size() * 3 / 4);
        EXPECT_LT(glm::distance(distant->Shape().bounds.size(), car.Shape().bounds.size()), 0.25f);
        EXPECT_EQ(distant->CreateRoot_WheelHub.size(), car.isHumanPowered() ? 0u : 4u);
        // The car was built without repairs, so nothing has called for a paint picture.
        EXPECT_FALSE(car.CarModelRoot->find<CarModel>()->hasPaint()) << "a clean car needs no paint";
        distant->node().destroy();
    });
}

TEST_F(Roster, BrakeLampsOfTheFormForTheRaceShineOnBothSidesOfTheTailOnly) {
    eachCar({}, 0, [&](GameCarHandler& car) {
        auto raced = builtCar(game, car.SelfData, CarForm::race);
        int left = 0, right = 0, ahead = 0;
        for (const CarSection& section : raced->Shape().sections)
            for (size_t i = 0; i < section.lampLight.size(); i++) {
                if (section.lampLight[i] < 0.2f) continue;
                // `rest` brings the vertex from its section into the frame of the car, where the
                // sides can be told apart.
                vec3 place = section.rest * vec4(raced->Shape().vertices[section.firstVertex + i].position, 1);
                // Front comes before side: a lit vertex at z above 0 counts as ahead, whatever its
                // x. One at (-0.6, 0.7, -2) counts as left.
                ++(place.z > 0 ? ahead : place.x < 0 ? left : right);
            }
        EXPECT_GT(left, 20);
        EXPECT_GT(right, 20);
        EXPECT_EQ(ahead, 0);
        raced->node().destroy();
    });
}
