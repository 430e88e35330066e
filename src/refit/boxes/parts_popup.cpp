/*
 * Offers boxes for gems or a video and shows the owned parts on a shelf. Choosing a tab rebuilds
 * the category cells and raises LotteryRefitSelectCateAc; that one event both marks the chosen
 * category and rebuilds the shelf for its group. RefitRefreshItemAc redraws the shelf after
 * amounts have changed. Select mode puts ticks on the shelf cells, and the ticked parts go to
 * GameDissolveAllTipsPopup.
 */
#include "refit/boxes/parts_popup.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/zub_keys.h"
#include "framework/ads/video_button.h"
#include "framework/currency/payment.h"
#include "framework/widgets/tip_message.h"
#include "refit/boxes/box_opening.h"
#include "refit/boxes/dissolve_popups.h"
#include "refit/rules/parts_boxes.h"
#include "refit/screen/cells.h"

COMPONENT(GameLotteryPopup);

namespace {
/// A box on offer, for coins or for a video.
class GameLotteryBoxItem : public Component {
public:
    BIND(Widget, BgImage);
    BIND(Image, BoxIcon);
    BIND(Text, TitileTxt, SpendNum, RewardCountTxt);
    BIND(Node, GemBtn, HeigherTip);
    BIND(ZubAdsBtnRv, BtnRv);

    void Init(const GameLotteryType& row) {
        SelfType = row;
        bool paid = row.type == ZubKeys::GemKey;
        BgImage->look = paid ? "crate.gem" : "crate";
        BoxIcon->sprite = boxPicture(row);
        TitileTxt->text = paid ? "ui_box_gem" : "ui_box_free";
        SpendNum->text = std::to_string(row.Num);
        RewardCountTxt->text = formatText("x {0}", row.RewardCount);
        HeigherTip->show(paid);
        GemBtn->show(paid);
        BtnRv->node().show(!paid);
        BtnRv->offer("Lottery_Box_rv", "内容_RV普通宝箱", this, [this] { GetReward(); });
    }

    void ClickChildBtn(std::string name) {
        constexpr float countDelay = 1;
        if (name != "LotteryBtn") return;
        // No result of spend is looked at here, so the balance has to be checked before it; too
        // few gems end in a tip, with no box opened.
        if (ZubKeys::GetCurrency(ZubKeys::GemKey) < float(SelfType.Num))
            return ZubTipMessage::Show(ZubKeys::GetNotEnoughKey(ZubKeys::GemKey), ZubKeys::GemKey);
        spend(ZubKeys::GemKey, SelfType.Num, Money::unreported, nullptr, countDelay);
        GetReward();
    }
    ACTIONS(ClickChildBtn);

private:
    void GetReward() {
        auto opening = ZubDialogManager::CreatePopup<GameLotteryRewardPopup>("_Popup/GameLotteryRewardPopup");
        opening->box = SelfType;
        opening->RewardDatas = PartsBoxes::GetReward(SelfType);
    }

    GameLotteryType SelfType;
};
COMPONENT(GameLotteryBoxItem);

/// Shows one group on the shelf, or all of the tab.
class GameLotteryRefitUiCategory : public ZubCommButtonView {
public:
    BIND(Widget, ImageBg);
    BIND(Image, ImageIcon);
    BIND(Text, TextName);

    void Init(int group) {
        SelfGroup = group;
        bool all = group == GameLotteryPopup::allGroups;
        node().name = all ? "Group_All" : "Group_" + nameOf(PartType(group));
        TextName->node().show(all);
        ImageIcon->sprite = all ? "" : categoryIcon(PartType(group));
        // Must listen before CreateRefitTypeUI raises the event at its end, or the cell for all
        // groups would not be marked at first.
        ZubEvents::LotteryRefitSelectCateAc.add(this, &GameLotteryRefitUiCategory::OnSelectCateEvent);
    }

    void OnBtnClickEvent() override {
        // IsSelect is left to the event, so the cell chosen before hears of the change too. A tap
        // on the chosen cell does nothing, which spares a rebuild that would drop the ticks.
        if (!IsSelect) ZubEvents::LotteryRefitSelectCateAc(SelfGroup);
    }

private:
    void OnSelectCateEvent(int group) {
        IsSelect = group == SelfGroup;
        showChosenCategory(ImageBg, ImageIcon, IsSelect);
    }

    int SelfGroup = GameLotteryPopup::allGroups;
    bool IsSelect = false;
};
COMPONENT(GameLotteryRefitUiCategory);
}

void GameLotteryPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    GradeTxt->with = PartsBoxes::bestGrade();
    PoplarityTxt->text = std::to_string(Popularity::CarPopularityLevel());
    ZubEvents::LotteryRefitSelectCateAc.add(this, &GameLotteryPopup::CreateGameLotteryUiItem);
    ZubEvents::RefitRefreshItemAc.add(this, &GameLotteryPopup::lookAgain);
    // CurTab starts at -1, so this call does build the categories and, through the event, the
    // shelf; it needs the two listeners above.
    ChangeTab(0);
    for (const GameLotteryType& row : GameData::AllGameLotteryTypeList)
        create<GameLotteryBoxItem>("_Popup/GameLotteryBoxItem", BoxParent)->Init(row);
}

void GameLotteryPopup::ClickChildBtn(std::string pName) {
    if (pName == "BtnOutlook") ChangeTab(0);
    else if (pName == "BtnPro") ChangeTab(1);
    else if (pName == "SelectBtn") SetBtnState(selecting);
    else if (pName == "CancelBtn") SetBtnState(browsing);
    else if (pName == "SplitBtn") meltTicked();
}

void GameLotteryPopup::ChangeTab(int index) {
    // The exchange stores the new tab before CreateRefitTypeUI reads it through groupsOfTab. Going
    // from 0 to 1 rebuilds; 1 to 1 does nothing.
    if (std::exchange(CurTab, index) != index) CreateRefitTypeUI();
}

std::vector<PartType> GameLotteryPopup::groupsOfTab() const {
    return PartsBoxes::groupsOf(CurTab == 0 ? ZubKeys::RefitTabOutlook : ZubKeys::RefitTabProp);
}

void GameLotteryPopup::CreateRefitTypeUI() {
    auto addCell = [this](int group) {
        create<GameLotteryRefitUiCategory>("_Popup/GameLotteryRefitUiCategory", CategoryUiParent)->Init(group);
    };
    CategoryUiParent->destroyChildren();
    addCell(allGroups);
    for (PartType group : groupsOfTab()) addCell(int(group));
    // Needed here because both tabs open on allGroups: with NowGroup unchanged,
    // CreateGameLotteryUiItem would keep the old scroll position.
    Shelf->scrollTo(0);
    ZubEvents::LotteryRefitSelectCateAc(allGroups);
}

std::vector<PartPtr> GameLotteryPopup::partsIn(int group) const {
    std::vector<PartPtr> parts;
    // allGroups stands for the groups of the open tab; another value is taken as a single
    // PartType.
    for (PartType each : group == allGroups ? groupsOfTab() : std::vector{PartType(group)})
        for (const PartPtr& part : PartsBoxes::ownedIn(each)) parts.push_back(part);
    return parts;
}

/// The shop, opened above, may have sold parts that the shelf lacks.
void GameLotteryPopup::lookAgain() {
    // A differing number of parts rebuilds the shelf and ends select mode; an equal number keeps
    // the cells with their ticks and just renews their faces.
    if (partsIn(NowGroup).size() != GameLotteryUiItems.size()) CreateGameLotteryUiItem(NowGroup);
    for (auto& cell : GameLotteryUiItems) cell->Face->show(*cell->SelfData);
}

void GameLotteryPopup::CreateGameLotteryUiItem(int group) {
    // Rebuilding the same group, as after melting a last copy, keeps the player's place on the
    // shelf.
    if (group != NowGroup) Shelf->scrollTo(0);
    NowGroup = group;
    CategoryTypeUIParent->destroyChildren();
    GameLotteryUiItems.clear();
    for (const PartPtr& part : partsIn(group))
        GameLotteryUiItems.push_back(GameLotteryUiItem::Create(part, CategoryTypeUIParent));
    EmptyShelf->show(GameLotteryUiItems.empty());
    // Comes last, since it reads whether the shelf is empty and resets the new cells.
    SetBtnState(browsing);
}

void GameLotteryPopup::SetBtnState(Mode mode) {
    BtnsState[browsing]->show(mode == browsing && !GameLotteryUiItems.empty());
    BtnsState[selecting]->show(mode == selecting);
    for (auto& cell : GameLotteryUiItems) cell->SetSelectState(mode == selecting);
}

void GameLotteryPopup::meltTicked() {
    std::vector<PartPtr> ticked;
    for (auto& cell : GameLotteryUiItems)
        if (cell->IsSelect) ticked.push_back(cell->SelfData);
    if (ticked.empty()) return ZubTipMessage::Show("ui_parts_tick_first");
    ZubDialogManager::CreatePopup<GameDissolveAllTipsPopup>("_Popup/GameDissolveAllTipsPopup")->PartDatas = ticked;
    // The ticked parts are already listed in PartDatas; leaving select mode clears the ticks.
    SetBtnState(browsing);
}
