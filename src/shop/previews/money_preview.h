#pragma once
#include "framework/popups/popup.h"

class GameStoreMoneyItem;

/// A pack of a currency, large, with its price key. Any grant closes it.
class GameStoreMoneyPreviewPopup : public ZubPopupBase {
public:
    static Ref<GameStoreMoneyPreviewPopup> Show(const std::string& pStoreId);

    void ProcessAwake() override;
    void ProcessStart() override;

private:
    Routine describe();

    static inline ClassWide<std::string> StoreGldId;  ///< the pack to show next
    Ref<GameStoreMoneyItem> MoneyPreviewItem;
    BIND(Text, DesText);
};
