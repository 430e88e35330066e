// The game in a window, in real time.
#include "engine/app/application.h"
#include "engine/app/frame_pacer.h"
#include "engine/app/session.h"
#include "engine/app/window_input.h"
#include "engine/device/display.h"
#include "engine/device/http.h"
#include "engine/device/services.h"
#include "engine/device/speaker.h"
#include "engine/draw/renderer.h"
#include "engine/draw/scene_loader.h"
#include "engine/engine.h"
#include "engine/script/player.h"
#include <SDL.h>
#include <chrono>
#include <random>
#include <thread>
#include <utility>

namespace {
double secondsNow() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

std::string playersFolder(const std::string& name) {
    std::unique_ptr<char, decltype(&SDL_free)> folder(SDL_GetPrefPath("", name.c_str()), SDL_free);
    if (!folder)
        throw std::runtime_error(std::string("there is no folder for saves; name one with --save: ") + SDL_GetError());
    return folder.get();
}

std::string systemLocale() {
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        std::string locale = std::getenv(variable) ? std::getenv(variable) : "";
        if (!locale.empty()) return locale.starts_with('C') || locale == "POSIX" ? "en" : locale;
    }
    return "en";
}

/// Drawn once and kept beside the saves, so that it tells nothing of the machine.
std::string installationId() {
    const std::string file = "device-id";
    std::string id;
    if (savedFiles().read(file, id) && !id.empty()) return id;
    std::random_device chance;
    while (id.size() < 32) id += "0123456789abcdef"[chance() % 16];
    savedFiles().write(file, id);
    return id;
}

void connectToMachine() {
    http().online = true;
    deviceServices().uniqueId = installationId();
    deviceServices().browser = [](const std::string& url) {
        if (SDL_OpenURL(url.c_str()) != 0) logs::warning("no browser opens " + url + ": " + SDL_GetError());
    };
}

void playUnseen(const Script& script) {
    ScriptStage stage;
    ScriptPlayer::Progress progress;
    ScriptPlayer(stage, progress).play(script);
}

class WindowLoop {
public:
    WindowLoop(Window& window, Renderer& renderer, int picturesPerSecond)
        : window(window), renderer(renderer), framesPerPicture(1 / (World::frameLength * picturesPerSecond)) {}

    void run() {
        while (!deviceServices().quitWanted) {
            input.takeEvents();
            if (input.hidden) rest();
            else playDueFrames();
        }
        world().appQuit();
    }

private:
    void rest() {
        if (speaker) speaker->pause(true);
        SDL_WaitEvent(nullptr);
        pacer = FramePacer(secondsNow());
    }

    void playDueFrames() {
        followWindowSize();
        int count = pacer.framesDue(secondsNow());
        for (int frame = 0; frame < count && !deviceServices().quitWanted; ++frame) playFrame();
        if (count > 0) {
            show(count);
            if (!speaker) {  // it may be slow to open, so the first picture comes first
                logs::info("the first picture is on the screen");
                speaker.emplace();
            }
            speaker->pause(false);
            speaker->play(sounds().voices());
        }
        std::this_thread::sleep_for(std::chrono::duration<double>(pacer.nextFrameAt() - secondsNow()));
    }

    void playFrame() {
        constexpr int framesBetweenReloads = 30;
        if (developmentBuild && world().frameNumber % framesBetweenReloads == 0) ui::reload();
        world().frame();
    }

    void followWindowSize() {
        if (std::exchange(pixels, window.pixels()) == pixels) return;
        glm::ivec2 picture = Window::pictureIn(pixels);
        renderer.resize(picture.x, picture.y);
        input.uncovered = true;
    }

    void show(int newFrames) {
        framesUnshown += newFrames;
        if (framesUnshown + Clocks::slack < framesPerPicture) return;
        framesUnshown = std::min(framesUnshown - framesPerPicture, 1.0);
        double now = secondsNow();
        Display::refreshed(float(now - std::exchange(lastTurn, now)));
        bool changed = false;
        guarded("drawing", [&] { changed = renderer.draw(); });
        if (!std::exchange(input.uncovered, false) && !changed) return;
        renderer.present(pixels.x, pixels.y);
        window.swap();
    }

    Window& window;
    Renderer& renderer;
    const double framesPerPicture;
    double framesUnshown = 0;
    double lastTurn = secondsNow();
    glm::ivec2 pixels{0};
    WindowInput input{window};
    FramePacer pacer{secondsNow()};
    std::optional<Speaker> speaker;
};
}

void Application::playInWindow(const Options& given) const {
    Window window(title, given.size);
    Options options = given;
    options.size = Window::pictureIn(window.pixels());
    // Looking at one screen may skip the tutorial, so it leaves the player's own save alone.
    if (options.saveFolder.empty() && options.open.empty()) options.saveFolder = playersFolder(saveName);
    if (options.language.empty()) options.language = systemLocale();
    if (!options.seed) options.seed = int(std::random_device()());
    templatesReload = developmentBuild;

    Session session(options);
    Renderer& renderer = session.startDrawing();
    connectToMachine();
    world().openScene(firstScene);
    if (!options.open.empty()) playUnseen(Script::opening(options.open));
    SceneLoader loader;  // only here: scripts must take the same frames on every machine
    world().preloadScene = [&](const std::string& path) { return loader.prepare(path); };
    WindowLoop(window, renderer, options.picturesPerSecond).run();
}
