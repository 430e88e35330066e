#pragma once
#include "core/market/market_levels.h"
#include "framework/popups/popup.h"
#include "framework/widgets/operation_control.h"
#include "market/levels/level_card.h"
#include "market/levels/level_index.h"

/// The way into the market: a row of cards, one for each level, over a row of their numbers.
/// To open it on a certain card, write `lastSelectLevel` and `ScrollAtStart`, or call `showCar`.
class GameCurViewPopup : public ZubPopupBase, public MarketLevels {
public:
    BIND(Node, CurViewParent, LeftBtn, RightBtn);
    BIND(Text, TitleTxt);
    BIND(Strip, IndexScrollRect);
    BIND(GameOperationControl, OpePanel);
    SETTING(float, cardDistance, 590);  ///< from middle to middle

    RefList<GameCurViewItem> gameCurViewItems;
    RefList<GameCurIndexParentItem> curIndexParentItems;
    Ref<GameCurViewItem> CurViewItem;  ///< the chosen one
    bool IsMove = false;

    static inline Event<> ChangeIndexUIStateAc;  ///< the numbers take their colours anew
    static inline Event<> SelectIndexViewAc;     ///< `lastSelectLevel` was changed from outside

    void SelectIndex(int value);  ///< so many cards to the right; ignored while they move
    /// Takes the card's deposit and enters the market a moment later. Until then the popup neither closes nor moves.
    Routine SpendMoneyGotoMarket(Ref<GameCurViewItem> card);

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
    void ClosePopup() override;

private:
    void createCards();
    void InitUI(float AnimTime);
    void placeRow(float x);
    void showArt(bool releaseOthers);
    void OnDragEvent(int step, const Pointer& pointer);

    bool isGo = false;   ///< a deposit is paid, and the market about to open
    int lastMarket = 0;  ///< where they open again after a look at a king's card
};
