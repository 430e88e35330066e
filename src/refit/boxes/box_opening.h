#pragma once
#include "core/cars/part_data.h"
#include "core/tables/shop_tables.h"
#include "framework/popups/popup.h"
#include "rewards/celebration.h"

std::string boxPicture(const GameLotteryType& box, bool open = false);

/// A box rattles and bursts open, and its parts jump out one by one. They are on the shelf already.
class GameLotteryRewardPopup : public ZubPopupBase {
public:
    GameLotteryType box;
    std::vector<PartPtr> RewardDatas;

    void ProcessStart() override;
    void ProcessShowFinished() override;
    void ClosePopup() override;

private:
    Routine play();
    Routine rattle();
    Routine throwOut(Ref<Node> card);

    BIND(Node, tParent, Glow, OkBtn);
    BIND(Image, BoxImage);
    BIND(Celebration, Party);
};
