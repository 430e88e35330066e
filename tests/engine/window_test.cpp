#include "engine/app/window_input.h"
#include "engine/device/rumble.h"
#include "engine/engine.h"
#include "engine/test/driver.h"
#include <SDL.h>
#include <gtest/gtest.h>

namespace {
class Listener : public Component, public PointerListener {
public:
    void onPointerUp(const Pointer& pointer) override { ups.push_back(pointer.cancelled); }
    std::vector<bool> ups;  ///< whether each was cancelled
};
}

TEST(Window, PutAwayInADragItLetsGoOfFingersAndKeysWithoutATap) {
    Window window{Window::OffScreen()};
    TestGame game;
    WindowInput input(window);
    game.addFile("Pad.xml", R"(<TouchArea w="*" h="*"/>)");
    auto listener = createTemplate("Pad")->add<Listener>();
    auto send = [&](SDL_Event event) {
        SDL_PushEvent(&event);
        input.takeEvents();
        if (!input.hidden) game.frames();
    };
    auto button = [&](Uint32 type) { send({.button = {.type = type, .button = SDL_BUTTON_LEFT, .x = 8, .y = 8}}); };
    game.frames();
    button(SDL_MOUSEBUTTONDOWN);
    send({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_LEFT}}});
    ASSERT_EQ(ui::fingers().size(), 1u);
    ASSERT_TRUE(world().keys.held(KeyCode::left));

    send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_MINIMIZED}});
    send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_RESTORED}});
    send({.motion = {.type = SDL_MOUSEMOTION, .x = 9, .y = 9}});
    EXPECT_TRUE(ui::fingers().empty());
    EXPECT_FALSE(world().keys.held(KeyCode::left));

    button(SDL_MOUSEBUTTONDOWN);
    button(SDL_MOUSEBUTTONUP);
    EXPECT_EQ(listener->ups, (std::vector{true, false}));
}

TEST(Window, VibrationsRumbleInEveryControllerUntilTheyAreStopped) {
    TestGame game;
    Rumble rumble;
    glm::ivec2 motors[2]{};
    for (glm::ivec2& felt : motors) {
        SDL_VirtualJoystickDesc pad{.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION,
                                    .type = SDL_JOYSTICK_TYPE_GAMECONTROLLER,
                                    .naxes = 2,
                                    .nbuttons = 4,
                                    .userdata = &felt};
        pad.Rumble = [](void* felt, Uint16 low, Uint16 high) {
            *static_cast<glm::ivec2*>(felt) = {low, high};
            return 0;
        };
        ASSERT_GE(SDL_JoystickAttachVirtualEx(&pad), 0) << SDL_GetError();
    }
    deviceServices().vibrate({5, 1, 0.2f});
    for (glm::ivec2 felt : motors) EXPECT_EQ(felt, glm::ivec2(0xFFFF, 0xFFFF / 5));
    deviceServices().stopVibration();
    for (glm::ivec2 felt : motors) EXPECT_EQ(felt, glm::ivec2(0));
}
