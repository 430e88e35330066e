/*
 * Checks the yard around the ports: what happens on opening, the icons of the cars, the queue of
 * popups, the camera and the touches on bubbles and buildings. State set in the callback of
 * openYard is there when the scene starts, so it stands for what an earlier visit left. Tests then
 * move fingers in screen pixels and let time pass. Several touch tests depend on the camera,
 * because a drag or pinch shifts the points on the screen until the view has gone home.
 */
#include "car/pictures/car_icon.h"
#include "core/cars/car_stock.h"
#include "core/garage/showroom.h"
#include "core/scene_id.h"
#include "framework/game/game_manager.h"
#include "framework/guide/guide_turn.h"
#include "framework/popups/popup.h"
#include "support/yard_game.h"
#include <gmock/gmock.h>

namespace {
class Yard : public testing::Test, public YardGame {
protected:
    void TearDown() override { EXPECT_EQ(faults(), 0); }

    // The entries share one popup, so the Info text is what tells them apart. Of two orders, the
    // higher one opens first.
    static ZubPopQue note(const std::string& info, int order) {
        ZubPopQue entry("_Popup/GameCarBarnFullPopup", order);
        entry.Info = info;
        return entry;
    }
};
}

TEST_F(Yard, OpensWithoutUnrepairedCarsAndWithWhatWasSoldMeanwhile) {
    CarPtr repaired, givenUp;
    openYard([&] {
        repaired = LoadedGame::ownCar();
        givenUp = LoadedGame::ownCar("1003000", 3, true);
        port(2).startSale(LoadedGame::ownCar());
        // The clock moves on after the sale has begun, so the yard opens with the car already sold
        // and must show the money without a car.
        now = now + days;
    });
    EXPECT_TRUE(CarStock::owns(*repaired));
    EXPECT_FALSE(CarStock::owns(*givenUp));
    EXPECT_TRUE(tag(2).SelfUIState->UIState[2]->active());
    EXPECT_TRUE(cars().empty());
    EXPECT_FALSE(world.root().findBelow<GameCarScreenImage>()) << "without graphics, no icon can be taken";
}

TEST_F(Yard, PhotographsTheCarsThatLackTheirIcon) {
    // A stub that returns one pixel stands in for the graphics. It is static and would outlive the
    // test, so it is reset further down.
    Studio::photographer = [](const Studio&) { return Picture{1, 1, {{}}}; };
    CarPtr garaged, photographed, sold;
    openYard([&] {
        // Declares the existing icons to be of the current style, so only missing ones are due and
        // the file written below has to survive.
        CarStock::iconsTakenIn = CarStock::iconStyle;
        CarStock::keep(CarStock::makeReward("1035000", 0));
        port(2).startSale(LoadedGame::ownCar());
        for (CarPtr* car : {&garaged, &photographed, &sold}) *car = LoadedGame::ownCar();
        savedFiles().write(CarStock::iconFile(*photographed), "its own");
    });
    // The car goes before its picture is taken; an icon must not be stored for it afterwards.
    CarStock::remove(sold);
    play(3);
    Studio::photographer = nullptr;
    // The exact list also shows that neither the reward nor the car on the port got a file.
    EXPECT_THAT(savedFiles().list(".png"),
                testing::ElementsAre(CarStock::iconFile(*garaged), CarStock::iconFile(*photographed)));
    EXPECT_EQ(savedFile(CarStock::iconFile(*photographed)), "its own");
}

TEST_F(Yard, PhotographsTheCarsOfAnOlderBuildAnewAndOnlyOnce) {
    Studio::photographer = [](const Studio&) { return Picture{1, 1, {{}}}; };
    CarPtr car;
    openYard([&] {
        car = LoadedGame::ownCar();
        savedFiles().write(CarStock::iconFile(*car), "of an older build");
        // This popup holds the photos back: after 2 seconds the old file is still there, and only
        // closing the popup lets the work begin.
        SellYard::AddPop(note("comes in smoothly", 0));
    });
    play(2);
    EXPECT_EQ(savedFile(CarStock::iconFile(*car)), "of an older build");
    ZubDialogManager::existPopupList().front()->ClosePopup();
    play(2);
    Studio::photographer = nullptr;
    EXPECT_NE(savedFile(CarStock::iconFile(*car)), "of an older build");
    EXPECT_TRUE(CarStock::wantingIcon().empty());
}

