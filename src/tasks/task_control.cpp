#include "core/events.h"
#include "core/tasks/tasks.h"
#include "engine/engine.h"
#include "framework/game/doors.h"

namespace {
/// The book of tasks on the main screen: the red point of its key, and the key of the king cars.
class GameTaskControl : public Component, public Tasks {
public:
    BIND(Node, RedPoint_Task);
    BIND(Widget, CarKingBtn);

    void onFirstFrame() override {
        ZubEvents::rewardVideoResultEvent.add(this, [](const AdsItemData&, bool success) {
            if (success) UpdateAchievementAc(GameAchievementType::RVAllCount);
        });
        countedAc.add(this, [this] {
            if (!RedPoint_Task->shown()) UpdateAllTaskState();
        });
        UpdateTaskStateAc.add(this, &GameTaskControl::UpdateAllTaskState);
        UpdateCarKingBtn.add(this, &GameTaskControl::showCarKingKey);
        UpdateAllTaskState();
        showCarKingKey();
    }

private:
    void UpdateAllTaskState() {
        RedPoint_Task->show(templateExists(rooms::tasks) && (hasTaskToClaim() || hasAchievementToClaim()));
    }
    void showCarKingKey() { CarKingBtn->grey = !EnableCarKing(); }
};
COMPONENT(GameTaskControl);
}
