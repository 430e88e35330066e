/*
 * Runs the scene where cars are offered on a row of seats that the player slides through, unlocks,
 * refills and buys from. SelectIndex is the seat in view, and the panel, the stage and the seat
 * list all follow it. Actions change the data first and then start routines that animate the
 * result, fade the panel and refresh it through UpdateUIState. Each such routine counts itself in
 * changes while it runs, and tCanSwitch is asked before input is acted on. Leaving leads to the
 * workshop after a purchase, otherwise to the sales room.
 */
#include "market/seats/seat_market.h"
#include "car/pictures/car_icon.h"
#include "config/localization.h"
#include "core/garage/barn.h"
#include "core/popularity.h"
#include "core/refill_grid.h"
#include "core/scene_id.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/game/lesson.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/tip_message.h"

COMPONENT(GameSelectCarManager);

namespace {
constexpr float slideTime = 0.2f, quickFade = 0.1f, slowFade = 0.3f;

void fadePanel(bool shown, float seconds) { ZubEvents::SetCanvasAlpha("BuyUiParent", shown, shown ? 1 : 0, seconds); }

// The second and third seat lessons open on their own seat; everything else starts at the first.
int firstSeat() {
    int step = GameData::CurFtueStep;
    return step == TutorialStep::thirdSeat ? 2 : step == TutorialStep::secondSeat ? 1 : 0;
}
}

void GameSelectCarManager::onCreate() {
    if (GameManager::restartsWithoutGame(*this)) return;
    // Holds the scene back until setUp has the stage ready and clears the flag.
    GameManager::WaitSceneInit = true;
}

void GameSelectCarManager::onFirstFrame() {
    ZubEvents::MoveCanvasAc(ZubKeys::AllCanvas, false, slideTime);
    ZubEvents::MoveCanvasAc("TopCenter_1", true, slideTime);
    IsBuyCar = false;
    listen();
    setUp();
}

void GameSelectCarManager::listen() {
    ZubEvents::uiButtonClickEvent.add(this, &GameSelectCarManager::OnBtnClickEvent);
    ZubBackEventService::AddListener(this);
    OpePanel->OnPressEvent.add(this, &GameSelectCarManager::OnPressEvent);
    CameraToCarSapceAc.add(this, &GameSelectCarManager::SelectCarSpace);
    DebugChangeCarSpaceAc.add(this, &GameSelectCarManager::ChangeCarSpace);
    // SelectIndex is read when the reward arrives, not here, so the video serves the seat then in
    // view.
    BtnRv_Change->offer("Buy_ChangeCar_rv", "内容_RV换车", this, [this] { swapCar(); });
    BtnRv_Refrush->offer("Buy_RefrushCar_rv", "内容_RV加速刷车", this, [this] { RefreshCar(SelectIndex, false); });
}

Routine GameSelectCarManager::setUp() {
    ++changes;
    fadePanel(false, 0);
    // Fewer seats than the lesson expects must not lead past the last one.
    SelectIndex = std::min(firstSeat(), int(seats().size()) - 1);
    for (size_t seat = 0; seat < seats().size(); ++seat)
        GameCarSpaceLists.push_back(
            create<GameCarSpaceListItem>("_Popup/GameCarSpaceListItem", &CarSpaceUITran->node()));
    // Needs the list items made just above, since it looks them up by seat index.
    UpdateUIState();
    co_await Stage->setUp(SelectIndex);
    GameManager::WaitSceneInit = false;
    co_await GameManager::loadingOver();

    --changes;
    BtnState(SelectIndex);
    fadePanel(true, quickFade);
    // Started last, when the loading is over and the panel is on its way in.
    if (auto lesson = node().find<Lesson>()) lesson->StartFtue();
}

void GameSelectCarManager::onFrame() { UpdateCarMarket(); }

void GameSelectCarManager::UpdateCarMarket() {
    for (const CarMarketItem& seat : seats()) {
        // Only an unlocked seat without a car waits for a new one.
        if (seat.carData || SpaceState(seat.index) != CarSpaceState::Empty) continue;
        limitWait(seat.Timer(), minutesEmpty * minutes);
        if (seat.index == SelectIndex) LockTxt->text = minutesUntil(seat.Timer());
        // If the time is up during an animation, the timer stays in the past and the seat is
        // filled in a later frame.
        if (seat.Timer() < GameData::NowTime() && tCanSwitch()) RefreshCar(seat.index, false);
    }
}

