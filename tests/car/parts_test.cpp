/// What can be bought for a car shows on it, and sits where it belongs.
#include "engine/space/particles.h"
#include "support/test_cars.h"
#include <gtest/gtest.h>
#include <set>

namespace {

using enum PartType;

std::vector<PartPtr> listed(PartType group) {
    // This is a copy, so the erasing below leaves the list in `GameData` whole.
    auto parts = GameData::PartDataGroupDic.at(int(group));
    std::erase_if(parts, [](const PartPtr& part) { return !part->isTuningPart(); });
    return parts;
}

// The record is written first because `SetOutlookByData` is told only the group and has to find
// the part there. Taking a part off works the same way: erase the entry, then call it again.
void fit(GameCarHandler& car, const PartPtr& part) {
    car.SelfData->CurPartDic[groupKey(part->Type)] = part;
    car.SetOutlookByData(groupKey(part->Type));
}

/// The vertices of all that is drawn as a car on and below a node, in the world.
std::vector<CarVertex> drawnVertices(const Node& root) {
    std::vector<CarVertex> all;
    for (CarModel* model : root.findAll<CarModel>())
        for (size_t i = 0; i < model->pieces().size(); i++) {
            const CarModel::Piece& piece = model->pieces()[i];
            auto place = model->placeOf(piece);
            if (!place || !model->active()) continue;
            const CarSection& section = model->shape().sections[i];
            // The list grows by one section and `pose` fills just that new tail, so the vertices
            // before it stay as they are.
            all.resize(all.size() + section.vertexCount);
            model->shape().pose(section, worldMatrix(&model->node()) * *place, piece.look,
                                std::span(all).last(section.vertexCount));
        }
    return all;
}

// It hashes raw bytes, so equal contents give equal digests within a run. The result has at least
// one digit even for an empty list, which leaves "" free to mean that there is nothing to see.
template<class Values> std::string digestOf(const Values& values) {
    auto bytes = std::as_bytes(std::span(values));
    return std::to_string(std::hash<std::string_view>()({reinterpret_cast<const char*>(bytes.data()), bytes.size()}));
}

std::string digestOfLivery(GameCarHandler& car) {
    auto livery = car.CarModelRoot->find<CarModel>()->livery();
    // A livery whose pixels all have alpha 0 counts as none.
    return livery && std::ranges::any_of(livery->pixels, &glm::u8vec4::a) ? digestOf(livery->pixels) : "";
}

/// Differs whenever the car would be drawn differently; names and templates do not count.
std::string looksOf(GameCarHandler& car, PartType group) {
    if (group == Decal) return digestOfLivery(car);
    // `drawnVertices` knows only car models. Flames and engine surfaces are other components, so
    // those two groups are told apart by their colours below.
    if (group != Engine && group != ExhaustPipe) return digestOf(drawnVertices(car.node()));
    std::string looks;
    if (group == ExhaustPipe) {
        for (Particles* flame : car.GasParent->findAll<Particles>())
            if (flame->emitting()) looks += digestOf(flame->colours);
        return looks;
    }
    for (Surface* surface : car.CreateRoot_Engine->findAll<Surface>())
        for (int material = 0; surface->active() && material < surface->part->meshCount; material++)
            looks += digestOf(surface->model->meshes[size_t(surface->part->mesh + material)].colour);
    return looks;
}

class Parts : public testing::Test {
protected:
    Parts() { GameData::InitGame(); }
    ~Parts() override { EXPECT_EQ(game.faults(), 0); }

    void eachWheeledCar(const std::function<void(GameCarHandler&)>& check) {
        for (const auto& [type, configuration] : GameData::AllCarConfigurationDic) {
            SCOPED_TRACE(type);
            auto car = builtCar(game, carNeeding(type));
            if (!car->isHumanPowered()) check(*car);
            car->node().destroy();
        }
    }

