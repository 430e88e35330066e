#pragma once
#include "core/cars/part_data.h"
#include "framework/ads/video_button.h"
#include "framework/popups/popup.h"

/// One copy of a part for a video.
class GameRefitBuyPopup : public ZubPopupBase {
public:
    PartPtr SelfData;
    Event<int> BuyResultAc;  ///< 1: the copy is on the shelf

    void ProcessStart() override;

private:
    BIND(ZubAdsBtnRv, RvBtn);
    BIND(Image, PartIcon);
    BIND(Text, PartPrice);

    void OnRvResultEvent(bool pSuccess);
};

/// Asks before the player leaves parts or work unpaid. Only "BtnYes" is a yes.
class GameRefitConformPopup : public ZubPopupBase {
public:
    Event<bool> ConformResultAc;  ///< once, as it closes

    void speakOfOwnParts();  ///< nothing that is tried on would have to be paid
    /// That work is charged on leaving, or undone if the player can't pay it.
    void warnOfSuspension(int price, bool nothingElse);
    void ClickChildBtn(std::string pName) override;
    void ClosePopup() override;

private:
    BIND(Text, PopupTitle, QuestionTxt, SuspensionNote);
    bool m_Result = false;
};
