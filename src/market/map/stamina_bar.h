#pragma once
#include "core/market/stamina.h"
#include "engine/engine.h"

/// Shows the market's stamina and the wait for its next point. Points only come back while one of these is on screen.
class StaminaBar : public Component, public MarketStamina {
public:
    BIND(Text, CurVITtxt, NextPointTxt);
    bool ClickAddVIT = false;  ///< the refill popup is open

    Routine AddVITPopup();
    ACTIONS(AddVITPopup);

    void onFirstFrame() override { onFrame(); }
    void onFrame() override;
};
