/*
 * Shows the customer's discount that is running and pays its reward, plain or doubled for a video.
 * The popup holds a reference to the shared Tasks::CarSaleTask, so it sees at once when the sale
 * is ended from outside and closes. A claim sets the state to 0 before it pays, and its own flag
 * then keeps the popup open for the icons.
 */
#include "core/market/market_levels.h"
#include "core/tables/car_tables.h"
#include "core/tables/market_tables.h"
#include "core/tasks/tasks.h"
#include "core/zub_keys.h"
#include "framework/ads/video_button.h"
#include "framework/currency/payment.h"
#include "framework/popups/dialog_manager.h"
#include "framework/popups/popup.h"
#include "tasks/sale_texts.h"

namespace {
/// A customer's discount while it runs: the car, the clock and the count. It pays the reward once all are bought.
class GameCarSalePopup : public ZubPopupBase {
public:
    BIND(Image, CarIconImage, RoleIconImage);
    BIND(Text, CarNameTxt, CarOldPriceTxt, CarPriceTxt, OderTimerTxt, ProgressText, RewardPriceTxt, RewardExpTxt);
    BIND(Widget, ProgressImage);
    BIND(ZubAdsBtnRv, BtnRv);
    BIND(Node, KeysWhileBuying, KeysToClaim);

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        showCar();
        showOrder();
        // A watched video claims through the same path as the plain button, with twice the reward.
        BtnRv->offer("GetOder_rv", "内容_RV双倍领取", this, [this] { claim(2); });
    }

    void onFrame() override {
        OderTimerTxt->text = clockText(sale);
        // State 0 without a claim means the discount ended elsewhere. After a claim the popup
        // waits for its own delayed close instead.
        if (sale.State == 0 && !claimed) ClosePopup();
    }

    void ClickChildBtn(std::string pName) override {
        if (pName == "RewardBtn") claim(1);
        if (pName == "GoCurBtn") goShopping();
    }

private:
    void showCar() {
        const std::string type = sale.CarType;
        const CurGLD* level = GameData::CurCarTypeGldDic.find(type);
        const CarConfiguration* model = GameData::AllCarConfigurationDic.find(type);
        // Without both rows there is no price or name to show, so the car's part stays as the
        // template has it. The order below is still filled in.
        if (!level || !model) return;
        float price = float(level->CurPrice);
        CarIconImage->sprite = "cars/ico_" + type;
        CarNameTxt->text = model->NameKey();
        CarOldPriceTxt->text = formatText(texts::of("ui_label_and_value"), texts::of("popup_discount_old_price"),
                                          ZubKeys::GetStringStr(price));
        // The discount is the share that is still paid: 0.8 of 50000 shows 40000.
        CarPriceTxt->text = ZubKeys::GetStringStr(sale.discount * price);
    }

    void showOrder() {
        RoleIconImage->sprite = "role/" + sale.CustomerId.get();
        // The lower bound of 1 avoids a division by zero, and the upper one keeps the bar full
        // when more were bought: 3 of 2 gives 1.
        ProgressImage->fill = std::min(float(sale.NowBuyCount) / float(std::max<int>(sale.BuyCarCount, 1)), 1.f);
        ProgressText->text = countText(sale);
        RewardPriceTxt->text = "+" + ZubKeys::GetStringStr(float(sale.RewardPrice));
        RewardExpTxt->text = "+" + ZubKeys::GetStringStr(float(sale.RewardExp));
        KeysWhileBuying->show(!sale.isComplete());
        KeysToClaim->show(sale.isComplete());
    }

    void goShopping() {
        MarketLevels::showCar(sale.CarType);
        openPopup("_Popup/GameCurViewPopup");
        ClosePopup();
    }

    void claim(int times) {
        // A second tap, or a video that ends after the plain claim, finds State 0 and pays
        // nothing.
        if (sale.State == 0) return;
        sale.State = 0;
        // Set in the same step as the state, so that the next onFrame does not close the popup
        // under the flying icons.
        claimed = true;
        // With a RewardPrice of 500, a claim for a video pays 2 * 500 = 1000.
        payWithIcons(ZubKeys::GoldKey, times * sale.RewardPrice, "行情订单收益", &RewardPriceTxt->node());
        payWithIcons(ZubKeys::PopKey, times * sale.RewardExp, Money::unreported, &RewardExpTxt->node());
        after(0.5f, [this] { ClosePopup(); });
    }

    CarSale& sale = Tasks::CarSaleTask;
    bool claimed = false;
};
COMPONENT(GameCarSalePopup);
}
