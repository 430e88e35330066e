/*
 * Takes the workshop's stage from entry to exit. The first frame connects the listeners, picks the
 * surroundings and starts `StartNormalGame`, which chooses a routine by `CurSceneType`. Repair and
 * show build the model off the stand while the loading screen is held, and roll it in once it is
 * built; repair then hands over to the operations. `holdLoadingScreen` raises
 * `GameManager::WaitSceneInit` and `rollIn` lowers it again. The ways out to the yard go through
 * `leaveForYard`, which clears `GameData::CurCar`, so whatever needs the car must read it first.
 */
#include "repair/room.h"
#include "car/king_skin.h"
#include "core/analytics.h"
#include "core/game_config.h"
#include "core/messages/messages.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "framework/game/game_manager.h"
#include "repair/operation_list.h"
#include "repair/refit_screen.h"

COMPONENT(GameRepairRoomManager);

namespace {
constexpr float offStage = 10;  // metres from the stand

void reportRepairBegins(const CarData& car) {
    const auto& order = Messages::CurMessage;
    auto level = GameData::CurCarTypeGldDic.find(car.Type);
    // Without an order, the event carries the level's index; a type missing from the table and a
    // human-powered car report 0.
    bool hasLevel = level && car.configuration().CarType != CarConfiguration::HumanPowered;
    Analytics::SendEvent("pelquin_game_repair",
                         {{"gametype", order ? "订单整备" : "收车关卡整备"},
                          {"repairnumber", std::to_string(car.AllOpeList.size())},
                          {"gameid", order ? order->DialogGroup : std::to_string(hasLevel ? level->index : 0)},
                          {"orderesult", order ? order->DialogGroup : "1"}});
}

// Finished operations count too, so a repair taken up again still gets its engine.
bool needsEngineBay(const CarData& car) {
    return std::ranges::any_of(car.AllOpeList, [](const OpePtr& ope) { return OpeData::IsInNacelle(ope->Type); });
}
}

void GameRepairRoomManager::onCreate() {
    if (GameManager::restartsWithoutGame(*this)) return;
    Instance = this;
    ZubBackEventService::AddListener(this);
    findViews();
}

void GameRepairRoomManager::onFirstFrame() {
    ZubEvents::OpeToolFinishedAc.add(this, &GameRepairRoomManager::OnOpeFinishedEvent);
    ZubEvents::SwitchNextOpeAc.add(this, &GameRepairRoomManager::OnSwitchNextOpeEvent);
    auto touches = GameManager::Instance->OperationControl;
    touches->OnDragEvent.add(this, &GameRepairRoomManager::ProcessUiDrag);
    touches->OnPressEvent.add(this, [this](bool down, const Pointer&) {
        // While this is set, `onLateFrame` leaves the view alone; the press also drops what is
        // left of an earlier swing. Without an orbit it stays false.
        EnablePress = down && CamRotateYaw;
        if (down) turning = {};
    });
    GameManager::SetOperateEnable(true);

    ZubEvents::SetCanvasAlpha("AllCanvas", false, 0, 0);
    ZubEvents::SetListCanvasAlphaAc({"TopCenter_1", "RepairList"}, true, 1, 0);
    // Matches `skipOffered`, which starts false: `offerSkip(false)` would return early and not
    // move the bar here.
    SkipRvBtn->position.x = SkipPosVecX.x;
    SetSceneType();
    StartNormalGame();
}

void GameRepairRoomManager::SetSceneType() {
    Environment_Repair->show(CurSceneType != refit);
    Environment_Refit->show(CurSceneType == refit);
    if (CurSceneType == refit) createTemplate("_Repair/RefitStand", Environment_Refit);
}

Routine GameRepairRoomManager::StartNormalGame() {
    BackBtn->hide();
    // Must come before `CurCar` is read: a lesson may put its own car there, or null if that car
    // is gone.
    if (CurSceneType == repair) chooseLessonCar();
    CarPtr car = GameData::CurCar;
    if (!car) {
        co_await leaveEmptyRoom();
        co_return;
    }
    // Not before the check for a car, since `leaveEmptyRoom` waits for the loading screen to end
    // and nothing there lowers the flag.
    holdLoadingScreen();
    co_await endOfFrame();
    showKingStage(*car);
    if (CurSceneType == repair) ProcessStartRepair(car);
    if (CurSceneType == refit) ProcessStartRefit(car);
    if (CurSceneType == show) ProcessShow(car);
}

