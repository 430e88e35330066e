#pragma once
#include "framework/popups/popup.h"
#include "garage/rent/slot_cell.h"

/// The rental: a town map on which the rented cars drive, and the list of slots that slides up over it.
class GameCarRentOutPopup : public ZubPopupBase {
public:
    BIND(Text, TextCarNum, TextBenifit);
    BIND(Node, MapUiRoot, RentItemParent, BackBtn);
    BIND(Widget, RentUiRoot);
    BIND_LIST(Node, RentListMoveBtns);   ///< up, down
    SETTING(float, loweredHeight, 430);  ///< of the list
    SETTING(float, raisedTop, 250);      ///< what the raised list leaves free of the screen
    RefList<GameCarRentOutItem> AllCarRentItem;

    void ProcessStart() override;
    void ProcessShowFinished() override;
    void ClickChildBtn(std::string pName) override;

private:
    Routine welcome();
    Tween slideList(bool up);
    void updateSummary();
};
