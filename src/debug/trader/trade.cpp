// The trader at work: the market, the phone and the repairs.
#include "core/garage/barn.h"
#include "core/market/market_levels.h"
#include "core/tables/market_tables.h"
#include "core/zub_keys.h"
#include "debug/chat_words.h"
#include "debug/trader/trader.h"
#include "debug/trader/wishes.h"
#include "engine/script/sight.h"
#include "market/buy_scene.h"
#include "market/levels/level_cards.h"
#include "market/rules/purchase.h"
#include "messages/phone.h"
#include "repair/room.h"
#include "repair/tool.h"
#include "selling/sell_yard.h"

namespace {
constexpr int mostMovesInPhone = 60;  // then he gives up and leaves it
constexpr int mostStars = 5;

double gold() { return ZubKeys::GetCurrency(ZubKeys::GoldKey); }
bool collects(const std::string& type) { return std::ranges::count(Wishes::toCollect(), type) > 0; }
}

Trader::Move Trader::onCards(GameCurViewPopup& cards) {
    // An empty move means that he waits: here while the cards slide or the lesson runs.
    if (cards.IsMove || (GameCarsSellManager::Instance && GameCarsSellManager::Instance->m_InFtue)) return {};
    const CurGLD* level = wantedLevel();
    // With no level that he can pay, or no room in the barn, he leaves the cards.
    if (!level || Barn::IsBarnFull()) return say("back");
    auto card = cards.CurViewItem;
    // With level 7 wanted and card 4 in front, 3 are to go and he drags to the left; a negative
    // number drags to the right. Each move makes one drag, and the next call counts again.
    int cardsToGo = level->index - card->SelfCur.index;
    if (cardsToGo == 0) return tap(pointToTouch({card->BtnState[0], card->BtnState[2], &card->BtnRv->node()}));
    return say(cardsToGo > 0 ? "drag 560 520 200 520 in 0.2" : "drag 200 520 560 520 in 0.2");
}

/// A level that he has not seen yet, one with a car that he wants, or else the dearest that he can pay.
const CurGLD* Trader::wantedLevel() const {
    // Empty when he does not collect, and then no level can become `wished`.
    std::vector<std::string> wishes = plan.collects ? Wishes::toBuy() : std::vector<std::string>();
    const CurGLD *dearest = nullptr, *wished = nullptr, *unseen = nullptr;
    auto mostWished = wishes.end();
    for (auto& [chapter, levels] : GameData::AllCurGLDDic)
        for (const CurGLD& level : levels) {
            if (!Wishes::canOpen(level) || level.CurPrice > gold()) continue;
            if (!unseen && MarketLevels::IsNew(level.LockOrder)) unseen = &level;
            // A smaller position is a dearer wish. A type not on the list gives end(), which is
            // never below mostWished. With wishes A and B, a level for B is taken first, then
            // replaced by one for A, and a later B changes nothing.
            if (auto wish = std::ranges::find(wishes, level.CarTypeID); wish < mostWished) {
                mostWished = wish;
                wished = &level;
            }
            // No prices are compared: the last level that passes stands, so this relies on the
            // table running from cheap to dear.
            dearest = &level;
        }
    return unseen ? unseen : wished ? wished : dearest;
}

Trader::Move Trader::onPhone(ComDialogPopup& phone) {
    if (GameCarsSellManager::Instance && GameCarsSellManager::Instance->m_InFtue) return {};
    // He gives up after 60 moves in this popup, or at once if this very phone has been marked as
    // hopeless.
    const bool givesUp = movesInPopup >= mostMovesInPhone || hopelessPhone.get() == &phone;
    if (phone.chatIsOpen()) {
        if (Move leave = givesUp ? tapFirst({"DialogCloseBtn"}) : Move()) return leave;
        reads = true;
        return tap(nextPointInChat());
    }
    auto& entries = phone.MessageItemList;
    if (entries.empty() || givesUp) return say("back");
    // The plan's order picks the entry: 7 with three entries gives entry 1. The remainder keeps it
    // within the list.
    return reach({entries[plan.order % int(entries.size())]->node().findNode("ViewBtn")});
}

