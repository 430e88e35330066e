#pragma once
#include "engine/ui/widget.h"

/// Moves the panel up or down, as far as the screen has room, until none of its prices lies where a finger has just
/// tapped: who taps on there, however calmly, has not read them. Those in lists stay.
void keepPricesFromTap(Widget& panel);

/// Beside what fills the screen and has a price at its lower end. It ends above that finger until another popup covers
/// it: rewards are collected higher up.
class EndsAboveTap : public Component {
public:
    void onFirstFrame() override;
};
