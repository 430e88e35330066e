#include "engine/draw/sieve.h"

Sieve::Sieve(const Shot& shot, const mat4& place)
    : toScreen(shot.crop * shot.toScreen * place), front(shot.turnsAnticlockwise(place) ? 1 : -1) {}

void Sieve::add(std::span<const vec3> points, uint32_t firstPoint, std::span<const uint32_t> indices) {
    struct Corner {
        vec2 at;
        bool behind;     ///< the camera, so that `at` means nothing
        uint8_t beyond;  ///< a bit for each side of the picture
    };
    std::vector<Corner> corners(points.size());
    for (size_t i = 0; i < points.size(); ++i) {
        const vec4 seen = toScreen * vec4(points[i], 1);
        const float side = seen.w * 1.01f;  // the rasteriser rounds corners, and may do so into the picture
        corners[i] = {vec2(seen) * (1 / seen.w), seen.w < 1e-3f,
                      uint8_t((seen.x < -side) | (seen.x > side) << 1 | (seen.y < -side) << 2 | (seen.y > side) << 3)};
    }
    size_t count = kept.size();
    kept.resize(count + indices.size());
    for (size_t i = 0; i < indices.size(); i += 3) {
        const Corner &a = corners[indices[i] - firstPoint], &b = corners[indices[i + 1] - firstPoint],
                     &c = corners[indices[i + 2] - firstPoint];
        const vec2 ab = b.at - a.at, ac = c.at - a.at;
        // Rounding may also turn a sliver over, which then closes a crack between its neighbours.
        const float doubt = 2e-4f * (std::abs(ab.x) + std::abs(ab.y) + std::abs(ac.x) + std::abs(ac.y));
        const bool faces = front * (ab.x * ac.y - ab.y * ac.x) > -doubt;
        std::copy_n(&indices[i], 3, &kept[count]);
        count += 3 * ((faces || a.behind || b.behind || c.behind) && !(a.beyond & b.beyond & c.beyond));
    }
    kept.resize(count);
}
