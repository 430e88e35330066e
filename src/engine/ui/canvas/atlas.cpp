/*
 * Packs letter masks on shelves, from left to right and then downwards, each drawn once and
 * afterwards found by its key. `takeFreshRows` reports the rows written since the last call.
 * `tidy` empties everything when the picture is nearly full, so references to cells end there.
 */
#include "engine/ui/canvas/atlas.h"
#include <algorithm>

const Atlas::Cell& Atlas::cell(Glyph glyph, int pixels, int outline) {
    // The outline takes the lowest 8 bits and the pixels the 24 above, so an outline has to stay
    // below 256.
    uint64_t key = uint64_t(glyph.face) << 48 | uint64_t(glyph.index) << 32 | pixels << 8 | outline;
    auto [known, fresh] = cells.try_emplace(key);
    if (fresh) known->second = pack(fonts::mask(glyph, pixels, outline));
    return known->second;
}

Atlas::Cell Atlas::pack(const GlyphMask& mask) {
    glm::ivec2 room = mask.size + 2;  // an empty pixel all round keeps neighbours apart when a letter is scaled
    if (next.x + room.x > side) next = {0, bottom};
    if (mask.cover.empty() || room.x > side) return {};
    if (next.y + room.y > side) {
        bottom = side;  // the letter is missing for one frame, then `tidy` makes room
        cover.resize(size_t(side) * side);
        return {};
    }
    Cell cell{next + 1, mask.size, mask.from};
    // The whole shelf counts as fresh again, as a letter may join older ones in rows already
    // taken.
    firstFresh = std::min(firstFresh, next.y);
    bottom = std::max(bottom, next.y + room.y);
    next.x += room.x;
    cover.resize(size_t(bottom) * side);
    for (int y = 0; y < mask.size.y; ++y)
        std::copy_n(&mask.cover[y * mask.size.x], mask.size.x, &cover[size_t(cell.at.y + y) * side + cell.at.x]);
    return cell;
}

void Atlas::tidy() {
    if (bottom < side * 7 / 8) return;
    unsigned before = restarts;
    *this = {};
    restarts = before + 1;
}

Atlas::Rows Atlas::takeFreshRows() {
    Rows rows{firstFresh, bottom - firstFresh, cover.data() + size_t(firstFresh) * side};
    firstFresh = bottom;
    return rows;
}
