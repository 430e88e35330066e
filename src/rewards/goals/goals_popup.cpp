/*
 * Runs the popup with the login days and the goal lists, and the state of the main screen's key to
 * it. ChangeTab fills the chosen panel: the days are refreshed in place, while a goal list gets
 * its rows on the first visit and updates them later. A claim goes to Goals first; only if that
 * succeeds is it reported, shown by ProcessRewardEffect and followed by a refresh of cards and red
 * points. onFrame repeats the refresh of the open days and the red points once per second of game
 * time.
 */
#include "rewards/goals/goals_popup.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "framework/game/game_manager.h"
#include "rewards/reward_sequence.h"

COMPONENT(GameMixRewardPopup);

namespace {
/// On the main screen's key to the goals: shows that key from the second level on, and lights its red point.
class GoalsKey : public Component {
public:
    BIND(Node, RedPoint_Login);

    // GameMixRewardPopup::CheckTabRedPoint fires this event, so the key follows claims made in the
    // popup.
    void onCreate() override { Rewards::CheckRedPoint.add(this, &GoalsKey::CheckRedPoint); }
    void onFirstFrame() override { CheckRedPoint(); }

private:
    void CheckRedPoint() {
        node().show(Popularity::CarPopularityLevel() > 1);
        RedPoint_Login->show(Goals::hasAnyClaimable());
    }
};
COMPONENT(GoalsKey);

constexpr int levelToAskForRating = 2;

// Indexed by Goals::Kind, so the order must match it. The login entry has no row to create, as its
// cells already stand in the panel.
const struct {
    const char *label, *award, *row;  ///< the first two for analytics
} tabs[Goals::kinds] = {{"登录奖励", "登录_{0}", nullptr},
                        {"冲级奖励", "升级_{0}", "_Popup/GameMixRewardItem_LevelUp"},
                        {"卖车奖励", "卖车_{0}", "_Popup/GameMixRewardItem_Challenge"},
                        {"订单奖励", "订单_{0}", "_Popup/GameMixRewardItem_Order"}};

void reportClaim(int tab, int number) {
    Analytics::SendEventByDic("7_day_button_rewad", {{"award", formatText(tabs[tab].award, number)}});
}
}

void GameMixRewardPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    Analytics::SendEvent("7_day_button_show");
    for (auto& cell : node().findAll<GameLoginRewardItem>())
        cell->GetRewardAc.set(this, [this, cell] { claimDay(*cell); });
    // ForceOpenTab works for one opening and is put back to -1. A value of -1 is clamped to 0, the
    // first tab; CurTab itself starts at -1, so ChangeTab does not take this for a repeat.
    ChangeTab(std::clamp(std::exchange(ForceOpenTab, -1), 0, Goals::kinds - 1));
}

void GameMixRewardPopup::ClickChildBtn(std::string pName) {
    for (int tab = 0; tab < Goals::kinds; ++tab) {
        if (pName != formatText("Tab_{0}", tab)) continue;
        Analytics::SendEventByDic("7_day_button_tab", {{"tab", tabs[tab].label}});
        ChangeTab(tab);
    }
}

void GameMixRewardPopup::ChangeTab(int pTab) {
    // CurTab is set before the panel is filled, as showGoals reads it. Choosing the open tab again
    // stops here.
    if (std::exchange(CurTab, pTab) == pTab) return;
    Tabs->choose(pTab);
    if (pTab == Goals::login) showDays();
    else showGoals();
    for (int tab = 0; tab < Goals::kinds; ++tab) RewardPanels[tab]->show(tab == pTab);
}

void GameMixRewardPopup::onFrame() {
    if (LoginTimer > world().clocks.game) return;
    LoginTimer = world().clocks.game + 1;
    if (CurTab == Goals::login) showDays();
    CheckTabRedPoint();
}

