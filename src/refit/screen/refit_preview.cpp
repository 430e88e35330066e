// Trying on: what the visit previews is shown on the 3D car.
#include "core/events.h"
#include "refit/screen/refit_screen.h"

// Runs for a tap on a part and for the suspension reset. tryOn records the choice in the visit and
// returns the swap for the 3D car; the keys, the wish, the scores and the bill are then brought up
// to date from the new state.
void GameRefitUiControl::OnSelectItemEvent(PartPtr pData) {
    if (m_InBack) return;
    std::string key = groupKey(pData->Type);
    // Taking a part off counts as a change if the car has one in this group, be it a default or a
    // current one.
    bool restores = pData->IsClean && (SelfCar->DefaultPartDic.has(key) || SelfCar->CurPartDic.has(key));
    // Must be read before tryOn, since the comparison below asks whether trying the part on has
    // altered the answer.
    bool wasSpare = isSpare(*pData);
    showOnCar(pData->Type, tryOn(pData));
    if (restores || wasSpare != isSpare(*pData)) BtnOkUi->show();
    showWish();
    if (pData->Type == shownGroup) showPartScore(pData.get());
    ZubEvents::RefitRefreshItemAc();
    for (auto& cell : AllItemUis)
        if (cell->SelfData == pData) ItemParent->reveal(&cell->node(), true);
}

void GameRefitUiControl::showOnCar(PartType group, const Swap& swap) {
    GameCarHandler& car = *CurCarHandler;
    // Comes before the test for an empty swap, because the stance is read from the sliders' values
    // and not from the swap.
    if (group == PartType::Suspension) return showStance();
    if (!swap.on && !swap.off) return;
    switch (group) {
    case PartType::Cover: return ChangeModel(swap, car.CreateRoot_Cover);
    case PartType::Empennage: return ChangeModel(swap, car.CreateRoot_Empennage);
    case PartType::FrontBumper: return ChangeModel(swap, car.CreateRoot_Bumper);
    case PartType::Color: return car.InitCarColor(swap.on);
    case PartType::WheelHub: return car.InitWheelHubModel(swap.on);
    case PartType::Decal:
        ChangeModel(swap, car.CreateRoot_Decal);
        // Old decals go even when no new part follows, so that taking a decal off leaves none
        // behind.
        car.CleanDecals();
        if (swap.on) car.InitDecals(swap.on);
        return;
    case PartType::ExhaustPipe: car.InitGasParticles(swap.on); return car.SetGasTailEnable(shownGroup == group);
    case PartType::Engine:
        if (shownGroup == group && car.CreateRoot_Engine) ChangeEngineEffect(swap, car.CreateRoot_Engine);
        else ChangeModel(swap, car.CreateRoot_Engine);  // taken off the bill, under a closed bonnet
        return;
    default: return;
    }
}

// A swap without a new part empties the mount.
void GameRefitUiControl::ChangeModel(const Swap& swap, Node* pParent) {
    if (!pParent) return;
    if (swap.on) CurCarHandler->AddModel(SelfCar->GetModelPrefab(*swap.on), pParent);
    else pParent->destroyChildren();
}

void GameRefitUiControl::showFitted(PartType group) {
    if (group == PartType::Suspension) CurCarHandler->SetCarSuspension(true, true, true);
    else CurCarHandler->SetOutlookByData(groupKey(group));
}

// The old engine rises and goes aside, then the new one comes in from the other side and sinks
// into place. The swap is taken by value and the nodes as Ref, since this routine runs on after
// its caller has returned and nodes can vanish between two steps.
Routine GameRefitUiControl::ChangeEngineEffect(Swap swap, Ref<Node> pTrans) {
    constexpr float lift = 0.5f, aside = 2.5f;  // metres
    constexpr float liftTime = 0.2f, carryTime = 0.4f;
    letRest(true);
    CamPosRoot->AdjustCameraByGroup(PartType::Engine, *SelfCar);
    // The engine waits until the camera has finished its swing, or the player would miss the
    // start.
    co_await seconds(CamPosRoot->swingTime);

    SetEngineSoundEnable(false);
    if (Ref<Node> old = pTrans ? pTrans->child(0) : nullptr) {
        co_await moveYTo(old, old->position.y + lift, liftTime, Ease::backIn);
        if (old) co_await moveXTo(old, aside, carryTime);
    }
    ChangeModel(swap, pTrans);
    if (Ref<Node> fresh = pTrans ? pTrans->child(0) : nullptr) {
        // The resting place has to be read before the shift. From a home at x 0 and y 1 the engine
        // starts at x -2.5 and y 1.5, then slides to x 0 and drops to y 1.
        vec3 home = fresh->position;
        fresh->position += vec3(-aside, lift, 0);
        co_await moveXTo(fresh, home.x, carryTime, Ease::quadOut);
        if (fresh) co_await moveYTo(fresh, home.y, liftTime, Ease::backOut);
    }
    SetEngineSoundEnable(true);
    letRest(false);
}

/// Its keys answer nothing meanwhile, and look like it.
void GameRefitUiControl::letRest(bool rests) {
    constexpr Colour dimmed(0x858C9E);
    m_InBack = rests;
    RootCanvas->takesInput = !rests;
    for (auto& key : {BtnBack, BtnStore, BtnOkUi, ImageBtnBuy}) Widget::of(*key)->grey = rests;
    for (auto& list : RefList<Widget>{CategoryParent, ItemParent, PreviewParent_Outlook})
        list->tint = rests ? dimmed : Colour();
}

void GameRefitUiControl::connectSliders() {
    for (size_t slider = 0; slider < stance.size(); ++slider)
        Sliders[slider]->onChange.add(this, [this, slider](float value) {
            // Sliders move freely but a stance holds whole steps: 2.6 becomes 3, and showStance
            // puts the slider itself on 3.
            stance[slider] = int(std::nearbyint(value));
            showStance();
            InitReviewList();
        });
}

void GameRefitUiControl::showStance() {
    for (size_t slider = 0; slider < stance.size(); ++slider) Sliders[slider]->value = float(stance[slider]);
    SuspResetBtn->findBelow<Text>()->text = canRestoreStance() ? "ui_refit_undo" : "ui_refit_factory";
    // Such a car still gets its sliders and key text updated, but its body and wheels are left
    // alone.
    if (CurCarHandler->isHumanPowered()) return;
    CurCarHandler->SetBodyHeight(float(stance[0]));
    CurCarHandler->SetWheelWide(float(stance[1]));
    CurCarHandler->SetWheelEulr(float(stance[2]));
}

void GameRefitUiControl::showPartScore(const PartData* part) {
    // A visit with a wish hides the scores, so no part is passed on then, whichever cell was
    // tapped.
    SelectItemRoot->SetSelectItemInfo(ScoreRoot->node().shown() ? part : nullptr);
}
