#include "debug/trader/trader.h"
#include "core/cars/car_save_data.h"
#include "core/garage/barn.h"
#include "core/popularity.h"
#include "core/zub_keys.h"
#include "debug/chat_words.h"
#include "engine/script/sight.h"
#include "events/refuel/control.h"
#include "framework/game/game_manager.h"
#include "framework/guide/speech_popup.h"
#include "garage/showroom/showroom_scene.h"
#include "market/buy_scene.h"
#include "market/levels/level_cards.h"
#include "market/rules/purchase.h"
#include "messages/phone.h"
#include "racing/lobby/lobby.h"
#include "racing/scene/race_manager.h"
#include "refit/screen/refit_screen.h"
#include "repair/room.h"
#include "repair/tool.h"
#include "selling/sell_yard.h"
#include <ranges>

namespace {
constexpr int framesOfAGlance = 6, racesInHundred = 5;
constexpr int mostMovesInPopup = 12, mostMovesInPhone = 60;  // then he gives up and leaves it

/// The keys that he takes in a popup, the first that he can reach. Every other popup he leaves.
const std::map<std::string, std::vector<std::string>> keysOfPopups{
    {"GameFtueHandPopup", {"TipBtn"}},
    {"GameGotoRepairPopup", {"GoToBtn", "BtnRv"}},
    {"GameEvaluatePopup", {"EndRepairBtn"}},
    {"GameSellCarListPopup", {"SelectBtn"}},
    {"GameSellCarListRefitTipsPopup", {"SellBtn"}},
    {"GameRefitCarListPopup", {"SelectBtn"}},
    {"GameCarSellTipsPopup", {"BtnRv"}},
    {"GameSellCarPortLockPopup", {"MoneyUnLockBtn"}},
    {"GameUsedFiveStarCardTipPopup", {"AgreeBtn"}},
    {"GameCurrencyNotEnoughPopup", {"BtnRv"}},
    {"GameCurLevelUpgradePopup", {"GetBtn"}},
    {"GameOfflinePopup", {"GetBtn"}},
    {"RaceRewardPopup", {"DoubleBtn"}},
    {"ComDialogLeavePopup", {"YesBtn"}},
    {"GameRefitConformPopup", {"BtnYes"}},
    {"GameRefitLeaveMessagePopup", {"YesBtn"}},
};

float gold() { return ZubKeys::GetCurrency(ZubKeys::GoldKey); }

bool hasCarToSell() {
    return std::ranges::any_of(GameData::SaveData->AllCarDic, [](auto& entry) { return !entry.second->isKingCar(); });
}

bool hasCarToShow() {
    return std::ranges::any_of(GameData::SaveData->AllCarDic,
                               [](auto& entry) { return entry.second->Stars() == 5 && !entry.second->IsShow; });
}

/// What has stepped aside for a job, as the phone does, and the panels of a tool are not in the player's way.
Ref<ZubPopupBase> popupInTheWay() {
    for (auto& popup : ZubDialogManager::existPopupList() | std::views::reverse)
        if (popup->scaleParent->active() && !popup->node().name.starts_with("MiniGame")) return popup;
    return nullptr;
}
}

void Trader::move() {
    if (choose()) {
        player.pass(pace.thinking + (reads ? pace.reading : 0));
        if (Move chosen = choose()) {  // the screen may have changed meanwhile
            ++movesInPopup;
            chosen();
        }
    }
    player.frames(framesOfAGlance);
}

void Trader::makePlan() {
    auto oneIn = [this](int count) { return chance.whole(0, count) == 0; };
    plan = {.chats = oneIn(3),
            .hurriesSale = oneIn(2),
            .skipsRepair = chance.share() < skipShare,
            .rerolls = oneIn(2),
            .buysPort = oneIn(4),
            .visitsBarn = oneIn(8),
            .visitsShowroom = oneIn(4),
            .firstOffer = chance.whole(0, Offers::CarCount),
            .inspections = chance.whole(0, Offers::CarCount + 1),
            .order = chance.whole(0, 100)};
    plan.races = plan.order < racesInHundred;
}

