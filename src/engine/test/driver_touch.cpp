/*
 * Plays a finger by telling the interface where it is and then letting a frame pass, so that the
 * game can answer. `fingerAt` remembers the last place, from which `moveFinger` starts and at
 * which `release` lets go.
 */
#include "engine/test/driver.h"
#include <algorithm>

bool TestGame::tap(const std::string& name) {
    ui::layout();
    auto point = ui::reach(name);
    if (point) tapAt(*point);
    return point.has_value();
}

void TestGame::tapAt(vec2 point) {
    // Down and up fall within one frame, since `release` plays the only one.
    ui::finger(fingerAt = point, true);
    release();
}

bool TestGame::press(const std::string& name) {
    ui::layout();
    auto point = ui::reach(name);
    if (point) pressAt(*point);
    return point.has_value();
}

void TestGame::pressAt(vec2 point) {
    ui::finger(fingerAt = point, true);
    frames();
}

void TestGame::moveFinger(vec2 point, double seconds) {
    // A copy, for `pressAt` changes `fingerAt` at each step.
    const vec2 from = fingerAt;
    // At least one, so that a move in no time still arrives.
    const int steps = std::max(1, int(seconds / World::frameLength + 0.5));
    for (int step = 1; step <= steps; ++step) pressAt(from + (point - from) * float(step) / float(steps));
}

void TestGame::release() {
    ui::finger(fingerAt, false);
    frames();
}

void TestGame::drag(vec2 from, vec2 to, double seconds) {
    pressAt(from);
    moveFinger(to, seconds);
    release();
}

void TestGame::type(const std::string& typed) {
    ui::type(typed);
    frames();
}

std::string TestGame::text(const std::string& name) { return ui::textOf(name).value_or("(no text " + name + ")"); }

bool TestGame::sees(const std::string& words) {
    ui::layout();
    return std::ranges::any_of(ui::visibleTexts(), [&](auto& text) { return text.find(words) != text.npos; });
}
