// "Busy week": its key, the rows of its two goals, the cells of its five days, and its popup.
#include "core/activities/activities.h"
#include "core/activities/goal_events.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "events/event_key.h"
#include "events/event_popup.h"
#include "events/goals/goal_row.h"
#include "framework/ads/video_button.h"
#include "framework/game/game_manager.h"
#include "rewards/reward_look.h"
#include <algorithm>

namespace {
// Counts for the two goals while its key exists, whether the popup is open or not, and decides
// what the key shows. Purchases, races and videos arrive as game events; each raises a saved
// counter, from which the popup's rows read their progress.
class Game20220501TaskControl : public EventKey, public MayDayEvent {
public:
    void onCreate() override {
        // The popup calls this after a claim, so the red point does not have to wait for the next
        // event or for midnight.
        RefreshUiAc.set(this, [this] { CheckRedPoint(); });
        ZubEvents::BuySceneGetCarAc.add(this, [this](ZubEvents::Car) { count(GainCarNum); });
        ZubEvents::CarRaceEndAc.add(this, [this](ZubEvents::Name, int) { count(CarRaceNum); });
        ZubEvents::rewardVideoResultEvent.add(this, [this](const AdsItemData& video, bool success) {
            // The video that makes up for a missed day belongs to this event itself and does not
            // count towards its goals, nor does one that failed.
            if (success && video.rvItemId != RvKey) count(RvNum);
        });
        CheckRedPoint();
    }

    /// Midnight takes away what was due, and turns today's wallpaper into a missed one.
    void onFrame() override {
        if (checkedOn != GameData::Today()) CheckRedPoint();
    }

private:
    void count(const Saved<int>& counter) {
        // The date comes first, so that an event just after midnight is not counted on top of
        // yesterday's state.
        RefreshDate();
        counter += 1;
        CheckRedPoint();
    }

    void CheckRedPoint() {
        checkedOn = GameData::Today();
        RefreshDate();
        // A missed day lights the point too, since a video can still win it back. The key hides
        // only when each goal and each day is claimed.
        RedPointUi->show(std::ranges::any_of(MixGldList, isDue) || std::ranges::any_of(MixGldList, isMissed));
        KeyLook->show(!std::ranges::all_of(MixGldList, isClaimed));
    }

    DateTime checkedOn;
};
COMPONENT(Game20220501TaskControl);

class Game20220501TaskItem : public EventGoalRow {
public:
    BIND(Text, ContentText);

    void init(const MixRewardGld& goal) {
        bool buys = goal.Group == MayDayEvent::buyGroup;
        showGoal(goal, buys ? "ui_busy_buy_title" : "ui_busy_race_title", "_Popup/GameMixRewardHandler");
        ContentText->text = buys ? "ui_busy_buy" : "ui_busy_race";
        ContentText->with = std::to_string(goal.TargetNum);
    }

    void UpdateState() { showProgress(MayDayEvent::progress(*SelfGld)); }

    void OnClickGoBtn() {
        // The purchase goal passes the click on to another button by its name. A closed lobby
        // shows its own tip instead, and the early return leaves this popup open beneath it.
        if (SelfGld->Group == MayDayEvent::buyGroup) ZubEvents::uiButtonClickEvent("RecycleCarBtn");
        else if (!openRaceLobby()) return Analytics::SendEvent("Race_Notice");
        node().findAbove<ZubPopupBase>()->ClosePopup();
    }
    ACTIONS(OnClickGoBtn);
};
COMPONENT(Game20220501TaskItem);

// The cell of one day, which shows as due, claimed, missed or still to come. It claims nothing
// itself: a click goes through `ClickGainAc` to the popup. The day it points to must outlive it.
class Game20220501TaskSubItem : public Component {
public:
    const MixRewardGld* SelfGld = nullptr;
    Event<> ClickGainAc;
    BIND(Text, DateText);
    BIND(Image, IconImage);
    BIND(Node, GetUi, FinishUi, ReplaceUi, GrayUi);

    void init(const MixRewardGld& day) {
        SelfGld = &day;
        IconImage->sprite = RewardLook::Icon(day.RewardList.front());
        auto date = MayDayEvent::dateOf(day).calendar();
        bool dated = Activities::showsDates(*Activities::find(Activities::mayDay));
        DateText->text = dated ? "ui_busy_date" : "txt_com_day_x";
        // The text takes its values as one string, "5|3" for the third of May. An activity without
        // dates shows the number of the day instead.
        DateText->with = dated ? formatText("{0}|{1}", date.month, date.day) : std::to_string(day.Id);
    }

