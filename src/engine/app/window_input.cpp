#include "engine/app/window_input.h"
#include "engine/device/screen_saver.h"
#include "engine/device/services.h"
#include "engine/engine.h"
#include "engine/ui/second_tap.h"
#include <SDL.h>
#include <algorithm>
#include <utility>

static constexpr int64_t lifted = INT64_MIN;  // in place of the id of a finger

static std::optional<KeyCode> keyCodeOf(SDL_Keysym key) {
    switch (key.sym) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return KeyCode::back;
    case SDLK_LEFT: return KeyCode::left;
    case SDLK_RIGHT: return KeyCode::right;
    case SDLK_UP: return KeyCode::up;
    case SDLK_DOWN: return KeyCode::down;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return KeyCode::enter;
    case SDLK_BACKSPACE: return KeyCode::backspace;
    case SDLK_TAB: return KeyCode::tab;
    }
    // By their place: on some layouts the digits need the shift key.
    if (key.scancode >= SDL_SCANCODE_1 && key.scancode <= SDL_SCANCODE_9)
        return KeyCode('1' + key.scancode - SDL_SCANCODE_1);
    return key.sym >= ' ' && key.sym <= '~' ? std::optional(KeyCode(key.sym)) : std::nullopt;
}

/// Not the news of loudspeakers and the like, which hold up what follows when another clock has stamped them.
static bool isOfHand(const SDL_Event& event) {
    return (event.type >= SDL_KEYDOWN && event.type <= SDL_MOUSEWHEEL) ||
           (event.type >= SDL_FINGERDOWN && event.type <= SDL_FINGERMOTION);
}

static bool isOfKeyboard(const SDL_Event& event) { return event.type >= SDL_KEYDOWN && event.type < SDL_MOUSEMOTION; }

static bool isDraft(const SDL_Event& event) {
    return event.type == SDL_TEXTEDITING || event.type == SDL_TEXTEDITING_EXT;
}

/// A key's own letter is told right after the key, what an input method types only after all keys of the moment.
static bool hasLetter(const SDL_Event& event) {
    const SDL_Keycode key = event.type == SDL_KEYDOWN ? event.key.keysym.sym : SDLK_UNKNOWN;
    const bool isModifier = key >= SDLK_LCTRL;
    return key >= ' ' && key != SDLK_KP_ENTER && !isModifier;
}

static std::string wordsOf(const SDL_Event& event) {
    if (event.type != SDL_TEXTEDITING_EXT) return event.type == SDL_TEXTINPUT ? event.text.text : event.edit.text;
    return std::unique_ptr<char, decltype(&SDL_free)>(event.editExt.text, SDL_free).get();
}

/// Natively or through Xwayland.
static bool isUnderWayland() { return SDL_getenv("WAYLAND_DISPLAY"); }

static bool happenedUntil(uint32_t moment, const SDL_Event& event) {
    return int32_t(event.common.timestamp - moment) <= 0;  // the count starts again after 49 days
}

/// Whether the one lifts what the other has pressed.
static bool lifts(const SDL_Event& up, const SDL_Event& down) {
    switch (up.type) {
    case SDL_KEYUP: return down.type == SDL_KEYDOWN && down.key.keysym.scancode == up.key.keysym.scancode;
    case SDL_MOUSEBUTTONUP: return down.type == SDL_MOUSEBUTTONDOWN && down.button.button == up.button.button;
    case SDL_FINGERUP: return down.type == SDL_FINGERDOWN && down.tfinger.fingerId == up.tfinger.fingerId;
    }
    return false;
}

WindowInput::WindowInput(const Window& window, std::function<uint32_t()> clock, std::function<double()> asleep)
    : window(window), clock(std::move(clock)), asleep(std::move(asleep)), sleptBefore(this->asleep()),
      takenAt(this->clock()), playedUntil(takenAt) {}

void WindowInput::takeEvents() {
    if (world().frameNumber != noTapsSince) noTaps.reset();
    const bool begins = ui::typing() && !SDL_IsTextInputActive();
    if (begins) startTyping();
    if (!ui::typing() && SDL_IsTextInputActive()) SDL_StopTextInput();
    noticeSleep();
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);  // an SDL 2 that runs on SDL 3 ends it when sound or controllers start
    bool composes = begins || (ui::typing() && !ui::typing()->draft.empty());  // else letters may come without a key
    for (SDL_Event event, before{}; SDL_PollEvent(&event); before = event) {
        composes |= isDraft(event);
        if (event.type == SDL_QUIT) deviceServices().quit();
        else if (event.type == SDL_WINDOWEVENT) takeWindowChange(event);
        else if (isDraft(event) || (event.type == SDL_TEXTINPUT && composes && !hasLetter(before)))
            takeWords(event, begins);
        else if (isOfHand(event) && !bringsWindowBack(event)) waiting.push_back(event);
    }
    takenAt = clock();
}

