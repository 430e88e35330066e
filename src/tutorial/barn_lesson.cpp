#include "framework/popups/dialog_manager.h"
#include "garage/barn/barn_list.h"
#include "tutorial/guided_lesson.h"

namespace {
/// Once, when the barn is full and its next place can be bought, Pip points at that place. Not from the tab of the king
/// cars, to which the list may return.
class BarnFullLesson : public GuidedLesson {
public:
    bool hasSomethingToTeach() const override {
        auto cell = nextPlace();
        return !taught.isStored() && Barn::IsBarnFull() && cell && cell->node().active() &&
               cell->SelfCarBarnPort->withinReach();
    }

    Routine StartFtue() override {
        co_await ZubDialogManager::uncovered(node().find<BarnList>());
        if (!hasSomethingToTeach()) co_return;
        auto cell = nextPlace();
        cell->node().findAbove<Scroll>()->reveal(&cell->node(), true);
        co_await pause(0.5f);
        auto speech = say({"txt_ftue_barnlist_full"}, "FTUE_车库_解锁车位", Stand::low);
        co_await hold(speech, 1);
        co_await spot(speech, cell->UnLockBtn, 100, 200);
        co_await letGo(speech);
        cell->ClickBtn("UnLockBtn");
        taught = 0;
    }

private:
    static inline const Saved<int> taught{"CarBarnFullTipKey"};  ///< only whether it is stored counts

    Ref<BarnPlaceCell> nextPlace() const {
        for (auto& cell : node().find<BarnList>()->BarnItemList)
            if (cell->SelfCarBarnPort->State == ParkingSlot::locked) return cell;
        return nullptr;
    }
};
COMPONENT(BarnFullLesson);
}
