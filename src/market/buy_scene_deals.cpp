/*
 * Runs the deals of the market as coroutines: the check of a car, the swap of all cars and the
 * purchase. Each one asks busy() before it starts and then raises a flag of its own. The check
 * leaves its result on the car in IsECD and UseRvECD, which the purchase reads later to decide
 * whether a wreck is paid for, whether the outcome still has to be told, and what is reported. The
 * camera moves along through moveRig, MoveCam and makeRoomForReport.
 */
#include "car/pictures/car_icon.h"
#include "config/localization.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/market/market_visit.h"
#include "core/scene_id.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/guide/hand_popups.h"
#include "framework/popups/dialog_manager.h"
#include "framework/popups/order_chat.h"
#include "framework/sound/sound_manager.h"
#include "market/buy_scene.h"
#include "market/outcome_popup.h"
#include "market/rules/purchase.h"

namespace {
constexpr float scanTime = 2, scanReach = 2.6f;  // seconds; metres from the car's middle

void charge(float amount, Node* key) {
    playSound("_Sounds/money");
    spend(ZubKeys::GoldKey, amount, "购买车辆", key, 0.5f);
}
}

void GameBuySceneManager::OnRvResult(bool obj) {
    // These tests come before the count is lowered, so a check that cannot start uses up none of
    // NowEcdRVCount.
    if (!obj || busy() || chosen()->IsECD) return;
    GameData::NowEcdRVCount -= 1;
    startPaidECD("Check_the_car_RV");
}

void GameBuySceneManager::OnGemResult(bool obj) {
    if (obj) startPaidECD("Check_the_car_Gem");
}

// Serves videos and gems alike. Both pass true to StartECD, so UseRvECD marks either kind of
// payment, and only the event tells them apart.
void GameBuySceneManager::startPaidECD(const char* event) {
    IsRVECD = true;
    StartECD(true);
    Analytics::SendEvent(event);
}

Routine GameBuySceneManager::StartECD(bool pIsRv) {
    if (busy()) co_return;
    // Holds until the end of the routine and keeps drags from turning the camera, as
    // followsDrags() asks for it.
    ECDIng = true;
    cardTimer.cancel();
    UIParent->hide();
    fadeGroup("BuyUiParent", false, 0);
    fadeGroup("CarUiParent", false, 0.1f);
    co_await scan();

    CarPtr car = chosen();
    // The car counts as checked only once the scan is over, and before the report comes up. From
    // here on BuyCar refuses to charge for it if it is broken.
    car->IsECD = true;
    car->UseRvECD = pIsRv;
    showReport(true);
    if (!car->IsBroken) co_await ECDUI->reveal(car);
    co_await until([this] { return !leaving; });
    if (!car->IsBroken && car->Stars() == 5) co_await gone(openPopup(GameFiveStarCarTipPopup::path));
    UpdateUIState();
    fadeGroup("BuyUiParent", true, 0.1f);
    fadeGroup("CarUiParent", true, 0.1f);
    if (car->IsBroken) {
        Analytics::SendEvent("Crashed_car_show");
        playSound("_Sounds/Crash1", 0.6f);
        popIn(&ECDUI->node());
        // ECDIng falls only after the warning has ended, although the fade back in of the
        // interface has begun by then.
        co_await ECDUI->pulseWarning();
    }
    ECDIng = false;
}

Routine GameBuySceneManager::scan() {
    Ref<Node> car = &GameUsedCarItems[SelectIndex]->node();
    // The scanner hangs on the car, so the gate's z is measured from the car and not from the
    // road.
    auto scanner = createTemplate("scanner", car);
    auto gate = scanner->findNode("Gate");
    ZubSoundManager::PlayOnTarget(&node(), "_Sounds/scan");
    moveRig(car->position + CamECDPos, CamRotatiomECDPos);
    makeRoomForReport(false);
    gate->position.z = scanReach;
    popIn(scanner);
    // Two legs of 1 second each make up the scanTime of 2 seconds, and a leg covers 5.2 metres,
    // from 2.6 to -2.6.
    co_await moveZTo(gate, -scanReach, scanTime / 2, Ease::sineInOut).times(2, true);

    // The camera sets off for its usual view while the scanner still shrinks, so both overlap.
    MoveCam();
    makeRoomForReport(true);
    co_await scaleTo(scanner, 0, 0.4f, Ease::backIn);
    scanner->destroy();
    ZubSoundManager::StopOnTarget(&node());
}

