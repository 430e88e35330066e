#include "car/model/paint_atlas.h"
#include <algorithm>

using glm::ivec2, glm::vec2, glm::vec3;

namespace {

class TexelMap {
public:
    explicit TexelMap(int width) : size(width, CarShape::paintHeight(width)), owners(size_t(size.x * size.y), nobody) {
        texels.reserve(owners.size());
    }

    void addSection(const CarShape& shape, const CarSection& section) {
        for (uint32_t i = section.firstIndex; i < section.firstIndex + section.indexCount; i += 3) {
            std::array<CarVertex, 3> corners;
            for (uint32_t k = 0; k < 3; k++) corners[k] = shape.vertices[shape.indices[i + k]];
            bool innerFaceOfWheel = isWheel(section.surface) && corners[0].normal.x < 0;  // shares the outer's texels
            if (innerFaceOfWheel) continue;
            for (CarVertex& corner : corners) {
                corner.position = section.rest * glm::vec4(corner.position, 1);
                corner.normal = glm::mat3(section.rest) * corner.normal;
            }
            addTriangle(corners, section.surface);
        }
    }

    /// Gives each free pixel beside a used one a copy of that neighbour.
    void addBorder() {
        uint32_t row = uint32_t(size.x), known = uint32_t(texels.size());
        for (uint32_t pixel = row + 1; pixel + row + 1 < owners.size(); pixel++) {
            if (owners[pixel] != nobody) continue;
            uint32_t neighbour =
                std::min({owners[pixel - 1], owners[pixel + 1], owners[pixel - row], owners[pixel + row]});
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
        vec2 start = vec2(a.paint) * vec2(size) - 0.5f;
        vec2 toB = vec2(b.paint - a.paint) * vec2(size), toC = vec2(c.paint - a.paint) * vec2(size);
        float area = toB.x * toC.y - toB.y * toC.x;
        if (std::abs(area) < 1e-5f) return;
        ivec2 first = glm::max(ivec2(glm::ceil(start + glm::min(vec2(0), glm::min(toB, toC)) - 0.01f)), 0);
        ivec2 last = glm::min(ivec2(glm::floor(start + glm::max(vec2(0), glm::max(toB, toC)) + 0.01f)), size - 1);
        for (int y = first.y; y <= last.y; y++)
            for (int x = first.x; x <= last.x; x++) {
                vec2 off = vec2(x, y) - start;
                float ofB = (off.x * toC.y - off.y * toC.x) / area, ofC = (toB.x * off.y - toB.y * off.x) / area;
                float ofA = 1 - ofB - ofC;
                if (std::min({ofA, ofB, ofC}) < -1e-3f || x + y < cleanCorner) continue;
                put({a.position * ofA + b.position * ofB + c.position * ofC,
                     glm::i8vec3((a.normal * ofA + b.normal * ofB + c.normal * ofC) * 125.f), surface,
                     uint32_t(y * size.x + x), false});
            }
    }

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
