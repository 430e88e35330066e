// The trader at home: the yard, the barn and the showroom.
#include "core/garage/barn.h"
#include "core/garage/showroom.h"
#include "core/popularity.h"
#include "core/zub_keys.h"
#include "debug/trader/trader.h"
#include "debug/trader/wishes.h"
#include "engine/script/sight.h"
#include "events/refuel/control.h"
#include "garage/barn/barn_list.h"
#include "garage/showroom/showroom_scene.h"
#include "selling/sell_list.h"
#include "selling/sell_yard.h"

// Wishes are tried in a fixed order, from small errands to leaving the yard. An empty one mostly
// gives way to the next. Before the tutorial is finished, errands, showroom, barn and races are
// left out.
Trader::Move Trader::inYard() {
    if (GameCarsSellManager::Instance->m_InFtue) return tapFirst({"Ftue_PaperPopup/Background"});
    if (auto pump = Game2022WorkerCallControl::Instance; pump && pump->holdsCamera())
        if (auto nozzle = pointToTouch(objectsNamed("TapHander"))) return hold(*nozzle);
    bool free = GameData::FtueFinished();
    // The red points go before the errand of the plan, and a tap on any of these keys uses up the
    // whim. So he runs one errand per plan and then gets on with trading.
    if (Move errand = free ? once(plan.runsErrand, tapFirst({"RedPoint_Login", "RedPoint_Task", "RedPoint_CarKing",
                                                             "CoinTaskRedPoint", "RedPoint_Sale", plan.errand}))
                           : Move())
        return errand;
    if (plan.visitsShowroom && free && (Wishes::toShow() || Showroom::Earnings() > 0))
        return setOut(tapFirst({"ToCarShowRoomBtn"}));
    bool wantsRoom = free && plan.widensBarn && Wishes::roomForCars();
    // Room that he can afford takes him to the barn once per plan; otherwise he goes on the rarer
    // whim. Both branches name a field, so once ends the right one.
    if (Move barn = free ? once(wantsRoom ? plan.widensBarn : plan.visitsBarn, tapFirst({"CarBarnBtn"})) : Move())
        return barn;
    if (Move move = atPorts()) return move;
    // Whether he is ready is asked once per plan, as the exchange uses up racesIfReady even if he
    // has no car. A yes is kept in races, where the second choice of the same move finds it.
    plan.races |= free && std::exchange(plan.racesIfReady, false) && Wishes::canRace();
    if (Move lobby = plan.races ? tapFirst({"GameDriveCarControl"}) : Move()) return lobby;
    bool canBuy = !Barn::IsBarnFull() && wantedLevel();
    if (!GameData::MessageItemList.empty() && (plan.chats || !free)) return setOut(tapFirst({"MessageBtn"}));
    if (canBuy) return setOut(tapFirst({"RecycleCarBtn"}));
    if (!Barn::IsBarnFull() && plan.hurriesSale) return setOut(tapFirst({"BtnMainStoreGold"}));
    // With nothing left to do he waits, or moves the clock on if he is hasty. The new plan then
    // gives other wishes a chance.
    return setOut(say(thinks() ? "wait 5" : "clock +10m"));
}

// Needed taps, for a sold car or an open place with a car to sell, keep the plan. Wished ones draw
// a new plan, which ends the whim behind them. A place that cannot be touched gives way to the
// next.
Trader::Move Trader::atPorts() {
    for (auto& tag : GameCarsSellManager::Instance->gameCarPortBdTags) {
        const CarSellPort& port = tag->port();
        bool buys = plan.buysPlace && port.withinReach() && Wishes::canSpare(port.spaceGld.Money);
        bool needed = port.State == CarSellPort::sold || (port.State == CarSellPort::open && Wishes::toSell());
        bool wished = port.State == CarSellPort::selling ? plan.hurriesSale : port.State == CarSellPort::locked && buys;
        if (!needed && !wished) continue;
        if (Move touch = tap(pointToTouch({&tag->SelfUIState->node(), &tag->node()})))
            return needed ? touch : setOut(touch);
    }
    return {};
}

// Without a car to sell, or with that car not listed, the move is empty and inPopup closes the
// list.
Trader::Move Trader::inSellList() {
    CarPtr car = Wishes::toSell();
    for (auto& entry : GameSellCarListPopup::Instance->AllListItems)
        if (car && entry->SelfCarType == car) return reach({&entry->SelectBtn->node()});
    return {};
}

/// Now and then he opens a place, or takes the car for the next race to be tuned.
Trader::Move Trader::inBarn() {
    // An affordable place uses the whim that each plan grants, a dearer one the rarer buysPlace.
    if (Move unlock = reachOnce(Wishes::roomForCars() ? plan.opensPlace : plan.buysPlace, objectsNamed("UnLockBtn")))
        return unlock;
    // The whim to tune is not ended here, since inPopup still needs it for the popup of the car
    // and ends it there.
    CarPtr car = plan.tunes ? Wishes::toTune() : nullptr;
    if (!car) return {};
    for (Node* key : objectsNamed("CarMsgBtn"))
        if (auto cell = key->findAbove<CarCell>(); cell && cell->SelfCarType == car) return reach({key});
    return {};
}

Trader::Move Trader::inShowroom() {
    if (!GameCarsPortManager::Instance->m_InMoveCamAnim) return {};
    if (Move collect = tapFirst({plan.hurriesSale ? "BtnRvDoubleEarning" : "ClickEarningBtn"})) return collect;
    // The first stand that he can open cheaply or fill decides. Until it is the selected one, each
    // move taps RightBtn once and the stand is looked for again.
    for (const CarRefitPort& stand : Showroom::AllCarRefitPortDic()) {
        bool buys = plan.opensPlace && Wishes::isCheap(stand);
        if (!buys && !(stand.State == CarRefitPort::open && Wishes::toShow())) continue;
        if (stand.Index != Showroom::SelectIndex) return tapFirst({"RightBtn"});
        return buys ? once(plan.opensPlace, tapFirst({"UnLockBtn"})) : tapFirst({"SelectYesBtn"});
    }
    // No stand needs him any more, so he goes back.
    return tapFirst({"BackBtn"});
}
