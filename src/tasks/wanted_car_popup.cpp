/*
 * Shows the wanted car with its reward and pays that reward out, once or, after a video, twice.
 * The task is taken over when the popup starts, and its state decides which keys are shown. A
 * claim pays, reports, raises `FinshedCoinCarStateAc` and closes the popup half a second later; it
 * does not write the state itself.
 */
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/market/market_levels.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/popups/popup.h"
#include "rewards/car_showcase.h"
#include "tasks/task_rows.h"
#include "tasks/wanted_car.h"

namespace {
/// The wanted car on a turntable, with its reward.
class GameCoinCarTaskPopup : public ZubPopupBase {
public:
    BIND(CarShowcase, Showcase);
    BIND(Text, CarNameText, WantedTxt, GoldNumTxt, ExpNumTxt);
    BIND(ZubAdsBtnRv, BtnRv);
    BIND_LIST(Node, BtnState);  ///< by the task's state

    void ProcessStart() override {
        SelfGLD = WantedCar::GameCoinCarTask;
        // There may be no current task, as after a launch. Everything below, and the keys too,
        // reads `SelfGLD` without a test.
        if (!SelfGLD) return DestroyPopup();
        ZubPopupBase::ProcessStart();
        // Made for the turntable only; nothing here puts it among the player's cars.
        CarPtr car = CarStock::makeReward(SelfGLD->CarType);
        Showcase->InitShowCarItem(car);
        CarNameText->text = car->configuration().NameKey();
        if (SelfGLD->State() == WantedCar::bought) WantedTxt->text = "ui_wanted_bought";
        GoldNumTxt->text = ZubKeys::GetStringStr(float(SelfGLD->RewardGoldNum));
        ExpNumTxt->text = ZubKeys::GetStringStr(float(SelfGLD->RewardPopNum));
        // The list has to follow the order of `WantedCar::State`: open, bought, claimed.
        for (size_t state = 0; state < BtnState.size(); ++state) BtnState[state]->show(SelfGLD->State() == int(state));
        BtnRv->offer("GetOder_rv", "内容_RV双倍领取", this, [this] { claim(2); });
        Analytics::SendEvent("Task_popup_show_buycar");
    }

    void ClickChildBtn(std::string pName) override {
        if (pName == "RewardBtn") claim(1);
        if (pName != "GoCurBtn") return;
        MarketLevels::showCar(SelfGLD->CarType);
        openPopup("_Popup/GameCurViewPopup");
        ClosePopup();
    }

private:
    void claim(int times) {
        if (SelfGLD->State() != WantedCar::bought) return;
        // Here the video doubles popularity as well: 500 gold and 20 popularity become 1000 and
        // 40.
        const int gold = times * SelfGLD->RewardGoldNum, popularity = times * SelfGLD->RewardPopNum;
        payWithIcons(ZubKeys::GoldKey, gold, "收车任务", &GoldNumTxt->node());
        payWithIcons(ZubKeys::PopKey, popularity, Money::unreported, &ExpNumTxt->node());
        reportTaskClaim("buycar", SelfGLD->CarType, times > 1, gold, popularity);
        ZubEvents::FinshedCoinCarStateAc();
        after(0.5f, [this] { ClosePopup(); });
    }

    const GameCoinCarTaskGLD* SelfGLD = nullptr;
};
COMPONENT(GameCoinCarTaskPopup);
}