bool GameRepairRoomManager::ProcessBackKeyEvent() {
    if (refitScreen) refitScreen->ClickChildBtn("BtnBack");
    return true;
}

Routine GameRepairRoomManager::ProcessStartRepair(CarPtr car) {
    reportRepairBegins(*car);
    CarHandler_Repair = buildCar(car, CarRoot_Repair);
    if (needsEngineBay(*car)) CarHandler_Repair->InitEngine();
    RepairList->InitRepairList(*car);
    co_await rollIn(CarHandler_Repair);
    SetCamDragEnable(true, true);
    co_await speakBeforeRepair(car);
    if (!car->IsClear()) {  // else it only waits for its customer, since the game ended before the hand-over
        auto plan = ZubDialogManager::CreatePopup<GameStartRepairPopup>("_Popup/GameStartRepairPopup");
        plan->SelfCar = car;
        co_await gone(plan);
    }
    // Ends the orbit, so that neither a finger nor the idle turn works against the camera moves of
    // the tools.
    SetCamDragEnable(false, true);
    startOperations();
}

Routine GameRepairRoomManager::ProcessShow(CarPtr car) {
    CarHandler_Repair = buildCar(car, CarRoot_Repair);
    co_await rollIn(CarHandler_Repair);
    SetCamDragEnable(true, true);
    // Hidden since `StartNormalGame`, so nobody leaves by it while the car rolls in.
    BackBtn->show();
}

void GameRepairRoomManager::holdLoadingScreen() {
    GameManager::WaitSceneInit = true;
    RepairList->ShowOrHideUi(false);
    jumpToView(StartCamList[wideView]);
    // `jumpToView` sets only the lens. The orbit computes its lens from this static value, which
    // could still be that of an earlier visit.
    CameraView = StartCamList[wideView]->fov;
}

Routine GameRepairRoomManager::leaveEmptyRoom() {
    logs::warning("The repair room was entered without a car; going on to the yard");
    co_await GameManager::loadingOver();
    CurSceneType = repair;
    leaveForYard();
}

/// The stage covers the stand. The furniture stays, for its shadows are baked into walls and floor.
void GameRepairRoomManager::showKingStage(const CarData& car) {
    if (car.TrumpIndex == 0 || car.TrumpIndex == 100) createKingStage(car.Type, car.TrumpIndex, &node());
}

Ref<GameCarHandler> GameRepairRoomManager::buildCar(const CarPtr& car, Node* stand) {
    CurConfig = &car->configuration();
    auto model = GameCarHandler::Create(stand);
    model->InitCar(car, false, 64);
    // The nose points along +x, so the way back to 0 is driven in reverse.
    model->node().position = {offStage, 0, 0};
    GameCarHandler::CurCarHandler = model;
    return model;
}

/// Lets the loading screen go once the car is built; then the car backs onto the stand.
Routine GameRepairRoomManager::rollIn(Ref<GameCarHandler> car) {
    co_await car->built();
    GameManager::WaitSceneInit = false;
    co_await GameManager::loadingOver();
    InputLock noTouches;  // not earlier: at a launch, the loading screen has the start key
    moveXTo(&car->node(), 0, 0.75f, Ease::quadOut);
    if (!car->isHumanPowered())
        tween(car, 0, -2160, 0.7f, Ease::quadOut, [car](float angle) { car->spinWheels(angle); }).then([car] {
            // 2160 degrees are six full turns, so the step to 0 does not show.
            car->spinWheels(0);
        });
    // Outlasts the move (0.75 s) and the spin (0.7 s), so the lock ends and the caller goes on
    // only when the car stands still.
    co_await seconds(0.85);
}

void GameRepairRoomManager::leaveForYard() {
    GameManager::EnterScene(SceneId::CarsSell);
    GameData::CurCar = nullptr;
}

void GameRepairRoomManager::BackToCarBarn() {
    // The first tap clears `CurCar`; another one during loading would hand a null car to
    // `reopenList`.
    if (GameManager::InLoading) return;
    CurSceneType = repair;
    SellYard::reopenList(AfterLook(GameData::GotoRepairPos), GameData::CurCar);
    leaveForYard();
}
