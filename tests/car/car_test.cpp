/*
 * Builds whole cars from records of the repairs they need, then treats, refits, recolours and
 * moves them and reads back the result as painted pixels, section looks, node positions and ray
 * hits. A record from carNeeding is changed where a test needs it and handed to builtCar; tests
 * that call InitCar themselves must also run the frames themselves. Paint is made over several
 * frames, so the pixel helper forces the remaining work before anything is compared. The fixture
 * also fails a test that leaves faults noted in the game.
 */
#include "car/decal.h"
#include "car/model/paint_atlas.h"
#include "engine/device/sound.h"
#include "framework/sound/sound_manager.h"
#include "support/test_cars.h"
#include <gtest/gtest.h>

namespace {

using enum OpeType;
// Types picked for how they differ: the rear-engined car opens its lid to another angle than the
// saloon, and the sled is ready one frame sooner.
const std::string saloon = "1001000", rearEngined = "1031000", sled = "1034000";

class Car : public testing::Test {
protected:
    // Members are constructed before this body runs, so the TestGame already exists when InitGame
    // is called.
    Car() { GameData::InitGame(); }
    // The body runs before the member game is destroyed, so its faults can still be counted here.
    ~Car() override { EXPECT_EQ(game.faults(), 0); }

    Ref<GameCarHandler> build(const std::vector<OpeType>& repairs, const std::string& type = saloon) {
        return builtCar(game, carNeeding(type, repairs));
    }

    TestGame game;
};

CarModel& modelOf(GameCarHandler* car) { return *car->CarModelRoot->find<CarModel>(); }

// Relies on the model's pieces standing in the same order as the shape's sections, so that an
// index found in one serves for the other. The name must exist in the shape: a miss would give an
// index one past the last section.
const SectionLook& lookOf(GameCarHandler* car, const std::string& section) {
    const auto& sections = car->Shape().sections;
    return modelOf(car)
        .pieces()[size_t(std::ranges::find(sections, section, &CarSection::name) - sections.begin())]
        .look;
}

// Gives a copy, so pixels taken before a treatment stay as they were. The huge argument to develop
// makes it finish pending paint at once instead of over frames; some tests call this for that
// effect alone, before they ask whether the paint is blank. A car with neither paint nor livery
// gives an empty list.
std::vector<glm::u8vec4> pixelsOf(GameCarHandler* car) {
    CarModel& model = modelOf(car);
    if (model.hasPaint()) model.paint().develop(1 << 30);
    else if (!model.livery()) return {};
    auto pixels = model.hasPaint() ? model.paint().pixels() : std::span(model.livery()->pixels);
    return {pixels.begin(), pixels.end()};
}

PartPtr partOf(PartType type, const std::string& id) {
    return std::make_shared<PartData>(PartData{.Type = type, .Id = id, .Group = int(type)});
}

}

TEST_F(Car, IsReadyAfterAFixedNumberOfFramesAndSaysSoOnce) {
    struct Case {
        std::string type;
        std::vector<OpeType> repairs;
        int frames;
    };
    // The counts are exact. With Bubble and Water, for example, the car must still be unready
    // after 5 frames and ready after the 6th. Sheet metal and oil add no frames to the plain
    // saloon's 4, while further paint layers do.
    for (const Case& row : std::vector<Case>{{saloon, {}, 4},
                                             {sled, {}, 3},
                                             {saloon, {SheetMetal, AddOil}, 4},
                                             {saloon, {Bubble, Water}, 6},
                                             {saloon, {Bubble, Water, Rust, Scratch}, 18}}) {
        auto car = GameCarHandler::Create(nullptr);
        car->InitCar(carNeeding(row.type, row.repairs), true, 64);
        int calls = 0;
        // Adds 1 only if the car already reports itself ready during the call, so a total of 1
        // proves both that the call came once and that it did not come too early.
        car->InitFinishedAc.add(car.get(), [&] { calls += car->Inited(); });
        game.frames(row.frames - 1);
        EXPECT_FALSE(car->Inited()) << row.frames;
        game.frames();
        EXPECT_TRUE(car->Inited()) << row.frames;
        // Runs well past readiness, to catch a second announcement.
        game.frames(30);
        EXPECT_EQ(calls, 1);
    }
}

