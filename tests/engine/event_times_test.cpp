// X has a Window, a Font and a KeyCode of its own, so this file sees no other header of ours.
#include "engine/device/event_times.h"
#include <gtest/gtest.h>

#include <SDL.h>
#include <SDL_syswm.h>
#include <chrono>

TEST(EventTimes, TellWhenSomethingHappenedAndNotWhenItIsRead) {
    using namespace std::chrono;
    stampEventsWhenTheyHappen();
    const auto now = Uint32(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
    const struct {
        const char* clock;
        Uint32 told;
        int age;
    } cases[] = {{"ours", now - 5000, 5000},
                 {"of another machine", now - 60'000, 0},
                 {"ahead", now + 60'000, 0},
                 {"none", 0, 0}};
    for (const auto& [clock, told, age] : cases) {
        SDL_SysWMmsg message;
        message.subsystem = SDL_SYSWM_X11;
        message.msg.x11.event.type = KeyPress;
        message.msg.x11.event.xkey.time = told;
        SDL_Event fromServer, key;
        fromServer.type = SDL_SYSWMEVENT;
        fromServer.syswm.msg = &message;
        key.type = SDL_KEYDOWN;
        SDL_PushEvent(&fromServer);
        SDL_PushEvent(&key);
        EXPECT_NEAR(int(SDL_GetTicks() - key.common.timestamp), age, 1000) << clock;
    }
    SDL_SetEventFilter(nullptr, nullptr);
    SDL_FlushEvent(SDL_KEYDOWN);
}