Trader::Move Trader::choose() {
    reads = false;
    if (!ui::takesTouches() || !ZubEvents::enableUiTouch) return {};
    if (GameManager::InLoading || !GameManager::GameEntered) return tapFirst({"StartBtn", "GameCADPAPopup/CloseBtn"});
    if (auto popup = popupInTheWay()) return popup->scaleParent->takesInput ? inPopup(*popup) : Move();
    if (GameManager::inScene(SceneId::CarsSell)) return inYard();
    if (GameManager::inScene(SceneId::BuyScene)) return inMarket();
    if (GameManager::inScene(SceneId::Repair)) return inWorkshop();
    if (GameManager::inScene(SceneId::CarRace)) return inRace();
    if (GameManager::inScene(SceneId::CarsPort)) return inShowroom();
    return say("back");
}

Trader::Move Trader::inPopup(ZubPopupBase& popup) {
    if (lastPopup.get() != &popup) movesInPopup = 0;
    lastPopup = &popup;
    const std::string& name = popup.node().name;
    if (auto speech = popup.node().find<GameDialogPopup>()) {
        reads = speech->CurState == GameDialogPopup::waitingForTap;
        return tapFirst({reads ? "BgBtn" : "HandBtn"}, name);
    }
    if (auto phone = popup.node().find<ComDialogPopup>()) return onPhone(*phone);
    if (auto cards = popup.node().find<GameCurViewPopup>()) return onCards(*cards);
    if (auto lobby = popup.node().find<GameDriveCarSelectPopup>())
        if (Move move = movesInPopup < mostMovesInPopup ? inLobby(*lobby) : Move()) return move;
    if (name == "GameCarBarnListAllPopup") return inBarn();

    auto keys = keysOfPopups.find(name);
    bool leaves = keys == keysOfPopups.end() || movesInPopup >= mostMovesInPopup ||
                  (name == "GameSellCarListPopup" && !hasCarToSell());
    if (!leaves) {
        if (Move key = tapFirst(keys->second, name)) return key;
        return say("wait 0.5");  // its keys are still to come, or out of use
    }
    Move close = tapFirst({"CloseBtn", "ThanksBtn", "TipBtn"}, name);
    return close ? close : say("back");
}

Trader::Move Trader::onCards(GameCurViewPopup& cards) {
    if (cards.IsMove || (GameCarsSellManager::Instance && GameCarsSellManager::Instance->m_InFtue)) return {};
    const CurGLD* level = wantedLevel();
    if (!level || Barn::IsBarnFull()) return say("back");
    int cardsToGo = level->index - cards.CurViewItem->SelfCur.index;
    if (cardsToGo == 0) return tap(pointToTouch({cards.CurViewItem->BtnState[0]}));
    return say(cardsToGo > 0 ? "drag 560 520 200 520 in 0.2" : "drag 200 520 560 520 in 0.2");
}

/// A level that he has not seen yet, or else the dearest that he can pay.
const CurGLD* Trader::wantedLevel() {
    const CurGLD* dearest = nullptr;
    for (auto& [chapter, levels] : GameData::AllCurGLDDic)
        for (const CurGLD& level : levels) {
            bool open = level.LockType == 0 || MarketLevels::IsUnLock(level.LockOrder);
            bool reached = level.CurID > 0 && level.CurGroupID <= Popularity::CarPopularityLevel();
            if (!open || !reached || float(level.CurPrice) > gold()) continue;
            if (MarketLevels::IsNew(level.LockOrder)) return &level;
            dearest = &level;
        }
    return dearest;
}

Trader::Move Trader::onPhone(ComDialogPopup& phone) {
    if (GameCarsSellManager::Instance && GameCarsSellManager::Instance->m_InFtue) return {};
    if (phone.chatIsOpen()) {
        if (Move leave = movesInPopup >= mostMovesInPhone ? tapFirst({"DialogCloseBtn"}) : Move()) return leave;
        reads = true;
        return tap(nextPointInChat());
    }
    auto& entries = phone.MessageItemList;
    if (entries.empty() || movesInPopup >= mostMovesInPhone) return say("back");
    Ref<Node> key = entries[plan.order % int(entries.size())]->node().findNode("ViewBtn");
    Move open = tap(pointToTouch({key}));
    return open ? open : [key] { ui::reveal(*key); };
}

