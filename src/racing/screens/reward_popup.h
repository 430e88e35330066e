/*
 * Declares the reward window, which its opener fills with `InitRewardList` before it starts.
 */
#pragma once
#include "framework/popups/popup.h"
#include "framework/widgets/ui_layer.h"
#include "racing/screens/star_slots.h"
#include "rewards/reward_cells.h"

/// Shows the stars that a race has newly earned and what they have paid already, and doubles that for nothing.
class RaceRewardPopup : public ZubPopupBase {
public:
    BIND(Text, RankText, TimeText, TitleText);
    BIND(Node, RewardRoot, ShowRewardRoot, RewardEiffct, RewardConfetti);
    BIND(Widget, TitleTip, BtnCanvas);

    std::vector<RewardData> RewardList;
    // Stars of this race, and the best stored for the level; stars above `LastStar` count as new.
    int StarNum = 0, LastStar = 0;

    void InitRewardList(const RaceLevel& level, int stars, int storedBest);
    void showResult(int rank, const std::string& time);
    void AddReward(int factor);

    void ProcessStart() override;
    // Does not call the base class directly; `celebrate` does so at its end.
    void ProcessShowFinished() override { celebrate(); }
    void ClickChildBtn(std::string pName) override;
    // The back key doubles as well, and is always reported as handled.
    bool ProcessBackKeyEvent() override { return ClickChildBtn("DoubleBtn"), true; }
    void ClosePopup() override;

private:
    void addCell(const RewardData& line);
    Routine celebrate();
    Routine lightStar(int star);

    RefList<StarSlot> slots;
    RefList<ComRewardHandler> RewardHandlers;
    // Stays 1 unless the doubling key is taken.
    int m_RewardFactor = 1;
    RaisedLayer topBar;
};
