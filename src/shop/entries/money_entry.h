#pragma once
#include "shop/entries/entry.h"

/// An entry for an amount of cash, coins or tickets.
class GameStoreMoneyItem : public GameStoreChildItem {
public:
    BIND(Text, AmountText);
    BIND_OPTIONAL(Text, ExtraText);    ///< the bonus of the first payment; its parent is the tag
    BIND_OPTIONAL(Node, AmountImage);  ///< stands for the amount of a pack that has no end

    void OnClickBtn();
    ACTIONS(OnClickBtn);

protected:
    void ChildStart() override;
    void UpdateUi() override;
};
