#pragma once
#include <glm/gtc/type_precision.hpp>
#include <optional>
#include <string>
#include <vector>

/// Pixels in memory: red, green, blue and cover, the top row first.
struct Picture {
    int width = 0, height = 0;
    std::vector<glm::u8vec4> pixels;

    static std::optional<Picture> fromPng(const std::string& bytes);   ///< none when the bytes are no picture
    static std::optional<Picture> fromJpeg(const std::string& bytes);  ///< the same
    std::string toPng() const;
};
