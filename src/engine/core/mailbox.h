#pragma once
#include <functional>
#include <memory>

/// How another thread reaches the game: what it posts is called at the start of the next frame. A thread keeps its own
/// copy of `world().mailbox`, which stays safe to use when that world has ended.
class Mailbox {
public:
    Mailbox();
    void post(std::function<void()> call) const;
    void deliver() const;  ///< on the main thread

private:
    struct Letters;
    std::shared_ptr<Letters> letters;
};
