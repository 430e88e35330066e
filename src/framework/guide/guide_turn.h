#pragma once
#include "engine/engine.h"

/// Guides that come up in the yard take turns, after the queued popups and the yard's own lessons:
///     co_await GuideTurn::free();
///     GuideTurn turn;               // given back however the routine ends; queued popups wait until then
class GuideTurn {
public:
    static bool isFree();  ///< the yard stands open, and nothing else has it or waits for it
    static Wait free();    ///< until it has been so for a moment

    GuideTurn();
    ~GuideTurn();
    GuideTurn(const GuideTurn&) = delete;

private:
    static inline ClassWide<bool> taken;
};
