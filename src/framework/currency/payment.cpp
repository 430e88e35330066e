/*
 * Moves the player's money and opens the popups for a player who lacks it. Gains and costs meet in
 * earn, which books through the bar and reports; spend passes it a negative amount. trySpend asks
 * canAfford first and charges only on a yes. The popups take their details from the shared TopUp
 * note, so that is filled before they open.
 */
#include "framework/currency/payment.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/shop/shop.h"
#include "core/tasks/tasks.h"
#include "core/top_up.h"
#include "core/zub_keys.h"
#include "engine/core/log.h"
#include "engine/ui/second_tap.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"
#include <cmath>

namespace {
Ref<Node> openWithNote(const std::string& path, const std::string& currency, int amount, double missing = 0) {
    Tasks::UpdateDailyTaskTimeAc();  // a new day brings new videos
    TopUp::currency = currency;
    TopUp::amount = amount;
    // Written even when it is 0, or the note would keep the shortfall of an earlier call.
    TopUp::missing = missing;
    return openPopup(path);
}

constexpr const char* cashOffer = "_Popup/GameCurrencyNotEnoughPopup";
}

void flyToBar(const std::string& currency, vec2 from) {
    if (auto bar = ZubCurrencyBarControl::GetCurrencyBar(currency))
        ComFlyIconTool::FlyIcon(currency, from, ui::placeOf(bar->IconTrans));
}

void earn(const std::string& currency, double amount, const std::string& reason, float countDelay) {
    // The result can be ignored: without a bar the amount is stored all the same.
    ZubCurrencyBarControl::AddCurrency(currency, amount, true, countDelay);
    Money::report(currency, amount, reason);
}

void payWithIcons(const std::string& currency, double amount, const std::string& reason, vec2 from) {
    flyToBar(currency, from);
    earn(currency, amount, reason, GameData::ComFlyTime);
}

void payWithIcons(const std::string& currency, double amount, const std::string& reason, const Node* from) {
    payWithIcons(currency, amount, reason, ui::placeOf(from));
}

bool canAfford(const std::string& currency, double price) {
    if (Money::covers(currency, price)) return true;
    if (currency == ZubKeys::GoldKey) offerShortfall(ZubKeys::GetCurrency(currency), price, currency);
    else tellDeficit(currency);
    return false;
}

void spend(const std::string& currency, double price, const std::string& reason, Node* key, float countDelay) {
    earn(currency, -price, reason, countDelay);
    // A charge without a key ends here, with no floating price and no guard against a second tap.
    if (!key) return;
    // On the layer of the popups, so that the effect outlasts a key that goes with its popup.
    auto show = currency == ZubKeys::GemKey ? GameManager::ComCostGoldParticle : GameManager::ComCostMoneyParticle;
    show(ZubDialogManager::uiParent(), price, ui::placeOf(key));
    if (auto costly = key->findAbove<LosesSecondTap>()) costly->startAnew();  // two quick taps mean one payment
    else if (price > 0)
        logs::fault(key->name + " takes money, but lacks LosesSecondTap: two quick taps would pay twice");
}

bool trySpend(const std::string& currency, double price, const std::string& reason, Node* key, float countDelay) {
    if (!canAfford(currency, price)) {
        // A refusal leaves the key with the guard above it, if there is one; nothing has been
        // charged at this point.
        if (auto costly = key ? key->findAbove<LosesSecondTap>() : nullptr) costly->wanted = key;
        return false;
    }
    spend(currency, price, reason, key, countDelay);
    return true;
}

Ref<Node> offerTopUp(const std::string& currency, int amount) {
    bool fuel = currency == ZubKeys::DriveOilKey;
    return openWithNote(fuel ? "_Popup/GameDriveOilNotEnoughPopup" : cashOffer, currency, amount);
}

Ref<Node> offerShortfall(double owned, double price, const std::string& currency) {
    // With 120.5 owned and a price of 200, 79.5 are short, rounded up to 80. If the level's
    // GiveCash is 50, the note gets 50 as the amount and the whole 80 as missing.
    double missing = std::ceil(price - owned), usual = Popularity::GetCurPopGld()->GiveCash;
    return GameManager::GlodPopup = openWithNote(cashOffer, currency, int(std::min(missing, usual)), missing);
}

Ref<Node> tellDeficit(const std::string& currency) {
    return openWithNote("_Popup/GameCurrencyDeficitPopup", currency, 0);
}

void openShop(int tab) {
    bool groupB = GameData::Abtest_GP_ABCTest == 1;
    // Group B gets the cash tab whatever the caller asked for.
    Shop::openTab = groupB ? Shop::cashTab : tab;
    openPopup(groupB ? "_Popup/GameStorePopup_B" : "_Popup/GameStorePopup");
}