void WindowInput::startTyping() {
    const SDL_Rect place = placeOf(ui::typing()->node());
    SDL_SetTextInputRect(&place);  // an input method lists there what a word may mean
    SDL_StartTextInput();
}

void WindowInput::noticeSleep() {
    constexpr double shortest = 1;  // seconds: two clocks are never read in the same moment
    const double slept = asleep() - sleptBefore;
    if (slept < shortest) return;
    sleptBefore += slept;
    if (hidden) return;
    forgetWaiting();
    letGo();
    tellOfSleep(std::llround(slept));
}

/// The press that fetches the window from behind another is told just before or after the news of the focus. It was not
/// meant for what it met, and neither is that of a finger beside it or the rest of a double click.
bool WindowInput::bringsWindowBack(const SDL_Event& event) {
    if (event.type != SDL_MOUSEBUTTONDOWN && event.type != SDL_FINGERDOWN) return false;
    const bool byMouse = event.type == SDL_MOUSEBUTTONDOWN;
    // Where the focus follows the mouse, it may come just before a click that is meant. An X server tells the two apart
    // by the click's time, but not one that runs under Wayland.
    const bool isTold = byMouse && !isUnderWayland();
    const uint32_t toAim = isTold ? 0 : 100;  // milliseconds: no hand is so quick after turning here by keyboard
    if (std::exchange(away, false)) backSince = event.common.timestamp;
    if (backSince && !happenedUntil(*backSince + toAim, event)) backSince.reset();
    if (!backSince) return false;
    ui::fetchedWindow(onCanvas(byMouse ? vec2(event.button.x, event.button.y)
                                       : vec2(event.tfinger.x, event.tfinger.y) * vec2(window.size())));
    return true;
}

void WindowInput::playFrame(int framesLeft) {
    playedUntil += (takenAt - playedUntil) / uint32_t(framesLeft);
    auto next = waiting.begin();
    auto endsAtOnce = [&] {  // nobody would see it held
        return std::any_of(waiting.begin(), next, [&](const SDL_Event& earlier) { return lifts(*next, earlier); });
    };
    for (; next != waiting.end() && happenedUntil(playedUntil, *next) && !endsAtOnce(); ++next) take(*next);
    waiting.erase(waiting.begin(), next);
}

void WindowInput::take(const SDL_Event& event) {
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP: return takeKey(event);
    case SDL_TEXTINPUT: return ui::type(event.text.text);
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: return takeTouch(event);
    case SDL_MOUSEWHEEL: return ui::wheel(mouse, {event.wheel.preciseX, event.wheel.preciseY});
    case SDL_MOUSEMOTION:
        mouse = onCanvas({event.motion.x, event.motion.y});
        if (mouseDown) ui::finger(mouse, true);
        return;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button != SDL_BUTTON_LEFT) return;
        mouse = onCanvas({event.button.x, event.button.y});
        mouseDown = event.type == SDL_MOUSEBUTTONDOWN;
        return ui::finger(mouse, mouseDown);
    case SDL_WINDOWEVENT: {  // the focus has gone, and all that came before it is done
        // An X server of its own tells of touches to their end. One may have taken the focus along, and bring it back.
        const bool touchesToo = isUnderWayland();
        return letGo(touchesToo);
    }
    }
}

void WindowInput::takeKey(const SDL_Event& event) {
    auto key = keyCodeOf(event.key.keysym);
    if (!key) return;
    if (event.type == SDL_KEYUP) return world().keys.release(*key);
    if (!ui::typing()) {
        if (!event.key.repeat) world().keys.press(*key);
    } else if (key == KeyCode::backspace) {
        ui::type("\b");
    } else if (key == KeyCode::enter || key == KeyCode::back) {
        ui::type("\n");
    }
}

