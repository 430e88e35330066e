#pragma once
#include "engine/engine.h"
#include <optional>

/// Where a willing player taps next in the open chat; nothing while it runs by itself.
std::optional<vec2> nextPointInChat();
