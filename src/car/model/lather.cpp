/*
 * Works out a wash texel by texel: foam and runs are kept as packed distances within their
 * outlines, with a slope for the light. `stroke` and `fill` only queue what happened and when;
 * `catchUp` replays the queue in order and lets the runs creep up to the moment of each stroke
 * before it is drawn. Changed texels are marked stale in the paint, and `layOn` turns the stored
 * distances into colour. It reads `foam` without asking for its size, so `catchUp` must have run
 * before.
 */
#include "car/model/lather.h"
#include "car/model/billows.h"
#include "car/model/car_paint.h"
#include "engine/core/world.h"

using glm::smoothstep;

namespace {

// Metres within the outline of the strokes, as `Foam::depth` holds them. Beyond `outermost` lie not even the heaps of
// the rim and their shadow; within `innermost` all is level.
constexpr float outermost = -0.12f, innermost = 0.18f;
constexpr float outlineShare = 0.92f;  // of a stroke's radius: about where the paint counts it as done
constexpr float rimWidth = 0.11f, heapReach = 0.13f, shadowWidth = 0.04f;
constexpr float runShadow = 0.014f, thickestRun = 0.05f;  // the same two ends for `Foam::run`

constexpr double creepStep = 1 / 20.0;  // seconds
constexpr size_t mostRuns = 36;

// Cuts off instead of rounding, so that 255 stands for `most` or beyond, which `spread` and
// `creep` take as full foam. For a depth, the outline itself, 0 metres, lies at 0.12 / 0.30 of the
// range, about 102.
uint8_t packed(float metres, float least, float most) {
    return uint8_t(std::clamp((metres - least) / (most - least), 0.f, 1.f) * 255);
}

/// The way from a line to a place.
class Line {
public:
    // A stroke that stands still has no way; the floor under the divisor then keeps the share at
    // 0, and `to` measures from the point `from`.
    Line(vec3 from, vec3 to) : from(from), way(to - from), shareAMetre(way / std::max(glm::dot(way, way), 1e-12f)) {}
    vec3 to(vec3 place) const { return place - from - way * std::clamp(glm::dot(place - from, shareAMetre), 0.f, 1.f); }
    Bounds around(float reach) const {
        return {glm::min(from, from + way) - reach, glm::max(from, from + way) + reach};
    }

private:
    vec3 from, way, shareAMetre;
};

int8_t slopeOf(vec3 downhill, float length) {
    return int8_t(127 * glm::dot(downhill, Billows::lightFrom) / std::max(length, 0.01f));
}

}

Lather::Lather(CarPaint& paint) : water(paint.width, paint.height), paint(paint) {}

// A radius of 0 is kept out because `catchUp` reads it as the mark of a fill.
void Lather::stroke(bool on, vec3 from, vec3 to, float radius, SurfaceSet surfaces) {
    if (radius > 0) strokes.push_back({on, from, to, radius, surfaces, world().clocks.game});
}

void Lather::fill(bool on, SurfaceSet surfaces) { strokes = {{on, {}, {}, 0, surfaces, world().clocks.game}}; }

Bounds Lather::catchUp() {
    foam.resize(paint.texels.size());
    // Taken before drying and widened after the strokes, so that it holds both the water that was
    // there and what they added.
    Bounds wet = water.wetPart();
    const bool hasDried = water.dryUntil(world().clocks.game);
    for (const Stroke& stroke : std::exchange(strokes, {})) {
        creepUntil(stroke.time);
        if (stroke.radius == 0) coverAll(stroke);
        else if (stroke.on) spread(stroke);
        else rinse(stroke);
    }
    creepUntil(world().clocks.game);
    wet.add(water.wetPart());
    return hasDried ? wet : Bounds();
}

