/*
 * Draws one sell port and answers taps on it. `UpdateModel` is the centre: it reads the port's
 * state and brings car, marker and bubble into line with it, so it has to run after each change of
 * that state. Cars come in through `WaitCarInit` and `driveIn` and go out through `CarLeave` and
 * `driveOut`. These routines sleep for many frames, so after a wait they check that their car is
 * still there. `isClear` keeps a new car, the markers and the bubble of a free port back until the
 * sold car is out of the way.
 */
#include "selling/sell_port.h"
#include "car/car_handler.h"
#include "car/used_car_item.h"
#include "config/localization.h"
#include "core/game_data.h"
#include "core/garage/slot_unlock.h"
#include "core/market/market_levels.h"
#include "core/popularity.h"
#include "core/tables/car_tables.h"
#include "core/zub_keys.h"
#include "engine/space/space.h"
#include "framework/currency/payment.h"
#include "framework/currency/sale_cheer.h"
#include "framework/paths/path_control.h"
#include "framework/popups/dialog_manager.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/relays.h"
#include "framework/widgets/tip_message.h"
#include "selling/sell_yard.h"

COMPONENT(GameCarPortBdTag);

namespace {
constexpr int arrivalGroup = 100, exitGroup = 20;  // of the yard's way-points; a port's own has its index
constexpr float turningRoom = 3.4f;                // metres up the lane, where a car changes gear
constexpr float reachToLane = 2.4f;                // metres from a port's middle: longer cars stand farther back
constexpr float freeAgainAfter = 1;                // seconds from collecting
constexpr float markerTime = 0.35f, unseenScale = 0.01f;
constexpr float clearDistance = 3;  // of a leaving car from its port
constexpr int freePulses = 8;       // then the port rests, and the picture with it

vec3 wayPoint(int group, bool any = false) {
    const auto& points = GamePathControl::Instance->AllNodeDic().at(group);
    return worldPosition(&points[any ? world().random.whole(0, int(points.size())) : 0]->node());
}

// The caller's reference is emptied at once, so a new marker can be made while the old one is
// still shrinking.
void shrinkAway(Ref<Node>& marker) {
    Ref<Node> going = std::exchange(marker, nullptr);
    if (!going) return;
    cancelTweensBelow(going);
    scaleTo(going, unseenScale, markerTime, Ease::backIn).then([going] { going->destroy(); });
}

void append(std::vector<vec3>& way, const std::vector<vec3>& more) { way.insert(way.end(), more.begin(), more.end()); }
}

void payForSoldCar(const CarData& car, int bonus, vec2 iconsFrom) {
    int price = GameData::CarReallyPrice(car) + bonus;
    payWithIcons(ZubKeys::GoldKey, price, "卖车收益", iconsFrom);
    payWithIcons(ZubKeys::PopKey, car.configuration().ExpNum, Money::unreported, iconsFrom);
    playSound("_Sounds/money");
    cheerSale(float(price), iconsFrom);
}

CarSellPort& GameCarPortBdTag::port() const { return SellYard::AllCarSellPortDic()[IndexId]; }

void GameCarPortBdTag::onFirstFrame() {
    node().findOrAdd<GameTappedHandler>()->TappedEvent.add(this, &GameCarPortBdTag::ProcessSelect);
}

void GameCarPortBdTag::UpdateModel() {
    int state = port().State;
    CarPtr car = state == CarSellPort::selling ? port().Car() : nullptr;
    // Any redraw ends the time in which `collect` has taps ignored.
    paidOut = false;
    if (state != CarSellPort::open) dropTip();
    if (!SelfUIState) {
        SelfUIState = ComCarSellPortStateUI::Create(GameCarsSellManager::Instance->Parent3DUI);
        SelfUIState->Index = IndexId;
        SelfUIState->standOver(BubbleSpot);
    }
    // A redraw for the same car leaves it alone, even halfway through its arrival. In every state
    // but `selling` the wanted car is null, so a car drives off as soon as it is sold, before the
    // money is collected.
    if (car != shownCar) {
        CarLeave();
        if (car) WaitCarInit(car);
    }
    showMarker(state);
    SelfUIState->InitUI(state);
    showBubble();
}

/// Over a car that has yet to leave, it would ask for another one.
void GameCarPortBdTag::showBubble() {
    bool waits = port().State == CarSellPort::open && !isClear();
    SelfUIState->node().show(!arriving && !SelfUITip && !waits);
    if (waits) tweenDelay(this, 0.2f).then([this] { showBubble(); });
}

