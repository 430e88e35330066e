/*
 * Turns the racing line and the car's state into keys, with the delay and the errors of a human
 * player. decide() gets an angle from judge(), commits to a press of a length that fits it, and
 * leaves the steering alone until that has run out; brake and nitro are decided anew on each call.
 * Timers, drifting error, lane and past views carry over between calls, and each call counts as
 * 1/60 s, so it must be called once a frame.
 */
#include "debug/hands/race_hand.h"

using namespace flat;

namespace {
constexpr float frame = 1 / 60.0f;
constexpr float keyDegrees = 40;  // a held key turns the nose so far in a second
}

const std::array<RaceHand::Skill, 3> RaceHand::skills{{
    {"beginner", 0.42f, 0.70f, 7, 7, 0.16f, 0.7f, 6, 4.0f, 0.45f, 0, false},
    {"average", 0.30f, 0.85f, 3.5f, 4, 0.11f, 0.5f, 2, 1.5f, 0.22f, 1, false},
    {"good", 0.22f, 0.95f, 1.5f, 2.5f, 0.08f, 0.4f, 0.5f, 0.5f, 0.10f, 2.5f, true},
}};

const RaceHand::Skill* RaceHand::skillNamed(const std::string& name) {
    auto found = std::ranges::find(skills, name, &Skill::name);
    return found == skills.end() ? nullptr : &*found;
}

// Three draws are added, so the result lies between -3 and 3 and small values are more frequent
// than large ones.
float RaceHand::normal() {
    float sum = 0;
    for (int draw = 0; draw < 3; ++draw) sum += chance.between(-1, 1);
    return sum;
}

// The spread is also the chance of no tap at all: 0.45 skips nearly half of the starts. Early taps
// are held to one frame at the least, since 1 - 3 * 0.45 would be negative.
std::optional<float> RaceHand::boostTap() {
    if (chance.share() < skill.tapSpread) return {};
    return std::max(frame, 1 + normal() * skill.tapSpread);
}

DriveKeys RaceHand::decide(const RacingLine& line, const CarController& car) {
    float angle = judge(line, car);
    hold -= frame;
    lapse -= frame;
    // From lapses a minute to a chance a frame: 6 / 60 / 60 is one in 600. During a lapse the
    // steering keys stay as they were, even when their time is up.
    if (chance.share() < skill.lapses / 60 * frame) lapse = chance.between(0.3f, 0.8f);
    if (hold <= 0 && lapse <= 0) {
        keys.left = angle < -skill.dead;
        keys.right = angle > skill.dead;
        // An angle of 10 degrees asks for 10 / 40 = 0.25 s. Without a key the hold is 0, so he
        // looks again in the next frame.
        hold = keys.left || keys.right ? std::clamp(std::abs(angle) / keyDegrees, skill.shortest, skill.longest) : 0;
    }
    useBrakeAndNitro(line, car);
    return keys;
}

/// The angle to the point aimed at, as it looked a reaction time ago, less what the car has turned since.
float RaceHand::judge(const RacingLine& line, const CarController& car) {
    RacingLine::Spot aim = line.GetRoutePoint(car.distance + 5 + length(car.velocity) * skill.lookAhead);
    float bend = eitherWay(aim.curvature * 40);
    float wantedLane = std::abs(bend) > 0.01f ? bend * skill.cuts : std::clamp(car.offset, -2.5f, 2.5f);
    lane += std::clamp(wantedLane - lane, -3 * frame, 3 * frame);
    vec2 way = aim.place + right(aim.yaw) * lane - car.position;
    mood += (normal() * skill.misjudges * 6 - mood) * 0.05f;  // misjudgement drifts, it does not flicker

    seen[frames % seen.size()] = {glm::degrees(shortest(yawOf(way) - car.yaw)) + mood, car.yaw};
    // A reaction of 0.22 s looks 13 frames back. At the start it goes no further than the first
    // view, and a reaction must stay below the 64 frames that the ring holds.
    const Seen& then = seen[(frames - std::min(frames, size_t(skill.reaction / frame))) % seen.size()];
    ++frames;
    return then.angle - glm::degrees(shortest(car.yaw - then.yaw));
}

void RaceHand::useBrakeAndNitro(const RacingLine& line, const CarController& car) {
    float bend = 0;
    for (float further = 5; further < 5 + length(car.velocity) * 1.1f; further += 8)
        bend = std::max(bend, std::abs(line.GetRoutePoint(car.distance + further).curvature));
    keys.brake = skill.brakes && car.currentSpeed() > car.bendSpeed(bend) * 1.3f;
    // Nitro is kept for nearly straight road, except by a skill with more than 4 lapses a minute,
    // which fires it in bends too.
    bool useful = car.nitroCapacity > 0.3f && !car.usingNitro() && (bend < 0.01f || skill.lapses > 4);
    keys.nitro = useful && chance.share() < frame / skill.nitroWait;
}
