#pragma once
#include "framework/popups/popup.h"
#include "framework/widgets/operation_control.h"
#include "framework/widgets/ui_layer.h"
#include "repair/picker/picker_cells.h"

/// A sheet of the owned cars: a strip of those to repair, a strip of those to refit, or pulled up as a list of all.
/// Choosing a car changes only the sheet's own view.
class GameAllCarsPopup : public ZubPopupBase {
public:
    enum View { fullList, repairStrip, refitStrip };
    static inline Ref<GameAllCarsPopup> Instance;
    static inline ClassWide<int> ShowState{fullList}, RecordState{repairStrip};  ///< now; the strip to go back to
    static inline Event<> CarItemSelectAc;                                       ///< `GameData::CurCar` is another
    static inline Event<> GameCarsPopuoCloseAc;  ///< a car's details have sent it elsewhere
    Event<bool> UsedCarAc;
    bool IsSelectCar = false;

    void SetCurState(int pState, bool pInitPos);
    void ProcessMoveTop(bool pTrue, bool pForceChange);
    void SelectGameCarList(const std::string& Type);  ///< "All", or the letter of a class
    void OnDragEvent(int step, const Pointer& pointer);
    void ClosePopEvent();    ///< closes it as "a car was taken"
    void ForceUpdateIcon();  ///< of the current car
    void ProcessHidePop();
    void StatisticMoveAnim(const GameAllCarsGroup& group);  ///< scrolls to it

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
    bool ProcessBackKeyEvent() override;
    void ClosePopup() override;

private:
    enum EmptyTip { noTip, noCars, noneToRepair, noneToRefit };

    void ForceUpdateCarItems();
    void UpdateUI();
    void switchStrip(View strip);
    Tween resizeSheet(bool up, float time);
    bool stripIsEmpty() const;
    void CheckTipState();
    Routine ShowEmptyTip();
    void ForceHideTip();

    BIND(Widget, Sheet, StaticBg);
    BIND(GameOperationControl, ScrollOpeCtrl);
    BIND(Scroll, GroupRoot);
    BIND(Choice, FilterUiRoot);
    BIND(Node, StripTabs, MoveTopRect, TopEmptyTipBtn, RoleUi, DialogUiRoot, HandTip);
    BIND_LIST(Widget, TabImages);  ///< of the refit strip, of the repair strip
    BIND(Text, CarBarnTxt, TopEmptyTipText);
    SETTING(float, stripHeight, 420);
    SETTING(float, stripAboveDock, 210);
    RefList<GameAllCarsGroup> AllCarGroups;  ///< to repair, to refit
    RaisedLayer topBar;
    Routine tipRoutine;
    EmptyTip EmptyTipType = noTip;
    bool OnTop = false, m_InAnim = false;
    float lastRise = 0;  ///< of the finger that drags
};