bool GameCarPortBdTag::isClear() const {
    // The position is relative to the port, so its length is the distance from it. Distance alone
    // is not enough: a car sold during its arrival may be far away and still heading here.
    // `DestroySelf` is set once its way out is laid down.
    return !leaving || (leaving->DestroySelf && glm::length(leaving->node().position) > clearDistance);
}

void GameCarPortBdTag::showMarker(int state) {
    // Each marker belongs to one state and is made only if it is not there yet, so repeated
    // redraws do not restart its growth. While a car is selling, all three are gone.
    if (state != CarSellPort::locked) shrinkAway(PortLockModel);
    else if (!PortLockModel) PortLockModel = createTemplate("SellPortLock", CarPortTran);

    if (state != CarSellPort::sold) shrinkAway(RewardItem);
    else if (!RewardItem) growWhenClear(RewardItem = createTemplate("SellCarMoneyItem", CarPortTran));

    if (state != CarSellPort::open) shrinkAway(CarPortAnim);
    else if (!CarPortAnim) growWhenClear(CarPortAnim = createTemplate("SellPortAnim", CarPortTran));
}

Routine GameCarPortBdTag::growWhenClear(Ref<Node> marker) {
    marker->scale = vec3(unseenScale);
    co_await until([this] { return isClear(); });
    // During the wait the marker may have been sent away by `shrinkAway`, which empties the
    // member, or a newer one may have taken its place. Growing it then would work against its
    // shrinking.
    if (!marker || (marker != RewardItem && marker != CarPortAnim)) co_return;
    scaleTo(marker, 1, markerTime, Ease::backOut);
    if (auto plus = marker->findNode("Plus")) scaleTo(plus, 1.3f, 0.6f, Ease::sineInOut).times(freePulses, true);
}

Routine GameCarPortBdTag::WaitCarInit(CarPtr carData) {
    constexpr float belowGround = -20;  // hiding it would stop its building
    auto item = GameUsedCarItem::Create(CarPortTran, carData, true, 64, CarForm::distant);
    Ref<Node> model = &item->node();
    // Set before the first wait, so that a redraw while the model is being built does not start a
    // second one.
    shownCar = carData;
    carModel = model;
    arriving = port().isJustStarted();
    // Copied before the waits, since the port's timer may be another one by the time the car has
    // parked.
    const DateTime timerAtStart = port().Timer;
    model->position.y = belowGround;
    co_await item->CarHandler->built();
    if (arriving) co_await until([this] { return isClear(); });
    // `CarLeave` may have run in the meantime, and a further car may have taken the place.
    if (!model || carModel != model) co_return;

    // Half the length beyond the reach is the distance to stand back. A car 6 metres long gives 3
    // - 2.4 = 0.6; up to 4.8 metres it is 0 and the car stands on the spot itself. The shift
    // points away from the lane.
    float standsOut = std::max(item->CarHandler->Shape().bounds.size().z / 2 - reachToLane, 0.0f);
    vec3 spot = wayPoint(IndexId);
    setWorldPosition(model, spot + standsOut * glm::normalize(spot - worldPosition(Aisle)));
    moveAc = model->add<GameCarMoveAc>();
    if (arriving) co_await driveIn(carData, timerAtStart);
}

Routine GameCarPortBdTag::driveIn(CarPtr carData, DateTime timerAtStart) {
    vec3 aisle = worldPosition(Aisle), spot = worldPosition(carModel);
    auto way = GameCarMoveAc::CreatePath(wayPoint(arrivalGroup), aisle);
    way.front() = GameCarsSellManager::Instance->View->outOfSight(way.front());
    // A port that faces the aisle is first driven past, up to the turning spot, and then entered
    // in reverse by way of the aisle. At the others the first drive ends on the spot.
    way.push_back(facesAisle() ? turningSpot() : spot);
    Ref<GameCarMoveAc> driver = moveAc;
    driver->drive({.points = way, .comesFromAfar = true});
    if (facesAisle()) driver->drive({.points = {turningSpot(), aisle, spot}, .reverses = true});

    co_await driver->parked();
    // If `CarLeave` has let go of this driver, the port is no longer this car's business, and
    // neither its timer nor its picture may be touched.
    if (!driver || moveAc != driver) co_return;
    // Has to be false before `UpdateModel`, which keeps the bubble hidden during an arrival.
    arriving = false;
    port().restartOnArrival(carData, timerAtStart);
    UpdateModel();
}

