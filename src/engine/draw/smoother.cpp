/*
 * Draws an area tile by tile into a target with four samples a pixel and resolves each tile into
 * the picture; `drawRoughly` skips the samples and draws straight into it.
 */
#include "engine/draw/smoother.h"

Smoother::Smoother(glm::ivec2 screen) {
    constexpr int samplesAPixel = 4, leastSide = 512;
    // Without a graphics card a screen of 1920 by 1080 gets samples for 1920 by 405.
    const glm::ivec2 size = glm::max(hasGraphicsCard() ? screen : glm::ivec2(screen.x, screen.y * 3 / 8), leastSide);
    samples.make(size.x, size.y, true, samplesAPixel);
    resolved.make(size.x, size.y, true);
}

void Smoother::draw(const Target& into, Area area, GLbitfield what, const Shot& shot,
                    const std::function<void(const Shot&)>& drawTile) const {
    for (int y = area.y0; y < area.y1; y += samples.height)
        for (int x = area.x0; x < area.x1; x += samples.width) {
            const Area tile = area.within({x, y, x + samples.width, y + samples.height});
            Shot part = shot.croppedTo(tile, into.all());
            // The shift is held at zero where possible, which spares the second copy below. With
            // 405 rows of samples, a tile from row 300 to 500 shifts by 95 and lies in rows 205 to
            // 405.
            part.shift = glm::max(glm::ivec2(tile.x1 - samples.width, tile.y1 - samples.height), 0);
            const Area own{tile.x0 - part.shift.x, tile.y0 - part.shift.y, tile.x1 - part.shift.x,
                           tile.y1 - part.shift.y};
            samples.bind();
            // The viewport keeps the full size of the picture and slides by the shift, so that the
            // tile falls inside the samples.
            glViewport(-part.shift.x, -part.shift.y, into.width, into.height);
            only(own);
            drawTile(part);

            // What nobody reads again need not leave a small graphics chip: it is eight times a picture.
            constexpr GLenum depthAndColour[] = {GL_DEPTH_ATTACHMENT, GL_COLOR_ATTACHMENT0};
            if (!(what & GL_DEPTH_BUFFER_BIT)) glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, depthAndColour);
            // Samples can be resolved only to the very same place.
            const bool inPlace = part.shift == glm::ivec2(0);
            copy(samples, inPlace ? into : resolved, own, what);
            glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 2, depthAndColour);
            if (!inPlace) copy(resolved, into, own, what, part.shift);
        }
}

void drawRoughly(const Target& into, Area area, const Shot& shot, const std::function<void(const Shot&)>& draw) {
    into.bind();
    only(area);
    draw(shot.croppedTo(area, into.all()));
    everywhere();
}
