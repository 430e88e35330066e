/*
 * Gathers the baked parts of a `Place` into one mesh, cut into pieces by kind, part and cell, and
 * draws the pieces that are kept and in view. `update` comes before the draw methods: it settles
 * the pose, the haze and which parts are kept, and they only read these. Vertices stay in the
 * place's own frame, so each matrix for the screen takes in `pose`. A place without baked parts
 * has no pieces, and its draw methods put nothing on the screen.
 */
#include "engine/draw/baked_place.h"
#include "engine/draw/pictures.h"
#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

namespace {
// The attribute list at the end of `cutIntoPieces` describes these fields in this order; change
// both together.
struct BakedVertex {
    vec3 position;
    glm::u16vec2 uv;  // in the light map
    glm::u8vec4 colour;
};
constexpr const char *plain = "", *reflecting = "#define FLOOR\n", *hazy = "#define HAZE\n", *sky = "#define SKY\n";
}

BakedPlace::BakedPlace(Place& from) : place(&from) {
    const Model& model = from.file();
    // `kept` starts as true, because the first `update` calls `lookAround` before it has worked
    // out the flags.
    for (Visible* visible : Visible::all())
        if (auto* surface = dynamic_cast<Surface*>(visible); surface && surface->prop == &from && model.baked())
            parts.push_back({surface, model.matrixOf(*surface->part), false, true});
    if (parts.empty()) {  // a stand-in, or a plain model: movers draw all of it
        light = Lighting::softStudio();
        return;
    }
    hasFloor = model.find("Floor");
    lightmap = lightmapOf(model.lightmap);
    cutIntoPieces();
    light = {model.probe.value_or(Probe{}), Texture(), !hasFloor};
}

// The name decides before the shape does. Other triangles are `small` if they lie wholly below 1
// cm or measure under 0.02: legs of 0.1 and 0.3 m give 0.015, so small; 0.3 and 0.3 give 0.045, so
// large.
BakedPlace::Kind BakedPlace::kindOf(const std::string& part, vec3 a, vec3 b, vec3 c) {
    constexpr float smallArea = 0.02f;  // square metres
    if (part == "Floor" || part == "Top") return Kind::floor;
    if (part == "Sky") return Kind::sky;
    if (part == "Glow") return Kind::glow;
    bool sunken = std::max({a.y, b.y, c.y}) < 0.01f;  // its image would lie on top of the floor
    return sunken || glm::length(glm::cross(b - a, c - a)) / 2 < smallArea ? Kind::small : Kind::large;
}

/// Triangles that stand together become one piece, so that what lies behind the camera is not even transformed.
void BakedPlace::cutIntoPieces() {
    const vec3 cellSize(2.4f, 3.5f, 2.4f);
    std::vector<BakedVertex> vertices;
    // The order of the key is the order in the mesh: kind first, then part, then cell. Thus pieces
    // that are drawn together are mostly neighbours, which `drawPieces` can join.
    std::map<std::tuple<Kind, int, int, int, int>, std::vector<uint32_t>> cells;
    for (int part = 0; part < int(parts.size()); ++part) {
        const ModelNode& node = *parts[part].surface->part;
        for (const ModelMesh& from : std::span(place->file().meshes).subspan(node.mesh, node.meshCount)) {
            auto start = uint32_t(vertices.size());
            // A `uv` from 0 to 1 becomes 0 to 65535, rounded by the added half; 1 gives 65535.5,
            // which is cut to 65535 and still fits.
            for (size_t i = 0; i < from.pos.size(); ++i)
                vertices.push_back(
                    {parts[part].home * vec4(from.pos[i], 1), from.uv[i] * 65535.f + 0.5f, from.colour[i]});
            for (size_t i = 0; i < from.index.size(); i += 3) {
                uint32_t corners[] = {start + from.index[i], start + from.index[i + 1], start + from.index[i + 2]};
                vec3 a = vertices[corners[0]].position, b = vertices[corners[1]].position,
                     c = vertices[corners[2]].position;
                // The middle of the triangle picks the cell: (3, 1, -1) gives (1, 0, -1). A
                // triangle may reach beyond its cell, so the bounds are taken from the corners
                // below.
                glm::ivec3 cell = glm::floor((a + b + c) / 3.f / cellSize);
                auto& list = cells[{kindOf(node.name, a, b, c), part, cell.x, cell.z, cell.y}];
                list.insert(list.end(), corners, corners + 3);
            }
        }
    }
    std::vector<uint32_t> indices;
    for (const auto& [cell, list] : cells) {
        Piece piece{std::get<0>(cell), std::get<1>(cell), {}, uint32_t(indices.size()), uint32_t(list.size())};
        for (uint32_t index : list) piece.bounds.add(vertices[index].position);
        pieces.push_back(piece);
        indices.insert(indices.end(), list.begin(), list.end());
    }
    mesh.make(vertices.data(), vertices.size() * sizeof(BakedVertex), sizeof(BakedVertex),
              {{3, GL_FLOAT, false}, {2, GL_UNSIGNED_SHORT, true}, {4, GL_UNSIGNED_BYTE, true}}, indices);
}

