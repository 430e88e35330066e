#pragma once
#include "framework/popups/popup.h"
#include "refit/boxes/part_cells.h"

/// The parts shop: the boxes, and below them the shelf of owned parts by tab and group.
class GameLotteryPopup : public ZubPopupBase {
public:
    static constexpr int allGroups = -1;
    static inline ClassWide<int> NowGroup{allGroups};

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;

private:
    enum Mode { browsing, selecting };  ///< indices of `BtnsState`

    void ChangeTab(int index);
    void CreateRefitTypeUI();
    void CreateGameLotteryUiItem(int group);
    void lookAgain();
    void SetBtnState(Mode mode);
    void meltTicked();
    std::vector<PartType> groupsOfTab() const;
    std::vector<PartPtr> partsIn(int group) const;

    BIND(Node, BoxParent, CategoryUiParent, CategoryTypeUIParent, EmptyShelf);
    BIND(Scroll, Shelf);
    BIND(Text, PoplarityTxt, GradeTxt);
    BIND_LIST(Node, BtnsState);
    RefList<GameLotteryUiItem> GameLotteryUiItems;
    int CurTab = -1;  ///< 0 looks, 1 performance
};
