// ./play --bench-window [WORD]: what the player gets, in a real window and in real time. It prints, and never judges.
#include "core/scene_id.h"
#include "debug/bench/bench.h"
#include "debug/bench/meter.h"
#include "debug/bench/window_rows.h"
#include "engine/app/session.h"
#include "engine/app/window_loop.h"
#include "engine/device/services.h"
#include "engine/script/player.h"
#include "framework/game/game_manager.h"
#include <cstdio>
#include <sched.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

/// Plays one row. What happens behind a loading screen does not count.
class WindowBench : public ScriptStage {
public:
    // The scene is opened only in the body, when the members below have already made the window,
    // the session and the loop. Nothing counts yet, so what the opening shows is not kept.
    explicit WindowBench(Options options) : window("bench", options.size), session(options) {
        world().openScene(scenePath(SceneId::Init));
        // playFrame() clears isStill before the loop's turn and reads it afterwards, so a turn
        // that shows nothing is taken as one where something changed.
        loop.onShown = [this](WindowLoop::Shown shown) {
            if (counts && shown.isNew) pictures.push_back(shown);
            isStill = !shown.isNew;
        };
    }

    // The way there runs with measuring false, so it adds nothing to the figures. Nothing sets
    // measuring back or empties the sums: one object serves one row, and printRow() makes a new
    // one for each.
    void run(const WindowRow& row) {
        play(row.wayThere);
        measuring = true;
        play(row.measured);
        print();
    }

private:
    // The script gets this object as its stage, so the frames it asks for go through playFrame()
    // below and are measured there.
    void play(const std::string& lines) {
        ScriptPlayer::Progress progress{.patience = 60};
        ScriptPlayer(*this, progress).play(Script::fromText(lines));
    }

    // One turn of the real window loop, with its costs read before and after. A closed window
    // throws, as the script would otherwise go on waiting for frames that nobody sees.
    void playFrame() override {
        if (deviceServices().quitWanted) throw ScriptFailure("the window was closed");
        // Set before the loop's turn, because onShown reads it. Both flags are needed to leave a
        // frame out: a loading screen before GameEntered still counts.
        counts = measuring && !(GameManager::GameEntered && GameManager::InLoading);
        isStill = false;
        const double start = WindowLoop::secondsNow(), before = processorSeconds(), own = threadSeconds();
        loop.playFrame();
        // The frame has been played all the same; only its cost is dropped.
        if (!counts) return;
        const double turn = WindowLoop::secondsNow() - start;
        seconds += turn;
        // Time without a new picture is kept apart, so that a scene at rest does not lower the
        // pictures a second.
        if (isStill) stillSeconds += turn;
        processor += processorSeconds() - before;
        // This takes the thread's own time and not the turn's, so waiting for the display does not
        // pass for a stall.
        longestStall = std::max(longestStall, threadSeconds() - own);
    }

    void print() const {
        // At least 1, so that a row without any new picture divides by no zero.
        const double count = double(std::max<size_t>(pictures.size(), 1));
        auto over = [&](double limit) {
            return std::ranges::count_if(pictures, [&](auto& each) { return each.seconds > limit; });
        };
        // The smallest begins at 1, so a view drawn at full size or larger prints as 1.
        double worst = 0, smallest = 1;
        for (const WindowLoop::Shown& shown : pictures) {
            worst = std::max(worst, shown.seconds);
            smallest = std::min<double>(smallest, shown.scale);
        }
        // Only pictures that have a gap are the whole here. With 200 gaps, of which 10 exceed 0.02
        // s, the column shows 5.0 %.
        const double gaps = double(std::ranges::count_if(pictures, [](auto& each) { return each.gap > 0; }));
        const double longGaps = double(std::ranges::count_if(pictures, [](auto& each) { return each.gap > 0.02; }));
        // 600 pictures in 12 s, of which 2 s were still, print as 600 / (12 - 2) = 60.0 a second.
        // What is over 1/60 s is printed as a share, what is over 1/30 s as a plain number of
        // pictures.
        std::printf("%8.1f %5.2f %7.1f %% %6.1f %% %7td %6.0f %6.0f %6.0f %% %7.1f %5d",
                    double(pictures.size()) / (seconds - stillSeconds), smallest, 100 * double(over(1 / 60.0)) / count,
                    100 * longGaps / std::max(gaps, 1.0), over(1 / 30.0), 1000 * worst, 1000 * longestStall,
                    100 * processor / seconds, 1000 * processor / count, megabytesInUse());
    }

    // The order of these three matters: members are made from the top down, and the loop takes the
    // window and the renderer that the session starts.
    Window window;
    Session session;
    WindowLoop loop{window, session.startDrawing(), 60};
    bool measuring = false, counts = false, isStill = false;
    std::vector<WindowLoop::Shown> pictures;
    // Sums over the counted frames only, but for longestStall, which is the greatest single one.
    double seconds = 0, stillSeconds = 0, processor = 0, longestStall = 0;
};