TEST_F(Car, MayBeDestroyedWhileItsPaintIsMade) {
    auto car = GameCarHandler::Create(nullptr);
    car->InitCar(carNeeding(saloon, {Water}), false, 64);
    car->node().destroy();
    // Lets frames pass after the destruction, so that paint work still queued for the car would
    // show up as a fault. The Ref must have become empty by then.
    game.frames(10);
    EXPECT_FALSE(car);
}

TEST_F(Car, EachTreatmentUncoversWhatACarWithTheRestShows) {
    std::vector<OpeType> repairs{Water, Rust, Scratch};
    auto car = build(repairs);
    // First finishes Water and compares with a car that needs Rust and Scratch, then finishes Rust
    // and compares with one that needs Scratch only. The last repair is left for the lines after
    // the loop, as there is nothing left to compare it with.
    while (repairs.size() > 1) {
        auto before = pixelsOf(car);
        car->finishTreatment(repairs.front());
        EXPECT_EQ(car->treatedShare(repairs.front()), 1);
        repairs.erase(repairs.begin());
        // After the erase, front is the next repair, which the finished one must not have touched.
        EXPECT_EQ(car->treatedShare(repairs.front()), 0);
        EXPECT_TRUE(pixelsOf(car) != before);
        // Grinding off the rust leaves bare metal, which a car built with scratches alone does not
        // have. It has to be covered before the two can look the same.
        if (repairs.front() == Scratch) modelOf(car).paint().coverBareMetal();
        EXPECT_TRUE(pixelsOf(car) == pixelsOf(build(repairs)));
    }
    car->finishTreatment(Scratch);
    // Called only to develop the paint, since blank is asked right after it.
    pixelsOf(car);
    EXPECT_TRUE(modelOf(car).paint().blank());
}

TEST_F(Car, RustHidesItsScratchesAndEachVariantLooksDifferent) {
    for (OpeType repair : {Water, Rust, Scratch}) {
        std::vector<std::vector<glm::u8vec4>> seen;
        for (int variant : {1, 2, 3, 4, 5, 77}) {
            auto record = carNeeding(saloon, {repair});
            record->AllOpeList[0]->Index = variant;
            seen.push_back(pixelsOf(builtCar(game, record)));
            // The list already holds the newest picture, so a count of 1 means that it is unique.
            // Variant 77 must fall back to the look of one of the variants 1 to 5, which makes its
            // count 2.
            EXPECT_EQ(std::ranges::count(seen, seen.back()), variant == 77 ? 2 : 1) << nameOf(repair) << variant;
        }
    }
    EXPECT_TRUE(pixelsOf(build({Rust, Scratch})) == pixelsOf(build({Rust})));
}

TEST_F(Car, ResumesUnderFoamAndAWeakJetNeedsSeveralStrokes) {
    auto record = carNeeding(saloon, {Bubble, Water});
    // Marks the foam as done in the record before the car is built, as in a game taken up again.
    record->AllOpeList[0]->IsFinished = true;
    auto car = builtCar(game, record);
    EXPECT_EQ(car->treatedShare(Bubble), 1);
    CarHit nose = *car->raycast({{1.5f, 3, 0}, {0, -1, 0}}), tail = *car->raycast({{-1.9f, 3, 0}, {0, -1, 0}});
    // Start and end of the stroke are the same hit, which makes it a dab on one spot. One weak dab
    // must not yet count as washed; the second on the same place must.
    car->treat(Water, nose, nose, 0.25f, 0.3f);
    EXPECT_EQ(car->treatedShare(Water), 0);
    car->treat(Water, nose, nose, 0.25f, 0.3f);
    float dab = car->treatedShare(Water);
    EXPECT_GT(dab, 0);
    // A stroke from nose to tail at the default settings has to clear more than twice what the
    // dabs did.
    car->treat(Water, nose, tail);
    EXPECT_GT(car->treatedShare(Water), 2 * dab);
}

