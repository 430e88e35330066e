#pragma once
#include "framework/currency/currency_bar.h"
#include "framework/currency/flying_icons.h"

// Paying and charging the player, as nearly every screen does it.
//     payWithIcons("Gold", reward, RewardCell);
//     if (!trySpend("Gold", price, BuyBtn)) return;

/// Books a gain at once; icons fly from a place of the screen to the currency's bar, which counts when they arrive.
void payWithIcons(const std::string& currency, float amount, vec2 from);
void payWithIcons(const std::string& currency, float amount, const Node* from);
void flyToBar(const std::string& currency, vec2 from);  ///< only the icons

/// True when the player has the price. Otherwise the popup that helps with this currency opens.
bool canAfford(const std::string& currency, float price);
/// Takes the price when `canAfford` agrees. Over `key`, if given, the price floats away.
bool trySpend(const std::string& currency, float price, Node* key = nullptr, float countDelay = 0);

// The popups for a player who is short. They belong to the rewards and read the note `TopUp`.
Ref<Node> offerTopUp(const std::string& currency, int amount);  ///< cash or fuel, for a video or for coins
Ref<Node> offerShortfall(float owned, float price, const std::string& currency = "Gold");
Ref<Node> tellDeficit(const std::string& currency);  ///< leads to the shop
