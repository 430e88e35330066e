// The end of a repair: the books, the celebration, and who gets the car.
#include "car/pictures/car_icon.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/messages/messages.h"
#include "core/messages/single_chats.h"
#include "core/tables/order_tables.h"
#include "core/tasks/tasks.h"
#include "framework/popups/dialog_manager.h"
#include "framework/popups/order_chat.h"
#include "framework/sound/sound_manager.h"
#include "repair/evaluation.h"
#include "repair/operation_list.h"
#include "repair/room.h"

namespace {
/// The lens, no narrower than `least`, with which all of the car is in that view.
float lensThatHolds(const GameCarHandler& car, const Camera& view, float least) {
    constexpr float roundCorners = 0.85f, margin = 1.08f;
    const Bounds& box = car.Shape().bounds;
    View from = view.now();
    float aspect = ui::screen().size.x / ui::screen().size.y, slope = 0;
    for (float x : {box.low.x, box.high.x})
        for (float z : {box.low.z, box.high.z}) {
            vec3 seen = glm::inverse(from.turn) * (toWorld(car.CarModelRoot, {x * roundCorners, 0.5f, z}) - from.eye);
            slope = std::max(slope, std::abs(seen.x) / seen.z / aspect);
        }
    return std::max(least, glm::degrees(2 * std::atan(slope * margin)));
}

/// In one frame with the save, so that a game that is ended at any moment counts the repair exactly once.
void bookRepair(CarData& car, const MessagePtr& order) {
    if (!car.InRepair) return;  // what was broken off after this, such as a lesson's evaluation, comes here again
    Tasks::UpdateDailyTaskAc(GameTaskType::RepairCarCount);
    if (!order) {
        GameData::AddRepairCarNume(car.Type);
        if (GameData::GetRepairCarNum(car.Type) == 1) Messages::bringStories(Cue::firstRepair, car.Type);
    }
    car.InRepair = false;
    if (order && order->Type == PhoneMessageType::Repair) Messages::noteJobDone();
    else Messages::saveWork();
}
}

Routine GameRepairRoomManager::ProgressFinished() {
    pastLastTool = true;
    CarPtr car = GameData::CurCar;
    MessagePtr order = Messages::CurMessage;
    SetCamDragEnable(false, true);
    playParticles(CarHandler_Repair->FinishedParticle);
    RepairList->ShowOrHideUi(false);
    offerSkip(false);
    co_await ChangeCamPos(StartCamList[wideView]);
    co_await seconds(0.2);

    if (!order) co_await takeSnapshot(car);
    bookRepair(*car, order);
    co_await ZubDialogManager::uncovered(OrderChat::current);
    co_await celebrate();

    if (order) {
        co_await endOrder(car, order);
    } else {
        co_await speakAfterRepair();
        co_await evaluate(car);
    }
    leaveForYard();
}

Routine GameRepairRoomManager::takeSnapshot(CarPtr car) {
    Analytics::SendEventByDic(formatText("Get_{0}_star_car", car->Stars()), {{"Car_name", car->Type}});
    co_await GameCarScreenImage::renew(car);
}

/// The level's badge, which answers in a repair, would lay its note over all that follows.
Routine GameRepairRoomManager::celebrate() {
    InputLock noTouches;
    playSound("_Sounds/sahua");
    playParticles(FinishedParticle);
    co_await seconds(1);
    co_await playShots();
}

Routine GameRepairRoomManager::playShots() {
    Node* car = &CarHandler_Repair->node();
    bool hasEngine = !CarHandler_Repair->isHumanPowered();
    stopParticles(CarHandler_Repair->FinishedParticle);
    if (hasEngine) {
        bool burnsFuel = CurConfig->CarType == CarConfiguration::Fuel;
        ZubSoundManager::PlayOnTarget(car, burnsFuel ? "_Sounds/engine_01" : "_Sounds/engine_02");
        CarHandler_Repair->SetGasTailEnable(true);
    }
    co_await playShot(0, 1);
    co_await playShot(2, 1);
    co_await playShot(4, 2);
    ZubSoundManager::StopOnTarget(car);
    if (hasEngine) CarHandler_Repair->SetGasTailEnable(false);
}

Routine GameRepairRoomManager::playShot(int firstView, float duration) {
    jumpToView(EndCamList[firstView]);
    const GameCarHandler& car = *CarHandler_Repair;
    MainCam->fov = lensThatHolds(car, *EndCamList[firstView], MainCam->fov);
    float last = lensThatHolds(car, *EndCamList[firstView + 1], EndCamList[firstView + 1]->fov * lensRatio());
    CameraView = last / lensRatio();
    tween(MainCam, MainCam->fov, last, duration, Ease::quadInOut, [this](float fov) { MainCam->fov = fov; });
    co_await poseTo(&MainCam->node(), &EndCamList[firstView + 1]->node(), duration, Ease::quadInOut);
}

Routine GameRepairRoomManager::evaluate(CarPtr car) {
    auto evaluation = ZubDialogManager::CreatePopup<GameEvaluatePopup>("_Popup/GameEvaluatePopup");
    evaluation->SelfCar = car;
    SetCamDragEnable(true, true);
    co_await gone(evaluation);
    SetCamDragEnable(false, true);
    co_await ZubDialogManager::uncovered(
        OrderChat::current);  // or an open note would go along into the yard, over its lesson
}

Routine GameRepairRoomManager::endOrder(CarPtr car, MessagePtr order) {
    if (order->Type == PhoneMessageType::Repair) {
        if (order->DialogGroup == SingleChat::overpricedCar) co_await evaluate(car);
        co_await hearCustomer();
    }
    if (order->Type != PhoneMessageType::FindCar) co_return;

    order->SelfCar = car;
    if (order->leavesCar()) {
        co_await takeSnapshot(car);
        co_await hearCustomer();
    } else {
        // It goes in the moment from which its price is owed, so a game that ends in the chat loses neither.
        ZubEvents::MessageFinishAc.add(this, [car](MessagePtr) {
            if (CarStock::remove(car)) GameData::AddSellCarNum(car->Type);
        });
        co_await hearCustomer();
    }
}

Routine GameRepairRoomManager::hearCustomer() {
    if (OrderChat::current) co_await OrderChat::current->ProcessFinishTask(true);
}
