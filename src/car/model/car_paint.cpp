/*
 * Paints a car texel by texel. The constructor finds the texels of the skin, works out their fixed
 * looks once and sorts them into a grid of cells, so that a brush visits just the cells it
 * touches. Brushes change amounts and bareness through set and setBare, which keep the counts in
 * step and mark texel and cell stale. Later develop gathers stale texels cell by cell, and mixAll
 * has mix lay livery, bare metal, scratches, rust, dirt and foam over each other. Foam has a
 * second half in the lather, which lives from the first foam stroke or laying fill until develop
 * finds it gone.
 */
#include "car/model/car_paint.h"
#include "car/model/billows.h"
#include "car/model/livery.h"
#include "car/model/paint_atlas.h"
#include "car/model/pattern.h"
#include <algorithm>
#include <bit>
#include <future>
#include <numeric>

using glm::ivec3, glm::smoothstep, glm::vec2, glm::vec3, glm::vec4;

namespace {

constexpr float nearlyCovering = 0.95f;  // any more, and gaps between panels and dents would not show through
// From 128 on a texel counts as covered. The counts, covers, and the baring and covering of metal
// share this border.
constexpr uint8_t half = 128, full = 255;

uint8_t toByte(float value) { return uint8_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); }
glm::u8vec4 toBytes(vec4 colour) { return glm::u8vec4(glm::clamp(colour, 0.f, 1.f) * 255.f + 0.5f); }

// Lays the skin flat for the patterns by dropping the coordinate along which the normal points
// most: a roof keeps x and z, a door z and y, a nose x and y. Otherwise patterns would be drawn
// out into streaks.
SkinPlace skinPlaceOf(const AtlasTexel& texel, const CarShape& shape) {
    vec3 p = texel.position, normal = vec3(texel.normal) / 127.f, facing = glm::abs(normal);
    vec2 flat = facing.y > std::max(facing.x, facing.z) ? vec2(p.x, p.z)
                : facing.x > facing.z                   ? vec2(p.z, p.y)
                                                        : vec2(p.x, p.y);
    // Stays at nine metres, far from any wheel, if the shape has no wheel places.
    float fromWheel = 9;
    // One wheel of each pair is enough, since x is compared without its sign below. This needs the
    // wheels of an axle next to each other in the list.
    for (size_t wheel = 0; wheel < shape.wheelPlaces.size(); wheel += 2) {
        vec3 hub = shape.wheelPlaces[wheel];
        // Negative inside the wheel's circle. The next line adds how much further inboard than the
        // hub the place lies: hub at 0.75 and place at 0.25 give 0.5 more.
        float beside = glm::length(vec2(p.z - hub.z, p.y - hub.y)) - shape.wheelRadius;
        fromWheel = std::min(fromWheel, beside + std::max(0.f, std::abs(hub.x) - std::abs(p.x)));
    }
    return {p, normal, flat, fromWheel};
}

/// How far a layer covers a texel: its edge follows a pattern, so that coarse strokes look fine.
float cover(uint8_t amount, float pattern, float softness) {
    // Amount 0 gives 0 and the full amount gives 1 for any pattern from 0 to 1. Between them low
    // pattern values are covered first: at share 0.5 and softness 0.25, pattern 0.3 is covered to
    // about 0.99, pattern 0.7 to about 0.11.
    float share = amount / 255.f;
    return smoothstep(-softness, softness, share * (1 + 2 * softness) - softness - pattern * (1 - share * 0.15f)) *
           smoothstep(0.f, 0.06f, share);
}

// The sum is already multiplied with its cover, so colour and cover take the same step: half laid
// over half covers 0.75.
void lay(vec4& under, vec3 colour, float much) { under = under * (1 - much) + vec4(colour, 1) * much; }

}

