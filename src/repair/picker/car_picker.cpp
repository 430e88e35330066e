/*
 * Runs the sheet of owned cars, either as a low strip with one group or raised as a full list with
 * both. `SetCurState` decides what is visible, `resizeSheet` moves the sheet, and `ProcessMoveTop`
 * joins the two with the top bar. The view and the strip to return to are shared by the class, so
 * a new popup starts from what they hold. `CheckTipState` picks the hint for an empty strip, and
 * `ShowEmptyTip` plays it as a routine that `ForceHideTip` can stop at any point.
 */
#include "repair/picker/car_picker.h"
#include "core/cars/car_save_data.h"
#include "core/game_data.h"
#include "core/garage/barn.h"
#include "core/scene_id.h"
#include "framework/game/game_manager.h"

COMPONENT(GameAllCarsPopup);

namespace {
const std::vector<std::string> filters{"All", "D", "C", "B", "A", "S"};  // in the order of their keys
constexpr float sheetTime = 0.3f, tipTime = 0.3f, roomForBars = 150, shortestPull = 10;
constexpr float roleHiddenX = 100, roleShownX = -465;
}

void GameAllCarsPopup::ProcessStart() {
    Instance = this;
    ZubPopupBase::ProcessStart();
    ForceHideTip();
    // The groups have to exist before `SetCurState`, which picks them by index.
    ForceUpdateCarItems();
    UpdateUI();
    Barn::UpdateCarBarnUIAc.add(this, &GameAllCarsPopup::UpdateUI);
    ScrollOpeCtrl->OnDragEvent.add(this, &GameAllCarsPopup::OnDragEvent);
    OnTop = ShowState == fullList;
    SetCurState(ShowState, true);
    if (OnTop) topBar.raise();
    else tipRoutine = ShowEmptyTip();
}

void GameAllCarsPopup::ForceUpdateCarItems() {
    std::vector<CarPtr> toRepair, toRefit;
    for (auto& [number, car] : GameData::SaveData->AllCarDic) (car->IsClear() ? toRefit : toRepair).push_back(car);
    GroupRoot->node().destroyChildren();
    // The order matters: a group's index is its view minus `repairStrip`.
    AllCarGroups = {GameAllCarsGroup::Create("ui_picker_repair", toRepair, &GroupRoot->node()),
                    GameAllCarsGroup::Create("ui_picker_refit", toRefit, &GroupRoot->node())};
}

void GameAllCarsPopup::UpdateUI() {
    CarBarnTxt->text = formatText("{0}/{1}", int(GameData::SaveData->AllCarDic.size()), GameData::CarBarnCount());
}

void GameAllCarsPopup::SetCurState(int pState, bool pInitPos) {
    ShowState = pState;
    bool strip = pState == repairStrip || pState == refitStrip;
    if (!strip && pState != fullList) return;
    // The full list is not recorded, so lowering it brings back the strip that was there before.
    if (strip) RecordState = pState;
    if (pInitPos) resizeSheet(!strip, 0);
    for (int view : {repairStrip, refitStrip}) {
        auto group = AllCarGroups[size_t(view - repairStrip)];
        group->node().show(!strip || view == pState);
        group->setCompact(strip);
        // The tabs lie in reverse order: `repairStrip` is 1 and takes tab 2 - 1 = 1, `refitStrip`
        // takes tab 0. In the full list neither is lit.
        TabImages[size_t(refitStrip - view)]->alpha = view == pState ? 1 : 0;
    }
    GroupRoot->scrolls = !strip;
    // A place far down the full list would otherwise carry over to the strip.
    GroupRoot->scrollTo(0);
    StaticBg->node().show(!strip);
    FilterUiRoot->node().show(!strip);
    StripTabs->show(strip);
    MoveTopRect->angles.z = strip ? 0 : 180;
    TopEmptyTipBtn->show(stripIsEmpty());
    TopEmptyTipText->text = pState == repairStrip ? "txt_btn_empty_repair" : "txt_btn_empty_refit";
    CheckTipState();
}

bool GameAllCarsPopup::stripIsEmpty() const {
    // The full list has to be ruled out first, as its index would be 0 - 1.
    return ShowState != fullList && AllCarGroups[size_t(ShowState - repairStrip)]->AllCarItems.empty();
}

// Height and position travel in one vector, so they stay in step. A move that is still running is
// cancelled and the new one starts from where it got to; a time of 0 jumps straight to the goal.
// Below a parent of 1800, the raised sheet is 1800 - 150 = 1650 high.
Tween GameAllCarsPopup::resizeSheet(bool up, float time) {
    Node* sheet = &Sheet->node();
    vec2 from(Sheet->h.units, sheet->position.y);
    vec2 to = up ? vec2(ui::sizeOf(sheet->parent()).y - roomForBars, 0) : vec2(stripHeight, stripAboveDock);
    cancelTweens(sheet);
    return tween(Sheet, time > 0 ? from : to, to, time, Ease::quadOut, [this](vec2 now) {
        Sheet->h = now.x;
        Sheet->node().position.y = now.y;
    });
}

void GameAllCarsPopup::ProcessMoveTop(bool pTrue, bool pForceChange) {
    // A forced call goes on even if the sheet is already down, since `RecordState` may now name
    // the other strip.
    if (pTrue == OnTop && !pForceChange) return;
    OnTop = pTrue;
    // `ProcessHidePop` may have hidden it.
    Sheet->node().show();
    ForceHideTip();
    if (pTrue) topBar.raise();
    else topBar.lower();
    // The strip has no filter bar, so cars filtered out in the full list would stay hidden there.
    if (!pTrue) SelectGameCarList(filters.front());
    SetCurState(pTrue ? fullList : *RecordState, false);
    resizeSheet(pTrue, sheetTime).then([this] {
        // The hint waits until the sheet has come to rest, and is left out if it is up.
        if (!OnTop) tipRoutine = ShowEmptyTip();
    });
}