TEST_F(Car, ARepairWithoutAUsablePositionGetsOneAndNothingElseChanges) {
    // Covers a list with no position, one that is too high and one that is negative. The handler
    // writes the replacement, 0, back into the record itself.
    for (std::vector<int> positions : {std::vector<int>{}, {7}, {-1}}) {
        auto record = carNeeding(saloon, {Scratch});
        record->AllOpeList[0]->PosList = positions;
        record->ColorIndex = 2;
        auto car = builtCar(game, record);
        EXPECT_EQ(record->AllOpeList[0]->PosList, std::vector{0});
        EXPECT_EQ(record->ColorIndex, 2);
        EXPECT_EQ(car->treatedShare(Scratch), 0);
    }
}

TEST_F(Car, RustAndScratchesLieInOnePlaceWhateverTheRecordSays) {
    // The columns are the rust's position, the scratches' position and the one both must end with.
    // Position 7 is unusable, so 1 wins; -1 is unusable, so the scratches' 2 wins; when both are
    // usable, as with 2 and 1, the rust's is taken.
    for (auto& [rust, scratch, both] : {std::tuple{1, 7, 1}, {-1, 2, 2}, {2, 1, 2}}) {
        auto record = carNeeding(saloon, {Rust, Scratch});
        record->AllOpeList[0]->PosList = {rust};
        record->AllOpeList[1]->PosList = {scratch};
        builtCar(game, record);
        for (auto& operation : record->AllOpeList) EXPECT_EQ(operation->PosList, std::vector{both});
    }
}

TEST_F(Car, RaysFollowWhatIsMovedHiddenOrTakenAway) {
    auto car = build({});
    car->node().position = {10, 0, 0};
    // Starts at x = 15, ahead of the car at x = 10, and looks back along -x. In the world the nose
    // points to +x, so the surface hit must have a normal with a positive x.
    Ray atNose{{15, worldPosition(car->ModBumper).y, 0.5f}, {-1, 0, 0}};
    CarHit seated = *car->raycast(atNose);
    EXPECT_EQ(seated.surface, CarSurface::bumper);
    EXPECT_GT(seated.normal.x, 0.5f);

    // The bumper leaves the car but keeps its place in the world. Moved 1 towards the ray's start,
    // it is hit 1 sooner, while rest, the spot on the unmoved car, must stay the same.
    setParentInPlace(car->ModBumper, &world().scene());
    car->ModBumper->position.x += 1;
    CarHit carried = *car->raycast(atNose);
    EXPECT_NEAR(carried.distance, seated.distance - 1, 1e-3);
    EXPECT_LT(glm::distance(carried.rest, seated.rest), 1e-3);

    car->ModBumper->hide();
    EXPECT_NE(car->raycast(atNose)->surface, CarSurface::bumper);
    EXPECT_FALSE(car->raycast(atNose, 1));
}

TEST_F(Car, ABarLeavesWithTheBumperAndHangsClearOfItWhenItIsCrushed) {
    for (std::string type : {"1013000", "1037000"}) {
        auto car = builtCar(game, carNeeding(type));
        EXPECT_TRUE(car->ModBumper->findNode("bumper_bar")) << type;
        const CarShape& shape = car->Shape();
        auto fitting = std::ranges::find(shape.sections, "bumper_bar", &CarSection::name);
        ASSERT_NE(fitting, shape.sections.end()) << type;
        std::vector<CarVertex> crushed(fitting->vertexCount);
        // The identity matrix leaves the blend weight as the only cause of a change, so a larger z
        // than in the stored vertices means that the crush has pushed the bar forwards.
        shape.pose(*fitting, mat4(1), {.weights = {1}}, crushed);
        for (uint32_t i = 0; i < fitting->vertexCount; i++)
            ASSERT_GT(crushed[i].position.z, shape.vertices[fitting->firstVertex + i].position.z) << type;
    }
}

