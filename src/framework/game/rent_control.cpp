/*
 * Works off two marks on the game clock while refreshing is switched on: about every 0.2 seconds
 * the rent slots are checked, then ended or paid, and after a randomly drawn wait of some minutes
 * a rent event is drawn. Screens hear of it through `ZubEvents`. A save requested during the frame
 * is written once, in the late step.
 */
#include "framework/game/rent_control.h"
#include "core/cars/car_data.h"
#include "core/events.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"

COMPONENT(GameCarRentControl);

namespace {
constexpr double tickLength = 0.2;
}

void GameCarRentControl::Init() {
    if (!Instance) Instance = world().root().addChild("GameCarRentControl")->add<GameCarRentControl>();
}

void GameCarRentControl::InitRentTime() {
    CurPopGld = Popularity::GetCurPopGld();
    // Without a popularity level the wait is one minute; a maximum no higher than the minimum
    // leaves the minimum.
    int wait = CurPopGld ? CurPopGld->RentTimeMin : 1;
    if (CurPopGld && CurPopGld->RentTimeMax > wait) wait = world().random.whole(wait, CurPopGld->RentTimeMax);
    RentEventTime = world().clocks.game + double(wait * minutes);
}

void GameCarRentControl::onFrame() {
    if (!ShouldRefresh) return;
    double now = world().clocks.game;
    if (RefreshTime < now) {
        RefreshTime = now + tickLength;
        for (auto& [id, slot] : GameData::AllRentSlotDic) updateSlot(slot);
    }
    if (RentEventTime < now) {
        // Timed before the draw, so a draw that yields no slot still waits a whole interval for
        // the next.
        InitRentTime();
        if (const RentSlotData* slot = drawRentEvent()) ZubEvents::RefreshRentSlotAc(*slot);
    }
}

void GameCarRentControl::onLateFrame() {
    if (std::exchange(*ShouldSave, false)) GameData::SaveCarRecord();
}

void GameCarRentControl::updateSlot(RentSlotData& slot) {
    if (slot.LockType < alwaysOpen || slot.LockType > byPopularity) return;
    if (endIfExpired(slot)) return ZubEvents::RefreshRentSlotAc(slot);
    if (slot.IsLocked()) return;
    if (CarPtr car = carOn(slot); car && earns(*car)) ProcessCarBenifit(*car, slot);
}

void GameCarRentControl::ProcessCarBenifit(const CarData& car, RentSlotData& slot) {
    if (std::optional<int> rent = takeDueRent(slot, car)) {
        earn(ZubKeys::GoldKey, *rent, Money::unreported);
        ZubEvents::RentSlotAddCurrencyAc(slot, ZubKeys::GoldKey, *rent);
    }
    ZubEvents::RefreshRentSlotAc(slot);
}
