/*
 * Collects widgets as quads in layers, flattens the layers into one list with runs, and draws
 * these with OpenGL. A picture takes `begin`, the widgets, `end` and then `CanvasDrawer::show`.
 * `begin` sets the previous list aside, so that `changes` can compare the two and `show` repaints
 * only where the interface or the picture below it differs. The canvas counts pixels from the top,
 * an `Area` from the bottom, so y is turned over wherever one becomes the other.
 */
#include "engine/draw/canvas.h"
#include <algorithm>
#include <cmath>
#include <cstring>

using glm::vec2, glm::vec3;

namespace {
// Boxes give this one spot of the letter texture to all four corners, so their mask does not vary.
constexpr vec2 white = vec2(2.f / Letters::side);
// Upper left, upper right, lower left, lower right: the indices 0 1 2, 2 1 3 in
// `CanvasDrawer::draw` count on this order.
constexpr vec2 corners[4] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
}

void Canvas::begin(vec2 size) {
    letters.tidy();
    last.swap(quads);
    // One layer is there from the start, as the methods below use `layers.back()` without asking.
    quads.clear(), runs.clear(), layers.assign(1, {});
    pixels = size, cut.reset(), pose = {};
}

// Within a layer boxes lie lowest, then pictures, then letters. Three boxes, a picture and five
// letters become runs of 3 from 0, 1 from 3 and 5 from 4. It appends, so it may run only once
// after each `begin`.
void Canvas::end() {
    for (const Layer& layer : layers) {
        auto put = [&](const std::vector<Quad>& list, Draw kind) {
            if (list.size()) runs.push_back({quads.size(), list.size(), kind, nullptr, layer.cut});
            quads.insert(quads.end(), list.begin(), list.end());
        };
        put(layer.boxes, Draw::Boxes);
        // Each picture has a texture of its own and so needs a run of its own.
        for (const Picture& p : layer.pictures)
            runs.push_back({quads.size(), 1, Draw::Pictures, p.picture, layer.cut}), quads.push_back(p.quad);
        put(layer.letters, Draw::Letters);
    }
}

// Narrows the cut that holds; to undo it, keep `clip()` from before and hand it to `unclip`. Two
// cuts that do not meet leave `low` beyond `high`, and the drawer skips their runs as empty.
void Canvas::clip(Bounds to) { unclip(cut ? Bounds{glm::max(to.low, cut->low), glm::min(to.high, cut->high)} : to); }
void Canvas::unclip(std::optional<Bounds> before) {
    cut = before;
    // A layer has a single cut, so each change opens a new one.
    layers.emplace_back().cut = cut;
}

Canvas::Bounds Canvas::boundsOf(const Quad& quad) {
    Bounds b{quad.corner[0].pos, quad.corner[0].pos};
    for (const Vertex& v : quad.corner) b.low = glm::min(b.low, v.pos), b.high = glm::max(b.high, v.pos);
    return b;
}

bool Canvas::outside(const Bounds& b) const {
    vec2 low = cut ? cut->low : vec2(0), high = cut ? cut->high : pixels;
    return b.high.x <= low.x || b.high.y <= low.y || b.low.x >= high.x || b.low.y >= high.y;
}

glm::u8vec4 Canvas::tint(Colour colour) const {
    glm::u8vec4 c = colour.value;
    // Grey is the weighted brightness, darkened: white becomes 183.
    if (pose.grey) c = glm::u8vec4(glm::u8vec3(uint8_t((c.r * 0.30f + c.g * 0.59f + c.b * 0.11f) * 0.72f)), c.a);
    c.a = uint8_t(c.a * pose.alpha + 0.5f);
    return c;
}

/// A box that covers letters or pictures starts a new layer; others go below all of them.
void Canvas::add(Quad& box) {
    // Only the place goes to pixels; `local`, `half` and `shape` stay in canvas units, in which
    // the shape is measured.
    for (Vertex& v : box.corner) v.pos = pose(v.pos);
    Bounds b = boundsOf(box);
    if (outside(b)) return;
    // Asking the last layer is enough, since earlier ones are drawn below it anyway. Edges that
    // merely touch do not count.
    for (const Bounds& line : layers.back().filled)
        if (glm::all(glm::lessThan(b.low, line.high)) && glm::all(glm::lessThan(line.low, b.high))) {
            // The loop has to end here: the new layer may move the vector that holds the list it
            // walks.
            layers.emplace_back().cut = cut;
            break;
        }
    layers.back().boxes.push_back(box);
}

