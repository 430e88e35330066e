#pragma once
#include "engine/engine.h"

/// Base of the services on the service object. Each is started once, in the order of the template, after the game's
/// data is loaded and the back ends stand below the object.
class ZubBasicService : public Component {
public:
    virtual void InitService() {}
};
