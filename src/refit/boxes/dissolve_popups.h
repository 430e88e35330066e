#pragma once
#include "framework/buttons/button.h"
#include "framework/popups/popup.h"
#include "refit/boxes/part_cells.h"

void payForMelting(int coins, vec2 from);

/// Asks how many copies of one part are to be melted.
class GameDissolveTipsPopup : public ZubPopupBase {
public:
    PartPtr SelfData;
    Event<int> DissolveAc;  ///< the copies; 0 for a refusal

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;

private:
    void SetDissolveCount(float share);

    BIND(PartFace, Face);
    BIND(Slider, CountSlider);
    BIND(ZubCommButtonView, DissolveBtn);
    BIND(Text, GetNumTxt, DissolveCountTxt);
    int DissolveCount = 1, DissolveMaxCount = 1;
};

/// Melts several parts at once: all their copies, or all but one of each.
class GameDissolveAllTipsPopup : public ZubPopupBase {
public:
    std::vector<PartPtr> PartDatas;

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;

private:
    void ChangeToggleState(bool keepsOne);
    void UpdateRewardNum();
    void GetDissolve();

    BIND(Toggle, UseToggle);
    BIND(ZubCommButtonView, DissolveAllBtn);
    BIND(Text, GetNumTxt, CopiesTxt);
    BIND(Node, PartsRoot);
    bool State = true;  ///< one of each is kept
    int allDissolveNum = 0, allDissolveCount = 0;
};
