#include "engine/device/window.h"
#include "engine/data/picture.h"
#include "engine/device/event_times.h"
#include <SDL.h>
#include <algorithm>
#include <stdexcept>

#if __has_feature(address_sanitizer)
/// The graphics driver stays loaded: once it is gone, what only its own globals knew of counts as leaked.
extern "C" int dlclose(void*) { return 0; }
/// Where there is a display, SDL talks to the desktop, and this library keeps some of that.
extern "C" const char* __lsan_default_suppressions() { return "leak:libdbus"; }
#endif

static void require(bool done, const char* what) {
    if (!done) throw std::runtime_error(std::string("cannot ") + what + ": " + SDL_GetError());
}

/// Left, top, width and height, in the middle of what task bars leave of the display.
static glm::ivec4 placedOnDisplay(glm::ivec2 size) {
    constexpr int titleBar = 48;  // pixels; its true height is known only when the window stands, and it pushes down
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) != 0) return {SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size};
    room.h -= titleBar;
    size = glm::vec2(size) * std::min({1.0f, float(room.w) / size.x, float(room.h) / size.y});
    return {room.x + (room.w - size.x) / 2, room.y + (room.h - size.y) / 2, size};
}

/// SDL gives a window the display's own format, where a context of another one draws wrong colours.
static int bitsOfAChannel() {
    SDL_DisplayMode display{};
    SDL_GetDesktopDisplayMode(0, &display);
    const bool thirtyInAll = SDL_PIXELLAYOUT(display.format) == SDL_PACKEDLAYOUT_2101010;  // SDL 2 has no name for it
    return thirtyInAll || display.format == SDL_PIXELFORMAT_UNKNOWN ? 10 : 8;
}

bool Window::hasDisplay() {
    auto isSet = [](const char* name) { return SDL_getenv(name) && *SDL_getenv(name); };
    return isSet("DISPLAY") || isSet("WAYLAND_DISPLAY");
}

Window::Window(OffScreen) {
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // nobody reads its events, so Ctrl-C must end the program itself
    require(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0, "start off-screen graphics");
    open("", {0, 0, 16, 16}, 0);
}

Window::Window(const std::string& title, glm::ivec2 size) {
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "x11,wayland", SDL_HINT_DEFAULT);
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());          // for sound mixers, and as who keeps the screen awake
    SDL_setenv("SDL_VIDEO_X11_WMCLASS", title.c_str(), 0);  // for docks and task switchers, under Wayland too
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");  // until the game has come to the front
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // or long drafts come in pieces
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");  // SDL_QUIT is then only the system's, which waits for no one
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");   // or `memory` would be drawn by a second rasteriser
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");        // goes with libGLESv2; told later, SDL would begin with GLX
    SDL_setenv("__GL_YIELD", "USLEEP", 0);  // or a core burns while NVIDIA's driver waits for the display
    require(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0, "reach the display");
    stampEventsWhenTheyHappen();
    open(title, placedOnDisplay(size), SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    SDL_SetWindowMinimumSize(window, 216, 384);
    constexpr int unlessLate = -1;
    if (SDL_GL_SetSwapInterval(unlessLate) != 0) SDL_GL_SetSwapInterval(1);
}

void Window::open(const std::string& title, glm::ivec4 place, unsigned flags) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    for (auto channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
        SDL_GL_SetAttribute(channel, bitsOfAChannel());
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    auto opens = [&] {
        window = SDL_CreateWindow(title.c_str(), place.x, place.y, place.z, place.w, SDL_WINDOW_OPENGL | flags);
        context = window ? SDL_GL_CreateContext(window) : nullptr;
        return context != nullptr;
    };
    if (opens()) return;
    const std::string reason = SDL_GetError();
    // An old card may know no OpenGL ES 3. Mesa then has the processor draw, if it hears so before it starts anew.
    if (window) SDL_DestroyWindow(window);
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", true);
    const bool opened = opens();
    unsetenv("LIBGL_ALWAYS_SOFTWARE");  // for the browser that a link of the game opens
    if (!opened)
        throw std::runtime_error("cannot start OpenGL ES 3: " + reason + R"(
After an update of the graphics driver, restart the machine. Without a card or its driver
the game needs Mesa, on Debian the packages libegl-mesa0 and libgl1-mesa-dri.)");
}

Window::~Window() {
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::setIcon(const Picture& icon) {
    auto pixels = icon.pixels;
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), icon.width, icon.height, 32,
                                                              icon.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

glm::ivec2 Window::size() const {
    glm::ivec2 size;
    SDL_GetWindowSize(window, &size.x, &size.y);
    return size;
}

glm::ivec2 Window::pixels() const {
    glm::ivec2 pixels;
    SDL_GL_GetDrawableSize(window, &pixels.x, &pixels.y);
    return pixels;
}

void Window::bringBack() const {
    if (isPutAway()) SDL_RestoreWindow(window);  // else a maximised one shrinks
    SDL_RaiseWindow(window);
}

/// Under some window managers, one that was maximised is soon called so again, and no longer minimised.
bool Window::isPutAway() const { return SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN); }

void Window::swap() { SDL_GL_SwapWindow(window); }

std::optional<Window::Memory> Window::memory() {
    if (SDL_GetCurrentVideoDriver() != std::string("x11")) return {};
    SDL_Surface* surface = SDL_GetWindowSurface(window);
    if (!surface) return {};
    const glm::ivec2 size(surface->w, surface->h);
    if (surface->format->format == SDL_PIXELFORMAT_XRGB8888)
        return Memory{size, static_cast<uint32_t*>(surface->pixels), surface->pitch / 4};
    untranslated.resize(size_t(size.x) * size_t(size.y));
    return Memory{size, untranslated.data(), size.x};
}

void Window::translate(const SDL_Rect& part) {
    const SDL_Surface& to = *SDL_GetWindowSurface(window);
    if (to.format->format == SDL_PIXELFORMAT_XRGB8888) return;
    auto* first = static_cast<uint8_t*>(to.pixels) + part.y * to.pitch + part.x * to.format->BytesPerPixel;
    SDL_ConvertPixels(part.w, part.h, SDL_PIXELFORMAT_XRGB8888, &untranslated[size_t(part.y) * size_t(to.w) + part.x],
                      to.w * 4, to.format->format, first, to.pitch);
}

void Window::showMemory(const std::vector<glm::ivec4>& parts) {
    std::vector<SDL_Rect> rectangles;
    for (glm::ivec4 part : parts) {
        rectangles.push_back({part.x, part.y, part.z, part.w});
        translate(rectangles.back());
    }
    SDL_UpdateWindowSurfaceRects(window, rectangles.data(), int(rectangles.size()));
}
