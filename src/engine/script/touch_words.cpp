// The words of scripts that stand for fingers and keys.
#include "engine/engine.h"
#include "engine/script/player.h"
#include <numbers>

namespace {
constexpr float usualDragTime = 0.5f;  // seconds

float readDuration(ScriptLine& line, float usual) { return line.accept("in") ? line.number() : usual; }

/// The finger rests for a while if the line says so, and lifts.
void finishDrag(ScriptLine& line, ScriptPlayer& player) {
    if (line.accept("hold")) player.pass(line.number());
    player.release();
}

void drag(ScriptLine& line, ScriptPlayer& player) {
    std::vector<vec2> points{player.readPoint(line)};
    player.press(points[0]);
    float length = 0;
    do {
        points.push_back(player.readPoint(line));
        length += glm::distance(points.back(), points[points.size() - 2]);
    } while (!line.atEnd() && line.peek() != "in" && line.peek() != "hold");
    float seconds = readDuration(line, usualDragTime);
    for (size_t i = 1; i < points.size(); ++i)
        player.glide(points[i], seconds * glm::distance(points[i - 1], points[i]) / std::max(length, 1.0f));
    finishDrag(line, player);
}

void circle(ScriptLine& line, ScriptPlayer& player) {
    vec2 middle = player.readPoint(line);
    line.expect("radius");
    float radius = line.number();
    float turns = line.accept("turns") ? line.number() : 1;
    int frames = std::max(int(readDuration(line, std::abs(turns)) / World::frameLength), 1);
    auto pointAt = [&](float share) {
        float angle = 2 * std::numbers::pi_v<float> * turns * share;
        return middle + radius * vec2(std::sin(angle), -std::cos(angle));
    };
    player.press(pointAt(0));
    for (int frame = 1; frame <= frames; ++frame) player.glide(pointAt(float(frame) / frames), 0);
    finishDrag(line, player);
}

KeyCode readKey(ScriptLine& line) {
    std::string name = line.word();
    KeyCode key{};
    if (!fromText(name, key)) throw ScriptFailure("there is no key \"" + name + "\"");
    return key;
}

const ScriptWord words[] = {
    {"tap", [](ScriptLine& line, ScriptPlayer& player) { player.tap(player.readPoint(line)); }},
    {"tap twice",
     [](ScriptLine& line, ScriptPlayer& player) {
         constexpr double slowly = 0.45;  // seconds
         vec2 point = player.readPoint(line);
         player.tap(point);
         player.pass(slowly);
         player.tap(point);
     }},
    {"press", [](ScriptLine& line, ScriptPlayer& player) { player.press(player.readPoint(line)); }},
    {"move",
     [](ScriptLine& line, ScriptPlayer& player) {
         vec2 to = player.readPoint(line);
         player.glide(to, readDuration(line, usualDragTime));
     }},
    {"release", [](ScriptLine&, ScriptPlayer& player) { player.release(); }},
    {"hold",
     [](ScriptLine& line, ScriptPlayer& player) {
         player.press(player.readPoint(line));
         line.expect("for");
         player.pass(line.number());
         player.release();
     }},
    {"drag", drag},
    {"circle", circle},
    {"wheel",
     [](ScriptLine& line, ScriptPlayer& player) {
         vec2 point = player.readPoint(line);
         ui::wheel(point, line.number());
         player.frames();
     }},
    {"back", [](ScriptLine&, ScriptPlayer& player) { player.run("key back"); }},
    {"key",
     [](ScriptLine& line, ScriptPlayer& player) {
         world().keys.tap(readKey(line));
         player.frames();
     }},
    {"key press", [](ScriptLine& line, ScriptPlayer&) { world().keys.press(readKey(line)); }},
    {"key release", [](ScriptLine& line, ScriptPlayer&) { world().keys.release(readKey(line)); }},
    {"type",
     [](ScriptLine& line, ScriptPlayer& player) {
         constexpr size_t longestField = 200;
         std::string erasing(line.accept("over") ? longestField : 0, '\b');
         ui::type(erasing + line.word() + "\n");
         player.frames();
     }},
};
}