CarPaint::CarPaint(const CarShape& shape, int width, int dirtVariant)
    : width(width), height(CarShape::paintHeight(width)) {
    gridStart = shape.bounds.low;
    // One more than the whole cells that fit, so that the far edge has a cell too.
    gridSize = ivec3((shape.bounds.high - gridStart) / cellSize) + 1;
    cellStale.resize(size_t(gridSize.x * gridSize.y * gridSize.z));

    PageVector<AtlasTexel> found = findAtlasTexels(shape, width);
    cellStart.resize(cellStale.size() + 1);
    // A counting sort. Each cell is counted one slot late, so that the running sum turns counts
    // into starts: cells with 2, 0 and 3 texels give 0, 2, 2, 5, and cell i ends where i + 1
    // starts.
    for (const AtlasTexel& texel : found) cellStart[cellOf(texel.position) + 1]++;
    std::partial_sum(cellStart.begin(), cellStart.end(), cellStart.begin());

    const Pattern& pattern = Pattern::shared();
    const DirtLook& dirt = DirtLook::of(dirtVariant);
    // A copy that moves on as texels are put in place; cellStart itself must keep the starts.
    std::vector<uint32_t> nextInCell = cellStart;
    texels.resize(found.size());
    for (const AtlasTexel& from : found) {
        SkinPlace place = skinPlaceOf(from, shape);
        // Sixteen bits in steps of 1/4000 m reach about 8.19 m to either side of the origin.
        // Amounts and flags not named here start at zero, as the picture does.
        texels[nextInCell[cellOf(from.position)]++] = {.position = glm::i16vec3(from.position * stepsPerMetre),
                                                       .surface = from.surface,
                                                       .counted = !from.border,
                                                       .pixel = from.pixel,
                                                       .dirt = toBytes(dirt.at(place)),
                                                       .cloud = toByte(pattern.cloud(place.flat * 1.5f)),
                                                       .grain = toByte(pattern.grain(place.flat * 1.9f)),
                                                       .heapLight = toByte(pattern.heapLight(place.flat * 0.8f))};
        // Border texels take paint but are left out here as in set, so that covered and texelCount
        // can be compared.
        totals[size_t(from.surface)] += !from.border;
    }
    mixed.reserve(size_t(width * (height + 1)));  // a driver may read the whole of a row that goes up in part
    mixed.resize(size_t(width * height));
    Billows::shared();  // made here, and not in a frame of play
}

size_t CarPaint::cellOf(vec3 place) const {
    // Places outside the grid fall into its edge cells. The index runs along x first and z last,
    // as in eachCellIn.
    ivec3 cell = glm::clamp(ivec3((place - gridStart) / cellSize), ivec3(0), gridSize - 1);
    return size_t((cell.z * gridSize.y + cell.y) * gridSize.x + cell.x);
}

bool CarPaint::covers(PaintLayer layer, CarSurface surface, vec3 place) const {
    constexpr float radius = 0.06f;
    // A vote of the texels within 6 cm; a tie, or no texel at all, counts as not covered.
    int balance = 0;
    eachCellIn({place - radius, place + radius}, [&](size_t cell) {
        for (uint32_t i = cellStart[cell]; i < cellStart[cell + 1]; i++)
            if (texels[i].surface == surface && glm::distance(texels[i].place(), place) < radius)
                balance += texels[i].amounts[size_t(layer)] >= half ? 1 : -1;
    });
    return balance > 0;
}

void CarPaint::markStale(Texel& texel, size_t cell) {
    texel.stale = true;
    // Counts cells, not texels, so it has to look at the flag before the next line sets it.
    staleCells += !cellStale[cell];
    cellStale[cell] = true;
}

void CarPaint::set(Texel& texel, size_t cell, PaintLayer layer, uint8_t amount) {
    uint8_t& stored = texel.amounts[size_t(layer)];
    if (stored == amount) return;
    // Moves when the amount crosses half: 100 to 140 adds one, 140 to 200 nothing. It needs the
    // old amount, so it stands before the store.
    if (texel.counted) counts[size_t(layer)][size_t(texel.surface)] += (amount >= half) - (stored >= half);
    // The four amounts read as one number are zero just when no layer lies here. The texel is
    // taken out before the store and put back after it, whichever way it changes.
    usedTexels -= std::bit_cast<uint32_t>(texel.amounts) != 0;
    stored = amount;
    usedTexels += std::bit_cast<uint32_t>(texel.amounts) != 0;
    if (layer != PaintLayer::foam) markStale(texel, cell);  // its look is the lather's
}

void CarPaint::setBare(Texel& texel, size_t cell, bool bare) {
    if (texel.bare == bare) return;
    texel.bare = bare;
    bareTexels += bare ? 1 : -1;
    markStale(texel, cell);
}

void CarPaint::coverBareMetal() {
    if (bareTexels == 0) return;
    eachTexelIn({gridStart, gridStart + vec3(gridSize) * cellSize},
                [&](Texel& texel, size_t cell) { setBare(texel, cell, false); });
}

