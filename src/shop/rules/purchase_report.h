#pragma once
#include "core/tables/shop_tables.h"

/// Tells analytics and the server of a completed payment with real money. `isFirst`: of this player.
void reportRealPurchase(const GameStoreGLD& pack, bool isFirst);
