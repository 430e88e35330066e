#pragma once
#include "core/records.h"
#include "core/reward_data.h"

/// How a line of a reward is pictured and worded, wherever it is shown. What the tables lack gives empty answers.
struct RewardLook {
    enum Size { cell, large };

    static bool isMoney(const RewardData& line);  ///< cash or coins: it has a bar
    static bool isCard(const RewardData& line);   ///< a ticket or one of the three cards
    static bool isCar(const RewardData& line);    ///< a car, or the key to its market
    static const CarKingGld* king(const RewardData& line);
    static PartPtr Part(const RewardData& line);

    static std::string Icon(const RewardData& line, Size size = cell);
    static std::string Name(const RewardData& line);
    static std::string modelName(const std::string& carType);
    static std::string carDescription(const RewardData& line);
    static std::string marketNews(const std::string& carType);  ///< once its level is unlocked: since when it is sold
    static std::string Count(const RewardData& line, bool shortCash = true);  ///< below an icon: "+500", "x2"
    static std::string caption(const RewardData& line);                       ///< below a large picture: "Cash +500"
    static std::string counted(const std::string& name, const std::string& sign, const std::string& amount);
    static std::string reason(const MixRewardGld& goal);  ///< "For selling 10 cars"; empty for packs
};
