#include "rewards/celebration.h"

COMPONENT(Celebration);
COMPONENT(CrossingStreaks);

void Celebration::play() {
    Bursts->show();
    Flutter->node().show();
    Flutter->alpha = 0;
    fadeTo(Flutter, 1, 0.6f).delay(0.7f);
}

void CrossingStreaks::onCreate() {
    constexpr float reach = 1200, crossTime = 1.5f, stagger = 0.3f;
    int index = 0, half = int(node().children().size()) / 2;
    for (Node* streak : node().children()) {
        bool upper = index < half;
        float from = upper ? reach : -reach;
        streak->position.x = from;
        moveXTo(streak, -from, crossTime).delay(stagger * float(upper ? index : index - half + 1)).repeat();
        ++index;
    }
}
