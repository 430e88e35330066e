// The player has taken the cloud's game. It replaces this one behind the loading screen, when no room and no popup is
// left that could write to the wrong one.
#include "core/game_data.h"
#include "core/garage/showroom.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "core/store/cloud_save.h"
#include "core/tasks/tasks.h"
#include "core/zub_keys.h"
#include "framework/game/first_scene.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"

namespace {
constexpr float popupsCloseAfter = 0.4f, popupsGoneAfter = 0.8f, calmBeforeAds = 2;  // seconds
}

Routine GameManager::OnRestartGameEvent(std::vector<std::string>) {
    co_await loadingOver();
    for (auto& paper : ZubDialogManager::uiParent()->descendants("Ftue_PaperPopup")) paper->destroy();
    after(popupsCloseAfter, [] { ZubEvents::removeClosedEvent(); });
    if (PageAdsTime_Interstitial < world().clocks.game)
        PageAdsTime_Interstitial = float(world().clocks.game) + calmBeforeAds;
    restartsAt = world().clocks.game + popupsGoneAfter;
    EnterScene(SceneId::CarsSell);
}

/// Leaves the scene to go on with in `CurSceneIndex`. When nothing has arrived, the old game goes on in the same way.
Routine GameManager::restartOnCloudSave() {
    co_await seconds(*std::exchange(restartsAt, std::nullopt) - world().clocks.game);
    ZubDialogManager::uiParent()->destroyChildren();
    co_await nextFrame();

    CloudSave::takeArrived();
    m_PopQue.clear();
    SellYard::m_PopQue.clear();
    SellYard::InNewFtue = false;
    SellYard::queueWhatIsOwed();
    followSavedGame();
    Tasks::UpdateTaskStateAc();
    Tasks::UpdateCarKingBtn();
    Tasks::UpdateCoinCarTaskBtn();
    Showroom::UpdateRefitEaringStateAc();
    ZubEvents::CurrencyForceInitAc();
    ZubEvents::PowerChangeAc(ZubKeys::DriveOilKey);
    ZubEvents::SetCanvasAlpha(ZubKeys::AllCanvas, true, 1, 0);
    RoomVisit first = firstVisit();
    first.prepare();
    CurSceneIndex = int(first.scene);
    SellYard::OfflineReward();
}
