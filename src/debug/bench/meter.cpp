/*
 * Times a piece of work by three clocks at once: the wall, the calling thread, and each other
 * thread of the process. `measure` lists the threads, repeats the work and takes the middle of
 * each figure. Threads that start during the work are not in the list, so their time is missing
 * from the sums.
 */
#include "debug/bench/meter.h"
#include <algorithm>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <sys/resource.h>
#include <unistd.h>
#include <vector>

static double milliseconds(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return time.tv_sec * 1e3 + time.tv_nsec / 1e6;
}

/// The software rasteriser's threads work while the caller waits. Linux numbers a thread's clock after its id.
static std::vector<clockid_t> clocksOfOtherThreads() {
    std::vector<clockid_t> clocks;
    for (const auto& entry : std::filesystem::directory_iterator("/proc/self/task"))
        if (int id = std::stoi(entry.path().filename()); id != gettid())
            clocks.push_back(clockid_t(~unsigned(id) << 3 | 6));
    return clocks;
}

static Cost measureOnce(const std::vector<clockid_t>& others, const std::function<void()>& work) {
    std::vector<double> starts;
    for (clockid_t clock : others) starts.push_back(milliseconds(clock));
    double wall = milliseconds(CLOCK_MONOTONIC), caller = milliseconds(CLOCK_THREAD_CPUTIME_ID);
    work();
    caller = milliseconds(CLOCK_THREAD_CPUTIME_ID) - caller;
    Cost cost{milliseconds(CLOCK_MONOTONIC) - wall, caller, caller};
    for (size_t i = 0; i < others.size(); ++i) {
        // The clock of a thread that has ended cannot be read and gives 0, which would make the
        // difference negative.
        double spent = std::max(0.0, milliseconds(others[i]) - starts[i]);
        // If the caller takes 4 ms and two others 3 and 9, this becomes 13 and the sum over all
        // threads 16.
        cost.unhindered = std::max(cost.unhindered, caller + spent);
        cost.processor += spent;
    }
    return cost;
}

Cost measure(int runs, const std::function<void()>& work) {
    const auto others = clocksOfOtherThreads();
    std::vector<Cost> costs;
    while (runs--) costs.push_back(measureOnce(others, work));
    // Each figure is sorted by itself, so the three may come from different runs. Of 120 runs it
    // takes the 61st; there must be at least one.
    auto middle = [&](double Cost::* part) {
        std::sort(costs.begin(), costs.end(), [&](const Cost& a, const Cost& b) { return a.*part < b.*part; });
        return costs[costs.size() / 2].*part;
    };
    return {middle(&Cost::usual), middle(&Cost::unhindered), middle(&Cost::processor)};
}

double processorSeconds() { return milliseconds(CLOCK_PROCESS_CPUTIME_ID) / 1000; }
double threadSeconds() { return milliseconds(CLOCK_THREAD_CPUTIME_ID) / 1000; }

int megabytesNow() {
    long all = 0, resident = 0;  // pages
    std::ifstream("/proc/self/statm") >> all >> resident;
    // With pages of 4096 bytes, 25600 of them are 100 MB.
    return int(resident * sysconf(_SC_PAGESIZE) >> 20);
}

int megabytesInUse() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    // Linux gives this peak in kilobytes.
    return int(usage.ru_maxrss / 1024);
}
