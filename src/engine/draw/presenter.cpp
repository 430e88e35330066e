#include "engine/draw/presenter.h"

namespace {

constexpr glm::u8vec3 margin(5, 15, 31);

/// From the bytes red, green, blue to the number 0xRRGGBB.
void convertRow(const uint32_t* __restrict from, uint32_t* __restrict to, int count) {
    for (int i = 0; i < count; ++i) to[i] = (from[i] & 0xFF) << 16 | (from[i] & 0xFF00) | (from[i] >> 16 & 0xFF);
}

}

void Presenter::show(const Target& picture, const std::vector<Area>& changes) {
    if (!changes.empty() && !write(picture, changes, false)) swap(picture);
}

bool Presenter::showAll(const Target& picture) {
    constexpr int buffers = 3;  // that a driver may hold; it fits each to the window's new size when that was shown
    if (write(picture, {picture.all()}, true)) return true;
    if (std::exchange(shownSize, window.pixels()) != window.pixels()) buffersToFit = buffers;
    swap(picture);
    return --buffersToFit <= 0;
}

bool Presenter::write(const Target& picture, const std::vector<Area>& changes, bool withMargins) {
    constexpr int stripRows = 64;  // so that they are still in the cache when they are converted
    auto memory = sharesMemory ? window.memory() : std::nullopt;
    sharesMemory = memory.has_value();
    if (!memory) return false;
    const glm::ivec2 corner = (memory->size - glm::ivec2(picture.width, picture.height)) / 2;
    if (corner.x < 0 || corner.y < 0 || memory->size.x < picture.width || memory->size.y < picture.height)
        return true;  // the window has just shrunk; the next picture fits it

    for (int y = 0; withMargins && y < memory->size.y; ++y)
        std::fill_n(memory->row(y), memory->size.x, margin.r << 16 | margin.g << 8 | margin.b);
    std::vector<glm::ivec4> parts;
    glBindFramebuffer(GL_FRAMEBUFFER, picture.frame);
    for (Area area : changes) {
        strip.resize(size_t(area.width()) * stripRows);
        for (int first = area.y0; first < area.y1; first += stripRows) {
            const int rows = std::min(stripRows, area.y1 - first);
            glReadPixels(area.x0, first, area.width(), rows, GL_RGBA, GL_UNSIGNED_BYTE, strip.data());
            for (int row = 0; row < rows; ++row)
                convertRow(&strip[size_t(row) * area.width()],
                           memory->row(corner.y + picture.height - 1 - first - row) + corner.x + area.x0, area.width());
        }
        parts.emplace_back(corner.x + area.x0, corner.y + picture.height - area.y1, area.width(), area.height());
    }
    if (withMargins) parts = {{0, 0, memory->size}};
    awaitMoment();
    window.showMemory(parts);
    return true;
}

/// Drawn, since a driver that smooths every window by force takes no copy.
void Presenter::swap(const Target& picture) {
    const glm::ivec2 size(picture.width, picture.height), corner = (window.pixels() - size) / 2;
    everywhere();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    const glm::vec4 colour(glm::vec3(margin) / 255.f, 1);
    if (window.pixels() != size) glClearBufferfv(GL_COLOR, 0, &colour.r);
    glViewport(corner.x, corner.y, size.x, size.y);
    Program::shared("screen", "show").use();
    picture.colour.bind(0);
    fillTarget();
    window.swap();
}