    void UpdateState() {
        GetUi->show(MayDayEvent::isDue(*SelfGld));
        FinishUi->show(isClaimed(*SelfGld));
        ReplaceUi->show(MayDayEvent::isMissed(*SelfGld));
        // A coming day is gray unless it is claimed already; today is not gray, as the comparison
        // is strict.
        GrayUi->show(MayDayEvent::dateOf(*SelfGld) > GameData::Today() && !isClaimed(*SelfGld));
    }

    void OnClickGetReward() { ClickGainAc(); }
    ACTIONS(OnClickGetReward);
};
COMPONENT(Game20220501TaskSubItem);

// Spreads the event's list over task rows and day cells and takes their claims. Taps and the video
// both end in `claim`, then `ProcessRewardEffect`, which calls `goalClaimed` before the prize is
// shown.
class Game20220501TaskPopup : public EventGoalsPopup {
public:
    BIND_LIST(Game20220501TaskItem, TaskItems);
    BIND_LIST(Game20220501TaskSubItem, TaskSubItems);
    BIND(Node, PostGetUi);
    BIND(ZubAdsBtnRv, RvBtn);

    void ProcessStart() override {
        EventGoalsPopup::ProcessStart();
        Analytics::SendEvent("Event_51_Task_Popup_Show");
        size_t rows = 0, cells = 0;
        // The handlers keep a reference to the list's own element, so the list must not be rebuilt
        // while the popup is open. The popup needs a bound row or cell for each goal: `at` rejects
        // an index past the end.
        for (const MixRewardGld& goal : MayDayEvent::MixGldList) {
            auto claimIt = [this, &goal] { claim(goal); };
            if (goal.Group == MayDayEvent::dayGroup) {
                TaskSubItems.at(cells)->init(goal);
                TaskSubItems.at(cells++)->ClickGainAc.add(this, claimIt);
            } else {
                TaskItems.at(rows)->init(goal);
                TaskItems.at(rows++)->GetRewardAc.add(this, claimIt);
            }
        }
        RefreshUi();
        RvBtn->offer(MayDayEvent::RvKey, "内容_五一皮肤补领", this, [this] { makeUpForADay(); });
        RvBtn->OnRvClickAc.add(this, [](bool) { Analytics::SendEvent("Event_51_Task_RV_Collect"); });
    }

    void onFrame() override {
        // Once per game second, so that a popup left open over midnight turns its cells as well.
        if (Timer < world().clocks.game) RefreshUi();
    }

private:
    void RefreshUi() {
        Timer = world().clocks.game + 1;
        MayDayEvent::RefreshDate();
        for (auto& cell : TaskSubItems) cell->UpdateState();
        for (auto& row : TaskItems) row->UpdateState();
        PostGetUi->show(std::ranges::any_of(MayDayEvent::MixGldList, MayDayEvent::isMissed));
    }

    void makeUpForADay() {
        // One video makes up for one day, the first missed one in the order of the list. The
        // search runs when the video is done, because the days may have changed since the offer.
        auto missed = std::ranges::find_if(MayDayEvent::MixGldList, MayDayEvent::isMissed);
        if (missed != MayDayEvent::MixGldList.end()) claim(*missed);
    }

    void claim(const MixRewardGld& goal) {
        if (goal.Group == MayDayEvent::buyGroup) Analytics::SendEvent("Event_51_Task_Buy_Car_Collect");
        else if (goal.Group == MayDayEvent::raceGroup) Analytics::SendEvent("Event_51_Task_Race_Collect");
        else Analytics::SendEventByDic("Event_51_Task_Theme_Collect", {{"theme_id", std::to_string(goal.Id)}});
        ProcessRewardEffect(goal);
    }

    void goalClaimed() override {
        // Tells the key; the popup's own rows and cells follow below. The claim is stored by now,
        // so both already see it.
        MayDayEvent::RefreshUiAc();
        GameManager::CheckMessageCount();  // the phone's red point tells of a new wallpaper
        RefreshUi();
    }

    double Timer = 0;  ///< game time of the next refresh
};
COMPONENT(Game20220501TaskPopup);
}
