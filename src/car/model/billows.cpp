/*
 * Builds a cube of 64 samples a side, holding the height of heaped foam and how far its slope
 * faces the light, and reads it back smoothly. `heapedBalls` makes the heights, the constructor
 * derives the light from them and packs both into bytes, and `at` blends the eight samples around
 * a place. All indices wrap at the cube's faces, so the pattern repeats without end.
 */
#include "car/model/billows.h"
#include <random>

using glm::ivec3, glm::vec2, glm::vec3;

namespace {

constexpr int side = 64;                         // samples, after which all repeats
constexpr vec3 samplesAMetre(46.f, 36.f, 46.f);  // heaps sag

// The mask wraps negative numbers too, -1 to 63 as well as 64 to 0, but only while `side` is a
// power of two.
size_t indexOf(ivec3 at) {
    return size_t(((at.z & (side - 1)) * side + (at.y & (side - 1))) * side + (at.x & (side - 1)));
}

template<class Visit> void eachPoint(ivec3 first, ivec3 last, Visit visit) {
    for (int z = first.z; z <= last.z; z++)
        for (int y = first.y; y <= last.y; y++)
            for (int x = first.x; x <= last.x; x++) visit(ivec3(x, y, z));
}

/// Balls that melt into one another: their fourth powers add up.
std::vector<float> heapedBalls() {
    constexpr int count = 620;
    constexpr float smallest = 4, largest = 8.5f;  // samples
    std::minstd_rand random(11);
    auto draw = [&] { return float(random()) / float(std::minstd_rand::max()); };
    std::vector<float> heights(side * side * side);
    for (int ball = 0; ball < count; ball++) {
        const vec3 middle = vec3{draw(), draw(), draw()} * float(side);
        const float radius = glm::mix(smallest, largest, draw());
        eachPoint(glm::floor(middle - radius), glm::ceil(middle + radius), [&](ivec3 at) {
            const vec3 off = (vec3(at) - middle) / radius;
            const float height = std::max(0.f, 1 - glm::dot(off, off)) * (0.4f + 0.6f * radius / largest);
            // Fourth powers let the higher ball rule, with a swelling where balls meet: two of 0.5
            // add up to 0.125, whose fourth root is 0.59.
            heights[indexOf(at)] += height * height * height * height;
        });
    }
    for (float& height : heights) height = std::sqrt(std::sqrt(height));
    return heights;
}

}

const Billows& Billows::shared() {
    static const Billows billows;
    return billows;
}

Billows::Billows() : samples(side * side * side) {
    const std::vector<float> heights = heapedBalls();
    eachPoint(ivec3(0), ivec3(side - 1), [&](ivec3 at) {
        // Positive where the height drops along the step, so the three together point out of the
        // slope.
        auto fall = [&](ivec3 step) { return heights[indexOf(at - step)] - heights[indexOf(at + step)]; };
        const float light = glm::dot(vec3(fall({1, 0, 0}), fall({0, 1, 0}), fall({0, 0, 1})), lightFrom);
        samples[indexOf(at)] = glm::clamp(vec2(heights[indexOf(at)], 0.5f + light * 1.3f), 0.f, 1.f) * 255.f;
    });
}

Billows::Sample Billows::at(vec3 metres) const {
    // 1024 is a multiple of 64, so the pattern stays in place; it serves down to about -22 m in x
    // and z and -28 m in y.
    constexpr float positive = 16 * side;  // a cast rounds down only above zero
    const vec3 place = metres * samplesAMetre + positive;
    const ivec3 first(place);
    const vec3 share = place - vec3(first);
    auto row = [&](int y, int z) {
        return glm::mix(vec2(samples[indexOf(first + ivec3(0, y, z))]), vec2(samples[indexOf(first + ivec3(1, y, z))]),
                        share.x);
    };
    const vec2 mixed =
        glm::mix(glm::mix(row(0, 0), row(1, 0), share.y), glm::mix(row(0, 1), row(1, 1), share.y), share.z);
    return {mixed.x / 255, mixed.y / 127.5f - 1};
}
