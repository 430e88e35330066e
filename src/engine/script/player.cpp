/*
 * Plays a script in the running game, a step at a time. play checks all words beforehand, then
 * playStep runs a line or follows a jump; runLine splits off the conditions and limits of a line,
 * and act calls its word, which comes back to the player to wait or move the finger. Time passes
 * through `frames`, which also throws when the game has logged a fault. Failures travel as
 * exceptions up to play, which adds the place in the script.
 */
#include "engine/script/player.h"
#include "engine/engine.h"
#include "engine/script/sight.h"
#include "engine/ui/inspect.h"
#include <cmath>
#include <utility>

static int framesIn(double seconds) { return int(std::lround(seconds / World::frameLength)); }

void ScriptPlayer::checkWords(const Script& script) {
    // A copy, because reading the word takes it off the line.
    for (auto step : script.steps) try {
            if (step.kind == Script::Step::Kind::word) ScriptWord::read(step.line);
        } catch (const ScriptFailure& failure) {
            throw ScriptFailure(step.where + ": " + failure.what());
        }
}

void ScriptPlayer::play(const Script& script) {
    checkWords(script);
    while (progress.nextStep < script.steps.size()) {
        const auto& step = script.steps[progress.nextStep];
        const bool fingerWasUp = !finger;
        try {
            playStep(step);
            failOnFault();
        } catch (const std::exception& failure) {
            std::string line = step.where + ": " + step.text + "\n  " + failure.what();
            if (step.kind == Script::Step::Kind::word && stage.passesOver(line)) {
                fault.clear();
                // Lifts a finger that the failed line has put down; one that was down before
                // stays.
                if (fingerWasUp && std::exchange(finger, std::nullopt)) ui::finger(vec2(-1), false);  // beside all keys
                continue;
            }
            throw ScriptFailure(line + (World::exists() ? "\n" + describeScreen() : ""));
        }
    }
}

void ScriptPlayer::playStep(const Script::Step& step) {
    using enum Script::Step::Kind;
    if (step.kind == word) {
        ++progress.nextStep;  // first, because a kill does not come back
        linePatience.reset();
        // A line that failed inside repeatUntil has left its goal behind.
        goalHolds = nullptr;
        return runLine(step.line);
    }
    constexpr int mostRoundsWithoutFrame = 1000;
    constexpr double longestLaunch = 4 * hours;
    stage.launch();
    // Counts jumps back; each frame sets the count to 0, so a loop fails after 1000 rounds in
    // which no time passes, or when the launch has lasted four hours.
    if (step.distance < 0 && (++roundsWithoutFrame > mostRoundsWithoutFrame || world().clocks.real > longestLaunch))
        throw ScriptFailure("this loop does not end");
    // A conditional step jumps when its condition does not hold: with distance 3, step 5 goes on
    // at 8, else at 6.
    bool jumps = step.kind == jump || !ScriptCondition::read(step.line).holds();
    progress.nextStep += jumps ? step.distance : 1;
}

void ScriptPlayer::run(const std::string& line) { runLine(ScriptLine(line)); }

void ScriptPlayer::runLine(ScriptLine line) {
    const std::string word = line.peek();
    if (word != "clock" && word != "restart") stage.launch();
    if (ScriptLine limit = line.cutAt("within"); !limit.atEnd()) {
        linePatience = limit.seconds();
        limit.expectEnd();
    }
    if (ScriptLine guard = line.cutAt("if"); !guard.atEnd() && !ScriptCondition::read(guard).holds()) return;
    if (ScriptLine goal = line.cutAt("until"); !goal.atEnd()) return repeatUntil(line, goal);
    act(line);
}

void ScriptPlayer::act(ScriptLine line) {
    ScriptWord::read(line)(line, *this);
    line.expectEnd();
}

void ScriptPlayer::repeatUntil(const ScriptLine& action, const ScriptLine& goal) {
    constexpr double pause = 0.25;  // seconds between two tries: keys ignore taps that come too fast
    constexpr float triesTakeLonger = 6;
    Condition condition = ScriptCondition::read(goal);
    // With a patience of 10 s the tries get 60 s, unless `within` sets the limit.
    float limit = linePatience.value_or(progress.patience * triesTakeLonger);
    double end = world().clocks.real + limit;
    // Lets a wait inside the action give up as soon as the goal holds.
    auto outerGoal = std::exchange(goalHolds, condition.holds);
    try {
        while (!condition.holds()) {
            if (world().clocks.real > end)
                throw ScriptFailure(formatText("tried for {0} s, and still not: {1}", limit, goal.rest()));
            // Gets a fresh copy of the line each time, because act uses it up.
            act(action);
            for (int frame = 0; frame < framesIn(pause) && !condition.holds(); ++frame) frames();
        }
    } catch (const GoalReached&) {
        // The action was waiting for something that is no longer needed.
    }
    goalHolds = outerGoal;
}