void GameSelectCarManager::UpdateUIState() {
    const CarMarketItem& seat = seats().at(SelectIndex);
    // Despite its name, UnLock marks a seat that is still to be unlocked. Locked, empty and
    // occupied each have their own set of parts.
    bool locked = SpaceState(seat.index) == CarSpaceState::UnLock, empty = !locked && !seat.carData;
    for (Node* part : {CarSpaceUnlockMsg, LockBtn}) part->show(locked);
    for (Node* part : {CarSpaceEmptyMsg, VitRefrushBtn}) part->show(empty);
    for (Node* part : {&CarSpaceFullMsg->node(), BuyBtn.get(), VitChangeBtn.get()}) part->show(seat.carData != nullptr);

    const CarSpaceGld& row = rowOf(seat.index);
    CarSpaceSeattxt->node().show(!seat.carData);
    CarSpaceSeattxt->with = std::to_string(seat.index + 1);
    // A seat without a price in money shows the video label instead.
    LockPriceText->text = row.Money > 0 ? std::to_string(row.Money) : "txt_store_btn_rv";
    PopularityText->text = formatText("≥ {0}", row.Popularity);
    if (seat.carData) showCar(seat.carData);
    // Items are found by index, so each seat's index must match the order in which setUp created
    // them.
    for (const CarMarketItem& each : seats()) GameCarSpaceLists[each.index]->Init(each, SpaceState(each.index));
}

void GameSelectCarManager::showCar(const CarPtr& car) {
    PriceText->text = std::to_string(car->BuyPrice);
    CarSpaceFullMsg->Init(car);
    // The text counts down: with a cycle of 10 and 3 changes made, it shows 7.
    float cycle = GameData::AllCommonParamDic.valueOr(CommonParamType::RefrushCarCount).minValue;
    for (auto& count : GameRefrushCountTXt)
        count->text = formatText("{0} {1}", cycle - float(ChangeCarRVCount(SelectIndex)),
                                 GameLocalization::Get("txt_tip_refrush_carspace"));
}

void GameSelectCarManager::BtnState(int index) {
    leftBtn->show(index > 0);
    rightBtn->show(index < int(seats().size()) - 1);
}

void GameSelectCarManager::SelectCarSpace(int Index) {
    if (Index != SelectIndex) SelectNextCar(Index - SelectIndex);
}

// Takes any distance, not just one step, because SelectCarSpace and CutCarSpace pass the whole way
// to their target.
void GameSelectCarManager::SelectNextCar(int pDir) {
    int next = SelectIndex + pDir;
    if (!tCanSwitch() || next < 0 || next >= int(seats().size())) return;
    SelectIndex = next;
    // Hidden at once, so the player does not see the texts change to the next seat's.
    fadePanel(false, 0);
    Stage->glideTo(next);
    UpdateUIState();
    CarSpaceUITran->scrollToPage(next, true);
    // Quick swipes restart the wait, so the panel returns once, for the last seat reached.
    panelTimer.cancel();
    panelTimer = tweenDelay(this, Stage->tAnimTime / 2).then([this] {
        BtnState(SelectIndex);
        // If a seat is still changing, the panel stays hidden here and UpdateCarSpace brings it
        // back at its end.
        fadePanel(tCanSwitch(), quickFade);
        playSound("_Sounds/car");
    });
}

void GameSelectCarManager::CutCarSpace() {
    int nearest = 0;
    for (const CarMarketItem& seat : seats()) {
        int way = seat.index - SelectIndex;
        // The current seat is skipped, so 0 can stand for "none found". Of two cars equally far
        // away, the one met first wins: from seat 2, with cars on 1 and 3 and seats listed in
        // order, that is seat 1.
        if (seat.carData && way != 0 && (nearest == 0 || std::abs(way) < std::abs(nearest))) nearest = way;
    }
    if (nearest != 0) SelectNextCar(nearest);
}

void GameSelectCarManager::OnPressEvent(bool pDown, const Pointer& pointer) {
    // Positive when the finger moved left: from 300 to 200 gives 100, which leads to the seat on
    // the right. A movement of exactly the limit does nothing.
    float toTheLeft = pointer.start.x - pointer.position.x;
    if (!pDown && !pointer.cancelled && std::abs(toTheLeft) > m_SwipeLimit) SelectNextCar(toTheLeft > 0 ? 1 : -1);
}

