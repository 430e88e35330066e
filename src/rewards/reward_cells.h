#pragma once
#include "core/reward_data.h"
#include "core/tables/reward_tables.h"
#include "engine/engine.h"

/// A currency's icon and "+amount", such as `<Reward.Amount/>`. An icon without `w` and `h` is as large as its picture.
class ComRewardHandler : public Component {
public:
    BIND(Image, IconImage);
    BIND(Text, AmountText);
    BIND_OPTIONAL(Widget, BgRectTrans);  ///< a ground whose width follows the text; most rows fit by their layout
    BIND_OPTIONAL(Node, LightUi);
    SETTING(int, IconSizeType, 1);  ///< 0 small, 1 normal, 2 large
    SETTING(bool, AutoAdjust, true);
    SETTING(float, AdjustWidth, 125);  ///< of that ground, beyond the text
    std::string RewardType;
    int RewardValue = 0;

    void InitUi(const std::string& pType, int pValue, bool pUseKMB);
    void RefreshValue(int pValue);  ///< counts to it
    void AndjustImage();

    void onFirstFrame() override;
};

/// Fills a row with the lines of a parcel, each a `ComRewardHandler` from that template.
void listParcel(Node* row, const std::vector<RewardData>& lines, const std::string& path);

/// A cell that opens the preview of its line.
class PreviewedReward : public Component {
public:
    std::optional<MixRewardGld> SelfGld;  ///< set by its creator
    RewardData SelfData;
    BIND(Image, IconImage);

    void ClickIconImage();
    ACTIONS(ClickIconImage);

protected:
    bool filled = false;  ///< with a line that it can show
};

/// Icon and amount of one line, in goal rows and packs: "_Popup/GameMixRewardHandler".
class GameMixRewardHandler : public PreviewedReward {
public:
    BIND(Widget, BgImage);
    SETTING(std::vector<std::string>, BgSprites);  ///< looks: plain, king car
    BIND(Text, ContentText);
    BIND(Node, PlusUi, TagUi);
    SETTING(bool, UseKMBStr, true);  ///< cash in short form

    void Init(const RewardData& pReward);
};

/// A car in the preview of a pack: "_Popup/StorePreviewRewardHandler".
class StorePreviewRewardHandler : public PreviewedReward {
public:
    BIND(Node, KingBg, PlainBg);
    BIND(Text, ContentText);

    void Init(const RewardData& pReward);
};
