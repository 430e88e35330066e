// ./play --bench-repair [COUNT]: plays repairs in a row, draws every frame, and prints what each tool's frames cost.
#include "debug/bench/meter.h"
#include "engine/app/session.h"
#include "engine/device/window.h"
#include "engine/draw/gl.h"
#include "engine/draw/renderer.h"
#include "engine/draw/scene_loader.h"
#include "engine/script/player.h"
#include "framework/game/game_manager.h"
#include "repair/tool.h"
#include <cstdio>
#include <map>

namespace {
constexpr double longestGoodFrame = 33;  // milliseconds
constexpr const char* jobs[] = {
    "1001000 Bubble Water SheetMetal Rust Scratch Ignition",
    "1012000 AddOil GlassWater ChangeAirChip ChangeOilChip AddElectricity AntiFreeze",
    "1028000 ChangeBumper ChangeWheel",
};

/// What the frame that is about to be played shows; empty while a scene loads.
std::string phaseNow() {
    auto room = GameRepairRoomManager::Instance;
    if (!room || GameManager::InLoading) return "";
    if (room->Finishing()) return "(finish)";
    return room->CurOpeBase ? nameOf(room->CurOpeBase->SelfOpe->Type) : "(arrival)";
}

class RepairBench : public ScriptStage {
public:
    explicit RepairBench(const Options& options) : session(options), renderer(session.startDrawing()) {}

    void run(int repairs) {
        world().openScene(scenePath(SceneId::Init));
        world().preloadScene = [this](const std::string& path) { return loader.prepare(path); };  // as in the window
        for (int done = 0; done < repairs; ++done) {
            std::string job = jobs[done % std::size(jobs)];
            ScriptPlayer::Progress progress{.patience = 40};
            ScriptPlayer(*this, progress)
                .play(
                    Script::fromText("repair " + job + "\n finish repair \n tap EndRepairBtn \n wait scene CarsSell"));
            std::printf("after repair %d: at most %d MB\n", done + 1, megabytesInUse());
        }
        printCosts();
    }

private:
    DateTime& clockAtLaunch() override { return clock; }

    void playFrame() override {
        std::string phase = phaseNow();
        Cost cost = measure(1, [this] {
            world().frame();
            renderer.draw();
            glFinish();
        });
        if (!phase.empty()) costs[phase].push_back(cost.unhindered);
    }

    void printCosts() {
        std::printf("%-16s %7s %7s %7s %7s %7s\n", "ms, free cores", "frames", "middle", "99 %", "worst", "over 33");
        for (auto& [phase, times] : costs) {
            std::ranges::sort(times);
            std::printf("%-16s %7zu %7.1f %7.1f %7.1f %7td\n", phase.c_str(), times.size(), times[times.size() / 2],
                        times[times.size() * 99 / 100], times.back(),
                        times.end() - std::ranges::upper_bound(times, longestGoodFrame));
        }
    }

    Window window{Window::OffScreen()};
    Session session;
    Renderer& renderer;
    SceneLoader loader;
    DateTime clock;
    std::map<std::string, std::vector<double>> costs;
};

const Command bench("--bench-repair", "plays ten repairs, or so many, and prints what their frames cost",
                    [](const Options& options) {
                        RepairBench(options).run(options.arguments.empty() ? 10 : std::stoi(options.arguments[0]));
                        return 0;
                    });
}
