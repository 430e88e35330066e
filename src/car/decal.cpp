#include "car/decal.h"
#include "engine/core/log.h"
#include "engine/data/files.h"
#include "engine/space/pose.h"
#include <glm/gtc/matrix_transform.hpp>

COMPONENT(CarDecal);
COMPONENT(GameDecalOffset);

void CarDecal::stickOn(CarModel& car, const Model& zones) const {
    const ModelNode* box = zones.find("decal_" + zone);
    if (!zone.empty() && !box) return;
    std::string bytes;
    auto image = resources().read(picture + ".png", bytes) ? Picture::fromPng(bytes) : std::nullopt;
    if (!image) return logs::warning("decal " + node().path() + ": no picture " + picture);
    if (vec4(ink) != vec4(1))
        for (glm::u8vec4& pixel : image->pixels) pixel = vec4(pixel) * vec4(ink);
    if (box) stickInZone(car.paint(), *image, *box);
    else stickAtRay(car, *image);
}

/// The scale of a zone's node is half its size.
void CarDecal::stickInZone(CarPaint& paint, const Picture& image, const ModelNode& box) const {
    vec3 middle = box.at + node().position, half = box.scale;
    auto stick = [&](vec3 right, vec3 up, vec3 depth, vec3 place, PanelFacing facing) {
        paint.stickDecal(image, mat4(vec4(right, 0), vec4(up, 0), vec4(depth, 0), vec4(place, 1)), facing);
    };
    if (zone != "side") {
        if (keepsShape) {
            float size = std::min(half.x, half.z * 0.9f);
            half.x = half.z = zone == "bonnet" ? size : -size;  // turned about: roof and boot are seen from behind
        }
        return stick({-half.x, 0, 0}, {0, 0, -half.z}, {0, half.y, 0}, middle, PanelFacing::up);
    }
    for (float side : {-1.f, 1.f})
        stick({0, 0, lettered ? half.z * side : half.z}, {0, half.y, 0}, {half.x / 2, 0, 0},
              middle + vec3(half.x * side, 0, 0), PanelFacing::aside);
}

void CarDecal::stickAtRay(CarModel& car, const Picture& image) const {
    constexpr float reach = 10, halfDepth = 0.35f;
    auto hit = car.cast({worldPosition(&node()), forwardOf(&node())}, reach);
    if (!hit) return;
    quat turn = glm::inverse(worldTurn(&car.node())) * worldTurn(&node()) * turnOf({0, 0, angle});
    vec3 halfSize(radius, radius * float(image.height) / float(image.width), halfDepth);
    car.paint().stickDecal(image, glm::scale(glm::translate(mat4(1), hit->rest) * glm::mat4_cast(turn), halfSize));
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
