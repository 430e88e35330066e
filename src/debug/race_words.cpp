// Script words for races; docs/racing.md lists them.
#include "debug/hands/race_hand.h"
#include "engine/script/player.h"
#include "engine/script/sight.h"
#include "engine/script/words.h"
#include "racing/scene/race_manager.h"
#include "racing/screens/controls.h"

namespace {
using Rundo::RaceManager;
// Seconds on the real clock after which `drive` stops when the line names no `for`.
constexpr float longestDrive = 300;

// Null without a track handler, and also while the handler has no race, so callers test it before
// use.
Race* stagedRace() { return RundoTrackHandler::Instance ? RundoTrackHandler::Instance->race.get() : nullptr; }

/// The four keys of the screen, each under a finger of its own.
class Thumbs {
public:
    // Lifts all keys however `drive` ends, even by an exception out of player.frames(), so no
    // button stays pressed for later words.
    ~Thumbs() { hold({}); }

    void hold(const DriveKeys& keys) {
        const RaceUiControl* controls = RaceUiControl::Instance;
        if (!controls) return;
        std::pair<Component*, bool> wanted[] = {{controls->leftButton, keys.left},
                                                {controls->rightButton, keys.right},
                                                {controls->brakeButton, keys.brake},
                                                {controls->NOSButton, keys.nitro}};
        // The place in the list gives the finger's number, 1 to 4, and the index in `held`.
        for (int finger = 0; auto [key, down] : wanted) {
            // Only a change sends a touch: left wanted for ten frames in a row gives one press,
            // and one lift when it is no longer wanted.
            if (std::exchange(held[finger], down) != down)
                ui::finger(ui::pointAt(ui::placeOf(&key->node())), down, finger + 1);
            ++finger;
        }
    }

private:
    bool held[4] = {};
};

void tapBoost(ScriptPlayer& player, std::optional<float> after) {
    Ref<RaceUiControl> controls = RaceUiControl::Instance;
    player.waitFor({[&] { return controls->BoostStartOpe->active() || RaceManager::instance->raceStarted(); }},
                   "the boost key");
    if (!after || !controls->BoostStartOpe->active()) return;
    // The delay counts from BoostStartTime, so the time already gone comes off, and one frame
    // more. With 0.8 wanted and 0.3 gone, it passes 0.5 less a frame.
    player.pass(*after - (world().clocks.game - controls->BoostStartTime) - World::frameLength);
    // Asked again, since the key may have gone during the pass.
    if (controls->BoostStartOpe->active()) player.tap(ui::pointAt(ui::placeOf(&controls->BoostStartOpe->node())));
}

void drive(ScriptLine& line, ScriptPlayer& player) {
    const std::string driver = line.oneOf({"beginner", "average", "good"}, "a driver");
    double duration = line.accept("for") ? line.seconds() : longestDrive;
    line.expectEnd();
    player.waitFor({[] { return stagedRace() && stagedRace()->player(); }}, "a race");
    RaceHand hand(*RaceHand::skillNamed(driver), world().frameNumber);
    if (RaceManager::instance && !RaceManager::instance->raceStarted()) tapBoost(player, hand.boostTap());

    Thumbs thumbs;
    double end = world().clocks.real + duration;
    // Also false while the game clock stands still, so a halted race ends the word instead of
    // using up its time.
    auto drives = [] { return world().clocks.scale > 0 && stagedRace() && stagedRace()->player()->racing(); };
    while (world().clocks.real < end && drives()) {
        // The race is fetched anew each frame, right after drives() has found it: it may end
        // within player.frames().
        thumbs.hold(hand.decide(stagedRace()->course.line, stagedRace()->player()->CarCtrl));
        player.frames();
    }
}

void boostAfter(ScriptLine& line, ScriptPlayer& player) {
    const float delay = line.seconds();
    line.expectEnd();
    player.waitFor({[] { return bool(RaceUiControl::Instance); }}, "a race");
    tapBoost(player, delay);
}

const ScriptWord words[] = {{"drive", drive}, {"boost after", boostAfter}};

const ScriptCondition rank("rank", [](ScriptLine& line) {
    auto now = [] { return stagedRace() ? stagedRace()->player()->rank : 0; };
    return Condition{[now, wanted = line.whole(1)] { return now() == wanted; },
                     [now] { return std::to_string(now()); }};
});
}