TEST_F(Car, TheOldWheelHasNailsAndTheNewOneSeats) {
    auto record = carNeeding(saloon, {ChangeWheel});
    record->AllOpeList[0]->Index = 2;
    auto car = builtCar(game, record);
    // Looks the group up anew at each call, so the result also holds after fitWheel has changed
    // what hangs on the hub. Wheels count from 0 and rims from 1, hence hub 2 belongs to rim_3.
    auto nails = [&] { return car->CreateRoot_WheelHub[2]->child(0)->descendants("Car_Nail_")[0]; };
    EXPECT_TRUE(lookOf(car, "rim_3").worn);
    EXPECT_FALSE(lookOf(car, "rim_4").worn);
    EXPECT_FALSE(nails()->shown());
    // The car stands lower while the tyre is flat. Adding that sink gives the height the nail will
    // have once the new wheel has lifted the car, so both positions can be compared below.
    vec3 firstNail = worldPosition(nails()->child(0)) + vec3(0, car->Shape().sinkOfFlatTyre(), 0);
    EXPECT_FALSE(nails()->child(0)->child(0));

    car->fitWheel(2);
    EXPECT_FALSE(lookOf(car, "rim_3").worn);
    for (Node* hub : car->CreateRoot_WheelHub) EXPECT_TRUE(hub->findNode("Car_Nail_Group")->shown()) << "all alike";
    EXPECT_LT(glm::distance(worldPosition(nails()->child(0)->child(0)), firstNail), 1e-5f);

    car->spinWheels(90);
    for (Node* hub : car->CreateRoot_WheelHub) {
        // Works because the car stands at the world's origin: a hub's position is then itself a
        // vector pointing outwards from the middle.
        EXPECT_GT(glm::dot(rightOf(hub), worldPosition(hub)), 0.5f) << "+x points outwards";
        EXPECT_NEAR(upOf(hub).x, 1, 1e-3) << "the top has rolled towards the nose";
    }
}

TEST_F(Car, SkippingLeavesAWholeCarWhateverWasHalfDone) {
    auto car = build({Bubble, Water, Rust, Scratch, SheetMetal, ChangeBumper, ChangeOilChip, ChangeWheel});
    car->InitEngine();
    GameOpeEngineHandler& bay = *car->EngineHandler;
    EXPECT_TRUE(bay.OilChipModels[0]->shown());
    EXPECT_EQ(lookOf(car, "body").weights[0], 1);
    EXPECT_EQ(lookOf(car, "plate_front").weights[0], 1);
    // From here the car is put into a half-done state: the oil cap is on its way off its seat and
    // the foam has just been finished. Skipping must settle all of it.
    vec3 capSeat = bay.oilCover->position;
    moveXTo(bay.oilCover, 1, 1);
    car->finishTreatment(Bubble);
    game.play(0.5);

    car->ForceFinishedAll();
    game.play(3);  // a finished wash shines for two seconds
    pixelsOf(car);
    EXPECT_TRUE(car->SelfData->IsClear());
    EXPECT_TRUE(modelOf(car).paint().blank());
    EXPECT_EQ(car->PaintHandlerBody->getBlendShapeWeight(0), 0);
    EXPECT_EQ(lookOf(car, "bumper").weights[0], 0);
    EXPECT_FALSE(lookOf(car, "rim_2").worn);
    // The cap must be back on its seat, although a move was under way when the skip came.
    EXPECT_EQ(bay.oilCover->position, capSeat);
    EXPECT_TRUE(!bay.OilChipModels[0]->shown() && bay.OilChipModels[1]->shown());
}

TEST_F(Car, TheLidOpensByItsEngineAndSlamsOnlyWhenItWasOpen) {
    world().root().addChild("Sound")->add<ZubSoundManager>();
    for (auto [type, angle] : {std::pair(saloon, 305.f), {rearEngined, 60.f}}) {
        auto car = build({}, type);
        car->InitEngine();
        // Both cars share one sound manager, so the list is emptied to let the slam be counted for
        // each car alone.
        sounds().started.clear();
        std::string calls;
        // The next call replaces this one before any time is played, so its callback must never be
        // heard; the expected text holds no "overtaken".
        car->SetCoverOpen(false, [&] { calls += "overtaken "; });
        car->SetCoverOpen(true, [&] { calls += "open "; });
        game.play(0.4);
        EXPECT_EQ(car->ModHood->angles.x, angle);
        EXPECT_TRUE(car->EngineRootModel->active() && !car->ModBumperInside->active());
        car->SetCoverOpen(false, [&] { calls += "shut"; });
        game.play(0.4);
        // The lid is already shut, so this must not start the slam a second time.
        car->SetCoverOpen(false);
        EXPECT_EQ(calls, "open shut");
        EXPECT_EQ(sounds().timesStarted("_Sounds/Closehood"), 1);
        EXPECT_TRUE(!car->EngineRootModel->active() && car->ModBumperInside->active());
    }
    bool called = false;
    // No time is played after the call, so the sled has to answer at once; a caller waiting for
    // the lid would otherwise hang.
    build({}, sled)->SetCoverOpen(true, [&] { called = true; });
    EXPECT_TRUE(called);
}

