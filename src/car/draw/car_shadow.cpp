/*
 * Draws the shadow of a car on the ground in two layers. The soft patch below the car is painted
 * once into a small texture by the constructor. The cast shadow, drawn only outdoors, is built
 * anew at each draw: box corners are slid along the sun's rays, then pass through hullOf, rounded
 * and softFan into triangles. All of it works on a body that the constructor has made narrower
 * than the car's bounds.
 */
#include "car/draw/car_shadow.h"
#include <algorithm>

namespace {

constexpr float softReach = 0.45f, sunEdge = 0.24f;

vec2 onGround(vec3 point) { return {point.x, point.z}; }

/// Darker below the body's middle and where the tyres stand.
Picture patchPicture(const Bounds& body, const std::vector<vec3>& wheels) {
    constexpr float cornerRadius = 0.4f;
    constexpr vec2 tyrePrint(0.20f, 0.34f);
    Picture picture{48, 96};
    vec2 half = onGround(body.size()) / 2.f, pixels(picture.width, picture.height);
    for (int y = 0; y < picture.height; y++)
        for (int x = 0; x < picture.width; x++) {
            // Turns the pixel's centre into metres from the body's middle. With half a width of
            // 0.9 the picture reaches to 1.35, and the first pixel lies at about -1.32.
            vec2 off = ((vec2(x, y) + 0.5f) / pixels * 2.f - 1.f) * (half + softReach);
            vec2 corner = glm::abs(off) - half + cornerRadius;
            // The distance to a rectangle with rounded corners, negative inside. A point 0.1
            // beyond a straight side has corner.x = 0.5, and 0.5 - 0.4 gives 0.1 again.
            float outside =
                glm::length(glm::max(corner, 0.f)) + std::min(std::max(corner.x, corner.y), 0.f) - cornerRadius;
            // The edges stand in falling order, so the shade is 0 at 0.45 outside and full from
            // 0.4 inside, where the light is down to 0.26.
            float light = 1 - 0.74f * glm::smoothstep(softReach, -cornerRadius, outside);
            for (vec3 wheel : wheels)
                light *= 1 - 0.5f * glm::smoothstep(1.f, 0.2f,
                                                    glm::length((off + onGround(body.middle() - wheel)) / tyrePrint));
            picture.pixels.emplace_back(4, 10, 26, 255 * (1 - light));
        }
    return picture;
}

// Walks the sorted points once for each side of the hull and leaves out those on a straight line.
// The result runs counterclockwise, which softFan needs to find the outside. There must be at
// least one point.
std::vector<vec2> hullOf(std::vector<vec2> points) {
    std::ranges::sort(points, [](vec2 a, vec2 b) { return a.x != b.x ? a.x < b.x : a.y < b.y; });
    auto turnsLeft = [](vec2 a, vec2 b, vec2 c) { return (b.x - a.x) * (c.y - a.y) > (b.y - a.y) * (c.x - a.x); };
    std::vector<vec2> hull;
    for (int side = 0; side < 2; side++) {
        // Keeps the second walk from taking away points of the first.
        size_t start = hull.size();
        for (vec2 point : points) {
            while (hull.size() > start + 1 && !turnsLeft(hull[hull.size() - 2], hull.back(), point)) hull.pop_back();
            hull.push_back(point);
        }
        // The last point of one side is the first of the other, so it is dropped here to stay
        // single.
        hull.pop_back();
        std::ranges::reverse(points);
    }
    return hull;
}

/// Boxes have corners, cars have none.
std::vector<vec2> rounded(std::vector<vec2> outline) {
    for (float reach : {0.45f, 0.17f}) {  // metres, cut off at both sides of each corner
        std::vector<vec2> cut;
        for (size_t i = 0; i < outline.size(); i++) {
            const vec2 from = outline[i], way = outline[(i + 1) % outline.size()] - from;
            // A 4 m side is cut 0.45 m from its ends, a 1 m side only 0.3 m, as 0.3 of the length
            // is the limit. The two cuts of a side can so never meet.
            const vec2 step = way * std::min(0.3f, reach / glm::length(way));
            cut.insert(cut.end(), {from + step, from + way - step});
        }
        outline = std::move(cut);
    }
    return outline;
}

/// Triangles that fill an outline and fade out beyond it; each corner is a place and a darkness.
std::vector<vec4> softFan(const std::vector<vec2>& hull, float height) {
    constexpr float darkness = 0.45f;
    vec2 middle(0);
    for (vec2 point : hull) middle += point / float(hull.size());
    auto inner = [&](size_t index) {
        const vec2 point = hull[index % hull.size()];
        return vec4(point.x, height, point.y, darkness);
    };
    auto outer = [&](size_t index) {
        // The line between both neighbours, turned to the right, points outwards because the hull
        // runs counterclockwise.
        const vec2 along = hull[(index + 1) % hull.size()] - hull[(index + hull.size() - 1) % hull.size()];
        const vec2 outwards = glm::normalize(vec2(along.y, -along.x)) * sunEdge;
        return vec4(vec3(inner(index)) + vec3(outwards.x, 0, outwards.y), 0);
    };
    std::vector<vec4> corners;
    // Nine corners per side: one triangle from the middle and two for the strip that fades from
    // full darkness to 0.
    for (size_t i = 0; i < hull.size(); i++)
        corners.insert(corners.end(), {vec4(middle.x, height, middle.y, darkness), inner(i), inner(i + 1), inner(i),
                                       outer(i), inner(i + 1), inner(i + 1), outer(i), outer(i + 1)});
    return corners;
}

}

