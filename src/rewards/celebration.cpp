/*
 * Plays the party effects of reward screens: confetti followed by a slow flutter, and streaks that
 * cross the window in an endless loop of delayed tweens.
 */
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
    constexpr float leastReach = 1200, longest = 600, crossTime = 1.5f, stagger = 0.3f;
    // They wait beyond the window's edge, however wide it is.
    const float reach = std::max(leastReach, (ui::screen().size.x + longest) / 2 + 1);
    int index = 0, half = int(node().children().size()) / 2;
    for (Node* streak : node().children()) {
        bool upper = index < half;
        float from = upper ? reach : -reach;
        streak->position.x = from;
        // Of six streaks, the upper start after 0, 0.3 and 0.6 s, the lower after 0.3, 0.6 and 0.9
        // s.
        moveXTo(streak, -from, crossTime).delay(stagger * float(upper ? index : index - half + 1)).repeat();
        ++index;
    }
}
