#pragma once
#include "core/reward_data.h"
#include "framework/popups/popup.h"

/// Presents the prize of a reward level. Whoever opens it hands the prize over when it closes.
class GameDriveCarRewardPopup : public ZubPopupBase {
public:
    BIND(Image, ImageIcon, LevelIcon, CarIcon);
    BIND(Text, CarNameText, CarDescText, CarPropertyText, TitleText, TipGo);
    BIND(Node, Title, RaceLevel, Particle);

    Event<> CloseCallBack;

    static RewardData carOf(const RewardData& prize);  ///< the car that it is, opens, or is a card for
    void SetCarId(const RewardData& pRewardData);

    void ProcessShowFinished() override;
    void ClosePopup() override;

private:
    void showPrize(const RewardData& prize);
    Routine present();
};
