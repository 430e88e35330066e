// The doors to the older ways of buying, selling and renting.
#include "debug/dormant.h"
#include "car/pictures/car_icon.h"
#include "core/cars/car_stock.h"
#include "core/garage/barn.h"
#include "core/garage/rent.h"
#include "core/market/market.h"
#include "core/scene_id.h"
#include "core/zub_keys.h"
#include "debug/rental_stock.h"
#include "debug/script_names.h"
#include "engine/script/player.h"
#include "framework/game/game_manager.h"
#include "market/buy_scene.h"
#include "market/map/market_card.h"
#include "market/paid_inspection.h"
#include "repair/operation_offers.h"
#include "repair/room.h"
#include "selling/dealer_popup.h"

namespace {
constexpr float stockOfCoins = 200;
constexpr const char* seatMarket = "_Scene/SeatMarket";
constexpr const char* orders = "_Popup/GameCarSellSystemPopup";

// Asks for the key, not the amount: a stored balance of 0 gets nothing, and calling this again
// does not pile up coins once the key is there.
void stockCoins(ScriptPlayer& player) {
    if (!keyStore().hasKey(ZubKeys::GetCurrencyKey(ZubKeys::GemKey)))
        player.run(formatText("give currency Gem {0}", stockOfCoins));
}

/// `give car` makes cars that cost nothing, were never driven and have no photo. These screens show all three.
void giveCarsAPast(ScriptPlayer& player) {
    // The photos are all requested before the first wait, and the record is saved in between.
    std::vector<Wait> photos;
    for (auto& [number, car] : GameData::SaveData->AllCarDic) {
        // A price above 0 marks a car that has its past already, so a second call leaves it alone.
        // King cars are passed over.
        if (car->BuyPrice > 0 || car->isKingCar()) continue;
        car->CarStar = Market::GetRandomCarStar(car->Stars(), -1, -1);
        // Four fifths of the car's real price: 10000 becomes 8000.
        car->BuyPrice = GameData::CarReallyPrice(*car) * 4 / 5;
        photos.push_back(GameCarScreenImage::renew(car));
    }
    GameData::SaveCarRecord();
    for (const Wait& photo : photos) player.waitFor({photo.condition}, "a car's photo");
}

// Opens the first locked place, but only if the barn is full. With a free place, or with none
// locked, nothing changes.
void freeABarnPlace() {
    auto& places = Barn::AllCarBarnPortDic();
    auto locked = std::ranges::find_if(places, [](auto& place) { return place.State == CarBarnPort::locked; });
    if (Barn::IsBarnFull() && locked != places.end()) locked->State = CarBarnPort::open;
}

/// For the popups that ask about one car.
void chooseAnyCar(ScriptPlayer& player) {
    // A car chosen earlier stays chosen. Otherwise the first entry is taken, and the gift before
    // it makes sure that there is one.
    auto& cars = GameData::SaveData->AllCarDic;
    if (cars.empty()) player.run("give car 1012000");
    if (!GameData::CurCar) GameData::CurCar = cars.begin()->second;
}

/// offer inspection
void offerInspection(ScriptPlayer& player) {
    auto market = GameBuySceneManager::Instance;
    if (!market) throw ScriptFailure("an inspection needs the market: open _Scene/BuyScene");
    // The selected car is read only after both flags have dropped, since the market may still be
    // changing its cars until then.
    player.waitFor({[market] { return !market->IsChange && !market->ECDIng; }}, "the market's cars");
    if (market->CurCarDatas[market->SelectIndex]->IsECD)
        throw ScriptFailure("this car has been inspected: choose another");
    market->ProcessSelect(market->SelectIndex);
    GameECDRvPopup::Show(
        [market](bool watched) {
            // The answer comes later than the check at the top, so `market` is tested again.
            if (market) market->OnRvResult(watched);
        },
        [market](bool paid) {
            if (market) market->OnGemResult(paid);
        });
    player.frames();
}

/// offer skip TYPE OPERATION
void offerSkip(ScriptLine& line, ScriptPlayer& player) {
    // The car is made but not kept, so the popup has one to show and the player's stock does not
    // grow.
    CarPtr car = CarStock::Make(readCarType(line));
    OpePtr repair = OpeData::Make(line.valueOf<OpeType>("an operation"));
    line.expectEnd();
    auto popup = ZubDialogManager::CreatePopup<GameOpeRvSkipPopup>("_Popup/GameOpeRvSkipPopup");
    // Both fields are set before the next frames run, so that the popup finds them when its first
    // frame comes.
    popup->SelfCar = car;
    popup->SelfOpe = repair;
    player.frames();
}

/// offer part OPERATION
void offerPart(ScriptLine& line, ScriptPlayer& player) {
    OpeType operation = line.valueOf<OpeType>("an operation");
    line.expectEnd();
    auto popup = ZubDialogManager::CreatePopup<GameOpeNotEnoughPopup>("_Popup/GameOpeNotEnoughPopup");
    popup->TargetOpe = OpeData::Make(operation);
    player.frames();
}

/// Repaired, but with these operations done the cheap way.
CarPtr carForDealers(ScriptLine& line) {
    CarPtr car = CarStock::Make(readCarType(line));
    car->CarStar = Market::GetRandomCarStar(4, -1, -1);
    // Reads operations up to the end of the line, so none at all is fine too and gives a car
    // without cheap repairs.
    while (!line.atEnd()) {
        OpePtr repair = car->AllOpeList.emplace_back(OpeData::Make(line.valueOf<OpeType>("an operation")));
        // Both flags are set: the work counts as done, and as done at the lower price.
        repair->IsFinished = repair->DownPrice = true;
    }
    // Kept only now, when its stars and operations are complete. A word that cannot be read fails
    // before this, and the car is never owned.
    CarStock::keep(car);
    return car;
}

/// call dealers TYPE [OPERATION ...]
void callDealers(ScriptLine& line, ScriptPlayer& player) {
    player.run("wait playing");
    CarPtr car = carForDealers(line);
    // The visit has to be prepared before the room is entered, as it settles which car is looked
    // at.
    RoomVisit::look(car, AfterLook::noList).prepare();
    player.run("enter Repair");
    auto room = GameRepairRoomManager::Instance;
    // The back button's appearance serves as the sign that the car has arrived. It is then hidden,
    // so it offers no way out of the room while the dealers are there.
    player.waitFor({[room] { return room->BackBtn->shown(); }}, "the car on its stand");
    room->BackBtn->hide();

    auto dealers = ZubDialogManager::CreatePopup<GameSellCarPopup>("_Popup/GameSellCarPopup");
    dealers->SelfCar = car;
    // The car's handler moves below a new node that the popup holds, so whatever the popup does to
    // `CarItem` moves the car along with it.
    dealers->CarItem = room->CarRoot_Repair->addChild("CarItem");
    room->CarHandler_Repair->node().setParent(dealers->CarItem);
    // Once the car is sold, input stops at once, but the popup stays for another second and a
    // half. Then it closes, and the current car and the kind of scene are reset before the yard is
    // entered, so the yard does not start out with the sold car.
    dealers->BuyCarFinshedEvent.add(dealers.get(), [dealers](bool) {
        constexpr float whileBarsCount = 1.5f;
        dealers->scaleParent->takesInput = false;
        dealers->after(whileBarsCount, [dealers] {
            dealers->DestroyByOther();
            GameData::CurCar = nullptr;
            Repair::CurSceneType = Repair::repair;
            GameManager::EnterScene(SceneId::CarsSell);
        });
    });
    player.frames();
}

void showLockState() {
    // Market 2 serves as the sample. `at` throws if the table has no such entry.
    const CarMarketGLD& market = GameData::AllCarMarketGLDDic.at(2);
    auto popup = ZubDialogManager::CreatePopup<GameCurLockStatePopup>("_Popup/GameCurLockStatePopup");
    popup->CurLevelTxt->text = std::to_string(market.ID);
    popup->CurNameTxt->text = market.MarketName;
    popup->CurLockPopularityTxt->text = std::to_string(market.LockPopularityLevel);
    popup->CurLockCoinNeedTxt->text = std::to_string(market.LockMoney);
}

// Gives the dictionary's own entry, so changes to it are changes to the game. The slots must have
// been stocked first, or no key can match.
RentSlotData& readSlot(ScriptLine& line) {
    return GameData::AllRentSlotDic.at(line.keyOf(GameData::AllRentSlotDic, "a slot of `stock rental`"));
}

/// rent out SLOT
void rentOut(ScriptLine& line, ScriptPlayer& player) {
    RentSlotData& slot = readSlot(line);
    line.expectEnd();
    if (Rent::spareCars().empty()) throw ScriptFailure("no car is free");
    // Takes the first spare car; the line names only the slot. The event afterwards tells the
    // views of this slot.
    Rent::StartRent(slot, *Rent::spareCars().front());
    ZubEvents::RefreshRentSlotAc(slot);
    player.frames();
}

/// rent event SLOT EVENT|bonus
void rentEvent(ScriptLine& line, ScriptPlayer& player) {
    RentSlotData& slot = readSlot(line);
    // 0 stands for the bonus, as events count from 1. With 12 events the line may say 1 to 12, or
    // `bonus`.
    const int event = line.accept("bonus") ? 0 : line.whole(1, int(GameData::AllRentEventDic.size()));
    line.expectEnd();
    CarPtr car = Rent::carOn(slot);
    if (!car) throw ScriptFailure("no car stands on the slot " + slot.Id);
    car->RentState = event ? Rent::eventWaits : Rent::bonusWaits;
    // A bonus leaves the number of an earlier event in place; `RentState` tells which of the two
    // is waiting.
    if (event) car->RentEvent = event;
    Rent::ShouldSave = true;
    ZubEvents::RefreshRentSlotAc(slot);
    player.frames();
}

/// For a first look: the ticker runs, or up to two cars have been on the road for a quarter of an hour.
void prepareRental(const std::string& path, ScriptPlayer& player) {
    constexpr int minutesAway = 15;
    // Slots that exist already mean a rental in progress, which is left untouched.
    if (!GameData::AllRentSlotDic.empty()) return;
    stockRental();
    if (path == "_Popup/GameCarRentOutPopup") Rent::ShouldRefresh = true;
    // A stored offline time is kept as well. Only a first look gets the cars and the made-up
    // absence.
    if (path != "_Popup/GameCarRentOfflinePopup" || Rent::OfflineTimeInited()) return;
    // Spare cars are asked for before each slot, because the first may take the last one. With one
    // car, slot 2 stays empty and `rent out` does not fail.
    for (const char* slot : {"1", "2"})
        if (!Rent::spareCars().empty()) player.run(std::string("rent out ") + slot);
    // At 12:00 the absence is set to have begun at 11:45.
    Rent::SetOfflineTime(GameData::NowTime() - minutesAway * minutes);
}

// Each entry ties the opening words of a script line to the function that reads the rest of it.
const ScriptWord words[] = {{"offer inspection", offerInspection},
                            {"offer skip", offerSkip},
                            {"offer part", offerPart},
                            {"call dealers", callDealers},
                            {"stock rental", [](ScriptPlayer&) { stockRental(); }},
                            {"rent out", rentOut},
                            {"rent event", rentEvent}};

// The wanted number is read once, but the cars are counted anew at each test. The second function
// reports the present count.
const ScriptCondition ownedCount("owned cars", [](ScriptLine& line) {
    auto count = [] { return int(ownedCars().size()); };
    return Condition{[count, wanted = line.whole(0)] { return count() == wanted; },
                     [count] { return std::to_string(count()); }};
});
}

