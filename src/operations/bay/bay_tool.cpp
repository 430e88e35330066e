/*
 * Takes the camera to a job under the bonnet, lets the tool's `work` run there and leads back out.
 * `InitAssets` must come first, since it hangs the close view into the bay that `visitBay` moves
 * the camera to. The bonnet is opened only if the bay is not active yet, and stays open when the
 * next unfinished job is here too.
 */
#include "operations/bay/bay_tool.h"

void BayTool::InitAssets() {
    ComOpeBase::InitAssets();
    CurStep = -1;
    Bench = createTemplate("_Car/_Car_Camera_" + nameOf(SelfOpe->Type), bay().EngineRoot);
    setWorldPosition(Bench, worldPosition(subject()));
    CameraExTrans = Bench->findBelow<Camera>();
    MoveRoot->setParent(Bench);
}

void BayTool::ProcessDestroy() {
    // Both hang in the car's bay and not below the tool, so they have to be removed by hand.
    for (auto& lodger : {MoveRoot, Bench})
        if (lodger) lodger->destroy();
}

Routine BayTool::visitBay() {
    if (!bay().active()) co_await openBay();
    onBayOpen();
    co_await room()->ChangeCamPos(CameraExTrans);
    co_await work();
    bay().showGrime(workLeftInBay(), RestTime);
    co_await seconds(RestTime);
    if (!nextToolWorksHere()) co_await closeBay();
    switchToNext();
}

Routine BayTool::openBay() {
    co_await viewWholeBay();
    co_await CurCarHandler->SetCoverOpen(true);
}

Routine BayTool::closeBay() {
    co_await viewWholeBay();
    co_await CurCarHandler->SetCoverOpen(false);
    co_await room()->ChangeCamPos(room()->StartCamList[GameRepairRoomManager::wideView]);
}

Tween BayTool::viewWholeBay() {
    auto view = SelfCar->RearEngine() ? GameRepairRoomManager::rearBayView : GameRepairRoomManager::frontBayView;
    return room()->ChangeCamPos(room()->StartCamList[view]);
}

bool BayTool::nextToolWorksHere() const {
    OpePtr next = room()->GetOpeData(1);
    return next && OpeData::IsInNacelle(next->Type) && !next->IsFinished;
}

/// The share of the car's jobs under the bonnet that is still to do after this one.
float BayTool::workLeftInBay() const {
    float all = 0, left = 0;
    for (const OpePtr& operation : SelfCar->AllOpeList) {
        if (!OpeData::IsInNacelle(operation->Type)) continue;
        all++;
        // The current job counts as done whether or not it is marked so. With four jobs here, one
        // finished earlier and this one just done, two are left and the result is 0.5.
        left += !operation->IsFinished && operation != SelfOpe;
    }
    return left / std::max(all, 1.f);
}

void BayTool::sparkle() { playParticles(Bench->findNode("Sparkle")); }
