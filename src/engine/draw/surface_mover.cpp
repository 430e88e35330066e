/*
 * Draws the part of a model that a surface names, one piece per mesh. On each update the surface
 * is compared with the copies kept from the last one: a new look just touches the mover, while
 * another part, picture or set of shape weights loads the pieces anew. Blend, picture, opacity and
 * draw order then sort each piece into one of four passes, and the draw methods hand their pass to
 * the same loop.
 */
#include "engine/core/world.h"
#include "engine/draw/mover.h"
#include "engine/draw/pictures.h"
#include "engine/draw/sieve.h"
#include "engine/space/prop.h"
#include <algorithm>

namespace {

constexpr float bakedRange = 1.6f;  // what the brightest vertex colour of a baked model stands for

struct SurfaceVertex {
    vec3 position, normal;
    vec2 uv;
    glm::u8vec4 colour;  // as the display shows it
};

glm::u8vec4 displayColour(const Model& model, const ModelMesh& mesh, size_t vertex) {
    if (model.baked()) return mesh.colour[vertex];
    vec4 linear = glm::clamp(vec4(mesh.colour[vertex]) / 255.f * mesh.material.colour, 0.f, 1.f);
    // Brightness goes from linear to display values, while alpha stays linear; the half rounds
    // when the bytes cut off the fraction. A linear 0.5 becomes 0.73 and then the byte 186.
    return vec4(glm::pow(vec3(linear), vec3(1 / 2.2f)), linear.a) * 255.f + 0.5f;
}

/// A mesh on the graphics card, bent by its shape keys.
struct Upload {
    Upload(const Model& model, const ModelMesh& from, const std::vector<float>& weights) {
        std::vector<SurfaceVertex> vertices;
        for (size_t i = 0; i < from.pos.size(); ++i) {
            vec3 position = from.pos[i], normal = from.nor.empty() ? vec3(0, 1, 0) : from.nor[i];
            // Keys without a weight stay unbent, and surplus weights are ignored.
            for (size_t key = 0; key < std::min(weights.size(), from.shapes.size()); ++key) {
                position += from.shapes[key].pos[i] * weights[key];
                normal += from.shapes[key].nor[i] * weights[key];
            }
            vertices.push_back({position, normal, from.uv[i], displayColour(model, from, i)});
            bounds.add(position);
        }
        mesh.make(vertices.data(), vertices.size() * sizeof(SurfaceVertex), sizeof(SurfaceVertex),
                  {{3, GL_FLOAT, false}, {3, GL_FLOAT, false}, {2, GL_FLOAT, false}, {4, GL_UNSIGNED_BYTE, true}},
                  from.index);
    }
    Mesh mesh;
    Bounds bounds;
};

/// Surfaces of one mesh share it, unless it has shape keys. Whoever holds an upload holds its model too.
std::shared_ptr<const Upload> uploadOf(const Model& model, const ModelMesh& mesh, const std::vector<float>& weights) {
    // An upload with shape keys carries the weights of one surface, so it is never put into the
    // map.
    if (!mesh.shapes.empty()) return std::make_shared<Upload>(model, mesh, weights);
    // Weak, so that the last piece that lets go frees the upload.
    static std::map<const ModelMesh*, std::weak_ptr<const Upload>> held;
    std::erase_if(held, [](auto& entry) { return entry.second.expired(); });
    auto upload = held[&mesh].lock();
    if (!upload) held[&mesh] = upload = std::make_shared<Upload>(model, mesh, weights);
    return upload;
}

class SurfaceMover : public Mover {
public:
    explicit SurfaceMover(Surface& surface) : surface(surface) {}