// Depth only grows here, so overlapping strokes join into one sheet. With a radius of 0.25 the
// outline lies at 0.23 and the reach is 0.35; a texel at 0.23 gets about 102, one at 0.04 gets
// 255.
void Lather::spread(const Stroke& stroke) {
    constexpr float runsAMetre = 7;  // of the stroke's way
    const Line line(stroke.from, stroke.to);
    const float outline = stroke.radius * outlineShare, reach = outline - outermost;
    std::vector<vec3> lowerRim;
    paint.eachTexelIn(line.around(reach), [&](CarPaint::Texel& texel, size_t cell) {
        Foam& here = foam[paint.indexOf(texel)];
        if (here.depth == 255 || !stroke.surfaces.has(texel.surface)) return;
        const vec3 off = line.to(texel.place());
        if (glm::dot(off, off) >= reach * reach) return;
        const float distance = glm::length(off);
        const uint8_t depth = packed(outline - distance, outermost, innermost);
        if (depth <= here.depth) return;
        here = {depth, slopeOf(off, distance), here.run};
        paint.markStale(texel, cell);
        if (std::abs(outline - distance - heapReach / 3) < 0.004f && off.y < -0.2f * distance)
            lowerRim.push_back(texel.place());
    });
    foamed = true;
    constexpr float firstRuns = 4;
    const bool begins = stroke.from == stroke.to;
    // Parts of a run carry over: two strokes of 0.1 m owe 0.7 each, so the second can start a run
    // and 0.4 stays. The cap keeps strokes without a lower rim from saving up a flood.
    runsOwed =
        std::min(runsOwed + (begins ? firstRuns : runsAMetre * glm::distance(stroke.from, stroke.to)), firstRuns);
    for (; runsOwed >= 1 && !lowerRim.empty(); runsOwed -= 1) {
        if (runs.size() == mostRuns) runs.erase(runs.begin());
        const float size = random.share();
        runs.push_back({lowerRim[size_t(random.whole(0, int(lowerRim.size())))],
                        glm::mix(0.65f, 0.9f, size) * thickestRun, glm::mix(0.1f, 0.3f, size * random.share()),
                        stroke.surfaces});
    }
}

// The mirror of `spread`: depth now rises with the distance from the line and may only lower what
// is there. At `reach` it would be 255, so nothing beyond can change.
void Lather::rinse(const Stroke& stroke) {
    constexpr float wetFurther = 0.12f;
    const Line line(stroke.from, stroke.to);
    const float outline = stroke.radius * outlineShare, reach = outline + innermost;
    water.noteWetted(line.around(outline + wetFurther), stroke.time);
    paint.eachTexelIn(line.around(reach), [&](CarPaint::Texel& texel, size_t cell) {
        const size_t index = paint.indexOf(texel);
        Foam& here = foam[index];
        const bool wets = index % 4 == 0;  // the water's picture is coarse
        if (!wets && here.depth == 0 && here.run == 0) return;
        const vec3 off = line.to(texel.place());
        if (glm::dot(off, off) >= reach * reach) return;
        const float distance = glm::length(off), wetness = smoothstep(outline + wetFurther, outline * 0.6f, distance);
        const uint8_t depth = packed(distance - outline, outermost, innermost);
        const bool loosens = depth < here.depth, endsRun = here.run && distance < outline;
        if (wets) water.wet(texel.pixel, wetness, loosens ? wetness : 0);
        if (loosens) here = {depth, slopeOf(-off, distance), here.run};
        if (endsRun) here.run = 0;
        if (loosens || endsRun) paint.markStale(texel, cell);
    });
    // A head left here would go on drawing its run over the rinsed skin.
    std::erase_if(runs, [&](const Run& run) { return glm::length(line.to(run.head)) < reach; });
}

void Lather::coverAll(const Stroke& stroke) {
    const uint8_t depth = stroke.on ? 255 : 0;
    paint.eachTexelIn(paint.bounds(), [&](CarPaint::Texel& texel, size_t cell) {
        Foam& here = foam[paint.indexOf(texel)];
        if ((here.depth == depth && here.run == 0) || !stroke.surfaces.has(texel.surface)) return;
        here = {depth, 0, 0};
        paint.markStale(texel, cell);
    });
    runs.clear();
    if (!stroke.on) {
        water.noteWetted(paint.bounds(), stroke.time);
        water.leaveBeads();
    }
    // A rinsing stroke leaves this set, so once foam was spread, `gone` has to wait for a fill
    // that takes it off.
    foamed = stroke.on;
}

// Works in fixed steps, however seldom it is called. The predicate does the moving: `creep` takes
// a run one step on, and false drops it.
void Lather::creepUntil(double now) {
    for (; creptUntil + creepStep <= now + Clocks::slack && !runs.empty(); creptUntil += creepStep)
        std::erase_if(runs, [&](Run& run) { return !creep(run); });
    // Without this, a run begun after ten idle seconds would catch up 200 steps at once.
    if (runs.empty()) creptUntil = now;
}

