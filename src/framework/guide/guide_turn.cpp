/*
 * Hands the yard to one guide at a time through a shared flag and the switch for automatic popups.
 * Waiting takes nothing, so a `GuideTurn` must be built right after `free()` ends, before another
 * waiter finds the yard free.
 */
#include "framework/guide/guide_turn.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "framework/currency/sale_cheer.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"

bool GuideTurn::isFree() {
    bool yardIsOpen = GameManager::inScene(SceneId::CarsSell) && !GameManager::InLoading;
    bool lessonRuns = taken || SellYard::InNewFtue || !GameManager::EnableAutoPop;
    return yardIsOpen && !lessonRuns && SellYard::m_PopQue.empty() && !ZubDialogManager::hasPopup();
}

Wait GuideTurn::free() {
    constexpr double calm = 0.4;  // seconds: longer than the gap between two popups that belong together
    // Each busy frame moves this mark to now: last busy at 10.0, free at 10.4. It is shared
    // because the condition outlives this call.
    auto busyUntil = std::make_shared<double>(world().clocks.game);
    return until([busyUntil] {
        if (!isFree() || isCheering()) *busyUntil = world().clocks.game;
        return world().clocks.game >= *busyUntil + calm;
    });
}

GuideTurn::GuideTurn() {
    taken = true;
    GameManager::EnableAutoPop = false;
}

GuideTurn::~GuideTurn() {
    taken = false;
    if (!GameManager::InLoading) GameManager::EnableAutoPop = true;  // else the change of scene does it
}
