// The words of scripts that stand for fingers and keys.
#include "engine/engine.h"
#include "engine/script/player.h"
#include <numbers>

namespace {
using Place = ScriptPlayer::Place;
constexpr float usualDragTime = 0.5f;  // seconds

// Fails on whatever follows the place. Callers nest it inside `player.find`, so the line is read
// to its end before the player does anything.
Place readLastPlace(ScriptLine& line) {
    Place place = ScriptPlayer::readPlace(line);
    line.expectEnd();
    return place;
}

/// How a drag ends: `[in S] [hold S]`, and the line with it.
struct Pace {
    float duration, rest;
    // `in` is looked for before `hold`, so the two must stand in that order. Without `in` the
    // usual time counts, without `hold` the rest is 0.
    Pace(ScriptLine& line, float usual) {
        duration = line.accept("in") ? line.seconds() : usual;
        rest = line.accept("hold") ? line.seconds() : 0;
        line.expectEnd();
    }
};

void drag(ScriptLine& line, ScriptPlayer& player) {
    std::vector<Place> places{ScriptPlayer::readPlace(line)};
    // The body runs before the test, so a drag has at least two places.
    do places.push_back(ScriptPlayer::readPlace(line));
    while (!line.atEnd() && line.peek() != "in" && line.peek() != "hold");
    const Pace pace(line, usualDragTime);

    std::vector<vec2> points{player.find(places[0])};
    player.press(points[0]);
    float length = 0;
    // The first place is found before the press, the others after it, as things stand with the
    // finger down.
    for (size_t i = 1; i < places.size(); ++i) {
        points.push_back(player.find(places[i]));
        length += glm::distance(points[i], points[i - 1]);
    }
    // Shares the duration by length, for an even speed: legs of 100 and 300 in 2 seconds take 0.5
    // and 1.5. The floor of 1 avoids a division by zero when the places coincide.
    for (size_t i = 1; i < points.size(); ++i)
        player.glide(points[i], pace.duration * glm::distance(points[i - 1], points[i]) / std::max(length, 1.0f));
    player.pass(pace.rest);
    player.release();
}

void circle(ScriptLine& line, ScriptPlayer& player) {
    const Place place = ScriptPlayer::readPlace(line);
    line.expect("radius");
    const float radius = line.number(0), turns = line.accept("turns") ? line.number() : 1;
    // One second a turn unless `in` says otherwise. Negative turns run the other way round, hence
    // the absolute value.
    const Pace pace(line, std::abs(turns));

    const vec2 middle = player.find(place);
    // At least one frame, since the loop below divides by this count.
    int frames = std::max(int(pace.duration / World::frameLength), 1);
    auto pointAt = [&](float share) {
        // With one turn, share 0 lies at (0, -radius) from the middle and a quarter at (radius,
        // 0).
        float angle = 2 * std::numbers::pi_v<float> * turns * share;
        return middle + radius * vec2(std::sin(angle), -std::cos(angle));
    };
    player.press(pointAt(0));
    // The press already stands at share 0, so this starts at 1. The last share is exactly 1, even
    // where the frame count was rounded down.
    for (int frame = 1; frame <= frames; ++frame) player.glide(pointAt(float(frame) / frames), 0);
    player.pass(pace.rest);
    player.release();
}

KeyCode readKey(ScriptLine& line) {
    KeyCode key{};
    // Only peeks, so a word that is no key is still on the line when the failure is reported.
    if (!fromText(line.peek(), key))
        line.lacksOneOf(
            {"left", "right", "up", "down", "enter", "space", "back", "tab", "backspace", "0 to 9", "a to z"}, "a key");
    line.word();
    line.expectEnd();
    return key;
}

void type(ScriptLine& line, ScriptPlayer& player) {
    constexpr size_t longestField = 200;
    // `erasing` must be declared first: its initialiser takes `over` off the line before `text`
    // reads the words. Without `over` it is empty.
    const std::string erasing(line.accept("over") ? longestField : 0, '\b'), words = line.text();
    line.expectEnd();
    ui::type(erasing + words + "\n");
    player.frames();
}

// Constructing an entry enters it in the vocabulary. Their order here does not matter: look-up
// tries "tap twice" before "tap" by itself.
const ScriptWord words[] = {
    {"tap", [](ScriptLine& line, ScriptPlayer& player) { player.tap(player.find(readLastPlace(line))); }},
    {"tap twice",
     [](ScriptLine& line, ScriptPlayer& player) {
         constexpr double slowly = 0.45;  // seconds
         // Found once, so that both taps land on the same point even if the first one moves what
         // was there.
         vec2 point = player.find(readLastPlace(line));
         player.tap(point);
         player.pass(slowly);
         player.tap(point);
     }},
    {"press", [](ScriptLine& line, ScriptPlayer& player) { player.press(player.find(readLastPlace(line))); }},
    {"move",
     [](ScriptLine& line, ScriptPlayer& player) {
         const Place to = ScriptPlayer::readPlace(line);
         const float duration = line.accept("in") ? line.seconds() : usualDragTime;
         line.expectEnd();
         player.glide(player.find(to), duration);
     }},
    {"release", [](ScriptPlayer& player) { player.release(); }},
    {"hold",
     [](ScriptLine& line, ScriptPlayer& player) {
         const Place place = ScriptPlayer::readPlace(line);
         line.expect("for");
         const float duration = line.seconds();
         line.expectEnd();
         player.press(player.find(place));
         player.pass(duration);
         player.release();
     }},
    {"drag", drag},
    {"circle", circle},
    {"wheel",
     [](ScriptLine& line, ScriptPlayer& player) {
         const Place place = ScriptPlayer::readPlace(line);
         const float notches = line.number();
         line.expectEnd();
         ui::wheel(player.find(place), {0, notches});
         player.frames();
     }},
    {"back", [](ScriptPlayer& player) { player.run("key back"); }},
    {"key",
     [](ScriptLine& line, ScriptPlayer& player) {
         world().keys.tap(readKey(line));
         player.frames();
     }},
    {"key press", [](ScriptLine& line, ScriptPlayer&) { world().keys.press(readKey(line)); }},
    {"key release", [](ScriptLine& line, ScriptPlayer&) { world().keys.release(readKey(line)); }},
    {"type", type},
};
}
