// The cheat panel of development builds: currencies, the clock, and jumps into scenes.
#include "core/activities/fireworks.h"
#include "core/activities/refuel.h"
#include "core/activities/trophy.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/cars/king_cars.h"
#include "core/cars/repair.h"
#include "core/draws.h"
#include "core/market/market.h"
#include "core/money.h"
#include "core/racing/races.h"
#include "core/scene_id.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "debug/cheats/vibration_page.h"
#include "engine/data/clock_text.h"
#include "framework/currency/currency_bar.h"
#include "framework/game/game_manager.h"
#include "framework/popups/popup.h"
#include <cmath>

namespace {
// What this panel has given so far, kept over launches. showTotals() subtracts it to tell what the
// game itself has given.
const Saved<float> AddCoinSum{"AddCoinSum"}, AddGemSum{"AddGemSum"}, AddPopSum{"AddPopSum"};
const Saved<std::string> LastGoCarId{"DebugGoCarId"};
// -1 until a jump has stored one.
const Saved<int> LastTrumpId{"DebugLastTrumpId", -1};
// The number in the key is the toggle's position, so a change in the order of the groups gives the
// stored choices to others.
Saved<bool> opeToggleOn(size_t index) { return Saved<bool>("DebugOpeToggleOn" + std::to_string(index)); }

// What is no plain number reads as 0, so that no "nan" gets into the save.
int wholeIn(const TextField* field) { return parseInt(field->value).value_or(0); }
// Text such as "inf" can be read as a number too, so the result is tested and becomes 0.
float numberIn(const TextField* field) {
    float number = parseFloat(field->value).value_or(0);
    return std::isfinite(number) ? number : 0;
}

// Logs an unknown type, so callers can simply return.
bool isCarType(const std::string& id) {
    if (GameData::AllCarConfigurationDic.find(id)) return true;
    logs::error("车不存在[" + id + "]");
    return false;
}

// A negative number takes parts away. The sum is made in 64 bits and then held between 0 and
// 999999: 999990 and 50 give 999999, 5 and -10 give 0.
void addParts(int copies) {
    constexpr int64_t most = 999999;
    for (auto& [id, part] : GameData::PartDataAllDic)
        GameData::SetPartAmount(id, int(std::clamp<int64_t>(GameData::GetPartAmount(id) + int64_t(copies), 0, most)));
    // Once, after all amounts are set, and not for each part.
    ZubEvents::RefitRefreshItemAc();
}

double earned(const std::string& currency) { return ZubKeys::GetCurrency(ZubKeys::GetAllEarnCurrencyKey(currency)); }
// The short form above the full amount.
std::string shortAndFull(double amount) { return formatText("{0} \n {1}", ZubKeys::GetStringStr(amount), amount); }

void addFireworkAndRefuel() {
    Fireworks::AddFireworks(1);
    RefuelEvent::countRefuel();
}

// The price is set before the car is kept and announced, so that listeners find it complete.
void addFiveStarCar(const std::string& type) {
    if (!isCarType(type)) return;
    CarPtr car = CarStock::makeReward(type);
    car->BuyPrice = GameData::CarReallyPrice(type);
    CarStock::keep(car);
    ZubEvents::BuySceneGetCarAc(car);
}

/// But for those that are made of five different cars: they stay to be tried out.
void addAllKingCars() {
    for (auto& [key, king] : GameData::AllCarKingTypeDic) {
        // Kings already owned are passed over too, with the same line in the log, so pressing the
        // key again makes no doubles.
        if (KingCars::isObtained(king) || king.NeedCarList().size() > 1) logs::info(key + "已解锁");
        else CarStock::keep(CarStock::makeKing(king));
    }
}

// The jumps to the workshop, the race and the market all leave through here.
void enterAndCloseAll(const RoomVisit& visit) {
    GameManager::EnterScene(visit);
    ZubEvents::removeClosedEvent();
}

// Buttons arrive by name in ClickChildBtn(), which reads the text fields at that moment; nothing
// typed takes effect before a button is pressed. Values that should outlast the panel go into the
// stored ones above.
class GameStartPopup : public ZubPopupBase {
public:
    BIND(Node, DebugRoot, MessageAndCarsRoot);
    BIND(TextField, CarSpaceTxt, ChangeCarSpaceTxt);
    BIND(TextField, AddGoldText, AddGemText, AddPopularityText, AddRvTicketText, FiveStarCarIdText);
    BIND(TextField, CarIdText, CarTrumpText, CarRaceScenenId, ChangeFtueText);
    BIND(TextField, DayText, HourText, MinuteText, SecondText);
    BIND(Text, TotalEarnText, TotalCostText, GameTimeText, AddSumText, CurTimeText);
    BIND(TextField, AddRefitText);
    BIND(Toggle, FtueToggle);
    // Filled by makeOpeToggles() when the panel opens.
    BIND(Node, OpeToggleRoot);  ///< gets one toggle for each group of operations

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
    void ClosePopup() override;

private:
    void makeOpeToggles();
    void showTotals();
    void showClock();
    void showVibrationPage(bool shown);
    // `sum` is const and still written: it stands for a stored value, and += changes what is
    // stored.
    void addCurrency(const std::string& currency, const TextField* field, const Saved<float>& sum);
    void addFiveStarCard();
    void clearTotal(const std::string& total);
    void setTimeOffset();
    void jumpToWorkshop(Repair::Mode mode);
    void jumpToRace();
    void jumpToMarket();
    CarPtr makeCar();
    void giveChosenOperations(CarData& car);
    void rememberCar() const;