bool hasOwnLesson(const std::string& path) { return path == seatMarket || path == "_Popup/GameCarRentOutPopup"; }

// First brings the game into the state the screen needs, then either opens the screen itself or
// returns false and leaves that to the caller. Paths that need nothing pass straight through to
// the false.
bool openDormant(const std::string& path, ScriptPlayer& player) {
    bool isRental = path.starts_with("_Popup/GameCarRent");
    if (isRental || path == seatMarket || path == "_Popup/GameCurLevelPopup" || path == "_Popup/GameECDRvPopup")
        stockCoins(player);
    // The choice comes before the past: it may give a car, which then still lacks a price and a
    // photo. The rental comes after both, since it sends out cars the player owns.
    if (isRental || path == "_Popup/GameCarSellRecycleTipsPopup") chooseAnyCar(player);
    if (isRental || path == orders) giveCarsAPast(player);
    if (path == orders && GameData::CurCar && !GameData::CurCar->InRepair) GameData::CurCar = nullptr;  // for its close
    if (isRental) prepareRental(path, player);
    if (path == seatMarket) {
        freeABarnPlace();
        GameManager::CurSceneIndex = int(SceneId::BuyScene);  // at any rate it is not the yard
    }

    if (path == "_Popup/GameECDRvPopup") {
        // `offer inspection` fails without the market's scene, so that is opened first.
        player.run("open _Scene/BuyScene");
        player.run("offer inspection");
    } else if (path == "_Popup/GameOpeRvSkipPopup") {
        player.run("offer skip 1005000 Rust");
    } else if (path == "_Popup/GameOpeNotEnoughPopup") {
        player.run("offer part AddOil");
    } else if (path == "_Popup/GameSellCarPopup") {
        // The car arrives with these three operations done the cheap way.
        player.run("call dealers 1005000 Water Rust SheetMetal");
    } else if (path == "_Popup/GameCurLockStatePopup") {
        showLockState();
    } else {
        return false;
    }
    return true;
}
