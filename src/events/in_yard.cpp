/*
 * Shared parts of the events in the yard: turning yard points into screen places, showing cash
 * that is stored already, and bubbles that act for the thing below them. A bubble finds both its
 * spot and its tap handler by climbing through its parents.
 */
#include "events/in_yard.h"
#include "core/game_data.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/popups/dialog_manager.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/numbers.h"
#include "framework/widgets/relays.h"
#include "selling/sell_yard.h"

COMPONENT(EventBubble);

vec2 placeInYard(vec3 point) { return ui::placeAt(GameCarsSellManager::Instance->View->m_camera->toScreen(point)); }

void showCashDrop(int amount, vec2 place) {
    constexpr float floatTime = 1;
    auto number = ComReducingAnim::Create(ZubDialogManager::uiParent(), "ComReducingAnimGold");
    number->PriceTxt->text = "+" + ZubKeys::GetStringStr(float(amount));
    number->startAt(place);
    playSound("_Sounds/money");
    // Tied to the yard and only for show: the amount is stored before, so nothing is lost if this
    // does not run.
    world().tweens.after(floatTime, GameCarsSellManager::Instance, [amount, place] {
        ZubCurrencyBarControl::showStoredGain(ZubKeys::GoldKey, amount, GameData::ComFlyTime);
        flyToBar(ZubKeys::GoldKey, place);
    });
}

namespace {
/// The nearest that `look` finds from an object above.
template<class Look> auto nearest(Node& from, Look look) {
    // Stops at the first holder that gives a result, or at the topmost node, whose result may be
    // empty.
    Node* holder = &from;
    while (!look(*holder) && holder->parent()) holder = holder->parent();
    return look(*holder);
}
}

void EventBubble::onCreate() {
    standOver(nearest(node(), [this](Node& holder) { return holder.findNode(spot); }));
}

void EventBubble::Hide() {
    nearest(node(), [](Node& holder) { return holder.findBelow<GameTappedHandler>(); })->ProcessTappedEvent();
}
