#pragma once
#include "engine/engine.h"

/// The refit screen, as far as the workshop needs it: it opens the screen, lends it the camera and passes on the back
/// key.
class RefitScreen : public Component {
public:
    virtual void ShowRefitUis() = 0;  ///< the car stands in its place
    virtual void ClickChildBtn(std::string pName) = 0;
    virtual void CleanUi() = 0;
    ACTIONS(ClickChildBtn);
};
