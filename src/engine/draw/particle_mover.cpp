/*
 * Draws the particles of a source as quads that face the camera. update copies the specks and asks
 * for a redraw only when their look may have changed; extent and drawClear then work from that
 * copy. Positions are used as world positions, so the mover's own place stays the identity. The
 * mesh is filled anew in each drawClear, because the quads depend on the shot's view.
 */
#include "engine/core/world.h"
#include "engine/draw/mover.h"
#include "engine/draw/pictures.h"
#include "engine/space/particles.h"

namespace {

struct ParticleVertex {
    vec3 position;
    vec2 uv;
    glm::u8vec4 colour;
};

/// All particles of a source in one draw. It works in the world's frame.
class ParticleMover : public Mover {
public:
    explicit ParticleMover(Particles& particles) : particles(particles) {}

    void update() override {
        // Scenery::addThing compares place before and after update, so a source that is carried
        // along does not count as moved. What it does to the specks is found out below.
        const mat4 toWorld = std::exchange(place, mat4(1));
        if (particles.overInterface()) return;
        const size_t before = specks.size();
        specks = particles.specks();
        bool timePassed = std::exchange(time, world().clocks.game) != world().clocks.game;
        // The exchange stands before the &&, so that source stays current even while the particles
        // are not local.
        bool carried = std::exchange(source, toWorld) != toWorld && particles.local;
        // A source that was and stays empty costs no redraw, but losing the last speck does, to
        // wipe it off.
        if (specks.size() != before || (before && (timePassed || carried))) touch();
        if (std::exchange(picture, particles.picture) != particles.picture || !texture) texture = textureOf(picture);
    }

    Extent extent() const override {
        Bounds all;
        for (const Particles::Speck& speck : specks) {
            // 0.71 is just over half the diagonal of a unit square, so a square speck fits at any
            // angle. Stretching moves each end by half of velocity * stretch.
            vec3 reach = 0.71f * speck.size.y + glm::abs(speck.velocity) * particles.stretch / 2.f;
            all.add(Bounds{speck.position - reach, speck.position + reach});
        }
        return {.all = all, .solid = false};
    }

    bool reflected() const override { return false; }

    void drawClear(const Shot& shot) const override {
        std::vector<ParticleVertex> vertices;
        std::vector<uint32_t> indices;
        for (const Particles::Speck& speck : specks) {
            auto first = uint32_t(vertices.size());
            auto [right, up] = sidesOf(speck, shot.view);
            // Adding 0.5 makes the cut to bytes round: 0.5 gives 128, and 1 gives 255.5, which is
            // still cut to 255.
            glm::u8vec4 colour = glm::clamp(speck.colour, 0.f, 1.f) * 255.f + 0.5f;
            for (vec2 uv : {vec2(0, 0), vec2(1, 0), vec2(0, 1), vec2(1, 1)})
                vertices.push_back({speck.position + right * (uv.x - 0.5f) + up * (0.5f - uv.y), uv, colour});
            // The corners come as top left, top right, bottom left, bottom right; both triangles
            // share the edge between the second and third.
            indices.insert(indices.end(), {first, first + 2, first + 1, first + 1, first + 2, first + 3});
        }
        mesh.make(vertices.data(), vertices.size() * sizeof(ParticleVertex), sizeof(ParticleVertex),
                  {{3, GL_FLOAT, false}, {2, GL_FLOAT, false}, {4, GL_UNSIGNED_BYTE, true}}, indices, true);
        Program& program = Program::shared("particle", "particle");
        program.use();
        program.set("uToScreen", shot.toScreen);
        texture->bind(0);
        glDisable(GL_CULL_FACE);
        useBlend(particles.blend == Blend::add ? Blend::add : Blend::cover);
        mesh.draw(0, uint32_t(indices.size()));
    }

private:
    /// Its width and height as ways in the world, both across the camera's look.
    std::pair<vec3, vec3> sidesOf(const Particles::Speck& speck, const View& view) const {
        // With a size above 0 one look serves all specks; otherwise each is seen along its own
        // line from the eye.
        const vec3 look = view.size > 0 ? view.turn * vec3(0, 0, 1) : speck.position - view.eye;
        const vec3 across = glm::cross(speck.velocity, look);
        // A speck that rests or flies straight along the look has no direction on the screen, and
        // normalising would divide by nearly 0. It is turned by its angle instead.
        if (particles.stretch > 0 && glm::dot(across, across) > 1e-8f) {
            vec3 right = glm::normalize(across), up = glm::normalize(glm::cross(look, right));
            return {right * speck.size.x, up * speck.size.y + speck.velocity * particles.stretch};
        }
        const float cosine = std::cos(speck.angle), sine = std::sin(speck.angle);
        return {view.turn * vec3(cosine, sine, 0) * speck.size.x, view.turn * vec3(-sine, cosine, 0) * speck.size.y};
    }

    Particles& particles;
    std::vector<Particles::Speck> specks;
    double time = 0;
    mat4 source{1};
    std::string picture;
    std::shared_ptr<const Texture> texture;
    mutable Mesh mesh;
};

DRAWN_BY(Particles, ParticleMover);

}