Trader::Move Trader::inYard() {
    if (GameCarsSellManager::Instance->m_InFtue) return tapFirst({"Ftue_PaperPopup/Background"});
    if (auto pump = Game2022WorkerCallControl::Instance;
        pump && pump->holdsCamera() && pointToTouch(objectsNamed("TapHander")))
        return say("hold TapHander for 1");
    if (plan.visitsShowroom && GameData::FtueFinished() && (hasCarToShow() || Showroom::Earnings() > 0))
        return setOut(tapFirst({"ToCarShowRoomBtn"}));
    if (plan.visitsBarn && GameData::FtueFinished()) return setOut(tapFirst({"CarBarnBtn"}));
    if (Move move = atPorts()) return move;
    if (Move lobby = plan.races ? tapFirst({"GameDriveCarControl"}) : Move()) return lobby;
    bool canBuy = !Barn::IsBarnFull() && wantedLevel();
    if (!GameData::MessageItemList.empty() && (plan.chats || !GameData::FtueFinished()))
        return setOut(tapFirst({"MessageBtn"}));
    if (canBuy) return setOut(tapFirst({"RecycleCarBtn"}));
    if (!Barn::IsBarnFull() && plan.hurriesSale) return setOut(tapFirst({"BtnMainStoreGold"}));
    return setOut(say("clock +10m"));
}

Trader::Move Trader::atPorts() {
    for (auto& tag : GameCarsSellManager::Instance->gameCarPortBdTags) {
        const CarSellPort& port = tag->port();
        bool buys = plan.buysPort && port.spaceGld.Popularity <= Popularity::CarPopularityLevel() && wantedLevel();
        bool needed = port.State == CarSellPort::sold || (port.State == CarSellPort::open && hasCarToSell());
        bool wished = port.State == CarSellPort::selling ? plan.hurriesSale : port.State == CarSellPort::locked && buys;
        if (!needed && !wished) continue;
        if (Move touch = tap(pointToTouch({&tag->SelfUIState->node(), &tag->node()})))
            return needed ? touch : setOut(touch);
    }
    return {};
}

Trader::Move Trader::inMarket() {
    auto market = GameBuySceneManager::Instance;
    if (market->ECDIng || market->IsChange || market->Buying || Offers::isLessonStep(GameData::CurFtueStep)) return {};
    int offer = offerToLookAt();
    if (offer != market->SelectIndex || market->HandTip->shown())
        return tapFirst({formatText("ComBuyCarUI:{0}", offer + 1),
                         offer < market->SelectIndex ? "LeftRightBtns[0]" : "LeftRightBtns[1]"});

    const CarData& car = *market->CurCarDatas[offer];
    if (!car.IsECD && plan.inspections > 0) return tapFirst({"FreeECDBtn", "ECDBtnRv"});
    if (Move reroll = plan.rerolls ? tapFirst({"AllCarChangeBtnRV"}) : Move()) return reroll;
    return tapFirst({Purchase::billFor(car).needed <= gold() ? "BuyBtn" : "BackBtn"});
}

/// The next one to inspect; after the last inspection, the best that he has seen.
int Trader::offerToLookAt() const {
    const auto& cars = GameBuySceneManager::Instance->CurCarDatas;
    int inspected = 0, unseen = -1, best = -1;
    for (int step = 0; step < Offers::CarCount; ++step) {
        int offer = (plan.firstOffer + step) % Offers::CarCount;
        const CarData& car = *cars[offer];
        inspected += car.IsECD;
        if (!car.IsECD && unseen < 0) unseen = offer;
        if (car.IsECD && !car.IsBroken && (best < 0 || Purchase::Profit(car) > Purchase::Profit(*cars[best])))
            best = offer;
    }
    return best < 0 || inspected < plan.inspections ? std::max(unseen, 0) : best;
}

Trader::Move Trader::inWorkshop() {
    auto room = GameRepairRoomManager::Instance;
    if (Repair::CurSceneType == Repair::refit) return inTuning();
    if (Repair::CurSceneType != Repair::repair) return tapFirst({"BackBtn"});
    auto tool = room->CurOpeBase;
    if (room->finishing() || !tool || tool->SelfOpe->IsFinished) return {};
    if (plan.skipsRepair && room->canSkip()) return tapFirst({"CardBtn", "GemBtn", "SkipVideoBtn"});
    return say("play tool " + pace.hand);
}

