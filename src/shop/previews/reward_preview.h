#pragma once
#include "core/tables/shop_tables.h"
#include "framework/popups/popup.h"

class GameStoreGiftItem;
class GiftBox;

/// A pack with contents, large, with its price key: for a tap on an entry, and as an offer. A box turns in it.
/// Any result of a payment closes it.
class GameStoreRewardPreviewPopup : public ZubPopupBase {
public:
    using Lines = std::vector<RewardData>;

    /// Null in the groups of the A/B test that have no previews.
    static Ref<GameStoreRewardPreviewPopup> Show(const std::string& pStoreId);

    /// Opens the box, if there is one, shows each line and closes. Closed earlier, it still shows the lines.
    Routine ProcessRewardEffect(Lines pRewardList);

    void ProcessAwake() override;
    void ProcessStart() override;
    void ProcessShowFinished() override;
    void ClosePopup() override;

private:
    void reportShowing() const;
    void InitUI();
    void InitVipGiftItem();
    Routine InitBoxUI();
    void InitBoxItem();
    void ShowPopup(bool pShow);
    void closeAtAnyRate();
    Ref<Component> showLines();

    static inline ClassWide<std::string> StoreGldId;  ///< the pack to show next
    const GameStoreGLD* StoreGLD = nullptr;
    Ref<GameStoreGiftItem> GiftPreviewItem;
    SETTING(std::vector<std::string>, IconSprites);  ///< two packs of cars, three of king cars, parts, VIP, races
    SETTING(std::string, CarSprite);                 ///< for the five-star car of a box
    BIND_OPTIONAL(Node, CarRewardRoot, CardRewardRoot, PanelRoot);
    BIND_OPTIONAL(Image, BoxImage);
    BIND_OPTIONAL(Text, RateText);
    Ref<GiftBox> BoxParentRefab;

    Lines unshown;
    Tween steppingAside;
    bool held = false;  ///< a motion of its own runs: no touches, no back key
    bool closing = false;
};
