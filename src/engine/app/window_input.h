#pragma once
#include "engine/core/world.h"
#include "engine/device/sleep.h"
#include "engine/device/window.h"
#include <SDL_events.h>
#include <SDL_timer.h>
#include <cstdint>
#include <vector>

/// Hands the window's events to the game: the mouse is a finger, its wheel a pinch, Escape the back key.
class WindowInput {
public:
    /// The clock counts milliseconds, as the events do.
    explicit WindowInput(const Window& window, std::function<uint32_t()> clock = SDL_GetTicks,
                         std::function<double()> asleep = secondsAsleep);
    /// What happens to the window itself takes effect at once, as do an input method's words; fingers and keys wait for
    /// their frame.
    void takeEvents();
    /// Hands over what fingers and keys did in the coming frame. After a late picture several frames share the time
    /// since the last one, so that a hand is heard alike at any rate of pictures; `framesLeft` counts them, this one
    /// too.
    void playFrame(int framesLeft);

    bool hidden = false;     ///< the window is put away, and the game with it
    bool uncovered = false;  ///< it must be shown again, even if the picture is the same; the caller clears this

private:
    void startTyping();
    void noticeSleep();
    bool bringsWindowBack(const SDL_Event& event);
    void take(const SDL_Event& event);
    void takeKey(const SDL_Event& event);
    void takeWords(const SDL_Event& event, bool areLate);
    void takeTouch(const SDL_Event& event);
    void takeWindowChange(const SDL_Event& event);
    void takeClosing(uint32_t time);
    void forgetWaiting();
    void letGo(bool touchesToo = true);
    glm::vec2 onCanvas(glm::vec2 inWindow) const;
    SDL_Rect placeOf(const Node& node) const;  ///< in the window

    const Window& window;
    std::function<uint32_t()> clock;
    std::function<double()> asleep;
    double sleptBefore;              ///< seconds that the game has heard of, or lay put away
    std::vector<SDL_Event> waiting;  ///< of fingers and keys, and the loss of the focus that lifts them, in their order
    uint32_t takenAt, playedUntil;
    bool away = false;                  ///< another window has the focus
    std::optional<uint32_t> backSince;  ///< when it came back; none once the player has pressed in it
    bool mouseDown = false;
    glm::vec2 mouse{0};
    std::vector<int64_t> touches;     ///< the system's id of each finger, by the finger's number
    uint32_t closesFrom = 0;          ///< milliseconds, as events count them
    std::optional<InputLock> noTaps;  ///< while fingers are taken off the screen
    uint64_t noTapsSince = 0;         ///< a frame's number
};
