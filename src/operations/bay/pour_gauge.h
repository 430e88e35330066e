#pragma once
#include "engine/engine.h"
#include "operations/bay/pour_rule.h"

/// The panel of the pour game: "_OpeTool/PourGauge". The marker coasts for almost the width of the green zone, so a
/// pale stretch runs ahead of it to where it would stop, and the title calls out the moment to let go.
class PourGauge : public Component {
public:
    BIND(Node, Panel, MoveLine, HoldTitle, LetGoTitle);
    BIND(Widget, Poured, Coming, GreenGlow);

    void appear();
    void Show(const PourRule& pour);
    void shake();
    Tween drain(float seconds);
    void leave();

private:
    void showLevels(float marker, float restingPlace);
};
