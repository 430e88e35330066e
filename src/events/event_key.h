#pragma once
#include "engine/engine.h"

/// Base of the controllers that have a key on the main screen (`<Events.Key>`). The key is a child of theirs: when
/// nothing is left to win it hides, and they go on working.
class EventKey : public Component {
public:
    BIND(Node, KeyLook, RedPointUi);
    BIND_OPTIONAL(Text, ProgressText);
};
