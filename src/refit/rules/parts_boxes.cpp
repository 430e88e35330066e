/*
 * Draws parts out of boxes, tells which parts boxes can bring, and counts and melts spare copies.
 * `GetReward` asks `GetIndex` for each draw, which picks a group by weight and leaves the part to
 * `drawFrom`. `comesFree` and `mayHold` answer from the same tables through `drawsFrom`, so a
 * change to the way boxes are drawn has to be made there as well.
 */
#include "refit/rules/parts_boxes.h"
#include "core/draws.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/rewards/rewards.h"
#include "core/tasks/tasks.h"
#include "core/zub_keys.h"
#include <algorithm>

namespace {
constexpr int boxWithPerformancePart = 2, highestGrade = 12;

std::vector<PartPtr> listedIn(int group) {
    auto parts = GameData::PartDataGroupDic.valueOr(group);
    std::erase_if(parts, [](const PartPtr& part) { return !part->isTuningPart(); });
    return parts;
}

/// What a draw from this group may bring at the player's level.
std::vector<PartPtr> drawableIn(int group) {
    // The first part's tab stands for the whole group. Looks ignore the level; other parts need a
    // `Star` no higher than it. At level 3, stars 2, 3 and 5 leave 2 and 3, while 4 and 6 leave
    // just the 4, so that a draw still brings something.
    auto parts = listedIn(group);
    if (parts.empty() || parts.front()->Tab == ZubKeys::RefitTabOutlook) return parts;
    // Picked before the erasure, which may leave nothing to pick from.
    PartPtr lowest = std::ranges::min(parts, {}, &PartData::Star);
    std::erase_if(parts, [](const PartPtr& part) { return part->Star > Popularity::CarPopularityLevel(); });
    return parts.empty() ? std::vector{lowest} : parts;
}

PartPtr drawFrom(int group) {
    auto parts = drawableIn(group);
    return parts.empty() ? nullptr : drawOne(parts);
}

// The box with a performance part can bring any of them through its last draw, whatever its rows
// say; otherwise a row for the part's group is needed.
bool drawsFrom(const GameLotteryType& box, const PartData& part) {
    return (box.Id == boxWithPerformancePart && part.Tab == ZubKeys::RefitTabProp) ||
           std::ranges::count(GameData::AllGameLotteryWeughtDic.valueOr(box.Id), part.Group,
                              &GameLotteryWeight::TypeId);
}

// The clamp keeps `at` within the table: a star of 15 reads as 12, one of -1 as 0.
std::string gradeLetter(int star) { return GameData::PartStarStrDic.at(std::clamp(star, 0, highestGrade)); }
}

std::string PartsBoxes::bestGrade() { return gradeLetter(Popularity::CarPopularityLevel()); }

std::string PartsBoxes::gradeOf(const PartData& part) { return gradeLetter(part.Star); }

std::vector<PartPtr> PartsBoxes::GetReward(const GameLotteryType& box) {
    std::vector<PartPtr> parts;
    // With a `RewardCount` of 3, draws 1 and 2 go by weight and draw 3 brings the performance part
    // if the box has one. A draw that finds nothing is skipped, so fewer parts may come back.
    for (int draw = 1; draw <= box.RewardCount; ++draw)
        if (PartPtr part = GetIndex(box, box.Id == boxWithPerformancePart && draw == box.RewardCount)) {
            Rewards::grant({.AssetType = ZubKeys::RefitKey, .AssetId = part->Id, .AssetAmount = 1});
            parts.push_back(part);
        }
    // Counted once for the box, not for each part.
    Tasks::UpdateAchievementAc(GameAchievementType::OpenBoxCount);
    Tasks::UpdateDailyTaskAc(GameTaskType::OpenBoxCount);
    return parts;
}

PartPtr PartsBoxes::GetIndex(const GameLotteryType& box, bool Prop) {
    // If no group has performance parts, the draw falls through to the weights.
    if (auto groups = groupsOf(ZubKeys::RefitTabProp); Prop && !groups.empty()) return drawFrom(int(drawOne(groups)));
    auto rows = GameData::AllGameLotteryWeughtDic.valueOr(box.Id);
    if (rows.empty()) return nullptr;
    int total = 0;
    for (auto& row : rows) total += row.Weight;
    return drawFrom(rowAt(rows, total > 0 ? world().random.whole(0, total) : 0).TypeId);
}

// Returns the first row at which the running sum reaches the roll. Weights of 10, 30 and 60 give
// the first row up to 10, the second from 11 to 40, and the third above that; a roll of 0 gives
// the first. `rows` must not be empty, and the result refers into it, so it must outlive the use.
const GameLotteryWeight& PartsBoxes::rowAt(const std::vector<GameLotteryWeight>& rows, int roll) {
    int sum = 0;
    for (auto& row : rows)
        if ((sum += row.Weight) >= roll) return row;
    return rows.front();
}

bool PartsBoxes::comesFree(const PartData& part) {
    // A clean part carries the number of a real group and would match that group's boxes, hence
    // the test. The player's level plays no part here, unlike in `mayHold`.
    return !part.IsClean && std::ranges::any_of(GameData::AllGameLotteryTypeList, [&](const GameLotteryType& box) {
        return box.type != ZubKeys::GemKey && drawsFrom(box, part);
    });
}

bool PartsBoxes::mayHold(const PartData& part) {
    // Compared by id, since the caller's part may be a copy of the one in the table.
    return std::ranges::count(drawableIn(part.Group), part.Id, &PartData::Id) &&
           std::ranges::any_of(GameData::AllGameLotteryTypeList,
                               [&](const GameLotteryType& box) { return drawsFrom(box, part); });
}

std::vector<PartType> PartsBoxes::groupsOf(const std::string& tab) {
    std::vector<PartType> groups;
    for (auto& [group, parts] : GameData::PartDataGroupDic)
        if (!listedIn(group).empty() && parts.front()->Tab == tab) groups.push_back(PartType(group));
    return groups;
}

std::vector<PartPtr> PartsBoxes::ownedIn(PartType group) {
    auto parts = listedIn(int(group));
    std::erase_if(parts, [](const PartPtr& part) { return GameData::GetPartAmount(part->Id) <= 0; });
    std::ranges::stable_sort(parts, {}, &PartData::Star);
    return parts;
}

int PartsBoxes::spareCopies(const PartData& part, bool keepsOne) {
    // `keepsOne` counts as 1: three copies leave two to spare, and none at all gives 0 rather than
    // -1. A part with a `SplitNum` of 0 would melt into nothing, so it has no spares.
    return !part.isTuningPart() || part.SplitNum == 0 ? 0 : std::max(0, GameData::GetPartAmount(part.Id) - keepsOne);
}

int PartsBoxes::melt(const PartData& part, int copies) {
    int owned = GameData::GetPartAmount(part.Id);
    // Asking for 5 of 2 owned melts 2; at a `SplitNum` of 10 that returns 20. The yield is only
    // returned, so the caller has to credit it, and also has to ask `spareCopies` if one is to be
    // kept.
    copies = std::clamp(copies, 0, owned);
    GameData::SetPartAmount(part.Id, owned - copies);
    return copies * part.SplitNum;
}
