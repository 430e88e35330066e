/*
 * Prints stickers into the car's paint picture by projecting each one through a box onto the
 * triangles of the shape. The stickers first become `Print`s, with an unpacked picture and the way
 * from the car into the box. The vertices are then sorted by how their panel faces, all skin is
 * marked, and only after that are the coloured triangles filled texel by texel, with a border
 * around the skin. Stickers are laid in the order of the list, later ones on top, and the result
 * is multiplied with its cover.
 */
#include "car/model/livery.h"
#include "car/model/texel_rows.h"
#include "engine/core/log.h"
#include "engine/data/picture.h"
#include <algorithm>
#include <bit>
#include <cstring>
#include <numeric>
#include <unordered_map>

using glm::ivec2, glm::u8vec4, glm::uvec3, glm::uvec4;

namespace {

/// A sticker that is ready to be looked up.
struct Print {
    std::shared_ptr<const Picture> picture;
    ivec2 underTexel;  ///< pixels
    mat4 toPicture;
    PanelFacing facing;

    /// In the sticker's cube. It changes evenly over a triangle.
    vec3 placeOf(const CarVertex& corner) const { return toPicture * vec4(corner.position, 1); }

    /// The mean of the pixels under a texel, multiplied with how much they cover.
    vec4 colourAt(vec2 place) const {
        const ivec2 last(picture->width - 1, picture->height - 1);
        // Centres the block on the place; y is turned over, as rows count downwards. In a picture
        // 100 pixels wide, place 0 with a block of 4 takes pixels 48 to 51.
        const ivec2 first(glm::round(vec2(1 + place.x, 1 - place.y) * 0.5f * vec2(last + 1) - vec2(underTexel) / 2.f));
        uvec4 sum(0);
        for (int y = 0; y < underTexel.y; y++)
            for (int x = 0; x < underTexel.x; x++) {
                const ivec2 at = glm::clamp(first + ivec2(x, y), ivec2(0), last);
                const uvec4 pixel(picture->pixels[size_t(at.y * picture->width + at.x)]);
                // Weighted by alpha, so that the colour of clear pixels does not bleed in; alpha
                // times 255 brings all four channels to one scale.
                sum += uvec4(uvec3(pixel) * pixel.a, pixel.a * 255);
            }
        return vec4(sum) / float(underTexel.x * underTexel.y * 255 * 255);
    }
};

std::shared_ptr<const Picture> unpacked(const Sticker& sticker) {
    auto picture = Picture::fromPng(sticker.png);
    if (!picture) {
        logs::warning("decal " + sticker.name + " is no picture");
        return nullptr;
    }
    if (sticker.ink != vec4(1))
        for (u8vec4& pixel : picture->pixels) pixel = vec4(pixel) * sticker.ink;
    return std::make_shared<const Picture>(std::move(*picture));
}

/// `texel` is the side of one, in metres.
std::vector<Print> printsOf(const std::vector<Sticker>& stickers, float texel) {
    std::vector<Print> prints;
    std::shared_ptr<const Picture> picture;
    const Sticker* last = nullptr;
    for (const Sticker& sticker : stickers) {
        // Neighbours in the list with the same picture and ink share one unpacking. A failed one
        // is remembered as well, so such a row is reported once.
        if (!last || sticker.png != last->png || sticker.ink != last->ink) picture = unpacked(sticker);
        last = &sticker;
        if (!picture) continue;
        mat4 toCar = sticker.toCar;
        // The columns of `toCar` are half the sticker's sides. A picture of 200 by 100 pixels with
        // a half width of 0.4 m gets a half height of 0.2 m; only the direction of the second
        // column is kept.
        if (sticker.asHighAsPictured)
            toCar[1] *= glm::length(toCar[0]) / glm::length(toCar[1]) * float(picture->height) / float(picture->width);
        const vec2 metres(glm::length(toCar[0]) * 2, glm::length(toCar[1]) * 2);
        const vec2 pixelsAMetre = vec2(picture->width, picture->height) / metres;
        // Adding 0.7 before cutting off rounds up from 0.3: 2.5 pixels to a texel become 3, 2.2
        // become 2. The limit of 8 bounds the work of `colourAt`.
        prints.push_back(
            {picture, glm::clamp(ivec2(pixelsAMetre * texel + 0.7f), 1, 8), glm::inverse(toCar), sticker.facing});
    }
    return prints;
}

/// Which way the panel at each vertex faces as a whole. The skin lies in the paint picture as islands, each seen from
/// one side, and their coasts are the car's edges. Slopes would end a stripe in saw teeth, triangle by triangle.
std::vector<PanelFacing> facingsOf(const CarShape& shape) {
    std::vector<uint32_t> links(shape.vertices.size());  // each leads on to the vertex that stands for the island
    std::iota(links.begin(), links.end(), 0);
    // Shortens the chain as it climbs, so that later lookups stay quick.
    auto islandOf = [&](uint32_t vertex) {
        while (links[vertex] != vertex) vertex = links[vertex] = links[links[vertex]];
        return vertex;
    };
    std::unordered_map<uint64_t, uint32_t> atPlace;
    atPlace.reserve(links.size());
    for (uint32_t vertex = 0; vertex < links.size(); vertex++) {
        // Vertices at exactly the same place are joined, even if the mesh holds them apart for
        // their normals. Without this an island would fall to pieces there.
        const auto place = std::bit_cast<uint64_t>(vec2(shape.vertices[vertex].paint));
        links[vertex] = islandOf(atPlace.try_emplace(place, vertex).first->second);
    }
    for (size_t i = 0; i < shape.indices.size(); i += 3)
        for (size_t other : {i + 1, i + 2}) links[islandOf(shape.indices[other])] = islandOf(shape.indices[i]);

    std::vector<vec3> normals(links.size());
    for (uint32_t vertex = 0; vertex < links.size(); vertex++)
        normals[islandOf(vertex)] += shape.vertices[vertex].normal;
    std::vector<PanelFacing> facings(links.size());
    for (uint32_t vertex = 0; vertex < links.size(); vertex++) {
        // Signs are dropped, so left and right are both `aside`. A sum of (0.2, 3, 1) is `up`, and
        // (1, 0, 1) goes to `ahead`.
        const vec3 way = glm::abs(normals[islandOf(vertex)]);
        facings[vertex] = way.y > std::max(way.x, way.z) ? PanelFacing::up
                          : way.x > way.z                ? PanelFacing::aside
                                                         : PanelFacing::ahead;
    }
    return facings;
}

/// Of the texels of the picture.
enum Use : uint8_t { free, skin, besideSkin, nearSkin };

class LiveryPainter {
public:
    LiveryPainter(const CarShape& shape, Livery& livery)
        : shape(shape), size(livery.width, livery.height), pixels(livery.pixels), uses(pixels.size()),
          facings(facingsOf(shape)) {}

