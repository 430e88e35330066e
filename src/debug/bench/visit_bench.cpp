// The row "visit" of ./play --bench-window: what a long visit leaves in memory.
#include "core/scene_id.h"
#include "debug/bench/bench.h"
#include "debug/bench/meter.h"
#include "debug/trader/trader.h"
#include "engine/app/session.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "engine/draw/scene_loader.h"
#include "engine/script/player.h"
#include <cstdio>
#include <filesystem>
#include <thread>

namespace {

/// On the disk, as a player's saves are: in memory they would count as its growth.
class ScratchSaves {
public:
    explicit ScratchSaves(Options options) : options(std::move(options)) {
        std::string folder = std::filesystem::temp_directory_path() / "visit-XXXXXX";
        if (!mkdtemp(folder.data())) throw std::runtime_error("cannot make the folder " + folder);
        this->options.saveFolder = folder;
    }
    ~ScratchSaves() { std::filesystem::remove_all(options.saveFolder); }
    ScratchSaves(const ScratchSaves&) = delete;

    Options options;
};

/// The scripted player trades, repairs, chats, races, tunes and shops as fast as the machine can.
class Visit : public ScriptStage {
public:
    explicit Visit(const Options& options) : session(options), renderer(session.startDrawing()) {
        world().openScene(scenePath(SceneId::Init));
        world().preloadScene = [this](const std::string& path) { return loader.prepare(path); };
        for (auto line :
             {"set GamePopCurLevelKey 8", "set WinNums 12", "launch CarsSell step 100000", "give currency Gold 500000"})
            player.run(line);
    }

    /// Looks at it each two minutes, always in the yard, and returns the least: that much stays.
    int megabytesInTenMinutes() {
        int least = 1 << 20;
        for (double end = world().clocks.real + 10 * minutes; world().clocks.real < end;) {
            for (double next = world().clocks.real + 2 * minutes; world().clocks.real < next;) trader.move();
            player.run("enter CarsSell");
            player.pass(8);
            least = std::min(least, megabytesNow());
        }
        return least;
    }

private:
    DateTime& clockAtLaunch() override { return clock; }

    void playFrame() override {
        constexpr int framesAPicture = 12;
        using namespace std::chrono_literals;
        if (world().sceneLoading()) std::this_thread::sleep_for(2ms);  // for the threads that unpack its pictures
        world().frame();
        if (world().frameNumber % framesAPicture == 0) renderer.draw();
    }

    Window window{Window::OffScreen()};
    Session session;
    Renderer& renderer;
    SceneLoader loader;
    DateTime clock = DateTime::of(2024, 3, 5, 12);
    ScriptPlayer::Progress progress{.patience = 60};
    ScriptPlayer player{*this, progress};
    Trader trader{player, Trader::hasty, 1};
};

}

void printVisit(const Options& options) {
    const int tens = std::max(1, options.numberAt(1, 60) / 10);
    const ScratchSaves saves(options);
    Visit visit(saves.options);
    std::printf("visit: megabytes that stay, by tens of minutes:");
    for (int ten = 0; ten < tens; ++ten) {
        std::printf(" %d", visit.megabytesInTenMinutes());
        std::fflush(stdout);
    }
    std::printf("   goal: none 10 above the first\n\n");
}
