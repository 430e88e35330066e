#pragma once
#include <glm/glm.hpp>
#include <glm/gtc/type_precision.hpp>
#include <vector>

/// The soft heaps of foam. They fill space, so they run on over every bend and seam of a car. Any thread may ask.
class Billows {
public:
    static const Billows& shared();

    struct Sample {
        float height;  ///< 0 to 1
        float light;   ///< -1 to 1: how much its slope faces `lightFrom`
    };
    Sample at(glm::vec3 metres) const;
    static constexpr glm::vec3 lightFrom{0.36f, 0.82f, 0.44f};

private:
    Billows();
    std::vector<glm::u8vec2> samples;
};
