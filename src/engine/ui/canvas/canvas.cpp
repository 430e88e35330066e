/*
 * Collects what is drawn in a frame as quads and turns them into runs for a renderer. `begin`
 * opens the frame and keeps the last one, the drawing calls put quads in screen pixels on the
 * topmost layer, `end` flattens the layers into `now`, and `changes` then compares that with
 * `before`. Within a layer boxes come first, then pictures, then letters, which allows long runs;
 * a call that this order would put beneath something it has to cover opens a new layer.
 */
#include "engine/ui/canvas/canvas.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <glm/glm.hpp>

using glm::vec2;

namespace {
using Corners = std::array<vec2, 4>;
constexpr Corners unitSquare = {{{0, 0}, {1, 0}, {0, 1}, {1, 1}}};
constexpr float capitalHeight = 0.72f;  // in ems

// Points up at 0 turns and goes clockwise, with y pointing down: a quarter gives (1, 0).
vec2 onClock(float turns) { return {std::sin(glm::radians(turns * 360)), -std::cos(glm::radians(turns * 360))}; }
Corners rectangle(vec2 low, vec2 high) { return {{low, {high.x, low.y}, {low.x, high.y}, high}}; }

/// Calls `take` with the quads that make up the filled part of the square from -1 to 1.
template<class Take> void eachPiece(Fill fill, Take take) {
    if (fill.share <= 0) return;
    if (fill.share >= 1) return take(rectangle(vec2(-1), vec2(1)));
    float end = 2 * fill.share - 1;
    switch (fill.from) {
    case FillFrom::left: return take(rectangle(vec2(-1), {end, 1}));
    case FillFrom::right: return take(rectangle({-end, -1}, vec2(1)));
    case FillFrom::top: return take(rectangle(vec2(-1), {1, end}));
    case FillFrom::bottom: return take(rectangle({-1, -end}, vec2(1)));
    default: break;
    }
    // Stretched until the longer coordinate is 1, so the point lies on the square's border: an
    // eighth of a turn clockwise gives the corner (1, -1).
    auto onBorder = [&](float turns) {
        vec2 way = onClock(fill.from == FillFrom::clockwise ? turns : -turns);
        return way / std::max(std::abs(way.x), std::abs(way.y));
    };
    // An eighth at a time, so the square's corners fall between pieces and never inside one. A
    // share of 0.3 makes pieces up to 0.125, 0.25 and 0.3, each a triangle, as two of its corners
    // are the centre.
    for (float turns = 0; turns < fill.share; turns += 0.125f)
        take(Corners{vec2(0), vec2(0), onBorder(turns), onBorder(std::min(fill.share, turns + 0.125f))});
}

Canvas::Bounds boundsOf(const Canvas::Quad& quad) {
    Canvas::Bounds bounds{quad[0].pixel, quad[0].pixel};
    for (auto& corner : quad) bounds = {glm::min(bounds.low, corner.pixel), glm::max(bounds.high, corner.pixel)};
    return bounds;
}

/// For a picture of so many texels a pixel, by which fraction of a pixel to move the four samples of which
/// "picture.frag" takes the mean. One sample would hit some of a small picture's fine lines and miss others; a large
/// one needs no more.
float sampleStep(float texels) {
    constexpr float wanted = 0.1f;            // variance of what adds to a pixel; a little more than a square's 1/12
    // At 1 texel a pixel this is 0.17, over 0.1, and the step is 0. At 2 it is 0.042, and the step
    // is the root of 0.058 / 5, about 0.11.
    float alone = 1 / (6 * texels * texels);  // that of one sample, which already mixes the texels beside it
    return std::sqrt(std::max(0.f, wanted - alone) / 5);  // the samples lie 1 and 3 steps aside, so theirs is 5
}

/// Finer masks for letters that fly in much enlarged: few kinds, and no large ones, for the atlas has to hold them all.
float sharpnessNow(const Canvas::Pose& pose, std::span<const Letter> letters) {
    constexpr float noticed = 1.4f, largestMask = 256;
    // `letters` must not be empty. At scale 3, letters of 40 go from 1 to 2 to 4; letters of 100
    // stop at 2, for a mask of 400 would be too large.
    const float scale = glm::length(pose.x), size = std::ranges::max(letters, {}, &Letter::size).size;
    float sharp = pose.sharp;
    while (scale > sharp * noticed && size * sharp * 2 <= largestMask) sharp *= 2;
    return sharp;
}

bool coversAny(const Canvas::Bounds& bounds, const std::vector<Canvas::Bounds>& others) {
    return std::ranges::any_of(others, [&](auto& other) { return bounds.overlaps(other); });
}

bool coversAll(const Canvas::Bounds& bounds, const Canvas::Bounds& screen) {
    constexpr float rounding = 0.01f;  // pixels
    return glm::all(glm::lessThanEqual(bounds.low, screen.low + rounding)) &&
           glm::all(glm::greaterThanEqual(bounds.high, screen.high - rounding));
}
}

