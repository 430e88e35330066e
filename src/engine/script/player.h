#pragma once
#include "engine/core/log.h"
#include "engine/core/node.h"
#include "engine/data/date_time.h"
#include "engine/script/words.h"
#include <optional>

/// What a script needs beyond the world: the application gives all of it, a test only the clock.
class ScriptStage {
public:
    virtual ~ScriptStage() = default;
    /// The device's clock is this plus the real-time clock.
    virtual DateTime& clockAtLaunch() { throw ScriptFailure("this game runs on the machine's own clock"); }
    virtual void launch() {}  ///< before each line that needs a running game
    virtual void playFrame();
    virtual void picture(const std::string& /*name*/) {}
    virtual bool passesOver(const std::string& /*failure*/) { return false; }  ///< to go on behind that word
    virtual void kill() { throw ScriptFailure("only `./play --script` can kill the game"); }
    virtual void restart(std::optional<int> /*machine*/) {
        throw ScriptFailure("only `./play --script` can restart the game");
    }
};

/// Plays scripts on the current world, as fast as the machine can. Words are written with its help.
class ScriptPlayer {
public:
    /// All that a new process needs to go on with a script.
    struct Progress {
        size_t nextStep = 0;
        float patience = 20;  ///< seconds of the game that a line waits at most
    };

    ScriptPlayer(ScriptStage& stage, Progress& progress) : stage(stage), progress(progress) {}
    /// Throws a `ScriptFailure` that names the line, what was expected and what was on the screen.
    void play(const Script& script);
    static void checkWords(const Script& script);  ///< finds a misspelt word before anything is played

    void run(const std::string& line);  ///< lets a word use other words
    void frames(int count = 1);         ///< fails on a logged fault
    void pass(double seconds);
    void waitFor(const Condition& condition, const std::string& what);

    // The finger. Points are in canvas units from the upper left: the pixels of a picture of the usual size.
    /// What a line calls a place: a point, or an object or text with a step aside from there.
    struct Place {
        vec2 point{0};
        std::string name;
        bool isText = false;
    };
    static Place readPlace(ScriptLine& line);
    vec2 find(const Place& place);  ///< waits until a finger can reach it and it stands still
    void press(vec2 point);
    void glide(vec2 to, float seconds);
    void release();
    void tap(vec2 point);

    ScriptStage& stage;
    Progress& progress;
    logs::Capture log;  ///< of this launch

private:
    struct GoalReached {};
    void playStep(const Script::Step& step);
    void runLine(ScriptLine line);
    void repeatUntil(const ScriptLine& action, const ScriptLine& goal);
    void act(ScriptLine line);
    vec2 awaitPoint(const std::function<RefList<Node>()>& find, const std::string& name);
    void failOnFault();

    std::optional<float> linePatience;
    std::function<bool()> goalHolds;  ///< of the `until` that is being played
    int roundsWithoutFrame = 0;
    std::optional<vec2> finger;
    std::string fault;
    logs::Hook faultHook{[this](const logs::Line& line) {
        if (line.level == logs::Level::fault && fault.empty()) fault = line.text;
    }};
};
