#pragma once
#include "engine/engine.h"

/// What the ad networks have been told of the player's consents in this launch. Their back ends read it here.
class AdMediation : public Component {
public:
    static inline ClassWide<std::optional<bool>> ageRestrictedUser, doNotSell;

    static void showMediationDebugger();  ///< for developers: both answers, in a floating tip
    void onCreate() override;
};