void Canvas::box(Box b, Colour top, Colour bottom, float edge, Colour edgeColour) {
    Quad quad;
    vec2 half = b.size / 2.f, middle = b.at + half;
    // One pixel in canvas units: at a scale of 2 it is 0.5. The quad grows by as much on each side
    // to leave room for the soft edge, and the lower limit prevents a division by zero.
    float soft = 1 / std::max(0.01f, glm::length(pose.x));
    for (int i = 0; i < 4; i++) {
        vec2 local = (corners[i] * 2.f - 1.f) * (half + soft);
        // The upper corners get `top` and the lower ones `bottom`, and the graphics card blends
        // between them. The radius is held to half the shorter side: 30 on a box of 100 by 40
        // becomes 20. Without an edge, the edge colour equals the fill.
        glm::u8vec4 colour = tint(corners[i].y > 0 ? bottom : top);
        quad.corner[i] = {middle + local,
                          local,
                          half,
                          {std::min({b.radius, half.x, half.y}), edge, soft},
                          white,
                          colour,
                          edge > 0 ? tint(edgeColour) : colour};
    }
    add(quad);
}

void Canvas::shadow(Box b, float down, float blur, Colour colour) {
    Quad quad;
    // `local` is measured from the middle of the moved shadow, not from that of the box.
    vec2 half = b.size / 2.f, middle = b.at + half + vec2(0, down);
    for (int i = 0; i < 4; i++) {
        vec2 local = (corners[i] * 2.f - 1.f) * (half + blur);
        quad.corner[i] = {middle + local, local,
                          half,           {std::min({std::max(b.radius, blur), half.x, half.y}), 0, blur * 2},
                          white,          tint(colour),
                          tint(colour)};
    }
    add(quad);
}

// Applies the pose itself, as it does not pass through `add`. Only the address of the texture is
// kept, so the texture must live until the canvas is drawn. In `shape`, the place of the edge
// width tells whether to draw in grey.
void Canvas::picture(Box b, const Texture& picture) {
    Quad quad;
    vec2 half = b.size / 2.f;
    for (int i = 0; i < 4; i++) {
        vec2 local = (corners[i] * 2.f - 1.f) * half;
        glm::u8vec4 cover(255, 255, 255, uint8_t(255 * pose.alpha));
        quad.corner[i] = {
            pose(b.at + half + local), local, half, {b.radius, float(pose.grey), 1}, corners[i], cover, cover};
    }
    if (outside(boundsOf(quad))) return;
    layers.back().pictures.push_back({&picture, quad});
    // Makes a later box that overlaps the picture start a new layer.
    layers.back().filled.push_back(boundsOf(quad));
}

/// A ring is a round box with nothing but an edge; a fan of quads cuts the piece out of it.
void Canvas::ring(vec2 middle, float radius, float width, float share, Colour colour) {
    float outer = radius + width / 2;
    // A full turn takes 24 quads, a share of 0.3 takes 8, and even a share of 0 takes one.
    int steps = std::max(1, int(std::ceil(std::abs(share) * 24)));
    auto at = [&](float turn) { return vec2(std::sin(turn * 6.2831853f), -std::cos(turn * 6.2831853f)); };
    for (int i = 0; i < steps; i++) {
        vec2 a = at(share * i / steps), b = at(share * (i + 1) / steps);
        Quad quad;
        // Each quad reaches 2 units inside the band and a little beyond it. The straight outer
        // side of a 15 degree step comes closest to the middle at 0.9914 of its corners' distance;
        // times 1.01 that is still more than 1, so the circle is not cut flat.
        const vec2 points[4] = {a * (radius - width / 2 - 2), b * (radius - width / 2 - 2), a * (outer * 1.01f + 1),
                                b * (outer * 1.01f + 1)};
        glm::u8vec4 edge = tint(colour);
        for (int k = 0; k < 4; k++)
            quad.corner[k] = {middle + points[k],
                              points[k],
                              vec2(outer),
                              {outer, width, 1},
                              white,
                              glm::u8vec4(glm::u8vec3(edge), 0),
                              edge};
        add(quad);
    }
}

/// `from`: where the pen stands in pixels of the mask; `units`: what such a pixel measures on the canvas.
void Canvas::letter(const Letters::Cell& cell, vec2 pen, vec2 from, float units, bool whole, Colour top, Colour bottom,
                    float size) {
    Quad quad;
    glm::vec4 a = tint(top), b = tint(bottom);
    for (int i = 0; i < 4; i++) {
        vec2 p = vec2(cell.from) + corners[i] * vec2(cell.size);
        // Computed before `from` is added, so a drop does not shift the colours. At size 20 a
        // point 14.4 above the base line gets `top`, one 7.2 above it the mean, and the base line
        // `bottom`.
        float down = std::clamp(1 + p.y / (size * 0.72f), 0.f, 1.f);  // from the height of a capital to the base line
        p += from;
        // Whole letters keep one mask pixel to one screen pixel; others are scaled and turned by
        // the pose.
        quad.corner[i] = {whole ? pen + p : pen + (pose.x * p.x + pose.y * p.y) * units,
                          vec2(0),
                          vec2(99),
                          {0, 0, 1},
                          (vec2(cell.at) + corners[i] * vec2(cell.size)) / float(Letters::side),
                          glm::u8vec4(glm::mix(a, b, down)),
                          {}};
        quad.corner[i].edge = quad.corner[i].colour;
    }
    layers.back().letters.push_back(quad);
}

