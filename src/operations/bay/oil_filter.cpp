/*
 * Swaps the worn oil filter for the fresh one in a single routine: the ring turns the worn part
 * off, the two trade places beside the seat, and the ring turns the fresh part on. Press and drag
 * go straight to the ring, which ignores them unless a turn is in progress, so the routine decides
 * when input counts.
 */
#include "operations/bay/oil_filter.h"

COMPONENT(ComOpeBaseChangeOilChip);

void ComOpeBaseChangeOilChip::InitAssets() {
    BayTool::InitAssets();
    bay().InitOilFliter(true);
    RecordCoverPos = subject()->position;
    // Each turn fills half of the bar: a fresh filter that is halfway on gives 0.5 + 0.5 / 2 =
    // 0.75.
    FilterRing->onTurned.add(
        this, [this](float share) { CurProgressBar->SetProgress((CurStep == screwingOn ? 0.5f : 0) + share / 2); });
}

Routine ComOpeBaseChangeOilChip::work() {
    auto worn = bay().OilChipModels[0], fresh = bay().OilChipModels[1];
    MoveRoot->setParent(worn);
    MoveRoot->position = HidePos;
    MoveRoot->show();
    moveTo(MoveRoot, ShowPos, 0.25f, Ease::quadOut);

    CurStep = unscrewing;
    CurProgressBar->SetBarVisible(true);
    ProcessShowed();
    showHint("ui_hint_filter_off", "ui_hint_turn_left_how");
    co_await FilterRing->turn(worn, ScrewRing::Way::off);

    CurStep = exchanging;
    hideHint();
    co_await exchange(worn, fresh);

    CurStep = screwingOn;
    showHint("ui_hint_filter_on", "ui_hint_turn_right_how");
    co_await FilterRing->turn(fresh, ScrewRing::Way::on);
    fresh->position = RecordCoverPos;

    CurStep = done;
    moveTo(MoveRoot, HidePos, 0.3f, Ease::quadIn);
    scaleTo(MoveRoot, 0, 0.3f, Ease::backIn).then([this] { MoveRoot->hide(); });
    CurProgressBar->SetBarVisible(false);
    sparkle();
    ShowFinishedEffect();
    ProcessFinished();
    reportFinished();
}

Routine ComOpeBaseChangeOilChip::exchange(Ref<Node> worn, Ref<Node> fresh) {
    vec3 away = RecordCoverPos + vec3(0.6f, 0.2f, 0);
    playParticles(Drips);
    co_await moveYTo(worn, away.y, 0.4f, Ease::backOut);
    co_await moveXTo(worn, away.x, 0.4f, Ease::quadIn);
    stopParticles(Drips);

    worn->position = RecordCoverPos;
    fresh->position = away;
    bay().InitOilFliter(false);
    MoveRoot->setParent(fresh);
    co_await moveXTo(fresh, RecordCoverPos.x, 0.5f, Ease::quadOut);
    // Stops CoverY above the seat, because the turn that follows lowers the part by that same
    // amount.
    co_await moveYTo(fresh, RecordCoverPos.y + FilterRing->CoverY, 0.4f, Ease::quadInOut);
}