    // In the order of OpeGroupDic. The index serves both as the key of the group and as the number
    // under which the choice is stored.
    RefList<Toggle> OpeToggles;
};
COMPONENT(GameStartPopup);
}

void GameStartPopup::ProcessStart() {
    // The base goes first, before the panel fills its own parts.
    ZubPopupBase::ProcessStart();
    DebugRoot->show(GameManager::LastSceneIndex > 0);
    // Off at each opening, so that closing ends the tutorial only if it was asked for this time.
    FtueToggle->set(false);
    // Without a stored type, the field keeps what it already shows.
    if (LastGoCarId.isStored()) CarIdText->value = LastGoCarId.get();
    CarTrumpText->value = std::to_string(LastTrumpId);
    makeOpeToggles();
    showTotals();
    GameTimeText->text = formatText("RV:{0} \n总时长:{1}\n现时长:{2}", GameData::WatchedRvCount.get(),
                                    hourClock(GameData::TotalTime), hourClock(GameData::PlayedTime));
    showClock();
    Analytics::SendEventByDic("CarRefit_show", {{"Position", "Debug"}});
}

// A toggle bears the name of the first operation in its group, so no group may be empty.
void GameStartPopup::makeOpeToggles() {
    for (auto& [group, operations] : GameData::OpeGroupDic) {
        std::string name = nameOf(operations.front());
        auto toggle = create<Toggle>("_Debug/OpeToggle", OpeToggleRoot, {{"name", name}, {"text", name}});
        // The size before the new one is added is its index: the first toggle reads number 0.
        toggle->set(opeToggleOn(OpeToggles.size()));
        OpeToggles.push_back(toggle);
    }
}

// The game's share is the total less what was cheated: 1500 earned with 500 from this panel shows
// 1000. Called again after each change to these sums.
void GameStartPopup::showTotals() {
    auto brief = [](double amount) { return ZubKeys::GetStringStr(amount); };
    TotalEarnText->text = shortAndFull(earned(ZubKeys::GoldKey));
    TotalCostText->text = shortAndFull(ZubKeys::GetCurrency(ZubKeys::GetAllCostCurrencyKey(ZubKeys::GoldKey)));
    AddSumText->text = "作弊增加的金币：" + brief(AddCoinSum) + "\n作弊增加的钻石:" + brief(AddGemSum) +
                       "\n作弊增加的经验:" + brief(AddPopSum) + "\n\n游戏增加的金币：" +
                       brief(earned(ZubKeys::GoldKey) - AddCoinSum) + "\n游戏增加的钻石：" +
                       brief(earned(ZubKeys::GemKey) - AddGemSum) + "\n\n游戏增加的经验：" +
                       brief(earned(ZubKeys::PopKey) - AddPopSum);
}