Routine GameBuySceneManager::ChangeAllCar() {
    // busy() is asked first, so a call at a bad moment does not use up CanChangeCar.
    if (busy() || !std::exchange(CanChangeCar, false)) co_return;
    IsChange = FristECD = true;
    showAllCars();
    co_await seconds(0.5);
    co_await driveCars(roadZ);
    // The old cars go only after they have driven to roadZ. The new offers must be in CurCarDatas
    // before createCars() runs, and the new cars then drive to 0.
    for (auto& car : GameUsedCarItems) car->node().destroy();
    co_await nextFrame();

    CurCarDatas = Offers::rerolled();
    co_await createCars();
    co_await driveCars(0);
    IsChange = false;
    showAllCars();
}

/// Money and car change hands in one frame. All that follows only shows it, and may be cut short.
Routine GameBuySceneManager::BuyCar() {
    CarPtr car = chosen();
    if (busy()) co_return;
    if (car->IsECD && car->IsBroken) {  // nobody is made to pay for a known wreck
        MarketVisit::end();
        reportPurchase(*car);
        GameManager::EnterScene(SceneId::CarsSell);
        co_return;
    }
    Purchase::Bill bill = Purchase::billFor(*car);
    bool guided = Offers::isLessonStep(GameData::CurFtueStep);
    // A lesson step skips this test, so the tutorial cannot get stuck for lack of money, but
    // bill.pay is charged all the same. Note the two amounts: `needed` is what the player must
    // own, `pay` is what is taken.
    if (!guided && !canAfford(ZubKeys::GoldKey, bill.needed)) co_return;

    // There is no wait from here until the purchase is reported. Whatever must not be lost belongs
    // above the first co_await.
    Buying = true;
    MarketVisit::end();
    car->GetPrice = bill.price;
    // A wreck is not kept as a car. Only its price is noted with the visit, to be dealt with after
    // the market.
    if (car->IsBroken) MarketVisit::unsettledWreck = bill.price;
    else Purchase::keep(car);
    charge(bill.pay, BuyBtn);
    reportPurchase(*car);
    fadeGroup("BuyUiParent", false, 0.3f);
    fadeGroup("CarUiParent", false, 0.3f);
    fadeTo(ECDUI->node().find<Widget>(), 0, 0.3f);  // with the keys that lie on it
    makeRoomForReport(false);
    UIParent->hide();
    BackBtn->hide();
    {
        InputLock noTouches;  // or the outcome would come up over an open shop
        co_await seconds(1);
    }

    // The report has already told the buyer of a checked car. A wreck that gets here is an
    // unchecked one, since a known wreck left the routine above.
    if (!car->IsECD) co_await showOutcome(car, bill.price, guided);
    if (!car->IsBroken) co_await GameCarScreenImage::renew(car);
    co_await ZubDialogManager::uncovered(OrderChat::current);  // or an open shop would go along into the workshop
    GameManager::EnterScene(car->IsBroken ? RoomVisit{SceneId::CarsSell} : RoomVisit::repair(car));
}

Routine GameBuySceneManager::showOutcome(CarPtr car, int price, bool guided) {
    auto outcome = GameGotoRepairPopup::Create(car, price, guided);
    if (guided) {
        {
            InputLock noTouches;
            // The popup may close during any of these waits, so `outcome` is tested again after
            // each. The lock ends with this block, because the hand that follows needs touches.
            co_await until([outcome] { return !outcome || outcome->keysShown; });
        }
        if (outcome) co_await gone(GameFtueHandPopup::pointBelowNews(outcome->BtnStates[0], {180, 0}, 220));
        // Once the hand is gone the key is pressed for the player, so the lesson goes on wherever
        // he tapped.
        if (outcome) outcome->ClickChildBtn("GoToBtn");
    }
    co_await gone(outcome);
}

void GameBuySceneManager::reportPurchase(const CarData& car) const {
    SendEventForBuyCar(car.IsBroken ? MarketResult::boughtBroken : MarketResult::bought);
    if (car.Stars() == 5) Analytics::SendEventDicByAf("af_5star", {}, false);
    // A wreck is reported by its market result alone. It also comes here unpaid, when BuyCar turns
    // a known one away.
    if (car.IsBroken) return;
    // UseRvECD counts only for a checked car, so IsECD is asked first.
    const char* action = !car.IsECD ? "直接购买" : car.UseRvECD ? "RV检测后购买" : "免费检测后后买";
    Analytics::SendEventByDic("Buy_car", {{"car_name", GameLocalization::Get(car.configuration().NameKey())},
                                          {"action", action},
                                          {"car_star", std::to_string(car.Stars())}});
}
