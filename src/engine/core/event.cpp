/*
 * Keeps listeners in order in a shared list, which is copied before a change only when something
 * else still holds it. A raise holds the list while it walks, so a listener that adds or removes
 * others changes a copy.
 */
#include "engine/core/event.h"
#include "engine/core/log.h"

std::vector<EventList::Listener>& EventList::own() {
    if (!listeners) listeners = std::make_shared<std::vector<Listener>>();
    else if (listeners.use_count() > 1) listeners = std::make_shared<std::vector<Listener>>(*listeners);
    return *listeners;
}

void EventList::append(Listener listener) {
    auto& all = own();
    std::erase_if(all, [](const Listener& old) { return !old.owner; });
    all.push_back(std::move(listener));
}

void EventList::removeLatest(Living* owner, const Key& key) {
    auto& all = own();
    for (auto it = all.rbegin(); it != all.rend(); ++it)
        if (it->owner == owner && it->key == key) {
            all.erase(std::next(it).base());
            return;
        }
}

void EventList::raise(void* arguments) const {
    auto snapshot = listeners;
    if (!snapshot) return;
    // The owner is read just before its call, so a listener whose owner an earlier call destroyed
    // is skipped.
    for (auto& listener : *snapshot)
        if (listener.owner) guarded("listener", [&] { listener.call(arguments); });
}
