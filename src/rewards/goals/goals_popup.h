#pragma once
#include "core/rewards/goals.h"
#include "core/rewards/rewards.h"
#include "framework/popups/popup.h"
#include "rewards/goals/goal_items.h"

/// The seven days and the three lists of goals. Its tabs are numbered as `Goals::Kind`.
class GameMixRewardPopup : public ZubPopupBase, public Rewards {
public:
    BIND(Choice, Tabs);
    BIND_LIST(Node, RewardPanels);
    BIND_LIST(Node, TabRedPoints);
    BIND(Text, LoginTitleText, LevelText);
    SETTING(bool, UseNewGainLogic, true);  ///< a popup for each line; false: the lines fly off
    int CurTab = -1;

    void ChangeTab(int pTab);

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
    void ClosePopup() override;
    void DestroyPopup() override;
    void onFrame() override;

private:
    Node& listOf(int tab) const { return RewardPanels[tab]->findBelow<Scroll>()->node(); }
    void showDays();
    void showGoals();
    void UpdateItemList();
    void CheckTabRedPoint();
    void claimDay(const GameLoginRewardItem& cell);
    void claimGoal(GameMixRewardItem& row);
    Routine ProcessRewardEffect(MixRewardGld goal, GrantOptions options, std::vector<vec2> iconPlaces);

    bool m_GetReward = false;  ///< something was claimed in this opening
    double LoginTimer = 0;     ///< game time of the next refresh
};
