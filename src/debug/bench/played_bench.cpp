/*
 * Runs a script frame by frame, drawing each one, and files its cost under the phase that the
 * derived class names. The script player calls back into `playFrame`; `printCosts` comes after the
 * last script and sums up each phase.
 */
#include "debug/bench/played_bench.h"
#include "core/scene_id.h"
#include "debug/bench/meter.h"
#include <cstdio>

PlayedBench::PlayedBench(const Options& options) : session(options), renderer(session.startDrawing()) {
    world().openScene(scenePath(SceneId::Init));
    world().preloadScene = [this](const std::string& path) { return loader.prepare(path); };
}

void PlayedBench::play(const std::string& lines) {
    ScriptPlayer::Progress progress{.patience = 40};
    ScriptPlayer(*this, progress).play(Script::fromText(lines));
}

void PlayedBench::playFrame() {
    // Asked before the frame, since the frame itself may change the phase.
    std::string phase = phaseNow();
    Cost cost = measure(1, [this] {
        world().frame();
        renderer.draw();
        glFinish();
    });
    if (!phase.empty()) costs[phase].push_back(cost.unhindered);
}

void PlayedBench::printCosts() {
    constexpr double longestGoodFrame = 33;  // milliseconds
    std::printf("%-16s %7s %7s %7s %7s %7s\n", "ms, free cores", "frames", "middle", "99 %", "worst", "over 33");
    for (auto& [phase, times] : costs) {
        std::ranges::sort(times);
        // No list is empty, as a phase is entered with its first cost. Of 200 sorted times, the 99
        // % column shows the one at index 198.
        std::printf("%-16s %7zu %7.1f %7.1f %7.1f %7td\n", phase.c_str(), times.size(), times[times.size() / 2],
                    times[times.size() * 99 / 100], times.back(),
                    times.end() - std::ranges::upper_bound(times, longestGoodFrame));
    }
}