bool Canvas::Bounds::overlaps(const Bounds& other) const {
    return low.x < other.high.x && low.y < other.high.y && other.low.x < high.x && other.low.y < high.y;
}
Canvas::Bounds Canvas::Bounds::within(const Bounds& other) const {
    return {glm::max(low, other.low), glm::min(high, other.high)};
}

std::optional<vec2> Canvas::Pose::back(vec2 point) const {
    // The area that the two axes span; a pose squashed flat has none and cannot be undone.
    float area = x.x * y.y - x.y * y.x;
    if (std::abs(area) < 1e-8f) return {};
    vec2 way = point - at;
    return vec2(way.x * y.y - way.y * y.x, way.y * x.x - way.x * x.y) / area;
}

Canvas::Pose Canvas::Pose::turned(vec2 origin, float degrees) const {
    Pose inner = *this;
    // The origin becomes the new zero, so it stays in place while the axes turn about it. A
    // quarter turn makes x the old y, and y the old x reversed.
    inner.at = (*this)(origin);
    if (degrees == 0) return inner;
    float cosine = std::cos(glm::radians(degrees)), sine = std::sin(glm::radians(degrees));
    inner.x = x * cosine + y * sine;
    inner.y = y * cosine - x * sine;
    return inner;
}

Canvas::Bounds Canvas::Pose::around(vec2 low, vec2 high) const {
    // Each axis adds its reach whatever its sign, so the upright bounds hold a turned rectangle: a
    // unit square at 45 degrees reaches 0.71 each way from its middle.
    vec2 middle = (*this)((low + high) / 2.f), half = (high - low) / 2.f;
    vec2 reach = glm::abs(x) * half.x + glm::abs(y) * half.y;
    return {middle - reach, middle + reach};
}

void Canvas::begin(vec2 pixels) {
    // Before anything is drawn, for it may drop cells that quads of this frame would point to.
    atlas.tidy();
    // The swap keeps the last frame for `changes` and reuses the memory of the one before it.
    std::swap(now, before);
    now.quads.clear();
    now.stamps.clear();
    draws.clear();
    layers.assign(1, {{vec2(0), pixels}});
    pose = {};
}

void Canvas::clip(Bounds pixels) { layers.push_back({pixels}); }

glm::u8vec4 Canvas::tinted(Colour colour) const {
    glm::vec4 value = glm::vec4(colour.value) * pose.tint;
    // The weights add up to 1, and 0.72 darkens: an untinted white becomes 184.
    if (pose.grey) value = {glm::vec3((value.r * 0.30f + value.g * 0.59f + value.b * 0.11f) * 0.72f), value.a};
    return glm::u8vec4(glm::clamp(value, 0.f, 255.f) + 0.5f);
}

void Canvas::addBox(Quad quad) {
    auto isClear = [](const Vertex& corner) { return corner.colour.a == 0 && corner.edge.a == 0; };
    if (std::ranges::all_of(quad, isClear)) return;  // the rasteriser would blend each of its pixels
    for (Vertex& corner : quad) corner.pixel = pose(corner.pixel);
    Bounds bounds = boundsOf(quad);
    if (!bounds.overlaps(clip())) return;
    // Boxes are drawn first in a layer, so one that lies over a picture or letters needs a new
    // layer with the same clip.
    if (coversAny(bounds, layers.back().underPictures) || coversAny(bounds, layers.back().underLetters)) clip(clip());
    layers.back().boxes.push_back(quad);
}

