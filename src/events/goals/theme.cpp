// "Two of everything": its key, its rows and its popup.
#include "core/activities/goal_events.h"
#include "core/events.h"
#include "events/event_key.h"
#include "events/event_popup.h"
#include "events/goals/goal_row.h"
#include <algorithm>

namespace {
// Counts cars bought and dialogs finished as they happen, and looks at the calendar once per game
// second. The same look renews the red point, so counters need not announce their changes, and a
// claim in the popup shows on the key within a second.
class Game20220222GameControl : public EventKey, public ThemeEvent {
public:
    void onCreate() override {
        ZubEvents::BuySceneGetCarAc.add(this, [](ZubEvents::Car) { GainCarNum += 1; });
        ZubEvents::MessageFinishAc.add(this, [](auto) { DialogNum += 1; });
        CheckRedPoint();
    }

    void onFrame() override {
        if (Timer >= world().clocks.game) return;
        Timer = world().clocks.game + 1;
        countToday();
        CheckRedPoint();
    }

private:
    void CheckRedPoint() {
        RedPointUi->show(std::ranges::any_of(MixGldList, isDue));
        KeyLook->show(!std::ranges::all_of(MixGldList, isClaimed));
    }

    double Timer = 0;  ///< game time of the next look at the calendar
};
COMPONENT(Game20220222GameControl);

class Game20220222GameItem : public EventGoalRow {
public:
    void Init(const MixRewardGld& goal) {
        // A goal of a further type needs its title here.
        static const OrderedMap<int, const char*> titles{{ThemeEvent::carsBought, "ui_twos_buy"},
                                                         {ThemeEvent::ordersDone, "ui_twos_chat"},
                                                         {ThemeEvent::daysVisited, "ui_twos_login"}};
        showGoal(goal, titles.at(goal.Type), "Game20220222GameRewardHandler");
        ThemeEvent::RefreshUiAc.add(this, &Game20220222GameItem::UpdateState);
        UpdateState();
    }

    void UpdateState() { showProgress(ThemeEvent::progress(*SelfGld)); }
    // False sorts before true: rows with `GetUi` come first, those with neither mark next, those
    // with `FinishUi` last, and `Id` decides among equals. If 1 is finished, 2 is open and 3 can
    // be claimed, the order is 3, 2, 1. It reads what is shown, so `UpdateState` must have run.
    auto rank() const { return std::tuple(!GetUi->shown(), FinishUi->shown(), SelfGld->Id); }
};
COMPONENT(Game20220222GameItem);

class Game20220222GamePopup : public EventGoalsPopup {
public:
    BIND(Node, ItemRoot);

    void ProcessStart() override {
        EventGoalsPopup::ProcessStart();
        for (const MixRewardGld& goal : ThemeEvent::MixGldList) {
            auto row = create<Game20220222GameItem>("Game20220222GameItem", ItemRoot);
            row->Init(goal);
            // Refers to the list's own element, which has to stay in place while the popup is
            // open.
            row->GetRewardAc.add(this, [this, &goal] { ProcessRewardEffect(goal); });
            RewardItemList.push_back(row);
        }
        UpdateItemList();
    }

private:
    void goalClaimed() override {
        // The row changes its look at once but keeps its place until `prizeSeen`, so the list does
        // not shift behind the prize.
        for (auto& row : RewardItemList) row->UpdateState();
    }
    void prizeSeen() override { UpdateItemList(); }

    void UpdateItemList() {
        std::ranges::sort(RewardItemList, {}, [](auto& row) { return row->rank(); });
        // Filling the places from the front leaves the rows that are already placed where they
        // are.
        for (size_t place = 0; place < RewardItemList.size(); ++place) RewardItemList[place]->node().setIndex(place);
    }

    RefList<Game20220222GameItem> RewardItemList;
};
COMPONENT(Game20220222GamePopup);
}
