/*
 * Turns strokes given in screen positions into touches, and plays the game's frames while they
 * last. Moves and circles both go through follow(), which places the finger, sends the touch and
 * lets some frames pass. All frames are played by frame(), which throws LetsGo once the operation
 * is done, so even an endless loop in a tool's function ends there. The finger's place and state
 * belong to the class, so a new Hand goes on from where the last one stopped. The tools' functions
 * are kept in a map by operation type.
 */
#include "debug/hands/hand.h"
#include <glm/gtc/constants.hpp>
#include <map>

namespace {
vec2 pointOf(vec2 screenPosition) { return ui::pointAt(ui::placeAt(screenPosition)); }

// The map is made on first use, because the ToolHand objects of other files enter themselves
// during static initialisation, whose order between files is not fixed.
std::map<OpeType, AnyToolHand::Play>& knownTools() {
    static std::map<OpeType, AnyToolHand::Play> tools;
    return tools;
}
}

void Hand::press(vec2 point) {
    release();
    *finger = point;
    // Set before frame(), which may throw: the next press or release then still knows that this
    // touch has to be lifted.
    down = true;
    ui::finger(pointOf(finger), true);
    frame();
}

void Hand::moveTo(vec2 point, float seconds) {
    follow(seconds, [from = position(), point](float share) { return glm::mix(from, point, share); });
}

void Hand::circle(vec2 middle, float turns, float seconds) {
    constexpr float fewestMovesATurn = 8;  // with fewer, nobody could tell which way the finger goes
    // 1.6 turns at 3 frames a move need 1.6 * 8 * 3 / 60 = 0.64 s. follow() divides by the speed,
    // so this limit is multiplied by it below and holds at any pace.
    float shortest = std::abs(turns) * fewestMovesATurn * float(pace.framesPerMove) / 60;
    vec2 arm = position() - middle;
    follow(std::max(seconds, shortest * pace.speed), [=](float share) {
        float angle = std::atan2(arm.y, arm.x) - share * turns * glm::two_pi<float>();
        return middle + length(arm) * vec2(std::cos(angle), std::sin(angle));
    });
}

void Hand::follow(float seconds, const std::function<vec2(float)>& way) {
    // Half a second at speed 1 and 3 frames a move gives 30 / 3 = 10 moves. There are at least
    // two, so that even the shortest stroke has a point on its way.
    int moves = std::max(2, int(seconds / pace.speed * 60) / pace.framesPerMove);
    for (int move = 1; move <= moves; ++move) {
        float time = float(world().clocks.game);
        vec2 stray = move < moves ? pace.wobble * vec2(std::sin(time * 17), std::cos(time * 11)) : vec2(0);
        *finger = way(float(move) / float(moves)) + stray;
        ui::finger(pointOf(finger), true);
        for (int count = 0; count < pace.framesPerMove; ++count) frame();
    }
}

void Hand::release() {
    if (!std::exchange(*down, false)) return;
    ui::finger(pointOf(finger), false);
    frame();
}

void Hand::tap(vec2 point) {
    press(point);
    wait(0.05f);
    release();
}

void Hand::wait(float seconds) {
    for (int count = std::max(1, int(seconds * 60 + 0.5f)); count > 0; --count) frame();
}

void Hand::waitUntil(const std::function<bool()>& condition) {
    // A condition that holds already costs no frame.
    while (!condition())
        for (int count = 0; count < pace.framesPerMove; ++count) frame();
}

void Hand::frame() {
    player.frames();
    // Checked after the frame, so that the frame which ends the operation is still played in full.
    if (done()) throw LetsGo{};
}

vec2 Hand::at(vec3 worldPoint) { return ComOpeBase::room()->MainCam->toScreen(worldPoint); }

std::optional<vec2> Hand::key(const std::string& name) {
    auto point = ui::reach(name);
    if (!point || !ui::takesTouches()) return std::nullopt;
    return ui::screenPositionAt(ui::placeAtPoint(*point));
}

// A second entry for the same type replaces the first.
AnyToolHand::AnyToolHand(OpeType type, Play play) { knownTools()[type] = std::move(play); }

const AnyToolHand::Play& AnyToolHand::of(OpeType type) {
    auto found = knownTools().find(type);
    if (found == knownTools().end()) throw ScriptFailure("no hand in src/debug/hands plays the tool " + nameOf(type));
    return found->second;
}
