#pragma once
#include "core/tables/progress_tables.h"
#include "framework/ads/video_button.h"
#include "framework/popups/popup.h"

struct CurGLD;

/// One thing that a new level brings.
class GameCurLevelUpgradeItem : public Component {
public:
    BIND(Text, PirceTxt, TagText);
    BIND(Widget, NoGiftTag);  ///< on what the player may now buy or win
    BIND(Image, m_Icon);

    static Ref<GameCurLevelUpgradeItem> Create(Node* parent);
};

/// Celebrates a new level. Its reward is stored as it opens; a claim only shows it, and a video pays it once more.
class GameCurLevelUpgradePopup : public ZubPopupBase {
public:
    BIND(Text, LevelTxt);
    BIND(Image, RefitIconMini);
    BIND(ZubAdsBtnRv, BtnRv);
    BIND(Node, RewardRoot1, RewardRoot2, RewardRootParent, BtnMask, Bg, BtnBg, LevelBg, TitleBg, Partic, LevelAnim);
    BIND(Widget, IconAlpha);
    SETTING(float, BadgeHeight, 430);  ///< where the badge comes to rest, above the middle
    RefList<GameCurLevelUpgradeItem> RewardItemList;
    const CarPopularityLevelGLD* SelfLevelGLD = nullptr;
    int RewardCoin = 0;
    bool IsClick = false;  ///< claimed

    void GetReward(int rote);  ///< 1 for the plain claim, 2 after a video
    void OnRvResult(bool success);

    void ProcessStart() override;
    void ProcessShowFinished() override;
    void ClickChildBtn(std::string pName) override;
    void ClosePopup() override;
    void onDestroy() override;

private:
    void GetReallyReWard();
    Routine InitUI();
    Routine raiseBadge();
    void buildCells();
    void addCar(const CurGLD& market);
    void addCell(const std::string& icon, const std::string& text, const char* tag = nullptr);
    Routine popCells();
    void tellBar(float delay);
    static void runFollowUps();

    bool doubled = false;
    int unshownCash = 0;  ///< stored, but not yet on the bar
};
