#pragma once
#include "rewards/goals/goal_items.h"

/// A goal of an event with its bar and its prizes: `<Events.Goal>`.
class EventGoalRow : public ClaimCard {
public:
    BIND(Text, TitleText, ProgressText);
    BIND(Widget, ProgressImage);

protected:
    void showGoal(const MixRewardGld& goal, const std::string& title, const std::string& prizeCell);
    void showProgress(int count);
};
