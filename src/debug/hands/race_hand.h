#pragma once
#include "engine/core/random.h"
#include "racing/drive/player_inputs.h"
#include <array>
#include <string>

/// A pretended player. He sees the road late and inexactly, and plans one press at a time: how far is the car off, how
/// long must the key be held? Then he looks again.
class RaceHand {
public:
    struct Skill {
        const char* name;
        float reaction;           ///< seconds from seeing to pressing
        float lookAhead;          ///< seconds of road between the car and the point aimed at
        float misjudges;          ///< spread of the judged angle, degrees
        float dead;               ///< smaller angles are left alone, degrees
        float shortest, longest;  ///< of a press, seconds
        float lapses;             ///< moments of inattention a minute
        float nitroWait;          ///< average seconds until a usable nitro is fired
        float tapSpread;          ///< of the boost start around the release, seconds
        float cuts;               ///< metres towards the inside of a bend
        bool brakes;              ///< before bends that are too fast
    };
    static const std::array<Skill, 3> skills;
    static const Skill* skillNamed(const std::string& name);  ///< beginner, average or good

    RaceHand(const Skill& skill, uint64_t seed) : skill(skill), chance(seed) {}

    DriveKeys decide(const RacingLine& line, const CarController& car);  ///< once a frame
    std::optional<float> boostTap();                                     ///< seconds after the "1"

private:
    struct Seen {
        float angle = 0, yaw = 0;
    };

    float normal();
    float judge(const RacingLine& line, const CarController& car);
    void useBrakeAndNitro(const RacingLine& line, const CarController& car);

    const Skill& skill;
    Random chance;
    std::array<Seen, 64> seen{};
    size_t frames = 0;
    float mood = 0, hold = 0, lapse = 0, lane = 0;
    DriveKeys keys;
};
