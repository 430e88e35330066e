/*
 * Turns the name of a tapped key into what it does: open a popup, a shop tab or a room, or show a
 * tip on why not. Names are looked up first in a table of plain popups, then in a chain of special
 * cases, and last among the keys of the top bar, which answer only while none of their own popups
 * is recorded. Conditions such as the repair scene, the level or the tutorial step are tested at
 * the moment of the tap.
 */
#include "config/localization.h"
#include "core/analytics.h"
#include "core/cars/repair.h"
#include "core/game_data.h"
#include "core/garage/barn.h"
#include "core/market/market.h"
#include "core/popularity.h"
#include "core/racing/races.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "core/shop/shop.h"
#include "core/tasks/tasks.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "framework/buttons/button.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/guide/guide_turn.h"
#include "framework/popups/dialog_manager.h"
#include "framework/widgets/tip_message.h"
#include <algorithm>

namespace {
constexpr int levelOfRaces = 5, fuelOffered = 5;

/// A key that opens a popup and does nothing else, but to report it.
struct PopupKey {
    const char *name, *path, *event = nullptr;
};
// A row without an event opens its popup silently: "SaleBtn" sends nothing, while "TaskBtn" opens
// its popup and then sends "Task_button_tap".
constexpr PopupKey popupKeys[] = {
    {"ReiftRacePanelBtn", "_Popup/GameRefitRacePopup"},
    {"TaskBtn", "_Popup/GameTaskSystemPopup", "Task_button_tap"},
    {"MessageBtn", "_Popup/ComDialogPopup", "Phone_button_tap"},
    {"SaleBtn", "_Popup/GameCarSalePopup"},
    {"DailyBtn", "_Popup/GameMixRewardPopup", "7_day_button_tap"},
    {"GiftBtn", "_Popup/GameGiftPopup"},
    {"CoinTaskBtn", "_Popup/GameCoinCarTaskPopup"},
    {"MapBtn", "_Popup/GameCurListPopup"},
    {"CarBarnBtn", "_Popup/GameCarBarnListAllPopup", "Garage_button_tap"},
};

bool repairing() { return GameManager::inScene(SceneId::Repair) && Repair::CurSceneType == Repair::repair; }

/// On a currency's bar: it looks and feels like a key only where a tap offers more.
class TopUpKey : public Component {
public:
    BIND(Node, PlusMark);

    void onCreate() override {
        // The bar outlives a change of room, so it must look again after each one; the first frame
        // covers the room it starts in.
        ZubEvents::SceneLoadAc.add(this, [this](SceneId) { followRoom(); });
    }
    void onFirstFrame() override { followRoom(); }

private:
    void followRoom() {
        auto key = node().find<ZubCommButtonView>();
        // This takes away only the feel of a key. The tap itself still arrives, and
        // OnBtnClickEvent and answerTopBar refuse it with the same test.
        key->handleScale = key->handleAudio = !repairing();
        PlusMark->show(!repairing());
    }
};
COMPONENT(TopUpKey);

void openKingCars() {
    openPopup(Tasks::EnableCarKing() ? "_Popup/GameCarKingListPopup" : "_Popup/GameCarKingTipPopup");
}

void openRaces() {
    // The level is tested before the fuel, so a player at level 4 with an empty tank reads about
    // the level. At level 5 one unit of fuel is enough to open the lobby.
    if (SellYard::CurLevel < levelOfRaces)
        ZubTipMessage::Show(formatText(GameLocalization::Get("race_btn_lock_lv_x"), levelOfRaces));
    else if (GameData::CurLife < 1) ZubTipMessage::Show("race_btn_lock_oil_less");
    else openPopup(Races::lobby);
}

void enterShowroom() {
    if (!GameManager::showroomOpen()) return;
    GameManager::EnterScene(SceneId::CarsPort);
    Analytics::SendEvent("showroom_button_tap");
}
}

// Needs a living Instance. Without pCanRepeat an entry is dropped when the queue already holds one
// with the same Prefab, even if its other fields differ; the one that waits is kept unchanged.
void GameManager::AddPop(const ZubPopQue& pPop, bool pCanRepeat) {
    auto& queue = Instance->m_PopQue;
    if (pCanRepeat || !std::ranges::count(queue, pPop.Prefab, &ZubPopQue::Prefab)) queue.push_back(pPop);
}