/// When the focus goes, some input methods type their draft and others forget it. It stays until it is typed. What one
/// types when it is stopped is told only as the next field begins, and the field before has kept it.
void WindowInput::takeWords(const SDL_Event& event, bool areLate) {
    const std::string words = wordsOf(event);
    if (areLate) return;
    if (event.type == SDL_TEXTINPUT) {
        ui::draft({});
        ui::type(words);
    } else if (!away || !words.empty()) {
        ui::draft(words);
    }
}

void WindowInput::takeTouch(const SDL_Event& event) {
    const SDL_TouchFingerEvent& touch = event.tfinger;
    if (SDL_GetTouchDeviceType(touch.touchId) != SDL_TOUCH_DEVICE_DIRECT) return;  // a touchpad moves the mouse
    size_t number = std::ranges::find(touches, touch.fingerId) - touches.begin();
    if (number == touches.size() && event.type != SDL_FINGERDOWN) return;  // it was taken off the screen
    if (number == touches.size()) number = std::ranges::find(touches, lifted) - touches.begin();
    if (number == touches.size()) touches.emplace_back();
    bool down = event.type != SDL_FINGERUP;
    touches[number] = down ? touch.fingerId : lifted;
    ui::finger(onCanvas(vec2(touch.x, touch.y) * vec2(window.size())), down, int(number));
}

void WindowInput::takeWindowChange(const SDL_Event& event) {
    switch (event.window.event) {
    case SDL_WINDOWEVENT_EXPOSED: uncovered = true; break;
    case SDL_WINDOWEVENT_CLOSE: takeClosing(event.window.timestamp); break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        away = true;
        waiting.push_back(event);  // only another window may hear what goes up now
        keepScreenAwake(false);
        if (std::exchange(deviceServices().inFocus, false)) deviceServices().focusLost();
        break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        if (std::exchange(away, false)) backSince = event.window.timestamp;  // a new window was not fetched
        world().input.push_back([] {
            if (ui::typing()) ui::typing()->keepDraft();  // the input method begins anew
        });
        keepScreenAwake(true);
        deviceServices().inFocus = true;
        break;
    case SDL_WINDOWEVENT_MINIMIZED:
        forgetWaiting();
        letGo();
        if (!std::exchange(hidden, true)) world().appPaused(true);
        break;
    case SDL_WINDOWEVENT_SHOWN:
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_RESTORED:
        if (!window.isPutAway() && std::exchange(hidden, false)) world().appPaused(false);
        break;
    }
}

/// A double click on the window's cross is one closing: the second click must not answer what the first has asked.
void WindowInput::takeClosing(uint32_t time) {
    if (time < closesFrom) return;
    closesFrom = time + uint32_t(slowestSecondTap * 1000);
    deviceServices().closeWindow();
    if (!deviceServices().quitWanted) window.bringBack();
}

/// All but what has been typed.
void WindowInput::forgetWaiting() {
    std::erase_if(waiting, [](const SDL_Event& event) { return !ui::typing() || !isOfKeyboard(event); });
}

/// A window that is put away hears of no finger or key going up.
void WindowInput::letGo(bool touchesToo) {
    auto lift = [&](int finger) {
        noTaps.emplace();
        noTapsSince = world().frameNumber;
        ui::finger(mouse, false, finger);
    };
    if (std::exchange(mouseDown, false)) lift(0);
    for (size_t number = 0; touchesToo && number < touches.size(); ++number)
        if (std::exchange(touches[number], lifted) != lifted) lift(int(number));
    for (int key = 0; key <= UINT8_MAX; ++key) world().keys.release(KeyCode(key));
}

SDL_Rect WindowInput::placeOf(const Node& node) const {
    const vec2 whole = window.size(), picture = Window::pictureIn(window.size()), half = ui::sizeOf(&node) / 2.0f;
    auto inWindow = [&](vec2 fromMiddle) {
        vec2 point = ui::pointAt(ui::placeOf(&node, fromMiddle));
        return point / ui::screen().size * picture + (whole - picture) / 2.0f;
    };
    const vec2 corner = inWindow(half * vec2(-1, 1)), size = inWindow(half * vec2(1, -1)) - corner;
    return {int(corner.x), int(corner.y), int(size.x), int(size.y)};
}

vec2 WindowInput::onCanvas(vec2 inWindow) const {
    vec2 whole = window.size(), picture = Window::pictureIn(window.size());
    return (inWindow - (whole - picture) / 2.0f) / picture * ui::screen().size;
}