/// Six pictures from where a car stands, side by side in one target, so that a car mirrors the very lamp above it.
Texture BakedPlace::lookAround() const {
    constexpr int side = 192;
    // The faces go in pairs, plus before minus, for x, y and z; the sum for `face` below relies on
    // it.
    const vec3 stand(0, 0.8f, 0), faces[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
    Target strip;
    strip.make(6 * side, side, true);
    strip.clear({0.7f, 0.8f, 0.9f, 0});
    Shot{light}.beginSolid(mat4(1));
    glm::mat3 toFace[6];
    for (int face = 0; face < 6; ++face) {
        View view{stand, turnTowards(faces[face]), 90, 0, 0.05f, 60};
        toFace[face] = glm::mat3_cast(glm::conjugate(view.turn));
        glViewport(face * side, 0, side, side);
        Program& program = use("#define MARK_LAMPS\n", view.matrix(1));
        drawPieces(view.matrix(1), Kind::floor, Kind::large);
        program.set("uCover", 0.f);
        drawPieces(view.matrix(1), Kind::sky, Kind::sky);
    }
    auto pixels = strip.read();
    // The longest axis picks the face: (0.2, -0.9, 0.4) has axis 1 and points down, so face 3,
    // which is {0, -1, 0}.
    return Lighting::surroundingsFrom([&](vec3 direction) {
        vec3 reach = glm::abs(direction);
        int axis = reach.x > std::max(reach.y, reach.z) ? 0 : reach.y > reach.z ? 1 : 2;
        int face = 2 * axis + (direction[axis] < 0);
        vec3 seen = toFace[face] * direction;
        // Dividing by the depth gives -1 to 1 across a face of 90 degrees. The middle falls on
        // pixel 96; an edge at 1 would be 192, so it is clamped to 191.
        auto at = glm::clamp(glm::ivec2((vec2(seen.x, -seen.y) / seen.z + 1.f) * (side / 2.f)), 0, side - 1);
        return vec4(pixels[(at.y * 6 + face) * side + at.x]) / 255.f;
    });
}

bool BakedPlace::disturbed(const Part& part) const {
    const Surface& surface = *part.surface;
    if (surface.shownColour() != vec4(1) || surface.highlight.a > 0 || !surface.picture.empty()) return true;
    // Needs the `pose` of this picture, so that a part that merely travels with its place does not
    // count as moved. The tolerance lets rounding pass: a shift of 0.0005 is ignored, one of 0.002
    // is not.
    mat4 away = worldMatrix(&surface.node()) - pose * part.home;
    return glm::length(away[0]) + glm::length(away[1]) + glm::length(away[2]) + glm::length(away[3]) > 1e-3f;
}

bool BakedPlace::update() {
    if (!light.surroundings) light.surroundings = lookAround();  // as much work as all the rest of the place
    mat4 now = worldMatrix(&place->node());
    // Compared before the old values are overwritten below; `disturbed` then needs the new pose.
    bool changed = now != pose || light.haze != place->haze || reflected != reflects();
    pose = now;
    light.haze = place->haze;
    reflected = reflects();
    for (Part& part : parts) {
        // Once loose, a part stays loose. The test for a lost surface must come before
        // `disturbed`, which dereferences it.
        part.loose = part.loose || !part.surface || disturbed(part);
        bool kept = !part.loose && part.surface->enabled && part.surface->active();
        changed |= std::exchange(part.kept, kept) != kept;
    }
    return changed;
}

bool BakedPlace::keeps(const Surface& surface) const {
    return std::any_of(parts.begin(), parts.end(), [&](auto& part) { return part.kept && part.surface == &surface; });
}

// Into the place's frame, over the plane y = 0, and back to the world. With no pose, (1, 2, 3)
// goes to (1, -2, 3).
mat4 BakedPlace::mirror() const { return glm::scale(pose, vec3(1, -1, 1)) * glm::inverse(pose); }

Program& BakedPlace::use(const char* variant, const mat4& toScreen, float cover) const {
    Program& program = Program::shared("place", "place", variant);
    program.use();
    program.set("uToScreen", toScreen);
    program.set("uCover", cover);
    lightmap->bind(0);
    return program;
}

// Takes kinds from `from` to `to`, both included, in the order of the enum. `toScreen` serves only
// to leave out pieces beyond the view; the shader has its own from `use`. Kept pieces of 30
// indices at 0, 60 at 30 and 6 at 120 make two draws: 90 from 0, and 6 from 120. The count handed
// to the mesh can be 0.
void BakedPlace::drawPieces(const mat4& toScreen, Kind from, Kind to) const {
    uint32_t first = 0, count = 0;  // neighbours in the mesh go in one draw
    for (const Piece& piece : pieces) {
        if (piece.kind < from || piece.kind > to || !parts[piece.part].kept || !piece.bounds.inView(toScreen)) continue;
        if (first + count != piece.first) {
            mesh.draw(first, count);
            first = piece.first;
            count = 0;
        }
        count += piece.count;
    }
    mesh.draw(first, count);
}

void BakedPlace::draw(const Shot& shot) const {
    if (pieces.empty()) return;
    drawSolid(shot, 1);
    useBlend(Blend::add);
    drawGlow(shot);
}

void BakedPlace::drawAround(const Shot& shot) const {
    if (pieces.empty()) return;
    drawSolid(shot, 0);
    useBlend(Blend::add);
    // Follows `useBlend` so that these factors hold. Where a solid has left an alpha of 1 the glow
    // adds nothing, and the alpha itself stays as it is.
    glBlendFuncSeparate(GL_ONE_MINUS_DST_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
    drawGlow(shot);
}

void BakedPlace::drawSolid(const Shot& shot, float cover) const {
    const mat4 toScreen = shot.toScreen * pose;
    // In the place's frame, like the vertices that the shader compares it with.
    const vec3 eye = glm::inverse(pose) * vec4(shot.view.eye, 1);
    shot.beginSolid(pose);
    use(light.haze > 0 ? hazy : plain, toScreen, cover).set("uHaze", light.haze);
    // The crop goes into the choice of pieces only, not into the shader's matrix, so the picture
    // does not shift.
    drawPieces(shot.crop * toScreen, Kind::small, Kind::large);

    if (shot.floorShows) {
        Program& floor = use(reflecting, toScreen, cover);
        shot.floorShows->bind(1);
        floor.set("uMirror", 1);
        floor.set("uEye", eye);
        floor.set("uPixel", shot.pixelToPicture());
    }
    // Without a reflection the program from above, hazy or plain, is still in use and draws the
    // floor.
    drawPieces(shot.crop * toScreen, Kind::floor, Kind::floor);

    // In haze the sky travels with the eye over the ground, so that nobody comes nearer to it.
    const mat4 skyToScreen = light.haze > 0 ? glm::translate(toScreen, vec3(eye.x, 0, eye.z)) : toScreen;
    use(sky, skyToScreen, cover);
    drawPieces(shot.crop * skyToScreen, Kind::sky, Kind::sky);
}

// Sets no blending: `draw` and `drawAround` choose it just before.
void BakedPlace::drawGlow(const Shot& shot) const {
    use(plain, shot.toScreen * pose);
    drawPieces(shot.crop * shot.toScreen * pose, Kind::glow, Kind::glow);
}

void BakedPlace::drawReflected(const Shot& shot) const {
    shot.beginSolid(pose);
    use(plain, shot.toScreen * pose);
    drawPieces(shot.toScreen * pose, Kind::large, Kind::large);
}
