#pragma once
#include "core/rewards/rewards.h"
#include "core/tables/reward_tables.h"
#include "engine/engine.h"

/// Pays a list of rewards and presents it. All is stored inside the call, so nothing that happens to the
/// presentation, to its caller or to the scene can lose or repeat a line. It is gone when the last has been seen.
///     co_await gone(RewardSequence::grant(goal.RewardList, Rewards::forGoal(goal.Type), goal));
class RewardSequence : public Component {
public:
    using Lines = std::vector<RewardData>;

    /// One popup a line, in the list's order.
    static Ref<RewardSequence> grant(Lines lines, const GrantOptions& options = {},
                                     std::optional<MixRewardGld> goal = {});
    /// The same for lines that are stored already.
    static Ref<RewardSequence> Show(Lines lines, std::optional<MixRewardGld> goal = {});
    /// No popups: each line flies from its place in `starts` to where it is kept. Money counts as earned.
    static Ref<RewardSequence> grantFlying(Lines lines, std::vector<vec2> starts, const GrantOptions& options = {});
    /// For cars that were granted in another way: only takes the icons of the plain ones.
    static void takeIcons(Rewards::Cars cars) { make()->showPopups(std::move(cars), {}, {}); }

private:
    static Ref<RewardSequence> make();
    Routine photograph(Rewards::Cars cars);
    Routine showPopups(Rewards::Cars cars, Lines lines, std::optional<MixRewardGld> goal);
    Routine fly(Rewards::Cars cars, Lines lines, std::vector<vec2> starts);
};
