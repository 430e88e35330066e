#pragma once
#include <glm/glm.hpp>
#include <string>

/// The colour of a thing in space, as the display shows it, and its cover; each from 0 to 1.
struct Tint : glm::vec4 {
    Tint(glm::vec4 value = glm::vec4(1)) : glm::vec4(value) {}
    Tint(glm::vec3 colour, float cover = 1) : glm::vec4(colour, cover) {}
    Tint(uint32_t rgb, float cover = 1) : Tint(glm::vec3(rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255) / 255.f, cover) {}
};
bool fromText(const std::string& text, Tint& value);  ///< as in the interface: "gold", "#FFC933", "#FFC933/50"

/// How something is laid over what lies behind it.
enum class Blend { solid, cover, add };
bool fromText(const std::string& text, Blend& value);
