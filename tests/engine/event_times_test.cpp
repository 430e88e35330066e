// X has a Window, a Font and a KeyCode of its own, so this file sees no other header of ours.
#include "engine/device/event_times.h"
#include <gtest/gtest.h>

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/extensions/XInput2.h>
#include <chrono>

namespace {
/// As SDL does with each event of the server.
void show(const XEvent& ofServer) {
    SDL_SysWMmsg message;
    message.subsystem = SDL_SYSWM_X11;
    message.msg.x11.event = ofServer;
    SDL_Event event;
    event.type = SDL_SYSWMEVENT;
    event.syswm.msg = &message;
    SDL_PushEvent(&event);
}

/// In milliseconds, as its stamp tells.
int ageOfNew(Uint32 type) {
    SDL_Event event;
    event.type = type;
    SDL_PushEvent(&event);
    SDL_FlushEvent(type);
    return int(SDL_GetTicks() - event.common.timestamp);
}

Uint32 now() {
    using namespace std::chrono;
    return Uint32(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}
}

TEST(EventTimes, TellWhenSomethingHappenedAndNotWhenItIsRead) {
    stampEventsWhenTheyHappen();
    const struct {
        const char* clock;
        Uint32 told;
        int age;
    } cases[] = {{"ours", now() - 5000, 5000},
                 {"of another machine", now() - 60'000, 0},
                 {"ahead", now() + 60'000, 0},
                 {"none", 0, 0}};
    for (const auto& [clock, told, age] : cases) {
        show({.xkey = {.type = KeyPress, .time = told}});
        EXPECT_NEAR(ageOfNew(SDL_KEYDOWN), age, 1000) << clock;
    }
    SDL_SetEventFilter(nullptr, nullptr);
}

TEST(EventTimes, TellWhenAFingerCameDownThatMovedBeforeTheWindowHeardOfIt) {
    stampEventsWhenTheyHappen();
    XIRawEvent down{.time = now() - 5000}, moved{.time = now()};
    show({.xcookie = {.type = GenericEvent, .evtype = XI_RawTouchBegin, .data = &down}});
    show({.xcookie = {.type = GenericEvent, .evtype = XI_RawTouchUpdate, .data = &moved}});
    show({.type = FocusIn});
    EXPECT_NEAR(ageOfNew(SDL_FINGERDOWN), 5000, 1000);
    SDL_SetEventFilter(nullptr, nullptr);
}
