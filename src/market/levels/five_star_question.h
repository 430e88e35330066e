#pragma once
#include "framework/popups/popup.h"

/// Asks on the way to the market whether to play a five-star card.
class GameUsedFiveStarCardTipPopup : public ZubPopupBase {
public:
    enum Answer { cancel = -1, keepCard, useCard };

    BIND(Text, CardNum);
    std::string CarType;
    Event<int> UsedCardAc;  ///< an `Answer`; none when it is closed in another way

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
};
