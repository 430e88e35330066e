#pragma once
#include "engine/data/enum_names.h"
#include "racing/drive/flat.h"
#include <vector>

/// A smooth closed curve through nodes, measured in metres along it.
class RacingLine {
public:
    struct Spot : flat::Pose {
        float curvature = 0;  ///< 1/m, positive to the right
    };

    RacingLine() = default;
    explicit RacingLine(const std::vector<flat::Pose>& nodes);  ///< at least three, each turned along the road

    float Length() const { return float(spots.size()) * spacing; }
    Spot GetRoutePoint(float distance) const;  ///< also before the start and beyond the length
    /// The distance next to a place; `guess` is where that was a moment ago, laps included.
    float nearest(glm::vec2 place, float guess) const;
    float distanceOf(glm::vec2 place) const;  ///< the same without a guess, within the first lap
    /// Whether a stretch that was driven forwards holds that mark of the lap.
    bool passes(float from, float to, float mark) const;

    std::vector<float> nodeDistances;

private:
    std::vector<Spot> spots;
    float spacing = 1;
};

enum class CheckpointType { Speedtrap, TimeCheckpoint };
ENUM_NAMES(CheckpointType, Speedtrap, TimeCheckpoint);

/// All that driving needs to know of a track. Distances are along the line.
struct Course {
    struct Gate {
        float distance = 0;
        CheckpointType type{};
        float timeBonus = 0;  ///< seconds
    };

    /// Metres from the middle. The centre of a car never gets beyond `wall`.
    static constexpr float asphalt = 6.4f, wall = 8.1f;

    RacingLine line;
    float finish = 0;
    std::vector<flat::Pose> grid;
    std::vector<glm::vec2> nitroBoxes;
    std::vector<float> nitroTriggers;
    std::vector<Gate> checkpoints;
};
