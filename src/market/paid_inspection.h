#pragma once
#include "framework/ads/video_button.h"
#include "framework/popups/popup.h"

/// Sells one inspection, for coins or for a video. Whoever opens it does the inspecting and counts the videos.
class GameECDRvPopup : public ZubPopupBase {
public:
    using Answer = std::function<void(bool)>;
    Answer OnRvResultAc, OnGemResultAc;  ///< the second is only ever told true

    BIND(ZubAdsBtnRv, ECDBtnRv);
    BIND(Node, GemBtn);
    BIND(Text, PriceText, ADCountText);
    SETTING(float, UseGem, 20);

    static Ref<GameECDRvPopup> Show(Answer RvResultAc, Answer GemResultAc);
    void OnRvResult(bool obj);

    void ProcessStart() override;
    void ProcessShowFinished() override;
    void ClickChildBtn(std::string pName) override;

private:
    void InitADCount();
    Routine teach();
};
