/*
 * Two popups about the room in the barn. The first says that it is full and leads to the barn or
 * to the selling yard. The second raises `CarBarnLevel` for Gold and then fires
 * `Barn::UpdateCarBarnUIAc`, so that listeners can refresh themselves.
 */
#include "core/game_data.h"
#include "core/garage/barn.h"
#include "core/selling/sell_yard.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/popups/dialog_manager.h"
#include "framework/popups/popup.h"
#include "framework/widgets/tip_message.h"
#include <algorithm>

namespace {
/// Says that no more cars can be bought, and shows the two ways out.
class GameCarBarnFullPopup : public ZubPopupBase {
public:
    BIND(Text, NumText, DesText);

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        int places = Barn::openPortCount();
        // Cars beyond the open places are not counted: 12 cars on 10 places read 10/10.
        NumText->text = formatText("{0}/{1}", std::clamp(Barn::CarBarnCarNum(), 0, places), places);
        // When the barn cannot grow, the text names selling as the only way.
        if (!Barn::canGrow()) DesText->text = "ui_full_only_sell";
    }

    void ClickChildBtn(std::string pName) override {
        if (pName == "GoBarnBtn") {
            ClosePopup();
            openPopup("_Popup/GameCarBarnListAllPopup");
        } else if (pName == "GoSellBtn") {
            ClosePopup();
            SellYard::ShowSellTip();
        }
    }
};
COMPONENT(GameCarBarnFullPopup);

/// Raises the barn's level for Gold, once the player is known well enough. It tells `Barn::UpdateCarBarnUIAc`.
class GameCarBarnUpgradePopup : public ZubPopupBase {
public:
    BIND(Text, NeedMoneyTxt, NeedPopularityTxt, CarBarnTxt, NextCarBarnTxt);
    BIND(Node, UpgradeBtn);

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        UpdateUI();
    }

    void ClickChildBtn(std::string pName) override {
        if (pName == "CarBarnUpgradeBtn") UpgradeCarBarn();
    }

private:
    // Null when there is no row for that level, which is how `level(1)` tells that the highest is
    // reached.
    static const CarBarnGld* level(int above = 0) {
        return GameData::AllCarBarnGldDic.find(GameData::CarBarnLevel + above);
    }

    void UpdateUI() {
        const CarBarnGld* next = level(1);
        UpgradeBtn->show(next);
        CarBarnTxt->text = std::to_string(GameData::CarBarnCount());
        NextCarBarnTxt->text = next ? std::to_string(next->Seat) : "txt_com_title_full";
        // At the highest level the button is hidden and no price is filled in.
        if (!next) return;
        // The row of the present level holds the price and the popularity for leaving it, the next
        // row the seats gained. Going from level 3 to 4 costs what row 3 says and gives the seats
        // of row 4.
        NeedMoneyTxt->text = std::to_string(level()->NeedMoney);
        NeedPopularityTxt->text = formatText("≥ {0}", level()->Popularity);
    }

    void UpgradeCarBarn() {
        constexpr float countDelay = 1;
        float price = float(level()->NeedMoney);
        // Gold and popularity are both checked before anything is spent, so a refusal costs
        // nothing.
        if (!level(1) || !canAfford(ZubKeys::GoldKey, price)) return;
        if (ZubKeys::GetCurrency(ZubKeys::PopKey) < float(level()->Popularity))
            return ZubTipMessage::Show("txt_tip_notenough_popularity", ZubKeys::PopKey);
        trySpend(ZubKeys::GoldKey, price, Money::unreported, UpgradeBtn, countDelay);
        // Raised before the two calls below, so that they already find the new level.
        GameData::CarBarnLevel = GameData::CarBarnLevel + 1;
        UpdateUI();
        Barn::UpdateCarBarnUIAc();
    }
};
COMPONENT(GameCarBarnUpgradePopup);
}