void GameManager::OnBtnClickEvent(const std::string& pName) {
    for (auto& key : popupKeys) {
        if (pName != key.name) continue;
        openPopup(key.path);
        if (key.event) Analytics::SendEvent(key.event);
        return;
    }
    // A name whose extra condition fails goes on down the chain. During a repair "BtnMainStoreGem"
    // thus reaches answerTopBar, which has no case for it, and nothing happens. A new key with a
    // condition needs the same look at what lies below it.
    if (pName == "RecycleCarBtn") openMarketLevels();
    else if (pName == "CarKingBtn") openKingCars();
    // optional: no screen has this key now
    else if (pName == "CarDriveBtn") openRaces();
    else if (pName == "MainStoreBtn") openShop(Shop::packsTab);
    else if (pName == "BtnMainStoreGem" && !repairing()) openShop(Shop::coinsTab);
    else if (pName == "StoreBtn_RmAdsPop") openShop(Shop::cashTab);
    // optional: no screen has this key now
    else if (pName == "ToCarMarketBtn") EnterScene(RoomVisit::market(Market::CurLevel, Deposit::none));
    // optional: no screen has this key now
    else if (pName == "SellCarBtn") EnterScene(SceneId::CarsSell);
    else if (pName == "ToCarShowRoomBtn") enterShowroom();
    // optional: no screen has this key now
    else if (pName == "RepairRoomBtn" && GameData::CurFtueStep > TutorialStep::refit) EnterScene(SceneId::CarsPort);
    // optional: no screen has this key now
    else if (pName == "RaceBtn") logs::info("Race");
    else if (hudPopupFree()) answerTopBar(pName);
}

/// The top bar may lie above popups, so its keys must not open theirs twice.
void GameManager::answerTopBar(const std::string& key) {
    // Whatever opens here must be stored in one of the four members that hudPopupFree reads, or a
    // second tap would open it again.
    if (key == "SettingBtn") SettingPopup = openPopup("_Popup/GameSettingPopup");
    else if (key == "BtnMainLevelTip") LevelTipPopup = openPopup("_Popup/GameLevelUpgradeTipsPopup");
    else if (key == "BtnMainStoreGold" && !repairing())
        GlodPopup = offerTopUp(ZubKeys::GoldKey, Popularity::GetCurPopGld()->GiveCash / 2);
    else if (key == "BtnMainDriveOil" && !repairing()) offerFuel();
}

// One popup set is enough to silence all the top bar's keys, not just the one that opened it.
bool GameManager::hudPopupFree() const { return !SettingPopup && !GlodPopup && !LevelTipPopup && !DriveOilPopup; }

void GameManager::offerFuel() {
    // A full tank gets a tip and no popup, so DriveOilPopup stays as it was and the event is not
    // sent.
    if (ZubKeys::GetPower(ZubKeys::DriveOilKey) >= ZubKeys::PowerMaxUnlocked(ZubKeys::DriveOilKey)) {
        ZubTipMessage::Show("txt_rv_tip_power_full_tips");
        return;
    }
    DriveOilPopup = offerTopUp(ZubKeys::DriveOilKey, fuelOffered);
    Analytics::SendEvent("Race_Get_Energy_Popup_Show");
}

void GameManager::openMarketLevels() {
    Analytics::SendEvent("Home_Buy_car_button_tap");
    if (Barn::IsBarnFull()) blinkFullBarn();
    else openPopup("_Popup/GameCurViewPopup");
    // The tutorial moves on at the tap itself, whichever branch was taken above, and just once,
    // since the step no longer matches afterwards.
    if (GameData::CurFtueStep != TutorialStep::freePurchase) return;
    GameData::CurFtueStep = TutorialStep::freePlay;
    SellYard::CurHandTipHideAc();
}

// Pulses the barn's key twice, 0.15 s up and 0.15 s down, so the popup follows after about 0.6 s.
// The lock and the guide's turn are locals of the routine and last until it ends, popup included.
Routine GameManager::blinkFullBarn() {
    constexpr float blinkTime = 0.15f;
    InputLock noTouches;
    GuideTurn turn;  // or Pip would begin to speak, and the popup open over him
    auto barnKey = RedPoint_CarBarn->parent();
    for (int pulse = 0; pulse < 2; ++pulse) {
        // Another tween on the same node would fight over its scale.
        cancelTweens(barnKey);
        co_await scaleTo(barnKey, 1.3f, blinkTime);
        co_await scaleTo(barnKey, 1, blinkTime);
    }
    openPopup("_Popup/GameCarBarnFullPopup");
}
