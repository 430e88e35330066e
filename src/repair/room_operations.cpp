// The room walks the car's operations with one tool at a time, unless the player pays to skip the rest.
#include "core/cars/car_stock.h"
#include "core/messages/messages.h"
#include "core/popularity.h"
#include "core/zub_keys.h"
#include "repair/operation_list.h"
#include "repair/room.h"
#include "repair/tool.h"
#include "rewards/card_use_popup.h"

namespace {
constexpr int firstLevelWithSkip = 3;
}

OpePtr GameRepairRoomManager::GetOpeData(int pOffset) const {
    int index = CurOpeIndex + pOffset;
    return index >= 0 && index < std::ssize(CurOpeList) ? CurOpeList[index] : nullptr;
}

void GameRepairRoomManager::startOperations() {
    RepairList->ShowOrHideUi(true);
    CurOpeList = GameData::CurCar->AllOpeList;
    // Takes up a broken-off repair: with the first two of five operations finished, the index
    // starts at 2.
    CurOpeIndex = 0;
    while (GetOpeData(0) && GetOpeData(0)->IsFinished) ++CurOpeIndex;
    FinishedOpes.clear();
    // Stays untouched when nothing is open. `bookRepair` counts a repair only while this is set
    // and then clears it, so coming back to a finished car does not count it twice.
    if (GetOpeData(0)) GameData::CurCar->InRepair = true;  // also the cars of lessons and customers
    // Before `TryShowTools`, which withdraws the offer again if the first tool is for the ignition
    // or no tool is left.
    if (Popularity::CarPopularityLevel() >= firstLevelWithSkip) offerSkip(true);
    TryShowTools(true);
}

void GameRepairRoomManager::TryShowTools(bool pIsStart) {
    if (!ShowOpeTools()) {
        ProgressFinished();
        return;
    }
    // Kept so that a skip can stop a start that still waits for the camera; otherwise its tool
    // would appear after all.
    toolStart = startTool(pIsStart);
    if (CurOpeBase->SelfOpe->Type == OpeType::Ignition) offerSkip(false);
}

/// Records also come from older builds and from the cloud: what no tool can do counts as done.
bool GameRepairRoomManager::ShowOpeTools() {
    // Leaves the index on the operation whose tool was made. If operation 2 has no tool, it is
    // stored as finished and 3 is tried.
    for (; OpePtr operation = GetOpeData(0); ++CurOpeIndex) {
        CurOpeBase = ComOpeBase::Create(GameData::CurCar, operation, &MainCam->node());
        if (CurOpeBase) return true;
        logs::warning(formatText("No tool can do the operation {0} on a car of type {1}; it counts as finished",
                                 nameOf(operation->Type), GameData::CurCar->Type));
        operation->IsFinished = true;
        storeWork();
        RepairList->rowOf(operation)->ProcessFinished();
    }
    return false;
}

Routine GameRepairRoomManager::startTool(bool fromWideView) {
    if (fromWideView) co_await ChangeCamPos(StartCamList[wideView]);
    co_await seconds(0.1);
    RepairList->rowOf(CurOpeBase->SelfOpe)->SetAsFocus();
    CurOpeBase->ShowTool();
    CurOpeBase->ProcessStart();
}

void GameRepairRoomManager::OnOpeFinishedEvent(CarPtr, OpePtr pOpe) {
    // A skip sets this flag first, so events that arrive while it finishes the rest are not
    // recorded again.
    if (pastLastTool) return;
    FinishedOpes.push_back(pOpe->Type);
    pOpe->IsFinished = true;
    storeWork();
    RepairList->rowOf(pOpe)->ProcessFinished();
    // The index moves on only in `OnSwitchNextOpeEvent`, so offset 1 is the operation after this
    // one.
    if (!GetOpeData(1)) offerSkip(false);
}

void GameRepairRoomManager::storeWork() {
    CarStock::noteNewLook(*GameData::CurCar);
    Messages::saveWork();
}

void GameRepairRoomManager::OnSwitchNextOpeEvent() {
    if (pastLastTool) return;
    ++CurOpeIndex;
    TryShowTools(false);
}

void GameRepairRoomManager::offerSkip(bool offered) {
    if (offered == skipOffered) return;
    skipOffered = offered;
    cancelTweens(SkipRvBtn);
    moveXTo(SkipRvBtn, offered ? SkipPosVecX.y : SkipPosVecX.x, 0.2f, offered ? Ease::backOut : Ease::backIn);
}

void GameRepairRoomManager::OnSkipRvResEvent(SkipPayment pCostType) {
    // The first payment withdraws the offer, so a second result starts nothing.
    if (canSkip()) ProcessSkipRepair(pCostType);
}

Routine GameRepairRoomManager::ProcessSkipRepair(SkipPayment pCostType) {
    pastLastTool = true;
    offerSkip(false);
    toolStart.stop();
    if (CurOpeBase) CurOpeBase->abandon();
    // Tweens left running could overwrite the poses that the next steps set.
    cancelTweensBelow(&MainCam->node());
    cancelTweensBelow(&CarHandler_Repair->node());
    releaseCamera();

    CarHandler_Repair->ForceFinishedAll();
    CarHandler_Repair->SetCoverOpen(false);
    RepairList->finishAll();
    // Before the card popup, so the work is already stored if the game ends while that is open.
    storeWork();

    if (pCostType == SkipPayment::card) co_await gone(GameMixCardUsePopup::Create(ZubKeys::CardRepairKey, 0));
    else co_await nextFrame();
    ProgressFinished();
}
