/*
 * Keeps how much water, suds and shine lie on each part of the skin, and takes some away in fixed
 * steps of time. noteWetted records the place and what has dried since its time; wet and
 * leaveBeads subtract that, so they must follow it.
 */
#include "car/model/water_film.h"
#include <algorithm>
#include <span>

namespace {
constexpr int timesSmaller = 4;
constexpr double stepLength = 1 / 30.0;
constexpr int waterAStep = 4, sudsAStep = 6, stepsToDry = 256 / waterAStep;  // of 255

// The small addition keeps a whole step from being lost to rounding, and the clamp turns times
// that run backwards into 0 steps.
int stepsBetween(double from, double to) { return int(std::clamp((to - from) / stepLength + 1e-3, 0.0, 1e6)); }
uint8_t lessened(int amount, int loss) { return uint8_t(std::max(amount - loss, 0)); }
}

WaterFilm::WaterFilm(int paintWidth, int paintHeight) : amounts{paintWidth / timesSmaller, paintHeight / timesSmaller} {
    amounts.pixels.resize(size_t(amounts.width * amounts.height));
}

Bounds WaterFilm::wetPart() const {
    Bounds all;
    for (const Wetted& each : wetted) all.add(each.where);
    return all;
}

bool WaterFilm::dryUntil(double now) {
    const int steps = stepsBetween(driedUntil, now);
    if (steps == 0) return false;
    // Moves on by whole steps only, so the rest of the time counts in the next call.
    driedUntil += steps * stepLength;
    if (dry()) return true;
    for (glm::u8vec4& pixel : amounts.pixels) {
        pixel.r = lessened(pixel.r, steps * waterAStep);
        pixel.g = lessened(pixel.g, steps * sudsAStep);
        pixel.b = lessened(pixel.b, steps * waterAStep);
    }
    while (!dry() && stepsBetween(wetted.front().when, driedUntil) > stepsToDry) wetted.pop_front();
    return true;
}

void WaterFilm::noteWetted(const Bounds& where, double when) {
    // A wetting may be older than the last drying. Ten steps late, full water goes in as 255 - 40
    // = 215 and full suds as 255 - 60 = 195.
    const int steps = stepsBetween(when, driedUntil);
    driedSince = steps * glm::ivec2(waterAStep, sudsAStep);
    if (steps <= stepsToDry) wetted.push_back({where, when});
}

void WaterFilm::wet(uint32_t paintPixel, float water, float suds) {
    const auto width = uint32_t(amounts.width), row = width * timesSmaller;
    // Row and column are each divided by 4. In a paint picture 1024 wide, pixel 10250 is row 10,
    // column 10, and becomes 2 * 256 + 2 = 514.
    const uint32_t index = paintPixel / row / timesSmaller * width + paintPixel % row / timesSmaller;
    if (index == 0) return;  // what is never painted reads this one
    glm::u8vec4& pixel = amounts.pixels[index];
    pixel.r = std::max(pixel.r, lessened(int(water * 255), driedSince.x));
    pixel.g = std::max(pixel.g, lessened(int(suds * 255), driedSince.y));
}

void WaterFilm::leaveBeads() {
    constexpr int beads = 102;  // so little stays only where water gathers
    for (glm::u8vec4& pixel : std::span(amounts.pixels).subspan(1))
        pixel = {lessened(beads, driedSince.x), 0, lessened(255, driedSince.x), 0};
}
