/*
 * Lays the interface over the picture of the scene, touching only the areas where one of the two
 * changed, or the whole screen after a resize. `show` has the widgets write quads into the canvas,
 * works out those areas, sends the quads to the graphics card, copies the scene into the areas and
 * draws the quads on top. The vertex array from the constructor fixes the layout that `upload`
 * fills and `draw` reads. A picture's texture is made when `bind` first needs it and dropped in
 * `upload` once its sprite is gone.
 */
#include "engine/draw/screen_drawer.h"
#include "engine/ui/canvas/sprite_pixels.h"
#include "engine/ui/screen.h"
#include <algorithm>
#include <cmath>

namespace {
// The canvas counts y downwards and the target upwards, so top and bottom change places; rounding
// goes outwards to cover every pixel touched. On a screen 100 high, y from 10.4 to 20.2 becomes 79
// to 90.
Area areaOf(const Canvas::Bounds& bounds, const Target& screen) {
    auto [low, high] = bounds.within({glm::vec2(0), glm::vec2(screen.width, screen.height)});
    return {int(std::floor(low.x)), screen.height - int(std::ceil(high.y)), int(std::ceil(high.x)),
            screen.height - int(std::floor(low.y))};
}

/// Colours are multiplied by their cover, so that the clear pixels around a figure do not darken its rim.
Texture textureOf(const Picture& picture) {
    auto pixels = picture.pixels;
    // The product needs more than eight bits, hence the wider type; a colour of 200 with an alpha
    // of 128 becomes 100.
    for (auto& pixel : pixels) pixel = {glm::uvec3(pixel) * unsigned(pixel.a) / 255u, pixel.a};
    return Texture(picture.width, picture.height, pixels.data());
}
}

ScreenDrawer::ScreenDrawer() {
    glGenVertexArrays(1, &array);
    glGenBuffers(1, &vertices);
    glGenBuffers(1, &indices);
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    // The vertex array remembers this binding, so `upload` and `draw` need only bind the array to
    // reach the indices.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    using Vertex = Canvas::Vertex;
    // Locations count up with each call, so the order of the calls below decides which input gets
    // which field. Bytes arrive scaled to 0 to 1, floats as they are.
    GLuint location = 0;
    auto describe = [&](int parts, GLenum type, size_t offset) {
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location++, parts, type, type != GL_FLOAT, sizeof(Vertex), (void*)offset);
    };
    describe(2, GL_FLOAT, offsetof(Vertex, pixel));
    describe(2, GL_FLOAT, offsetof(Vertex, local));
    describe(2, GL_FLOAT, offsetof(Vertex, half));
    describe(3, GL_FLOAT, offsetof(Vertex, shape));
    describe(2, GL_FLOAT, offsetof(Vertex, texel));
    describe(4, GL_UNSIGNED_BYTE, offsetof(Vertex, colour));
    describe(4, GL_UNSIGNED_BYTE, offsetof(Vertex, edge));
}

ScreenDrawer::~ScreenDrawer() {
    glDeleteVertexArrays(1, &array);
    glDeleteBuffers(1, &vertices);
    glDeleteBuffers(1, &indices);
}

std::vector<Area> ScreenDrawer::show(const Target& scene, const std::vector<Area>& changed, const Target& screen) {
    canvas.begin({screen.width, screen.height});
    ui::draw(canvas);
    canvas.end();
    std::vector<Area> areas = areasToDraw(changed, screen);
    if (!areas.empty()) upload();
    for (Area area : areas) copy(scene, screen, area);  // all first: a copy waits for what is being drawn
    for (Area area : areas) draw(screen, area);
    return areas;
}

bool ScreenDrawer::shows(const Sprite& sprite) const {
    return std::any_of(canvas.runs().begin(), canvas.runs().end(),
                       [&](auto& run) { return run.sprite.get() == &sprite; });
}

std::vector<Area> ScreenDrawer::areasToDraw(const std::vector<Area>& changed, const Target& screen) {
    glm::ivec2 size(screen.width, screen.height);
    // The size starts at zero and `invalidate` sets it back to that, which makes the next call
    // return the whole screen.
    if (std::exchange(drawnSize, size) != size) return {screen.all()};
    Areas areas(8000, 4);  // each costs a pass over all quads
    for (Area area : changed) areas.add(area);
    for (auto& bounds : canvas.changes()) areas.add(areaOf(bounds, screen));
    return areas.list();
}

void ScreenDrawer::upload() {
    std::erase_if(textures, [](auto& entry) { return entry.second.sprite.expired(); });
    if (auto rows = canvas.atlas.takeFreshRows(); rows.count > 0) {
        masks.bind(0);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, rows.first, Atlas::side, rows.count, GL_RED, GL_UNSIGNED_BYTE, rows.cover);
    }
    auto& quads = canvas.quads();
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, quads.size() * sizeof(Canvas::Quad), quads.data(), GL_STREAM_DRAW);
    // Indices depend only on the number of quads, so they are rebuilt just when that outgrows
    // them, with room for twice as many. Quad 1 gets 4, 5, 6, 6, 5, 7.
    if (quads.size() <= indexedQuads) return;
    indexedQuads = quads.size() * 2;
    std::vector<uint32_t> corners;
    for (uint32_t quad = 0; quad < indexedQuads; ++quad)
        for (uint32_t corner : {0, 1, 2, 2, 1, 3}) corners.push_back(quad * 4 + corner);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, corners.size() * sizeof(uint32_t), corners.data(), GL_STATIC_DRAW);
}

void ScreenDrawer::bind(const std::shared_ptr<Sprite>& sprite) {
    // Such a sprite brings its own texture, as the live pictures of studios do, and has no pixels
    // to upload here.
    if (sprite->texture) {
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, sprite->texture);
        return;
    }
    Uploaded& known = textures[sprite->id];
    if (!known.texture || known.version != sprite->version) {
        known = {sprite, textureOf(sprites::pixelsOf(*sprite)), sprite->version};
        sprites::giveUpPixels(*sprite);
    }
    known.texture.bind(0);
}

/// A large picture needs one sample a pixel, and a software rasteriser pays for each, even if they lie on one spot.
Program& ScreenDrawer::programFor(const Canvas::Run& run) {
    if (!run.sprite) return run.kind == Canvas::Kind::letters ? letters : boxes;
    const auto quads = std::span(canvas.quads()).subspan(run.first, run.count);
    // A run is one draw call with one program, so a single quad with another `shape.z` sends all
    // of it to `pictures`.
    return std::ranges::all_of(quads, [](auto& quad) { return quad[0].shape.z == 0; }) ? largePictures : pictures;
}

void ScreenDrawer::draw(const Target& screen, Area within) {
    screen.bind();
    glBindVertexArray(array);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    // Colours are already multiplied by their cover, so the source is added whole.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (const Canvas::Run& run : canvas.runs()) {
        Area area = within.within(areaOf(run.clip, screen));
        if (area.empty()) continue;
        only(area);
        if (run.sprite) bind(run.sprite);
        else masks.bind(0);
        Program& program = programFor(run);
        program.use();
        program.set("uScale", glm::vec2(2.f / screen.width, -2.f / screen.height));
        // Six indices a quad, and the offset is in bytes: a run starting at quad 10 begins at byte
        // 240.
        glDrawElements(GL_TRIANGLES, GLsizei(run.count * 6), GL_UNSIGNED_INT,
                       (void*)(run.first * 6 * sizeof(uint32_t)));
    }
    everywhere();
    glDisable(GL_BLEND);
    glEnable(GL_DEPTH_TEST);
}