void ScriptPlayer::failOnFault() {
    if (!fault.empty()) throw ScriptFailure("the game has logged a fault: " + std::exchange(fault, ""));
}

void ScriptStage::playFrame() { world().frame(); }

void ScriptPlayer::frames(int count) {
    for (int frame = 0; frame < count; ++frame) {
        stage.playFrame();
        roundsWithoutFrame = 0;
        failOnFault();
    }
}

void ScriptPlayer::pass(double seconds) { frames(framesIn(seconds)); }

void ScriptPlayer::waitFor(const Condition& condition, const std::string& what) {
    float limit = linePatience.value_or(progress.patience);
    for (int frame = 0; !condition.holds(); ++frame) {
        // Not while the finger is down, since leaving then would break off a gesture and never
        // lift it.
        if (goalHolds && !finger && goalHolds()) throw GoalReached();
        if (frame >= framesIn(limit))
            throw ScriptFailure(formatText("waited {0} s for: {1}", limit, what) +
                                (condition.found ? "\n  found: " + condition.found() : ""));
        frames();
    }
}

// Accepts a point "120 40", a name or quoted text, and either of these with an offset, "name by 10
// -5".
ScriptPlayer::Place ScriptPlayer::readPlace(ScriptLine& line) {
    Place place;
    if (!line.atNumber()) {
        place.isText = line.atQuoted();
        place.name = line.word();
        if (!line.accept("by")) return place;
    }
    place.point.x = line.number();
    place.point.y = line.number();
    return place;
}

vec2 ScriptPlayer::find(const Place& place) {
    if (place.name.empty()) return place.point;
    auto find = place.isText ? objectsSaying : objectsNamed;
    return awaitPoint([&] { return find(place.name); }, place.name) + place.point;
}

vec2 ScriptPlayer::awaitPoint(const std::function<RefList<Node>()>& find, const std::string& name) {
    constexpr int settling = 3, longestSettling = 60;  // frames; what moves for good is taken as it goes
    constexpr int beforeScrolling = 30;
    std::optional<vec2> point;
    int stillFrames = 0, foundFrames = 0, vainFrames = 0;
    auto standsStill = [&] {
        RefList<Node> objects = find();
        auto before = std::exchange(point, finger ? pointToLookAt(objects) : pointToTouch(objects));
        // After each 30 frames in vain the object is there but out of reach, so it is brought into
        // view.
        if (!point && objects[0] && ++vainFrames % beforeScrolling == 0) ui::reveal(*objects[0]);
        // Three frames in a row within half a unit count as still, which takes four looks, as the
        // first has nothing to compare with.
        stillFrames = point && before && glm::distance(*point, *before) < 0.5f ? stillFrames + 1 : 0;
        foundFrames = point ? foundFrames + 1 : 0;
        return stillFrames >= settling || foundFrames >= longestSettling || (point && finger);
    };
    waitFor({standsStill}, name + " within a finger's reach");
    return *point;
}

void ScriptPlayer::press(vec2 point) {
    if (finger) throw ScriptFailure("the finger is down already");
    finger = point;
    ui::finger(point, true);
    frames();
}

void ScriptPlayer::glide(vec2 to, float seconds) {
    if (!finger) throw ScriptFailure("no finger is down");
    vec2 from = *finger;
    int count = std::max(framesIn(seconds), 1);
    // Starts at 1, so the finger ends exactly on `to`: four frames from 0 to 100 touch 25, 50, 75
    // and 100.
    for (int frame = 1; frame <= count; ++frame) {
        finger = glm::mix(from, to, float(frame) / count);
        ui::finger(*finger, true);
        frames();
    }
}

void ScriptPlayer::release() {
    if (!finger) throw ScriptFailure("no finger is down");
    ui::finger(*std::exchange(finger, std::nullopt), false);
    frames();
}

void ScriptPlayer::tap(vec2 point) {
    press(point);
    // press has played one frame already, so the finger is down for two.
    frames();
    release();
}
