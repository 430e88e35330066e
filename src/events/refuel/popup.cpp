/*
 * Shows the refuel event's prize car with the progress towards it, and hands the car over when the
 * prize is due. Opening builds one car from the first reward of the target; that same object then
 * stands in the showcase, is stored by the claim and goes to the viewing scene. A claim stores
 * everything first, then lends the showcase's node to a short glowing show and refreshes the
 * buttons afterwards.
 */
#include "core/activities/activities.h"
#include "core/activities/refuel.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "events/event_popup.h"
#include "framework/game/game_manager.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/numbers.h"
#include "rewards/car_showcase.h"
#include "rewards/celebration.h"
#include "rewards/reward_look.h"

namespace {
/// Borrows a turning car from its popup, shows it in a glow, gives it back and goes.
class Limelight : public Component {
public:
    BIND(Node, LightEffect, PrizeStand);
    BIND(Celebration, ParticleEffect);

    Routine present(Ref<Node> car) {
        constexpr float growTime = 0.25f, timeToAdmire = 2.25f;
        Ref<Node> home = car->parent();
        auto veil = node().find<Widget>();
        car->setParent(PrizeStand);
        playSound("_Sounds/LevleUp_01");
        ParticleEffect->play();
        fadeTo(veil, 1, growTime);
        scaleTo(LightEffect, 1, growTime);
        // The tweens above are not awaited and run inside this wait: of its 2.25 s the first 0.25
        // go to growing, so the car stands in full light for 2 s.
        co_await seconds(timeToAdmire);

        scaleTo(LightEffect, 0, growTime);
        // Waiting for the veil alone is enough, as the glow shrinks in the same time. The car must
        // move home before the node goes, for until then it hangs on PrizeStand.
        co_await fadeTo(veil, 0, growTime);
        car->setParent(home);
        node().destroy();
    }
};
COMPONENT(Limelight);

/// The king car for 51 full tanks: it turns, and is claimed here.
class Game2022WorkerCallPopup : public ZubPopupBase, public RefuelEvent {
public:
    BIND(Text, DayText, DesText, CarNameText);
    BIND(GameProgressBar, ProgressBar);
    BIND(Node, NotFinishBtn, GetBtn, FinishBtn);
    BIND(CarShowcase, Showcase);

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        Analytics::SendEvent("Event_51_Refuel_Popup_Show");
        const RewardData& prize = TargetGld.RewardList.front();
        SelfCar = CarStock::makeReward(prize.AssetId, prize.Order, true);
        SelfCar->IsRefit = true;
        Showcase->InitShowCarItem(SelfCar);
        CarNameText->text = RewardLook::Name(prize);
        DesText->with = std::to_string(TargetGld.TargetNum);
        showDates(*DayText, Activities::refuel);
        UpdateUi();
    }

    void ClickChildBtn(std::string pName) override {
        // Asked again at the tap, because UpdateUi sets the buttons only on opening and after a
        // claim.
        if (pName == "GetBtn" && isPrizeDue()) claim();
        else if (pName == "ViewBtn") view();
    }

private:
    void UpdateUi() {
        bool reached = WorkerCallNum >= TargetGld.TargetNum;
        NotFinishBtn->show(!reached);
        GetBtn->show(isPrizeDue());
        FinishBtn->show(reached && !isPrizeDue());
        // The casts keep the fraction: 17 tanks of 51 give a third, where whole numbers would give
        // 0.
        ProgressBar->SetProgress(float(WorkerCallNum) / float(TargetGld.TargetNum));
        ProgressBar->ProgressText->text = progressText();
    }

    void view() {
        ClosePopup();
        GameManager::EnterScene(RoomVisit::view(SelfCar, AfterLook::kingCars));
    }

    Routine claim() {
        Analytics::SendEvent("Event_51_Refuel_Car_Collect");
        BusyPopup busy(this);
        // Everything that counts happens before the first wait, so the prize does not depend on
        // the show running to its end.
        TargetGld.GainState() = 1;
        CarStock::keep(SelfCar);
        progressChanged();
        auto limelight = create<Limelight>("_Events/Limelight", &node(), {{"text", CarNameText->text}});
        co_await limelight->present(&Showcase->node());
        UpdateUi();
    }

    CarPtr SelfCar;
};
COMPONENT(Game2022WorkerCallPopup);
}