float Canvas::width(const std::string& text, Font font, float size) {
    // Measures at the size the masks are made in, then scales back: size 15 at `sharp` 1.5 is made
    // at 23, so a line of 46 is 30 wide.
    int made = std::max(1, int(std::round(size * pose.sharp)));
    return letters.line(text, font, made).width * size / made;
}

void Canvas::text(const std::string& text, vec2 at, Font font, float size, const Ink& ink) {
    int made = std::max(1, int(std::round(size * pose.sharp))),
        outline = ink.outline ? std::max(1, int(std::round(ink.outline * pose.sharp))) : 0;
    const Letters::Line& line = letters.line(text, font, made, outline);
    float units = size / made;
    // Size 16 at a scale and `sharp` of 1.5 is made at 24 and fits exactly. Size 15 is made at 23,
    // which is 2.2% off, so it is scaled instead.
    bool whole = pose.x.y == 0 && std::abs(pose.x.x * units - 1) < 0.02f;  // masks fall on pixels as they are
    vec2 pen = pose(at);
    if (whole) pen = glm::round(pen);
    vec2 corner = pose(at + vec2(-4, -size)), other = pose(at + vec2(line.width * units + 4, size * 0.4f));
    Bounds covered{glm::min(corner, other), glm::max(corner, other)};
    if (outside(covered)) return;
    // The whole line goes through three passes: drop, outline, faces.
    for (int pass = 0; pass < 3; pass++)
        for (const auto& l : line.letters) {  // no outline may cover a neighbour's face
            // A drop takes the outlined mask if there is an outline, else that of the face.
            const Letters::Cell& cell = pass < 2 && ink.outline ? l.outline : l.cell;
            if (!cell.size.x) continue;
            vec2 from(whole ? std::round(l.x) : l.x, 0);
            if (pass == 0 && ink.drop)
                letter(cell, pen, from + vec2(0, std::round(ink.drop * pose.sharp)), units, whole, ink.outlineColour,
                       ink.outlineColour, made);
            if (pass == 1 && ink.outline)
                letter(cell, pen, from, units, whole, ink.outlineColour, ink.outlineColour, made);
            if (pass == 2) letter(cell, pen, from, units, whole, ink.top, ink.bottom, made);
        }
    layers.back().filled.push_back(covered);
}

std::vector<Area> Canvas::changes(int width, int height) const {
    std::vector<Area> areas;
    auto add = [&](const Quad& quad) {
        auto [low, high] = boundsOf(quad);
        // Rounded outwards and turned over: in a height of 800, a quad from 10.5 to 20.2 covers
        // 779 to 790.
        Area area = Area{int(std::floor(low.x)), height - int(std::ceil(high.y)), int(std::ceil(high.x)),
                         height - int(std::floor(low.y))}
                        .within({0, 0, width, height});
        if (area.empty()) return;
        for (Area& other : areas) {  // join what costs little more together than apart
            Area both = other;
            both.add(area);
            // Two squares of 50 by 50 with a gap of 10 have 5000 pixels apart and 5500 together,
            // so they are joined.
            if (both.size() <= other.size() + area.size() + 4096) {
                other = both;
                return;
            }
        }
        areas.push_back(area);
    };
    // Comparing bytes works because a vertex is floats and bytes without gaps between them.
    auto same = [](const Quad& a, const Quad& b) { return !std::memcmp(&a, &b, sizeof a); };
    // With equal counts, quads are compared in pairs. Both the old and the new place need drawing,
    // or a moved widget would leave its image behind.
    if (quads.size() == last.size()) {
        for (size_t i = 0; i < quads.size(); i++)
            if (!same(quads[i], last[i])) add(last[i]), add(quads[i]);
        return areas;
    }
    // With another count, the equal quads at the start and at the end are skipped. From A B C D to
    // A X B C D, one is equal in front and three behind, so only X is added. The limit `least -
    // start` keeps a quad from counting at both ends.
    size_t start = 0, end = 0, least = std::min(quads.size(), last.size());
    while (start < least && same(quads[start], last[start])) start++;
    while (end < least - start && same(quads[quads.size() - 1 - end], last[last.size() - 1 - end])) end++;
    for (size_t i = start; i + end < last.size(); i++) add(last[i]);
    for (size_t i = start; i + end < quads.size(); i++) add(quads[i]);
    return areas;
}

