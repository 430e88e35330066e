#pragma once
#include "core/garage/slot_unlock.h"
#include "framework/ads/video_button.h"
#include "framework/popups/popup.h"

/// Sells a locked place of the yard, the barn or the showroom, for either of its two prices.
class GameSellCarPortLockPopup : public ZubPopupBase {
public:
    BIND(Text, UnLockPriceTxt, UnLockPriceTxt2);
    BIND(Image, UnLockIcon, UnLockIcon2, PlaceIcon);
    BIND(Node, MoneyUnLockBtn, MoneyUnLockBtn2);
    BIND(ZubAdsBtnRv, BtnRv);
    int IndexId = 1;  ///< the slot's number within its kind, from 1
    CarSpaceType SpaceType = CarSpaceType::Sell;

    /// Other rooms write the note `SlotOffer` and open it by its path.
    static Ref<GameSellCarPortLockPopup> Show(int pIndexId, CarSpaceType pCarSpaceType);

    void ProcessAwake() override;
    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;

private:
    void MoneyUnlock(float pPrice, const std::string& pPriceType, Node* key);
    void unlock();

    const ParkingSlot* slot = nullptr;
};
