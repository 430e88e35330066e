#pragma once
#include "selling/bubbles.h"

// What the events that stand in the yard have in common.

vec2 placeInYard(vec3 point);  ///< where the yard's camera shows it on the screen

/// For cash that is stored already: its sum floats up from a place of the screen, and then flies to the bar.
void showCashDrop(int amount, vec2 place);

/// A bubble over the node "Spot" of the thing that it belongs to: `<Events.Bubble>`. A tap on it is one on that thing.
class EventBubble : public YardBubble {
public:
    SETTING(std::string, spot, "Spot");

    void Hide() override;
    void onCreate() override;
};
