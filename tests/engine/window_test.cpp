/*
 * Feeds SDL events to the input of an off-screen window and checks what reaches the game: keys,
 * taps, pauses, closing, and the words of an input method; the last test checks vibration. Events
 * are queued first, taken in together by takeEvents, handed on by playFrame, and answered by
 * components during the game's frames. Which events share one take is therefore part of what is
 * tested. Where time matters, the tests supply the clocks and stamps themselves, so nothing has to
 * wait.
 */
#include "engine/app/window_input.h"
#include "engine/device/rumble.h"
#include "engine/engine.h"
#include "engine/test/driver.h"
#include "support/sdl.h"
#include <gtest/gtest.h>

namespace {
// Remembers how each press ended, so that tests can tell a tap that counts (false) from one that
// was broken off (true). A press still held leaves no entry.
class Listener : public Component, public PointerListener {
public:
    void onPointerUp(const Pointer& pointer) override { ups.push_back(pointer.cancelled); }
    std::vector<bool> ups;  ///< whether each was cancelled
};

// Makes the desktop look like Wayland or X through the environment for as long as it lives. It is
// declared before the window and its input, so that both find the variable set and are gone before
// it is cleared.
struct Desktop {
    explicit Desktop(bool isWayland) {
        if (isWayland) setenv("WAYLAND_DISPLAY", "wayland-0", true);
        else unsetenv("WAYLAND_DISPLAY");
    }
    ~Desktop() { unsetenv("WAYLAND_DISPLAY"); }
};
}

TEST(Window, KeysAreHeldForAFrameAtLeastAndLetGoWithAllFingersWhenItIsPutAway) {
    Window window{Window::OffScreen()};
    TestGame game;
    WindowInput input(window);
    game.addFile("Pad.xml", R"(<TouchArea w="*" h="*"/>)");
    auto listener = createTemplate("Pad")->add<Listener>();
    auto send = [&](SDL_Event event) {
        SDL_PushEvent(&event);
        input.takeEvents();
        // A window that is put away plays no frames. What happened to it must come through once it
        // is restored.
        if (input.hidden) return;
        input.playFrame(1);
        game.frames();
    };
    auto button = [&](Uint32 type) { send({.button = {.type = type, .button = SDL_BUTTON_LEFT, .x = 8, .y = 8}}); };
    game.frames();
    SDL_Event loudspeaker{.adevice = {.type = SDL_AUDIODEVICEREMOVED, .timestamp = SDL_GetTicks() + 1'000'000}};
    SDL_PeepEvents(&loudspeaker, 1, SDL_ADDEVENT, 0, 0);  // holds up no key; `SDL_PushEvent` would stamp it anew
    SDL_Event pressed{.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_RIGHT}}};
    // Press and release wait in the queue together and are taken in at once. The key must still
    // count as held in the frame that follows, or a quick press would go unnoticed; the next call
    // of send finds it let go.
    SDL_PushEvent(&pressed);
    send({.key = {.type = SDL_KEYUP, .keysym = {.sym = SDLK_RIGHT}}});
    EXPECT_TRUE(world().keys.held(KeyCode::right));

    button(SDL_MOUSEBUTTONDOWN);
    EXPECT_FALSE(world().keys.held(KeyCode::right));
    // Now a finger and a key are both down, so that putting the window away has to end the two of
    // them.
    send({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_LEFT}}});
    ASSERT_EQ(ui::fingers().size(), 1u);
    ASSERT_TRUE(world().keys.held(KeyCode::left));

    send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_MINIMIZED}});
    send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_RESTORED}});
    // Moving the mouse with no button down must not bring the finger back.
    send({.motion = {.type = SDL_MOUSEMOTION, .x = 9, .y = 9}});
    EXPECT_TRUE(ui::fingers().empty());
    EXPECT_FALSE(world().keys.held(KeyCode::left));

    button(SDL_MOUSEBUTTONDOWN);
    button(SDL_MOUSEBUTTONUP);
    // The first press was broken off by minimizing, the second is an ordinary click and shows that
    // nothing was left stuck.
    EXPECT_EQ(listener->ups, (std::vector{true, false}));
}