    Ref<GameCarHandler> king(const std::string& type, int variant, CarForm form = CarForm::fine) {
        auto record = carNeeding(type);
        // The variant has to be in the record before the car is built from it.
        record->TrumpIndex = variant;
        return builtCar(game, record, form);
    }

    TestGame game;
};

}

TEST_F(Parts, EveryListedPartGivesEveryCarThatOffersItAnotherLook) {
    eachWheeledCar([&](GameCarHandler& car) {
        // The engine, the open lid and the flames come first, since `looksOf` counts only active
        // surfaces and emitting flames.
        car.InitEngine();
        car.SetCoverOpen(true);
        car.SetGasTailEnable(true);
        for (PartType group : {Cover, Empennage, FrontBumper, WheelHub, Decal, Engine, ExhaustPipe}) {
            if ((group == Engine || group == ExhaustPipe) && car.SelfConfig->CarType != 0) continue;
            // The set starts with the car as it stands, so a part must differ from that look and
            // from each part of its group tried before it. Parts of earlier groups stay fitted,
            // which does no harm because the set is new for each group.
            std::set<std::string> seen{looksOf(car, group)};
            if (group == Engine || group == ExhaustPipe) EXPECT_FALSE(seen.contains("")) << "the factory's own";
            for (const PartPtr& part : listed(group)) {
                fit(car, part);
                std::string looks = looksOf(car, group);
                EXPECT_TRUE(!looks.empty() && seen.insert(looks).second) << part->Id;
            }
        }
    });
}

TEST_F(Parts, WingsStandOnSheetMetalAndSplittersClearTheGround) {
    eachWheeledCar([&](GameCarHandler& car) {
        fit(car, listed(Empennage).back());  // all have the same feet
        auto wing = drawnVertices(*car.CreateRoot_Empennage);
        // Sorted by height, the first thirty vertices are the lowest ones, which are the feet.
        std::ranges::sort(wing, {}, [](const CarVertex& vertex) { return vertex.position.y; });
        for (const CarVertex& foot : std::span(wing).first(30)) {
            // The ray starts 0.03 above the foot and reaches 0.06 down, so metal may lie up to
            // 0.03 above or below the foot.
            auto hit = car.raycast({foot.position + vec3(0, 0.03f, 0), {0, -1, 0}}, 0.06f);
            ASSERT_TRUE(hit) << "it floats, or is sunk";
            EXPECT_NE(hit->surface, CarSurface::window);
        }
        // The heights below are in the world, so the body's height is set before they are
        // measured.
        car.SetBodyHeight(0);
        fit(car, listed(FrontBumper).back());
        for (const CarVertex& vertex : drawnVertices(*car.CreateRoot_Bumper)) ASSERT_GT(vertex.position.y, 0);
    });
}

TEST_F(Parts, ABoughtPartTakesThePlaceOfTheFactorysAndItsColourFromTheCar) {
    auto car = builtCar(game, carNeeding("1024000"));
    auto wing = car->node().findNode("factory_wing"), scoop = car->node().findNode("factory_scoop");
    fit(*car, listed(Empennage)[0]);
    EXPECT_TRUE(!wing->shown() && scoop->shown());

    // The wing is already on when the colour changes and the bonnet is fitted afterwards, so both
    // orders are tried.
    car->InitCarColor(std::make_shared<PartData>(PartData{.Star = 2, .Icon = "FF00FF"}));
    // FF00FF is full red and blue without green, which sets it apart from white, grey and black.
    auto magenta = [](const CarVertex& vertex) { return vertex.colour.g == 0 && vertex.colour.r > 200; };
    EXPECT_TRUE(std::ranges::any_of(drawnVertices(*car->CreateRoot_Empennage), magenta));
    fit(*car, listed(Cover)[0]);
    EXPECT_TRUE(std::ranges::any_of(drawnVertices(*car->CreateRoot_Cover), magenta));

    // The wing goes without a change to the record, and after some frames the factory's own must
    // be back. The scoop stays hidden because the bought bonnet is still on.
    car->CreateRoot_Empennage->destroyChildren();
    game.frames();
    EXPECT_TRUE(wing->shown() && !scoop->shown());
}

