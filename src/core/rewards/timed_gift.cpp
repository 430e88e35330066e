/*
 * Draws a gift of cash scaled to the player's level and one random card.
 */
#include "core/rewards/timed_gift.h"
#include "core/messages/messages.h"
#include "core/tables/progress_tables.h"
#include "core/zub_keys.h"
#include "engine/core/world.h"

namespace {
constexpr float leastShare = 0.3f, mostShare = 0.5f;  // of the level's free cash
constexpr const char* cards[] = {ZubKeys::CardBrokenKey, ZubKeys::CardRepairKey, ZubKeys::Card5StarCarKey};
}

std::vector<RewardData> drawTimedGift() {
    const CarPopularityLevelGLD* level = GameData::LevelGld();
    // A level with 10000 free cash gives about 3000 to 5000; without a level row the cash is 0.
    float cash = world().random.between(leastShare, mostShare) * float(level ? level->GiveCash : 0);
    RewardData card{.AssetType = cards[world().random.whole(0, int(std::size(cards)))], .AssetAmount = 1};
    // This card alone needs a car type, which `Rewards::grant` passes on when storing it.
    if (card.AssetType == ZubKeys::Card5StarCarKey) card.AssetId = Messages::GetRandomUnlockedCar();
    return {{.AssetType = ZubKeys::GoldKey, .AssetAmount = int(cash)}, card};
}
