#include "operations/bay/bay_tool.h"

void BayTool::InitAssets() {
    ComOpeBase::InitAssets();
    CurStep = -1;
    Bench = createTemplate("_Car/_Car_Camera_" + nameOf(SelfOpe->Type), Bay().EngineRoot);
    setWorldPosition(Bench, worldPosition(Subject()));
    CameraExTrans = Bench->findBelow<Camera>();
    MoveRoot->setParent(Bench);
}

void BayTool::ProcessDestroy() {
    for (auto& lodger : {MoveRoot, Bench})
        if (lodger) lodger->destroy();
}

Routine BayTool::visitBay() {
    if (!Bay().active()) co_await openBay();
    OnBayOpen();
    co_await Room()->ChangeCamPos(CameraExTrans);
    co_await Work();
    co_await seconds(RestTime);
    if (!nextToolWorksHere()) co_await closeBay();
    SwitchToNext();
}

Routine BayTool::openBay() {
    co_await viewWholeBay();
    co_await CurCarHandler->SetCoverOpen(true);
}

Routine BayTool::closeBay() {
    co_await viewWholeBay();
    co_await CurCarHandler->SetCoverOpen(false);
    co_await Room()->ChangeCamPos(Room()->StartCamList[GameRepairRoomManager::wideView]);
}

Tween BayTool::viewWholeBay() {
    auto view = SelfCar->RearEngine() ? GameRepairRoomManager::rearBayView : GameRepairRoomManager::frontBayView;
    return Room()->ChangeCamPos(Room()->StartCamList[view]);
}

bool BayTool::nextToolWorksHere() const {
    OpePtr next = Room()->GetOpeData(1);
    return next && OpeData::IsInNacelle(next->Type) && !next->IsFinished;
}

void BayTool::Sparkle() { playParticles(Bench->findNode("Sparkle")); }
