/*
 * Fills the rows of the daily tasks, of their common bonus and of the achievements, and turns each
 * claim into pay, a report and a new saved state. A row is first filled from its saved state, and
 * `showKeys` then decides which keys can be tapped at all. Daily claims go through `advance`,
 * which compares the state on show with the saved one; achievements test the saved state itself.
 * After a last claim a task or an achievement waits `untilRowMoves` seconds and glides to the end
 * of its list, and an achievement then has the others look whether they have been earned.
 */
#include "tasks/task_rows.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "tasks/task_lists.h"
#include "tasks/task_popup.h"

COMPONENT(GameTaskItem);
COMPONENT(GameTaskDailyGroupItem);
COMPONENT(GameAchievementItem);

namespace {
constexpr const char *placeOfExtra = "内容_RV任务领取", *placeOfDouble = "内容_RV任务双倍领取";

// A type that is missing here gets "_Hud/key_tasks" in `GameTaskItem::InitUI`, so a new kind of
// task still has a picture.
const OrderedMap<GameTaskType, std::string> taskPictures{{GameTaskType::BuyCarCount, "cars/ico_1012000"},
                                                         {GameTaskType::SellCarCount, "Icons/ico_money_daily_02"},
                                                         {GameTaskType::RepairCarCount, "_RepairIcon/ico_Water_L"},
                                                         {GameTaskType::OderMsgCount, "_Hud/key_chat"},
                                                         {GameTaskType::ClickEarningCount, "_Hud/key_showroom"},
                                                         {GameTaskType::OpenBoxCount, "Icons/ico_box_daily"},
                                                         {GameTaskType::RefitCarCount, "_RepairIcon/ico_Scratch_L"},
                                                         {GameTaskType::CompetitionCount, "_Hud/key_race"}};

std::string brief(int number) { return ZubKeys::GetStringStr(float(number)); }
std::string wayOf(bool forVideo) { return forVideo ? "RV" : "General"; }

std::string rewardIcon(const std::string& currency) {
    return currency == ZubKeys::GoldKey ? "Icons/ico_money_daily_01" : ZubKeys::GetCurrencyIcon(ZubKeys::GemKey);
}

// Both flags are set even for an amount of 0; only the payment is left out then, as for a bonus
// without gems.
void pay(const std::string& currency, int amount, const std::string& reason, const Text* from) {
    GameTaskSystemPopup::GetReward = true;
    Tasks::lessonShown = 1;  // whoever has found a reward needs no lesson on where they are
    if (amount > 0) payWithIcons(currency, amount, reason, &from->node());
}
}

void reportTaskClaim(const std::string& kind, const std::string& id, bool forVideo, int money, int popularity) {
    Analytics::SendEventByDic("Task_tab_tap", {{"Task_type", kind},
                                               {"TaskId", id},
                                               {"Get_type", wayOf(forVideo)},
                                               {"Money_num", brief(money)},
                                               {"EXP_num", brief(popularity)}});
}

void TaskRow::showProgress(int progress, int need) {
    // The cast comes before the division, or 3 of 5 would give 0 and not 0.6. A need of 0 counts
    // as a full bar and is never divided by.
    FilledImg->fill = need > 0 ? std::clamp(float(progress) / float(need), 0.f, 1.f) : 1;
    FilledImg->look = progress >= need ? "bar.green" : "bar.yellow";
    // Progress may run past the need: 7 of 5 reads "5 / 5". The need must not be negative, because
    // `std::clamp` wants its lower bound to be no greater than the upper.
    ProgressTxt->text = formatText("{0} / {1}", brief(std::clamp(progress, 0, need)), brief(need));
}

// Keeps what the row shows for `advance` to compare with, so every change of the keys has to come
// through here. A state without a look of its own leaves the ground as it was.
void TaskRow::showKeys(int state) {
    shownState = state;
    GoBtn->show(state == Tasks::running);
    GetBtn->show(state == Tasks::claimable);
    Btnx2Rv->node().show(state == Tasks::claimable);
    BtnRv->node().show(state == Tasks::claimed);
    FinishBtn->show(state >= Tasks::finished);
    if (size_t(state) < stateLooks.size()) Ground->look = stateLooks[size_t(state)];
}

/// A list that was opened first thing on a new day shows yesterday's rows. They pay, but must not use up today's.
bool TaskRow::advance(const Saved<int>& stored, Tasks::State next) {
    // Bars a second claim of the same step: once the row shows `claimed`, another tap finds it
    // that far and pays nothing. It does not ask whether the task was done; the keys do that, as
    // they are shown only in their own state.
    if (shownState >= next) return false;
    // Has to come before `showKeys`, which overwrites `shownState`. If the row shows `claimable`
    // while the saved state is back at `running`, the two differ: the claim pays, and today's
    // state stays as it is.
    if (stored == shownState) stored = next;
    showKeys(next);
    return true;
}

