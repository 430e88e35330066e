#pragma once
#include "engine/ui/ui.h"
#include "racing/drive/statistics.h"

/// A name or a pointer that floats over a car while that is near enough to be told apart.
class RacerTag : public Component {
public:
    BIND_OPTIONAL(Text, NameText);
    SETTING(vec2, seenBetween, vec2(8, 45));  ///< metres from the camera

    void follow(Node* car, const Rundo::Statistics& racer);
    void onLateFrame() override;

private:
    vec3 onScreen() const;
    bool isCovered() const;  ///< by that of a nearer car

    Ref<Node> target;
};
