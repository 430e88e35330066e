#pragma once
#include <cstdint>
#include <glm/vec2.hpp>
#include <string>
#include <vector>

enum class Font : uint8_t { Display, Text, Icons };

/// The form of one character, whatever its size.
struct Glyph {
    static constexpr uint8_t noFace = 255;  ///< nothing to draw
    uint8_t face = noFace;
    uint16_t index = 0;
    float advance = 0;  ///< of the pen, in ems, with the kerning towards the next character
};

/// How much of each pixel a glyph covers.
struct GlyphMask {
    glm::ivec2 size{0};
    glm::ivec2 from{0};  ///< from the pen to the upper left corner, y down
    std::vector<uint8_t> cover;
};

/// The files of res/fonts. They need no window, so a test measures a text exactly as the player sees it.
namespace fonts {
/// One glyph for each character. What the font lacks comes from the East Asian one.
std::vector<Glyph> shape(std::u32string_view characters, Font font);
bool has(char32_t character, Font font);
GlyphMask mask(Glyph glyph, int pixels, int outline);  ///< `outline`: grown by so many pixels
/// "ja", "ko" and "tw" write many signs differently; all other languages get the forms of "zh".
void setLanguage(const std::string& language);
void forgetAll();
}
