/*
 * Lets the player pay to skip the rest of a repair and tells the room which payment was used.
 * Which key shows follows from the balances alone, read at the first frame and again at each
 * currency event. Card and gem taps come in through ClickChildBtn, the video through its own
 * callback, and all three end in skip().
 */
#include "repair/skip_bar.h"
#include "core/analytics.h"
#include "core/money.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "repair/room.h"

COMPONENT(GameRepairSkipHandler);

namespace {
using Payment = GameRepairRoomManager::SkipPayment;
const std::string analyticsPlace = "一键整备";

void skip(Payment payment) { GameRepairRoomManager::Instance->OnSkipRvResEvent(payment); }
}

void GameRepairSkipHandler::onFirstFrame() {
    SkipVideoBtn->offer("激励视频_" + analyticsPlace, "内容_" + analyticsPlace, this, [] { skip(Payment::video); });
    GemText->text = formatText("-{0}", GemCost);
    UpdateState();
    ZubEvents::CurrencyValueChangedAc.add(this, [this](const std::string&) { UpdateState(); });
}

// Exactly one key shows. At a GemCost of 3 and without a card, 3 gems bring up the gem key and 2
// gems the video.
void GameRepairSkipHandler::UpdateState() {
    bool hasCard = ZubKeys::GetCurrency(ZubKeys::CardRepairKey) > 0;
    bool hasGems = ZubKeys::GetCurrency(ZubKeys::GemKey) >= float(GemCost);
    CardBtn->show(hasCard);
    GemBtn->show(!hasCard && hasGems);
    SkipVideoBtn->node().show(!hasCard && !hasGems);
}

// The room is asked before anything is taken, so a tap at the wrong moment costs nothing.
void GameRepairSkipHandler::ClickChildBtn(std::string pName) {
    if (!GameRepairRoomManager::Instance->canSkip()) return;
    if (pName == "CardBtn") payWithCard();
    if (pName == "GemBtn") payWithGems();
}

void GameRepairSkipHandler::payWithCard() {
    Money::addUnbooked(ZubKeys::CardRepairKey, -1);
    // Sent after the card is taken, so that UpdateState reads the lowered count.
    ZubEvents::CurrencyValueChangedAc(ZubKeys::CardRepairKey);
    skip(Payment::card);
}

void GameRepairSkipHandler::payWithGems() {
    spend(ZubKeys::GemKey, GemCost, analyticsPlace);
    Analytics::SendEventByDic("Coin_consume", {{"position", analyticsPlace}, {"number", std::to_string(GemCost)}});
    skip(Payment::gems);
}
