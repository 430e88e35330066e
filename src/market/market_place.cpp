/*
 * Loads one of three market templates in rotation: turns 0 and 3 both give CarMarket_01.
 */
#include "market/market_place.h"

Ref<Node> createMarketPlace(int turn, Node* parent) {
    constexpr int environments = 3;
    return createTemplate(formatText("_CarMarket/CarMarket_{0:D2}", turn % environments + 1), parent);
}
