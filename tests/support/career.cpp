/*
 * Plays one simulated player's career as a chain of launches, each on a new game world that is
 * filled from the files and clock the last one left. The trader or a monkey makes the moves, and
 * the frames they play pass through playFrame, which audits the books, tests the goal, watches for
 * a stall and then makes trouble. A launch ends only by an exception: Ends for a kill or the goal,
 * ScriptFailure for something wrong. playUntil catches both and either starts the next launch,
 * returns empty, or returns a report.
 */
#include "support/career.h"
#include "core/scene_id.h"
#include "debug/monkey/monkey.h"
#include "engine/device/services.h"
#include "engine/script/sight.h"
#include "framework/game/game_manager.h"
#include "framework/popups/popup.h"
#include "framework/start/start_up.h"
#include "services/init_scene.h"
#include "support/loaded_game.h"

namespace {
constexpr double longestStall = 900;  // seconds of play
// Only who can pay for a car and has room for it gets to the market, but kills and back keys may send him home.
constexpr int mostVisitsInVain = 30;
// Each scene takes this many calls of preloadScene before it counts as loaded on a slow machine.
constexpr int framesOfSlowLoading = 240;
constexpr size_t placesRemembered = 20;
}

SavedGame SavedGame::now() {
    SavedGame saved{.files = {}, .clock = world().clocks.device()};
    for (const std::string& name : savedFiles().list("")) savedFiles().read(name, saved.files[name]);
    return saved;
}

/// One run of the program, from the saved files to a kill.
class Career::Launch : public ScriptStage {
public:
    struct Ends {
        bool atGoal;
    };

    // The random numbers come from the career's own generator, so a new launch continues the
    // sequence instead of repeating the last one. Files and clock must be in place before the Init
    // scene opens, because the game loads from them.
    Launch(Career& career, const std::function<bool()>& goal) : career(career), chance(career.chance), goal(goal) {
        for (auto& [name, content] : career.saved.files) savedFiles().write(name, content);
        game.now = career.saved.clock;
        game.world.random = Random(chance.whole(0, 1 << 30));
        if (career.troubles.slowMachine) loadSlowly();
        GameInitSceneManager::takeConsentsAsGiven();
        game.world.openScene(scenePath(SceneId::Init));
    }

    [[noreturn]] void play() {
        // A copy, so that "choppy" is not added to the career's pace again at each launch.
        Trader::Pace pace = career.pace;
        if (career.troubles.slowMachine) pace.hand += " choppy";
        Trader trader(player, pace, chance.whole(0, 1 << 30));
        trader.skipShare = career.skipShare;
        while (true) {
            // No monkey before the first audit of this launch: until then the trader alone leads
            // through the start.
            if (booksAreOpen && chance.share() < career.troubles.mischief)
                Monkey(player, chance.whole(0, 1 << 30)).playRound(chance.whole(1, 6));
            else trader.move();
        }
    }

    DateTime& clockAtLaunch() override { return game.now; }

    void playFrame() override {
        game.frames();
        career.secondsPlayed += World::frameLength;
        career.noteWay();
        // Time and places are counted even while the game starts up, but there are no books to
        // check yet.
        if (!ZubMainController::Instance) return;
        audit();
        if (career.afterFrame) career.afterFrame();
        // The goal is tested before stall and trouble, so a frame that reaches it can't also fail
        // as stuck or be killed.
        if (goal()) throw Ends{true};
        requireProgress();
        makeTrouble();
    }

private:
    void loadSlowly() {
        game.world.preloadScene = [this](const std::string&) {
            // Runs from 1 to 240 and then starts again at 1, so the share returned climbs from
            // 1/240 to exactly 1 for each scene.
            loadingFrames = loadingFrames % framesOfSlowLoading + 1;
            return float(loadingFrames) / framesOfSlowLoading;
        };
    }

