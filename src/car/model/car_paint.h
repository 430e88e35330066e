#pragma once
#include "car/model/car_shape.h"
#include "car/model/lather.h"
#include "car/model/wear_looks.h"
#include "engine/data/page_vector.h"
#include <array>
#include <functional>

class Livery;

/// What lies on a car's own colour, from the metal outwards.
enum class PaintLayer : uint8_t { scratch, rust, dirt, foam };

/// The paint layers of one car, on the processor: a brush, exact counts, and one finished picture of all layers, so
/// that drawing costs one fetch a pixel. Places are given on the closed, whole car.
///
/// Brushes change amounts and counts at once. The picture follows only in `develop`, which a game without a window
/// never calls.
class CarPaint {
public:
    static constexpr int tile = 32;  ///< side of the squares in which changes of the picture are reported

    /// Finds the place of every texel; the slow part, and safe on any thread. `width` is a multiple of 256.
    CarPaint(const CarShape& shape, int width, int dirtVariant);

    /// Lays (`on`) or removes a layer within `radius` of the line between two places: by `strength` up to 70 % of the
    /// radius, then fading.
    void stroke(PaintLayer layer, bool on, glm::vec3 from, glm::vec3 to, float radius, float strength,
                SurfaceSet surfaces);
    /// Raises a layer to `amount(place)`, 0..1, within `radius` of a place.
    void stamp(PaintLayer layer, glm::vec3 middle, float radius, SurfaceSet surfaces,
               const std::function<float(glm::vec3)>& amount);
    void fill(PaintLayer layer, bool on, SurfaceSet surfaces = allSurfaces);
    void setRustVariant(int variant) { rustLook = &RustLook::of(variant); }

    /// Where rust has been, bright metal shows until scratches are sprayed over there, or until this is called.
    void coverBareMetal();

    /// Lies under all layers, and is as wide as this. Null: none.
    void setLivery(std::shared_ptr<const Livery> worn);

    int texelCount(CarSurface surface) const { return totals[size_t(surface)]; }
    /// Texels of a surface on which the layer is at least half laid.
    int covered(PaintLayer layer, CarSurface surface) const { return counts[size_t(layer)][size_t(surface)]; }
    bool covers(PaintLayer layer, CarSurface surface, glm::vec3 place) const;  ///< most of what lies around there
    /// Nothing lies on the car any more, and the picture shows it.
    bool blank() const { return usedTexels == 0 && bareTexels == 0 && !livery && staleCells == 0 && !lather; }

    struct Change {
        Bounds water;                                ///< where that looks different
        std::vector<bool> tiles;                     ///< row by row
        std::array<Bounds, carSurfaceCount> places;  ///< where on each surface
    };
    /// Brings about `budget` texels of the picture up to date, from the tail to the nose. None when all was so.
    std::optional<Change> develop(size_t budget);
    /// The colour of the layers, already multiplied with how much they cover (last number).
    std::span<const glm::u8vec4> pixels() const { return mixed; }
    const WaterFilm* water() const { return lather && !lather->water.dry() ? &lather->water : nullptr; }
    const int width, height;

private:
    friend class Lather;
    static constexpr size_t layerCount = 4;
    static constexpr float cellSize = 0.125f, stepsPerMetre = 4000;
    struct Texel {
        glm::i16vec3 position;  ///< quarters of a millimetre
        CarSurface surface;
        bool counted : 1, stale : 1, bare : 1;
        uint32_t pixel;
        std::array<uint8_t, layerCount> amounts;
        glm::u8vec4 dirt;  ///< colour and cover when it is fully laid
        uint8_t cloud, grain, heapLight;

        glm::vec3 place() const { return glm::vec3(position) * (1 / stepsPerMetre); }
    };

    Bounds bounds() const { return {gridStart, gridStart + glm::vec3(gridSize) * cellSize}; }
    size_t indexOf(const Texel& texel) const { return size_t(&texel - texels.data()); }
    size_t cellOf(glm::vec3 place) const;
    template<class Visit> void eachCellIn(const Bounds& bounds, Visit visit) const;
    template<class Visit> void eachTexelIn(const Bounds& bounds, Visit visit);
    void set(Texel& texel, size_t cell, PaintLayer layer, uint8_t amount);
    void setBare(Texel& texel, size_t cell, bool bare);
    void markStale(Texel& texel, size_t cell);
    void mixAll(std::span<const uint32_t> due);
    glm::u8vec4 mix(size_t index) const;
    void layRust(glm::vec4& sum, const Texel& texel) const;

    PageVector<Texel> texels;  ///< sorted by cell
    std::shared_ptr<const Livery> livery;
    std::vector<uint32_t> cellStart;
    std::vector<bool> cellStale;
    glm::vec3 gridStart{0};
    glm::ivec3 gridSize{1};
    int staleCells = 0, usedTexels = 0, bareTexels = 0;
    std::array<int, carSurfaceCount> totals{};
    std::array<std::array<int, carSurfaceCount>, layerCount> counts{};
    const RustLook* rustLook = &RustLook::of(1);
    PageVector<glm::u8vec4> mixed;
    std::optional<Lather> lather;  ///< during a wash
};

template<class Visit> void CarPaint::eachCellIn(const Bounds& bounds, Visit visit) const {
    glm::ivec3 first = glm::clamp(glm::ivec3((bounds.low - gridStart) / cellSize), glm::ivec3(0), gridSize - 1);
    glm::ivec3 last = glm::clamp(glm::ivec3((bounds.high - gridStart) / cellSize), glm::ivec3(0), gridSize - 1);
    for (int z = first.z; z <= last.z; z++)
        for (int y = first.y; y <= last.y; y++)
            for (int x = first.x; x <= last.x; x++) visit(size_t((z * gridSize.y + y) * gridSize.x + x));
}

template<class Visit> void CarPaint::eachTexelIn(const Bounds& bounds, Visit visit) {
    eachCellIn(bounds, [&](size_t cell) {
        for (uint32_t i = cellStart[cell]; i < cellStart[cell + 1]; i++) visit(texels[i], cell);
    });
}
