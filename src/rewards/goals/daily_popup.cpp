// The older form of the seven days, with parts and cars that are drawn for each week.
#include "core/analytics.h"
#include "core/clock_ahead.h"
#include "core/tasks/tasks.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "framework/ads/video_button.h"
#include "framework/game/game_manager.h"
#include "framework/popups/popup.h"
#include "framework/widgets/ui_layer.h"
#include "rewards/reward_cells.h"
#include "rewards/reward_look.h"
#include "rewards/reward_sequence.h"

namespace {
constexpr int daysAWeek = 7, levelToAskForRating = 2;
// Number of the heap picture for gold, by day. Day 5 reads index 4 and gets 3; addLine clamps the
// day to 1 to 7 before it reads here, so the index stays within the array.
constexpr int heapOfDay[daysAWeek] = {1, 2, 2, 3, 3, 4, 4};

/// The day's lines with the parts and cars that were drawn for them. Kinds that this popup does not pay become blank.
std::vector<RewardData> drawnLines(const DailyRewardGld& day) {
    std::vector<RewardData> lines = day.RewardList;
    for (int index = 0; auto& line : lines) {
        // The index goes up for lines that are blanked below as well, so drawn names stay matched
        // to positions in RewardList.
        line.AssetId = day.GetRefitName(index++);
        line.Order = -1;
        bool known = RewardLook::isMoney(line) || RewardLook::Part(line) || line.AssetType == ZubKeys::BoxKey ||
                     (line.AssetType == ZubKeys::CarKey && RewardLook::isCar(line));
        // Blanked, not removed: the result keeps one entry for each line of RewardList, so the
        // lines that ChangeDaily pays pair by position with the icon cells that Init made from the
        // same call.
        if (!known) line = {};
    }
    return lines;
}

class GameDailyRewardItem : public Component {
public:
    BIND(Text, Daytxt);
    BIND(Widget, BgImage);
    BIND(Node, RewardParent, RewardMask);
    RefList<ComRewardHandler> RewardHandlers;

    // Call once per card: addLine appends to RewardHandlers and nothing here clears it.
    void Init(const DailyRewardGld& day) {
        Daytxt->with = std::to_string(day.Id);
        for (const RewardData& line : drawnLines(day)) addLine(line, day.Id);
        // With CurDay 9, 9 % 7 = 2: days 1 and 2 get the mask and day 3 is selected. At CurDay 7
        // the remainder is 0, so no day is masked and day 1 is next.
        int taken = GameData::CurDay % daysAWeek;
        RewardMask->show(taken >= day.Id);
        SetAsSelect(taken + 1 == day.Id);
    }

    void SetAsSelect(bool selected) {
        BgImage->look = selected ? "card.due" : "card";
        for (auto& line : RewardHandlers) line->LightUi->show(selected);
    }

private:
    void addLine(const RewardData& line, int dayNumber) {
        auto cell = create<ComRewardHandler>("_Popup/GameDailyRewardHandler", RewardParent);
        RewardHandlers.push_back(cell);
        std::string &icon = cell->IconImage->sprite, &text = cell->AmountText->text;
        icon = RewardLook::Icon(line);
        if (line.AssetType == ZubKeys::GoldKey)
            icon = formatText("Icons/ico_money_daily_{0:D2}", heapOfDay[std::clamp(dayNumber, 1, daysAWeek) - 1]);
        if (RewardLook::isMoney(line)) {
            text = ZubKeys::GetStringStr(float(line.AssetAmount));
        } else if (RewardLook::Part(line)) {
            text = formatText("{0} x{1}", RewardLook::Name(line), line.AssetAmount);
        } else if (line.AssetType == ZubKeys::BoxKey) {
            icon = ZubKeys::GetCurrencyIcon(ZubKeys::BoxKey);
            text = formatText("X{0}", line.AssetAmount);
        } else if (RewardLook::isCar(line)) {
            icon = "Icons/reward_ico_car_" + line.AssetId;
            cell->node().findNode("StarParent")->show();
        }
    }
};
COMPONENT(GameDailyRewardItem);

class GameDailyReWardPopup : public ZubPopupBase {
public:
    BIND(ZubAdsBtnRv, RvBtn);

