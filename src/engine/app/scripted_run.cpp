// A script played on the real game. Each launch of a script that kills or restarts is a process of its own, so that
// nothing but the saved files carries over.
#include "engine/app/application.h"
#include "engine/app/session.h"
#include "engine/data/text.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "engine/script/player.h"
#include "engine/ui/inspect.h"
#include <csignal>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
/// What outlives a launch, in memory that all processes of the run share.
struct Run {
    enum class Outcome { crashed, goesOn, passed, failed };
    ScriptPlayer::Progress progress;
    DateTime clock = DateTime::of(2024, 3, 5, 12);
    int launches = 0, pictures = 0;
    int machine = 1;                     ///< each has a save folder of its own
    Outcome outcome = Outcome::crashed;  ///< of the latest process, unless it says otherwise
};

class Launch : public ScriptStage {
public:
    Launch(const Application& application, Options options, const Script& script, Run& run)
        : application(application), options(std::move(options)), script(script), run(run) {}

    Run::Outcome play() {
        try {
            ScriptPlayer(*this, run.progress).play(script);
            return Run::Outcome::passed;
        } catch (const std::exception& failure) {
            std::fprintf(stderr, "FAILED %s\n", failure.what());
            if (session) guarded("picture of the failure", [this] { picture("failure"); });
            return Run::Outcome::failed;
        }
    }

    DateTime& clockAtLaunch() override { return run.clock; }

    void launch() override {
        if (session) return;
        bool draws = !options.noPictures && script.uses("picture");
        if (draws) window.emplace(Window::OffScreen());
        options.seed = options.seed.value_or(1) + run.launches++;
        if (run.machine != 1) options.saveFolder += "-" + std::to_string(run.machine);
        session.emplace(options);
        if (draws) session->startDrawing();
        world().clocks.device = [this] { return run.clock + int64_t(world().clocks.real); };
        world().openScene(application.firstScene);
    }

    void picture(const std::string& name) override {
        if (options.survey)
            for (const std::string& flaw : ui::flawsInSight()) std::printf("%s: %s\n", name.c_str(), flaw.c_str());
        if (!session->renderer()) return;
        std::error_code seenByTheWrite;
        fs::create_directories(options.picturesFolder, seenByTheWrite);
        fs::path path = fs::path(options.picturesFolder) / formatText("{0:D2}_{1}.png", ++run.pictures, name);
        if (!(std::ofstream(path, std::ios::binary) << session->renderer()->capture().toPng() << std::flush))
            throw ScriptFailure("cannot write " + path.string());
    }

    /// In another language or shape some lines cannot come true; the screens behind them are still worth a look.
    bool passesOver(const std::string& failure) override {
        if (options.survey) std::printf("passed over %s\n", failure.c_str());
        return options.survey;
    }

    void kill() override {
        run.clock = world().clocks.device();
        endProcess();
    }

    void restart(std::optional<int> machine) override {
        run.machine = machine.value_or(run.machine);
        if (!session) return launch();
        size_t faults = logs::count(logs::Level::fault);
        world().appQuit();
        run.clock = world().clocks.device();
        session.reset();
        if (logs::count(logs::Level::fault) > faults) throw ScriptFailure("the game has logged a fault as it quit");
        endProcess();
    }

private:
    void endProcess() {
        run.outcome = Run::Outcome::goesOn;
        std::raise(SIGKILL);
    }

    const Application& application;
    Options options;
    const Script& script;
    Run& run;
    std::optional<Window> window;
    std::optional<Session> session;
};

/// Only writes, since a signal may have called.
void tellCrash(const Script& script, const Run& run, int signal) {
    const auto& step = script.steps[std::max<size_t>(run.progress.nextStep, 1) - 1];
    const char* reason = signal ? sigdescr_np(signal) : "it ended by itself";
    for (const char* text : {"FAILED ", step.where.c_str(), ": ", step.text.c_str(),
                             "\n  the game has crashed: ", reason ? reason : "unknown signal", "\n"})
        if (write(STDERR_FILENO, text, std::strlen(text)) < 0) return;
}

/// A crash of the process that plays the script: behind a pipe, not even the shell would tell of it.
struct CrashWatch {
    CrashWatch(const Script& script, const Run& run) {
        watched = {&script, &run};
        struct sigaction action{};
        action.sa_handler = onCrash;
        action.sa_flags = SA_ONSTACK;  // the usual stack may be what has run out
        for (int signal : signals) sigaction(signal, &action, &before[signal]);
    }
    ~CrashWatch() { end(); }

private:
    static constexpr int signals[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT};
    static inline std::pair<const Script*, const Run*> watched;
    static inline struct sigaction before[NSIG];

    /// Then the same happens once more, and finds whoever else listens.
    static void onCrash(int signal) {
        tellCrash(*watched.first, *watched.second, signal);
        end();
    }
    static void end() {
        for (int signal : signals) sigaction(signal, &before[signal], nullptr);
    }
};

void playInProcesses(const Application& application, const Options& options, const Script& script, Run& run) {
    int status = 0;
    do {
        run.outcome = Run::Outcome::crashed;
        pid_t child = fork();
        if (child < 0) throw std::runtime_error(std::string("cannot start the game: ") + std::strerror(errno));
        if (child == 0) {
            run.outcome = Launch(application, options, script, run).play();
            std::_Exit(0);
        }
        waitpid(child, &status, 0);
    } while (run.outcome == Run::Outcome::goesOn);
    if (run.outcome == Run::Outcome::crashed) tellCrash(script, run, WIFSIGNALED(status) ? WTERMSIG(status) : 0);
}

/// Holds the saves of a run that names no folder for them.
class ScratchFolder {
public:
    ScratchFolder() {
        if (!mkdtemp(path.data())) throw std::runtime_error("cannot make the folder " + path);
    }
    ~ScratchFolder() {
        std::error_code ignored;
        fs::remove_all(path, ignored);
    }
    std::string path = fs::temp_directory_path() / "script-save-XXXXXX";
};

Run& sharedRun() {
    void* memory = mmap(nullptr, sizeof(Run), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw std::bad_alloc();
    return *new (memory) Run;
}
}

bool Application::playScript(const Options& given) const {
    Options options = given;
    std::string name = fs::path(options.script.empty() ? options.open : options.script).stem();
    Script script =
        options.script.empty() ? Script::fromText("wait 2\npicture " + name) : Script::fromFile(options.script);
    if (!options.open.empty()) script.steps.insert(script.steps.begin(), Script::opening(options.open).steps[0]);
    if (name.empty() || name.starts_with('.')) name = "script";
    if (options.picturesFolder.empty()) {
        options.picturesFolder = programFolder() + "/pictures/" + name;
        if (!options.noPictures) fs::remove_all(options.picturesFolder);  // an earlier run may have numbered otherwise
    }

    Run& run = sharedRun();
    if (script.uses("kill") || script.uses("restart")) {
        ScratchFolder scratch;
        if (options.saveFolder.empty()) options.saveFolder = scratch.path + "/save";
        playInProcesses(*this, options, script, run);
    } else {
        CrashWatch watch(script, run);
        run.outcome = Launch(*this, options, script, run).play();  // in this process, where a debugger looks
    }
    if (run.pictures > 0)
        std::printf("%d %s in %s\n", run.pictures, run.pictures == 1 ? "picture is" : "pictures are",
                    options.picturesFolder.c_str());
    return run.outcome == Run::Outcome::passed;
}