    // All sections are marked before any is painted, even those that take no sticker, since
    // `paintBorder` must know their skin to spare it.
    void paint(const std::vector<Print>& prints) {
        for (const CarSection& section : shape.sections)
            eachTriangle(section, [&](const Corners& corners, PanelFacing) {
                TexelRows(corners, size).each([&](int y, int first, int last) {
                    std::memset(&uses[indexOf(first, y)], skin, size_t(last - first + 1));
                });
            });
        for (const CarSection& section : shape.sections)
            if (colouredSurfaces.has(section.surface) && (section.coloured || section.pattern))
                eachTriangle(section, [&](const Corners& corners, PanelFacing facing) {
                    paintTriangle(corners, facing, prints);
                });
    }

private:
    using Corners = std::array<CarVertex, 3>;
    struct Placed {
        const Print* print;
        glm::mat3 corners;
    };

    size_t indexOf(int x, int y) const { return size_t(y * size.x + x); }

    template<class Visit> void eachTriangle(const CarSection& section, Visit visit) const {
        // The corners of a triangle share one island, so the first speaks for all three.
        for (uint32_t i = section.firstIndex; i < section.firstIndex + section.indexCount; i += 3)
            visit(cornersOf(shape, section, i), facings[shape.indices[i]]);
    }

    void paintTriangle(const Corners& corners, PanelFacing facing, const std::vector<Print>& prints) {
        placed.clear();
        for (const Print& print : prints) {
            if (print.facing != PanelFacing::any && print.facing != facing) continue;
            const glm::mat3 places(print.placeOf(corners[0]), print.placeOf(corners[1]), print.placeOf(corners[2]));
            // Only a rough sieve: a triangle whose bounds overlap the cube may still miss it, so
            // `paintTexel` asks again at each texel.
            const vec3 low = glm::min(places[0], glm::min(places[1], places[2]));
            const vec3 high = glm::max(places[0], glm::max(places[1], places[2]));
            if (glm::all(glm::lessThan(low, vec3(1))) && glm::all(glm::greaterThan(high, vec3(-1))))
                placed.push_back({&print, places});
        }
        if (placed.empty()) return;
        const TexelRows rows(corners, size);
        rows.each([&](int y, int first, int last) {
            for (int x = first; x <= last; x++) paintTexel({x, y}, rows.sharesAt({x, y}));
        });
    }