TEST_F(Car, SuspensionStartsInTheMiddleAndFollowsTheRecord) {
    auto record = carNeeding(saloon);
    // This first build is made only for its effect on the record, in which it enters the middle
    // value, 500. The same record then gets the ends 0 and 1000 for a second car.
    builtCar(game, record);
    for (int value : {record->BodyHeight, record->WheelWide, record->WheelEulr, record->DefaultBodyHeight})
        EXPECT_EQ(value, 500);
    record->BodyHeight = 0;
    record->WheelWide = record->WheelEulr = 1000;
    auto car = builtCar(game, record);
    EXPECT_FLOAT_EQ(car->CarBodyRoot->position.y, car->VecBodyHeight.x);
    for (size_t wheel = 0; wheel < 4; wheel++) {
        Node* hub = car->CreateRoot_WheelHub[wheel];
        // The shape's x runs across the car, but across the car is z in the world. The widest
        // setting moves a wheel out by 0.1 on its own side, hence the absolute values.
        EXPECT_NEAR(std::abs(worldPosition(hub).z), std::abs(car->Shape().wheelPlaces[wheel].x) + 0.1f, 1e-4);
        EXPECT_NEAR(hub->angles.z, 10, 1e-3);
    }
}

TEST_F(Car, ColoursComeFromTheSheetOrFromABoughtPart) {
    auto car = build({});
    vec3 stock = car->SelfData->Color();
    auto matteRed = std::make_shared<PartData>(PartData{.Star = 2, .Icon = "FF0000", .IsAbrazine = true});
    car->InitCarColor(matteRed);
    EXPECT_EQ(lookOf(car, "hood").finish, (CarFinish{{1, 0, 0}, CarFinish::matte}));
    EXPECT_FALSE(lookOf(car, "plate_front").finish);
    // No bought part is entered under "3", so the bumper goes back to the stock colour and to
    // gloss, whatever InitCarColor did before.
    car->SetOutlookByData("3");
    EXPECT_EQ(lookOf(car, "bumper").finish, (CarFinish{stock, CarFinish::glossy}));
}

TEST_F(Car, PartsHangOnTheirRootsAndMissingModelsLeaveThemEmpty) {
    // The cover's description lies in the folder of the car type, while the wheel's lies in the
    // one shared by all types. Both have the same file name, as both parts have the id "test".
    game.addFile("_Refit/1001000/Refit_test.xml", "<node name='Scoop'/>");
    game.addFile("_Refit/Refit_test.xml", "<node name='Alloy'/>");
    auto record = carNeeding(saloon);
    record->CurPartDic["1"] = partOf(PartType::Cover, "test");
    record->CurPartDic["6"] = partOf(PartType::WheelHub, "test");
    auto car = builtCar(game, record);
    EXPECT_TRUE(car->ModHood->findNode("Scoop"));
    EXPECT_EQ(car->CarWheelRoot->descendants("Alloy").size(), 4u);
    EXPECT_FALSE(car->CarWheelRoot->findNode("rim_1")->shown());

    // Ids without a file must clear what hung there before. The car's own rims, hidden under the
    // bought wheels, then have to come back.
    record->CurPartDic["1"] = partOf(PartType::Cover, "unknown");
    record->CurPartDic["6"] = partOf(PartType::WheelHub, "unknown");
    car->SetOutlookByData("1");
    car->SetOutlookByData("6");
    EXPECT_FALSE(car->CreateRoot_Cover->child(0));
    EXPECT_TRUE(car->CarWheelRoot->findNode("rim_1")->shown());
}

