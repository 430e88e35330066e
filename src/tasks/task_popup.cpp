/*
 * Runs the task popup with its two tabs. SelectTab builds a page when it is first visited and
 * shows it; the achievements are built again when their rows no longer match what can be claimed.
 * CanClickRewardList holds the rows that were open for a claim at the last build and serves to
 * notice that. Closing tells the main screen to refresh its red point.
 */
#include "tasks/task_popup.h"
#include "core/analytics.h"
#include "core/events.h"
#include "core/game_data.h"
#include "framework/game/game_manager.h"
#include "tasks/task_lists.h"

COMPONENT(GameTaskSystemPopup);

void GameTaskSystemPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    Tabs->onChange.add(this, &GameTaskSystemPopup::SelectTab);
    SelectTab(tasksTab);
    // The shop, opened above, may have sold what an achievement counts.
    ZubEvents::ShowRewardEvent.add(this, [this](auto&, auto&) {
        // The rows are refreshed before the totals and the point above them.
        GameAchievementItem::RefreshStateAc();
        showAchievementState();
    });
    Tasks::UpdateDailyTaskTimeAc();
    showAchievementState();
    Analytics::SendEvent("Task_popup_show");
    GetReward = false;
}

void GameTaskSystemPopup::ClosePopup() {
    // A close that is refused must send no event and show no ad.
    if (!handleBackEvent) return;
    ZubPopupBase::ClosePopup();
    Tasks::UpdateTaskStateAc();
    Analytics::SendEvent("Task_popup_close");
    // ProcessStart clears the flag, so an ad is tried only if it was set while the popup was open.
    if (GetReward) GameManager::TryShowPageAds(3, "任务弹窗关闭");
}

void GameTaskSystemPopup::SelectTab(int index) {
    // Choosing the current tab again does nothing. The new index is stored before Tabs->choose, so
    // a change event raised by that call returns here too.
    if (std::exchange(m_CurTab, index) == index) return;
    TabIndex = index;
    Tabs->choose(index);
    if (index == tasksTab && !m_TaskInited) buildTasks();
    if (index == achievementsTab) {
        bool listsOneToClaim =
            std::ranges::any_of(CanClickRewardList, [](auto& item) { return Tasks::isOpenForClaim(*item->SelfGld); });
        // Stale means that something can be claimed or that the last build listed something. If a
        // listed row is still open the page is left alone, which keeps its scroll position; once
        // the listed ones are claimed, or a new one has opened, it is rebuilt in the right order.
        bool stale = Tasks::hasAchievementToClaim() || !CanClickRewardList.empty();
        if (!m_AchievementInited || (stale && !listsOneToClaim)) buildAchievements();
    }
    // Filled by now: the rows come in as those of any other page do.
    for (size_t page = 0; page < TabUiParents.size(); ++page) TabUiParents[page]->show(int(page) == index);
    showAchievementState();
}

void GameTaskSystemPopup::buildTasks() {
    m_TaskInited = true;
    // Items are created in table order, so an item's index in TaskItemList equals its row's index
    // in the table. The placing below depends on this.
    for (const GameTaskGLD& task : GameData::AllGameTaskList)
        TaskItemList.push_back(GameTaskItem::Create(&ItemParents[tasksTab]->node(), task));
    size_t place = 0;
    for (const GameTaskGLD* task : TaskLists::tasksInOrder())
        TaskItemList[size_t(task - GameData::AllGameTaskList.data())]->node().setIndex(place++);
    groupItem->InitUIState();
}

void GameTaskSystemPopup::buildAchievements() {
    m_AchievementInited = true;
    Ref<Scroll> list = ItemParents[achievementsTab];
    list->node().destroyChildren();
    list->scrollTo(0);
    // The entries refer to rows that were just destroyed, so the list is emptied along with them.
    CanClickRewardList.clear();
    for (const GameAchievementGLD* row : TaskLists::achievementsInOrder()) {
        auto item = GameAchievementItem::Create(&list->node(), *row);
        if (Tasks::isOpenForClaim(*row)) CanClickRewardList.push_back(item);
    }
}

void GameTaskSystemPopup::showAchievementState() {
    AchiTaskPoint->show(Tasks::hasAchievementToClaim());
    int reached = TaskLists::achievementsReached(), all = int(GameData::AllGameAchievementGLDList.size());
    AchievementPreagressText->text = formatText("{0} / {1}", reached, all);
    // 7 of 20 fills 0.35 of the bar; an empty table gives 0 instead of a division by zero.
    AchievementProgress->fill = float(reached) / float(std::max(all, 1));
}