TEST_F(Parts, WhatSitsOnTheLidOpensWithIt) {
    // The flag tells which part the lid carries: the wing with a rear engine, the bonnet
    // otherwise.
    for (auto [type, rearEngine] : {std::pair("1012000", false), {"1029000", true}, {"1022000", true}}) {
        auto car = builtCar(game, carNeeding(type));
        EXPECT_EQ(car->CreateRoot_Empennage->isWithin(car->ModHood), rearEngine) << type;
        EXPECT_EQ(car->CreateRoot_Cover->isWithin(car->ModHood), !rearEngine) << type;
    }
}

TEST_F(Parts, DecalsRunOnOverABoughtBonnetInWhateverOrderTheyAreTriedOn) {
    auto car = builtCar(game, carNeeding("1012000"));
    // Joins the digests of the liveries on the bought bonnet; "" means that none of its models has
    // one.
    auto printOnBonnet = [&] {
        std::string digests;
        for (CarModel* bonnet : car->CreateRoot_Cover->findAll<CarModel>())
            if (auto livery = bonnet->livery()) digests += digestOf(livery->pixels);
        return digests;
    };
    fit(*car, listed(Cover)[0]);
    EXPECT_EQ(printOnBonnet(), "");
    fit(*car, listed(Decal)[0]);
    const std::string stripes = printOnBonnet();
    EXPECT_NE(stripes, "");
    fit(*car, listed(Decal)[1]);
    EXPECT_NE(printOnBonnet(), stripes);
    // Here the decal is on before the bonnet, the reverse of the order above.
    fit(*car, listed(Cover)[1]);
    EXPECT_NE(printOnBonnet(), "");
    car->SelfData->CurPartDic.erase(groupKey(Decal));
    car->SetOutlookByData(groupKey(Decal));
    EXPECT_EQ(printOnBonnet(), "");
}

TEST_F(Parts, WhatABonnetHasOnItsPaintGivesWayToDecals) {
    auto car = builtCar(game, carNeeding("1012000"));
    car->InitCarColor(std::make_shared<PartData>(PartData{.Star = 2, .Icon = "FF00FF"}));
    auto whiteVertices = [&] {
        // The car is magenta, with no green, so its paint is never counted as white.
        auto white = [](const CarVertex& vertex) { return std::min(vertex.colour.r, vertex.colour.g) > 200; };
        return std::ranges::count_if(drawnVertices(*car->CreateRoot_Cover), white);
    };
    fit(*car, listed(Cover)[2]);
    const auto withBands = whiteVertices();
    // The pointer is used again after the decal is fitted, so the bands must be hidden and not
    // destroyed.
    const Node* bands = car->CreateRoot_Cover->findNode("flat_pattern");
    EXPECT_TRUE(bands->shown());
    fit(*car, listed(Decal)[0]);
    EXPECT_FALSE(bands->shown()) << "a decal would be torn at its edges";
    EXPECT_LT(whiteVertices(), withBands);
    car->SelfData->CurPartDic.erase(groupKey(Decal));
    car->SetOutlookByData(groupKey(Decal));
    EXPECT_EQ(whiteVertices(), withBands);
}

TEST_F(Parts, TheSledTakesNoneAndDoesNotFault) {
    auto sled = builtCar(game, carNeeding("1034000"));
    sled->prepareParts();
    // `fit` still writes each part into the sled's record; what must not appear is a `CarPart`
    // below its node.
    for (PartType group : {Cover, Empennage, FrontBumper, WheelHub, Decal, Engine, ExhaustPipe})
        fit(*sled, listed(group)[0]);
    game.frames();
    EXPECT_FALSE(sled->node().findBelow<CarPart>());
}

