#pragma once
#include <glm/glm.hpp>
#include <glm/gtc/type_precision.hpp>
#include <vector>

/// A tiling square of clouds, grain, splashes and heaps, from which all wear takes its shapes.
/// A place is given in tiles; every answer lies in 0..1. Any thread may ask.
class Pattern {
public:
    static const Pattern& shared();

    float cloud(glm::vec2 place) const { return at(place).cloud / 255.f; }
    float grain(glm::vec2 place) const { return at(place).grain / 255.f; }
    /// High inside a few drops and lower inside many, so that a threshold chooses how many of them show.
    float splash(glm::vec2 place) const { return at(place).splash / 255.f; }
    float heapLight(glm::vec2 place) const { return at(place).heapLight / 255.f; }  ///< the heaps lit from above

private:
    static constexpr int side = 256;
    struct Sample {
        uint8_t cloud, grain, splash, heapLight;
    };

    Pattern();
    static size_t indexOf(int x, int y) { return size_t((y & (side - 1)) * side + (x & (side - 1))); }
    const Sample& at(glm::vec2 place) const {
        constexpr float positive = 64;  // tiles; a cast rounds down only above zero
        return samples[indexOf(int((place.x + positive) * side), int((place.y + positive) * side))];
    }

    friend class Domes;
    std::vector<Sample> samples;
};