Trader::Move Trader::inMarket() {
    auto market = GameBuySceneManager::Instance;
    if (market->ECDIng || market->IsChange || market->Buying || Offers::isLessonStep(GameData::CurFtueStep)) return {};
    int offer = offerToLookAt();
    // Offers count from 0 and their nodes from 1, so offer 2 is "ComBuyCarUI:3". The arrow towards
    // it is the second choice.
    if (offer != market->SelectIndex || market->HandTip->shown())
        return tapFirst({formatText("ComBuyCarUI:{0}", offer + 1),
                         offer < market->SelectIndex ? "LeftRightBtns[0]" : "LeftRightBtns[1]"});

    // From here on the offer he wants is the selected one, so the buttons below act on this car.
    const CarData& car = *market->CurCarDatas[offer];
    bool isCollected = collects(Market::CurLevel);
    // A type that he collects is inspected whatever the plan says, because its stars decide.
    if (!car.IsECD && (plan.inspections > 0 || isCollected)) return tapFirst({"FreeECDBtn", "ECDBtnRv"});
    if (wantsOtherOffers(car))
        if (Move reroll = tapFirst({"AllCarChangeBtnRV"})) return reroll;
    return tapFirst({paysForOffer() ? "BuyBtn" : "BackBtn"});
}

bool Trader::paysForOffer() const {
    return Purchase::billFor(*GameBuySceneManager::Instance->CurCarDatas[offerToLookAt()]).needed <= gold();
}

bool Trader::wantsOtherOffers(const CarData& best) const {
    constexpr float gainOfBargain = 0.25f;  // of the price
    if (collects(Market::CurLevel)) return best.Stars() < mostStars;
    // At a price of 1000 he asks for other offers while the profit is below 250. When he does not
    // think, the plan alone decides.
    return thinks() ? Purchase::Profit(best) < gainOfBargain * float(best.BuyPrice) : plan.rerolls;
}

/// The next one to inspect; after the last inspection, the best that he has seen.
int Trader::offerToLookAt() const {
    const auto& cars = GameBuySceneManager::Instance->CurCarDatas;
    bool isCollected = collects(Market::CurLevel);
    // Pairs compare their first halves first: for a collected type stars outweigh any profit,
    // which only breaks ties. For others the first half is 0, and profit decides.
    auto gain = [&](const CarData& car) { return std::pair(isCollected ? car.Stars() : 0, Purchase::Profit(car)); };
    int inspected = 0, unseen = -1, best = -1;
    for (int step = 0; step < Offers::CarCount; ++step) {
        // Starts at the plan's offer and wraps around: with three offers and a start at 2 it goes
        // 2, 0, 1.
        int offer = (plan.firstOffer + step) % Offers::CarCount;
        const CarData& car = *cars[offer];
        inspected += car.IsECD;
        if (!car.IsECD && unseen < 0) unseen = offer;
        if (car.IsECD && !car.IsBroken && (best < 0 || gain(car) > gain(*cars[best]))) best = offer;
    }
    // The next unseen offer is due while too few are inspected or no inspected one is unbroken. If
    // all are seen and broken, `unseen` is still -1 and max() makes it offer 0, a valid index.
    return best < 0 || inspected < (isCollected ? Offers::CarCount : plan.inspections) ? std::max(unseen, 0) : best;
}

Trader::Move Trader::inWorkshop() {
    auto room = GameRepairRoomManager::Instance;
    if (Repair::CurSceneType == Repair::refit) return inTuning();
    if (Repair::CurSceneType != Repair::repair) return tapFirst({"BackBtn"});
    auto tool = room->CurOpeBase;
    // Between two tools and at the end there is nothing to play, so he waits.
    if (room->finishing() || !tool || tool->SelfOpe->IsFinished) return {};
    // A card is tried first, then gems if he spends, then the video. If none can be tapped, he
    // does the work by hand.
    if (plan.skipsRepair && room->canSkip())
        if (Move skip = tapFirst({"CardBtn", plan.spends ? "GemBtn" : "SkipVideoBtn", "SkipVideoBtn"})) return skip;
    return say("play tool " + pace.hand);
}