/// He buys what the customer has named, or else the first part of the open category, and leaves when he is short.
Trader::Move Trader::inTuning() {
    auto screen = GameRefitUiControl::Instance;
    if (!screen || !pointToTouch(objectsNamed("BtnStore"))) return {};
    if (screen->BtnOkUi->shown()) return tapFirst({"BtnOk"});
    if (!screen->unpaidParts().empty())
        return tapFirst({screen->PreviewCost_Gem == 0 && screen->PreviewCost_Gold <= gold() ? "BtnBuyYes" : "BtnBack"});
    if (screen->AllItemUis.empty()) return say("drag Sliders[0] Sliders[0] by -150 0");
    bool named = Messages::CurMessage && !Messages::RefitId.empty();
    for (auto& cell : screen->AllItemUis)
        if (named ? cell->SelfData->Id == Messages::RefitId : !cell->SelfData->IsClean && !cell->IsSelect)
            return say("tap " + cell->node().name + "/BtnReview");
    return tapFirst({"BtnBack"});
}

/// He takes what prizes he sees, and runs one race: at the highest open level, or for fun when he has no car for that.
Trader::Move Trader::inLobby(GameDriveCarSelectPopup& lobby) {
    Move pickLevel;
    for (auto& item : lobby.AllLevelListItems) {
        Move touch = item->m_State == Ladder::locked ? Move() : tap(pointToTouch({&item->RaceCarIcon->node()}));
        if (touch && Ladder::offersPrize(*item->m_RaceLevel)) return touch;
        if (touch && Ladder::isRace(*item->m_RaceLevel)) pickLevel = touch;
    }
    if (!plan.races) return {};
    if (Move start = tapFirst({"StartLevelBtn", "StartFreeBtn"})) return start;
    if (lobby.BannerGo->shown() && pickLevel) return pickLevel;
    if (!lobby.MessageToggle->on) return tapFirst({"MessageToggle"});
    plan.races = false;
    return {};
}

Trader::Move Trader::inRace() {
    plan.races = false;
    if (Move key = tapFirst({"ResumeBtn", "CloseReplayBtn", "ContinueBtn"})) return key;
    auto manager = Rundo::RaceManager::instance;
    if (!manager->raceStarted() || !manager->PlayerStatis->racing()) return {};
    return say(pace.thinking >= clumsy.thinking ? "drive beginner" : "drive average");
}

Trader::Move Trader::inShowroom() {
    if (!GameCarsPortManager::Instance->m_InMoveCamAnim) return {};
    if (Move collect = tapFirst({plan.hurriesSale ? "BtnRvDoubleEarning" : "ClickEarningBtn"})) return collect;
    if (!hasCarToShow()) return tapFirst({"BackBtn"});
    for (const CarRefitPort& stand : Showroom::AllCarRefitPortDic())
        if (stand.State == CarRefitPort::open)
            return tapFirst({stand.Index == Showroom::SelectIndex ? "SelectYesBtn" : "RightBtn"});
    return tapFirst({"BackBtn"});
}

/// Now and then he opens a place; else he only looks.
Trader::Move Trader::inBarn() {
    Move unlock = plan.buysPort && movesInPopup == 0 ? tapFirst({"UnLockBtn"}) : Move();
    return unlock ? setOut(unlock) : say("back");
}

Trader::Move Trader::tap(std::optional<vec2> point) {
    if (!point) return {};
    return [this, point] { player.tap(*point); };
}

Trader::Move Trader::tapFirst(const Names& keys, const std::string& holder) {
    for (const std::string& key : keys)
        if (auto point = pointToTouch(objectsNamed(holder.empty() ? key : holder + "/" + key))) return tap(point);
    return {};
}

Trader::Move Trader::setOut(Move first) {
    if (!first) return {};
    return [this, first] {
        first();
        makePlan();
    };
}

Trader::Move Trader::say(const std::string& line) {
    return [this, line] { player.run(line); };
}
