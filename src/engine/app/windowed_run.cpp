// The game in a window, in real time.
#include "engine/app/application.h"
#include "engine/app/session.h"
#include "engine/app/window_loop.h"
#include "engine/core/missing.h"
#include "engine/device/http.h"
#include "engine/device/services.h"
#include "engine/engine.h"
#include "engine/script/opening.h"
#include "engine/script/player.h"
#include <SDL.h>
#include <random>
#include <utility>

namespace {
std::string playersFolder(const std::string& name) {
    // SDL allocates the path, so SDL must free it, even if copying it into the result throws.
    std::unique_ptr<char, decltype(&SDL_free)> folder(SDL_GetPrefPath("", name.c_str()), SDL_free);
    if (!folder)
        throw std::runtime_error(std::string("there is no folder for saves; name one with --save: ") + SDL_GetError());
    return folder.get();
}

std::string systemLocale() {
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        std::string locale = std::getenv(variable) ? std::getenv(variable) : "";
        // The first variable that is not empty decides, so LC_ALL=C gives "en" even beside
        // LANG=de_DE. Names such as C.UTF-8 count as C, and others are returned whole, with their
        // encoding.
        if (!locale.empty()) return locale.starts_with('C') || locale == "POSIX" ? "en" : locale;
    }
    return "en";
}

void connectToMachine() {
    http().online = true;
    deviceServices().inRealTime = true;
    deviceServices().browser = [](const std::string& url) {
        if (SDL_OpenURL(url.c_str()) != 0) logs::warning("no browser opens " + url + ": " + SDL_GetError());
    };
}

void showIcon(Window& window, const std::string& file) {
    std::string bytes;
    const bool found = resources().read(file, bytes);
    if (auto icon = Picture::fromPng(bytes)) window.setIcon(*icon);
    else reportMissing("picture", file, found ? "not a PNG file" : "no such file");
}

void playUnseen(const Script& script) {
    ScriptStage stage;
    ScriptPlayer::Progress progress;
    ScriptPlayer(stage, progress).play(script);
}
}

void Application::playInWindow(const Options& given) const {
    Window window(title, given.size);
    Options options = given;
    // The session gets the size of the picture inside the window, worked out just as the loop does
    // when the window changes.
    options.size = Window::pictureIn(window.pixels());
    // Looking at one screen may skip the tutorial, so it leaves the player's own save alone.
    if (options.saveFolder.empty() && options.open.empty()) options.saveFolder = playersFolder(saveName);
    if (options.language.empty()) options.language = systemLocale();
    if (!options.seed) options.seed = int(std::random_device()());

    Session session(options);
    Renderer& renderer = session.startDrawing();
    showIcon(window, icon);
    connectToMachine();
    world().openScene(firstScene);
    auto open = [&] { playUnseen(Script::opening(options.open)); };
    // This runs before the loop sets its preload hook, so the first opening goes without it, as
    // the later ones do.
    if (!options.open.empty()) open();
    // Built last, the loop is destroyed first, while the window and the renderer it refers to
    // still live.
    WindowLoop loop(window, renderer, options.picturesPerSecond);
    bool failed = false;  // what a mistake has kept from opening comes once that is mended
    if (!options.open.empty())
        loop.onTemplateSaved = [&] {
            auto preload = std::exchange(world().preloadScene, nullptr);  // its steps outlast a script's patience
            // `clearAfterLooking` is asked at each save, even after a failure. An opening that
            // failed is tried again at the next save whatever the answer, until one succeeds.
            if (clearAfterLooking(options.open) || failed) failed = !guarded("--open", open);
            world().preloadScene = std::move(preload);
        };
    loop.run();
}