void Canvas::box(Box box, Colour top, Colour bottom, float edge, Colour edgeColour, Fill fill) {
    bool isPlain = box.radius <= 0 && edge <= 0 && fill.share >= 1 && pose.x.y == 0 && pose.y.x == 0;
    // Anything see-through, round, turned or filled in part could leave what lies behind in sight.
    // The test below takes the present clip into account, so going back to the whole screen does
    // not widen it.
    if (isPlain && tinted(top).a == 255 && tinted(bottom).a == 255) {
        // What a whole page hides is not drawn, and the studios there stop filming.
        Bounds screen = layers.front().clip;
        if (coversAll(pose.around(box.at, box.at + box.size).within(clip()), screen)) layers.assign(1, {screen});
    }

    vec2 half = box.size / 2.f;
    // One screen pixel in the box's units, 0.5 at double scale. The quad is larger by it at each
    // side, which gives the edge room to fade.
    float onePixel = 1 / std::max(0.01f, glm::length(pose.x));
    glm::vec3 shape(std::min({box.radius, half.x, half.y}), edge, onePixel);
    eachPiece(fill, [&](const Corners& piece) {
        Quad quad;
        for (int i = 0; i < 4; ++i) {
            vec2 local = piece[i] * (half + onePixel);
            // Goes by the height in the whole box, so a part fill shows its part of the gradient
            // and does not squeeze it.
            auto colour = tinted(top.towards(bottom, (piece[i].y + 1) / 2));
            quad[i] = {box.at + half + local, local, half, shape, {}, colour, edge > 0 ? tinted(edgeColour) : colour};
        }
        addBox(quad);
    });
}

void Canvas::shadow(Box box, float down, float blur, Colour colour) {
    vec2 half = box.size / 2.f, middle = box.at + half + vec2(0, down);
    glm::vec3 shape(std::min({std::max(box.radius, blur), half.x, half.y}), 0, blur * 2);
    Quad quad;
    for (int i = 0; i < 4; ++i) {
        vec2 local = (unitSquare[i] * 2.f - 1.f) * (half + blur);
        quad[i] = {middle + local, local, half, shape, {}, tinted(colour), tinted(colour)};
    }
    addBox(quad);
}

/// A ring is a round box with nothing but an edge; a fan of quads cuts the piece out of it.
void Canvas::ring(vec2 middle, float radius, float width, float share, Colour colour) {
    share = std::clamp(share, -1.f, 1.f);
    // The quads have straight sides: at 24 a turn, the middle of a side lies at 0.991 of the
    // distance of its ends, which the factor 1.01 makes good. Radius 20 and width 4 give 16 to
    // 23.2.
    float outer = radius + width / 2, nearest = radius - width / 2 - 2, farthest = outer * 1.01f + 1;
    glm::u8vec4 edge = tinted(colour), clear(glm::u8vec3(edge), 0);
    // A quarter ring takes 6 quads; a share of 0 takes none, so nothing is divided by zero.
    int steps = int(std::ceil(std::abs(share) * 24));
    for (int step = 0; step < steps; ++step) {
        vec2 from = onClock(share * step / steps), to = onClock(share * (step + 1) / steps);
        Corners piece = {from * nearest, to * nearest, from * farthest, to * farthest};
        Quad quad;
        for (int i = 0; i < 4; ++i)
            quad[i] = {middle + piece[i], piece[i], vec2(outer), {outer, width, 1}, {}, clear, edge};
        addBox(quad);
    }
}

/// A veil is a ring whose outer rim lies far beyond the screen.
void Canvas::veil(vec2 size, Colour colour, vec2 hole, float radius, float softness) {
    if (radius <= 0) return box({vec2(0), size}, colour);
    constexpr float width = 8000;
    glm::u8vec4 edge = tinted(colour), clear(glm::u8vec3(edge), 0);
    // The edge runs from the hole's rim 8000 units outwards, and the clear inside is the hole.
    glm::vec3 shape(radius + width, width, std::max(1.f, softness));
    Quad quad;
    for (int i = 0; i < 4; ++i) {
        vec2 corner = unitSquare[i] * size;
        quad[i] = {corner, corner - hole, vec2(radius + width), shape, {}, clear, edge};
    }
    addBox(quad);
}