void GameMixRewardPopup::showDays() {
    LoginTitleText->text = Goals::inLaterWeek() ? "popup_day7_tab_login_title_2" : "popup_day7_tab_login_title_1";
    for (auto& cell : RewardPanels[Goals::login]->findAll<GameLoginRewardItem>()) cell->UpdateState();
}

void GameMixRewardPopup::showGoals() {
    LevelText->with = std::to_string(Popularity::CarPopularityLevel());
    auto rows = listOf(CurTab).findAll<GameMixRewardItem>();
    for (auto& row : rows) row->UpdateState();
    // Rows that exist are only updated, and keep their order. A list that is still empty is built
    // below.
    if (!rows.empty()) return;
    for (auto& [id, goal] : Goals::table(CurTab)) {
        if (Goals::isHidden(goal)) continue;
        auto row = create<GameMixRewardItem>(tabs[CurTab].row, &listOf(CurTab));
        row->Init(goal);
        row->GetRewardAc.set(this, [this, row] { claimGoal(*row); });
    }
    UpdateItemList();
}

void GameMixRewardPopup::UpdateItemList() {
    auto rows = listOf(CurTab).findAll<GameMixRewardItem>();
    // false sorts before true: a due goal 7 gives (false, false, 7), a waiting goal 2 (true,
    // false, 2) and a done goal 1 (true, true, 1), so they stand 7, 2, 1. The row states must be
    // current first.
    std::ranges::sort(
        rows, {}, [](auto& row) { return std::tuple(!row->GetUi->shown(), row->FinishUi->shown(), row->SelfGld->Id); });
    for (size_t place = 0; place < rows.size(); ++place) rows[place]->node().setIndex(place);
}

void GameMixRewardPopup::CheckTabRedPoint() {
    for (int tab = 0; tab < Goals::kinds; ++tab) TabRedPoints[tab]->show(Goals::hasClaimable(tab));
    CheckRedPoint();
}

void GameMixRewardPopup::claimDay(const GameLoginRewardItem& cell) {
    const MixRewardGld* gift = Goals::claimDay();
    if (!gift) return;
    reportClaim(Goals::login, GameData::LoginDay + 1);
    ProcessRewardEffect(*gift, forLoginDay(), cell.iconPlaces());
    showDays();
    CheckTabRedPoint();
}

void GameMixRewardPopup::claimGoal(GameMixRewardItem& row) {
    const MixRewardGld& goal = *row.SelfGld;
    if (!Goals::claim(goal)) return;
    reportClaim(goal.Type, goal.TargetNum);
    ProcessRewardEffect(goal, forGoal(goal.Type), row.iconPlaces());
    // Comes before UpdateItemList, which sorts by the nodes that this shows and hides.
    row.UpdateState();
    CheckTabRedPoint();
    UpdateItemList();
}

// The arguments come by value because the coroutine outlives the call in claimDay or claimGoal,
// where iconPlaces() is a temporary.
Routine GameMixRewardPopup::ProcessRewardEffect(MixRewardGld goal, GrantOptions options, std::vector<vec2> iconPlaces) {
    handleBackEvent = scaleParent->takesInput = false;
    m_GetReward |= UseNewGainLogic;
    auto sequence = UseNewGainLogic ? RewardSequence::grant(goal.RewardList, options, goal)
                                    : RewardSequence::grantFlying(goal.RewardList, iconPlaces, options);
    co_await gone(sequence);
    co_await seconds(0.2);
    handleBackEvent = scaleParent->takesInput = true;
}

void GameMixRewardPopup::ClosePopup() {
    // Asks for the ad only after a claim with UseNewGainLogic, which alone sets m_GetReward, and
    // not while a reward sequence runs.
    if (handleBackEvent && m_GetReward) GameManager::TryShowPageAds(1, "七日登录弹窗关闭");
    ZubPopupBase::ClosePopup();
}

void GameMixRewardPopup::DestroyPopup() {
    ZubPopupBase::DestroyPopup();
    if (GameData::LoginDay > 0) Rewards::askForRating(levelToAskForRating);
}
