/*
 * Passes calls between threads through a queue under a lock, which all copies of a mailbox share.
 */
#include "engine/core/mailbox.h"
#include "engine/core/log.h"
#include <mutex>

struct Mailbox::Letters {
    std::mutex mutex;
    std::vector<std::function<void()>> calls;
};

Mailbox::Mailbox() : letters(std::make_shared<Letters>()) {}

void Mailbox::post(std::function<void()> call) const {
    std::lock_guard lock(letters->mutex);
    letters->calls.push_back(std::move(call));
}

void Mailbox::deliver() const {
    std::vector<std::function<void()>> calls;
    {
        std::lock_guard lock(letters->mutex);
        // Taken out under the lock but run without it, so that a call may post again; the new one
        // waits for the next delivery.
        calls.swap(letters->calls);
    }
    for (auto& call : calls) guarded("call from another thread", call);
}