void GameCarPortBdTag::CarLeave() {
    // The members are emptied first, so the next car can be set up while this one is still driving
    // out with its own references.
    Ref<GameCarMoveAc> driver = std::exchange(moveAc, nullptr);
    Ref<Node> model = std::exchange(carModel, nullptr);
    shownCar = nullptr;
    arriving = false;
    if (driver && driver->CurCarState != GameCarMoveAc::starting) driveOut(driver);
    else if (model) model->destroy();  // nobody has seen it yet
}

Routine GameCarPortBdTag::driveOut(Ref<GameCarMoveAc> driver) {
    leaving = driver;
    // A car sold while still on its way in finishes parking before it turns round.
    co_await driver->parked();
    if (!driver) co_return;
    // With the aisle at x = 2 and the exit at x = -30, the car joins the exit's lane at x = -3.
    constexpr float merging = 5;  // metres along the road
    vec3 aisle = worldPosition(Aisle), spot = worldPosition(&driver->node()), exit = wayPoint(exitGroup, true);
    if (!facesAisle()) driver->drive({.points = {spot, aisle, turningSpot()}, .reverses = true});
    std::vector way{facesAisle() ? spot : turningSpot()};
    // Straight across to its own lane, so that those who arrive need not wait for it.
    append(way, GameCarMoveAc::CreatePath(aisle, {aisle.x + merging * glm::sign(exit.x), exit.y, exit.z}));
    way.push_back(exit);
    driver->drive({.points = way, .leavesForGood = true});
    driver->DestroySelf = true;
}

/// Such a port is entered in reverse and left forwards; the others the other way round.
bool GameCarPortBdTag::facesAisle() const { return toLocal(CarPortTran, worldPosition(Aisle)).x > 0; }

vec3 GameCarPortBdTag::turningSpot() const { return worldPosition(Aisle) + vec3(0, 0, turningRoom); }

void GameCarPortBdTag::ProcessSelect() {
    if (paidOut) return;  // a double tap on the money is not meant for the free port below it
    dropTip();
    // The popups opened below work on the selected port, so this comes before the switch.
    SellYard::SelectedPortIndex = IndexId;
    switch (port().State) {
    case CarSellPort::locked: return offerUnlock();
    case CarSellPort::sold: return collect();
    case CarSellPort::open: openPopup("_Popup/GameSellCarListPopup"); return;
    }
    // Only `selling` gets this far. A port in that state without a car has nothing to show in the
    // popup, so it is handed over and redrawn at once.
    if (port().Car()) {
        openPopup("_Popup/GameCarSellTipsPopup");
    } else {
        port().handOver();
        UpdateModel();
    }
}

// The port is handed over right away but drawn as free only a second later; `paidOut` covers the
// time between. If no car comes back nothing is paid, but the port is cleared all the same.
void GameCarPortBdTag::collect() {
    if (auto car = port().handOver()) payForSoldCar(*car, 0, ui::placeOf(&SelfUIState->node()));
    SellYard::SendEventForSellCar(IndexId, 1);
    paidOut = true;
    shrinkAway(RewardItem);
    SelfUIState->node().hide();
    after(freeAgainAfter, [this] { UpdateModel(); });
}

void GameCarPortBdTag::offerUnlock() {
    const CarSpaceGld& row = port().spaceGld;
    // A level equal to the required one is enough.
    if (Popularity::CarPopularityLevel() < row.Popularity) {
        ZubTipMessage::Show(formatText(GameLocalization::Get("tip_main_barn_unlock_click"), row.Popularity),
                            ZubKeys::PopKey);
        return;
    }
    SlotOffer::Kind = CarSpaceType::Sell;
    SlotOffer::Number = row.Index;
    openPopup("_Popup/GameSellCarPortLockPopup");
}

void GameCarPortBdTag::SellTip() {
    if (!GameData::FtueFinished() || paidOut) return;
    // A second call keeps the tip that is already there. The tip takes the place of the state
    // bubble, which `dropTip` brings back.
    if (!SelfUITip) {
        SelfUITip = ComCarSellPortTipUI::Create(GameCarsSellManager::Instance->Parent3DUI);
        SelfUITip->Index = IndexId;
        SelfUITip->standOver(BubbleSpot);
        SelfUIState->node().hide();
    }
    MarketLevels::AnimStateAc(false);
}

void GameCarPortBdTag::dropTip() {
    if (!SelfUITip) return;
    std::exchange(SelfUITip, nullptr)->node().destroy();
    SelfUIState->node().show();
}
