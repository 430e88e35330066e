/*
 * Takes icons, photos and previews of a car and checks what is saved, shown and turned. The
 * fixture puts in a photographer that returns blank pictures of the size asked for, so no renderer
 * is needed, and gathers save and delete events in one string. The icon tests mostly go through
 * `capture`, which starts a renewal, waits until it is done and expects its node to have left the
 * world. Some tests swap the photographer or the file store to see how a capture copes.
 */
#include "car/pictures/car_icon.h"
#include "car/pictures/car_photo.h"
#include "car/pictures/car_preview.h"
#include "core/events.h"
#include "support/test_cars.h"
#include <gtest/gtest.h>

namespace {

class FullDisk : public MemoryFiles {
    bool write(const std::string&, const std::string&) override { return false; }
};

class CarPictures : public testing::Test {
protected:
    CarPictures() {
        GameData::InitGame();
        car = carNeeding("1018000");
        car->BuyCarNum = 10001;
        // Events are joined without a separator, so an expected string has the next event right
        // behind ".png".
        ZubEvents::SaveDataAc.add(&world().root(), [this](auto& name, auto&, auto*) { events += "save " + name; });
        ZubEvents::DeleteDataAc.add(&world().root(), [this](auto& name) { events += "delete " + name; });
        Studio::photographer = [](const Studio& studio) {
            glm::ivec2 size(studio.pixels);
            return Picture{size.x, size.y, std::vector<glm::u8vec4>(size_t(size.x * size.y))};
        };
    }
    ~CarPictures() override {
        // The photographer is static and may hold references to a test's local variables, so it
        // must not outlive the test.
        Studio::photographer = nullptr;
        EXPECT_EQ(game.faults(), 0);
    }

    void capture() {
        Wait taken = GameCarScreenImage::renew(car);
        EXPECT_TRUE(game.playUntil([&] { return taken.await_ready(); }, 1));
        // The node that took the picture is looked for only after further frames, which give it
        // time to go.
        game.frames();
        EXPECT_FALSE(world().root().findBelow<GameCarScreenImage>());
    }

    TestGame game;
    CarPtr car;
    std::string events;
};

}

TEST_F(CarPictures, AnIconIsSavedForTheCloudLoadedAndDeleted) {
    EXPECT_FALSE(GameCarScreenImage::LoadSprite(*car));
    capture();
    EXPECT_EQ(GameCarScreenImage::LoadSprite(*car)->size(), vec2(256));
    GameCarScreenImage::DeleteImageCache(*car);
    EXPECT_FALSE(GameCarScreenImage::LoadSprite(*car));
    EXPECT_EQ(events, "save ico_1018000_10001.pngdelete ico_1018000_10001.png");

    events.clear();
    // A car with number 0 gets an icon file as well, but neither saving nor deleting it may be
    // announced.
    car->BuyCarNum = 0;
    capture();
    EXPECT_TRUE(GameCarScreenImage::LoadSprite(*car));
    EXPECT_EQ(events, "");

    savedFiles().write("ico_1018000_0.png", "damaged");
    // A file that cannot be read is deleted by the attempt to load it, so that it counts as
    // missing.
    EXPECT_FALSE(GameCarScreenImage::LoadSprite(*car));
    EXPECT_FALSE(savedFiles().has("ico_1018000_0.png")) << "the yard takes only what is missing";
}

TEST_F(CarPictures, AnIconIsTheMeanOfSeveralPhotosWithoutADarkRim) {
    std::vector<vec2> views;
    Studio::photographer = [&](const Studio& studio) {
        const glm::u8vec4 red(200, 0, 0, 255), clear(0);
        views.emplace_back(studio.camera()->node().angles);
        // The first photo is red, the second clear, and so on. Half of them cover the pixel, so
        // alpha is 255 / 2, rounded to 128. Red stays 200 because clear photos must not weigh in;
        // a plain mean would darken it to 100.
        return Picture{1, 1, {views.size() % 2 ? red : clear}};
    };
    capture();
    EXPECT_EQ(GameCarScreenImage::LoadSprite(*car)->picture.pixels[0], glm::u8vec4(200, 0, 0, 128));
    for (vec2 view : views) EXPECT_EQ(std::ranges::count(views, view), 1) << "the same photo twice is no smoother";
}

