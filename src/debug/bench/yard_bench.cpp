// ./play --bench-yard: what frames cost in the real yard, with its bubbles and the main screen.
#include "core/cars/car_save_data.h"
#include "core/game_data.h"
#include "core/messages/messages.h"
#include "core/scene_id.h"
#include "debug/bench/meter.h"
#include "engine/app/session.h"
#include "engine/device/window.h"
#include "engine/draw/gl.h"
#include "engine/draw/renderer.h"
#include "engine/script/player.h"
#include "selling/sell_yard.h"
#include <cstdio>

namespace {
// How many frames measure() is asked for in each row.
constexpr int runs = 120;

// Measures one yard that fills up as it goes: each row finds what the steps before it have left,
// so the rows of run() cannot be moved about or played alone.
class YardBench {
public:
    explicit YardBench(const Options& options) : session(options), renderer(session.startDrawing()) {}

    void run() {
        // The date is fixed and only the game's own clock moves it on, so each run sees the same
        // day and hour. It is set before the first scene opens, which may already read it.
        world().clocks.device = [] { return DateTime::of(2024, 3, 5, 12) + int64_t(world().clocks.real); };
        world().openScene(scenePath(SceneId::Init));
        player.run("launch CarsSell step 100000");
        player.pass(10);
        Messages::CleanMessages();  // or the phone's key would ring
        // The flag is cleared as well as the list, and the count is made anew after both.
        Messages::HaveNewMessage = false;
        Messages::CheckMessageCount();
        // The columns are the usual, the unhindered and the processor cost from measure(), then
        // the pictures drawn.
        std::printf("Milliseconds a frame, as in --bench\n%-36s %7s %7s %7s %6s\n", "", "clock", "free", "sum",
                    "drawn");
        row("no car, nothing moves");

        // Looked up by the port's Index, which must therefore lie between 0 and 5.
        const char* types[] = {"1012000", "1028000", "1017000", "1005000", "1022000", "1004000"};
        // By reference, as the state and the sale must reach the yard's own ports and not copies.
        for (auto& port : SellYard::AllCarSellPortDic()) {
            player.run(std::string("give car ") + types[port.Index]);
            port.State = CarSellPort::open;
            port.startSale(GameData::SaveData->AllCarDic.begin()->second);
            // Spreads the arrivals: six cars take 9 seconds, and the last has had only 1.5 when
            // the next row begins.
            player.pass(1.5);
        }
        row("six cars, some still driving");
        player.pass(10);
        row("six cars parked, clocks running");
        // The change moves the camera 0.03 further in every frame, so no two pictures are alike.
        // The ten settling frames alone take it 0.3 along.
        Node& camera = GameCarsSellManager::Instance->View->node();
        row("six cars, camera moving", [&] { camera.position.x += 0.03f; });
    }

private:
    // Measures one state of the yard; `change` runs before each frame and does nothing unless
    // given.
    void row(const char* name, const std::function<void()>& change = [] {}) {
        int drawn = 0;
        // glFinish() waits until the graphics have done their work, so that the cost of a picture
        // falls into its own frame and not into a later one.
        auto frame = [&] {
            change();
            world().frame();
            drawn += renderer.draw();
            glFinish();
        };
        // The first frames after a change may carry work that is done only once. They are played
        // unmeasured, and the pictures they drew are taken out of the count.
        for (int settling = 0; settling < 10; ++settling) frame();
        drawn = 0;
        Cost cost = measure(runs, frame);
        std::printf("%-36s %7.2f %7.2f %7.2f %6d\n", name, cost.usual, cost.unhindered, cost.processor, drawn);
    }

    // The order is needed: the session starts the renderer once there is a window, and the player
    // is handed the stage and the progress that stand above it.
    Window window{Window::OffScreen()};
    Session session;
    Renderer& renderer;
    ScriptStage stage;
    ScriptPlayer::Progress progress;
    ScriptPlayer player{stage, progress};
};

const Command bench("--bench-yard", "the same for the yard as it is played", [](const Options& options) {
    YardBench(options).run();
    return 0;
});
}
