/*
 * Switches the touch target between its looks, tells whether a finger rests on it, and swings the
 * nozzle. InitUi also resets the bar, the hand and the tap listeners, so whoever listens must
 * subscribe again after each call.
 */
#include "events/refuel/tap_ui.h"
#include "framework/game/game_manager.h"
#include <algorithm>

COMPONENT(Game2022WorkerCallTapUi);

void Game2022WorkerCallTapUi::InitUi(Look pType) {
    CurType = pType;
    for (int look = 0; look < int(UiGroups.size()); ++look) UiGroups[look]->show(look == pType);
    TapHander->node().find<BoxCollider>()->size = reaches.at(pType);
    TapHander->TappedEvent.clear();
    ProgressBar->SetProgress(0);
    HandTip->hide();
}

bool Game2022WorkerCallTapUi::isUnderFinger() const {
    auto surface = &GameManager::Instance->OperationControl->node();
    return std::ranges::any_of(ui::fingers(), [&](const Pointer& finger) {  // a thumb may rest beside it, or on a key
        const bool isOnScene = finger.over && &finger.over->node() == surface;
        return isOnScene && GameTappedHandler::at(finger.position) == TapHander;
    });
}

void Game2022WorkerCallTapUi::tiltNozzle(bool pours) {
    constexpr float pouring = 40, resting = 1, degreesPerSecond = 400;
    float step = degreesPerSecond * world().clocks.frame, &roll = Nozzle->angles.z;
    // Moves towards the goal by at most one step: at 60 frames a second that is about 6.7 degrees,
    // and the 39 degrees between the two poses take about a tenth of a second.
    roll = std::clamp(pours ? pouring : resting, roll - step, roll + step);
}
