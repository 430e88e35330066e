#include "rewards/celebration.h"

COMPONENT(Celebration);

void Celebration::play() {
    Bursts->show();
    Flutter->node().show();
    Flutter->alpha = 0;
    fadeTo(Flutter, 1, 0.6f).delay(0.7f);
}
