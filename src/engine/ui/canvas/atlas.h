#pragma once
#include "engine/ui/canvas/fonts.h"
#include <unordered_map>

/// The masks of all letters in use, packed into one square picture of one byte a pixel.
class Atlas {
public:
    static constexpr int side = 2048;
    struct Cell {
        glm::ivec2 at{0}, size{0};
        glm::ivec2 from{0};  ///< from the pen to the upper left corner
    };
    struct Rows {
        int first, count;
        const uint8_t* cover;
    };

    const Cell& cell(Glyph glyph, int pixels, int outline);  ///< drawn when first asked for
    void tidy();                                             ///< between frames: starts afresh when nearly full
    Rows takeFreshRows();                                    ///< what has been drawn since the last call
    unsigned generation() const { return restarts; }

private:
    Cell pack(const GlyphMask& mask);

    std::unordered_map<uint64_t, Cell> cells;
    std::vector<uint8_t> cover;  // grows row by row
    glm::ivec2 next{0};
    int bottom = 0, firstFresh = 0;
    unsigned restarts = 0;
};