TEST_F(Car, DecalsStickWhereTheirRaysLandAndComeOffAgain) {
    game.addFile("green.png", Picture{1, 1, {{0, 255, 0, 255}}}.toPng());
    game.addFile("_Refit/1001000/Refit_test.xml", R"(<GameDecalOffset>
        <CarDecal name="Right" picture="green" radius="0.2" at="2 0.6 0" angles="0 -90 0"/>
        <CarDecal name="Roof_Top_" picture="green" at="0 3 0" angles="-90 0 0"/>
        <CarDecal name="Left" picture="green" radius="0.2" at="-2 0.6 0" angles="0 90 0"/></GameDecalOffset>)");
    auto record = carNeeding(saloon);
    record->CurPartDic["4"] = partOf(PartType::Decal, "test");
    auto car = GameCarHandler::Create(nullptr);
    // Must be set before InitCar places the decals, which is why this test does not use build. The
    // offset turns the right decal by 5 and the left by -5 and leaves the roof's alone.
    car->DecalEulrOffset = 5;
    car->InitCar(record, true, 64);
    game.frames(4);
    auto decals = car->node().findAll<CarDecal>();
    EXPECT_EQ(vec3(decals[0]->angle, decals[1]->angle, decals[2]->angle), vec3(5, 0, -5));
    auto green = [](glm::u8vec4 pixel) { return pixel.g > 230 && pixel.r == 0; };
    // A radius of 0.2 gives a square of 0.4 m. Two of them cover 0.32 m², and at 0.0004 m² for a
    // texel that is 800; the wide margin allows for curved panels and edges.
    EXPECT_NEAR(std::ranges::count_if(pixelsOf(car), green), 800, 300) << "2 × 0.4² m in 2 cm texels";

    record->CurPartDic.erase("4");
    car->SetOutlookByData("4");
    EXPECT_EQ(std::ranges::count_if(pixelsOf(car), green), 0);
}

TEST_F(Car, MotifsStandUprightForWhoSeesThemAndStripesRunOneWay) {
    constexpr int width = 256;
    // Only the upper half of the picture is green and the lower is clear, so the green texels show
    // which way the head of the sticker points.
    game.addFile("head.png", Picture{1, 2, {{0, 255, 0, 255}, {}}}.toPng());
    auto car = build({});
    auto zones = CarPart::madeFor(saloon);
    auto decal = car->node().addChild("Decal")->add<CarDecal>();
    decal->picture = "head";
    for (std::string zone : {"bonnet", "roof", "boot"})
        for (bool motif : {true, false}) {
            decal->zone = zone;
            decal->keepsShape = motif;
            const Livery livery(car->Shape(), width, decal->stickersFor(modelOf(car), *zones));
            Bounds head;
            for (const AtlasTexel& texel : findAtlasTexels(car->Shape(), width))
                if (livery.pixels[texel.pixel].a) head.add(texel.position);
            ASSERT_FALSE(head.empty()) << zone;
            // In the shape's own space +z runs towards the nose. A motif on the roof or boot has
            // its head that way and reads upright from behind; on the bonnet it is turned round
            // for someone in front. Stripes keep one direction in all zones.
            bool headTowardsNose = head.middle().z > zones->find("decal_" + zone)->at.z;
            EXPECT_EQ(headTowardsNose, motif && zone != "bonnet") << zone << motif;
        }
}

