#pragma once
#include "core/message_item.h"
#include "framework/ads/video_button.h"
#include "rewards/reward_cells.h"

/// What an order brings: promised on a card that drops in as its chat opens, and paid in a popup when it is done.
class ComDialogMessageReward : public Component {
public:
    BIND(Widget, RootCanvas);
    BIND(Node, RewardRoot);
    BIND_OPTIONAL(Image, Avatar);
    BIND_OPTIONAL(Text, RewardTitleText);
    BIND_OPTIONAL(Node, CarPriceTip);
    BIND_OPTIONAL(ZubAdsBtnRv, RvBtn);
    BIND_OPTIONAL(Widget, TitleTip, BtnCanvas);  ///< only the popup has these
    BIND_OPTIONAL(Node, RewardEiffct);
    MessagePtr SelfMessage;
    OrderedMap<std::string, Ref<ComRewardHandler>> RewardDic;
    bool ShouldWait = false;  ///< the player has not collected yet
    bool WatchRv = false;

    void InitUis(MessagePtr pMessage, bool pIsPopup);
    Routine ProcessShowEffect();  ///< of the card, which is gone at its end

    void InitBtns(const std::string& pRvKey);
    void ClickCloseBtn();
    void ClosePopup();
    ACTIONS(ClickCloseBtn);

private:
    Routine playEntrance();
};

/// The player buys the car that this customer wants found, and gets its price back on top of the reward.
bool paysForCar(const MessageItem& order);

/// One icon with its amount for each line of an order's reward.
RefList<ComRewardHandler> createRewardRows(const MessageItem& order, const std::string& rowTemplate, Node* parent,
                                           float factor = 1);