void Canvas::picture(Box box, const std::shared_ptr<Sprite>& sprite, Cut cut, Fill fill, Colour top, Colour bottom) {
    Bounds bounds = pose.around(box.at, box.at + box.size);
    if (!bounds.overlaps(clip())) return;
    // Letters come after pictures in a layer. Pictures over pictures need no new one, as they keep
    // their order.
    if (coversAny(bounds, layers.back().underLetters)) clip(clip());
    layers.back().underPictures.push_back(bounds);
    vec2 half = box.size / 2.f, pixels = box.size * vec2(glm::length(pose.x), glm::length(pose.y));
    vec2 texels = (cut.high - cut.low) * sprite->size() / glm::max(pixels, 0.01f);
    glm::vec3 shape(std::min({box.radius, half.x, half.y}), pose.grey, sampleStep(std::max(texels.x, texels.y)));
    // An upright picture ends sharply, or what lies behind would shine through where it meets another, or the window.
    const bool sharp = box.radius <= 0 && pose.x.y == 0 && pose.y.x == 0;
    const vec2 rim = sharp ? half + 1.f : half;
    eachPiece(fill, [&](const Corners& piece) {
        Quad quad;
        for (int i = 0; i < 4; ++i) {
            // Texels follow the piece, so a part fill cuts the picture off and does not squeeze
            // it.
            vec2 local = piece[i] * half, share = (piece[i] + 1.f) / 2.f, texel = glm::mix(cut.low, cut.high, share);
            if (sprite->texture) texel.y = 1 - texel.y;
            auto colour = Colour::of(top.towards(bottom, share.y).shares() * pose.tint).value;
            quad[i] = {pose(box.at + half + local), local, rim, shape, texel, colour, colour};
        }
        layers.back().pictures.emplace_back(sprite, quad);
    });
}

void Canvas::write(std::span<const Letter> letters, const Ink& ink) {
    if (letters.empty()) return;
    Bounds own{letters[0].pen, letters[0].pen};
    for (const Letter& letter : letters) {
        own.low = glm::min(own.low, letter.pen - vec2(4, letter.size));
        own.high = glm::max(own.high, letter.pen + vec2(letter.width() + 4, letter.size * 0.4f));
        if (!letter.shown || !letter.picture) continue;
        // Drawn before the line's own bounds are noted below, or it would open a new layer because
        // of its own letters.
        Box square{letter.pen + vec2(0.05f, -0.9f) * letter.size, vec2(letter.size * 1.1f)};
        picture(square, letter.picture, {}, {}, {}, {});
    }
    Bounds bounds = pose.around(own.low, own.high);
    if (!bounds.overlaps(clip())) return;
    layers.back().underLetters.push_back(bounds);
    const float sharpAtRest = std::exchange(pose.sharp, sharpnessNow(pose, letters));

    // Shadows, then outlines, then faces: no outline may cover a neighbour.
    int outline = ink.outline ? std::max(1, int(std::round(ink.outline * pose.sharp))) : 0;
    const Ink rim{ink.outlineColour, ink.outlineColour};
    for (const Letter& letter : letters)
        if (ink.drop) addLetter(letter, outline, int(std::round(ink.drop * pose.sharp)), rim);
    for (const Letter& letter : letters)
        if (outline) addLetter(letter, outline, 0, rim);
    for (const Letter& letter : letters) addLetter(letter, 0, 0, ink);
    pose.sharp = sharpAtRest;
}

