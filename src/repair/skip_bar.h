#pragma once
#include "framework/ads/video_button.h"

/// The key that finishes all that is left of a repair. It offers one way to pay: a card, else coins, else a video.
class GameRepairSkipHandler : public Component {
public:
    BIND(Node, CardBtn, GemBtn);
    BIND(Text, GemText);
    BIND(ZubAdsBtnRv, SkipVideoBtn);
    SETTING(int, GemCost, 3);

    void ClickChildBtn(std::string pName);
    ACTIONS(ClickChildBtn);

    void onFirstFrame() override;

private:
    void UpdateState();
    void payWithCard();
    void payWithGems();
};
