#pragma once
#include "framework/widgets/relays.h"

/// Granny on her plinth, "Trophy_001": of stone until races have won her, then gilded, and proud of it when tapped.
class ModelWorkerStatue : public Component {
public:
    BIND(Node, Stone, Gilded, Sparkle);
    BIND(GameTappedHandler, Statue);
    Event<> tappedWhileGrey;

    static Ref<ModelWorkerStatue> placeOn(Node* spot);  ///< in place of whatever stands there

    void onCreate() override;

private:
    void tapped();
};
