/*
 * Plays the game at random and fails the script when a rule breaks. letMonkeyLoose() plays rounds
 * of acts; after each act come a pause, a note of the screens in sight and a check of the rules
 * that hold at any time. Between rounds comeToRest() finds the way back to the yard, where the
 * rules for rest must come true. Failures are thrown from deep inside and get the seed and the
 * number of acts added at the top. One random source feeds all draws, so an added, dropped or
 * moved draw changes what a seed plays.
 */
#include "debug/monkey/monkey.h"
#include "core/scene_id.h"
#include "engine/script/sight.h"
#include "engine/ui/inspect.h"
#include "framework/game/game_manager.h"
#include "framework/popups/popup.h"
#include <algorithm>
#include <chrono>

namespace {
constexpr int actsPerRound = 150;
constexpr int attemptsToRest = 400, attemptsBeforeAnyKey = 6;
constexpr double longestBlock = 45;    // seconds without touches; a celebration takes fewer
constexpr double timeToSettle = 8;     // seconds in which icons land, tips fade and bars slide back
constexpr double timeOfAttempt = 0.4;  // a little more than a popup takes to close

// Made on first use, since rules in other files enter themselves during static initialisation, in
// no fixed order between files.
std::vector<std::pair<MonkeyRule::When, MonkeyRule::Check>>& rules() {
    static std::vector<std::pair<MonkeyRule::When, MonkeyRule::Check>> all;
    return all;
}

bool touchable() { return ui::takesTouches() && ZubEvents::enableUiTouch; }

bool popupTakesTouches() {
    return std::ranges::any_of(ZubDialogManager::existPopupList(),
                               [](auto& popup) { return popup->active() && popup->scaleParent->takesInput; });
}

bool isIdleInYard() {
    return GameManager::inScene(SceneId::CarsSell) && !GameManager::InLoading && !ZubDialogManager::hasPopup();
}
}

MonkeyRule::MonkeyRule(When when, Check check) { rules().emplace_back(when, std::move(check)); }

std::string MonkeyRule::firstBroken(When when) {
    for (auto& [moment, check] : rules())
        if (std::string wrong = moment == when ? check() : ""; !wrong.empty()) return wrong;
    return "";
}

void Monkey::playRound(int acts) {
    while (acts--) {
        act();
        pause();
        screensSeen.insert(world().sceneName());
        for (auto& popup : ZubDialogManager::existPopupList()) screensSeen.insert(popup->node().name);
        checkRules();
    }
}

void Monkey::act() {
    // Out of 100 acts, about 55 tap a key, 17 tap any point, 14 drag, 5 use two fingers and 9
    // press back; the upper end of whole() is not drawn.
    int draw = chance.whole(0, 100);
    if (draw < 55) player.tap(anyKey());
    else if (draw < 72) player.tap(anyPoint());
    else if (draw < 86) drag();
    else if (draw < 91) tapWithTwoFingers();
    else world().keys.tap(KeyCode::back);
}

void Monkey::drag() {
    player.press(chance.share() < 0.5f ? anyKey() : anyPoint());
    // One drag in ten gets the back key while the finger is still down, so a screen may close
    // under it.
    if (chance.share() < 0.1f) world().keys.tap(KeyCode::back);
    vec2 goal = anyPoint();
    player.glide(goal, chance.between(0.03f, 0.4f));
    player.release();
}

void Monkey::tapWithTwoFingers() {
    vec2 points[] = {anyKey(), anyKey()};
    // Both fingers go down within one frame and up within the next. They are drawn separately, so
    // both may land on the same key.
    for (bool down : {true, false}) {
        for (int finger : {0, 1}) ui::finger(points[finger], down, finger);
        player.frames();
    }
}

/// Mostly so short that the next act falls into the motions which this one began.
void Monkey::pause() {
    // While the game loads, the second half is not evaluated and no number is drawn.
    bool waits = GameManager::InLoading || chance.share() < 0.25f;
    player.frames(chance.whole(1, waits ? 40 : 8));
}

void Monkey::checkRules() {
    double now = world().clocks.real;
    // The negative start value lets the count begin at the first check, not at zero on the clock.
    if (touchable() || lastTouchable < 0) lastTouchable = now;
    if (now - lastTouchable > longestBlock)
        throw ScriptFailure(formatText("no touch has been taken for {0} s", longestBlock));
    if (std::string wrong = MonkeyRule::firstBroken(MonkeyRule::always); !wrong.empty()) throw ScriptFailure(wrong);
}