/// Before the graphics start: the rasteriser makes a thread for each core.
void useCores(int count) {
    // `allowed` is what the process may use now; `chosen` is taken out of it, so the new mask
    // names no core that was forbidden before.
    cpu_set_t allowed, chosen;
    sched_getaffinity(0, sizeof allowed, &allowed);
    CPU_ZERO(&chosen);
    // Takes the lowest cores first. With 0, 2, 4 and 6 allowed and a count of 2 it chooses 0 and
    // 2; with a count of 8 it ends with all four.
    for (int core = 0; core < CPU_SETSIZE && CPU_COUNT(&chosen) < count; ++core)
        if (CPU_ISSET(core, &allowed)) CPU_SET(core, &chosen);
    // This binds the calling thread, and threads made later inherit it. Those that already run
    // would keep their old cores.
    sched_setaffinity(0, sizeof chosen, &chosen);
    // Mesa's software rasteriser reads this variable when it starts. It gets the number really
    // chosen, which may be smaller than the one asked for.
    setenv("LP_NUM_THREADS", std::to_string(CPU_COUNT(&chosen)).c_str(), true);
}

/// So that no row finds the shaders, the memory or the threads of another. False when it has failed.
bool inOwnProcess(const std::function<void()>& work) {
    // The child inherits a copy of the buffer: without this, the row's name would be printed
    // twice.
    std::fflush(stdout);
    const pid_t child = fork();
    if (child == 0) {
        try {
            // An exception must not get past this block, or the child would return into
            // printTable() and play the rest of the table beside its parent.
            work();
        } catch (const std::exception& failure) {
            std::fprintf(stderr, "FAILED %s\n", failure.what());
            std::_Exit(1);
        }
        // _Exit() does not flush, so the figures must be out before it.
        std::fflush(stdout);
        // Unlike exit(), this runs no destructors of static objects; the child leaves what it has
        // copied from its parent alone.
        std::_Exit(0);
    }
    int status = 0;
    // A failed fork gives -1 and stops at the first test. The status is 0 only for a normal end
    // with code 0, so a crash counts as a failure too.
    return child > 0 && waitpid(child, &status, 0) == child && status == 0;
}

// Prints one line for each number of cores, and goes on after a failure, which only turns the
// result to false.
bool printRow(const Options& options, const WindowRow& row) {
    bool fine = true;
    for (int cores : row.cores) {
        // A line has three writers in turn: the name comes from here, the figures from the child,
        // and the goal from here again once the child has ended.
        std::printf("%-22s %5d ", row.name.c_str(), cores);
        fine &= inOwnProcess([&] {
            // Cores and variables are set before WindowBench is made, since its members already
            // start the drawing. Being set in the child, they end with it.
            useCores(cores);
            if (row.firstLaunch) setenv("MESA_SHADER_CACHE_DISABLE", "true", true);
            WindowBench(options).run(row);
        });
        // The goal stands once, beside the first number of cores: for 8, 4 and 2 that is the line
        // of 8.
        std::printf("   %s\n", cores == row.cores.front() ? row.goal.c_str() : "");
    }
    return fine;
}

int printTable(const Options& options) {
    if (!Window::hasDisplay()) throw std::runtime_error("this needs a display; tools/bench.sh brings one");
    const std::string word = options.arguments.empty() ? "" : options.arguments[0];
    // The word is compared with the beginning of a name: "showroom" picks "showroom, turning" and
    // "showroom, earning". An empty word fits every name.
    auto wanted = [&](const std::string& name) { return word == "all" || name.starts_with(word); };
    bool fine = !wanted("moving workshop") || inOwnProcess([&] { printMovingWorkshop(options); });
    // Only the exact word brings the long visit, and then no table is printed; neither "all" nor
    // an empty word plays it.
    if (word == "visit") return inOwnProcess([&] { printVisit(options); }) ? 0 : 1;
    std::printf(
        "Times are milliseconds. a second: pictures, while anything changes. view: the smallest that the 3D view was\n"
        "drawn. gaps: how many of those between two pictures exceed 20. own: the longest that the game's thread "
        "worked\n"
        "on one frame, which a busy machine hardly changes. each: processor time a picture.\n\n");
    std::printf("%-22s %5s %8s %5s %9s %8s %7s %6s %6s %8s %7s %5s   %s\n", "", "cores", "a second", "view",
                "over 16.7", "gaps", "over 33", "worst", "own", "one core", "each", "MB", "goal (and 250 MB)");
    for (const WindowRow& row : mainWindowRows())
        if (wanted(row.name)) fine &= printRow(options, row);
    // An empty word would fit these rows as well, so it is ruled out here.
    for (const WindowRow& row : furtherWindowRows())
        if (!word.empty() && wanted(row.name)) fine &= printRow(options, row);
    return fine ? 0 : 1;
}

const Command bench("--bench-window", "plays in a window for some minutes, and prints what the player gets",
                    printTable);

}