    void ProcessStart() override {
        Analytics::SendEvent("Main_Daily_login_show");
        ZubPopupBase::ProcessStart();
        topBar.raise();
        if (GameData::AllDailyRewardDic.empty()) GameData::InitDailyRewardGld();
        RvBtn->offer("Main_Daily_login_rv", "内容_每日登陆双倍", this, [this] { ChangeDaily(2); });
        RvBtn->OnClickAc.add(this, [this] { Analytics::SendEvent(RvBtn->AnalysisKey); });
        cells = node().findAll<GameDailyRewardItem>();
        // Day numbers follow the order of findAll: cells[0] is day 1. ChangeDaily indexes cells
        // the same way, so the cards must stand in day order.
        for (int number = 1; auto& cell : cells)
            if (auto day = GameData::AllDailyRewardDic.find(number++)) cell->Init(*day);
        if (GameData::CurFtueStep == TutorialStep::secondCard) Analytics::SendEvent("F_DailyReward_show");
    }

    void FreeReWardOnChlick() {
        Analytics::SendEvent("Main_Daily_login_ck");
        ChangeDaily(1);
    }
    ACTIONS(FreeReWardOnChlick);

    void ClosePopup() override {
        // Does nothing while ProcessRewardEffect holds handleBackEvent at false.
        if (!handleBackEvent) return;
        ZubPopupBase::ClosePopup();
        bool stillDue = !RewardClick && !wasToday(GameData::DailyLoginTime);
        if (GameManager::Instance) GameManager::Instance->Btn_Daily->show(stillDue);
    }

    void DestroyPopup() override {
        ZubPopupBase::DestroyPopup();
        if (GameData::CurDay > 0) Rewards::askForRating(levelToAskForRating);
    }

private:
    void ChangeDaily(int rate) {
        // The first claim wins, whether free or by video; a later call in this opening returns
        // here.
        if (std::exchange(RewardClick, true)) return;
        int today = GameData::CurDay % daysAWeek;
        const DailyRewardGld* day = GameData::AllDailyRewardDic.find(today + 1);
        if (!day || wasToday(GameData::DailyLoginTime)) return ClosePopup();
        // Date and count are stored before the effect starts, so a popup opened during the flight
        // would find today's claim made.
        GameData::DailyLoginTime = GameData::Today();
        // today was taken from the old count: with CurDay 9 it is 2, so day 3 is paid from
        // cells[2] and the count becomes 10.
        GameData::CurDay += 1;
        // The lines are built before the refresh below, so a new draw on the seventh day cannot
        // change what is paid.
        ProcessRewardEffect(drawnLines(*day), cells[today], rate);
        if (GameData::CurDay % daysAWeek == 0) GameData::RefreshDailyReward();
        Tasks::UpdateAchievementAc(GameAchievementType::LoginRewardCount);
    }

    // Takes lines and cell by value, as the coroutine runs on after ChangeDaily has returned.
    Routine ProcessRewardEffect(std::vector<RewardData> lines, Ref<GameDailyRewardItem> cell, int rate) {
        if (GameData::CurFtueStep == TutorialStep::secondCard)
            Analytics::SendEventByDic("F_DailyReward_ck", {{"Action", rate == 1 ? "Normal" : "Rv"}});
        handleBackEvent = scaleParent->takesInput = false;
        std::vector<vec2> starts;
        for (auto& line : cell->RewardHandlers) starts.push_back(ui::placeOf(&line->IconImage->node()));
        co_await gone(RewardSequence::grantFlying(lines, starts, {.rate = rate, .usedCars = true}));
        cell->RewardMask->show();
        cell->SetAsSelect(false);
        co_await seconds(0.2);
        // Has to be true again before ClosePopup, which otherwise returns at once.
        handleBackEvent = true;
        ClosePopup();
    }

    RefList<GameDailyRewardItem> cells;
    RaisedLayer topBar;
    bool RewardClick = false;  ///< a claim was made in this opening
};
COMPONENT(GameDailyReWardPopup);
}
