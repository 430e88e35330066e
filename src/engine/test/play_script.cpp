/*
 * Runs a script on a test's game through a stage that lends it the game's own clock, and returns
 * the text of a `ScriptFailure`; other exceptions pass through.
 */
#include "engine/test/play_script.h"
#include "engine/script/player.h"

namespace {
class TestStage : public ScriptStage {
public:
    explicit TestStage(TestGame& game) : game(game) {}
    DateTime& clockAtLaunch() override { return game.now; }

private:
    TestGame& game;
};
}

std::string playScript(TestGame& game, const std::string& lines) {
    TestStage stage(game);
    ScriptPlayer::Progress progress;
    try {
        ScriptPlayer(stage, progress).play(Script::fromText(lines));
        return "";
    } catch (const ScriptFailure& failure) {
        return failure.what();
    }
}