TEST_F(Car, StripesEndInOneLineWhereTheTailTurnsDown) {
    constexpr int width = 1024;
    constexpr float strip = 0.01f, leastJump = 0.012f;  // metres
    game.addFile("green.png", Picture{1, 1, {{0, 255, 0, 255}}}.toPng());
    for (const char* type : {"1001000", "1009000", "1019000", "1039000"}) {
        auto car = builtCar(game, carNeeding(type));
        auto decal = car->node().addChild("Decal")->add<CarDecal>();
        decal->picture = "green";
        decal->zone = "boot";
        const Livery livery(car->Shape(), width, decal->stickersFor(modelOf(car), *CarPart::madeFor(type)));
        // Maps strips 1 cm wide across the car to the rearmost green texel in them, the one with
        // the lowest z. An x of 0.237 falls into strip 23; floor puts -0.005 into strip -1, where
        // a plain cast would mix it into strip 0.
        std::map<int, vec3> ends;
        for (const AtlasTexel& texel : findAtlasTexels(car->Shape(), width)) {
            if (!livery.pixels[texel.pixel].a || texel.border) continue;
            auto [end, isNew] = ends.emplace(int(std::floor(texel.position.x / strip)), texel.position);
            if (texel.position.z < end->second.z) end->second = texel.position;
        }
        // Also keeps the loop below valid, since it steps past the first entry before it tests for
        // the end.
        ASSERT_GT(ends.size(), 80u) << type;
        int jumps = 0;
        // The map is sorted, so next is the neighbouring strip. A height difference above 12 mm
        // between two ends means that the stripe breaks off in steps there.
        for (auto end = ends.begin(), next = std::next(end); next != ends.end(); end = next++)
            jumps += std::abs(next->second.y - end->second.y) > leastJump;
        EXPECT_EQ(jumps, 0) << type;
    }
}

TEST_F(Car, DecalsSpareAWingOfBlackPlastic) {
    constexpr int width = 512;
    game.addFile("green.png", Picture{1, 1, {{0, 255, 0, 255}}}.toPng());
    for (auto [type, isPainted] : {std::pair{"1020000", true}, {"1032000", false}, {"1042000", false}}) {
        auto car = builtCar(game, carNeeding(type));
        auto decal = car->node().addChild("Decal")->add<CarDecal>();
        decal->picture = "green";
        decal->zone = "boot";
        const Livery livery(car->Shape(), width, decal->stickersFor(modelOf(car), *CarPart::madeFor(type)));
        auto wing = std::ranges::find(car->Shape().sections, "factory_wing", &CarSection::name);
        // Takes the wing's bounds to its place on the car and goes 0.1 below their top, so that a
        // green texel above this height lies on the blade and not on the boot lid.
        const float blade = wing->bounds.through(wing->rest).high.y - 0.1f;
        const bool isGreen = std::ranges::any_of(findAtlasTexels(car->Shape(), width), [&](const AtlasTexel& texel) {
            return livery.pixels[texel.pixel].a && texel.position.y > blade && !texel.border;
        });
        EXPECT_EQ(isGreen, isPainted) << type;
    }
}

TEST_F(Car, FactoryStripesDoNotStrikeOutWhatIsStuckOnThem) {
    for (CarForm form : {CarForm::fine, CarForm::race, CarForm::distant}) {
        auto shape = CarShape::of("1042000", form);
        auto darkButHidden = [](const CarVertex& vertex) { return vertex.colour.r < 70 && vertex.paint.z == 1; };
        int stripes = 0;
        // A section counts only if all its vertices are both dark and marked by paint.z, so other
        // dark parts stay out. An empty section would count too, as all_of is true for an empty
        // range.
        for (const CarSection& section : shape->sections)
            stripes += std::ranges::all_of(std::span(shape->vertices).subspan(section.firstVertex, section.vertexCount),
                                           darkButHidden);
        EXPECT_EQ(stripes, 2) << "on the bonnet, and behind the cabin";
    }
}

TEST_F(Car, AKingCarWearsItsMaterialsAndNoOtherColour) {
    GameData::AllCarKingTypeDic["1002000_100"] = {.CarId = "1002000", .CarKingFileName = "Test", .TypeId = 100};
    GameData::AllCarKingGldDic["1002000"] = {GameData::AllCarKingTypeDic["1002000_100"]};
    game.addFile("_Trump/Test/Materials/Kaede_100.xml", "<CarMaterial colour='#0000FF' shine='1'/>");
    auto record = carNeeding("1002000");
    record->TrumpIndex = 100;
    auto car = builtCar(game, record);
    // Offers a red finish that must be ignored: the panels keep the blue from the material file.
    car->InitCarColor(std::make_shared<PartData>(PartData{.Star = 2, .Icon = "FF0000"}));
    for (const char* panel : {"body", "hood", "bumper"})
        EXPECT_EQ(lookOf(car, panel).finish, (CarFinish{{0, 0, 1}, 1})) << panel;
    EXPECT_FALSE(lookOf(car, "window").finish) << "its material is missing";

    // No king type is entered for 55, so the body must fall back to the shape's own colour.
    record->TrumpIndex = 55;
    EXPECT_EQ(lookOf(builtCar(game, record), "body").finish->colour, car->Shape().ownColour);
}

