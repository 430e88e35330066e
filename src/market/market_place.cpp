#include "market/market_place.h"
#include <cmath>
#include <glm/trigonometric.hpp>

Ref<Node> createMarketPlace(int turn, Node* parent) {
    constexpr int environments = 3;
    return createTemplate(formatText("_CarMarket/CarMarket_{0:D2}", turn % environments + 1), parent);
}

float fovForWidth(float degrees) {
    constexpr float usualTallness = 1366.f / 768;
    float tallness = std::max(ui::screen().size.y / ui::screen().size.x, usualTallness);
    return 2 * glm::degrees(std::atan(std::tan(glm::radians(degrees / 2)) * tallness));
}