void GameAllCarsPopup::SelectGameCarList(const std::string& Type) {
    FilterUiRoot->choose(int(std::ranges::find(filters, Type) - filters.begin()));
    for (auto& group : AllCarGroups)
        for (auto& item : group->AllCarItems) item->node().show(Type == filters.front() || item->LevelType() == Type);
}

void GameAllCarsPopup::OnDragEvent(int step, const Pointer& pointer) {
    if (step != GameOperationControl::dragEnds) lastRise = pointer.delta.y;
    else if (lastRise > 0 || pointer.position.y - pointer.start.y > shortestPull) ProcessMoveTop(true, false);
}

void GameAllCarsPopup::ClickChildBtn(std::string pName) {
    if (pName == "BtnMoveTop") ProcessMoveTop(!OnTop, false);
    else if (pName == "BtnClose") ProcessMoveTop(false, false);
    else if (pName == "BtnToRepair") switchStrip(repairStrip);
    else if (pName == "BtnToRefit") switchStrip(refitStrip);
    else if (pName == "CarBarnUpgrade") openPopup("_Popup/GameCarBarnUpgradePopup");
    else if (pName == "BtnGoCarMarket" && ShowState == refitStrip) SetCurState(repairStrip, false);
    else if (pName == "BtnGoCarMarket" && ShowState == repairStrip) {
        GameManager::EnterScene(SceneId::CarsSell);
        ClosePopup();
    }
    for (const std::string& filter : filters)
        if (pName == "Btn" + filter) SelectGameCarList(filter);
}

void GameAllCarsPopup::switchStrip(View strip) {
    // While the figure and its dialog move in, a switch would start their routine again.
    if (m_InAnim) return;
    SetCurState(strip, false);
    tipRoutine = ShowEmptyTip();
}

// The order of the tests counts: with no cars at all the strip is empty too, but that case has its
// own hint. There is none before the tutorial is finished or while a car is current.
void GameAllCarsPopup::CheckTipState() {
    if (!GameData::FtueFinished()) EmptyTipType = noTip;
    else if (GameData::SaveData->AllCarDic.empty()) EmptyTipType = noCars;
    else if (GameData::CurCar || !stripIsEmpty()) EmptyTipType = noTip;
    else EmptyTipType = ShowState == repairStrip ? noneToRepair : noneToRefit;
}

Routine GameAllCarsPopup::ShowEmptyTip() {
    // With no cars the hint is the same for both strips, so it stays up instead of starting over.
    if (EmptyTipType != noCars) ForceHideTip();
    if (EmptyTipType == noTip) co_return;
    HandTip->show();
    GameManager::SetCarMarketAnimEnable(EmptyTipType != noCars);
    if (EmptyTipType != noCars) {
        // Points at the tab of the other strip: with none to repair that is tab 0, the refit
        // strip.
        ui::setPlace(HandTip, ui::placeOf(&TabImages[EmptyTipType == noneToRepair ? 0 : 1]->node(), {0, -30}));
        co_return;
    }
    if (GameManager::Instance) ui::setPlace(HandTip, ui::placeOf(GameManager::Instance->Btn_CarMarket, {60, 0}));
    m_InAnim = true;
    RoleUi->show();
    co_await moveXTo(RoleUi, roleShownX, tipTime, Ease::backOut);
    co_await scaleTo(DialogUiRoot, 1, tipTime, Ease::backOut);
    m_InAnim = false;
}

void GameAllCarsPopup::ForceHideTip() {
    // The routine stops before its tweens are cancelled, so it cannot go on to the next step.
    tipRoutine.stop();
    cancelTweens(RoleUi);
    cancelTweens(DialogUiRoot);
    // A stopped routine never reaches its own reset, and the tabs would stay blocked.
    m_InAnim = false;
    RoleUi->position.x = roleHiddenX;
    RoleUi->hide();
    DialogUiRoot->scale = vec3(0);
    HandTip->hide();
    GameManager::SetCarMarketAnimEnable(false);
}

bool GameAllCarsPopup::ProcessBackKeyEvent() {
    // In a strip the key is not used up here; in the full list it only lowers the sheet.
    if (ShowState != fullList) return false;
    ProcessMoveTop(false, true);
    return true;
}

void GameAllCarsPopup::ClosePopup() {
    if (!handleBackEvent) return;
    ZubPopupBase::ClosePopup();
    ForceHideTip();
    topBar.lower();
    IsSelectCar = false;
    Barn::markCarsSeen();
}

void GameAllCarsPopup::ClosePopEvent() {
    ClosePopup();
    UsedCarAc(true);
    // Comes after `ClosePopup`, which clears the flag.
    IsSelectCar = true;
}

void GameAllCarsPopup::ForceUpdateIcon() {
    // Looks only through the cars to refit; a current car in the repair group keeps its picture.
    for (auto& item : AllCarGroups.back()->AllCarItems)
        if (item->isCurrent()) item->showIcon();
}

void GameAllCarsPopup::ProcessHidePop() {
    cancelTweens(&Sheet->node());
    // Moves down by its own height and hides only on arrival.
    moveYTo(&Sheet->node(), -Sheet->h.units, 0.2f, Ease::quadOut).then([this] { Sheet->node().hide(); });
}

void GameAllCarsPopup::StatisticMoveAnim(const GameAllCarsGroup& group) { GroupRoot->reveal(&group.node(), true); }
