#pragma once
#include "engine/engine.h"

/// The advert with which the game begins.
class Newspaper : public Component {
public:
    BIND(Widget, Background, Tip);
    BIND(Node, Paper);

    /// It whirls in, waits for a tap, goes, and destroys itself.
    Routine beRead();
};