    void update() override {
        // Wraps into 0 to 1 in double precision, so a long game does not coarsen the picture's
        // place: a flow of 0.3 after 10.5 s is 3.15, and 0.15 remains.
        vec2 flowed = glm::fract(glm::dvec2(surface.pictureFlow) * world().clocks.game);
        Looks now{surface.shownColour(), surface.highlight, vec4(surface.pictureRepeat, surface.pictureOffset + flowed),
                  surface.blend,         surface.onTop,     surface.facesCamera};
        if (std::exchange(looks, now) != now) touch();
        if (part != surface.part || shapes != surface.shapes || picture != surface.picture) load();
    }

    Extent extent() const override {
        Extent extent{.solid = false, .onTop = looks.onTop};
        if (looks.colour.a <= 0) return extent;
        for (const Piece& piece : pieces) {
            extent.all.add(reachOf(piece));
            if (passOf(piece) == Pass::clear) extent.clear.add(reachOf(piece));
            // The floor pass counts as solid too, though its pieces are blended.
            extent.solid |= passOf(piece) == Pass::solid || passOf(piece) == Pass::floor;
        }
        return extent;
    }

    bool reflected() const override {
        return model && !model->baked() && !looks.onTop &&
               std::any_of(pieces.begin(), pieces.end(), [&](auto& piece) { return blendOf(piece) == Blend::solid; });
    }

    void draw(const Shot& shot) const override { drawPass(shot, Pass::solid); }
    void drawShadow(const Shot& shot) const override { drawPass(shot, Pass::floor); }
    void drawClear(const Shot& shot) const override { drawPass(shot, Pass::clear); }
    void drawOnTop(const Shot& shot) const override { drawPass(shot, Pass::onTop); }

private:
    struct Looks {
        vec4 colour, highlight, pictureFrame;
        Blend blend;
        bool onTop, facesCamera;
        bool operator==(const Looks&) const = default;
    };
    // `from` points into the model, so pieces must not outlive the `model` that the mover holds.
    struct Piece {
        const ModelMesh* from;
        std::shared_ptr<const Upload> upload;
        std::shared_ptr<const Texture> texture;
    };
    enum class Pass { solid, floor, clear, onTop };

    void load() {
        std::vector<Piece> loaded;
        for (int i = 0; surface.part && i < surface.part->meshCount; ++i) {
            const ModelMesh& mesh = surface.model->meshes[surface.part->mesh + i];
            const std::string& path = surface.picture.empty() ? mesh.material.picture : surface.picture;
            // The surface's own picture goes before the material's; the lightmap serves a baked
            // model that has neither.
            auto texture = !path.empty()            ? textureOf(path)
                           : surface.model->baked() ? lightmapOf(surface.model->lightmap)
                                                    : nullptr;
            loaded.push_back({&mesh, uploadOf(*surface.model, mesh, surface.shapes), texture});
        }
        // The old pieces stay until the new ones are complete, so uploads both use are found in
        // the map and not made again. They go before the old model does, because they point into
        // it.
        pieces = std::move(loaded);
        model = surface.model;
        part = surface.part;
        shapes = surface.shapes;
        picture = surface.picture;
        touch();
    }

    /// As far as the material tells; a picture that the template gives may have holes.
    Blend ownBlendOf(const Piece& piece) const {
        // A blend set on the surface overrides the material, unless it is solid, which counts as
        // unset.
        if (looks.blend != Blend::solid) return looks.blend;
        Blend material = piece.from->material.blend;
        return material == Blend::solid && !picture.empty() ? Blend::cover : material;
    }

    Blend blendOf(const Piece& piece) const {
        // Fading needs blending even for solid pieces; drawPass still writes their depth by
        // ownBlendOf.
        Blend own = ownBlendOf(piece);
        return own == Blend::solid && looks.colour.a < 1 ? Blend::cover : own;
    }

    // The order of tests matters: on top wins over all, and a draw order below zero moves just the
    // blended pieces to the floor.
    Pass passOf(const Piece& piece) const {
        if (looks.onTop) return Pass::onTop;
        if (blendOf(piece) == Blend::solid) return Pass::solid;
        return surface.drawOrder < 0 ? Pass::floor : Pass::clear;
    }

