#pragma once
#include "services/cloud/parcel.h"
#include <atomic>
#include <chrono>
#include <mutex>

/// Does the file work in the shared folder, as a process of its own (src/courier.cpp). A share that hangs holds every
/// process that touches it, even a killed one. So it is the courier that gets stuck; the game plays on and ends without
/// it. Calls may come from any thread, and take turns.
class Courier {
public:
    Courier(std::string folder, double secondsForEachFile);
    ~Courier();  ///< the process ends what it is doing, and goes

    /// An order of `SharedFolder::answer`. None when the answer is late: then this courier is killed. The next one sets
    /// off when it is gone, and as much time has passed again.
    std::optional<Parcel> ask(Parcel order, size_t files = 1);
    /// The game ends: whoever waits gets no answer. An order that has been sent is still carried out.
    void leave() { left = true; }

    int process() const { return pid; }  ///< 0: none is under way

private:
    bool isThere();
    bool start();
    bool answers(double seconds) const;
    bool hasGone();
    void giveUp();

    const std::string folder;
    const double secondsForEachFile;
    std::mutex turn;
    std::atomic<bool> left = false;
    std::atomic<int> pid = 0;
    int socket = -1;       ///< none while the courier has been given up and has not gone yet
    bool working = false;  ///< it has got an order, and not answered
    std::chrono::steady_clock::time_point restsUntil;  ///< after one has been given up
};
