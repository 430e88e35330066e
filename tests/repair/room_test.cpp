/*
 * Plays whole visits to the repair room: arrival, operations, evaluation and the way out, for own
 * cars, customers' orders, lessons, and the show and refit modes of the same scene. Tests set up
 * the global state, such as CurCar, CurMessage and CurSceneType, in the launch callback, then
 * drive the game by script or touch. Afterwards they check which scene follows, who owns the car
 * and what was counted. The last tests watch the list's name plates and the camera's path and
 * timing.
 */
#include "core/cars/car_stock.h"
#include "core/garage/barn.h"
#include "core/messages/messages.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "framework/game/game_manager.h"
#include "framework/popups/order_chat.h"
#include "operations/bay/pouring_tool.h"
#include "operations/body/wheel_tool.h"
#include "repair/operation_list.h"
#include "support/repair_game.h"
#include "support/test_cars.h"
#include <gtest/gtest.h>

namespace {
using enum OpeType;

CarPtr ownedCar(const std::string& type, const std::vector<OpeType>& repairs) {
    CarPtr car = LoadedGame::ownCar(type);
    // The operations come from a second car made just for its list. The owned one also becomes
    // CurCar, which is where the room looks for its car.
    car->AllOpeList = carNeeding(type, repairs)->AllOpeList;
    car->GetPrice = car->BuyPrice = 1000;
    return GameData::CurCar = car;
}

/// Stands for the phone, and notes what it finds when the room hands the job back.
struct ListeningChat : OrderChat {
    int calls = 0;
    bool carWasOwned = false;

    // Looks at the car after a second and not at once, so a room that gives it away without
    // waiting for this routine is found out. The event at the end reports the order as finished.
    Routine ProcessFinishTask(bool) override {
        ++calls;
        co_await seconds(1);
        carWasOwned = CarStock::owns(*GameData::CurCar);
        ZubEvents::MessageFinishAc(Messages::CurMessage);
    }
    void ProcessStart() override {}
};
}

TEST(RepairRoom, AnOwnCarGoesFromItsArrivalThroughTheEvaluationToTheYard) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1005000 Ignition \n wait shown GameStartRepairPopup"), "");
    // Kept here because CurCar is empty once the player has left the room.
    CarPtr car = GameData::CurCar;
    EXPECT_EQ(game.car()->node().position, vec3(0));
    savedFiles().write(CarStock::iconFile(*car), "as it was");
    ASSERT_EQ(game.run("back \n finish repair"), "");
    // The repaired car looks different, so its saved icon must be gone.
    EXPECT_EQ(game.savedFile(CarStock::iconFile(*car)), "");
    EXPECT_EQ(Repair::FinishedOpes, std::vector{Ignition});
    EXPECT_EQ(game.eventsSent("Repair_car"), 1);
    EXPECT_TRUE(car->InRepair);

    ASSERT_EQ(game.run("wait shown GameEvaluatePopup"), "");
    EXPECT_FALSE(car->InRepair);
    EXPECT_EQ(GameData::GetRepairCarNum("1005000"), 1);
    EXPECT_NE(std::string(Messages::NeedAddMessages).find("S_Fat_Fix_brz86"), std::string::npos);
    EXPECT_EQ(sounds().timesStarted("_Sounds/engine_01"), 1);

    // The back key leaves the evaluation open; the button is the way out.
    ASSERT_EQ(game.run("back \n wait 1 \n expect shown GameEvaluatePopup \n tap EndRepairBtn \n wait not scene Repair"),
              "");
    EXPECT_TRUE(GameManager::inScene(SceneId::CarsSell));
    EXPECT_FALSE(GameData::CurCar);
    EXPECT_TRUE(CarStock::owns(*car));
}

TEST(RepairRoom, ResumesAtTheFirstOpenOperationAndPassesOverWhatNoToolCanDo) {
    RepairGame game;
    game.launch(SceneId::Repair, RepairGame::tutorialOver,
                [] { ownedCar("1001000", {Bubble, Decal, Ignition})->AllOpeList[0]->IsFinished = true; });
    ASSERT_EQ(game.run("wait tool Ignition"), "");
    auto room = game.room();
    // GetOpeData counts from the current operation: -2 is the finished Bubble, -1 the Decal that
    // was passed over and marked as finished, 0 the Ignition, and 1 lies past the end and gives
    // null. Neither of the first two enters FinishedOpes, because no tool did them in this visit.
    EXPECT_EQ(room->CurOpeIndex, 2);
    EXPECT_TRUE(room->GetOpeData(-1)->IsFinished);
    EXPECT_FALSE(room->GetOpeData(1));
    EXPECT_TRUE(Repair::FinishedOpes.empty());
    EXPECT_TRUE(room->RepairList->rowOf(room->GetOpeData(-2))->Finished);
    EXPECT_FALSE(room->RepairList->rowOf(room->GetOpeData(0))->Finished);
}

