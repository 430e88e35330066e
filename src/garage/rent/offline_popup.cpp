// What the rented cars have earned while the game was closed.
#include "core/cars/car_data.h"
#include "core/game_data.h"
#include "core/garage/rent.h"
#include "core/zub_keys.h"
#include "engine/data/clock_text.h"
#include "framework/ads/video_button.h"
#include "framework/currency/payment.h"
#include "framework/popups/popup.h"
#include "garage/rent/car_facts.h"

namespace {
class GameCarRentOfflineItem : public RentCarFacts {
public:
    BIND(Text, TextEarn);
};
COMPONENT(GameCarRentOfflineItem);

/// However it is closed, it pays; and from then on the ticker runs.
class GameCarRentOfflinePopup : public ZubPopupBase {
public:
    BIND(Text, TextOfflineTimeCur, TextOfflineTimeMax, TextTotalEarn);
    BIND(Node, ItemParent, NobodyOut);
    BIND(ZubAdsBtnRv, RvBtn);

    // The rows come first: adding them sums TotalEarn, which the total's text and the video button
    // need complete. Cars that do not earn get no row.
    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        for (auto& [id, slot] : GameData::AllRentSlotDic)
            if (CarPtr car = Rent::carOn(slot); car && Rent::earns(*car)) addRow(car);
        NobodyOut->show(ItemParent->childList().empty());
        TextTotalEarn->text = std::to_string(TotalEarn);
        TextOfflineTimeCur->text = minuteClock(Rent::secondsAway());
        // The second time is the one capped at mostMinutesAway; the first shows the whole absence.
        TextOfflineTimeMax->text = minuteClock(std::min(Rent::secondsAway(), Rent::mostMinutesAway * minutes));
        RvBtn->setUsable(TotalEarn > 0);
        RvBtn->offer("激励视频_租车离线收益", "内容_租车离线收益", this, [this] {
            // Must be set before ClosePopup, which reads it to choose the factor: a total of 50
            // then pays 100.
            RvReward = true;
            ClosePopup();
        });
    }

    void ClickChildBtn(std::string pName) override {
        if (pName == "BtnOk") ClosePopup();
    }

    // Both the key and the video end here. While handleBackEvent is off nothing happens, neither
    // the pay nor the new offline time.
    void ClosePopup() override {
        if (!handleBackEvent) return;
        ZubPopupBase::ClosePopup();
        if (TotalEarn > 0)
            payWithIcons(ZubKeys::GoldKey, TotalEarn * (RvReward ? 2 : 1), Money::unreported, &TextTotalEarn->node());
        // The time moves on only after the pay, which uses the sum taken when the popup opened.
        Rent::SetOfflineTime(GameData::NowTime(), true);
        Rent::ShouldRefresh = true;
    }

private:
    // Adds the car's earnings to TotalEarn as well as to the list, so it must run once for a car.
    void addRow(const CarPtr& car) {
        auto row = create<GameCarRentOfflineItem>("_Popup/GameCarRentOfflineItem", ItemParent);
        row->showCar(car);
        row->TextEarn->text = std::to_string(Rent::earnedAway(*car));
        TotalEarn += Rent::earnedAway(*car);
    }

    int TotalEarn = 0;
    bool RvReward = false;
};
COMPONENT(GameCarRentOfflinePopup);
}