void CarPaint::stroke(PaintLayer layer, bool on, vec3 from, vec3 to, float radius, float strength,
                      SurfaceSet surfaces) {
    // Goes first and makes the lather if there is none; the amounts below are changed for foam as
    // well, for the counts.
    if (layer == PaintLayer::foam) (lather ? *lather : lather.emplace(*this)).stroke(on, from, to, radius, surfaces);
    vec3 line = to - from;
    // Keeps the division below defined when both ends are the same place, as in a single dab.
    float lengthSquared = std::max(glm::dot(line, line), 1e-12f);
    eachTexelIn({glm::min(from, to) - radius, glm::max(from, to) + radius}, [&](Texel& texel, size_t cell) {
        int amount = texel.amounts[size_t(layer)], missing = on ? full - amount : amount;
        // Bare metal without scratches has nothing left to remove, but must still get past the
        // next test to be covered.
        bool spraysBareMetal = texel.bare && layer == PaintLayer::scratch;
        if ((missing == 0 && !spraysBareMetal) || !surfaces.has(texel.surface)) return;
        vec3 off = texel.place() - from;
        off -= line * std::clamp(glm::dot(off, line) / lengthSquared, 0.f, 1.f);
        if (glm::dot(off, off) >= radius * radius) return;
        // At 85 % of the radius half the strength is left.
        float effect = std::min(strength, 1.f) * std::min(1.f, (1 - glm::length(off) / radius) / 0.3f);
        int step = int(std::ceil(float(missing) * effect));  // upwards, or the last step would never be taken
        // The grain moves this border between 50 and 90 % of the radius, so the sprayed patch gets
        // a ragged edge.
        if (spraysBareMetal && amount - step < half && glm::length(off) < radius * (0.5f + 0.4f * texel.grain / full))
            setBare(texel, cell, false);
        set(texel, cell, layer, uint8_t(on ? amount + step : amount - step));
    });
}

void CarPaint::stamp(PaintLayer layer, vec3 middle, float radius, SurfaceSet surfaces,
                     const std::function<float(vec3)>& amount) {
    // The radius just picks cells, and texels beyond it in those cells are asked too: `amount`
    // itself has to fall to zero there.
    eachTexelIn({middle - radius, middle + radius}, [&](Texel& texel, size_t cell) {
        if (!surfaces.has(texel.surface)) return;
        uint8_t raised = std::max(texel.amounts[size_t(layer)], toByte(amount(texel.place())));
        set(texel, cell, layer, raised);
        // Grinding the rust off later does not undo this; the metal stays bare until it is
        // covered.
        if (layer == PaintLayer::rust && raised >= half) setBare(texel, cell, true);
    });
}

void CarPaint::fill(PaintLayer layer, bool on, SurfaceSet surfaces) {
    // Taking foam off a car without lather does not make one.
    if (layer == PaintLayer::foam && (on || lather)) (lather ? *lather : lather.emplace(*this)).fill(on, surfaces);
    eachTexelIn(bounds(), [&](Texel& texel, size_t cell) {
        if (surfaces.has(texel.surface)) set(texel, cell, layer, on ? full : 0);
    });
}

void CarPaint::setLivery(std::shared_ptr<const Livery> worn) {
    auto shows = [](const auto& each, const Texel& texel) { return each && each->pixels[texel.pixel].a; };
    eachTexelIn(bounds(), [&](Texel& texel, size_t cell) {
        // Needs the old livery as well as the new, so it runs before the exchange: where the old
        // one showed, the picture has to lose it.
        if (shows(livery, texel) || shows(worn, texel)) markStale(texel, cell);
    });
    livery = std::move(worn);
}

std::optional<CarPaint::Change> CarPaint::develop(size_t budget) {
    const Bounds water = lather ? lather->catchUp() : Bounds();
    // Without this blank would stay false after a wash.
    if (lather && lather->gone()) lather.reset();
    if (staleCells == 0 && water.empty()) return {};
    uint32_t row = uint32_t(width), columns = row / tile;
    Change change{water, std::vector<bool>(columns * uint32_t(height / tile))};
    std::vector<uint32_t> due;
    // The budget is checked between cells, so a cell once begun is finished and the last may
    // exceed it. The flags remember the rest for the next call.
    for (size_t cell = 0; cell < cellStale.size() && due.size() < budget; cell++) {
        if (!cellStale[cell]) continue;
        cellStale[cell] = false;
        staleCells--;
        for (uint32_t i = cellStart[cell]; i < cellStart[cell + 1]; i++) {
            Texel& texel = texels[i];
            if (!texel.stale) continue;
            texel.stale = false;
            due.push_back(i);
            // With 1024 texels a row, pixel 70000 is in row 68 and column 368, so in tile row 2
            // and tile column 11: number 2 * 32 + 11 = 75.
            change.tiles[texel.pixel / row / tile * columns + texel.pixel % row / tile] = true;
            change.places[size_t(texel.surface)].add(texel.place());
        }
    }
    mixAll(due);
    return change;
}

