/*
 * Runs the game in real time by turns. A turn sleeps until the next frame, takes the window's
 * events and asks the pacer how many frames are due. It then plays them one by one, each with its
 * share of the input, and after the last draws a picture if one is due or the window was
 * uncovered, then plays the sound. `framesDue` and `framesPlayed` carry the turn from one
 * `playFrame` to the next.
 */
#include "engine/app/window_loop.h"
#include "engine/device/display.h"
#include "engine/device/services.h"
#include "engine/engine.h"
#include <SDL.h>
#include <chrono>
#include <thread>

WindowLoop::WindowLoop(Window& window, Renderer& renderer, int picturesPerSecond)
    : window(window), renderer(renderer), pictures(picturesPerSecond), scaler(picturesPerSecond) {
    world().preloadScene = [this](const std::string& path) { return loader.prepare(path); };
    presenter.awaitMoment = [this] { awaitMoment(); };
}

// The hook captures this loop and its loader, so the world must not keep it beyond them.
WindowLoop::~WindowLoop() { world().preloadScene = nullptr; }

double WindowLoop::secondsNow() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void WindowLoop::run() {
    while (!deviceServices().quitWanted) playFrame();
    world().appQuit();
}

void WindowLoop::playFrame() {
    constexpr int framesBetweenReloads = 30;
    if (framesPlayed == framesDue) awaitFrames();
    // The wait can end with no frame due when the game quits, and the input would divide by that
    // zero.
    if (deviceServices().quitWanted) return;
    if (developmentBuild && world().frameNumber % framesBetweenReloads == 0 && ui::reload() && onTemplateSaved)
        onTemplateSaved();
    // With three frames due this passes 3, 2 and 1, so the last frame reaches the moment the
    // events were taken.
    input.playFrame(framesDue - framesPlayed);
    noticeLife();
    world().frame();
    if (++framesPlayed < framesDue) return;
    if (pictures.due(framesPlayed) || input.uncovered) show();
    else lastShownAt.reset();
    playSound();
}

void WindowLoop::awaitFrames() {
    framesDue = framesPlayed = 0;
    while (framesDue == 0 && !deviceServices().quitWanted) {
        std::this_thread::sleep_for(std::chrono::duration<double>(pacer.nextFrameAt() - secondsNow()));
        turnBegan = secondsNow();
        input.takeEvents();
        if (input.hidden) restWhileHidden();
        else framesDue = pacer.framesDue(secondsNow(), deviceServices().inFocus);
    }
    followWindowSize();
}

void WindowLoop::restWhileHidden() {
    if (speaker) speaker->rest();
    deviceServices().stopVibration();
    // Given no place to put it, SDL leaves the event in the queue for the next `takeEvents`.
    if (!deviceServices().quitWanted) SDL_WaitEvent(nullptr);
    pacer = FramePacer(secondsNow());
}

void WindowLoop::followWindowSize() {
    if (std::exchange(pixels, window.pixels()) == pixels) return;
    glm::ivec2 picture = Window::pictureIn(pixels);
    renderer.resize(picture.x, picture.y);
    input.uncovered = true;
}

void WindowLoop::noticeLife() {
    auto camera = Camera::main();
    const std::optional<View> now = camera ? std::optional(camera->now()) : std::nullopt;
    const bool touched = !world().input.empty() || !ui::fingers().empty();
    // The exchange stands first, so the new view is remembered even when a touch alone would
    // settle the answer.
    if (std::exchange(view, now) != now || touched || world().sceneLoading()) pictures.stir();
}

void WindowLoop::show() {
    const double now = secondsNow();
    Display::refreshed(float(now - std::exchange(lastPicture, now)));
    renderer.movingScale = scaler.scale();
    bool isNew = false;
    waited = 0;
    guarded("drawing", [&] { isNew = renderer.draw(); });
    if (input.uncovered) {
        input.uncovered = !presenter.showAll(renderer.picture());
        isNew = true;
    } else if (isNew) {
        presenter.show(renderer.picture(), renderer.changes());
    }

    const bool moved = isNew && renderer.viewMoved();
    const double shownAt = secondsNow(), before = lastShownAt.value_or(shownAt);
    const Shown shown{shownAt - turnBegan - waited, shownAt - before, moved ? renderer.movingScale : 1, isNew};
    lastShownAt = isNew ? std::optional(shownAt) : std::nullopt;
    if (moved) scaler.notePicture(shown.seconds);
    if (isNew) {
        size_t changedPixels = 0;
        for (Area area : renderer.changes()) changedPixels += area.size();
        pictures.noteChange(float(changedPixels) / float(renderer.picture().all().size()));
    }
    if (onShown) onShown(shown);
}

void WindowLoop::awaitMoment() {
    // The beat lies one frame before the next is due. If the picture is ready 4 ms after it and
    // `showAfter` answers 6 ms, the sleep is 2 ms; a moment already past gives none.
    const double ready = secondsNow(), beat = pacer.nextFrameAt() - World::frameLength;
    std::this_thread::sleep_for(std::chrono::duration<double>(beat + pace.showAfter(ready - beat) - ready));
    waited = secondsNow() - ready;
}

void WindowLoop::playSound() {
    if (!speaker) {  // these may be slow to open, so the first picture comes first
        logs::info("the first picture is on the screen");
        speaker.emplace();
        rumble.emplace();
    }
    speaker->play(sounds().voices());
}
