/*
 * Polls the back key each frame and, on a press, asks the listeners from the newest down until one
 * returns true.
 */
#include "framework/popups/back_key.h"
#include "framework/single_instance.h"
#include <algorithm>

COMPONENT(ZubBackEventService);

// Takes out the first matching entry; an unknown listener changes nothing.
void ZubBackEventService::RemoveListener(IBackEventLister* pListener) {
    auto& all = *allBackEventListeners;
    if (auto first = std::ranges::find(all, pListener, &Ref<IBackEventLister>::get); first != all.end())
        all.erase(first);
}

void ZubBackEventService::ProcessBackEvent() {
    std::erase_if(*allBackEventListeners, [](auto& listener) { return !listener; });
    auto listeners = *allBackEventListeners;  // an answer may change the list
    // Each reference is tested again, since an earlier answer may have destroyed a listener still
    // in the copy.
    for (auto listener = listeners.rbegin(); listener != listeners.rend(); ++listener)
        if (*listener && (*listener)->ProcessBackKeyEvent()) return;
}

void ZubBackEventService::onCreate() { becomeInstance(this); }

void ZubBackEventService::onFrame() {
    if (world().keys.pressed(KeyCode::back)) ProcessBackEvent();
}
