#pragma once
#include "engine/device/services.h"
#include <future>
#include <thread>

/// Work on a thread of its own. It outlives whoever sent it, so it must own all that it touches.
template<class Result> class Errand {
public:
    using Clock = std::chrono::steady_clock;
    static Clock::time_point in(double seconds) {
        return Clock::now() + std::chrono::milliseconds(int(seconds * 1000));
    }

    explicit Errand(std::function<Result()> work) {
        std::packaged_task<Result()> task(std::move(work));
        future = task.get_future().share();
        std::thread(std::move(task)).detach();
    }

    /// Where frames take no real time, as in scripts, this waits: else a game would run for minutes meanwhile.
    bool isOver() const {
        if (!deviceServices().inRealTime) future.wait();
        return endsBy(Clock::now());
    }
    bool endsBy(Clock::time_point moment) const { return future.wait_until(moment) == std::future_status::ready; }
    Result result() const { return future.get(); }  ///< waits for it

private:
    std::shared_future<Result> future;
};