TEST_F(Yard, ShortVisitsRenewEachPhotoOfAnOlderBuildOnceAndAMissingOneFirst) {
    Studio::photographer = [](const Studio&) { return Picture{1, 1, {{}}}; };
    std::vector<std::string> taken, expected;
    CarPtr sold;
    openYard([&] {
        CarStock::iconStoredAc.add(&world.root(), [&](const std::string& file) { taken.push_back(file); });
        for (int car = 0; car < 6; ++car) {
            sold = LoadedGame::ownCar();
            expected.push_back(CarStock::iconFile(*sold));
            savedFiles().write(expected.back(), "of an older build");
        }
        // The seventh car has no file at all, so it is expected ahead of the six whose pictures
        // are merely old.
        expected.insert(expected.begin(), CarStock::iconFile(*LoadedGame::ownCar()));
    });
    CarStock::remove(sold);
    // The sold car was the last one added, and the insertion at the front left it at the end, so
    // pop_back removes just its file.
    expected.pop_back();
    int visits = 1;
    // Opening the yard was the first visit, hence the start at 1. Each one lasts only 0.7 seconds,
    // and the work has to go on where the last visit stopped; the limit of 20 ends the loop if it
    // makes no progress.
    for (; CarStock::iconsTakenIn != CarStock::iconStyle && visits < 20; ++visits) {
        play(0.7);
        enter(SceneId::CarsSell);
    }
    Studio::photographer = nullptr;
    EXPECT_GT(visits, 2) << "too long a visit to show anything";
    // The order and the number are both compared, so a photo taken twice fails as well as one left
    // out.
    EXPECT_EQ(taken, expected);
}

TEST_F(Yard, QueuedPopupsOpenInTheirOrderAndTheGiftComesAfterThem) {
    openYard([] {
        GameData::GiveGoldenLandoverState = 1;
        // The last is queued first, and two entries share the order 100: the higher number goes
        // first, and equal ones keep the order in which they were added.
        for (auto entry : {note("last", 0), note("first", 100), note("second", 100)}) SellYard::AddPop(entry);
    });
    for (std::string expected : {"first", "second", "last"}) {
        ASSERT_EQ(ZubDialogManager::existPopupList().size(), 1u);
        EXPECT_EQ(ZubDialogManager::existPopupList()[0]->PopQue->Info, expected);
        // The gift must not arrive while a queued popup is still open, so the garage stays empty
        // until the last one is closed.
        EXPECT_TRUE(GameData::SaveData->AllCarDic.empty());
        ASSERT_EQ(script("back \n wait 1"), "");
    }
    ASSERT_EQ(GameData::SaveData->AllCarDic.size(), 1u);
    EXPECT_TRUE(GameData::SaveData->AllCarDic.begin()->second->isKingCar());
    EXPECT_EQ(GameData::GiveGoldenLandoverState, 2);
    EXPECT_TRUE(popupOpen("GameMixGetRewardPopup"));
}

TEST_F(Yard, TheGroundFollowsTheFingerAndTheCameraFindsHome) {
    openYard();
    YardCamera& view = *yard().View;
    Node* spot = &tag(1).node();
    vec2 start = ui::pointAt(ui::placeOf(tag(1).SelfUIState->UIState[0])), seen = pointOf(spot), way{150, 200};
    // The drag starts right on a bubble, so it has to move the ground and must not count as a tap.
    drag(start, start + way);
    play(0.5);
    // The same spot of the ground has to stay under the finger, give or take 15 pixels.
    EXPECT_LT(glm::distance(pointOf(spot), seen + way), 15);
    EXPECT_FALSE(ZubDialogManager::hasPopup()) << "a drag that begins on a bubble is no tap on it";

    view.OnPinchEvent(-10);
    // The view is still away after 4.3 seconds and exactly home after 5.5, so a way back that
    // starts or ends at another time fails on one side.
    play(4.3);
    EXPECT_NE(view.node().position, view.CarmrePos);
    play(1.2);
    EXPECT_EQ(view.node().position, view.CarmrePos);
    EXPECT_EQ(view.m_camera->size, 18);
}

