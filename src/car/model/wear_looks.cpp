/*
 * Answers what wear looks like at a single place: the colour and cover of dirt, and the strength
 * of rust or scratches within a damaged spot. The variant picks a row of colours and seeds the
 * outline and lines of a DamageSpot when it is built. After that the answers depend only on the
 * place, these values and the shared Pattern, so neighbouring texels fit together in whatever
 * order they are asked for.
 */
#include "car/model/wear_looks.h"
#include "car/model/pattern.h"
#include <algorithm>
#include <array>
#include <random>

using glm::smoothstep, glm::vec2, glm::vec3, glm::vec4;

namespace {

constexpr int variantCount = 5;

// Variants count from 1; a number outside 1 to 5 gets the first row.
size_t rowOf(int variant) { return variant >= 1 && variant <= variantCount ? size_t(variant - 1) : 0; }

}

const DirtLook& DirtLook::of(int variant) {
    static const std::array<DirtLook, variantCount> looks{{
        {{0.66f, 0.56f, 0.42f}, {0.36f, 0.26f, 0.17f}, 0.66f, 0.46f, 0.75f},  // a wet field track
        {{0.80f, 0.71f, 0.53f}, {0.56f, 0.44f, 0.28f}, 0.76f, 0.38f, 0.40f},  // dust of a dry summer
        {{0.70f, 0.50f, 0.35f}, {0.47f, 0.26f, 0.15f}, 0.62f, 0.50f, 0.90f},  // red clay
        {{0.64f, 0.60f, 0.53f}, {0.29f, 0.26f, 0.22f}, 0.68f, 0.42f, 0.60f},  // slush and soot
        {{0.56f, 0.55f, 0.39f}, {0.32f, 0.29f, 0.17f}, 0.70f, 0.40f, 1.00f},  // years under trees
    }};
    return looks[rowOf(variant)];
}

vec4 DirtLook::at(const SkinPlace& place) const {
    const Pattern& pattern = Pattern::shared();
    vec3 p = place.position;
    // Two slanting views run on across every bend of the skin, where the flat views would show a seam.
    float cloud = (pattern.cloud(vec2(p.z + 0.6f * p.x, p.y + 0.8f * p.x) * 0.55f) +
                   pattern.cloud(vec2(p.z - 0.8f * p.y, p.x - 0.6f * p.y) * 0.8f)) -
                  1;
    float grain = pattern.grain(place.flat * 0.9f) - 0.5f;
    // The edges are reversed, so it falls as the normal turns up: 1 up to 0.45, 0.5 at 0.65, and 0
    // from 0.85 on. Flat tops get no runs.
    float upright = smoothstep(0.85f, 0.45f, place.normal.y);
    // The small factor on height stretches the grain into long streaks down the side.
    float runs = (pattern.grain(vec2(p.z + p.x, p.y * 0.06f) * 0.8f) - 0.5f) * upright;
    float dust = std::clamp(thickness + 0.42f * cloud + 0.34f * runs + 0.12f * grain, 0.22f, 0.92f);

    // Negative means within the mud. The smaller term wins, so that mud climbs around the wheels:
    // at a distance of 0 from one, the second is below zero at every height.
    float aboveMud = std::min(p.y - mudLine, place.fromWheel * 1.3f - mudLine * 0.42f);
    float caked = smoothstep(0.035f, -0.035f, aboveMud + 0.30f * cloud + 0.20f * grain + 0.16f * runs);
    // The splash pattern must exceed this to show, so drops get fewer further up: 0.4 m above the
    // mud the first term is 0.58, and from about 0.69 m on it stays at 0.80.
    float rarity = std::min(0.28f + aboveMud * 0.75f, 0.80f) + (1 - splashes) * 0.3f - 0.35f * cloud;
    float splashed = smoothstep(rarity, rarity + 0.1f, pattern.splash(place.flat * 0.8f) * (1 + 0.5f * grain));
    float muddy = std::max(caked, splashed * 0.85f);
    float wet = std::max(muddy * (0.85f + 0.45f * cloud), smoothstep(0.5f, 0.f, aboveMud) * 0.35f);

    vec3 colour = glm::mix(film, mud, std::clamp(wet, 0.f, 1.f)) * (1 + (0.10f + 0.22f * muddy) * grain);
    return {colour, glm::mix(dust, 0.95f, muddy)};
}

const RustLook& RustLook::of(int variant) {
    static const std::array<RustLook, variantCount> looks{{
        {{0.27f, 0.13f, 0.08f}, {0.80f, 0.43f, 0.17f}},
        {{0.22f, 0.12f, 0.09f}, {0.66f, 0.34f, 0.16f}},
        {{0.33f, 0.17f, 0.08f}, {0.86f, 0.55f, 0.20f}},
        {{0.24f, 0.10f, 0.07f}, {0.74f, 0.33f, 0.15f}},
        {{0.21f, 0.15f, 0.11f}, {0.72f, 0.47f, 0.24f}},
    }};
    return looks[rowOf(variant)];
}

