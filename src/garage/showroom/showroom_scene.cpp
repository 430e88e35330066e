/*
 * Runs the room in which one stand at a time is looked at: it brings the camera in, swaps cars as
 * the player moves between stands, and answers the room's keys. SelectIndex names the stand in
 * view, and stand() looks it up afresh at each call. The keys change that index or what the stand
 * holds, then let restock() make the picture follow; the first car is placed by comeIn() instead.
 * browse() wraps a restock in hiding and showing the panel. m_InMoveCamAnim is true while the
 * stand is at rest, and it decides whether browse() or restock() refreshes the panel.
 */
#include "garage/showroom/showroom_scene.h"
#include "car/king_skin.h"
#include "car/used_car_item.h"
#include "core/analytics.h"
#include "core/cars/repair.h"
#include "core/game_data.h"
#include "core/garage/barn.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "core/tutorial_steps.h"
#include "framework/game/game_manager.h"
#include "framework/game/lesson.h"
#include "framework/popups/dialog_manager.h"

COMPONENT(GameCarsPortManager);

namespace {
constexpr float slideTime = 0.2f, fadeTime = 0.1f;
constexpr float beside = 5;  // metres from the stand at which cars appear and vanish
constexpr const char *panel = "ShowUiParent", *loadingSign = "LoadingUiParent", *controls = "ControlUIParent";

void showGroups(const std::vector<std::string>& groups, bool shown, float seconds) {
    ZubEvents::SetListCanvasAlphaAc(groups, shown, shown ? 1 : 0, seconds);
}
}

void GameCarsPortManager::onCreate() {
    if (GameManager::restartsWithoutGame(*this)) return;
    Instance = this;
    GameManager::WaitSceneInit = true;
}

void GameCarsPortManager::onFirstFrame() {
    auto& stands = AllCarRefitPortDic();
    int step = GameData::CurFtueStep;
    // Between these two tutorial steps the second stand comes into view first, if there is one.
    // This must precede comeIn(), which fills whichever stand the index names.
    if (step > TutorialStep::refitKey && step < TutorialStep::refit && stands.size() > 1) SelectIndex = 1;
    matchCars();
    if (GameData::EnableVideo) {
        Framing->enabled = false;
        m_Camera->fov = 60;
        m_Camera->node().position = {0, 1.8f, -6};
    }

    GameManager::SetGlobalCameraState(true);
    ZubEvents::MoveCanvasAc("AllCanvas", false, slideTime);
    ZubEvents::MoveCanvasAc("TopCenter_1", true, slideTime);
    ZubEvents::SetCanvasAlpha("TopCenter_1", true, 1, 0);  // the workshop may have faded it out
    ZubBackEventService::AddListener(this);
    OpePanel->OnDragEvent.add(this, [this](int, const Pointer& pointer) { CamYaw->rotate(pointer.delta); });
    SelectSeatPortAc.add(this, &GameCarsPortManager::SelectSeatCar);
    setUpPanel();
    comeIn();

    auto shown = std::ranges::count_if(stands, [](auto& each) { return each.State == CarRefitPort::showing; });
    Analytics::SendEventByDic("showroom_enter", {{"car_number", std::to_string(shown)}});
}

Routine GameCarsPortManager::comeIn() {
    showGroups({panel, loadingSign, controls}, false, 0);
    OpePanel->node().hide();
    CamYaw->node().position = FirstPos;
    co_await fillStand();
    // The flag raised in onCreate() falls after fillStand(), so the car is already built when the
    // loading screen goes.
    GameManager::WaitSceneInit = false;
    co_await GameManager::loadingOver();

    Tween way = moveTo(&CamYaw->node(), CarPortTran->position, tAnimTime, Ease::expoOut);
    if (auto lesson = node().find<Lesson>()) lesson->StartFtue();
    co_await way;
    OpePanel->node().show();
    showGroups({panel, controls}, true, fadeTime);
    InitUI();
    m_InMoveCamAnim = true;
}

void GameCarsPortManager::SelectNextCar(int v) {
    // Wraps at both ends: with 4 stands, +1 from index 3 gives 0, and -1 from 0 gives 3. MoveLeft
    // follows the sign of the step, not the indexes, so a wrap still slides the way the player
    // pressed.
    int count = int(AllCarRefitPortDic().size()), next = SelectIndex + v;
    MoveLeft = v < 0;
    SelectIndex = next < 0 ? count - 1 : next >= count ? 0 : next;
    showSeats();
    browse();
}

/// Of several that overlap, only the last brings the panel back.
Routine GameCarsPortManager::browse() {
    // Takes a number for this change. If a later call has raised the count by the time a wait
    // ends, this one stops and leaves the panel to the later one.
    int change = ++changesOfStand;
    auto overtaken = [this, change] { return change != changesOfStand; };
    m_InMoveCamAnim = false;
    OpePanel->node().hide();
    showGroups({panel}, false, 0);
    showGroups({loadingSign}, true, fadeTime);
    co_await seconds(fadeTime);
    restock();
    // Awaiting restock() itself would not do: called while another is running, it returns at once.
    // The flag falls when the running one has caught up.
    co_await until([this] { return !restocking; });
    // The new car has only begun to slide in, as StartCarCreate() does not wait for its tweens.
    co_await seconds(slideTime);
    if (overtaken()) co_return;
    showGroups({loadingSign}, false, fadeTime);
    co_await seconds(fadeTime);
    if (overtaken()) co_return;
    OpePanel->node().show();
    m_InMoveCamAnim = true;
    showGroups({panel}, true, fadeTime);
    InitUI();
    resetView();
}