TEST(RepairRoom, WithoutACarThePlayerIsSentToTheYard) {
    for (int step : {RepairGame::tutorialOver, 20000, 87000}) {
        RepairGame game;
        ASSERT_EQ(game.run(formatText("launch Repair step {0} \n wait not scene Repair", step)), "") << step;
        EXPECT_TRUE(GameManager::inScene(SceneId::CarsSell));
    }
}

TEST(RepairRoom, EachKindOfOrderEndsInItsOwnWay) {
    using Kind = PhoneMessageType;
    struct Case {
        Kind kind;
        std::string group;
        bool evaluated, chat, stays;
    };
    // Repair orders keep the car with the player, and the S_ group among them adds an evaluation.
    // A FindCar order gives the car away for the R_ group but not for the S_ one, and BuyCar ends
    // without the chat.
    for (const Case& order :
         {Case{Kind::Repair, "R_Any", false, true, true}, Case{Kind::Repair, "S_R8", true, true, true},
          Case{Kind::FindCar, "S_G63", false, true, true}, Case{Kind::FindCar, "R_Any", false, true, false},
          Case{Kind::BuyCar, "R_Any", false, false, true}}) {
        SCOPED_TRACE(nameOf(order.kind) + " " + order.group);
        RepairGame game;
        CarPtr car;
        Ref<ListeningChat> chat;
        game.launch(SceneId::Repair, RepairGame::tutorialOver, [&] {
            // No operations are needed, so the room goes straight to its ending.
            car = ownedCar("1005000", {});
            car->InRepair = true;
            Messages::CurMessage =
                std::make_shared<MessageItem>(MessageItem{.Type = order.kind, .DialogGroup = order.group});
            OrderChat::current = chat = world().root().addChild("Phone")->add<ListeningChat>();
        });
        if (order.evaluated) ASSERT_EQ(game.run("tap EndRepairBtn within 30"), "");
        ASSERT_TRUE(game.playUntil([] { return bool(GameManager::InLoading); }, 20));
        // True compares as 1, so the chat must be called exactly once or not at all.
        EXPECT_EQ(chat->calls, order.chat);
        EXPECT_EQ(chat->carWasOwned, order.chat) << "the car may only leave once the chat has paid";
        EXPECT_EQ(CarStock::owns(*car), order.stays);
        EXPECT_EQ(GameData::GetSellCarNum("1005000"), !order.stays);
        EXPECT_EQ(GameData::GetRepairCarNum("1005000"), 0);
    }
}

TEST(RepairRoom, TheLessonsFindTheirCarAndMoveOn) {
    struct Case {
        int step;
        std::string type, end;
        int nextStep;
    };
    for (const Case& lesson :
         {Case{20000, "1001000", "wait shown GameDialogPopup \n tap 384 683 until gone GameDialogPopup \n tap TipBtn",
               30000},
          Case{60000, "1003000", "tap EndRepairBtn", 70000}, Case{87000, "1012000", "tap EndRepairBtn", 88000}}) {
        RepairGame game;
        game.launch(std::nullopt, lesson.step, [&] {
            // A second car is owned and CurCar is cleared, so the room has to find the lesson's
            // car by itself.
            ownedCar("1005000", {});
            GameData::FtueCar_86000 = std::to_string(ownedCar(lesson.type, {Ignition})->BuyCarNum);
            GameData::CurCar = nullptr;
        });
        ASSERT_EQ(game.run("patience 40 \n finish repair \n" + lesson.end + "\n wait gone GameEvaluatePopup"), "");
        EXPECT_EQ(GameData::CurFtueStep, lesson.nextStep);
        EXPECT_EQ(GameData::GetRepairCarNum(lesson.type), 1);
    }
}

TEST(RepairRoom, AShownCarTurnsUnderTheFingerAndLeadsBackToItsList) {
    RepairGame game;
    game.launch(SceneId::Repair, RepairGame::tutorialOver, [] {
        ownedCar("1001000", {});
        Repair::CurSceneType = Repair::show;
    });
    // The back key does not leave the show, or the drag would have no car to turn. BackBtn does.
    ASSERT_EQ(game.run("wait reachable BackBtn \n back \n drag 200 600 600 1300 in 0.3 \n wait 1"), "");
    vec3 view = worldAngles(&game.room()->MainCam->node());
    // The long downward drag ends at a tilt of 60 degrees.
    EXPECT_NEAR(view.x, 60, 0.5);
    EXPECT_GT(std::abs(signedAngle(view.y - worldAngles(&game.room()->StartCamList[0]->node()).y)), 90);
    ASSERT_TRUE(game.tap("BackBtn"));
    game.frames();
    EXPECT_TRUE(GameManager::inScene(SceneId::CarsSell));
    EXPECT_EQ(Repair::CurSceneType, Repair::repair);
    EXPECT_FALSE(GameData::CurCar);
}

TEST(RepairRoom, TheRefitStandShowsItsCarAndLeadsBack) {
    for (std::string way : {"back", "tap BtnBack"}) {
        RepairGame game;
        CarPtr car;
        game.launch(SceneId::Repair, RepairGame::tutorialOver, [&] {
            car = ownedCar("1001000", {});
            Repair::CurSceneType = Repair::refit;
            Barn::RefitState = -1;
        });
        EXPECT_TRUE(game.room()->CarHandler_Refit->node().isWithin(game.room()->CarRoot_Refit));
        EXPECT_EQ(game.run("wait reachable BtnBack \n" + way + "\n wait scene CarsSell and playing"), "");
        EXPECT_TRUE(CarStock::owns(*car));
    }
}