CarShadow::CarShadow(const CarShape& shape) : body(shape.bounds) {
    // A body 2 m wide loses 0.15 m on each side. This has to come before patchPicture, which is
    // drawn to the narrower size.
    float mirrors = body.size().x * 0.075f;
    body.low.x += mirrors;
    body.high.x -= mirrors;
    patch = Texture(patchPicture(body, shape.wheelPlaces));
    constexpr vec2 corners[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    quad.make(corners, sizeof corners, sizeof(vec2), {{2, GL_FLOAT, false}}, {});
    // Starts empty; drawInSun fills it at each draw, as the number of corners varies.
    outline.make(nullptr, 0, sizeof(vec4), {{4, GL_FLOAT, false}}, {}, true);
}

Bounds CarShadow::bounds() const {
    float reach = std::max(softReach, body.high.y);  // the sun throws it no further than the car is high
    return {{body.low.x - reach, 0, body.low.z - reach}, {body.high.x + reach, 0.05f, body.high.z + reach}};
}

void CarShadow::draw(const Shot& shot, const mat4& place) const {
    useBlend(Blend::cover);
    // drawInSun relies on this and on the blending set above, so culling comes back only after it.
    glDisable(GL_CULL_FACE);
    Program& program = Program::shared("car_shadow", "car_shadow");
    program.use();
    program.set("uToScreen", shot.toScreen * place);
    program.set("uMiddle", vec3(body.middle().x, shot.light.outdoors ? 0.035f : 0.012f, body.middle().z));
    program.set("uHalf", onGround(body.size()) / 2.f + softReach);
    patch.bind(0);
    glBindVertexArray(quad.array);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    if (shot.light.outdoors) drawInSun(shot, place);
    glEnable(GL_CULL_FACE);
}

/// The outline of two boxes, the body and the cabin, laid on the ground along the sun's rays.
void CarShadow::drawInSun(const Shot& shot, const mat4& place) const {
    // The sun's direction is brought into the car's frame, where the boxes are measured.
    vec3 sun = glm::inverse(glm::mat3(place)) * shot.light.probe.sunTowards, size = body.size();
    // A sun at or below the horizon throws no shadow, and the division below needs sun.y to be
    // negative.
    if (sun.y >= 0) return;
    // How far the shadow slides per metre of height, at most 1 along each axis, which bounds()
    // counts on. A sun of (0.6, -0.4, 0.1) gives (1.5, 0.25), cut to (1, 0.25), so a corner 0.8
    // high moves by 0.8 and 0.2.
    vec2 slant = glm::clamp(onGround(sun) / -sun.y, -1.f, 1.f);
    const vec3 edge(sunEdge / 2, 0, sunEdge / 2);  // half of it lies inside
    Bounds lower{vec3(body.low.x, 0.15f, body.low.z) + edge,
                 vec3(body.high.x, std::min(0.8f, body.high.y), body.high.z) - edge};
    Bounds cabin{vec3(-0.42f * size.x, 0.15f, -0.35f * size.z) + edge,
                 vec3(0.42f * size.x, body.high.y - 0.08f, 0.15f * size.z) - edge};
    std::vector<vec2> points;
    for (const Bounds& box : {lower, cabin})
        for (int i = 0; i < 8; i++) points.push_back(onGround(box.corner(i)) + slant * box.corner(i).y);
    std::vector<vec4> corners = softFan(rounded(hullOf(points)), 0.03f);

    Program& program = Program::shared("car_sun_shadow", "car_sun_shadow");
    program.use();
    program.set("uToScreen", shot.toScreen * place);
    glBindVertexArray(outline.array);
    glBindBuffer(GL_ARRAY_BUFFER, outline.vertices);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(corners.size() * sizeof(vec4)), corners.data(), GL_STREAM_DRAW);
    glDrawArrays(GL_TRIANGLES, 0, GLsizei(corners.size()));
}
