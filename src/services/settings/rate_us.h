#pragma once
#include "framework/popups/popup.h"

/// Asks for stars. A tap beside it does not close it.
class GameRateUsPopup : public ZubPopupBase {
public:
    static inline const Saved<DateTime> ComRateUsTime{"ComRateUsSaveKey"};  ///< the day on which `Create` last asked
    static inline const Saved<int> starsGiven{"ComRateStartCount"};

    BIND_LIST(Node, UiPanels);  ///< the stars; the thanks
    BIND_LIST(Node, StarUis);   ///< shown while lit
    BIND(Widget, SubmitBtn);    ///< grey and deaf until a star is lit

    /// Opens it for level 2 only, once a day at most, and never after a rating.
    static void Create(int pLv);

    void lightStars(std::string count);
    ACTIONS(lightStars);

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;

private:
    void CheckStars();
};

/// On the service object: hears of the happy moments at which the rating may be asked for.
class RatingService : public Component {
public:
    void onCreate() override;
};
