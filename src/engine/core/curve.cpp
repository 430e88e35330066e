/*
 * Evaluates smooth curves, colour gradients and paths through points, and reads the first two from
 * text. Curves and paths share one cubic, whose slopes are counted per whole span. Curves and
 * gradients look for the first key beyond the asked place, which works only while keys are sorted,
 * so their parsers refuse a wrong order. A path is sampled once when built, then looked up by
 * distance.
 */
#include "engine/core/curve.h"
#include <algorithm>
#include <glm/glm.hpp>

namespace {
/// The cubic from one value to another that leaves and arrives with the given slopes.
template<class Value> Value hermite(Value from, Value leaving, Value to, Value arriving, float share) {
    float rest = 1 - share;
    return rest * rest * ((1 + 2 * share) * from + share * leaving) +
           share * share * ((1 + 2 * rest) * to - rest * arriving);
}

/// Level at peaks and dips, and never steep enough to overshoot a neighbour.
float slopeAt(const std::vector<vec2>& keys, size_t index) {
    auto rise = [&](size_t from) { return (keys[from + 1].y - keys[from].y) / (keys[from + 1].x - keys[from].x); };
    if (index == 0) return rise(0);
    if (index + 1 == keys.size()) return rise(index - 1);
    float before = rise(index - 1), after = rise(index);
    // The harmonic mean stays below twice the gentler slope: 1 and 3 give 1.5. Slopes that are
    // zero or of opposite sign give 0, which also keeps the divisor from being zero.
    return before * after <= 0 ? 0 : 2 * before * after / (before + after);
}
}

float Curve::at(float place) const {
    if (keys.empty()) return 0;
    size_t next = std::ranges::upper_bound(keys, place, {}, [](vec2 key) { return key.x; }) - keys.begin();
    if (next == 0) return keys.front().y;
    if (next == keys.size()) return keys.back().y;
    vec2 from = keys[next - 1], to = keys[next];
    float width = to.x - from.x;
    return hermite(from.y, slopeAt(keys, next - 1) * width, to.y, slopeAt(keys, next) * width,
                   (place - from.x) / width);
}

bool fromText(const std::string& text, Curve& value) {
    std::vector<vec2> keys;
    auto doesNotRise = [](vec2 key, vec2 next) { return key.x >= next.x; };
    // Equal places are refused too, since `at` divides by the width of a span.
    if (!fromText(text, keys) || std::ranges::adjacent_find(keys, doesNotRise) != keys.end()) return false;
    value.keys = std::move(keys);
    return true;
}

vec4 Gradient::at(float place) const {
    if (stops.empty()) return vec4(1);
    // Two stops may share a place and make a hard edge: the lookup goes past both, so the later
    // colour begins right there and the span in use always has a width.
    auto next = std::ranges::upper_bound(stops, place, {}, &Stop::place);
    if (next == stops.begin()) return stops.front().colour;
    if (next == stops.end()) return stops.back().colour;
    const Stop& last = next[-1];
    return glm::mix(last.colour, next->colour, (place - last.place) / (next->place - last.place));
}

bool fromText(const std::string& text, Gradient::Stop& value) {
    size_t mark = text.find(" #");
    return mark != std::string::npos && fromText(text.substr(0, mark), value.place) &&
           fromText(text.substr(mark + 1), value.colour);
}

bool fromText(const std::string& text, Gradient& value) {
    std::vector<Gradient::Stop> stops;
    if (!fromText(text, stops) || !std::ranges::is_sorted(stops, {}, &Gradient::Stop::place)) return false;
    value.stops = std::move(stops);
    return true;
}

Spline::Spline(const std::vector<vec3>& points) : samples{points.empty() ? vec3(0) : points[0]}, distances{0} {
    constexpr int samplesPerSpan = 24;
    int last = int(points.size()) - 1;
    auto heading = [&](int index) {
        // At either end the missing neighbour is the point itself, so the heading is half the only
        // span: 5 for points at 0 and 10.
        return (points[std::min(index + 1, last)] - points[std::max(index - 1, 0)]) / 2.f;
    };
    for (int span = 0; span < last; ++span)
        for (int step = 1; step <= samplesPerSpan; ++step) {
            float share = float(step) / samplesPerSpan;
            vec3 sample = hermite(points[span], heading(span), points[span + 1], heading(span + 1), share);
            distances.push_back(distances.back() + glm::distance(sample, samples.back()));
            samples.push_back(sample);
        }
}

vec3 Spline::at(float share) const {
    float distance = std::max(share, 0.0f) * length();
    // The first distance is 0 and the asked one is not below it, so `next` is at least 1. Going
    // past equal distances keeps the divisor above zero when points repeat.
    size_t next = std::ranges::upper_bound(distances, distance) - distances.begin();
    if (next == samples.size()) return samples.back();
    float between = (distance - distances[next - 1]) / (distances[next] - distances[next - 1]);
    return glm::mix(samples[next - 1], samples[next], between);
}
