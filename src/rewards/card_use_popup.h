#pragma once
#include "framework/popups/popup.h"

/// Says that a card has been played, and goes by itself.
///     co_await gone(GameMixCardUsePopup::Create(ZubKeys::CardBrokenKey, refund));
class GameMixCardUsePopup : public ZubPopupBase {
public:
    std::string CardKey;     ///< the card's currency
    float ReplaceValue = 0;  ///< the sum that its text names, if it names one
    BIND(Image, IconImage);
    BIND(Text, ContentText);
    SETTING(float, DelayCloseTime, 3);
    BIND(Node, ParticleEffect);

    static Ref<GameMixCardUsePopup> Create(const std::string& pKey, float pValue);

    void ProcessStart() override;
    void ProcessShowFinished() override;
};