void GameSelectCarManager::OnBtnClickEvent(const std::string& name) {
    if (!tCanSwitch()) return;
    if (name == "LeftBtn") SelectNextCar(-1);
    if (name == "RightBtn") SelectNextCar(1);
    // The name is tested first, so no other button can use up stamina.
    if (name == "VitBtn_Change" && spendStamina()) swapCar();
    if (name == "VitBtn_Refrush" && spendStamina()) RefreshCar(SelectIndex, false);
    if (name == "SelectYesBtn") BuyCar();
    if (name == "LockBtn") LockCarSpace();
    if (name == "BackBtn") ExitScene();
}

bool GameSelectCarManager::ProcessBackKeyEvent() {
    OnBtnClickEvent("BackBtn");
    // True even when the button was refused because something is still moving.
    return true;
}

bool GameSelectCarManager::spendStamina() {
    // Checked before paying, so no point is lost when there is no type of car to draw.
    if (Stamina->ClickAddVIT || CarTypeList().empty()) return false;
    if (MarketStamina::spendPoint()) return true;
    Stamina->AddVITPopup();
    return false;
}

void GameSelectCarManager::RefreshCar(int seat, bool Reward) {
    // The seat's data has changed before the animation starts; if nothing could be drawn, nothing
    // moves.
    if (drawCar(seat, Reward)) UpdateCarSpace(seat);
}

void GameSelectCarManager::ChangeCarSpace(const std::string& Type, int Index) {
    if (drawCarOfType(Index, Type)) UpdateCarSpace(Index);
}

/// A seat out of sight changes in no time.
Routine GameSelectCarManager::UpdateCarSpace(int seat) {
    ++changes;
    fadePanel(false, quickFade);
    co_await Stage->CarModelAnim(seat);
    --changes;
    UpdateUIState();
    if (seat == SelectIndex) playSound("_Sounds/car");
    // If another change or a slide is still under way, showing the panel is left to that one.
    if (tCanSwitch() && !panelTimer.running()) fadePanel(true, quickFade);
}

Routine GameSelectCarManager::LockCarSpace() {
    const CarSpaceGld& row = rowOf(SelectIndex);
    float price = float(row.Money);
    // Gold is checked before popularity, so a player short of both is stopped by the gold.
    if (SpaceState(SelectIndex) != CarSpaceState::UnLock || !canAfford(ZubKeys::GoldKey, price)) co_return;
    if (Popularity::CarPopularityLevel() < row.Popularity) {
        ZubTipMessage::Show(ZubKeys::GetNotEnoughKey(ZubKeys::PopKey), ZubKeys::PopKey);
        co_return;
    }
    ++changes;
    Stage->blinkLock(SelectIndex);
    playSound("_Sounds/LevleUp_01");
    fadePanel(false, slowFade);
    co_await seconds(1);
    // Paid only if a car was really drawn, so a failed draw costs nothing.
    if (drawCar(SelectIndex)) spend(ZubKeys::GoldKey, price, Money::unreported);
    --changes;
    UpdateCarSpace(SelectIndex);
}

/// Money, car and seat change in one frame. All that follows only shows it.
void GameSelectCarManager::BuyCar() {
    // Held here because the car is still needed for the animation after the seat has been handed
    // over.
    CarPtr car = seats().at(SelectIndex).carData;
    if (!car) return;
    // A guided purchase goes through even with a full garage, so the lesson cannot get stuck.
    if (!guided && Barn::IsBarnFull()) return ZubTipMessage::Show("popup_buycar_tip_barn_full");
    if (!canAfford(ZubKeys::GoldKey, car->BuyPrice)) return;
    spend(ZubKeys::GoldKey, car->BuyPrice, "购买车辆", BuyBtn);
    handOver(SelectIndex);
    IsBuyCar = true;
    MoveCarCamera(car);
}

Routine GameSelectCarManager::MoveCarCamera(CarPtr car) {
    // Not lowered again, since this routine ends by leaving the scene.
    ++changes;
    fadePanel(false, slowFade);
    // The picture is renewed before the car leaves its seat.
    co_await GameCarScreenImage::renew(car);
    Stage->cheer(SelectIndex);
    playSound("_Sounds/car");
    co_await seconds(slowFade);
    co_await Stage->CarModelAnim(SelectIndex);
    UpdateUIState();
    ExitScene();
}

void GameSelectCarManager::ExitScene() {
    IsClick = true;
    GameManager::EnterScene(IsBuyCar ? RoomVisit::repair(GameData::CurCar) : RoomVisit{SceneId::CarsSell});
}
