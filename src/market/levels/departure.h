#pragma once
#include "core/tables/market_tables.h"
#include "engine/engine.h"

/// Setting out for the market of one level, from whatever popup.
struct Departure {
    static constexpr float time = 1.4f;  ///< seconds in which the player sees the deposit go

    static void pay(const CurGLD& level, Node* key, Node* popup);
    static void go(const CurGLD& level);  ///< also closes the level cards
};
