#pragma once
#include "engine/device/services.h"
#include <future>
#include <optional>
#include <thread>
#include <unistd.h>

/// Work on a thread of its own, which may hang for good: nothing waits for it beyond its time limit, and it outlives
/// whoever sent it. So the work must own all that it touches.
template<class Result> class Errand {
public:
    using Clock = std::chrono::steady_clock;
    static Clock::time_point in(double seconds) {
        return Clock::now() + std::chrono::milliseconds(int(seconds * 1000));
    }

    Errand(double timeLimit, std::function<Result()> work) : deadline(in(timeLimit)) {
        std::packaged_task<Result()> task(std::move(work));
        future = task.get_future().share();
        std::thread([task = std::move(task)]() mutable {
            dropFilesOfTheGame();
            task();
        }).detach();
    }

    /// Where frames take no real time, as in scripts, this waits: else a game would run for minutes meanwhile.
    bool isOver() const {
        return endsBy(deviceServices().inRealTime ? Clock::now() : deadline) || Clock::now() >= deadline;
    }
    bool endsBy(Clock::time_point moment) const { return future.wait_until(moment) == std::future_status::ready; }
    bool runs() const { return !endsBy(Clock::now()); }  ///< even if beyond its limit
    Result resultOr(Result late) const { return runs() ? late : future.get(); }

private:
    /// A share that hangs keeps its thread even when the process is killed. With it the files would stay open, and the
    /// lock on one of them would let no other launch in.
    static void dropFilesOfTheGame() { close_range(STDERR_FILENO + 1, ~0u, CLOSE_RANGE_UNSHARE); }

    Clock::time_point deadline;
    std::shared_future<Result> future;
};