TEST(Window, ATapCountsUntilAnotherTakesTheFocusAndAHoldEndsThereUnlessItsEndIsHeard) {
    const struct {
        const char* story;
        bool isWayland, isTouch, isReleased;
        // The expected endings: false for a tap that counts, true for a cancelled hold, and none
        // for the finger under X, which stays down although the focus has gone.
        std::vector<bool> ups;
    } cases[] = {
        {"a click under Wayland", true, false, true, {false}},
        {"a held button under Wayland", true, false, false, {true}},
        {"a held finger under Wayland", true, true, false, {true}},
        {"a click under X", false, false, true, {false}},
        {"a held button under X", false, false, false, {true}},
        {"a held finger under X", false, true, false, {}},
    };
    for (const auto& [story, isWayland, isTouch, isReleased, ups] : cases) {
        const Desktop desktop(isWayland);
        Window window{Window::OffScreen()};
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "1");  // pretends a touch screen
        TestGame game;
        WindowInput input(window);
        game.addFile("Pad.xml", R"(<TouchArea w="*" h="*"/>)");
        auto listener = createTemplate("Pad")->add<Listener>();
        // All events are queued before any is taken, so a release and the loss of focus after it
        // arrive in the same take, in this order.
        auto play = [&](std::vector<SDL_Event> events) {
            for (SDL_Event& event : events) SDL_PushEvent(&event);
            input.takeEvents();
            input.playFrame(1);
            game.frames();
        };
        auto button = [](Uint32 type) {
            return SDL_Event{.button = {.type = type, .button = SDL_BUTTON_LEFT, .x = 8, .y = 8}};
        };
        // The finger bears the id that SDL gives to touches made from the mouse. Its position is a
        // share of the window, so 0.5 is the middle.
        const SDL_Event focusLost{.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}},
            touch{.tfinger = {.type = SDL_FINGERDOWN, .touchId = SDL_MOUSE_TOUCHID, .x = 0.5f, .y = 0.5f}};
        game.frames();
        play({isTouch ? touch : button(SDL_MOUSEBUTTONDOWN)});
        // Without this, a press that never arrived would pass for the finger that is still held,
        // as both leave the list empty.
        ASSERT_EQ(ui::fingers().size(), 1u) << story;
        if (isReleased) play({button(SDL_MOUSEBUTTONUP), focusLost});
        else play({focusLost});
        EXPECT_EQ(listener->ups, ups) << story;
    }
}

TEST(Window, TheScreenStaysAwakeOnlyWhileTheGameIsInFront) {
    Window window{Window::OffScreen()};
    TestGame game;
    WindowInput input(window);
    // SDL asks the other way round: an enabled screen saver means that the screen may go dark.
    for (auto [change, maySleep] :
         {std::pair(SDL_WINDOWEVENT_FOCUS_GAINED, false), {SDL_WINDOWEVENT_FOCUS_LOST, true}}) {
        SDL_Event event{.window = {.type = SDL_WINDOWEVENT, .event = Uint8(change)}};
        SDL_PushEvent(&event);
        input.takeEvents();
        EXPECT_EQ(bool(SDL_IsScreenSaverEnabled()), maySleep) << change;
    }
}

TEST(Window, WhateverStartsLaterItHearsOfTheServersEventsWhichTellTheTimes) {
    Window window{Window::OffScreen()};
    TestGame game;
    WindowInput input(window);
    // This comes after the input was made, so switching the events on once at the start is not
    // enough; takeEvents has to do it again.
    SDL_EventState(SDL_SYSWMEVENT, SDL_DISABLE);  // as some versions of SDL do when sound starts
    input.takeEvents();
    EXPECT_EQ(SDL_EventState(SDL_SYSWMEVENT, SDL_QUERY), SDL_ENABLE);
}

