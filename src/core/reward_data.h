#pragma once
#include "engine/data/json.h"

/// One line of a reward.
struct RewardData {
    std::string AssetType;  ///< a currency or asset of ZubKeys
    int Order = 0;          ///< of a car: its king variant, -1 for a plain one
    std::string AssetId;    ///< the part or the car type
    int AssetAmount = 0;

    MEMBERS(AssetType, Order, AssetId, AssetAmount);
    NULL_WHEN_EMPTY(AssetType, AssetId);
};
