/*
 * Draws the specks of the particles found from its node, each as a tinted picture in a pose turned
 * from the layer's own. Sprites are looked up by picture name and kept.
 */
#include "engine/space/particle_layer.h"
#include "engine/space/drawn_pictures.h"
#include "engine/space/particles.h"

COMPONENT(ParticleLayer);

void ParticleLayer::paint(Canvas& canvas, const Ground&) {
    const Canvas::Pose own = canvas.pose;
    for (auto& particles : node().findAll<Particles>()) {
        for (const Particles::Speck& speck : particles->specks()) {
            vec2 size = speck.size, way = vec2(speck.velocity) * particles->stretch;
            // A stretched speck points along its way: (0, 1) gives 0, (1, 0) gives -90 degrees.
            // Without a way it keeps its own angle.
            float angle = way == vec2(0) ? speck.angle : std::atan2(-way.x, way.y);
            size.y += glm::length(way);
            canvas.pose = own.turned(extent / 2.f + vec2(speck.position.x, -speck.position.y), -glm::degrees(angle));
            canvas.pose.tint = own.tint * speck.colour;
            canvas.picture({-size / 2.f, size}, spriteOf(particles->picture), {}, {}, {}, {});
        }
    }
    canvas.pose = own;
}

const std::shared_ptr<Sprite>& ParticleLayer::spriteOf(const std::string& picture) {
    auto& sprite = held[picture];
    if (sprite) return sprite;
    auto drawn = drawnPicture(picture);
    return sprite = drawn ? std::make_shared<Sprite>(std::move(*drawn)) : sprites::get(picture);
}
