#pragma once
#include "core/cars/king_cars.h"
#include "framework/popups/popup.h"

class GameCarKingBlendPopup;

/// A king car of the list: obtained, within reach, or what stands in its way.
class GameCarKingItem : public Component, public KingCars {
public:
    BIND(Image, CarIcon, LevelIcon);
    BIND(Widget, BgImage, Tile);
    BIND(Text, CarNameTxt, LockConditionText, LockTypeTxt, ProgressText, FixText);
    BIND(Node, LockTip, Obtained, WatchBtn, FixBtn);
    SETTING(std::vector<std::string>, BGSpirte);  ///< looks: locked, within reach, obtained
    const CarKingGld* SelfCarType = nullptr;

    static Ref<GameCarKingItem> Create(Node* tParent, const CarKingGld& CarType);
    void UpdateUIState(bool Fix);  ///< true: it was obtained just now
    Ref<GameCarKingBlendPopup> OpenCarKingFixPopup();
    void ClickBtn(std::string pName);
    ACTIONS(ClickBtn);

private:
    void InitUI(const CarKingGld& king);
    void UpdateProgress(const std::string& pCarId);
    void showObtained(bool justNow);
    void showWayToGet();
    void showCondition(const std::string& text, const std::string& with = "");
    void offer();
};

/// The collection of king cars.
class GameCarKingListPopup : public ZubPopupBase, public KingCars {
public:
    static inline Event<> CloseAc;
    static inline Event<> UpLevelAc;  ///< it counts the obtained ones anew

    BIND(Node, ItemParent);
    BIND(Text, LockCarKingNumText);
    std::map<std::string, Ref<GameCarKingItem>> AllCarKingItem;  ///< by `CarKingGld::Key`

    void ProcessStart() override;

private:
    void openAtWantedKing();
    void UpdateLockNum();
    void UpdateUiItem(const CarKingGld& carKingGld);
    Routine stampWhenInSight(Ref<GameCarKingItem> item);
    void OnShowCarKingNum(bool show);
};

/// Closes whatever shows king cars and enters the viewer, whose way back leads to the list.
void watchKingCar(CarPtr car);
