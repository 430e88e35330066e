#pragma once
#include "engine/engine.h"

/// The hand that shows an idle player what to do. Places count from the middle of the screen and mean its fingertip.
class ComHandTip : public Component {
public:
    BIND(Node, Finger);
    BIND(Widget, Ripple);

    void restAt(vec2 place);  ///< presses that spot, again and again
    /// The same, so far from the key's middle. A touch on the hand is one on the key.
    void restOn(Ref<Node> key, vec2 beside);
    /// Drags on a smooth way through the places, from the start again and again.
    void moveAlong(const std::vector<vec2>& places, float seconds);
    void Hide();

private:
    void appear(bool drags);
};
