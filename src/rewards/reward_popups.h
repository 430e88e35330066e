#pragma once
#include "core/reward_data.h"
#include "core/tables/reward_tables.h"
#include "framework/popups/popup.h"

/// One line of a reward, large: what the popup for a prize and the preview have in common. Neither grants anything.
class RewardCardPopup : public ZubPopupBase {
public:
    std::optional<MixRewardGld> SelfRewardGld;  ///< what it is for
    std::optional<RewardData> SelfRewardData;
    BIND(Text, CarNameText, CarDesText, AmountText);
    BIND(Image, TargetCarImage);
    BIND(Node, Showcase);

protected:
    void showPicture(const std::string& sprite);
    void showCar(const RewardData& line);
};

/// Shows a line that has been granted. Money reaches its bar when the popup closes.
class GameMixGetRewardPopup : public RewardCardPopup {
public:
    BIND(Text, CarTipText);
    BIND(Node, ParticleEffect, CollectBtn);

    static Ref<GameMixGetRewardPopup> Create(const RewardData& pReward, std::optional<MixRewardGld> pMixGld = {});

    void ProcessStart() override;
    void ProcessShowFinished() override;
    void ClosePopup() override;
    void onDestroy() override;

private:
    static std::string titleFor(const RewardData& line);
    std::string description(const RewardData& line) const;
    static std::string tipFor(const RewardData& line);
    void countUp(RewardData line);
    void tellBar();

    bool barTold = false;
};

/// Shows what can be won. A description that the opener sets stays, unless the goal or the line has its own.
class GameMixShowRewardPopup : public RewardCardPopup {
public:
    BIND(Node, RewardRoot);  ///< for the lines of a parcel

    static Ref<GameMixShowRewardPopup> Create(std::optional<MixRewardGld> pMixGld, const RewardData& pReward);

    void ProcessStart() override;
    void onDestroy() override;

private:
    void describe(const MixRewardGld& goal);
    void showLine(const RewardData& line, int goalType);
    void showParcel(const MixRewardGld& goal);
};
