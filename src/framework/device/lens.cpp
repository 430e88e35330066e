/*
 * Scales the tangent of half the angle by `GameConfig::ScreenRatio`; a ratio of 1 changes nothing.
 */
#include "framework/device/lens.h"
#include "core/game_config.h"
#include <cmath>
#include <glm/trigonometric.hpp>

float fovForWidth(float fovAsDesigned) {
    return glm::degrees(2 * std::atan(std::tan(glm::radians(fovAsDesigned / 2)) * GameConfig::ScreenRatio));
}
