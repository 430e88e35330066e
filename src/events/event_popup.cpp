/*
 * Helpers for the events' popups: claiming a goal with its prize, opening the races' lobby,
 * showing dates. A claim locks its popup through `BusyPopup`, whose lock ends together with the
 * coroutine that holds it.
 */
#include "events/event_popup.h"
#include "core/activities/activities.h"
#include "core/activities/goal_events.h"
#include "core/popularity.h"
#include "core/racing/races.h"
#include "rewards/reward_sequence.h"

void BusyPopup::answer(bool answers) {
    if (popup && popup->scaleParent) popup->handleBackEvent = popup->scaleParent->takesInput = answers;
}

Routine EventGoalsPopup::ProcessRewardEffect(MixRewardGld goal, int rate) {
    if (isClaimed(goal)) co_return;
    BusyPopup busy(this);
    // Claim and prize are granted before the first `co_await`, so leaving while the prize is shown
    // cannot part them.
    goal.GainState() = 1;
    auto presentation = RewardSequence::grant(goal.RewardList, {.rate = rate, .usedCars = true}, goal);
    goalClaimed();
    co_await gone(presentation);
    prizeSeen();
    co_await seconds(0.2);
}

bool openRaceLobby() {
    bool open = Popularity::CarPopularityLevel() >= Races::popularityLevel;
    openPopup(open ? Races::lobby : "GameDriveCarTipPopup");
    return open;
}

void showDates(Text& line, const std::string& activity) {
    line.text = Activities::dateLine(activity);
    line.node().show(!line.text.empty());
}
