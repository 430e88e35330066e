/*
 * Fills a goal's row with title and prize cells, then sets its bar and state from a count. The row
 * keeps a pointer, so the goal must outlive it.
 */
#include "events/goals/goal_row.h"
#include "core/activities/goal_events.h"

void EventGoalRow::showGoal(const MixRewardGld& goal, const std::string& title, const std::string& prizeCell) {
    SelfGld = &goal;
    TitleText->text = title;
    TitleText->with = std::to_string(goal.TargetNum);
    for (const RewardData& line : goal.RewardList) {
        auto cell = create<GameMixRewardHandler>(prizeCell, &RewardRoot->node());
        cell->SelfGld = goal;
        cell->Init(line);
        cell->PlusUi->show(cell->node().index() > 0);
    }
}

void EventGoalRow::showProgress(int count) {
    // A count of 12 for a target of 10 shows 10/10 and a full bar. The target must be above zero.
    int target = SelfGld->TargetNum, shown = std::min(count, target);
    showState(isClaimed(*SelfGld) ? done : shown == target ? due : waiting);
    ProgressText->text = formatText("{0}/{1}", shown, target);
    ProgressImage->fill = float(shown) / float(target);
}
