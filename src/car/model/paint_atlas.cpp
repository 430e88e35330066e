/*
 * Lists the pixels of a paint picture that the car's surfaces use, each with its position, normal
 * and surface on the car. Triangles are filled in picture space, section by section, and `owners`
 * leads from a pixel to its one entry in the list. Borders come last, so that they take only
 * pixels that no triangle has claimed.
 */
#include "car/model/paint_atlas.h"
#include "car/model/texel_rows.h"
#include <algorithm>

using glm::ivec2, glm::vec2, glm::vec3;

namespace {

class TexelMap {
public:
    // There is at most one texel for each pixel, so the reserved list never has to grow.
    explicit TexelMap(int width) : size(width, CarShape::paintHeight(width)), owners(size_t(size.x * size.y), nobody) {
        texels.reserve(owners.size());
    }

    void addSection(const CarShape& shape, const CarSection& section) {
        for (uint32_t i = section.firstIndex; i < section.firstIndex + section.indexCount; i += 3) {
            bool innerFaceOfWheel = isWheel(section.surface) && shape.vertices[shape.indices[i]].normal.x < 0;
            if (!innerFaceOfWheel) addTriangle(cornersOf(shape, section, i), section.surface);  // or they share texels
        }
    }

    /// Gives each free pixel beside a used one a copy of that neighbour.
    void addBorder() {
        uint32_t row = uint32_t(size.x), known = uint32_t(texels.size());
        for (uint32_t pixel = row + 1; pixel + row + 1 < owners.size(); pixel++) {
            if (owners[pixel] != nobody) continue;
            uint32_t neighbour =
                std::min({owners[pixel - 1], owners[pixel + 1], owners[pixel - row], owners[pixel + row]});
            // This passes over both `nobody`, the largest number, and copies made in this pass.
            // Otherwise a copy would spread on to the right and down as the loop follows it; so
            // each call adds a border one pixel wide.
            if (neighbour >= known) continue;
            AtlasTexel copy = texels[neighbour];
            copy.pixel = pixel;
            copy.border = true;
            put(copy);
        }
    }

    PageVector<AtlasTexel> texels;

private:
    static constexpr uint32_t nobody = ~0u;
    static constexpr int cleanCorner = 4;  ///< what is never painted reads the texels around 0, 0

    void addTriangle(const std::array<CarVertex, 3>& corners, CarSurface surface) {
        const auto& [a, b, c] = corners;
        const TexelRows rows(corners, size);
        rows.each([&](int y, int first, int last) {
            // Row 1 begins at x = 3 at the earliest; from row 4 on the corner takes nothing away.
            for (int x = std::max(first, cleanCorner - y); x <= last; x++) {
                const vec3 shares = rows.sharesAt({x, y});
                put({a.position * shares.x + b.position * shares.y + c.position * shares.z,
                     glm::i8vec3((a.normal * shares.x + b.normal * shares.y + c.normal * shares.z) * 125.f), surface,
                     uint32_t(y * size.x + x), false});
            }
        });
    }

    // Triangles that share an edge both visit its texels. The later one replaces the entry in
    // place, so no pixel is listed twice and indices in `owners` stay valid.
    void put(const AtlasTexel& texel) {
        uint32_t& owner = owners[texel.pixel];
        if (owner == nobody) {
            owner = uint32_t(texels.size());
            texels.push_back(texel);
        } else {
            texels[owner] = texel;
        }
    }

    ivec2 size;
    PageVector<uint32_t> owners;  ///< by pixel: its texel
};

}

PageVector<AtlasTexel> findAtlasTexels(const CarShape& shape, int width) {
    TexelMap atlas(width);
    for (const CarSection& section : shape.sections)
        if (section.surface != CarSurface::none) atlas.addSection(shape, section);
    atlas.addBorder();
    atlas.addBorder();
    return std::move(atlas.texels);
}