void Monkey::comeToRest() {
    double idleSince = world().clocks.real;
    for (int attempt = 0; attempt < attemptsToRest; ++attempt) {
        if (!isIdleInYard()) {
            leaveScreen(attempt);
            // Starts anew whenever the yard is not idle, so the rules for rest get their 8 s in
            // one unbroken stretch.
            idleSince = world().clocks.real;
        } else if (std::string wrong = MonkeyRule::firstBroken(MonkeyRule::atRest); wrong.empty()) return;
        else if (world().clocks.real - idleSince > timeToSettle) throw ScriptFailure("at rest: " + wrong);
        // 400 attempts of 0.4 s make about 160 s at most, but checkRules() gives up sooner if
        // touches are refused for more than 45 s.
        player.pass(timeOfAttempt);
        checkRules();
    }
    throw ScriptFailure("there is no way back to the yard");
}

/// Popups are left as a player leaves them. Rooms are left by force, since some must be played to their end.
void Monkey::leaveScreen(int attempt) {
    if (!touchable()) return;
    // Without a CloseBtn within reach the tap goes to the corner at (0, 0).
    if (GameManager::InLoading) player.tap(ui::reach("CloseBtn").value_or(vec2(0)));  // the age notice holds it
    else if (!GameManager::inScene(SceneId::CarsSell) && !popupTakesTouches())
        GameManager::EnterScene(SceneId::CarsSell);
    else if (attempt >= attemptsBeforeAnyKey && chance.share() < 0.5f) player.tap(anyKey());
    else world().keys.tap(KeyCode::back);
}

vec2 Monkey::anyPoint() {
    float across = chance.share(), down = chance.share();
    return ui::screen().size * vec2(across, down);
}

vec2 Monkey::anyKey() {
    RefList<Touchable> keys = world().root().findAll<Touchable>();
    std::erase_if(keys, [](auto& key) { return !key->active(); });
    // Draws until a key is found whose middle is on the screen and not covered by another
    // listener. Each miss is struck from the list, so the loop ends.
    while (!keys.empty()) {
        auto drawn = keys.begin() + chance.whole(0, int(keys.size()));
        Node* key = &(*drawn)->node();
        vec2 middle = ui::pointAt(ui::placeOf(key));
        bool onScreen = glm::clamp(middle, vec2(0), ui::screen().size) == middle;  // a list goes on beside it
        if (onScreen && ui::listenerAt(middle) == key) return middle;
        keys.erase(drawn);
    }
    return anyPoint();
}

namespace {
std::optional<int> numberInEnvironment(const char* name) {
    const char* value = std::getenv(name);
    // An unset variable gives nothing and leaves the default to the caller; one that is set but
    // unreadable fails the script.
    if (value && !parseInt(value)) throw ScriptFailure(formatText("{0} is no whole number: {1}", name, value));
    return value ? parseInt(value) : std::nullopt;
}

void letMonkeyLoose(ScriptLine& line, ScriptPlayer& player) {
    int acts = line.whole(1);
    int seed = line.accept("seed") ? line.whole() : 1;
    // The environment wins over the script's line, so the seed from a failure message can be
    // replayed without editing the script.
    seed = numberInEnvironment("MONKEY_SEED").value_or(seed);
    bool rests = !line.accept("restless");
    std::string start = line.accept("from") ? line.word() : "";
    line.expectEnd();
    auto seconds = std::chrono::seconds(numberInEnvironment("MONKEY_SECONDS").value_or(0));
    auto end = std::chrono::steady_clock::now() + seconds;

    std::printf("monkey: seed %d\n", seed);
    Monkey monkey(player, seed);
    int done = 0;
    try {
        // Goes on until both the acts and the seconds are reached, in whole rounds: 200 acts play
        // 300. With no seconds given, the end has already passed and the acts alone count.
        for (; done < acts || std::chrono::steady_clock::now() < end; done += actsPerRound) {
            if (!start.empty()) player.run(start);
            monkey.playRound(actsPerRound);
            if (rests) monkey.comeToRest();
        }
    } catch (const ScriptFailure& failure) {
        throw ScriptFailure(
            formatText("MONKEY_SEED={0}, in the round after {1} acts: {2}", seed, done, failure.what()));
    }
    std::printf("monkey: %d acts; it has seen", done);
    for (auto& name : monkey.screensSeen) std::printf(" %s", name.c_str());
    std::puts("");
}

const ScriptWord monkeyWord("monkey", letMonkeyLoose);
}