TEST_F(Yard, ABubbleHearsAThumbThatSlidesAsItTapsButNoneThatMovesTheView) {
    openYard([] { LoadedGame::ownCar(); });
    const vec2 atEdge{20, 900}, bubble = pointOf(tag(1).BubbleSpot) - vec2(0, 30);
    const struct {
        const char* what;
        vec2 farthest, end, otherThumb;  // the last from its start at the edge
        // The farthest point decides, not the end: the trembling thumb crosses 28 pixels but stays
        // within 14 of its start and is heard, while the one that comes back from far away is not.
        // Sliding by 18 in both directions is still a tap, moving by 40 is a look around.
        bool hears;
    } hands[] = {{"slides", {18, 18}, {18, 18}, {0, 0}, true},
                 {"trembles", {14, 0}, {-14, 0}, {2, 2}, true},
                 {"looks around", {40, 0}, {40, 0}, {0, 0}, false},
                 {"looks around and comes back", {150, 90}, {0, 0}, {0, 0}, false},
                 {"pinches", {0, 0}, {0, 0}, {60, 0}, false}};
    for (auto& hand : hands) {
        for (bool another : {false, true}) {
            // A case in which the other thumb moves makes no sense without that thumb.
            if (!another && hand.otherThumb != vec2(0)) continue;
            SCOPED_TRACE(formatText("{0}, {1}", hand.what, another ? "while another thumb rests" : "alone"));
            if (another) ui::finger(atEdge, true, 1);
            play(0.1);
            pressAt(bubble);
            moveFinger(bubble + hand.farthest, 0.1);
            moveFinger(bubble + hand.end, 0.1);
            if (another) ui::finger(atEdge + hand.otherThumb, true, 1);
            frames();
            // The other thumb lifts first here, so the remaining one ends the gesture alone and
            // must still not be taken for a tap.
            if (another && !hand.hears) ui::finger(atEdge + hand.otherThumb, false, 1);
            frames();
            release();
            play(0.5);
            EXPECT_EQ(ZubDialogManager::hasPopup(), hand.hears);
            if (hand.hears) EXPECT_EQ(script("back"), "");
            if (another) ui::finger(atEdge, false, 1);
            // Waits until the view is home again, because the point of the bubble was computed
            // only once, before the loop.
            play(YardCamera::idleSeconds + 2);
        }
    }
}

TEST_F(Yard, AThumbThatRestsWhileOthersTapOpensNothingAsItLifts) {
    openYard([] { LoadedGame::ownCar(); });
    const vec2 bubble = pointOf(tag(2).BubbleSpot) - vec2(0, 30), onPort = pointOf(&tag(2).node(), {0, 0, -0.5f});
    for (vec2 rests : {vec2(20, 900), onPort, bubble}) {
        // A short and a long rest, so that neither its length nor its place turns the lifting
        // thumb into a tap.
        for (double seconds : {0.2, 0.8}) {
            SCOPED_TRACE(formatText("{0} {1}, for {2} s", rests.x, rests.y, seconds));
            ui::finger(rests, true, 1);
            play(seconds);
            tapPort(1);
            play(0.5);
            ASSERT_TRUE(ZubDialogManager::hasPopup());
            ASSERT_EQ(script("back \n wait 1"), "");
            ui::finger(rests, false, 1);
            play(0.5);
            EXPECT_FALSE(ZubDialogManager::hasPopup());
        }
    }
}

TEST_F(Yard, ZoomAndPanKeepTheirLimits) {
    openYard();
    YardCamera& view = *yard().View;
    struct Case {
        float pinch, stretched, resting, furtherOut;
    };
    // The pinch may stretch the size to 12 or 42, from where it springs back to 14 or 38. The room
    // to pan grows by as much as the view is closer than 38: 38 - 14 = 24 more, and none at 38
    // itself.
    for (auto [pinch, stretched, resting, furtherOut] : {Case{8, 12, 14, 24}, Case{-99, 42, 38, 0}}) {
        view.OnPinchEvent(pinch);
        EXPECT_EQ(view.m_camera->size, stretched);
        play(0.6);
        EXPECT_EQ(view.m_camera->size, resting);
        view.node().position.x = 500;
        frames();
        EXPECT_FLOAT_EQ(view.node().position.x, view.MoveLimitBaseV4.y + furtherOut);
    }
}