/// Makes the stand show what the books say. All changes of the car go through here, one after the other.
Routine GameCarsPortManager::restock() {
    restockAgain = true;
    // A call during a running restock just leaves its mark in restockAgain; the running loop sees
    // it and goes round once more, so two cars are never built at the same time.
    if (std::exchange(restocking, true)) co_return;
    while (std::exchange(restockAgain, false)) {
        co_await sendCarAway(MoveLeft ? beside : -beside);
        // The stand changed again while the old car was leaving, so no car is built for the one
        // just passed. Three quick taps may thus build a single car, that of the last stand.
        if (restockAgain) continue;
        stand().freeIfCarIsGone();
        co_await fillStand();
    }
    restocking = false;
    // With the stand at rest, a car was put on or taken off and nobody else refreshes the panel.
    // During browse() the flag is false, and browse() does it.
    if (m_InMoveCamAnim) InitUI();
}

/// Nobody pays to see an empty one.
Routine GameCarsPortManager::fillStand() {
    CarPtr car = stand().Car();
    for (auto& visitor : Visitors->children()) scaleTo(visitor, car ? 1 : 0, slideTime);
    if (car) co_await StartCarCreate(car);
}

Routine GameCarsPortManager::sendCarAway(float side) {
    if (!CarItem) co_return;
    // The car may still be sliding in from the last change; its old tweens would pull against the
    // new ones.
    cancelTweens(CarItem);
    cancelTweens(KingStage);
    scaleTo(KingStage, 0, slideTime);
    for (Node* going : {KingStage, CarItem}) moveXTo(going, side, slideTime);
    co_await scaleTo(CarItem, 0, slideTime);
    std::exchange(CarItem, nullptr)->destroy();
    KingStage->destroyChildren();
}

Routine GameCarsPortManager::StartCarCreate(CarPtr carData) {
    constexpr float outOfSight = -100;
    auto item = GameUsedCarItem::Create(CarPortTran, carData, false, 64);
    CarItem = &item->node();
    // Far below the floor until it is built, so that no half-made car is seen.
    CarItem->position.y = outOfSight;
    co_await item->CarHandler->built();

    Framing->frame(*item->CarHandler, slideTime);
    CarItem->angles = {0, 90, 0};
    // Enters opposite to where sendCarAway() sent the last one: moving left, the old car goes to 5
    // and the new one comes from -5.
    CarItem->position = {MoveLeft ? -beside : beside, 0, 0};
    CarItem->scale = vec3(0);
    scaleTo(CarItem, 1, slideTime);
    moveXTo(CarItem, 0, slideTime);
    if (!carData->isKingCar()) co_return;
    createKingBackdrop(*carData, KingStage);
    KingStage->position = {MoveLeft ? -beside : beside, 0, 0};
    KingStage->scale = vec3(0);
    scaleTo(KingStage, 1, slideTime);
    moveXTo(KingStage, 0, slideTime);
}

void GameCarsPortManager::resetView() {
    CamYaw->pitch = 0;
    // Goes to the nearest whole turn instead of 0, which looks the same but is never more than
    // half a turn away: 350 becomes 360, and 730 becomes 720.
    CamYaw->yaw = 360 * std::round(CamYaw->yaw / 360);
}

void GameCarsPortManager::CreateCar(CarPtr carData) {
    // If the stand refuses the car, nothing has changed, and the picture is left alone.
    if (!stand().putOn(*carData)) return;
    hideStandKeys();
    restock();
    resetView();
}

void GameCarsPortManager::takeCarOff() {
    hideStandKeys();
    stand().takeOff();
    restock();
}

void GameCarsPortManager::goToRefit() {
    if (!stand().Car() || GameManager::InLoading) return;
    Analytics::SendEventByDic("CarRefit_enter_click", {{"Position", "展厅"}});
    GameManager::EnterScene(RoomVisit::refit(stand().Car(), AfterRefit::showroom));
}

/// Only the showroom's own keys come here: the market's cards, which may lie on top, have keys of the same names.
void GameCarsPortManager::OnBtnClickEvent(std::string obj) {
    if (obj == "LeftBtn") SelectNextCar(-1);
    else if (obj == "RightBtn") SelectNextCar(1);
    else if (obj == "SelectYesBtn") openPopup("_Popup/GameRefitCarListPopup");
    else if (obj == "RefitBtn") goToRefit();
    else if (obj == "SoldOuBtn") takeCarOff();
    else if (obj == "UnLockBtn") unlockStand();
    else if (obj == "ClickEarningBtn") {
        auto open =
            std::ranges::count_if(AllCarRefitPortDic(), [](auto& each) { return each.State >= CarRefitPort::open; });
        Analytics::SendEventByDic("carsport_refit_click", {{"show_car_lot_count", std::to_string(open)},
                                                           {"Level_id", std::to_string(SellYard::CurLevel.get())}});
        GetEarning(1);
    } else if (obj == "BackBtn") {
        GameManager::EnterScene(SceneId::CarsSell);
        UpdateRefitEaringStateAc();
    }
}

bool GameCarsPortManager::ProcessBackKeyEvent() {
    // The flag is false during a change of stands too, so the count lets the key through then.
    // Either way the key counts as handled.
    if (m_InMoveCamAnim || changesOfStand > 0) OnBtnClickEvent("BackBtn");  // not on the way in
    return true;
}