// Notes where all rows stand, changes the order, then puts each row back at its old place and lets
// it slide into its new one. That way the rows that make room move as smoothly as the one that was
// claimed.
void TaskRow::glideTo(size_t place) {
    constexpr float glideTime = 0.45f;
    if (!node().parent()) return;  // its list was built anew in this frame
    auto rows = node().parent()->children();
    std::vector<vec2> before;
    for (Node* row : rows) before.push_back(ui::placeOf(row));
    node().setIndex(place);
    // The new places must be worked out before the rows are set back to their old ones. `rows`
    // keeps the order from before the move, so `before[row]` still belongs to `rows[row]`.
    ui::layout();
    for (size_t row = 0; row < rows.size(); ++row) {
        // A second claim within 0.45 seconds meets rows that are still gliding; the old tween
        // would pull against the new one. A fade that is cut short here would leave its row half
        // transparent, hence the full alpha below.
        cancelTweens(rows[row]);
        Widget::of(*rows[row])->alpha = 1;
        ui::setPlace(rows[row], before[row]);
        moveTo(rows[row], vec3(0), glideTime, Ease::quadInOut);
    }
}

Ref<GameTaskItem> GameTaskItem::Create(Node* parent, const GameTaskGLD& row) {
    auto item = create<GameTaskItem>("_Popup/GameTaskItem", parent);
    item->InitUI(row);
    return item;
}

// Keeps only a pointer to the table's row, which therefore has to outlive this item.
void GameTaskItem::InitUI(const GameTaskGLD& row) {
    SelfTaskGld = &row;
    std::string id = std::to_string(row.Id);
    node().name = "Task_" + id;
    int progress = TaskLists::progressOf(row);
    showProgress(progress, row.NeedCount);
    DesTxt->text = row.GetNameKey();
    Picture->sprite = taskPictures.valueOr(row.Type, "_Hud/key_tasks");
    RewardGemTxt->text = brief(row.RewardGemNum);
    RewardPopTxt->text = brief(row.RewardPopNum);
    GemIcon->sprite = DoubledIcon->sprite = rewardIcon(row.RewardType);
    // Must run before `SetBtnState`, which takes the keys from the saved state.
    TaskLists::repairState(row.State(), progress, row.NeedCount);
    SetBtnState();
    // Twice the pay leads to `claimed`, just as the plain key does, so the extra video is still to
    // be had. With a reward of 10, the plain key pays 10 or this one 20, and `BtnRv` then adds 10
    // more.
    Btnx2Rv->offer("DailyTask_rv_x2_" + id, placeOfDouble, this, [this] { claim(Tasks::claimed, 2, true); });
    BtnRv->offer("DailyTask_rv_" + id, placeOfExtra, this, [this] {
        claim(Tasks::finished, 1, true);
        // Only the extra video ends the row for the day, so only it sends the row to the end;
        // after the first claim it stays where the player is looking.
        after(untilRowMoves, [this] { glideToEnd(); });
    });
}

void GameTaskItem::ClickBtn(std::string name) {
    if (name == "GetBtn") claim(Tasks::claimed, 1, false);
}

void GameTaskItem::claim(Tasks::State next, int rate, bool forVideo) {
    const GameTaskGLD& task = *SelfTaskGld;
    if (!advance(task.State(), next)) return;
    pay(task.RewardType, rate * task.RewardGemNum, "每日任务", RewardGemTxt);
    // The rate is left out on purpose of the key's icon: a doubled claim of 10 gems and 3
    // popularity pays 20 and 3.
    pay(ZubKeys::PopKey, task.RewardPopNum, Money::unreported, RewardPopTxt);
    reportTaskClaim("daily", std::to_string(task.Id), forVideo, task.RewardGemNum, task.RewardPopNum);
}

void GameTaskDailyGroupItem::onCreate() {
    Popularity::UpdateCurPopularityLevelAc.add(this, [this](auto&, double) { showPay(); });
}

/// It grows with the level, which a task above may raise.
void GameTaskDailyGroupItem::showPay() { RewardNumTxt->text = "+" + brief(TaskLists::bonusGold()); }

