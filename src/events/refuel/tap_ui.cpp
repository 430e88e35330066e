#include "events/refuel/tap_ui.h"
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
    auto fingers = ui::fingers();
    return !fingers.empty() && GameTappedHandler::at(fingers.front().position) == TapHander;
}

void Game2022WorkerCallTapUi::tiltNozzle(bool pours) {
    constexpr float pouring = 40, resting = 1, degreesPerSecond = 400;
    float step = degreesPerSecond * world().clocks.frame, &roll = Nozzle->angles.z;
    roll = std::clamp(pours ? pouring : resting, roll - step, roll + step);
}