TEST_F(CarPictures, ACaptureEndsOnAFullDiskAndWithoutARenderer) {
    Files& saved = savedFiles();
    FullDisk full;
    useFiles(resources(), full);
    capture();
    // The old store goes back before `full` leaves its scope.
    useFiles(resources(), saved);
    Studio::photographer = nullptr;
    capture();
    EXPECT_FALSE(GameCarScreenImage::LoadSprite(*car));
    EXPECT_EQ(events, "");
}

TEST_F(CarPictures, AListThatIsOpenShowsAnIconAsSoonAsItIsTaken) {
    auto addImage = [] { return world().root().addChild("Icon")->add<Image>(); };
    Ref<Image> image = addImage(), ofNextCar = addImage();
    showCarIcon(image, *car);
    showCarIcon(ofNextCar, *car);
    // The row is given to another car while it still waits, and the first car's icon must not land
    // in it.
    showCarIcon(ofNextCar, *carNeeding("1018000"));
    EXPECT_FALSE(image->picture);
    capture();
    EXPECT_TRUE(image->picture);
    EXPECT_FALSE(ofNextCar->picture);
}

TEST_F(CarPictures, ACarSoldDuringItsCaptureLeavesNoFile) {
    GameCarScreenImage::renew(car);
    // The deletion comes while the capture is still under way, and the second played below lets it
    // run out.
    GameCarScreenImage::DeleteImageCache(*car);
    game.play(1);
    EXPECT_FALSE(GameCarScreenImage::LoadSprite(*car));
}

TEST_F(CarPictures, ThePreviewGoesBackToAWholeTurn) {
    auto preview = ShowCarItem::Create(nullptr, car);
    // The yaw goes to the nearest multiple of 360: 190 is closer to 360 than to 0, and 170 is not.
    for (auto [angle, whole] : {std::pair(370.f, 360.f), {190, 360}, {170, 0}, {-30, 0}}) {
        preview->CamYaw->yaw = angle;
        preview->SetCarmreVector(true);
        EXPECT_EQ(preview->CamYaw->yaw, whole);
    }
}

TEST_F(CarPictures, OnlyAModelPhotoTurnsAndAllGetReadyWhileTheChatIsAway) {
    RefList<ComCarCreateRT> rigs;
    // Only place 1 is created with false as its last argument, and it is the one that must turn
    // below.
    for (int place = 0; place <= 9; place++) rigs.push_back(ComCarCreateRT::Create(car, place, place != 1));
    EXPECT_EQ(rigs[4]->node().position, rigs[0]->node().position);
    EXPECT_NE(rigs[3]->node().position, rigs[0]->node().position);
    ComCarCreateRT::ShowHideAc(false);
    // Cars must finish loading although their rigs are hidden.
    game.play(0.5);
    for (ComCarCreateRT* rig : rigs) EXPECT_TRUE(rig->CarHandler->Inited() && !rig->active());

    ComCarCreateRT::ShowHideAc(true);
    rigs[1]->ResetEulr();
    float start = rigs[0]->CamYaw->yaw;
    game.play(1);
    EXPECT_EQ(rigs[0]->CamYaw->yaw, start);
    // In one second the rig turns by 20 times its sensitivity; the tolerance allows for the length
    // of a frame.
    EXPECT_NEAR(rigs[1]->CamYaw->yaw, start + 20 * rigs[1]->CamYaw->sensitivity.x, 0.5f);
}

TEST_F(CarPictures, APhotoLooksAtTheSideThatIsHurt) {
    for (int position : {0, 1, 2}) {
        SCOPED_TRACE(position);
        auto rig = ComCarCreateRT::Create(carNeeding("1018000", {OpeType::SheetMetal}, position), 1, true);
        const Node* dent = rig->CarHandler->dentAnchors[size_t(position)];  // its +x points out of the panel
        // The camera must stand more than 1 out from the panel, on the dent's own side.
        EXPECT_GT(toLocal(dent, worldPosition(&rig->ChildCamera->node())).x, 1);
    }
}
