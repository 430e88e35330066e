#pragma once
#include "core/money.h"
#include "framework/currency/currency_bar.h"
#include "framework/currency/flying_icons.h"

// Paying and charging the player, as nearly every screen does it. Each books at once, counts on the currency's bar
// and reports itself with its reason (or `Money::unreported`).
//     payWithIcons("Gold", reward, "任务奖励", RewardCell);
//     if (!trySpend("Gold", price, "购买车辆", BuyBtn)) return;

void earn(const std::string& currency, double amount, const std::string& reason, float countDelay = 0);
/// Icons fly from a place of the screen to the currency's bar, which counts when they arrive.
void payWithIcons(const std::string& currency, double amount, const std::string& reason, vec2 from);
void payWithIcons(const std::string& currency, double amount, const std::string& reason, const Node* from);
void flyToBar(const std::string& currency, vec2 from);  ///< only the icons

/// True when the player has the price. Otherwise the popup that helps with this currency opens.
bool canAfford(const std::string& currency, double price);
/// Takes the price without asking. Over `key`, if given, the price floats away; the key needs `LosesSecondTap`.
void spend(const std::string& currency, double price, const std::string& reason, Node* key = nullptr,
           float countDelay = 0);
/// `spend`, when `canAfford` agrees.
bool trySpend(const std::string& currency, double price, const std::string& reason, Node* key = nullptr,
              float countDelay = 0);

// The popups for a player who is short. They belong to the rewards and read the note `TopUp`.
Ref<Node> offerTopUp(const std::string& currency, int amount);  ///< cash or fuel, for a video or for coins
Ref<Node> offerShortfall(double owned, double price, const std::string& currency = "Gold");
Ref<Node> tellDeficit(const std::string& currency);  ///< leads to the shop

void openShop(int tab);  ///< see `Shop::Tab`; a shop that is open already turns to that tab