TEST(RepairRoom, OpenedWithoutTheGameItStartsThatFromItsBeginning) {
    LaunchedGame game;
    game.world.openScene(scenePath(SceneId::Repair));
    EXPECT_TRUE(game.playUntil([] { return world().sceneName() == "Init"; }));
    EXPECT_EQ(game.faults(), 0);
}

TEST(RepairRoom, ASecondFingerDoesNotTakeTheToolAwayThoughTheYardHearsTwo) {
    RepairGame game;
    // The route leads through CarsSell, so a touch setting left over from the yard would show up
    // here.
    ASSERT_EQ(game.run("launch CarsSell step 100000 \n repair 1001000 GlassWater \n wait tool GlassWater step 0"), "");
    game.pressAt({384, 800});
    // The second finger goes down and up again while the first one holds the tool; neither may end
    // the pouring.
    for (bool down : {true, false}) {
        game.frames(5);
        ui::finger({700, 900}, down, 1);
    }
    game.frames(5);
    EXPECT_TRUE(game.tool<PouringTool>()->pour.held());
}

TEST(RepairRoom, ANameLowOnTheListMakesWayForTheWork) {
    RepairGame game;
    // The sixth operation is the one whose name is low enough to fade. The first keeps its name
    // after the same three seconds.
    ASSERT_EQ(game.run("repair 1001000 GlassWater GlassWater GlassWater GlassWater GlassWater ChangeAirChip"), "");
    auto nameIsSeen = [&] {
        auto room = game.room();
        return room->RepairList->rowOf(room->GetOpeData(0))->NamePlate->find<Widget>()->alpha > 0;
    };
    ASSERT_EQ(game.run("wait tool GlassWater step 0 \n wait 3"), "");
    EXPECT_TRUE(nameIsSeen());
    ASSERT_EQ(game.run("repeat 5 \n play tool fast \n end \n wait tool ChangeAirChip"), "");
    EXPECT_TRUE(nameIsSeen());
    game.play(3);
    EXPECT_FALSE(nameIsSeen());
}

TEST(RepairRoom, TheCarFillsTheMiddleOfTheViewFromOneWheelToTheNext) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 ChangeWheel:2 ChangeWheel:1 ChangeWheel:0"), "");
    for (int way = 0; way < 2; ++way) {
        ASSERT_EQ(game.run("play tool fast"), "");
        const double start = world().clocks.game;
        vec3 before = forwardOf(&game.room()->MainCam->node());
        // Between two tools CurOpeBase is empty, so it is tested before its step is read.
        while (!game.room()->CurOpeBase || game.room()->CurOpeBase->CurStep != ComOpeBaseChangeWheel::drillingOut) {
            const vec3 now = forwardOf(&game.room()->MainCam->node());
            // exchange hands back the last frame's direction and stores the new one. Between two
            // unit vectors a small distance is nearly the angle in radians, so the limit of 5
            // degrees means a distance of about 0.087.
            ASSERT_LT(glm::degrees(glm::distance(now, std::exchange(before, now))), 5) << "in one frame";
            const Ray ahead = game.room()->MainCam->rayThrough(ui::screen().size / 2.f);
            ASSERT_TRUE(game.room()->CarHandler_Repair->raycast(ahead)) << world().clocks.game - start;
            game.frames(1);
        }
        EXPECT_LT(world().clocks.game - start, 2.5);
    }
}

TEST(RepairRoom, TheCameraTakesHalfASecondAMetreWithinLimits) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 Ignition \n wait reachable BtnEngineStart"), "");
    auto room = game.room();
    auto view = room->node().addChild("View")->add<Camera>();
    view->enabled = false;
    struct Case {
        float metres, limit, seconds;
    };
    // Half a second a metre, but no less than half a second: 0.6 m takes 0.5 and 2 m takes 1.
    // Longer ways are cut to the limit, so 10 m takes 1.5 and 2 m with a limit of 0 is a jump. The
    // lower bound wins over the limit, as the last case shows.
    for (auto move : {Case{0.6f, 1.5f, 0.5f}, {2, 1.5f, 1}, {10, 1.5f, 1.5f}, {2, 0, 0}, {0.5f, 0, 0.5f}}) {
        view->node().position = worldPosition(&room->MainCam->node()) + vec3(0, move.metres, 0);
        // With end at -1, a callback that never comes gives a negative time and fails the check.
        double start = world().clocks.game, end = -1;
        room->ChangeCamPos(view, [&] { end = world().clocks.game; }, move.limit);
        game.play(2);
        EXPECT_NEAR(end - start, move.seconds, 0.04) << move.metres;
        EXPECT_LT(distance(worldPosition(&room->MainCam->node()), view->node().position), 1e-3);
    }
}