TEST_F(Car, PlatesAreLetteredFromTheRecordAndSurviveThePurchase) {
    // The lettering is part of the mesh, so two plates read the same exactly when their vertex
    // positions are equal. The number of cars bought must not alter it, but the kilometres do.
    auto plateOf = [&](const CarPtr& record) {
        const CarShape& shape = builtCar(game, record)->Shape();
        const CarSection& plate = *std::ranges::find(shape.sections, "plate_rear", &CarSection::name);
        std::vector<vec3> points;
        for (uint32_t i = 0; i < plate.vertexCount; i++)
            points.push_back(shape.vertices[plate.firstVertex + i].position);
        return points;
    };
    auto record = carNeeding(saloon);
    record->CarStar = std::make_shared<CarStar>();
    auto first = plateOf(record);
    record->BuyCarNum = 7;
    EXPECT_EQ(plateOf(record), first);
    record->CarStar->Km = 52'000;
    EXPECT_NE(plateOf(record), first);
}

TEST_F(Car, GroundMetalShowsUntilItIsSprayedOrNothingFollows) {
    for (bool scratched : {false, true}) {
        auto car = scratched ? build({Rust, Scratch}) : build({Rust});
        CarPaint& paint = modelOf(car).paint();
        // Empties the scratch layer, so that bare metal is all that can keep the paint from being
        // blank after the rust is gone.
        paint.fill(PaintLayer::scratch, false);
        car->finishTreatment(Rust);
        pixelsOf(car);
        EXPECT_EQ(paint.blank(), !scratched);
        // Also runs for the car that never had scratches, where it must leave the paint blank.
        car->finishTreatment(Scratch);
        pixelsOf(car);
        EXPECT_TRUE(paint.blank());
    }
}

TEST_F(Car, AFlatTyreLiesOnTheGroundHoweverFarTheCarHasRolled) {
    auto car = build({ChangeWheel});
    int wheel = car->SelfData->AllOpeList[0]->Index;
    const CarShape& shape = car->Shape();
    auto section = std::ranges::find(shape.sections, tyreOf(wheel), &CarSection::surface);
    const CarModel::Piece& tyre = modelOf(car).pieces()[size_t(section - shape.sections.begin())];
    // Poses the tyre with its present place and look at each call, so the same lambda measures it
    // flat and, after fitWheel, round.
    auto extent = [&] {
        std::vector<CarVertex> posed(section->vertexCount);
        shape.pose(*section, *modelOf(car).placeOf(tyre), tyre.look, posed);
        Bounds bounds;
        for (const CarVertex& vertex : posed) bounds.add(vertex.position);
        return bounds;
    };
    // At 140 degrees a flat side that turned with the wheel would have left the ground. The low
    // end must still be at 0, and the tyre at least 4 cm lower than a round one.
    car->spinWheels(140);
    EXPECT_NEAR(extent().low.y, 0, 0.004);
    EXPECT_LT(extent().high.y, 2 * shape.wheelRadius - 0.04f);
    car->fitWheel(wheel);
    EXPECT_NEAR(extent().high.y, 2 * shape.wheelRadius, 0.004);
}

TEST_F(Car, ATestStamperRustsTheCarsThatItsChildrenPointAt) {
    // The third child, at height 9, points over the car and must add nothing. The other two meet
    // the same body, which has to be listed once.
    game.addFile("Stamper.xml", R"(<CarTempRustCreator OnlyForTest="true">
        <node at="0 0.6 -3"/><node at="0.3 0.6 -3"/><node at="0 9 -3"/></CarTempRustCreator>)");
    auto car = build({});
    auto stamper = create<CarTempRustCreator>("Stamper");
    game.frames();
    EXPECT_EQ(stamper->PaintModels, RefList<Node>{car->ModBody});
    EXPECT_GT(modelOf(car).paint().covered(PaintLayer::rust, CarSurface::body), 0);
}
