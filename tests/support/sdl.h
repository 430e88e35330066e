#pragma once
#include <SDL.h>

/// The next Debian has SDL 3 behind SDL 2's names. It crashes at words that are put among its events, does not stop the
/// motors of a pretended controller, looks for the next sound card by itself, and opens none anew while an earlier
/// Speaker still closes it. So a few tests can't run there.
inline bool isSdl3Behind() {
    SDL_version sdl;
    SDL_GetVersion(&sdl);
    return sdl.patch >= 50;
}
