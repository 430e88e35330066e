#include "engine/device/screen_saver.h"
#include <SDL.h>
#include <SDL_syswm.h>

template<class Function> static Function* fromSaverLibrary(const char* name) {
    static void* const library = SDL_LoadObject("libXss.so.1");  // SDL, too, goes without it where it is missing
    return library ? reinterpret_cast<Function*>(SDL_LoadFunction(library, name)) : nullptr;
}

/// Where the desktop has no service for it, SDL has the X server keep the screen awake, but never ends that.
static void endWatchOfServer() {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    if (!window || !SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
    Display* display = info.info.x11.display;
    int events, errors;
    auto* isThere = fromSaverLibrary<Bool(Display*, int*, int*)>("XScreenSaverQueryExtension");
    auto* suspend = fromSaverLibrary<void(Display*, Bool)>("XScreenSaverSuspend");
    if (isThere && suspend && isThere(display, &events, &errors)) suspend(display, False);
}

void keepScreenAwake(bool awake) {
    if (awake) return SDL_DisableScreenSaver();
    SDL_EnableScreenSaver();
    endWatchOfServer();
}
