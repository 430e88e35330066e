#pragma once
#include "engine/core/world.h"
#include "engine/device/window.h"
#include <cstdint>
#include <vector>

union SDL_Event;

/// Hands the window's events to the game: the mouse is a finger, its wheel a pinch, Escape the back key.
class WindowInput {
public:
    explicit WindowInput(const Window& window) : window(window) {}
    void takeEvents();

    bool hidden = false;     ///< the window is put away, and the game with it
    bool uncovered = false;  ///< it must be shown again, even if the picture is the same; the caller clears this

private:
    void take(const SDL_Event& event);
    void takeKey(const SDL_Event& event);
    void takeTouch(const SDL_Event& event);
    void takeWindowChange(const SDL_Event& event);
    void takeClosing(uint32_t time);
    void letGo();
    glm::vec2 onCanvas(glm::vec2 inWindow) const;

    const Window& window;
    bool mouseDown = false;
    glm::vec2 mouse{0};
    std::vector<int64_t> touches;     ///< the system's id of each finger, by the finger's number
    uint32_t closesFrom = 0;          ///< milliseconds, as events count them
    std::optional<InputLock> noTaps;  ///< while fingers are taken off the screen
    uint64_t noTapsSince = 0;         ///< a frame's number
};
