/// The nose of every car, and what is screwed to it.
#include "support/test_cars.h"
#include <gtest/gtest.h>

namespace {

using Triangles = std::vector<std::array<CarVertex, 3>>;

/// What a model shows, in its own frame, of the sections that `wanted` picks.
Triangles shownBy(const CarModel& model, const std::function<bool(const CarSection&)>& wanted) {
    // A piece that `placeOf` gives no place for adds nothing, so an empty result means that
    // nothing picked is on show.
    Triangles shown;
    const CarShape& shape = model.shape();
    // Piece i draws section i, so one index serves both lists.
    for (size_t i = 0; i < model.pieces().size(); i++) {
        const CarSection& section = shape.sections[i];
        auto place = model.placeOf(model.pieces()[i]);
        if (!place || !wanted(section)) continue;
        std::vector<CarVertex> vertices(section.vertexCount);
        shape.pose(section, *place, model.pieces()[i].look, vertices);
        // Indices count through the vertices of the whole shape, but `vertices` holds this section
        // alone. With `firstVertex` 100, index 103 reads `vertices[3]`.
        for (uint32_t k = section.firstIndex; k < section.firstIndex + section.indexCount; k += 3) {
            auto corner = [&](uint32_t at) { return vertices[shape.indices[at] - section.firstVertex]; };
            shown.push_back({corner(k), corner(k + 1), corner(k + 2)});
        }
    }
    return shown;
}

// The triangles are copied once, with their colours, so a car has to be painted before its `Nose`
// is made.
struct Nose {
    Triangles triangles;

    explicit Nose(const GameCarHandler& car)
        : triangles(shownBy(*car.CarModelRoot->find<CarModel>(), [](const CarSection& section) {
              return section.name == "body" || section.name == "bumper" || section.name == "shelf";
          })) {}

    /// How far behind a point it lies, and how light it is there.
    std::pair<float, float> behind(vec3 point) const {
        // Where the ray meets nothing the answer is a distance of 10 and no light, which callers
        // see as far away.
        std::pair<float, float> nearest(10, 0);
        // The ray starts 1 ahead of the point so that it also meets a surface in front of it. For
        // a point at z 2.00 and a bumper at 2.05 it starts at 3.00, hits after 0.95 and gives
        // -0.05: the point is sunk.
        const Ray ray{point + vec3(0, 0, 1), {0, 0, -1}};
        for (const auto& [a, b, c] : triangles)
            if (auto distance = ray.toTriangle(a.position, b.position, c.position);
                distance && *distance - 1 < nearest.first)
                nearest = {*distance - 1, float(a.colour.g) / 255};
        return nearest;
    }
};

class OnTheNose : public testing::Test {
protected:
    OnTheNose() { GameData::InitGame(); }
    ~OnTheNose() override { EXPECT_EQ(game.faults(), 0); }

    void eachCar(const std::vector<OpeType>& repairs, const std::function<void(GameCarHandler&)>& check) {
        for (const auto& [type, configuration] : GameData::AllCarConfigurationDic) {
            SCOPED_TRACE(type);
            auto car = builtCar(game, carNeeding(type, repairs));
            // A failed ASSERT inside `check` leaves only that function, so the car is still
            // destroyed before the next one is built.
            if (!car->isHumanPowered()) check(*car);
            car->node().destroy();
        }
    }

    TestGame game;
};

}

TEST_F(OnTheNose, ThePlateLiesOnTheCrushedBumperAndLeavesWithIt) {
    int plates = 0;
    eachCar({OpeType::ChangeBumper}, [&](GameCarHandler& car) {
        const Nose nose(car);
        const Triangles plate = shownBy(*car.CarModelRoot->find<CarModel>(),
                                        [](const CarSection& section) { return section.name == "plate_front"; });
        for (const auto& triangle : plate) {
            const float gap = nose.behind(triangle[0].position).first;
            EXPECT_GT(gap, 0) << "it is sunk";
            EXPECT_TRUE(gap < 0.11f || gap > 1) << gap;  // far: a corner hangs below a low bumper
        }
        if (plate.empty()) return;
        plates++;
        EXPECT_TRUE(car.ModBumper->findNode("plate_front")) << "it stays when the bumper comes off";
    });
    // Cars without a front plate return early, and this count keeps the test from passing when
    // hardly a plate was looked at.
    EXPECT_GT(plates, 20);
}

TEST_F(OnTheNose, BlackBumpersAndMouthsTakeNoColour) {
    constexpr int darkestPaint = 76;
    eachCar({}, [](GameCarHandler& car) {
        // This paint has no green. A black of (20, 20, 20) that took it would lose its green and
        // show a difference far above 5.
        car.paintBody({vec3(1, 0, 1)});
        for (const auto& triangle : shownBy(*car.CarModelRoot->find<CarModel>(),
                                            [](const CarSection& section) { return section.name == "bumper"; }))
            for (const CarVertex& vertex : triangle)
                if (vertex.colour.r < darkestPaint) ASSERT_LT(std::abs(vertex.colour.r - vertex.colour.g), 5);
    });
}

TEST_F(OnTheNose, TheStaysOfASplitterEndOnSheetMetal) {
    eachCar({}, [](GameCarHandler& car) {
        const auto& sections = car.Shape().sections;
        if (!std::ranges::find(sections, "bumper", &CarSection::name)->coloured) return;  // black all over
        // White paint tells sheet metal from a dark mouth: a light above 0.4 means a green above
        // 102.
        car.paintBody({vec3(1)});
        const Nose nose(car);
        car.AddModel("_Refit/Refit_110004", car.CreateRoot_Bumper);
        vec3 top(0);
        for (CarModel* splitter : car.CreateRoot_Bumper->findAll<CarModel>())
            for (const auto& triangle : shownBy(*splitter, [](const CarSection& section) { return section.metal; }))
                for (const CarVertex& vertex : triangle)
                    if (vertex.colour.g > 200 && vertex.position.y > top.y) top = vertex.position;  // its accent is red
        // The point is moved 0.03 ahead of the stay's top, so a gap below 0.06 puts the surface
        // less than 0.03 behind the top. A stay that runs into the metal passes too.
        const auto [gap, light] = nose.behind(top + vec3(0, 0, 0.03f));
        EXPECT_LT(gap, 0.06f);
        EXPECT_GT(light, 0.4f) << "it stands in the mouth";
    });
}
