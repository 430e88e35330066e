// X has a Window, a Font and a KeyCode of its own, so this file sees no other header of ours.
#include "engine/device/event_times.h"
#include <gtest/gtest.h>

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/extensions/XInput2.h>
#include <chrono>

namespace {
struct EventTimes : testing::Test {
    EventTimes() {
        SDL_InitSubSystem(SDL_INIT_EVENTS);
        stampEventsWhenTheyHappen();
    }
    ~EventTimes() override {
        // SDL keeps one filter for the whole process, so it would outlive the fixture.
        SDL_SetEventFilter(nullptr, nullptr);
        SDL_QuitSubSystem(SDL_INIT_EVENTS);
    }
};

/// As SDL does with each event of the server.
void show(const XEvent& ofServer) {
    SDL_SysWMmsg message;
    message.subsystem = SDL_SYSWM_X11;
    message.msg.x11.event = ofServer;
    SDL_Event event;
    event.type = SDL_SYSWMEVENT;
    event.syswm.msg = &message;
    SDL_EventFilter filter;
    void* data;
    // Calls the filter that stampEventsWhenTheyHappen() installed directly, with no X server and
    // no queue. message can thus live on the stack.
    SDL_GetEventFilter(&filter, &data);
    filter(data, &event);
}

/// In milliseconds, as its stamp tells who reads it.
int ageOfNew(Uint32 type) {
    SDL_Event event;
    event.type = type;
    // Pushing stamps the event with the present and passes it through the filter, which may set
    // the stamp back. Peeping takes it out without asking the system for more events.
    SDL_PushEvent(&event);
    SDL_PeepEvents(&event, 1, SDL_GETEVENT, type, type);
    return int(SDL_GetTicks() - event.common.timestamp);
}

Uint32 now() {
    using namespace std::chrono;
    return Uint32(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}
}

TEST_F(EventTimes, TellWhenSomethingHappenedAndNotWhenItIsRead) {
    // A time of 5 s ago is believed. One a minute old or a minute ahead is taken for another
    // clock's, and 0 for no time at all, so those events count as happening now.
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
}

TEST_F(EventTimes, TellWhenAFingerCameDownThatMovedBeforeTheWindowHeardOfIt) {
    // The begin is 5 s old and the move is new; the finger-down event must take its age from the
    // begin.
    XIRawEvent down{.time = now() - 5000}, moved{.time = now()};
    show({.xcookie = {.type = GenericEvent, .evtype = XI_RawTouchBegin, .data = &down}});
    show({.xcookie = {.type = GenericEvent, .evtype = XI_RawTouchUpdate, .data = &moved}});
    show({.type = FocusIn});
    EXPECT_NEAR(ageOfNew(SDL_FINGERDOWN), 5000, 1000);
}

TEST_F(EventTimes, APressIsToldOnceAlsoWhenTheLastOneEndedOverAnotherWindow) {
    auto told = [](Uint32 type) {  // by SDL, which tells no second press without a release
        SDL_Event event{.button = {.type = type, .button = SDL_BUTTON_LEFT}};
        SDL_PushEvent(&event);
        SDL_FlushEvent(type);
    };
    const XEvent press{.xbutton = {.type = ButtonPress, .time = now() - 5000, .x = 30, .y = 40, .button = Button1}};
    // Shows a press and returns the one our filter added to the queue, or an empty one with type
    // 0.
    auto toldByUs = [&] {
        show(press);
        SDL_Event event{};
        return SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONDOWN)
                   ? event.button
                   : SDL_MouseButtonEvent{};
    };
    EXPECT_EQ(toldByUs().type, 0u);
    // SDL now believes the button is down and would swallow the next press, so ours has to step in
    // with the server's place and time. After the release SDL tells presses itself again.
    told(SDL_MOUSEBUTTONDOWN);
    const SDL_MouseButtonEvent again = toldByUs();
    EXPECT_EQ(again.type, Uint32(SDL_MOUSEBUTTONDOWN));
    EXPECT_EQ(std::pair(again.x, again.y), std::pair(30, 40));
    EXPECT_NEAR(int(SDL_GetTicks() - again.timestamp), 5000, 1000);
    told(SDL_MOUSEBUTTONUP);
    EXPECT_EQ(toldByUs().type, 0u);
}
