#pragma once
#include "core/reward_data.h"

/// What the timed gift's box holds: some cash, then one of the three cards.
std::vector<RewardData> drawTimedGift();