/// On several cores: the rasteriser does not need them before the car is drawn.
void CarPaint::mixAll(std::span<const uint32_t> due) {
    constexpr size_t mostThreads = 4, fewestTexels = 4000;  // fewer are not worth a thread
    // 10000 texels make parts of 4000, 4000 and 2000; 40000 make four parts of at most 10001.
    const size_t share = std::max(due.size() / mostThreads + 1, fewestTexels);
    auto mixFrom = [&](size_t first) {
        for (uint32_t i : due.subspan(first, std::min(share, due.size() - first))) mixed[texels[i].pixel] = mix(i);
    };
    std::vector<std::future<void>> others;
    for (size_t first = share; first < due.size(); first += share) others.push_back(std::async(mixFrom, first));
    // This thread does the first part itself, also when nothing is due; then it waits, since `due`
    // and the picture must not change under the others.
    mixFrom(0);
    for (std::future<void>& other : others) other.get();
}

/// On sound paint the amount tells stain from the lifted edge of the paint; on bare metal, how much is left to grind.
void CarPaint::layRust(vec4& sum, const Texel& texel) const {
    constexpr vec3 primer(0.90f, 0.86f, 0.78f);
    uint8_t amount = texel.amounts[size_t(PaintLayer::rust)];
    float share = amount / 255.f, cloud = texel.cloud / 255.f, grain = texel.grain / 255.f;
    if (!texel.bare) {
        lay(sum, rustLook->powdery * 0.8f, 0.5f * smoothstep(DamageSpot::unseen, DamageSpot::stain, share));
        return lay(sum, primer, 0.9f * smoothstep(DamageSpot::stain, DamageSpot::liftedPaint, share));
    }
    vec3 place = texel.place();
    float scale = DamageSpot::chip({place.z * 1.9f, place.y * 1.9f}),
          pits = smoothstep(0.62f, 0.7f, texel.heapLight / 255.f);
    float mottle = std::clamp(0.05f + 0.3f * grain + 0.4f * cloud + 0.4f * scale - 0.45f * pits, 0.f, 1.f);
    // Below a share of 0.62 the dark pitted colour alone is left, so rust darkens as it is ground
    // down.
    vec3 colour = glm::mix(rustLook->pitted * 0.55f, glm::mix(rustLook->pitted, rustLook->powdery, mottle),
                           smoothstep(0.62f, 0.85f, share));
    lay(sum, colour, cover(amount, 0.1f + 0.25f * grain + 0.22f * scale, 0.04f));
}

glm::u8vec4 CarPaint::mix(size_t index) const {
    const Texel& texel = texels[index];
    // The names follow the order of PaintLayer.
    auto [scratch, rust, dirt, foam] = texel.amounts;
    float cloud = texel.cloud / 255.f, grain = texel.grain / 255.f;
    vec4 sum = livery ? vec4(livery->pixels[texel.pixel]) / 255.f : vec4(0);
    if (texel.bare) {
        vec3 place = texel.place();
        float swirl = std::sin(place.y * 420 + 14 * std::sin(place.z * 16) + 9 * cloud);
        lay(sum, vec3(0.80f, 0.84f, 0.90f) * (0.92f + 0.07f * swirl + 0.16f * cloud), 1);
    }
    if (scratch) {
        constexpr vec3 scuffed(0.74f, 0.75f, 0.77f), cut(0.27f, 0.29f, 0.34f);
        // Rust swallows scratches: at 30 of 255 they are half hidden, from 60 on they are gone.
        float depth = scratch / 255.f + 0.15f * (grain - 0.5f), hiddenByRust = smoothstep(0.f, 60.f, float(rust));
        lay(sum, glm::mix(scuffed, cut, smoothstep(0.55f, 1.1f, depth)),
            cover(scratch, 0.15f + 0.1f * grain + 0.2f * cloud, 0.4f) * (1 - hiddenByRust));
    }
    if (rust) layRust(sum, texel);
    // Stands before the dirt, which may close the gaps again. Colour and cover shrink together, as
    // the sum is already multiplied.
    if (texel.bare) sum *= nearlyCovering;
    if (dirt) {
        vec4 look = vec4(texel.dirt) / 255.f;
        lay(sum, look, look.a * cover(dirt, 0.45f * cloud + 0.25f * grain, 0.25f));
    }
    if (lather) lather->layOn(sum, index);
    return toBytes(sum);
}