/// `outline` and `drop` are pixels of the mask.
void Canvas::addLetter(const Letter& letter, int outline, int drop, const Ink& ink) {
    if (!letter.shown || letter.glyph.face == Glyph::noFace) return;
    int pixels = std::clamp(int(std::round(letter.size * pose.sharp)), 1, 400);
    const Atlas::Cell& cell = atlas.cell(letter.glyph, pixels, outline);
    if (!cell.size.x) return;
    // `right` and `down` are the steps on the screen for one pixel of the mask. Size 20 at
    // sharpness 2 has a mask of 40, so at double scale one mask pixel fills one screen pixel.
    vec2 pen = pose(letter.pen), right = pose.x * (letter.size / pixels), down = pose.y * (letter.size / pixels);
    if (right.y == 0 && std::abs(right.x - 1) < 0.03f && std::abs(down.y - 1) < 0.03f) {
        pen = glm::round(pen);  // the mask falls on the screen's pixels as it is, and stays crisp
        right = {1, 0};
        down = {0, 1};
    }
    bool face = !outline && !drop;
    Quad quad;
    for (int i = 0; i < 4; ++i) {
        vec2 inCell = unitSquare[i] * vec2(cell.size), fromPen = vec2(cell.from) + inCell;
        auto& own = unitSquare[i].x > 0 ? letter.right : letter.left;
        // 0 at the top of capitals, 1 at the pen's height and below. In a mask of 100 pixels, 36
        // above the pen is 0.5.
        float depth = std::clamp(1 + fromPen.y / (pixels * capitalHeight), 0.f, 1.f);
        Colour colour = face && own ? *own : ink.top == ink.bottom ? ink.top : ink.top.towards(ink.bottom, depth);
        vec2 texel = (vec2(cell.at) + inCell) / float(Atlas::side);
        quad[i] = {pen + right * fromPen.x + down * (fromPen.y + drop), {}, {}, {}, texel, tinted(colour), {}};
    }
    layers.back().letters.push_back(quad);
}

void Canvas::end() {
    for (const Layer& layer : layers) {
        addRun(Kind::boxes, layer.boxes, nullptr, layer.clip);
        for (auto& [sprite, quad] : layer.pictures) addRun(Kind::pictures, {&quad, 1}, sprite, layer.clip);
        addRun(Kind::letters, layer.letters, nullptr, layer.clip);
    }
}

void Canvas::addRun(Kind kind, std::span<const Quad> quads, const std::shared_ptr<Sprite>& sprite, const Bounds& clip) {
    if (quads.empty()) return;
    // Quads join the last run when kind, sprite and clip agree, also across layers. They follow
    // each other in `now`, so the count alone has to grow.
    Run* last = draws.empty() ? nullptr : &draws.back();
    if (last && last->kind == kind && last->sprite == sprite && last->clip.low == clip.low &&
        last->clip.high == clip.high)
        last->count += quads.size();
    else draws.push_back({now.quads.size(), quads.size(), kind, sprite, clip});

    // Holds what can change the look of a quad without changing the quad: the sprite and its
    // version, an atlas begun afresh, and the clip in whole pixels.
    uint64_t stamp = sprite ? uint64_t(sprite->id) << 32 | sprite->version : atlas.generation();
    for (float side : {clip.low.x, clip.low.y, clip.high.x, clip.high.y}) stamp = stamp * 8191 + int64_t(side);
    now.quads.insert(now.quads.end(), quads.begin(), quads.end());
    now.stamps.resize(now.quads.size(), stamp);
}

std::vector<Canvas::Bounds> Canvas::changes() const {
    auto same = [&](size_t fresh, size_t old) {
        return now.stamps[fresh] == before.stamps[old] &&
               !std::memcmp(&now.quads[fresh], &before.quads[old], sizeof(Quad));
    };
    size_t count = now.quads.size(), countBefore = before.quads.size(), common = std::min(count, countBefore);
    // Equal quads at both ends are skipped. One quad put in after the first 4 of 10 leaves 4
    // before it, 6 after it, and itself alone as changed.
    size_t start = 0, tail = 0;
    while (start < common && same(start, start)) ++start;
    while (start + tail < common && same(count - 1 - tail, countBefore - 1 - tail)) ++tail;

    std::vector<Bounds> changed;
    for (size_t i = start; i + tail < std::max(count, countBefore); ++i) {
        if (count == countBefore && same(i, i)) continue;
        // Both the new place and the old one, for what was there has to be drawn over.
        if (i + tail < count) changed.push_back(boundsOf(now.quads[i]));
        if (i + tail < countBefore) changed.push_back(boundsOf(before.quads[i]));
    }
    return changed;
}