    void paintTexel(ivec2 texel, vec3 shares) {
        constexpr float nearlyCovering = 0.95f;  // any more, and gaps between panels and dents would not show through
        vec4 sum(0);
        // Lays each over the ones before: half-covering white, 0.5 in all four channels, on full
        // red gives (1, 0.5, 0.5, 1).
        for (const Placed& each : placed) {
            const vec3 place = each.corners * shares;
            if (glm::any(glm::greaterThanEqual(glm::abs(place), vec3(1)))) continue;
            const vec4 colour = each.print->colourAt(place);
            sum = sum * (1 - colour.a) + colour;
        }
        // A full cover ends as 242 of 255.
        const u8vec4 colour(sum * (nearlyCovering * 255) + 0.5f);
        pixels[indexOf(texel.x, texel.y)] = colour;
        if (colour.a) paintBorder(texel, colour);
    }

    /// Beyond the skin's edges, so that filtering finds no gap there.
    void paintBorder(ivec2 texel, u8vec4 colour) {
        constexpr int width = 2;
        // This close to the picture's edge, the diamond below would reach outside it.
        if (glm::any(glm::lessThan(texel, ivec2(width))) || glm::any(glm::greaterThanEqual(texel, size - width)))
            return;
        const size_t here = indexOf(texel.x, texel.y), row = size_t(size.x);
        // With skin on all four sides the texel lies inside and needs no border.
        if (uses[here - 1] == skin && uses[here + 1] == skin && uses[here - row] == skin && uses[here + row] == skin)
            return;
        for (int y = -width; y <= width; y++)
            for (int x = std::abs(y) - width; x <= width - std::abs(y); x++) {
                const size_t index = indexOf(texel.x + x, texel.y + y);
                // One step away is beside, two are near. The order of `Use` lets the closer claim
                // win; among equals the later texel does.
                const Use use = std::abs(x) + std::abs(y) < width ? besideSkin : nearSkin;
                if (uses[index] == skin || (uses[index] != free && uses[index] < use)) continue;
                uses[index] = use;
                pixels[index] = colour;
            }
    }

    const CarShape& shape;
    ivec2 size;
    PageVector<u8vec4>& pixels;
    PageVector<uint8_t> uses;
    std::vector<PanelFacing> facings;  ///< of the vertices
    std::vector<Placed> placed;        ///< what may lie on the triangle at hand
};

}

// `pixels` must have its size before the painter starts, which sizes its `uses` by it. A side of 5
// m at a width of 1000 makes texels of 5 mm.
Livery::Livery(const CarShape& shape, int width, const std::vector<Sticker>& stickers, float side)
    : width(width), height(CarShape::paintHeight(width)), pixels(size_t(width * height)) {
    LiveryPainter(shape, *this).paint(printsOf(stickers, side / float(width)));
}