// Splits the offset from the largest unit down: 93784 seconds show as 1 day, 2 hours, 3 minutes
// and 4 seconds. A negative offset gives negative parts, -90 being -1 minute and -30 seconds,
// which setTimeOffset() adds up to the same again.
void GameStartPopup::showClock() {
    int offset = GameData::TimeOffset;
    DayText->value = std::to_string(offset / days);
    HourText->value = std::to_string(offset % days / hours);
    MinuteText->value = std::to_string(offset % hours / minutes);
    SecondText->value = std::to_string(offset % minutes);
    CurTimeText->text = GameData::NowTime().text();
}

// The names are those of the buttons, and one that is not listed does nothing. Tickets and cards
// go through addUnbooked() and are in none of the cheated sums.
void GameStartPopup::ClickChildBtn(std::string pName) {
    if (pName == "AddCoin") addCurrency(ZubKeys::GoldKey, AddGoldText, AddCoinSum);
    else if (pName == "AddGem") addCurrency(ZubKeys::GemKey, AddGemText, AddGemSum);
    else if (pName == "AddPopularity") addCurrency(ZubKeys::PopKey, AddPopularityText, AddPopSum);
    else if (pName == "AddRvTicket") Money::addUnbooked(ZubKeys::RvTicketKey, numberIn(AddRvTicketText));
    else if (pName == "AddCardBroken") Money::addUnbooked(ZubKeys::CardBrokenKey, 1);
    else if (pName == "AddCardRepair") Money::addUnbooked(ZubKeys::CardRepairKey, 1);
    else if (pName == "AddCard5Star") addFiveStarCard();
    else if (pName == "AddFireworks") addFireworkAndRefuel();
    else if (pName == "UpdateModelWorkerProgress") TrophyEvent::progress += drawBetween(5, 10);
    else if (pName == "AddRefit") addParts(wholeIn(AddRefitText));
    else if (pName == "AddFiveStarCarBtn") addFiveStarCar(FiveStarCarIdText->value);
    else if (pName == "UnLockAllCarKing") addAllKingCars();
    else if (pName == "ClearEarnBtn") clearTotal(ZubKeys::GetAllEarnCurrencyKey(ZubKeys::GoldKey));
    else if (pName == "ClearCostBtn") clearTotal(ZubKeys::GetAllCostCurrencyKey(ZubKeys::GoldKey));
    else if (pName == "SetTimeOffset") setTimeOffset();
    else if (pName == "ChangeFtue") GameData::CurFtueStep = wholeIn(ChangeFtueText);
    else if (pName == "GoRepairBtn") jumpToWorkshop(Repair::repair);
    else if (pName == "GoRefitBtn") jumpToWorkshop(Repair::refit);
    else if (pName == "GoRunBtn") jumpToRace();
    else if (pName == "GoBuyCarBtn") jumpToMarket();
    else if (pName == "CarSpace1") Market::SetCarStarAc(wholeIn(CarSpaceTxt), wholeIn(ChangeCarSpaceTxt));
    else if (pName == "ShakeOne") VibrationPage::shakeOnce();
    else if (pName == "OpenMessageAndCars") showVibrationPage(true);
    else if (pName == "CloseMessageAndCars") showVibrationPage(false);
    else if (pName == "OkBtn") ClosePopup();
}

// The main part and the page take turns: exactly one of them is shown.
void GameStartPopup::showVibrationPage(bool shown) {
    scaleParent->node().show(!shown);
    MessageAndCarsRoot->show(shown);
}

// The page is hidden first, as it may still be open. The tutorial is ended last, and only with the
// toggle on.
void GameStartPopup::ClosePopup() {
    MessageAndCarsRoot->hide();
    ZubPopupBase::ClosePopup();
    if (FtueToggle->on) GameData::CurFtueStep = TutorialStep::over;
}

// The same number goes to the player and to the sum, or the game's share in showTotals() would be
// wrong. A negative one takes from both.
void GameStartPopup::addCurrency(const std::string& currency, const TextField* field, const Saved<float>& sum) {
    ZubCurrencyBarControl::AddCurrency(currency, numberIn(field));
    sum += numberIn(field);
    showTotals();
}

// An unknown type is logged and gives no card.
void GameStartPopup::addFiveStarCard() {
    if (isCarType(FiveStarCarIdText->value)) Money::addUnbooked(ZubKeys::Card5StarCarKey, 1, FiveStarCarIdText->value);
}

