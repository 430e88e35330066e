// What the trader does with his money: tuning, boxes, king cars, the shop and the races.
#include "core/cars/king_cars.h"
#include "core/messages/messages.h"
#include "core/racing/races.h"
#include "core/zub_keys.h"
#include "debug/trader/trader.h"
#include "debug/trader/wishes.h"
#include "engine/script/sight.h"
#include "racing/lobby/lobby.h"
#include "racing/scene/race_manager.h"
#include "refit/kings/blend_popup.h"
#include "refit/screen/refit_screen.h"

/// He buys what the customer has named, or else the first part of the open category; for his own car the best that is
/// worth its price. He leaves when he is short.
Trader::Move Trader::inTuning() {
    auto screen = GameRefitUiControl::Instance;
    if (!screen || !pointToTouch(objectsNamed("BtnStore"))) return {};
    bool ownCar = !Messages::CurMessage;
    if (Move boxes = ownCar ? once(plan.opensBox, tapFirst({"BtnStore"})) : Move()) return boxes;
    if (!screen->unpaidParts().empty())
        return tapFirst(
            {screen->PreviewCost_Gem == 0 && screen->PreviewCost_Gold <= ZubKeys::GetCurrency(ZubKeys::GoldKey)
                 ? "BtnBuyYes"
                 : "BtnBack"});
    if (PartPtr part = ownCar ? Wishes::toFit(*screen->SelfCar) : nullptr) {
        for (auto& cell : screen->AllItemUis)
            if (cell->SelfData->Id == part->Id) return reach(objectsNamed(cell->node().name + "/BtnReview"));
        return reach(objectsNamed("Category_" + nameOf(part->Type)));
    }
    if (screen->BtnOkUi->shown()) return tapFirst({"BtnOk"});
    if (ownCar) return tapFirst({"BtnBack"});
    if (screen->AllItemUis.empty()) return say("drag Sliders[0] Sliders[0] by -150 0");
    bool named = !Messages::RefitId.empty();
    for (auto& cell : screen->AllItemUis)
        if (named ? cell->SelfData->Id == Messages::RefitId : !cell->SelfData->IsClean && !cell->IsSelect)
            return reach(objectsNamed(cell->node().name + "/BtnReview"));
    return tapFirst({"BtnBack"});
}

Trader::Move Trader::atPartsBoxes() {
    if (Move open = once(plan.spends, tapFirst({"LotteryBtn"}))) return open;
    if (Move melt = once(plan.melts, tapFirst({"DissolveBtn"}))) return melt;
    return once(plan.races, tapFirst({"BtnRv"}));
}

Trader::Move Trader::amongKings() {
    const CarKingGld* king = Wishes::king();
    if (Move choose = king ? reach(objectsNamed("King_" + king->Key() + "/FixBtn")) : Move()) return choose;
    return once(plan.looksAtKing, tapFirst({"WatchBtn"}));
}

Trader::Move Trader::atBlend(GameCarKingBlendPopup& blend) {
    if (blend.InEffect) return say("wait 0.5");
    if (KingCars::isObtained(*blend.CarType)) return once(plan.looksAtKing, tapFirst({"WatchBtn"}));
    if (Wishes::king() != blend.CarType) return {};
    Move next = tapFirst({"GameBlendCarListItem/SelectBtn", "CarFixSpaceItem/AddBtn", "FixBtn", "BuyBtn"});
    if (!next) return {};
    return
        [next, rest = say("wait 0.7")] {  // keys that come up where he has just tapped are deaf to a quick second tap
            next();
            rest();
        };
}

/// He takes the free packs, and now and then something for coins or from his credit.
Trader::Move Trader::inShop() {
    static const Names tabs{"BtnTabGift", "BtnTabGem", "BtnTabGold"},
        packs{"boxpack_001/GemBtn",  "boxpack_002/GemBtn",   "giftpack_001/GemBtn",
              "coinpack_001/BuyBtn", "moneypack_001/GemBtn", "giftpack_003_01/DiscountBtn"};
    if (movesInPopup == 0) return tapFirst({tabs[plan.order % tabs.size()]});
    if (Move gift = tapFirst({"giftpack_004/RvBtn", "giftpack_005/RvBtn"})) return gift;
    return reachOnce(plan.spends, objectsNamed(packs[plan.order % packs.size()]));
}

/// He takes what prizes he sees, and runs one race: the next of the ladder, or for fun when he has no car for that.
Trader::Move Trader::inLobby(GameDriveCarSelectPopup& lobby) {
    const RaceLevel* next = plan.racesForFun ? nullptr : Wishes::nextRace();
    Move pickLevel = say("wait 0.5");  // the map may still be opening it
    for (auto& item : lobby.AllLevelListItems) {
        Move touch = item->m_State == Ladder::locked ? Move() : tap(pointToTouch({&item->RaceCarIcon->node()}));
        if (touch && Ladder::offersPrize(*item->m_RaceLevel)) return touch;
        if (touch && item->m_RaceLevel == next) pickLevel = touch;
    }
    if (!plan.races) return {};
    if (next) {
        if (Move start = tapFirst({"StartLevelBtn"})) return start;
        if (lobby.BannerGo->shown()) return pickLevel;
        if (lobby.BtnGroup[lobby.levelStart]->shown()) return say("wait 0.2");  // it is still on its way
    }
    if (Move start = tapFirst({"StartFreeBtn"})) return start;
    if (!lobby.MessageToggle->on) return tapFirst({"MessageToggle"});
    plan.races = false;
    return {};
}

Trader::Move Trader::inRace() {
    plan.races = false;
    if (Move key = tapFirst({"ResumeBtn", "CloseReplayBtn", "ContinueBtn"})) return key;
    auto manager = Rundo::RaceManager::instance;
    if (!manager->raceStarted() || !manager->PlayerStatis->racing()) return {};
    return say("drive " + pace.driver);
}