DamageSpot::DamageSpot(int variant) {
    constexpr int bundles = 4, linesInBundle = 4;
    std::minstd_rand random(uint32_t(rowOf(variant)) * 7919 + 104729);
    // Each call takes the next number of the engine, so one draw more or less changes all that is
    // drawn after it.
    auto between = [&](float low, float high) {
        return glm::mix(low, high, float(random()) / float(std::minstd_rand::max()));
    };
    // Gives 3, 4 or 5. It must be whole, so that the outline closes where the angle jumps from pi
    // to -pi.
    lobes = float(3 + rowOf(variant) % 3);
    turn = between(0, 6.28f);
    for (int bundle = 0; bundle < bundles; bundle++) {
        float slope = between(0.08f, 0.5f) * (bundle % 2 ? 1 : -1), bend = between(-0.35f, 0.35f);
        vec2 middle{between(-0.12f, 0.12f), -0.15f + 0.1f * float(bundle)};
        for (int line = 0; line < linesInBundle; line++) {
            vec2 aside{between(-0.07f, 0.07f), 0.024f * float(line) + between(-0.04f, -0.03f)};
            vec2 along = glm::normalize(vec2(1, slope + between(-0.04f, 0.04f)));
            lines.push_back({middle + aside, along, between(0.2f, 0.44f), bend, between(0.0005f, 0.0035f)});
        }
    }
}

float DamageSpot::outward(vec2 place) const {
    vec2 share = place / reach;
    float angle = std::atan2(share.y, share.x);
    // The factor stays between 1.00 and 1.28, so whatever ends below an `outward` of 1 also ends
    // within `reach`.
    return glm::length(share) * (1.14f + 0.09f * std::sin(lobes * angle + turn) + 0.05f * std::sin(7 * angle - turn));
}

float DamageSpot::chip(vec2 place) {
    auto ofCell = [](float across, float along) {
        // Going through int first lets negative cells wrap into the hash. Each cell has one value,
        // which gives flakes straight edges.
        auto hash = uint32_t(int(std::floor(across))) * 0x9E3779B1u ^ uint32_t(int(std::floor(along))) * 0x85EBCA6Bu;
        return float((hash ^ hash >> 15) * 0x2C1B3C6Du >> 24) / 255;
    };
    return 0.6f * ofCell(place.x * 13 + place.y * 9, place.y * 19 - place.x * 6) +
           0.4f * ofCell(place.x * 31 - place.y * 19, place.y * 35 + place.x * 13);
}

float DamageSpot::rust(vec2 place) const {
    constexpr float edgeWidth = 0.007f, inShadowOfEdge = 0.62f;
    float out = outward(place);
    // A chip of 0 flakes off out to 0.82, a chip of 1 only to 0.40. For a neighbouring place only
    // the chip is looked up anew, so edges appear where the chip changes.
    auto flaked = [&](vec2 off) { return out + 0.42f * (chip(place + off + turn) - 0.5f) < 0.61f; };
    // Rust with paint still standing just above it or on its +x side is darkened.
    if (flaked({0, 0})) return flaked({0, edgeWidth * 1.4f}) && flaked({edgeWidth, 0}) ? 1 : inShadowOfEdge;
    if (flaked({0, edgeWidth}) || flaked({0, -edgeWidth}) || flaked({edgeWidth, 0}) || flaked({-edgeWidth, 0}))
        return liftedPaint;
    // Rain has drawn stains down from it.
    float run = smoothstep(0.5f, 0.8f, Pattern::shared().grain(vec2(place.x * 0.9f, turn)));
    run *= smoothstep(0.42f, 0.2f, std::abs(place.x)) * smoothstep(-reach.y, -0.15f, place.y);
    if (place.y < 0 && run > 0) return glm::mix(unseen, stain, run);
    return out < 0.86f ? unseen : 0;
}

float DamageSpot::scratch(vec2 place) const {
    constexpr float softEdge = 0.007f;  // more than a texel, or lines look dashed
    float out = outward(place);
    // The scuff between the lines is drawn out the way the car was going.
    float streak = Pattern::shared().grain(vec2(place.x * 0.07f + turn, (place.y - 0.12f * place.x) * 1.5f));
    // With a middling streak the scuff is full at the centre, 0.23 at 0.5 and gone at 0.62. It
    // stops at 0.66 so that the lines, which reach 1, stand out.
    float amount = std::clamp(1.9f * (0.62f - out) + 1.3f * (streak - 0.5f), 0.f, 0.66f);
    for (const Line& line : lines) {
        vec2 off = place - line.middle;
        float along = glm::dot(off, line.along), end = along / line.halfLength;
        // The line is a parabola: with a bend of 0.35 it has strayed by 0.0315 at 0.3 from its
        // middle.
        float aside = std::abs(off.y * line.along.x - off.x * line.along.y - line.bend * along * along);
        // Full up to 0.6 of the half length, then down to 0 at the tip, which also cuts off the
        // endless curve beyond it.
        float taper = std::clamp(2.5f * (1 - std::abs(end)), 0.f, 1.f);
        amount = std::max(amount, taper * std::clamp(1 - (aside - line.halfWidth * taper) / softEdge, 0.f, 1.f));
    }
    // Fades lines and scuff out between 0.74 and 0.84, so that none crosses the outline of the
    // spot.
    return amount * smoothstep(0.84f, 0.74f, out);
}
