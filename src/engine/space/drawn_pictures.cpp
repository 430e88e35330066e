/*
 * Computes small pictures from formulas, without any image files. `drawnPicture` looks a formula
 * up by name and asks it once for each pixel. A formula returns brightness and cover, which become
 * equal red, green and blue, and alpha.
 */
#include "engine/space/drawn_pictures.h"
#include <glm/glm.hpp>
#include <glm/gtc/constants.hpp>
#include <map>

using glm::smoothstep;
using glm::vec2;

namespace {

/// Brightness and cover at a point; both of its coordinates run from -1 to 1, y downwards.
using Formula = vec2 (*)(vec2);

float within(float radius, vec2 point) { return smoothstep(radius, radius - 0.06f, glm::length(point)); }

vec2 spot(vec2 point) { return {1, std::pow(smoothstep(1.f, 0.f, glm::length(point)), 1.3f)}; }

vec2 star(vec2 point) {
    // The sum of roots is 1 at (1, 0) and also at (0.25, 0.25), which draws four thin points along
    // the axes.
    float rays = smoothstep(1.f, 0.75f, std::sqrt(std::abs(point.x)) + std::sqrt(std::abs(point.y)));
    return {1, std::max(rays, 0.5f * spot(point * 1.6f).y)};
}

vec2 bubble(vec2 point) {
    // The gleam is a spot a third as wide, up and to the left of the middle.
    float rim = smoothstep(0.45f, 0.95f, glm::length(point)), gleam = spot((point + 0.38f) * 3.f).y;
    return {1, within(0.96f, point) * std::min(1.f, 0.16f + 0.7f * rim * rim + gleam)};
}

/// A heap of balls that are lit from above.
vec2 cloud(vec2 point) {
    // Place and radius of each ball; a positive y is lower down. Later balls cover earlier ones.
    const glm::vec3 balls[] = {{-0.42f, 0.22f, 0.5f},  {0.44f, 0.26f, 0.48f}, {0.02f, 0.46f, 0.48f},
                               {0.26f, -0.34f, 0.52f}, {-0.3f, -0.3f, 0.44f}, {0, 0, 0.56f}};
    vec2 seen(0.9f, 0);
    for (glm::vec3 ball : balls) {
        vec2 inBall = (point - vec2(ball)) / ball.z;
        // Falls from 1 to 0.87 away from the upper left of the ball.
        float light = 1 - 0.13f * smoothstep(0.3f, 1.4f, glm::length(inBall + 0.35f));
        seen = glm::mix(seen, vec2(light, 1), smoothstep(1.f, 0.72f, glm::length(inBall)));
    }
    return seen;
}

vec2 coin(vec2 point) {
    // A darker ring between about 0.64 and 0.76, and a darker border from about 0.88.
    float groove = within(0.76f, point) - within(0.64f, point), edge = 1 - within(0.88f, point);
    return {0.94f - 0.06f * (point.x + point.y) - 0.2f * std::max(groove, edge), within(0.97f, point)};
}

// Measures the distance from a square that reaches 0.3 each way, so the shadow is a square with
// round, soft corners.
vec2 shadow(vec2 point) { return {1, smoothstep(0.7f, 0.f, glm::length(glm::max(glm::abs(point) - 0.3f, 0.f)))}; }

/// Streaks along y that join up at all four edges.
vec2 stream(vec2 point) {
    vec2 angle = point * glm::pi<float>();
    // The angles must keep whole factors: across the picture they grow by 2 pi, and only then do
    // opposite edges match.
    float streaks = std::sin(3 * angle.x + 1.5f * std::sin(angle.y)) * std::sin(2 * angle.y + 2 * angle.x);
    return {0.88f + 0.12f * streaks, 0.86f + 0.14f * streaks};
}

/// A flat jet from the middle of the lower edge: solid at first, then ever more streaky.
vec2 fan(vec2 point) {
    // `flown` is 0 at the lower edge and 1 at the upper; the jet widens from 0.05 to 1 on the way.
    const float flown = (1 - point.y) / 2, across = point.x / (0.05f + 0.95f * flown);
    const float streaks = 0.5f + 0.22f * std::sin(across * 21 + 1) + 0.16f * std::sin(across * 34 + flown * 5) +
                          0.12f * std::sin(across * 9 - flown * 9);
    const float solid = glm::mix(1.f, 0.42f + 0.75f * streaks, smoothstep(0.2f, 0.85f, flown));
    const float end = smoothstep(1.f, 0.72f, flown + 0.12f * across * across + 0.1f * (1 - streaks));
    return {1, std::min(solid, 1.f) * end * smoothstep(1.f, 0.72f, std::abs(across))};
}

const std::map<std::string, Formula> formulas{
    {"spot", spot},
    {"disc", [](vec2 point) { return vec2(1, within(0.97f, point)); }},
    {"ring", [](vec2 point) { return vec2(1, within(0.97f, point) - within(0.8f, point)); }},
    {"square", [](vec2) { return vec2(1); }},
    {"star", star},
    {"bubble", bubble},
    {"cloud", cloud},
    {"coin", coin},
    {"shadow", shadow},
    {"fade", [](vec2 point) { return vec2(1, smoothstep(1.f, -1.f, point.y)); }},
    {"band", [](vec2 point) { return vec2(1, spot({0, point.y}).y); }},
    {"stream", stream},
    {"fan", fan},
};

}

std::optional<Picture> drawnPicture(const std::string& name) {
    constexpr int side = 96;
    auto formula = formulas.find(name);
    if (formula == formulas.end()) return {};
    Picture picture{side, side};
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            // Samples pixel centres: from -0.99 at x = 0 to 0.99 at x = 95. The clamp is needed
            // since `coin` can slightly exceed 1; the last 0.5 rounds to the nearest byte.
            vec2 seen = glm::clamp(formula->second((vec2(x, y) + 0.5f) / (side / 2.f) - 1.f), 0.f, 1.f) * 255.f + 0.5f;
            picture.pixels.emplace_back(seen.x, seen.x, seen.x, seen.y);
        }
    return picture;
}
