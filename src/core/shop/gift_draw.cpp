/*
 * Rolls a gift's lines pRate times and returns what was won, with equal rewards added up into one
 * entry.
 */
#include "core/draws.h"
#include "core/messages/messages.h"
#include "core/tables/shop_tables.h"
#include "core/zub_keys.h"

namespace {
void take(RewardData line, std::vector<RewardData>& rewards) {
    if (line.AssetType == ZubKeys::Card5StarCarKey) {
        // The key turns into a random car here, and the line is appended without being merged.
        line.AssetId = Messages::GetRandomUnlockedCar();
        return rewards.push_back(line);
    }
    for (RewardData& taken : rewards) {
        if (taken.AssetType != line.AssetType || taken.AssetId != line.AssetId || taken.Order != line.Order) continue;
        taken.AssetAmount += line.AssetAmount;
        return;
    }
    rewards.push_back(line);
}

void drawOnce(const std::vector<GiftData>& lines, std::vector<RewardData>& rewards) {
    int left = drawBetween(1, 100);  // the one of the rival lines that uses this up is taken
    for (const GiftData& line : lines) {
        if (line.RandomOne) {
            // With rates 30, 50 and 20 and a roll of 45, the first line leaves 15 and the second
            // brings it to -35 and is taken; the third is then skipped.
            if (left > 0 && (left -= line.RandomRate) <= 0) take(line, rewards);
        } else if (line.RandomRate >= 100 || line.RandomRate >= drawBetween(1, 100)) {
            take(line, rewards);
        }
    }
}
}

std::vector<RewardData> GameGiftGLD::RandomRewardList(int pRate) const {
    std::vector<RewardData> rewards;
    for (int draw = 0; draw < pRate; ++draw) drawOnce(GiftList, rewards);
    return rewards;
}