CanvasDrawer::CanvasDrawer() {
    glGenVertexArrays(1, &array), glGenBuffers(1, &vertices), glGenBuffers(1, &indices);
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    using V = Canvas::Vertex;
    const struct {
        int parts;
        GLenum type;
        size_t offset;
    } attributes[] = {{2, GL_FLOAT, offsetof(V, pos)},         {2, GL_FLOAT, offsetof(V, local)},
                      {2, GL_FLOAT, offsetof(V, half)},        {3, GL_FLOAT, offsetof(V, shape)},
                      {2, GL_FLOAT, offsetof(V, mask)},        {4, GL_UNSIGNED_BYTE, offsetof(V, colour)},
                      {4, GL_UNSIGNED_BYTE, offsetof(V, edge)}};
    // The position in the list is the attribute's number in the shaders. Bytes are normalised, so
    // 255 arrives as 1.
    for (GLuint i = 0; i < 7; i++) {
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, attributes[i].parts, attributes[i].type, attributes[i].type != GL_FLOAT, sizeof(V),
                              reinterpret_cast<void*>(attributes[i].offset));
    }
}

void CanvasDrawer::draw(Canvas& canvas, const Target& screen, Area within) {
    if (canvas.quads.empty()) return;
    const Texture& masks = canvas.letters.picture();
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, canvas.quads.size() * sizeof(Canvas::Quad), canvas.quads.data(), GL_STREAM_DRAW);
    // The indices are the same for every list, so they are made again only when it outgrows them,
    // with room to spare: 600 quads make room for 1200. The 65536 corners of 16384 quads are all
    // that 16 bits can number.
    if (canvas.quads.size() > room) {
        room = std::min<size_t>(canvas.quads.size() * 2, 16384);
        std::vector<uint16_t> index;
        for (size_t i = 0; i < room; i++)
            for (int k : {0, 1, 2, 2, 1, 3}) index.push_back(uint16_t(i * 4 + k));
        // The vertex array bound above remembers this buffer, so later draws need not bind it.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, index.size() * 2, index.data(), GL_STATIC_DRAW);
    }
    glDisable(GL_DEPTH_TEST), glDisable(GL_CULL_FACE), glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    vec2 size(screen.width, screen.height);
    for (const Canvas::Run& run : canvas.runs) {
        Area area = within;
        if (run.cut)
            area = area.within({int(run.cut->low.x), int(size.y - run.cut->high.y), int(run.cut->high.x),
                                int(size.y - run.cut->low.y)});
        if (area.empty()) continue;
        only(area);
        Program& program = run.kind == Canvas::Draw::Boxes     ? boxes
                           : run.kind == Canvas::Draw::Letters ? letters
                                                               : pictures;
        (run.picture ? *run.picture : masks).bind(0);
        // Takes pixels to the -2 to 2 span of the screen, with y turned over because the canvas
        // counts downwards.
        program.use(), program.set("uScale", vec2(2, -2) / size);
        // Six indices of two bytes make 12 bytes a quad: a run from quad 4 starts at byte 48.
        glDrawElements(GL_TRIANGLES, GLsizei(run.count * 6), GL_UNSIGNED_SHORT,
                       reinterpret_cast<void*>(run.first * 12));
    }
    everywhere();
    glDisable(GL_BLEND), glEnable(GL_DEPTH_TEST);
}

size_t CanvasDrawer::show(Canvas& canvas, const Target& picture, Area changed, const Target& screen) {
    std::vector<Area> areas = canvas.changes(screen.width, screen.height);
    // What lies wholly in `changed` is dropped, as that area is drawn in full anyway.
    std::erase_if(areas, [&](Area a) { return a.within(changed).size() == a.size(); });
    if (!changed.empty()) areas.push_back(changed);
    // Each area costs a copy and a pass over all runs, so more than four become one rectangle
    // around them all.
    if (areas.size() > 4) {
        for (Area a : areas) areas[0].add(a);
        areas.resize(1);
    }
    size_t pixels = 0;
    for (Area area : areas) {
        // The picture goes down afresh before the interface is blended over it; otherwise half
        // transparent widgets would add up, also where areas overlap.
        copy(picture, screen, area);
        screen.bind();
        draw(canvas, screen, area);
        pixels += area.size();
    }
    everywhere();
    return pixels;
}
