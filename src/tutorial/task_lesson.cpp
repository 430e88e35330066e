// After the second sale of a day, Pip shows where tasks are claimed.
#include "core/analytics.h"
#include "core/game_data.h"
#include "framework/game/game_manager.h"
#include "framework/guide/guide_turn.h"
#include "tasks/task_popup.h"
#include "tutorial/guided_lesson.h"

namespace {
constexpr size_t rowOfSales = 1;

/// Lies on the main screen, so that it hears its call in any scene.
class TaskLesson : public GuidedLesson {
public:
    void onCreate() override {
        Tasks::startFtueAc.add(this, [this] { StartFtue(); });
    }

    Routine StartFtue() override {
        co_await until(GameData::FtueFinished);
        co_await GuideTurn::free();
        // While it waited, the player may have collected something himself, or the day may have ended.
        bool isDue = Tasks::isOpenForClaim(GameData::AllGameTaskList.at(rowOfSales));
        if (!isDue || Tasks::lessonShown.isStored()) co_return;
        GuideTurn turn;
        Shield shield;
        co_await handOn(GameManager::Instance->Btn_Task, 60, 115);
        Analytics::SendEvent("F_Dailytasks_popup_show");
        Tasks::lessonShown = 1;
        auto tasks = ZubDialogManager::CreatePopup<GameTaskSystemPopup>("_Popup/GameTaskSystemPopup");
        co_await pause(0.6f);
        if (!tasks) co_return;

        Ref<GameTaskItem> row = tasks->TaskItemList.at(rowOfSales);
        auto speech = say({"txt_ftue_dialog_50020"}, "FTUE_每日任务提示", Stand::low);
        co_await hold(speech, 1);
        if (row) co_await spot(speech, row->GetBtn, 60, 150);
        Analytics::SendEvent("F_Dailytasks_reward_ck");
        co_await letGo(speech);
        if (row) row->ClickBtn("GetBtn");
        co_await pause(1.5f);
        Analytics::SendEvent("F_Dailytasks_reward_close");
        if (tasks) tasks->ClosePopup();
    }
};
COMPONENT(TaskLesson);
}
