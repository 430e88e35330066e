#include "engine/device/event_times.h"
#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/extensions/XInput2.h>
#include <chrono>

namespace {
constexpr Uint32 unknown = 0;

Uint32 timeOf(const XEvent& event) {
    switch (event.type) {
    case KeyPress:
    case KeyRelease: return Uint32(event.xkey.time);
    case ButtonPress:
    case ButtonRelease: return Uint32(event.xbutton.time);
    case MotionNotify: return Uint32(event.xmotion.time);
    case GenericEvent: return event.xcookie.data ? Uint32(static_cast<XIEvent*>(event.xcookie.data)->time) : unknown;
    }
    return unknown;
}

/// How long ago, in milliseconds: the server counts them on the machine's steady clock, as we can.
Uint32 ageOf(Uint32 time) {
    constexpr int oldest = 10'000;  // beyond it, the server is another machine with a clock of its own
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    const auto age = Sint32(Uint32(std::chrono::duration_cast<std::chrono::milliseconds>(now).count()) - time);
    return time != unknown && age > 0 && age < oldest ? Uint32(age) : 0;
}

bool isNewTouch(const XEvent& event) { return event.type == GenericEvent && event.xcookie.evtype == XI_RawTouchBegin; }

/// An SDL 2 that runs on SDL 3 would queue an event as it was before its stamp, so we queue it ourselves. Not texts:
/// with those, that SDL crashes.
bool isQueuedHere(Uint32 type) {
    return type == SDL_KEYDOWN || type == SDL_KEYUP || (type >= SDL_MOUSEMOTION && type <= SDL_MOUSEWHEEL) ||
           (type >= SDL_FINGERDOWN && type <= SDL_FINGERMOTION);
}

bool isLeftButton(const SDL_Event& event) {
    return (event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_MOUSEBUTTONUP) &&
           event.button.button == SDL_BUTTON_LEFT;
}

/// Once another window has heard the button go up, SDL takes the next press for the old one and keeps it to itself.
void tellPress(const XEvent& event) {
    if (event.type != ButtonPress || event.xbutton.button != Button1) return;
    SDL_Event press{.button = {.type = SDL_MOUSEBUTTONDOWN,
                               .timestamp = SDL_GetTicks() - ageOf(timeOf(event)),
                               .button = SDL_BUTTON_LEFT,
                               .x = event.xbutton.x,
                               .y = event.xbutton.y}};
    SDL_PeepEvents(&press, 1, SDL_ADDEVENT, 0, 0);
}

/// SDL shows each event of the server before it makes its own of it, but a finger's only afterwards. When one comes
/// down to fetch the window, it is told late: after the focus, and much else. So its raw event tells the time.
int stamp(void*, SDL_Event* event) {
    static thread_local Uint32 shown = unknown, cameDown = unknown;
    static thread_local bool isPressed = false;  // the left button, as far as SDL knows
    if (event->type == SDL_SYSWMEVENT) {
        shown = unknown;
        if (event->syswm.msg->subsystem == SDL_SYSWM_X11) {
            const XEvent& ofServer = event->syswm.msg->msg.x11.event;
            shown = timeOf(ofServer);
            if (isNewTouch(ofServer)) cameDown = shown;
            if (isPressed) tellPress(ofServer);
        }
        return false;  // nobody else reads these
    }
    if (isLeftButton(*event)) isPressed = event->type == SDL_MOUSEBUTTONDOWN;
    if (event->type != SDL_WINDOWEVENT)
        event->common.timestamp -= ageOf(event->type == SDL_FINGERDOWN ? cameDown : shown);
    if (!isQueuedHere(event->type)) return true;
    SDL_PeepEvents(event, 1, SDL_ADDEVENT, 0, 0);
    return false;
}
}

void stampEventsWhenTheyHappen() {
    SDL_SetEventFilter(stamp, nullptr);
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
}
