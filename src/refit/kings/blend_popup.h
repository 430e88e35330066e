#pragma once
#include "core/cars/king_blend.h"
#include "framework/popups/popup.h"
#include "refit/kings/blend_cells.h"
#include "refit/kings/coronation.h"
#include "rewards/celebration.h"

/// One king car on its turntable, and below it the way to get it: a blend of cars, a price, or a goal.
/// The opener leaves the row in `KingCars::toBlend`.
class GameCarKingBlendPopup : public ZubPopupBase, public KingCars {
public:
    static inline ClassWide<int> SelectIndex;  ///< the slot for which a car is being chosen
    static inline Event<CarPtr> SelectCarItemAc;
    static inline Event<int> RemoverCarItemAc;
    static inline Event<int, const std::string&> OpenCarListUIAc;  ///< the slot and its car type

    BIND(CarShowcase, Showcase);
    BIND(Coronation, Crowning);
    BIND(Celebration, CompletionEffect);
    BIND(Widget, Bg, Halo, Lower, FixBtn);
    BIND(Node, UnlockShowUI, LockTipUI, CarFixUI, CarItemUI, CarBuyUI);
    BIND(Node, Banner, CarFixParent, CarFixParent2, CarItemParent, WatchBtn, BuyBtn, CloseBtn);
    BIND(Node, Turntable, FixEffict, Glory, FiveStar, FlyToPos);
    BIND(Text, CarName, KingDesText, UnLockDes, BlendUsedMoney, CarBuyText, BlendText, KingCountText);
    BIND(Image, LevelIcon);
    const CarKingGld* CarType = nullptr;
    CarPtr SelfCarData;  ///< becomes the player's when he gets it
    RefList<CarFixSpaceItem> AllFixSpaceItem;
    bool InEffect = false;  ///< the celebration runs; the popup cannot be closed meanwhile

    void SetCarBlendCarSpace(CarPtr carData);  ///< into the slot `SelectIndex`
    Routine TryToFix(bool pCheckMoney);

    void ProcessAwake() override;
    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
    bool ProcessBackKeyEvent() override;
    void ClosePopup() override;

private:
    void InitUI();
    void showPanel(Node* panel);
    void showLock(const std::string& text, const std::string& with = "");
    void showBlend();
    void UpdateBlendNumText();
    void SelectCarItemUI(int index, const std::string& carType);
    void RemoveCarItemUI(int index);
    void buy();
    Routine ShowFixEffict();
    void FixUpdateUI();
    void lookAgain();

    std::optional<KingBlend> blend;  ///< while the row can be blended
    Routine fixing;
};
