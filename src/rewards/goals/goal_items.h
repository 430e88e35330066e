#pragma once
#include "rewards/reward_cells.h"

/// What a day and a goal have in common: a card with rewards that is waiting, due or done.
class ClaimCard : public Component {
public:
    const MixRewardGld* SelfGld = nullptr;
    Event<> GetRewardAc;  ///< its key was tapped
    BIND(Widget, BgImage, RewardRoot);
    BIND(Node, FinishUi, GetUi, RemainUi);

    std::vector<vec2> iconPlaces() const;  ///< one for each line

    void OnClickGetReward() { GetRewardAc(); }
    ACTIONS(OnClickGetReward);

protected:
    enum State { waiting, due, done };
    void showState(State state);
};

/// One of the seven days.
class GameLoginRewardItem : public ClaimCard {
public:
    SETTING(int, SelfDay);  ///< from 0
    BIND(Text, DayText, RemainText);
    BIND_OPTIONAL(Text, CarNameText);  ///< only the large last cell has these three
    BIND_OPTIONAL(Image, CarImage);
    BIND_OPTIONAL(Node, CarTag);

    void UpdateState();
    void ClickCarIcon();
    ACTIONS(ClickCarIcon);

private:
    void showLines();
    void showGrandPrize();
};

/// A level, or a number of sales or orders.
class GameMixRewardItem : public ClaimCard {
public:
    BIND(Text, TitleText, ProgressText, NotAchieveText);
    BIND(Widget, ProgressImage);

    void Init(const MixRewardGld& goal);
    void UpdateState();
};
