// ./play --bench-repair [COUNT]: plays repairs in a row, draws every frame, and prints what each tool's frames cost.
#include "debug/bench/meter.h"
#include "debug/bench/played_bench.h"
#include "framework/game/game_manager.h"
#include "repair/tool.h"
#include <cstdio>

namespace {
// Each line is a car's type and the tools its repair needs; between them they set the tools that
// get measured.
constexpr const char* jobs[] = {
    "1001000 Bubble Water SheetMetal Rust Scratch Ignition",
    "1012000 AddOil GlassWater ChangeAirChip ChangeOilChip AddElectricity AntiFreeze",
    "1028000 ChangeBumper ChangeWheel",
};

class RepairBench : public PlayedBench {
public:
    using PlayedBench::PlayedBench;

    void run(int repairs) {
        for (int done = 0; done < repairs; ++done) {
            // Starts over after the last job: the fourth repair is the first job again, and its
            // frames join the same phases.
            std::string job = jobs[done % std::size(jobs)];
            play("repair " + job + "\n finish repair \n tap EndRepairBtn \n wait scene CarsSell");
            std::printf("after repair %d: at most %d MB\n", done + 1, megabytesInUse());
        }
        printCosts();
    }

private:
    // Names the tool in use, so that one tool's frames from several repairs are put together.
    // Loading and the time outside the room give an empty name and are not counted; the end of a
    // repair comes before the tool, which may still be set then.
    std::string phaseNow() const override {
        auto room = GameRepairRoomManager::Instance;
        if (!room || GameManager::InLoading) return "";
        if (room->finishing()) return "(finish)";
        return room->CurOpeBase ? nameOf(room->CurOpeBase->SelfOpe->Type) : "(arrival)";
    }
};

const Command bench("--bench-repair", "plays ten repairs, or so many, and prints what their frames cost",
                    [](const Options& options) {
                        RepairBench(options).run(options.numberAt(0, 10));
                        return 0;
                    });
}
