#include "core/activities/activities.h"
#include "core/activities/refuel.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "events/event_popup.h"
#include "framework/game/doors.h"
#include "framework/game/game_manager.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/numbers.h"
#include "rewards/car_showcase.h"
#include "rewards/celebration.h"
#include "rewards/reward_look.h"

namespace {
/// The king car for 51 full tanks: it turns, and is claimed here.
class Game2022WorkerCallPopup : public EventPopup, public RefuelEvent {
public:
    BIND(Text, DayText, DesText, CarNameText, PrizeName);
    BIND(GameProgressBar, ProgressBar);
    BIND(Node, NotFinishBtn, GetBtn, FinishBtn);
    BIND(CarShowcase, Showcase);
    BIND(Widget, Limelight);  ///< covers the screen while the car is handed over
    BIND(Node, LightEffect, PrizeStand);
    BIND(Celebration, ParticleEffect);

    void ProcessStart() override {
        EventPopup::ProcessStart();
        Analytics::SendEvent("Event_51_Refuel_Popup_Show");
        const RewardData& prize = TargetGld.RewardList.front();
        SelfCar = CarStock::makeReward(prize.AssetId, prize.Order, true);
        SelfCar->IsRefit = true;
        Showcase->InitShowCarItem(SelfCar);
        CarNameText->text = PrizeName->text = RewardLook::Name(prize);
        DesText->with = std::to_string(TargetGld.TargetNum);
        showDates(*DayText, Activities::refuel);
        UpdateUi();
    }

    void ClickChildBtn(std::string pName) override {
        if (pName == "GetBtn" && isPrizeDue()) claim();
        else if (pName == "ViewBtn") view();
    }

private:
    void UpdateUi() {
        bool reached = WorkerCallNum >= TargetGld.TargetNum;
        NotFinishBtn->show(!reached);
        GetBtn->show(isPrizeDue());
        FinishBtn->show(reached && !isPrizeDue());
        ProgressBar->SetProgress(float(WorkerCallNum) / float(TargetGld.TargetNum));
        ProgressBar->ProgressText->text = progressText();
    }

    void view() {
        constexpr int returnToKingList = 1;
        if (!doorOpens(SceneId::CarsShow)) return;
        GameData::GotoRepairPos = returnToKingList;
        ClosePopup();
        GameData::CurCar = SelfCar;
        GameManager::EnterScene(SceneId::CarsShow);
    }

    Routine claim() {
        Analytics::SendEvent("Event_51_Refuel_Car_Collect");
        Busy busy(this);
        TargetGld.GainState() = 1;
        CarStock::keep(SelfCar);
        progressChanged();
        co_await handOver();
        UpdateUi();
    }

    Routine handOver() {
        constexpr float growTime = 0.25f, timeToAdmire = 2.25f;
        Ref<Node> car = &Showcase->node(), home = car->parent();
        size_t index = car->index();
        Limelight->node().show();
        car->setParent(PrizeStand);
        playSound("_Sounds/LevleUp_01");
        ParticleEffect->play();
        Limelight->alpha = 0;
        fadeTo(Limelight, 1, growTime);
        LightEffect->scale = vec3(0);
        scaleTo(LightEffect, 1, growTime);
        co_await seconds(timeToAdmire);

        scaleTo(LightEffect, 0, growTime);
        co_await fadeTo(Limelight, 0, growTime);
        car->setParent(home);
        car->setIndex(index);
        Limelight->node().hide();
    }

    CarPtr SelfCar;
};
COMPONENT(Game2022WorkerCallPopup);
}
