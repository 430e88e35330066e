/*
 * Fills one square tile with noise and domes, once, and shares it with all who ask. Lattice makes
 * the noise for clouds and grain, Domes the heights for splashes and heaps, and the constructor
 * packs them into bytes. All of them draw from one engine with a fixed seed, so the order in which
 * they are built decides how the tile looks.
 */
#include "car/model/pattern.h"
#include <algorithm>
#include <cmath>
#include <random>

using glm::vec2;

namespace {

/// The standard's distributions differ between libraries; the engine itself does not.
float draw(std::minstd_rand& random) { return float(random()) / float(std::minstd_rand::max()); }

uint8_t toByte(float value) { return uint8_t(std::clamp(value, 0.f, 1.f) * 255); }

/// Smooth noise on a lattice that meets itself at the borders.
class Lattice {
public:
    Lattice(int side, std::minstd_rand& random) : side(side), values(size_t(side * side)) {
        for (float& value : values) value = draw(random);
    }

    float operator()(vec2 place) const {
        glm::ivec2 cell(place * float(side));
        // The smoothed share has no slope at the lattice points, so cells join without creases.
        // The wrap in `at` lets the last cell of a side of 4 blend column 3 with column 0. `place`
        // must not be negative.
        vec2 share = glm::smoothstep(0.f, 1.f, place * float(side) - vec2(cell));
        return glm::mix(glm::mix(at(cell.x, cell.y), at(cell.x + 1, cell.y), share.x),
                        glm::mix(at(cell.x, cell.y + 1), at(cell.x + 1, cell.y + 1), share.x), share.y);
    }

private:
    float at(int x, int y) const { return values[size_t(y % side * side + x % side)]; }
    int side;
    std::vector<float> values;
};

}

/// Heights of round domes strewn over the tile. Radii are in samples; small domes are many and low.
class Domes {
public:
    Domes(int count, float smallest, float largest, float lowest, std::minstd_rand& random) {
        for (int n = 0; n < count; n++) {
            vec2 middle = vec2{draw(random), draw(random)} * float(Pattern::side);
            // The product of two draws leans towards 0. A size of 0.25 gives a drop between 1.2
            // and 7 a radius of 2.65, and its height goes half the way from `lowest` to 1.
            float size = draw(random) * draw(random);
            raise(middle, glm::mix(smallest, largest, size), glm::mix(lowest, 1.f, std::sqrt(size)));
        }
    }

    float operator()(int x, int y) const { return heights[Pattern::indexOf(x, y)]; }

private:
    void raise(vec2 middle, float radius, float height) {
        // The loop may leave the tile, since indexOf wraps even negative numbers: -1 becomes 255.
        // So a dome cut by one border goes on at the opposite one.
        for (int y = int(middle.y - radius) - 1; y <= int(middle.y + radius) + 1; y++)
            for (int x = int(middle.x - radius) - 1; x <= int(middle.x + radius) + 1; x++) {
                vec2 off = (vec2(x, y) - middle) / radius;
                float& here = heights[Pattern::indexOf(x, y)];
                here = std::max(here, std::sqrt(std::max(0.f, 1 - glm::dot(off, off))) * height);
            }
    }

    std::vector<float> heights = std::vector<float>(Pattern::side * Pattern::side);
};

const Pattern& Pattern::shared() {
    static const Pattern pattern;
    return pattern;
}

Pattern::Pattern() : samples(side * side) {
    std::minstd_rand random(7);
    Lattice wide(4, random), middle(9, random), narrow(21, random), coarse(30, random), fine(85, random);
    Domes drops(520, 1.2f, 7, 0.25f, random), lumps(210, 12, 30, 0.55f, random), bubbles(1100, 2.5f, 8, 0.5f, random);
    auto heap = [&](int x, int y) { return lumps(x, y) * 0.8f + bubbles(x, y) * 0.2f; };
    for (int y = 0; y < side; y++)
        for (int x = 0; x < side; x++) {
            vec2 place = (vec2(x, y) + 0.5f) / float(side);
            Sample& sample = samples[indexOf(x, y)];
            // Blended noise gathers around its middle, so it is stretched: a sum of 0.22 becomes 0
            // and about 0.78 becomes 1.
            sample.cloud = toByte((wide(place) * 0.5f + middle(place) * 0.3f + narrow(place) * 0.2f - 0.22f) * 1.8f);
            sample.grain = toByte((coarse(place) * 0.55f + fine(place) * 0.45f - 0.17f) * 1.5f);
            sample.splash = toByte(drops(x, y));
            // Compares the height with that of a place further down the tile. Level ground gives
            // 0.5; a place 0.2 higher than the other gives 0.72.
            sample.heapLight = toByte(0.5f + (heap(x, y) - heap(x + 2, y + 5)) * 1.1f);
        }
}