TEST(Window, AMachineThatHasSleptWithTheGameOpenTellsItOnceAndWhen) {
    Window window{Window::OffScreen()};
    TestGame game;
    game.now = DateTime::of(2025, 11, 3, 22);
    // Seconds the machine has slept in all, as the input is told. It does not start at zero, so
    // only its growth may count.
    double asleep = 500;
    WindowInput input(window, SDL_GetTicks, [&] { return asleep; });
    std::string heard;
    game.world.appPaused.add(&game.world.root(), [&](bool away) {
        // Characters 11 to 15 of the device's time are hours and minutes. They show which time the
        // game believed in when it was told.
        heard += (away ? "away " : "back ") + world().clocks.device().text().substr(11, 5) + " ";
    });
    auto sleep = [&](double seconds) {
        asleep += seconds;
        game.now = game.now + int64_t(seconds);
    };
    auto happens = [&](SDL_WindowEventID change) {
        SDL_Event event{.window = {.type = SDL_WINDOWEVENT, .event = Uint8(change)}};
        SDL_PushEvent(&event);
        input.takeEvents();
        // Empties what was heard, so each check sees the news of its own event alone.
        return std::exchange(heard, {});
    };
    // Less than a second of sleep is not worth telling. The cast makes it 0, so the clock stands
    // still too.
    sleep(0.4);
    EXPECT_EQ(happens(SDL_WINDOWEVENT_EXPOSED), "");
    sleep(10 * hours);
    // Both are told after waking, yet "away" must carry the time at which the sleep began: 22:00,
    // and ten hours later 08:00.
    EXPECT_EQ(happens(SDL_WINDOWEVENT_EXPOSED), "away 22:00 back 08:00 ");
    // Only the clock moves here, not the sleep, so a changed clock alone must not pass for an
    // absence.
    game.now = game.now + hours;  // by hand
    EXPECT_EQ(happens(SDL_WINDOWEVENT_EXPOSED), "");

    EXPECT_EQ(happens(SDL_WINDOWEVENT_MINIMIZED), "away 09:00 ");
    sleep(2 * hours);
    // The game was already away when the machine fell asleep, so it hears only of its return, and
    // the sleep is not told again afterwards.
    EXPECT_EQ(happens(SDL_WINDOWEVENT_RESTORED), "back 11:00 ");
    EXPECT_EQ(happens(SDL_WINDOWEVENT_EXPOSED), "");
}

TEST(Window, ADoubleClickClosesItOnceAndMeetsNothingWhenItFetchesItFromBehindAnother) {
    enum Happening { focusLost, focusGained, press, pressBelow, cross };
    // Under Wayland a click that fetches the window back is swallowed, whether it is told before
    // or after the focus: 40 ms after it still belongs to it, 185 ms does not. A second press 300
    // ms after a swallowed one goes with it as a double click, while one 500 ms later counts.
    // Under X even the press after 40 ms counts. For the cross, 300 ms makes a double click and
    // 400 ms a new one.
    const struct {
        const char* story;
        std::vector<std::pair<Happening, uint32_t>> events;  ///< in the order in which they are told, with their times
        int taps, closings = 0;
        bool isWayland = true;
    } cases[] = {
        {"a click", {{focusLost, 1000}, {focusGained, 2015}, {press, 2000}}, 0},
        {"a double click", {{focusLost, 1000}, {focusGained, 2015}, {press, 2000}, {press, 2300}}, 0},
        {"and another click", {{focusLost, 1000}, {focusGained, 2015}, {press, 2000}, {press, 2300}, {press, 2800}}, 1},
        {"told before the focus", {{focusLost, 1000}, {press, 2000}, {focusGained, 2015}, {press, 2700}}, 1},
        {"told after the focus", {{focusLost, 1000}, {focusGained, 2000}, {press, 2040}}, 0},
        {"where it follows the mouse", {{focusLost, 1000}, {focusGained, 2000}, {press, 2040}}, 1, 0, false},
        {"in a new window", {{focusGained, 2000}, {press, 2040}}, 1},
        {"two fingers", {{focusLost, 1000}, {press, 2000}, {pressBelow, 2030}, {focusGained, 2040}}, 0},
        {"by keyboard", {{focusLost, 1000}, {focusGained, 2015}, {press, 2200}}, 1},
        {"nobody gives the focus back", {{focusLost, 1000}, {press, 2000}, {press, 2700}, {press, 2900}}, 2},
        {"a double click on the cross", {{cross, 1000}, {cross, 1300}}, 0, 1},
        {"and another", {{cross, 1000}, {cross, 1300}, {cross, 1700}}, 0, 2},
    };
    for (const auto& [story, events, taps, closings, isWayland] : cases) {
        const Desktop desktop(isWayland);
        Window window{Window::OffScreen()};
        TestGame game;
        // Starts before the earliest event, so that no story begins in the past.
        uint32_t now = 900;
        WindowInput input(window, [&] { return now; });
        game.addFile("Pad.xml", R"(<TouchArea w="*" h="*"/>)");
        auto listener = createTemplate("Pad")->add<Listener>();
        int closed = 0;
        // Counts how often the game is asked, and agrees each time.
        deviceServices().asksBeforeClosing = [&] { return ++closed > 0; };
        // The stories depend on the times, so the stamps must arrive as they are given here.
        auto tell = [&](SDL_Event event) { SDL_PeepEvents(&event, 1, SDL_ADDEVENT, 0, 0); };
        for (auto [happening, time] : events) {
            // SDL_WINDOWEVENT_NONE is zero, so below change also tells the events of the window
            // from presses.
            const Uint8 change = happening == focusLost     ? SDL_WINDOWEVENT_FOCUS_LOST
                                 : happening == focusGained ? SDL_WINDOWEVENT_FOCUS_GAINED
                                 : happening == cross       ? SDL_WINDOWEVENT_CLOSE
                                                            : SDL_WINDOWEVENT_NONE;
            if (change) tell({.window = {.type = SDL_WINDOWEVENT, .timestamp = time, .event = change}});
            const int y = happening == pressBelow ? 15 : 8;
            for (Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP})
                if (!change)
                    tell({.button = {.type = type, .timestamp = time, .button = SDL_BUTTON_LEFT, .x = 8, .y = y}});
            // Lets the game live on until the event is due, at about sixty frames a second. An
            // event told late, such as the press of 2000 after the focus of 2015, finds the clock
            // already past it and waits for nothing.
            while (now < time) {
                game.frames();
                now += 17;
            }
            input.takeEvents();
            // Press and release came in one take, so a single frame may not be enough for both.
            for (int frame = 0; frame < 3; ++frame) {
                input.playFrame(1);
                game.frames();
            }
        }
        EXPECT_EQ(std::ranges::count(listener->ups, false), taps) << story;
        EXPECT_EQ(closed, closings) << story;
    }
}

