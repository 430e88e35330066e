/*
 * Runs a timing game in which a line sweeps to and fro and a press hides the zone it is crossing.
 * A stage is won once no zone is shown, so the visibility of the zones is what links the press
 * handler to the waiting Play. The sweep runs beside the stages and continues through the pauses
 * between them.
 */
#include "operations/body/bumper_timing.h"

COMPONENT(BumperTimingGame);

Routine BumperTimingGame::Play() {
    OpeCtrl->OnPressEvent.add(this, &BumperTimingGame::OnHamerPressEvent);
    Routine sweep = StartMoveLine();
    for (size_t stage = 0; stage < ProgressDots.size(); ++stage) {
        if (stage > 0) co_await seconds(0.5);
        InitMoveLines();
        co_await until([this] { return stageIsWon(); });
        ProgressDots[stage]->look = DoneDotLook;
    }
    sweep.stop();
    co_await seconds(0.3);
}

void BumperTimingGame::InitMoveLines() {
    auto& random = world().random;
    bool two = random.between(0.0f, 1.0f) < 0.5f;
    // With two zones the first starts at 0.33 * 600 = 198 at the latest and ends at 294, before
    // the second can begin at 330. The limit of 0.83 keeps a zone on the bar: 498 + 96 = 594.
    CheckLines[0]->node().position.x = BgLineLength * random.between(0.05f, two ? 0.33f : 0.83f);
    CheckLines[1]->node().position.x = BgLineLength * random.between(0.55f, 0.83f);
    CheckLines[0]->node().show();
    CheckLines[1]->node().show(two);
}

Routine BumperTimingGame::StartMoveLine() {
    while (true) {
        co_await nextFrame();
        float way = float(world().clocks.frame) * MoveSpeed, &place = MoveLine->position.x;
        place = std::clamp(place + (m_MoveRight ? way : -way), 0.0f, BgLineLength);
        // The clamp lands exactly on an end, which makes the comparison reliable; the direction
        // changes nowhere else.
        if (place == 0 || place == BgLineLength) m_MoveRight = place == 0;
    }
}

Ref<Widget> BumperTimingGame::zoneUnderLine() const {
    for (const auto& zone : CheckLines) {
        float into = MoveLine->position.x - zone->node().position.x;
        if (zone->node().shown() && into > 0 && into < ZoneWidth) return zone;
    }
    return nullptr;
}

bool BumperTimingGame::stageIsWon() const {
    return std::ranges::none_of(CheckLines, [](const auto& zone) { return zone->node().shown(); });
}

void BumperTimingGame::OnHamerPressEvent(bool pPress, const Pointer&) {
    // The cool-down refuses presses only. A release still passes, so the button gets its released
    // look back.
    if (pPress && OpeCoolDownImage->node().shown()) return;
    OpeImage->look = OpePressLooks[pPress];
    if (!pPress) return;
    auto zone = zoneUnderLine();
    if (zone) zone->node().hide();
    struck(bool(zone));
    OpeCoolDownImage->node().show();
    OpeCoolDownImage->fill = 1;
    fillTo(OpeCoolDownImage, 0, 1).then([this] { OpeCoolDownImage->node().hide(); });
}
