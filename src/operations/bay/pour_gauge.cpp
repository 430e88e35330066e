/*
 * Draws the state of a pour on its panel: the marker, the poured length, the pale stretch ahead
 * and one of two titles. It holds no pour state of its own.
 */
#include "operations/bay/pour_gauge.h"

COMPONENT(PourGauge);

void PourGauge::appear() {
    Show(PourRule());
    Panel->show();
}

void PourGauge::Show(const PourRule& pour) {
    float restingPlace = pour.restingPlace();
    auto outlook = PourRule::verdictAt(restingPlace);
    // With the finger already up there is nothing to let go of, so the hold title stays even while
    // the marker coasts into the green.
    bool timeToLetGo = pour.held() && outlook != PourRule::Verdict::open;
    showLevels(pour.marker(), restingPlace);
    GreenGlow->alpha = outlook == PourRule::Verdict::good;
    HoldTitle->show(!timeToLetGo);
    LetGoTitle->show(timeToLetGo);
}

void PourGauge::showLevels(float marker, float restingPlace) {
    MoveLine->position.x = marker;
    Poured->fill = marker / PourRule::LineLength;
    Coming->fill = restingPlace / PourRule::LineLength;
}

void PourGauge::shake() { moveXTo(Panel, 16, 0.12f, Ease::shake).times(3); }

Tween PourGauge::drain(float seconds) {
    // The marker doubles as its own resting place here, so no pale stretch runs ahead while the
    // line empties.
    return tween(this, MoveLine->position.x, 0, seconds, Ease::quadInOut,
                 [this](float marker) { showLevels(marker, marker); });
}

void PourGauge::leave() {
    fadeTo(Panel->find<Widget>(), 0, 0.15f).then([this] { Panel->hide(); });
}
