#pragma once
#include "shop/entries/entry.h"

class GameStoreRewardPreviewPopup;

/// An entry for a pack with contents: cars, parts, a box or a free gift.
class GameStoreGiftItem : public GameStoreChildItem {
public:
    BIND_OPTIONAL(Text, TipText, DesText);
    BIND_OPTIONAL(Node, RewardRoot);  ///< the row that takes the cells of its contents
    BIND_OPTIONAL(Icon, SaleImage);
    SETTING(std::vector<std::string>, SaleSprites);  ///< its signs: for any pack, for king cars
    bool CanInitGiftList = false;                    ///< the contents are listed already, or a preview will do that

    void OnClickBtn();
    ACTIONS(OnClickBtn);

protected:
    void ChildStart() override;
    void ChildShowReward(const Lines& pRewardList) override;

private:
    bool isOfKind(std::initializer_list<GameStoreCommodityType> kinds) const;
    void InitGiftList();

    Ref<GameStoreRewardPreviewPopup> GameStoreRewardPreview;
};
