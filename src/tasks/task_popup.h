#pragma once
#include "framework/popups/popup.h"
#include "tasks/task_rows.h"

/// Today's tasks with their bonus, and the achievements. Each page is built when it is first shown.
class GameTaskSystemPopup : public ZubPopupBase {
public:
    enum Tab { tasksTab, achievementsTab };
    static inline ClassWide<int> TabIndex;
    static inline ClassWide<bool> GetReward;  ///< something was claimed since it opened
    RefList<GameTaskItem> TaskItemList;       ///< in the order of the sheet

    void SelectTab(int index);
    void showAchievementState();  ///< the tab's dot and the bar
    void ProcessStart() override;
    void ClosePopup() override;

private:
    void buildTasks();
    void buildAchievements();

    BIND(Choice, Tabs);
    BIND_LIST(Node, TabUiParents);
    BIND_LIST(Scroll, ItemParents);
    BIND(GameTaskDailyGroupItem, groupItem);
    BIND(Node, AchiTaskPoint);
    BIND(Widget, AchievementProgress);
    BIND(Text, AchievementPreagressText);
    RefList<GameAchievementItem> CanClickRewardList;  ///< those that could be claimed when the page was built
    int m_CurTab = -1;
    bool m_TaskInited = false, m_AchievementInited = false;
};