    void audit() {
        // The exchange yields false just once per launch, on the first frame with a main
        // controller. That frame gets the launch check, all later ones the frame check.
        if (std::exchange(booksAreOpen, true)) return career.auditor.checkFrame();
        if (career.launches++ == 0 && career.atFirstLaunch) career.atFirstLaunch();
        career.auditor.checkLaunch();
    }

    void requireProgress() {
        const Auditor& books = career.auditor;
        // Any change of this sum counts as progress. It is kept in the career, so a stall is
        // measured across kills.
        int steps = GameData::CurFtueStep + books.bought + books.sold + books.holdings().orders + books.deposits;
        // The second pause uses deposits as its clock: if the last purchase was seen at deposit
        // 10, deposit 41 gives 31 and fails.
        if (career.steps.pause(steps, career.secondsPlayed) > longestStall ||
            career.purchases.pause(books.bought, books.deposits) > mostVisitsInVain)
            throw ScriptFailure("the player is stuck");
    }

    bool strikes(float secondsBetween) {
        // Spreads the events at random, on average one in secondsBetween: at 60, each frame
        // strikes with a chance of frameLength / 60. Zero returns before a random number is drawn.
        return secondsBetween > 0 && chance.share() < World::frameLength / secondsBetween;
    }

    void makeTrouble() {
        const Troubles& troubles = career.troubles;
        if (troubles.slowMachine && game.world.frameNumber % 30 == 0) game.now = game.now + 1;
        if (strikes(troubles.secondsBetweenBackKeys)) game.world.keys.tap(KeyCode::back);
        if (strikes(troubles.secondsBetweenClockJumps)) jumpClock();
        if (deviceServices().quitWanted) game.world.appQuit();
        // A quit the game asked for has been through appQuit by now; a random kill comes without
        // that call.
        if (deviceServices().quitWanted || strikes(troubles.secondsBetweenKills)) throw Ends{false};
    }

    void jumpClock() {
        constexpr int64_t jumps[] = {-days,     -10 * minutes, 4 * minutes, 40 * minutes, 3 * hours,
                                     9 * hours, days,          2 * days,    4 * days};
        bool putAway = chance.share() < 0.7f;
        if (putAway) game.world.appPaused(true);
        game.now = game.now + jumps[chance.whole(0, std::size(jumps))];
        // About 0.7 * 0.3 = 21% of the jumps end here, with the game still paused and the clock
        // already moved, so the next launch starts at the new time.
        if (putAway && chance.share() < 0.3f) throw Ends{false};  // the system wants the memory
        if (putAway) game.world.appPaused(false);
    }

    Career& career;
    Random& chance;
    const std::function<bool()>& goal;
    StoredGame game;
    ScriptPlayer::Progress progress;
    ScriptPlayer player{*this, progress};
    bool booksAreOpen = false;
    int loadingFrames = 0;
};

int careerOption(const char* name, int usual) {
    const char* value = std::getenv(name);
    return value ? parseInt(value).value_or(usual) : usual;
}

void Career::noteWay() {
    auto& popups = ZubDialogManager::existPopupList();
    std::string place = popups.empty() ? world().sceneName() : popups.back()->node().name;
    // Only a change of place is added, so a long stay fills one entry, while going to and fro
    // shows each turn.
    if (!way.empty() && way.back() == place) return;
    way.push_back(place);
    if (way.size() > placesRemembered) way.pop_front();
}

std::string Career::playUntil(const std::function<bool()>& goal) {
    while (true) {
        Launch launch(*this, goal);
        try {
            launch.play();
        } catch (const Launch::Ends& end) {
            // The launch is declared outside the try block, so its world and files still exist
            // here to be read.
            saved = SavedGame::now();
            auditor.noteEnd();
            if (end.atGoal) return "";
        } catch (const ScriptFailure& failure) {
            std::string places;
            for (auto& place : way) places += " > " + place;
            return formatText("{0}\n  in launch {1}, after {2:F0} s of play, at step {3}\n  by way of{4}\n{5}",
                              failure.what(), launches, secondsPlayed, GameData::CurFtueStep.get(), places,
                              describeScreen());
        }
    }
}