// Only the total is set to 0; the sums of what was cheated stay as they are.
void GameStartPopup::clearTotal(const std::string& total) {
    ZubKeys::SetCurrency(total, 0);
    showTotals();
}

// The fields need not keep to their ranges: 90 minutes are taken, and showClock() then writes them
// as 1 hour and 30 minutes. An unreadable field counts as 0.
void GameStartPopup::setTimeOffset() {
    int64_t offset = wholeIn(DayText) * days + wholeIn(HourText) * hours + wholeIn(MinuteText) * minutes;
    GameData::TimeOffset = truncateToInt(double(offset + wholeIn(SecondText)));
    showClock();
}

// The type is tested before makeCar(), which takes it as it stands. Only a repair gets the
// operations chosen by the toggles; for a refit they are neither read nor stored.
void GameStartPopup::jumpToWorkshop(Repair::Mode mode) {
    if (!isCarType(CarIdText->value)) return;
    if (mode == Repair::refit) Analytics::SendEventByDic("CarRefit_enter_click", {{"Position", "Debug"}});
    CarPtr car = makeCar();
    if (mode == Repair::repair) giveChosenOperations(*car);
    bool refits = mode == Repair::refit;
    enterAndCloseAll(refits ? RoomVisit::refit(car, AfterRefit::showroom) : RoomVisit::repair(car));
}

void GameStartPopup::jumpToRace() {
    if (!isCarType(CarIdText->value)) return;
    const std::string& track = CarRaceScenenId->value;
    // The scene that orderedRace() chooses stays unless the field holds exactly "2" or "3".
    RoomVisit race = RoomVisit::orderedRace(makeCar());
    if (track == "2") race.scene = SceneId::CarRace_002;
    if (track == "3") race.scene = SceneId::CarRace_003;
    enterAndCloseAll(race);
}

// No car is made here, so the choice is stored by its own call. A type that the market's table
// lacks ends the jump without a message.
void GameStartPopup::jumpToMarket() {
    auto level = GameData::CurCarTypeGldDic.find(CarIdText->value);
    if (!level) return;
    rememberCar();
    // Set before the scene is entered, so that it is there when the market opens.
    Market::TrumpIndex = wholeIn(CarTrumpText);
    enterAndCloseAll(RoomVisit::market(level->CarTypeID, Deposit::none));
}

// The callers have tested the type. The stars are drawn by chance, so two jumps with the same type
// may give different cars.
CarPtr GameStartPopup::makeCar() {
    CarPtr car = CarStock::Make(CarIdText->value);
    car->CarStar = Market::GetRandomCarStar(0, -1, -1);
    // Both prices are the same, and come from the type alone.
    car->GetPrice = car->BuyPrice = GameData::CarReallyPrice(car->Type);
    // This stores the fields as typed, so the next opening of the panel offers the same car.
    rememberCar();
    car->TrumpIndex = wholeIn(CarTrumpText);
    return car;
}

// Replaces whatever operations the car came with by those of the toggles that are on, and stores
// the state of each toggle on the way.
void GameStartPopup::giveChosenOperations(CarData& car) {
    bool electric = car.configuration().CarType == CarConfiguration::Electric;
    car.AllOpeList.clear();
    for (size_t group = 0; group < OpeToggles.size(); ++group) {
        auto toggle = OpeToggles[group];
        // Read once for the group, before its operations are looked at: switching the toggle off
        // below does not stop the rest of the group.
        if (toggle->on)
            for (OpeType type : GameData::OpeGroupDic.at(int(group))) {
                // An electric car gets no operation of this kind. Its toggle goes off to show
                // that, while others of the same group are still given.
                if (electric && OpeData::IsInNacelle(type)) toggle->set(false);
                else car.AllOpeList.push_back(OpeData::Make(type));
            }
        // After the operations, so that a toggle switched off for an electric car is also stored
        // as off.
        opeToggleOn(group) = toggle->on;
    }
    // Only now, when the list is complete, are places drawn for the operations.
    car.RandomOpePos();
}

// Called on each jump with a car and not on closing: what was only typed is not kept.
void GameStartPopup::rememberCar() const {
    LastGoCarId = CarIdText->value;
    LastTrumpId = wholeIn(CarTrumpText);
}
