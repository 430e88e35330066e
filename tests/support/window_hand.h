#pragma once
#include "engine/app/frame_pacer.h"
#include "engine/app/window_input.h"
#include "engine/test/driver.h"
#include <SDL.h>
#include <deque>

/// A hand at the game's window, on a machine that draws so many pictures a second:
///     WindowHand hand(game, 10);
///     hand.drag({384, 700}, {384, 500}, 0.2);
///     hand.play(1);
class WindowHand {
public:
    WindowHand(TestGame& game, int picturesPerSecond) : game(game), pictureLength(1.0 / picturesPerSecond) {
        SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), int(ui::screen().size.x), int(ui::screen().size.y));
        SDL_PumpEvents();
        SDL_FlushEvent(SDL_WINDOWEVENT);  // newer SDL tells that it has the focus, by another clock than this hand's
    }

    // What it does, one after the other, while `play` lets time pass.
    void wait(double seconds) { busyUntil += seconds; }
    void drag(vec2 from, vec2 to, double seconds) {
        constexpr double betweenMoves = 0.008;
        mouse(SDL_MOUSEBUTTONDOWN, from, 0);
        for (double passed = betweenMoves; passed < seconds; passed += betweenMoves)
            mouse(SDL_MOUSEMOTION, glm::mix(from, to, passed / seconds), passed);
        mouse(SDL_MOUSEBUTTONUP, to, seconds);
        wait(seconds);
    }
    void tap(vec2 point, double seconds) { drag(point, point, seconds); }

    void play(double seconds, const std::function<void()>& eachFrame = [] {}) {
        for (const double end = time + seconds - pictureLength / 2; time < end;) {
            time += pictureLength;
            for (; !coming.empty() && coming.front().common.timestamp <= milliseconds(time); coming.pop_front())
                SDL_PeepEvents(&coming.front(), 1, SDL_ADDEVENT, 0, 0);
            input.takeEvents();
            for (int left = pacer.framesDue(time); left > 0; --left) {
                input.playFrame(left);
                game.frames();
                eachFrame();
            }
        }
    }

private:
    static uint32_t milliseconds(double seconds) { return uint32_t(seconds * 1000 + 0.5); }

    void mouse(uint32_t type, glm::ivec2 at, double after) {
        const uint32_t moment = milliseconds(busyUntil + after);
        SDL_Event event{.button = {.type = type, .timestamp = moment, .button = SDL_BUTTON_LEFT, .x = at.x, .y = at.y}};
        if (type == SDL_MOUSEMOTION) event = {.motion = {.type = type, .timestamp = moment, .x = at.x, .y = at.y}};
        coming.push_back(event);
    }

    TestGame& game;
    double pictureLength, time = 1;   ///< seconds
    double busyUntil = time + 0.005;  ///< off the beat of the frames, where rounding would decide
    std::deque<SDL_Event> coming;
    Window window{Window::OffScreen()};
    WindowInput input{window, [this] { return milliseconds(time); }};
    FramePacer pacer{time + World::frameLength};
};
