#pragma once
#include "engine/space/collider.h"
#include "framework/widgets/numbers.h"
#include "framework/widgets/relays.h"

/// What the player touches of the hungry car: "Game2022WorkerCallTapUi". It stands where the car does.
class Game2022WorkerCallTapUi : public Component {
public:
    enum Look { none = -1, callsForFuel, atThePump };

    BIND(GameTappedHandler, TapHander);
    BIND_LIST(Node, UiGroups);            ///< by look
    SETTING(std::vector<vec3>, reaches);  ///< the size of the target's collider, by look
    BIND(GameProgressBar, ProgressBar);
    BIND(Node, Nozzle, HandTip);
    Look CurType = none;

    void InitUi(Look pType);
    bool isUnderFinger() const;
    void tiltNozzle(bool pours);  ///< by a frame's way
};
