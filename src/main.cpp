#include "engine/draw/renderer.h"
#include "engine/engine.h"
#include <SDL.h>
#include <cstdio>
#include <fstream>

/// gasket TEMPLATE PICTURE: draws one template off-screen.
int main(int count, char** arguments) {
    if (count != 3) return std::puts("gasket TEMPLATE PICTURE"), 2;
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_Init(SDL_INIT_VIDEO);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_Window* window = SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL);
    if (!window || !SDL_GL_CreateContext(window)) return std::puts(SDL_GetError()), 1;

    ShippedFiles shipped;
    MemoryFiles saved;
    useFiles(shipped, saved);
    World game;
    ui::start();
    Renderer renderer(768, 1366);
    createTemplate(arguments[1]);
    for (int frame = 0; frame < 72; ++frame) game.frame();
    std::ofstream(arguments[2]) << renderer.capture().toPng();
}
