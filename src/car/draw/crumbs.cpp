/*
 * Gives a shader a repeating picture of small random slips. The picture is made once, on first
 * use, and each Crumbs uploads it to a texture of its own. `apply` then binds that texture and
 * sets the scales that suit the paint at hand.
 */
#include "car/draw/crumbs.h"
#include <random>

/// Angular crumbs of two sizes, each slipped its own way: red across, green up.
static const Picture& slipPicture() {
    static const Picture made = [] {
        constexpr int side = 128;
        struct Size {
            int cells;
            float share;
        };
        std::minstd_rand random(11);
        auto draw = [&] { return float(random()) / float(std::minstd_rand::max()); };
        // Half stands for no slip. The two sizes add at most 0.5 * 0.6 and 0.5 * 0.4 either way,
        // so the sums stay within 0 to 1 and fit a byte.
        std::vector<vec2> slips(side * side, vec2(0.5f));
        for (auto [cells, share] : {Size{16, 0.6f}, Size{42, 0.4f}}) {
            std::vector<vec2> middles, ways;
            for (int cell = 0; cell < cells * cells; cell++) {
                middles.emplace_back(draw(), draw());
                ways.emplace_back(draw() - 0.5f, draw() - 0.5f);
            }
            for (int y = 0; y < side; y++)
                for (int x = 0; x < side; x++) {
                    const vec2 place = (vec2(x, y) + 0.5f) * float(cells) / float(side);
                    const glm::ivec2 home(place);
                    float nearest = 9;
                    vec2 way{0};
                    for (int up = -1; up <= 1; up++)
                        for (int across = -1; across <= 1; across++) {
                            const glm::ivec2 cell = home + glm::ivec2(across, up);
                            // The remainder wraps only the index: cell -1 of 16 reads the middle
                            // of cell 15, while `off` is measured to where cell -1 lies. That lets
                            // the picture repeat without a seam.
                            const size_t index = size_t((cell.y + cells) % cells * cells + (cell.x + cells) % cells);
                            const vec2 off = vec2(cell) + middles[index] - place;
                            if (glm::dot(off, off) >= nearest) continue;
                            nearest = glm::dot(off, off);
                            way = ways[index];
                        }
                    slips[size_t(y * side + x)] += way * share;
                }
        }
        Picture picture{side, side};
        for (vec2 slip : slips) picture.pixels.emplace_back(vec4(slip, 0, 1) * 255.f + 0.5f);
        return picture;
    }();
    return made;
}

Crumbs::Crumbs() : slips(slipPicture()) {
    slips.bind(0);
    for (GLenum along : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, along, GL_REPEAT);
}

void Crumbs::apply(Program& program, const Texture& paint, float share) const {
    constexpr float slipsInTexel = 6, farthest = 1.7f;  // the latter in texels of the paint, from end to end
    program.set("uCrumbs", 2);
    // Over paint 1024 texels wide the slips repeat 1024 * 6 / 128 = 48 times; at full share a slip
    // spans 1.7 / 1024 of the width.
    program.set("uSlip", vec3(vec2(paint.width, paint.height) * slipsInTexel / float(slips.width),
                              share * farthest / float(paint.width)));
    slips.bind(2);
}