TEST(Window, WhatAnInputMethodHoldsStaysOnceAndInItsPlaceHoweverLateItIsTold) {
    if (isSdl3Behind()) GTEST_SKIP();
    // Short words go into the event itself, and the strict comparison leaves room for the closing
    // zero. Typed words can use the draft's event, as both have their text in the same place.
    // Longer ones, like the twelve kana of 36 bytes below, need a pointer to memory from SDL,
    // which whoever takes the event frees, so such an event may be queued only once.
    auto words = [](Uint32 type, const std::string& words) {
        SDL_Event event{.edit = {.type = type}};
        if (words.size() < sizeof(event.edit.text)) words.copy(event.edit.text, words.size());
        else event.editExt = {.type = SDL_TEXTEDITING_EXT, .text = SDL_strdup(words.c_str())};
        return event;
    };
    auto draft = [&](const std::string& held) { return words(SDL_TEXTEDITING, held); };
    auto typed = [&](const std::string& typed) { return words(SDL_TEXTINPUT, typed); };
    auto key = [](SDL_Keycode key) { return SDL_Event{.key = {.type = SDL_KEYDOWN, .keysym = {.sym = key}}}; };
    auto change = [](SDL_WindowEventID change) {
        return SDL_Event{.window = {.type = SDL_WINDOWEVENT, .event = Uint8(change)}};
    };
    // An empty draft is how an input method says that it holds nothing any more.
    const SDL_Event none = draft(""), focusLost = change(SDL_WINDOWEVENT_FOCUS_LOST),
                    focusGained = change(SDL_WINDOWEVENT_FOCUS_GAINED), putAway = change(SDL_WINDOWEVENT_MINIMIZED),
                    restored = change(SDL_WINDOWEVENT_RESTORED);
    // An input method may send the space that ends a word before the word itself, yet the space
    // belongs behind it: " " and then "글" must become "글 ". With no draft around, as with "a" and
    // "é", the order stays as told. Words held when the focus goes must neither vanish nor come
    // twice, even if they are typed only after the window was put away.
    const struct {
        const char *story, *kept;
        // Each inner list is taken in at once, so the same events spread over more pictures are
        // another case.
        std::vector<std::vector<SDL_Event>> told;  ///< for each picture, in SDL's order
    } cases[] = {
        {"a space ends the word", "글 ", {{draft("글")}, {key(SDLK_SPACE), typed(" "), typed("글"), none}}},
        {"in a late picture", "글 ㅎ", {{key(SDLK_SPACE), typed(" "), draft("글"), typed("글"), none, draft("ㅎ")}}},
        {"and Shift is pressed",
         "글 ",
         {{draft("글")}, {key(SDLK_SPACE), typed(" "), key(SDLK_LSHIFT), typed("글"), none}}},
        {"so does Enter", "글", {{draft("글")}, {key(SDLK_RETURN), typed("글"), none}}},
        {"on either side", "글", {{draft("글")}, {key(SDLK_KP_ENTER), typed("글"), none}}},
        {"a letter of a keyboard on the screen", "aé", {{key(SDLK_a), typed("a"), typed("é")}}},
        {"typed when the focus goes",
         "글",
         {{draft("그")}, {focusLost, draft("글"), typed("글"), none}, {focusGained}}},
        {"a long one", "さくらじどうしゃはんばい", {{draft("さくらじどうしゃはんばい")}}},
        {"forgotten there", "글ㅎ", {{draft("글")}, {focusLost, none}, {focusGained, draft("ㅎ")}}},
        {"put away", "글", {{draft("글")}, {focusLost, putAway}, {typed("글"), none}, {restored, focusGained}}},
        {"put away just after four keys",
         "ac",
         {{key(SDLK_a), typed("a"), key(SDLK_b), typed("b"), key(SDLK_BACKSPACE), key(SDLK_c), typed("c"), focusLost,
           putAway},
          {restored, focusGained}}},
    };
    for (const auto& [story, kept, told] : cases) {
        Window window{Window::OffScreen()};
        TestGame game;
        WindowInput input(window);
        game.addFile("Pad.xml", R"(<Row><Field name="Name"/></Row>)");
        auto field = createTemplate("Pad")->findBelow<TextField>();
        auto hear = [&](std::vector<SDL_Event> events) {
            for (SDL_Event& event : events) SDL_PushEvent(&event);
            input.takeEvents();
            // Stops as soon as the window is hidden, so the events that follow meet an input that
            // has played no frame since.
            for (int frame = 0; frame < 3 && !input.hidden; ++frame) {
                input.playFrame(1);
                game.frames();
            }
        };
        hear({});
        field->edit();
        hear({typed("다"), key(SDLK_1), typed("1")});  // the first was meant for another field
        for (const auto& events : told) hear(events);
        // The 1 in front shows that the field was listening by then, and the missing 다 that it did
        // not listen too early.
        EXPECT_EQ(game.text("Name"), std::string("1") + kept) << story;
        // Leaving the field turns a draft into value. What was seen before and what is kept
        // afterwards must be the same, or a word was lost or doubled.
        TextField::leaveUnless(nullptr);
        EXPECT_EQ(field->value, std::string("1") + kept) << story;
    }
}

