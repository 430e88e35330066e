#include "engine/draw/lighting.h"

void Lighting::apply(Program& program) const {
    glUniform3fv(program.at("uCube"), 6, &probe.cube[0].x);
    program.set("uLift", probe.lift);
    program.set("uSun", -probe.sunTowards);
    program.set("uSunLight", probe.sunLight);
    program.set("uRoom", 1);
    surroundings.bind(1);
}

static Picture discOf(const std::function<vec4(vec3)>& seen) {
    constexpr int side = 160;
    auto at = [&](vec2 texel) {
        vec2 point = texel / float(side) * 2.f - 1.f;
        float squared = std::min(glm::dot(point, point), 0.9999f);
        vec2 level = point * 2.f * std::sqrt(1 - squared);
        vec3 direction(level.x, 1 - 2 * squared, level.y);
        float ownShadow = 1 - 0.6f * glm::smoothstep(0.f, 0.3f, -direction.y);  // a car darkens the floor it mirrors
        return seen(direction) * vec4(vec3(ownShadow), 1);
    };
    const vec2 spread[] = {{0.5f, 0.5f}, {0.2f, -0.15f}, {1.15f, 0.2f}, {0.8f, 1.15f}, {-0.15f, 0.8f}};
    std::vector<glm::u8vec4> disc;
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            vec4 sum(0);
            for (vec2 offset : spread) sum += at(vec2(x, y) + offset);
            disc.emplace_back(glm::min(sum / float(std::size(spread)), 1.f) * 255.f + 0.5f);
        }
    return {side, side, std::move(disc)};
}

/// A thin lamp would be mirrored as a jagged white line: from afar it is dotted, and the paint's triangles bend it at
/// each of their edges. So lamps grow by a texel, which keeps them bright, and all is softened. Light adds up in
/// squares here, as on the paint.
static Picture softened(Picture disc) {
    constexpr float weights[] = {1 / 64.f, 6 / 64.f, 15 / 64.f, 20 / 64.f, 15 / 64.f, 6 / 64.f, 1 / 64.f};
    constexpr int reach = 3;
    const int side = disc.width;
    std::vector<vec4> light, grown, across(disc.pixels.size());  // with how much of it comes from lamps
    for (const vec4 texel : disc.pixels) {
        const vec3 all = vec3(texel * texel) / (255.f * 255.f);
        light.emplace_back(all, (all.r + all.g + all.b) * texel.a / 255);
    }
    grown = light;
    auto eachTexel = [&](int margin, auto&& visit) {  // the rim shows nothing
        for (int y = margin; y < side - margin; ++y)
            for (int x = margin; x < side - margin; ++x) visit(y * side + x);
    };
    eachTexel(1, [&](int at) {
        for (int row : {-side, 0, side})
            for (int column : {-1, 0, 1})
                if (const vec4& near = light[at + row + column]; near.a > grown[at].a) grown[at] = near;
    });
    eachTexel(reach, [&](int at) {
        for (int i = -reach; i <= reach; ++i) across[at] += grown[at + i] * weights[i + reach];
    });
    eachTexel(2 * reach, [&](int at) {
        vec4 sum(0);
        for (int i = -reach; i <= reach; ++i) sum += across[at + i * side] * weights[i + reach];
        const float lamps = sum.a / std::max(sum.r + sum.g + sum.b, 1e-4f);
        disc.pixels[at] = glm::min(vec4(glm::sqrt(vec3(sum)), lamps), 1.f) * 255.f + 0.5f;
    });
    return disc;
}

Texture Lighting::surroundingsFrom(const std::function<vec4(vec3)>& seen) { return Texture(softened(discOf(seen))); }

/// A pale hall with two long lamps overhead and a bright band above the horizon, which draws a line along a flank.
static vec4 studioAround(vec3 direction) {
    vec3 walls =
        glm::mix(vec3(0.42f, 0.46f, 0.54f), vec3(0.74f, 0.80f, 0.90f), glm::smoothstep(-0.1f, 0.5f, direction.y));
    float band = glm::smoothstep(0.02f, 0.06f, direction.y) * glm::smoothstep(0.34f, 0.10f, direction.y);
    vec2 ceiling = vec2(direction.x, direction.z) / std::max(direction.y, 0.01f);
    float lamp = glm::smoothstep(0.34f, 0.24f, std::abs(std::abs(ceiling.y) - 0.9f)) *
                 glm::smoothstep(2.2f, 1.8f, std::abs(ceiling.x));
    return {glm::mix(walls, vec3(1), std::max(lamp, 0.7f * band)), 0.7f * lamp};
}

Lighting Lighting::softStudio() {
    static const Picture around = discOf(studioAround);  // made while the first scene loads, not in a frame of play
    const vec3 side(0.52f, 0.53f, 0.56f), above(0.66f, 0.68f, 0.72f), below(0.30f, 0.31f, 0.35f);
    return {{{side, side, above, below, side, side},
             vec3(0.09f, 0.095f, 0.115f),
             {0.40f, -0.72f, 0.57f},
             {0.56f, 0.53f, 0.47f}},
            Texture(around)};
}
