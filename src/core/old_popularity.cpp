/*
 * Finds which share of its old level the experience had covered, and adds the same share of
 * `Delta` to that level's `CarPopularity`.
 */
#include "core/old_popularity.h"
#include "core/game_data.h"
#include "core/tables/progress_tables.h"
#include <algorithm>
#include <cmath>

std::optional<float> popularityOfOldSave(int level, float experience) {
    constexpr float starts[] = {0, 0, 460, 1333, 3453, 6870, 10890, 16050, 24630, 34830, 46590, 63770, 88170};
    constexpr int lastLevel = 12;
    constexpr float spanOfLast = 44800;
    auto row = GameData::AllPopularityLvDic.find(level);
    if (level < 1 || !row) return {};
    bool last = level >= lastLevel;
    // Level 3 runs from 1333 to 3453, so an experience of 2393 is 1060 of 2120, a share of 0.5.
    // Level 12 has no next start and needs a span of its own.
    float start = starts[std::min(level, lastLevel)], span = last ? spanOfLast : starts[level + 1] - start;
    float share = std::clamp((experience - start) / span, 0.0f, 1.0f);
    return float(row->CarPopularity) + std::floor(share * float(row->Delta) - (last ? 1 : 0));
}