void GameTaskDailyGroupItem::InitUIState() {
    showPay();
    RewardText_Gem->text = "+" + brief(TaskLists::bonusGems());
    RewardText_Gem->node().parent()->show(TaskLists::bonusGems() > 0);
    DoubledIcon->sprite = rewardIcon(ZubKeys::GoldKey);
    DoubledIcon->node().show(TaskLists::bonusGems() == 0);  // it doubles all that this row pays
    // May change the group's state, so it has to come before `showKeys` reads that state below.
    TaskLists::openBonusIfEarned();
    showProgress(TaskLists::tasksReached(), int(GameData::AllGameTaskList.size()));
    showKeys(Tasks::DailyTaskGroupState);
    // Unlike a single task, the doubled bonus goes straight to `finished` and leaves no extra
    // video. For 100 gold both ways end at 200: doubled at once, or 100 from the plain key and 100
    // from `BtnRv`.
    Btnx2Rv->offer("DailyTaskGroup_rv_x2", placeOfDouble, this, [this] { claim(Tasks::finished, 2, true); });
    BtnRv->offer("DailyTaskGroup_rv_", placeOfExtra, this, [this] { claim(Tasks::finished, 1, true); });
}

void GameTaskDailyGroupItem::ClickBtn(std::string name) {
    if (name == "GetBtn") claim(Tasks::claimed, 1, false);
}

void GameTaskDailyGroupItem::claim(Tasks::State next, int rate, bool forVideo) {
    if (!advance(Tasks::DailyTaskGroupState, next)) return;
    int gold = rate * TaskLists::bonusGold(), gems = rate * TaskLists::bonusGems();
    if (gems > 0)
        Analytics::SendEventByDic("Coin_get", {{"position", "每日任务全部完成"}, {"number", std::to_string(gems)}});
    pay(ZubKeys::GemKey, gems, "每日任务All", RewardText_Gem);
    Analytics::SendEventByDic("Task_daily_all",
                              {{"Get_type", wayOf(forVideo)}, {"Money_num", brief(gold)}, {"EXP_num", "0"}});
    pay(ZubKeys::GoldKey, gold, "每日任务All", RewardNumTxt);
}

Ref<GameAchievementItem> GameAchievementItem::Create(Node* parent, const GameAchievementGLD& row) {
    auto item = create<GameAchievementItem>("_Popup/GameAchievementItem", parent);
    item->InitUI(row);
    return item;
}

void GameAchievementItem::InitUI(const GameAchievementGLD& row) {
    SelfGld = &row;
    node().name = "Achievement_" + std::to_string(row.Id);
    TitleTxt->text = row.GetNameKey();
    DesTxt->text = row.GetDesKey();
    TitleNumTxt->text = brief(row.NeedCount);
    RewardNumTxt->text = brief(row.RewardNum);
    RewardIcon->sprite = DoubledIcon->sprite = rewardIcon(row.RewardType);
    Medal->sprite = "achievement/ico_achieve_" + std::to_string(row.GroupID);
    SetBtnState();
    Btnx2Rv->offer("Achievement_rv_" + std::to_string(row.Id), "内容_RV成就领取", this, [this] { ProcessReward(2); });
    // Only rows that are still running, told by their `GoBtn`, look at their progress again. Each
    // one that has become claimable goes to the top, so if there are several, the last to be
    // called ends up first.
    RefreshStateAc.add(this, [this] {
        if (!GoBtn->shown()) return;
        SetBtnState();
        if (SelfGld->State() == Tasks::claimable) glideTo(0);
    });
}

void GameAchievementItem::SetBtnState() {
    int progress = Tasks::GetAchievementNum(SelfGld->Type);
    showProgress(progress, SelfGld->NeedCount);
    TaskLists::repairState(SelfGld->State(), progress, SelfGld->NeedCount);
    // `claimed` would bring up `BtnRv`, for which an achievement has no offer; shown as
    // `finished`, it gets the closing key instead. The saved state remains `claimed`.
    showKeys(SelfGld->State() == Tasks::claimed ? Tasks::finished : SelfGld->State().get());  // no extra video here
}

void GameAchievementItem::ClickBtn(std::string name) {
    if (name == "GetBtn") ProcessReward(1);
}

void GameAchievementItem::ProcessReward(int rate) {
    // The saved state is the guard here, so a tap and a video cannot both pay: whichever comes
    // second finds `claimed`.
    if (SelfGld->State() != Tasks::claimable) return;
    pay(SelfGld->RewardType, rate * SelfGld->RewardNum, "成就任务", RewardNumTxt);
    reportTaskClaim("achievement", std::to_string(SelfGld->Id), false, SelfGld->RewardNum, 0);
    SelfGld->State() = Tasks::claimed;
    SetBtnState();
    // The state is saved by now, so the popup's dot and bar can take this claim into account.
    if (auto popup = node().findAbove<GameTaskSystemPopup>()) popup->showAchievementState();
    after(untilRowMoves, [this] {
        glideToEnd();
        // Comes after this row's own move, so that newly earned rows rise to the top of the order
        // it leaves behind. This row no longer shows `GoBtn` and ignores the call.
        RefreshStateAc();
    });
}
