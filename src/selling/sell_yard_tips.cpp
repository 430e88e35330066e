/*
 * Decides when to nudge a player who is not selling, and shows the nudge. `countTipTimer` runs
 * down `m_Timer` and fires `SellCarTipsAc`; `SellCarTips` answers it, sets the next wait and may
 * put a tip on the first free port. The pulses and the hand at the market key are started by
 * events instead.
 */
#include "core/cars/car_save_data.h"
#include "core/game_data.h"
#include "core/market/market_levels.h"
#include "framework/game/game_manager.h"
#include "framework/guide/guide_turn.h"
#include "framework/popups/dialog_manager.h"
#include "selling/sell_yard.h"
#include <algorithm>

namespace {
constexpr float soonAgain = 5, afterActing = 60;  // seconds until the next hint
constexpr float pulseStep = 0.17f;

float muchLater() { return world().random.between(45, 65); }

bool ownsCarToSell() {
    return std::ranges::any_of(GameData::SaveData->AllCarDic,
                               [](auto& entry) { return !entry.second->IsShow && !entry.second->isKingCar(); });
}
}

Ref<GameCarPortBdTag> GameCarsSellManager::firstPortIn(int state) const {
    for (auto& tag : gameCarPortBdTags)
        if (tag->port().State == state) return tag;
    return nullptr;
}

Ref<ComCarSellPortTipUI> GameCarsSellManager::shownTip() const {
    for (auto& tag : gameCarPortBdTags)
        if (tag->SelfUITip) return tag->SelfUITip;
    return nullptr;
}

void GameCarsSellManager::countTipTimer() {
    // The last car may have gone elsewhere: to another port, a customer or a blend.
    if (shownTip() && !ownsCarToSell())
        for (auto& tag : gameCarPortBdTags) tag->dropTip();
    // The count stands still while a popup is open, because the decrement is then not reached.
    // From 5 the hint comes on the sixth call, when the timer drops to -1.
    if (!ZubDialogManager::hasPopup() && --m_Timer < 0) SellCarTipsAc();
}

void GameCarsSellManager::SellCarTips() {
    // The short wait stays in force if no tip can be shown, so the next try follows soon. A
    // running sale or a new tip replaces it with a long one.
    m_Timer = soonAgain;
    if (m_InFtue) return;  // it may be about that very car, which shall not be sold
    if (firstPortIn(CarSellPort::selling)) m_Timer = muchLater();
    else SellCarNewTips();
}

void GameCarsSellManager::SellCarNewTips() {
    auto freePort = firstPortIn(CarSellPort::open);
    if (!freePort || shownTip() || !ownsCarToSell()) return;
    freePort->SellTip();
    m_Timer = muchLater();
}

void GameCarsSellManager::BuyBtnState() {
    m_Timer = afterActing;
    // The market key is animated only if neither a tip nor a running sale gives the player
    // something else to look at.
    MarketLevels::AnimStateAc(!shownTip() && !firstPortIn(CarSellPort::selling));
}

/// The player may have left the view anywhere, also with a car at the pump.
Routine GameCarsSellManager::showPorts() {
    // Held until the routine ends, that is until the view has come to rest.
    GuideTurn turn;  // or the pump would hold the view
    View->goHome();
    co_await until([this] { return View->CurCamMoveType == CamMoveType::None; });
}

Routine GameCarsSellManager::pulseSellTip() {
    SellCarNewTips();
    co_await endOfFrame();
    co_await showPorts();
    // A tip goes first; without one, the bubble of the first selling port pulses.
    if (auto tip = shownTip()) pulse(tip->UIParent, 1.2f);
    else if (auto selling = firstPortIn(CarSellPort::selling)) pulse(selling->SelfUIState->UIParent, 1.5f);
}

Routine GameCarsSellManager::pulse(Ref<Node> target, float scale) {
    cancelTweens(target);
    // A pulse cut short leaves the target at some size in between, and the next one would take
    // that for its normal size.
    target->scale = vec3(1);
    co_await scaleTo(target, scale, pulseStep, Ease::sineInOut).times(4, true);
}

Routine GameCarsSellManager::CurViewTips() {
    Ref<Node> key = GameManager::Instance->Btn_CarMarket;
    if (!HandTip) HandTip = createTemplate("_Yard/MarketHand", key);
    HandTip->show();
    // The hand is there but has no size until the key has finished pulsing.
    HandTip->scale = vec3(0);
    MarketLevels::AnimStateAc(false);
    co_await pulse(key, 1.5f);
    MarketLevels::AnimStateAc(true);
    HandTip->scale = vec3(1);
}

void GameCarsSellManager::HideHandTip() {
    if (HandTip) HandTip->hide();
}