TEST_F(Yard, TheWayHomeEndsInAVeryTallWindowThatGrows) {
    openYard();
    yard().View->node().position.x -= 3;
    ui::setScreen({400, 1600});
    SellYard::ShowSellTip();
    play(0.3);
    EXPECT_FALSE(GuideTurn::isFree());
    // The window grows while the view is on its way, which changes the place it is heading for.
    // The turn has to become free all the same, since it blocks whatever else wants to open.
    ui::setScreen({400, 2000});
    play(3);
    EXPECT_TRUE(GuideTurn::isFree()) << "nothing could open any more";
}

TEST_F(Yard, ABuildingLightsUpUnderTheFingerAndIsADoor) {
    openYard();
    auto showroom = yard().node().findNode("Building_Showroom");
    auto glow = [&] { return showroom->find<Surface>()->highlight != Tint(0, 0); };
    yard().View->OnPinchEvent(-14);
    frames();
    vec2 wall = pointOf(showroom, {-2, 2, 0});

    pressAt(wall);
    frames();
    EXPECT_TRUE(glow());
    // Moving by 40 pixels makes the press a drag, so the light has to go out and the release must
    // not open the door.
    moveFinger(wall + vec2(-40, 0), 0.1);
    release();
    frames();
    EXPECT_FALSE(glow());
    EXPECT_FALSE(GameManager::InLoading);

    // The point is computed anew, because the drag has moved the building on the screen.
    tapAt(pointOf(showroom, {-2, 2, 0}));
    frames(2);
    EXPECT_TRUE(GameManager::inScene(SceneId::CarsPort));
}

TEST_F(Yard, AnIdlePlayerWithACarIsShownTheFirstFreePort) {
    // With port 0 locked, the first free one is port 1, so the tip has to appear there.
    openYard([] { port(0).State = CarSellPort::locked; });
    play(7);
    EXPECT_FALSE(tag(1).SelfUITip) << "nothing to sell";
    LoadedGame::ownCar();
    // The lesson comes first, because a tip that is already shown would spoil the check that there
    // is none.
    for (bool lesson : {true, false}) {
        yard().m_InFtue = lesson;
        play(7);
        EXPECT_EQ(bool(tag(1).SelfUITip), !lesson) << "a lesson may be about that very car";
    }
    EXPECT_FALSE(tag(2).SelfUITip);
}

TEST_F(Yard, TwoThumbsCollectTheMoneyOfTwoCars) {
    openYard([&] {
        for (int each : {1, 2}) port(each).startSale(LoadedGame::ownCar());
        now = now + days;
    });
    // Both thumbs go down before either lifts, so the two presses overlap and each has to be
    // matched with its own release.
    for (bool down : {true, false})
        for (int thumb : {1, 2}) {
            ui::finger(pointOf(tag(thumb).BubbleSpot) - vec2(0, 30), down, thumb);
            play(0.1);
        }
    play(1.5);
    for (int each : {1, 2}) EXPECT_EQ(port(each).State, CarSellPort::open) << each;
}

TEST_F(Yard, TheStatueSpeaksAndTheShowroomsBubblePays) {
    openYard([] {
        GameData::SetModelWorkerStatueFinish();
        Showroom::AllCarRefitPortDic()[0].EarningsPrice = 120;
    });
    yard().View->OnPinchEvent(-14);
    frames();
    size_t textsBefore = ui::visibleTexts().size();
    tapAt(pointOf(yard().Trophy_001, {0, 1.5f, 0}));
    play(0.3);
    // The statue has to add exactly one text to those already on the screen.
    EXPECT_EQ(ui::visibleTexts().size(), textsBefore + 1);

    float goldBefore = gold();
    yard().SetRefitUI(true);
    ASSERT_EQ(script("tap portStateUI/PriceTxt"), "");
    EXPECT_EQ(gold(), goldBefore + 120);
    // The bubble must empty the earnings as it pays, or the same 120 could be collected again.
    EXPECT_EQ(Showroom::Earnings(), 0);
}
