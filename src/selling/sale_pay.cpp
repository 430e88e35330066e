/*
 * Pays for one sale in up to three currencies through a single helper that skips amounts of zero
 * or less, and starts the sound and the cheer after the same delay.
 */
#include "selling/sale_pay.h"
#include "core/game_data.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/currency/sale_cheer.h"
#include "framework/sound/sound_manager.h"

namespace {
void pay(const char* currency, int amount, const std::string& reason, vec2 from, float delay) {
    if (amount <= 0) return;
    // The icons set off after `delay`; `earn` is given their flight time on top.
    earn(currency, amount, reason, delay + GameData::ComFlyTime);
    tweenDelay(&world().scene(), delay).then([=] { flyToBar(currency, from); });
}
}

void paySale(int gold, SaleExtras extras, vec2 from, float delay) {
    constexpr const char* reason = "卖车收益";
    pay(ZubKeys::GoldKey, gold, reason, from, delay);
    pay(ZubKeys::PopKey, extras.popValue, Money::unreported, from, delay);
    pay(ZubKeys::GemKey, extras.GemValue, reason, from, delay);
    playSound("_Sounds/money", 1, delay);
    tweenDelay(&world().scene(), delay).then([=] { cheerSale(float(gold), from); });
}
