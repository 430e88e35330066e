// The words and conditions of scripts that wait, look, and work on the game as a whole.
#include "engine/device/sleep.h"
#include "engine/device/sound.h"
#include "engine/engine.h"
#include "engine/script/opening.h"
#include "engine/script/player.h"
#include "engine/script/sight.h"
#include "engine/ui/inspect.h"
#include <algorithm>
#include <cctype>
#include <cstdio>
#include <utility>

namespace {
void wait(ScriptLine& line, ScriptPlayer& player) {
    if (line.atNumber() || std::isdigit(line.peek()[0])) {  // "5s" is no condition either
        const float duration = line.seconds();
        line.expectEnd();
        return player.pass(duration);
    }
    // Takes the whole line, because act expects its end after each word; `rest` stays whole for
    // the message of a failure.
    ScriptLine rest = std::exchange(line, ScriptLine());
    player.waitFor(ScriptCondition::read(rest), rest.rest());
}

// Judges the condition a single time, without playing a frame, unlike `wait`.
void expect(ScriptLine& line, ScriptPlayer&) {
    ScriptLine rest = std::exchange(line, ScriptLine());
    Condition condition = ScriptCondition::read(rest);
    if (condition.holds()) return;
    throw ScriptFailure("expected: " + rest.rest() + (condition.found ? "\n  found: " + condition.found() : ""));
}

/// "+2h", "-90s", "+1.5d".
int64_t readTimeSpan(const std::string& text) {
    static const std::map<char, int64_t> units = {{'s', 1}, {'m', minutes}, {'h', hours}, {'d', days}};
    float count = 0;
    // The unit is checked first, then all before it has to be a number with its sign: "-90s" gives
    // -90 and the unit s.
    if (!units.contains(text.back()) || !fromText(text.substr(0, text.size() - 1), count))
        throw ScriptFailure("\"" + text + "\" is no span of time like +90s, +10m, +2h or -1d");
    return std::llround(double(count) * units.at(text.back()));
}

// Sets the clock the game has at its launch, by a span or a date. runLine does not launch the game
// for this word, so it also works before there is a world.
void setClock(ScriptLine& line, ScriptPlayer& player) {
    DateTime& atLaunch = player.stage.clockAtLaunch();
    std::string text = line.word();
    if (text.starts_with('+') || text.starts_with('-')) {
        line.expectEnd();
        atLaunch = atLaunch + readTimeSpan(text);
        return;
    }
    if (!line.atEnd()) text += " " + line.word();
    line.expectEnd();
    DateTime moment;
    if (!DateTime::read(text, moment)) throw ScriptFailure("\"" + text + "\" is no date like 2024/03/05 12:00:00");
    // The clock has run on since the launch, so this time is taken off: 100 s after it, 12:00:00
    // is stored as 11:58:20, and the game now reads 12:00:00.
    atLaunch = moment + -int64_t(World::exists() ? world().clocks.real : 0);
}

void sleep(ScriptLine& line, ScriptPlayer& player) {
    const int64_t seconds = readTimeSpan(line.word());
    line.expectEnd();
    // Also catches spans that round to nothing, such as +0.4s.
    if (seconds <= 0) throw ScriptFailure("a machine sleeps for a while like +10h");
    player.stage.clockAtLaunch() = player.stage.clockAtLaunch() + seconds;
    tellOfSleep(seconds);
}

void open(ScriptLine& line, ScriptPlayer& player) {
    // Looks at the word without taking it, since lacksFile needs it as the next one to tell what
    // is missing.
    if (!templateExists(line.peek())) lacksFile(line, "a template", "");
    const std::string path = line.word();
    line.expectEnd();
    openForLooking(path, player);
    player.frames(2);
}

void restart(ScriptLine& line, ScriptPlayer& player) {
    const std::optional machine = line.accept("on") ? std::optional(line.whole(1)) : std::nullopt;
    line.expectEnd();
    player.stage.restart(machine);
}

void picture(ScriptLine& line, ScriptPlayer& player) {
    const std::string name = line.word();
    line.expectEnd();
    if (name.find('/') != name.npos) throw ScriptFailure("the name of a picture holds no \"/\"");
    player.stage.picture(name);
}

// Words that leave the end of their line unchecked, like `patience`, rely on act, which checks it
// after every word.
const ScriptWord words[] = {
    {"wait", wait},
    {"expect", expect},
    {"expect log",
     [](ScriptLine& line, ScriptPlayer& player) {
         std::string words = line.word();
         line.expectEnd();
         if (!player.log.has(words)) throw ScriptFailure("expected in the log: " + words);
     }},
    {"patience", [](ScriptLine& line, ScriptPlayer& player) { player.progress.patience = line.seconds(); }},
    {"clock", setClock},
    {"open", open},
    {"picture", picture},
    {"look", [](ScriptPlayer&) { std::puts(describeScreen().c_str()); }},
    {"pause", [](ScriptPlayer&) { world().appPaused(true); }},
    {"resume", [](ScriptPlayer&) { world().appPaused(false); }},
    {"sleep", sleep},
    {"kill", [](ScriptPlayer& player) { player.stage.kill(); }},
    {"restart", restart},
};

// Reads three forms: a quoted text to be found in any visible one, a name with `has` and a part of
// its text, and a name with its whole text.
Condition text(ScriptLine& line) {
    if (line.atQuoted())
        return {[words = line.word()] {
            return std::ranges::any_of(ui::visibleTexts(), [&](auto& text) { return text.find(words) != text.npos; });
        }};
    std::string name = line.word();
    bool inPart = line.accept("has");
    // Copies what it needs, as the condition is asked again long after the line has been read.
    auto fits = [name, inPart, words = inPart ? line.word() : line.text()] {
        auto shown = shownText(name);
        return shown && (inPart ? shown->find(words) != shown->npos : shown == words);
    };
    // The second function runs when a wait or an expectation fails, and puts what was there
    // instead into the message.
    return {fits, [name] { return shownText(name) ? "\"" + *shownText(name) + "\"" : "no text " + name; }};
}

Condition nothingMissing(ScriptLine&) {
    auto list = [] {
        std::string all;
        for (auto& thing : missingThings()) all += "\n    " + thing;
        return "these are missing:" + all;
    };
    return {[] { return missingThings().empty(); }, list};
}

// `scene` and `sound` check their name while the line is read, so a misspelt one fails at once
// with a list and does not use up the patience of a wait.
const ScriptCondition conditions[] = {
    {"scene",
     [](ScriptLine& line) {
         if (!templateExists("_Scene/" + line.peek())) lacksFile(line, "a scene", "_Scene/");
         const std::string name = line.word();
         return Condition{[name] { return world().sceneName() == name && !world().sceneLoading(); }};
     }},
    {"shown", [](ScriptLine& line) { return Condition{[name = line.word()] { return isShown(name); }}; }},
    {"gone", [](ScriptLine& line) { return Condition{[name = line.word()] { return !isShown(name); }}; }},
    {"reachable",
     [](ScriptLine& line) {
         return Condition{[name = line.word()] { return bool(pointToTouch(objectsNamed(name))); }};
     }},
    {"text", text},
    {"sound",
     [](ScriptLine& line) {
         if (!SoundClip::load(line.peek())) lacksFile(line, "a sound", "", ".ogg");
         const std::string clip = line.word();
         return Condition{[clip] { return sounds().audible(clip); }};
     }},
    {"nothing missing", nothingMissing},
};
}
