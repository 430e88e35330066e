/*
 * Turns the settings of a decal into stickers, each a picture with a matrix that lays it on the
 * car. stickersFor takes the places from inZone, which measures a box node of the parts model, or
 * from atRay, which casts along the decal's node, and then gives every sticker the same picture
 * and ink. UpdateOffset changes the settings themselves, so it has to run before the stickers are
 * made.
 */
#include "car/decal.h"
#include "engine/core/log.h"
#include "engine/data/files.h"
#include "engine/space/pose.h"
#include <glm/gtc/matrix_transform.hpp>

COMPONENT(CarDecal);
COMPONENT(GameDecalOffset);

std::vector<Sticker> CarDecal::stickersFor(const CarModel& car, const Model& zones) const {
    const ModelNode* box = zones.find("decal_" + zone);
    // A zone that is named but not found gives nothing; it does not fall back to the ray.
    if (!zone.empty() && !box) return {};
    std::string png;
    if (!resources().read(picture + ".png", png)) {
        logs::warning("decal " + node().path() + ": no picture " + picture);
        return {};
    }
    std::vector<Sticker> stickers = box ? inZone(*box) : atRay(car);
    for (Sticker& sticker : stickers) {
        sticker.name = picture;
        sticker.png = png;
        sticker.ink = ink;
    }
    return stickers;
}

/// The scale of a zone's node is half its size.
std::vector<Sticker> CarDecal::inZone(const ModelNode& box) const {
    vec3 middle = box.at + node().position, half = box.scale;
    auto sticker = [](vec3 right, vec3 up, vec3 depth, vec3 place, PanelFacing facing) {
        return Sticker{.toCar = {vec4(right, 0), vec4(up, 0), vec4(depth, 0), vec4(place, 1)}, .facing = facing};
    };
    if (zone != "side") {
        if (keepsShape) {
            // Half sizes of 0.6 and 0.5 give min(0.6, 0.45) = 0.45 both ways. Negating both turns
            // the picture by half a circle without mirroring it.
            float size = std::min(half.x, half.z * 0.9f);
            half.x = half.z = zone == "bonnet" ? size : -size;  // turned about: roof and boot are seen from behind
        }
        return {sticker({-half.x, 0, 0}, {0, 0, -half.z}, {0, half.y, 0}, middle, PanelFacing::up)};
    }
    // Laid on from a little above, or all that crosses the shoulder of a fender would be drawn out along it.
    constexpr float slant = 0.5f;
    std::vector<Sticker> flanks;
    // The picture's right points to +z on both flanks, which mirrors it on one of them; for
    // lettering the direction is flipped on the -1 side.
    for (float side : {-1.f, 1.f})
        flanks.push_back(sticker({0, 0, lettered ? half.z * side : half.z}, {0, half.y, 0},
                                 vec3(side, slant, 0) * (half.x / 2), middle + vec3(half.x * side, 0, 0),
                                 PanelFacing::aside));
    return flanks;
}

std::vector<Sticker> CarDecal::atRay(const CarModel& car) const {
    constexpr float reach = 10, halfDepth = 0.35f;
    auto hit = car.cast({worldPosition(&node()), forwardOf(&node())}, reach);
    if (!hit) return {};
    // The car's own turn is taken out, so the sticker stays right however the car stands in the
    // world.
    quat turn = glm::inverse(worldTurn(&car.node())) * worldTurn(&node()) * turnOf({0, 0, angle});
    mat4 toCar = glm::scale(glm::translate(mat4(1), hit->rest) * glm::mat4_cast(turn), {radius, radius, halfDepth});
    return {{.toCar = toCar, .asHighAsPictured = true}};
}

void GameDecalOffset::UpdateOffset() {
    bool first = true;
    for (CarDecal* decal : node().findAll<CarDecal>()) {
        decal->node().position += PosOffset;
        if (decal->node().name.find("_Top_") == std::string::npos) decal->angle += first ? EulrOffset : -EulrOffset;
        decal->radius += ScaleOffset;
        first = false;
    }
}
