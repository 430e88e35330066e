#pragma once
#include "engine/engine.h"

/// On a text: how many pictures a second the window gets to draw, as the mean of their single rates, in game time.
class ComFPSCounter : public Component {
public:
    SETTING(float, UpdateInterval, 0.3f);  ///< seconds

    void onFirstFrame() override;

private:
    void count(float seconds);

    Ref<Text> _text;
    double _framesAccumulated = 0;
    int _framesDrawnInTheInterval = 0;
    float _timeLeft = 0;
};
