#include "car/decal.h"
#include "engine/core/log.h"
#include "engine/data/files.h"
#include "engine/space/pose.h"
#include <glm/gtc/matrix_transform.hpp>

COMPONENT(CarDecal);
COMPONENT(GameDecalOffset);

void CarDecal::stickOn(CarModel& car) const {
    constexpr float reach = 10, halfDepth = 0.35f;
    auto hit = car.cast({worldPosition(&node()), forwardOf(&node())}, reach);
    if (!hit) return;
    std::string bytes;
    auto image = resources().read(picture + ".png", bytes) ? Picture::fromPng(bytes) : std::nullopt;
    if (!image) return logs::warning("decal " + node().path() + ": no picture " + picture);
    quat turn = glm::inverse(worldTurn(&car.node())) * worldTurn(&node()) * turnOf({0, 0, angle});
    vec3 halfSize(radius, radius * float(image->height) / float(image->width), halfDepth);
    mat4 toCar = glm::scale(glm::translate(mat4(1), hit->rest) * glm::mat4_cast(turn), halfSize);
    car.paint().stickDecal(*image, glm::inverse(toCar));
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