TEST(Window, VibrationsRumbleInEveryControllerUntilTheyAreStopped) {
    if (isSdl3Behind()) GTEST_SKIP();
    TestGame game;
    Rumble rumble;
    glm::ivec2 motors[2]{};
    // By reference, as each controller keeps the address of its own element and writes there. The
    // controllers are attached after Rumble was made, so it must also find those that come later.
    for (glm::ivec2& felt : motors) {
        SDL_VirtualJoystickDesc pad{.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION,
                                    .type = SDL_JOYSTICK_TYPE_GAMECONTROLLER,
                                    .naxes = 2,
                                    .nbuttons = 4,
                                    .userdata = &felt};
        // SDL wants a plain function here, so the lambda captures nothing and gets its target
        // through userdata.
        pad.Rumble = [](void* felt, Uint16 low, Uint16 high) {
            *static_cast<glm::ivec2*>(felt) = {low, high};
            return 0;
        };
        ASSERT_GE(SDL_JoystickAttachVirtualEx(&pad), 0) << SDL_GetError();
    }
    deviceServices().vibrate({5, 1, 0.2f});
    // Strengths of 1 and 0.2 become shares of 65535: all of it for the low motor and 13107 for the
    // high one.
    for (glm::ivec2 felt : motors) EXPECT_EQ(felt, glm::ivec2(0xFFFF, 0xFFFF / 5));
    deviceServices().stopVibration();
    for (glm::ivec2 felt : motors) EXPECT_EQ(felt, glm::ivec2(0));
}