    Bounds reachOf(const Piece& piece) const {
        const Bounds& own = piece.upload->bounds;
        if (!looks.facesCamera || own.empty()) return own;
        vec3 scale = glm::max(scaleOfPlace(), 1e-6f);
        // A surface that turns with the camera may point anywhere, so its box has to hold the
        // whole sphere around its origin. The radius is measured in scaled units and divided back:
        // a box of ±(3, 4, 0) at scale 1 reaches 5 along each axis.
        vec3 reach = glm::length(glm::max(-own.low, own.high) * scale) / scale;
        return {-reach, reach};
    }

    vec3 scaleOfPlace() const { return {glm::length(place[0]), glm::length(place[1]), glm::length(place[2])}; }

    mat4 placeIn(const Shot& shot) const {
        if (!looks.facesCamera) return place;
        mat4 facing = glm::mat4_cast(shot.view.turn);
        for (int axis = 0; axis < 3; ++axis) facing[axis] *= scaleOfPlace()[axis];
        facing[3] = place[3];
        return facing;
    }

    void drawPass(const Shot& shot, Pass pass) const {
        for (const Piece& piece : pieces) {
            if (passOf(piece) != pass) continue;
            useBlend(blendOf(piece));
            glDepthMask(ownBlendOf(piece) == Blend::solid);  // a solid thing that fades must not show its insides
            (piece.from->material.twoSided ? glDisable : glEnable)(GL_CULL_FACE);
            useProgram(shot, piece);
            drawTriangles(shot, piece);
        }
    }

    void drawTriangles(const Shot& shot, const Piece& piece) const {
        constexpr size_t fewIndices = 900;
        const ModelMesh& from = *piece.from;
        // Without a graphics card, long index lists go through the sieve first, and what passes is
        // drawn. Its input is the unbent positions, which would be wrong for a mesh with shape
        // keys.
        if (!sieves || from.index.size() <= fewIndices || from.material.twoSided || !from.shapes.empty())
            return piece.upload->mesh.draw(0, uint32_t(from.index.size()));
        Sieve sieve(shot, placeIn(shot));
        sieve.add(from.pos, 0, from.index);
        piece.upload->mesh.draw(sieve.passed());
    }

    void useProgram(const Shot& shot, const Piece& piece) const {
        const Material& material = piece.from->material;
        const bool lit = !model->baked() && !material.shines;
        const mat4 toWorld = placeIn(shot);
        Program& program = Program::shared(
            "surface", "surface", std::string(lit ? "#define LIT\n" : "") + (piece.texture ? "#define PICTURE\n" : ""));
        program.use();
        shot.faceFront(toWorld);
        program.set("uToScreen", shot.toScreen * toWorld);
        program.set("uColour", looks.colour * vec4(vec3(model->baked() ? bakedRange : 1), 1));
        program.set("uHighlight", looks.highlight);
        if (lit) {
            shot.light.apply(program);
            program.set("uPlace", toWorld);
            program.set("uEye", shot.view.eye);
            program.set("uGloss", material.gloss);
        }
        if (!piece.texture) return;
        piece.texture->bind(0);
        program.set("uPictureFrame", looks.pictureFrame);
        if (model->baked()) return;
        // Wrapping belongs to the texture, which surfaces may share, so it is set on each draw. A
        // picture shown once, unmoved, is clamped, so that filtering does not bring in the
        // opposite edge.
        GLint wrap = looks.pictureFrame == vec4(1, 1, 0, 0) ? GL_CLAMP_TO_EDGE : GL_REPEAT;
        for (GLenum along : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, along, wrap);
    }

    Surface& surface;
    const bool sieves = !hasGraphicsCard();
    Looks looks{};
    std::shared_ptr<const Model> model;
    const ModelNode* part = nullptr;
    std::vector<float> shapes;
    std::string picture;
    std::vector<Piece> pieces;
};

DRAWN_BY(Surface, SurfaceMover);

}
