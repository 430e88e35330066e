/*
 * Draws water and foam on a floor as one blended quad in the shadow pass. A texture with one pixel
 * for each cell carries the amounts in red and green, which update renews, and two noise patterns
 * in blue and alpha, which the constructor fills in once. Drawing covers just the part that was
 * wet when the texture was last renewed.
 */
#include "engine/core/world.h"
#include "engine/draw/mover.h"
#include "engine/space/wet_floor.h"
#include <glm/gtc/noise.hpp>

namespace {

class WetFloorMover : public Mover {
public:
    explicit WetFloorMover(WetFloor& floor) : floor(floor), picture{floor.cellCount().x, floor.cellCount().y} {
        constexpr vec2 corners[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
        quad.make(corners, sizeof corners, sizeof(vec2), {{2, GL_FLOAT, false}}, {0, 1, 2, 2, 1, 3});
        for (int z = 0; z < picture.height; ++z)
            for (int x = 0; x < picture.width; ++x) {
                const vec2 cell(x, z);
                const float wide = glm::simplex(cell / 15.f), fine = glm::simplex(cell / 8.f);
                // Noise between -1 and 1 swings both sums by at most 125, so they stay within 3 to
                // 253 and fit a byte.
                picture.pixels.emplace_back(0, 0, 128 + 95 * wide + 30 * fine, 128 + 25 * wide + 100 * fine);
            }
        texture = Texture(picture);
    }

    void update() override {
        constexpr uint64_t framesApart = 3;  // water spreads slowly, and all above it is drawn anew with it
        // Returns before takeChange, so that no change is taken without reaching the texture.
        if (world().frameNumber < nextFrame) return;
        const Bounds changed = floor.takeChange();
        if (changed.empty()) return;
        nextFrame = world().frameNumber + framesApart;
        for (size_t i = 0; i < picture.pixels.size(); ++i) {
            const vec2 amounts = floor.amounts()[i] * floor.left() * 255.f;
            picture.pixels[i].r = uint8_t(amounts.x);
            picture.pixels[i].g = uint8_t(amounts.y);
        }
        texture.replace(picture.pixels.data());
        wet = floor.wetPart();
        touch(changed);
    }

    /// Always all of it, so that it lies still while puddles grow.
    Extent extent() const override {
        const vec3 half = vec3(floor.size.x, 0, floor.size.y) / 2.f;
        // `clear` stays empty although the water is blended, as it is drawn with the shadows and
        // not in the clear pass.
        return {.all = {-half, half}, .clear = {}};
    }

    bool reflected() const override { return false; }

    void drawShadow(const Shot& shot) const override {
        if (wet.empty()) return;
        Program& program = Program::shared("wet_floor", "wet_floor");
        program.use();
        program.set("uToScreen", shot.toScreen * place);
        program.set("uPart", vec4(wet.low.x, wet.low.z, wet.high.x, wet.high.z));
        program.set("uSize", floor.size);
        program.set("uMirror", 1);
        // Without a picture of what the floor shows, the surroundings of the light are bound
        // instead and uPixel is zero.
        program.set("uPixel", shot.floorShows ? shot.pixelToPicture() : vec4(0));
        (shot.floorShows ? *shot.floorShows : shot.light.surroundings).bind(1);
        texture.bind(0);
        useBlend(Blend::cover);
        glDisable(GL_CULL_FACE);
        quad.draw(0, 6);
    }

private:
    WetFloor& floor;
    Picture picture;  ///< water, foam, and the wide and the fine pattern of their outlines
    Texture texture;
    Mesh quad;
    Bounds wet;
    uint64_t nextFrame = 0;
};

DRAWN_BY(WetFloor, WetFloorMover);

}
