#pragma once
#include "engine/device/window.h"
#include "engine/draw/gl.h"

/// Brings pictures into the middle of a window. A graphics card swaps whole ones; without a card only the changed
/// parts are written, straight into the memory that the window shares with the display.
class Presenter {
public:
    explicit Presenter(Window& window) : window(window) {}

    void show(const Target& picture, const std::vector<Area>& changes);
    /// With the margins: after the window was uncovered or resized. False while a card may still show the picture cut
    /// off or black, as some do after a resize; then it has to be shown again.
    [[nodiscard]] bool showAll(const Target& picture);

    /// Called when a picture is ready and has only to be shown. A graphics card waits for the display by itself.
    std::function<void()> awaitMoment = [] {};

private:
    bool write(const Target& picture, const std::vector<Area>& changes, bool withMargins);
    void swap(const Target& picture);

    Window& window;
    bool sharesMemory = !hasGraphicsCard();
    glm::ivec2 shownSize{0};  ///< of the window, when all was last shown
    int buffersToFit = 0;
    std::vector<uint32_t> strip;
};
