#pragma once
#include "framework/popups/popup.h"

/// Guides that come up in the yard take turns, after the queued popups and the yard's own lessons:
///     co_await GuideTurn::free();
///     GuideTurn turn;               // given back however the routine ends; queued popups wait until then
class GuideTurn {
public:
    static bool isFree();  ///< the yard stands open, and nothing else has it or waits for it
    static Wait free();    ///< until it has been so for a moment
    /// Until nothing lies over that popup, or over the room. While either comes up, the bars above still answer, and
    /// what they open would hide whatever begins then.
    static Wait uncovered(Ref<ZubPopupBase> popup = nullptr);

    GuideTurn();
    ~GuideTurn();
    GuideTurn(const GuideTurn&) = delete;

private:
    static inline ClassWide<bool> taken;
};