/// The middle of the skin around a place just below its head lies downhill, or where it is on what is level.
bool Lather::creep(Run& run) {
    // A run that starts at 0.3 falls below `slowest` after 88 steps, 4.4 seconds and about half a
    // metre; one that starts at 0.1 ends after 49 steps and 13 cm.
    constexpr float feeler = 0.035f, slowest = 0.025f, slowing = 0.972f;
    constexpr float thinning = 0.985f, swelling = 1.012f, gathersBelow = 0.08f;  // a drop gathers at its end
    const vec3 below = run.head - vec3(0, feeler / 2, 0);
    vec4 sum(0);
    paint.eachTexelIn({below - feeler, below + feeler}, [&](const CarPaint::Texel& texel, size_t) {
        if (texel.counted && glm::distance(texel.place(), below) < feeler) sum += vec4(texel.place(), 1);
    });
    const vec3 downhill = sum.w > 0 ? vec3(sum) / sum.w - run.head : vec3(0);
    // Ends the run where the skin is level or no counted texel is near, and so keeps `normalize`
    // from a vector without length.
    if (downhill.y > -0.0001f || run.speed < slowest) return false;

    const vec3 next = run.head + glm::normalize(downhill) * run.speed * float(creepStep);
    const Line line(std::exchange(run.head, next), next);
    paint.eachTexelIn(line.around(run.radius + runShadow), [&](CarPaint::Texel& texel, size_t cell) {
        const uint8_t depth = packed(run.radius - glm::length(line.to(texel.place())), -runShadow, thickestRun);
        Foam& here = foam[paint.indexOf(texel)];
        if (depth <= here.run || here.depth == 255 || !run.surfaces.has(texel.surface)) return;
        here.run = depth;
        paint.markStale(texel, cell);
    });
    run.speed *= slowing;
    run.radius = std::min(run.radius * (run.speed > gathersBelow ? thinning : swelling), thickestRun);
    return true;
}

void Lather::layOn(vec4& layers, size_t index) const {
    constexpr vec3 shadow(0.07f, 0.09f, 0.16f), shade(0.60f, 0.72f, 0.90f), lit(1.f);
    const Foam here = foam[index];
    if (here.depth == 0 && here.run == 0) return;
    const CarPaint::Texel& texel = paint.texels[index];
    const Billows::Sample billow = Billows::shared().at(texel.place());
    const float slope = here.slope / 127.f, froth = (texel.grain + texel.heapLight) / 255.f - 1;

    // Metres within the foam's own outline, which swells with the heaps; and within a run, which they make beady.
    const float sheet = glm::mix(outermost, innermost, here.depth / 255.f) + heapReach * (billow.height - 0.45f);
    const float run = glm::mix(-runShadow, thickestRun, here.run / 255.f) + 0.02f * std::min(billow.height - 0.7f, 0.f);
    // The billows shape the edge: at depth 102, a height of 0.9 puts `sheet` at 0.0585 and covers
    // fully, while 0.1 puts it at -0.0455 and leaves no foam.
    const float ofSheet = smoothstep(-0.004f, 0.012f, sheet), ofRun = smoothstep(-0.002f, 0.006f, run);

    const float rim = 1 - std::clamp(sheet / rimWidth, 0.f, 1.f);
    const float heaps = 0.68f + 0.28f * billow.height + 0.22f * billow.light + 0.2f * froth;
    const float sheetLight = heaps + rim * (0.3f * slope + 0.25f * billow.light) - rim * rim * 0.42f;
    const float runLight = 0.25f + 0.65f * smoothstep(0.f, 0.026f, run);
    // Dividing by the larger cover takes the cover out of the light again: 0.8 at half cover gives
    // 0.4 / 0.5 = 0.8, so thin edges do not turn dark.
    const float light = std::max(sheetLight * ofSheet, runLight * ofRun) / std::max({ofSheet, ofRun, 0.01f});

    // With slope -1 the sheet's shadow reaches 6.4 cm out at up to 0.5, with slope 1 only 1.6 cm
    // at 0.22. Fading it over the lowest 30 depths keeps it from breaking off where the stroke's
    // reach ends.
    const float darkness = std::max(smoothstep(-shadowWidth * (1 - 0.6f * slope), 0.01f, sheet) *
                                        (0.36f - 0.14f * slope) * smoothstep(0.f, 30.f, float(here.depth)),
                                    smoothstep(-runShadow, 0.004f, run) * 0.26f);
    layers = glm::mix(layers, vec4(shadow, 1), darkness);
    layers = glm::mix(layers, vec4(glm::mix(shade, lit, std::clamp(light, 0.f, 1.f)), 1), std::max(ofSheet, ofRun));
}
