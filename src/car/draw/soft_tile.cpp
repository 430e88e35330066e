/*
 * Reads the paint picture for close views: which layers lie on the body, which tiles hold
 * anything, and how a tile looks when blurred. The functions share no state and leave the paint as
 * it is. In `softTile`, x and y are the pixel at the tile's corner, not a count of tiles.
 */
#include "car/draw/soft_tile.h"
#include <algorithm>
#include <utility>

using glm::u16vec4;

bool showsOutlines(const CarPaint& paint) {
    auto lies = [&](PaintLayer layer) { return paint.covered(layer, CarSurface::body) > 0; };
    return (lies(PaintLayer::rust) || lies(PaintLayer::scratch)) && !lies(PaintLayer::dirt) && !lies(PaintLayer::foam);
}

std::array<glm::u8vec4, CarPaint::tile * CarPaint::tile> softTile(const CarPaint& paint, int x, int y) {
    constexpr int side = CarPaint::tile;
    // Weights of 1, 4, 1 each way add up to 36; the largest sum, 255 * 36 + 18 = 9198, fits in 16
    // bits.
    constexpr uint16_t middle = 4, sum = 36;
    std::array<glm::u8vec4, side * side> soft;
    for (int row = 0; row < side; row++) {
        auto rowBeside = [&](int off) {
            return &paint.pixels()[size_t(std::clamp(y + row + off, 0, paint.height - 1) * paint.width)];
        };
        const glm::u8vec4 *above = rowBeside(-1), *here = rowBeside(0), *below = rowBeside(1);
        auto column = [&](int at) {
            at = std::clamp(at, 0, paint.width - 1);
            return u16vec4(above[at]) + u16vec4(here[at]) * middle + u16vec4(below[at]);
        };
        u16vec4 left = column(x - 1), centre = column(x);
        for (int i = 0; i < side; i++) {
            const u16vec4 right = column(x + i + 1);
            soft[size_t(row * side + i)] = (left + centre * middle + right + uint16_t(sum / 2)) / sum;
            // The columns move one on, so each pixel needs only one new column sum.
            left = std::exchange(centre, right);
        }
    }
    return soft;
}

std::vector<bool> usedTiles(const CarPaint& paint) {
    constexpr int side = CarPaint::tile;
    const int columns = paint.width / side;
    std::vector<bool> used(size_t(columns * (paint.height / side)));
    for (size_t pixel = 0; pixel < paint.pixels().size(); pixel++)
        if (paint.pixels()[pixel].a) {
            const int x = int(pixel) % paint.width, y = int(pixel) / paint.width;
            used[size_t(y / side * columns + x / side)] = true;
        }
    return used;
}
