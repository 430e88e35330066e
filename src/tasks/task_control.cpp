/*
 * Keeps the task keys of the main screen in step with the stored progress. On the first frame it
 * subscribes to the events that can change a key, then refreshes each key once for the state at
 * the start. The wanted car also depends on time, so onFrame looks at the clock about once a
 * second.
 */
#include "core/events.h"
#include "core/tasks/tasks.h"
#include "engine/engine.h"
#include "tasks/wanted_car.h"

namespace {
/// The book of tasks on the main screen: the red point of its key, and the keys of the king cars and the wanted car.
class GameTaskControl : public Component, public Tasks {
public:
    BIND(Node, RedPoint_Task, CoinTaskBtn, CoinTaskRedPoint);
    BIND(Image, CoinTaskIcon);
    BIND(Widget, CarKingBtn);

    void onFirstFrame() override {
        ZubEvents::rewardVideoResultEvent.add(this, [](const AdsItemData&, bool success) {
            if (success) UpdateAchievementAc(GameAchievementType::RVAllCount);
        });
        countedAc.add(this, [this] {
            // While the point is shown, more progress cannot change it, so the search is spared.
            // Taking it away is left to UpdateTaskStateAc.
            if (!RedPoint_Task->shown()) UpdateAllTaskState();
        });
        UpdateTaskStateAc.add(this, &GameTaskControl::UpdateAllTaskState);
        UpdateCarKingBtn.add(this, &GameTaskControl::showCarKingKey);
        UpdateCoinCarTaskBtn.add(this, &GameTaskControl::showWantedCarKey);
        ZubEvents::UpdateCoinCarStateAc.add(this, [this](const std::string& carType) {
            // The state has to change first, for the key is drawn from it.
            WantedCar::UpdateCoinCarState(carType);
            showWantedCarKey();
        });
        ZubEvents::FinshedCoinCarStateAc.add(this, [this] {
            if (WantedCar::FinshedCoinCarTask()) showWantedCarKey();
        });
        UpdateAllTaskState();
        showCarKingKey();
        showWantedCarKey();
    }

    void onFrame() override { RefrushCoinCarTask(); }

private:
    void UpdateAllTaskState() { RedPoint_Task->show(hasTaskToClaim() || hasAchievementToClaim()); }
    void showCarKingKey() { CarKingBtn->grey = !EnableCarKing(); }

    void showWantedCarKey() {
        WantedCar::beginWithFirst();
        CoinTaskBtn->show(WantedCar::isOnOffer());
        const GameCoinCarTaskGLD* task = WantedCar::GameCoinCarTask;
        // Without a current task the point is hidden and the icon keeps its last picture, which is
        // why the task is tested here and below.
        CoinTaskRedPoint->show(task && task->State() == WantedCar::bought);
        if (task) CoinTaskIcon->sprite = "cars/ico_" + task->CarType;
    }

    void RefrushCoinCarTask() {
        // The timer starts at 0, so the first frame with any length already looks. It is then set
        // to 1 rather than raised by 1, so a long frame leads to one look and not to several.
        if ((CDTimer -= float(world().clocks.frame)) >= 0) return;
        CDTimer = 1;
        if (WantedCar::moveOnIfRested()) showWantedCarKey();
    }

    float CDTimer = 0;  ///< seconds until the next look at the clock
};
COMPONENT(GameTaskControl);
}