TEST_F(Parts, EveryKingHasGoldALiveryAndItsFixedPartsNearAndFar) {
    std::set<std::string> outlines;
    for (const auto& [key, row] : GameData::AllCarKingTypeDic)
        for (CarForm form : {CarForm::fine, CarForm::race, CarForm::distant}) {
            SCOPED_TRACE(key);
            auto car = king(row.CarId, row.TypeId, form);
            // The livery must outlast the removal of decals, since it belongs to the king and not
            // to a bought decal.
            car->CleanDecals();
            EXPECT_NE(digestOfLivery(*car), "");
            EXPECT_NE(car->bodyColour(), car->Shape().ownColour);
            for (auto [id, root] : {std::pair(row.WeiYiId, car->CreateRoot_Empennage),
                                    {row.QianChunId, car->CreateRoot_Bumper},
                                    {row.JinFengId, car->CreateRoot_Cover}})
                EXPECT_EQ(drawnVertices(*root).empty(), id.empty());
            auto golden = [&](const CarVertex& vertex) {
                // Twice the wheel's radius is the height of its top, so gold higher up on the body
                // does not count. A vertex of (212, 160, 50) is golden; white fails on its blue.
                return vertex.position.y < 2 * car->Shape().wheelRadius && vertex.colour.r > 180 &&
                       vertex.colour.g > 110 && vertex.colour.b < 90;
            };
            EXPECT_GT(std::ranges::count_if(drawnVertices(car->node()), golden), 100);
            // Two kings of one car may not share both wing and bonnet. The form is part of the key
            // because each king is built three times.
            EXPECT_TRUE(outlines.insert(row.CarId + row.WeiYiId + row.JinFengId + char(form)).second);
            car->node().destroy();
        }
}

TEST_F(Parts, ALiveryComesOutOfAWashAsItWas) {
    auto liveryOf = [](GameCarHandler& car) { return car.CarModelRoot->find<CarModel>()->livery(); };
    auto record = carNeeding("1012000", {OpeType::Water});
    // The decal is put into the record before the car is built, so the car arrives dirty with its
    // livery already on.
    record->CurPartDic[groupKey(Decal)] = listed(Decal)[2];
    auto car = builtCar(game, record);
    CarPaint& paint = car->CarModelRoot->find<CarModel>()->paint();
    auto showsLivery = [&] {
        // The pixels are brought up to date before they are compared.
        paint.develop(1 << 30);
        return std::ranges::equal(paint.pixels(), liveryOf(*car)->pixels);
    };
    EXPECT_FALSE(showsLivery());
    car->finishTreatment(OpeType::Water);
    // Water is still on the paint right after the wash and has to dry before the pixels can equal
    // the livery.
    game.play(3);
    EXPECT_TRUE(showsLivery());
    car->CleanDecals();
    paint.develop(1 << 30);
    // With the decal gone nothing may remain, so the wash has left no trace of its own.
    EXPECT_TRUE(paint.blank());
}

TEST_F(Parts, TheBayIsGrimyWhileWorkIsLeftThereAndANewEngineIsClean) {
    auto grimyLayers = [](Node* root) {
        return std::ranges::count_if(root->descendants("Grime"), [](const auto& layer) { return layer->shown(); });
    };
    auto car = builtCar(game, carNeeding("1012000", {OpeType::AddOil}));
    car->InitEngine();
    EXPECT_EQ(grimyLayers(car->CreateRoot_Engine), 1);
    fit(*car, listed(Engine)[0]);
    EXPECT_EQ(grimyLayers(car->CreateRoot_Engine), 0);
    // The new engine is clean, but the bay around it keeps its grime until the work is finished.
    EXPECT_GT(grimyLayers(car->EngineRootModel), 0);
    car->ForceFinishedAll();
    EXPECT_EQ(grimyLayers(car->EngineRootModel), 0);
}
