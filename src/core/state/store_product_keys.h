/*
 * Turns one list of product ids into a named string constant for each id and an array of them all,
 * so the two cannot drift apart.
 */
#pragma once
#include "engine/data/each.h"

// The order here is the order of StoreKeys. A new product needs only an entry in this list.
#define STORE_PRODUCTS                                                                                                 \
    coinpack_001, coinpack_002, coinpack_003, coinpack_004, coinpack_005, coinpack_006, moneypack_001, moneypack_002,  \
        moneypack_003, noad_001, noad_002, noad_003, noad_004, giftpack_001, giftpack_004, giftpack_005, boxpack_001,  \
        boxpack_002, boxpack_003, giftpack_002_01, giftpack_002_02, giftpack_003_01, giftpack_003_02, giftpack_003_03, \
        vip_01, noad_small, noad_middle, noad_big, noad_unlimited, starter_pack_b, plomek_pack_1, plomek_pack_2,       \
        plomek_pack_3, noad_interstitial, noad_unlimited_limit, starter_pack, race_unlimited_01
// The id is pasted into a C++ name as well as quoted, so it may hold only letters, digits and
// underscores.
#define STORE_KEY_CONSTANT(prefix, id) static constexpr const char* prefix##id = #id;
#define STORE_KEY_ITEM(unused, id) #id,

/// The ids of the shop's products, reached as `ZubKeys::StoreKey_vip_01`, which is "vip_01".
struct StoreProductKeys {
    EACH(STORE_KEY_CONSTANT, StoreKey_, STORE_PRODUCTS)
    static constexpr const char* StoreKeys[] = {EACH(STORE_KEY_ITEM, , STORE_PRODUCTS)};
};

#undef STORE_PRODUCTS
#undef STORE_KEY_CONSTANT
#undef STORE_KEY_ITEM
