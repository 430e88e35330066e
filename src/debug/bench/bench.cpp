// ./play --bench: what frames cost on this machine. It prints, and never judges.
#include "debug/bench/bench.h"
#include "car/car_handler.h"
#include "core/cars/car_stock.h"
#include "core/game_data.h"
#include "core/racing/races.h"
#include "core/store/player_prefs.h"
#include "debug/bench/bare_loop.h"
#include "debug/bench/meter.h"
#include "engine/app/session.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "engine/space/space.h"
#include "racing/scene/cameras.h"
#include "racing/scene/driven_car.h"
#include "racing/scene/track.h"
#include <cstdio>

namespace {

// Frames in each measurement, after those that let the scene settle.
constexpr int runs = 120;
constexpr const char* sixCars[] = {"1012000", "1028000", "1017000", "1005000", "1022000", "1004000"};

// The least that a component and a routine can do in a frame, so that `crowd` shows what the
// engine spends on calling them.
class Busy : public Component {
public:
    void onFrame() override { node().position.x += 1; }
    Routine work() {
        while (true) co_await nextFrame();
    }
};

class Bench {
public:
    explicit Bench(const Options& options) : pixels(options.size), session(options), renderer(session.startDrawing()) {
        ZubPlayerPrefs::install();
        GameData::InitGame();
    }

    // Both sizes are divided by the same bare loop, which is built from the scene as the last
    // measured frame left it. If a full frame takes 11 ms and the bare loop 5, the line says 2.20
    // times.
    void movingWorkshop() {
        auto orbit = openWorkshop()->findBelow<Orbit>();
        auto swingCamera = [&] { orbit->yaw = 10 * swing(0.02f); };
        const double full = costOf(swingCamera).usual;
        renderer.movingScale = 2 / 3.f;
        const double small = costOf(swingCamera).usual, bare = costOf(*bareLoop()).usual;
        std::printf("moving workshop: %.2f times the bare loop (%.1f ms to %.1f); %.2f at two thirds   goal 2.2\n\n",
                    full / bare, full, bare, small / bare);
    }

    // The rows are printed as they are measured, while the load times gather in `loads` and follow
    // below the table.
    void run() {
        std::printf("%d x %d on %s\n", pixels.x, pixels.y, glGetString(GL_RENDERER));
        std::printf(
            "Milliseconds a frame, the middle of %d: by the clock; as it would be with all cores free; summed over\n"
            "all threads. The bare loop draws the same triangles in one colour, on free cores.\n\n",
            runs);
        std::printf("%-44s %7s %7s %7s %6s | %7s %9s\n", "", "clock", "free", "sum", "drawn", "bare", "triangles");
        row("empty scene", [] {});
        workshop();
        yard();
        race();
        page();
        crowd();
        // The workshop was first opened under the name "first scene", which also bears what is
        // loaded only once. This second opening shows the scene without that, and without a car.
        open("_Debug/BenchWorkshop", "workshop");
        std::printf("\n%s", loads.c_str());
        std::printf("%-44s %7d MB\n", "most memory in use, shared libraries too", megabytesInUse());
    }

private:
    Ref<Node> openWorkshop() {
        auto scene = open("_Debug/BenchWorkshop", "first scene");
        addCar(scene->findNode("CarRoot_Repair"), sixCars[0], CarForm::fine);
        return scene;
    }

    void workshop() {
        auto orbit = openWorkshop()->findBelow<Orbit>();
        row("car in the workshop, camera at rest", [] {});
        row("car in the workshop, camera moving", [&] { orbit->yaw = 10 * swing(0.02f); });
        renderer.movingScale = 2 / 3.f;
        row("the same at two thirds of the size", [&] { orbit->yaw = 10 * swing(0.02f); });
        // The renderer is shared by all scenes, so the yard and those after it would otherwise be
        // measured at the smaller size.
        renderer.movingScale = 1;
    }

    void yard() {
        auto scene = open("_Debug/BenchYard", "yard");
        Ref<GameCarHandler> car;
        for (int port = 0; port < 6; ++port)
            car = addCar(scene->findNode("Port_" + std::to_string(port)), sixCars[port], CarForm::distant);
        // `car` is the last one added, at Port_5. It slides between -3 and 3 while the camera and
        // the other five rest.
        row("six cars in the yard, one driving", [&] { car->node().position.x = 3 * swing(0.03f); });
        row("six cars in the yard, camera moving", [&] { scene->findNode("Pivot")->position.x = 2 * swing(0.03f); });
    }

    /// The computer drives all six, and the figures of the HUD change as they do in play.
    void race() {
        auto scene = open("_Debug/BenchRace", "race track");
        Race& race = RundoTrackHandler::Instance->stage({});
        CarPtr own = CarStock::Make(sixCars[0]);
        Races::orderPlainRace(own);
        std::vector<Entrant> field = drawOpponents(*own, 5, false);
        // The player must come last: the loop below knows the player's entrant by its being the
        // back of the field.
        field.push_back(enterPlayer(own));
        for (const Entrant& entrant : field) {
            bool isPlayer = &entrant == &field.back();
            // The place on the grid is the number of racers that the race already has.
            auto& racer = addRacer(race, entrant, race.course.grid[race.racers.size()], isPlayer);
            racer.CarCtrl.controllable = true;
            auto car = DrivenCar::create(isPlayer ? "_Car/RaceCar" : "_Car/RivalCar", scene, entrant, racer.CarCtrl);
            while (!car->CarHandler->Inited()) frame();
            // These cars are not made by `addCar`, so they are listed here; the bare loop would
            // lack them otherwise.
            cars.emplace_back(car->CarHandler, loadModel(CarShape::fileOf(entrant.car->Type, CarForm::race)));
        }
        auto& player = static_cast<Rundo::Statistics&>(*race.player());
        matchRivals(race, player, AiDifficulty::Meduim);
        player.AIMode();
        scene->findBelow<Rundo::PlayerCamera>()->follow(player.CarCtrl, race.course.line);
        // The clock's text is looked up once, when the lambda is made, and not in the measured
        // frames. Each call advances the race by one fixed frame length, however long the real
        // frame took, so a slow machine drives the same race.
        auto drive = [&, clock = scene->findNode("totalTime")->find<Text>()] {
            race.step(float(World::frameLength));
            clock->text = formatRaceTime(race.time);
        };
        row("race, six cars leaving the grid", drive);
        while (race.time < 20) drive();
        // The race has been stepped to 20 seconds without drawing; the frames that let the scene
        // settle then bring the picture up to date.
        row("race, in the pack", drive);
    }

    void page() {
        auto scene = open("_Gallery/Widgets", "page of widgets");
        row("full page of widgets, all of it moving", [&] { scene->position.y = 20 * swing(0.1f); });
    }

    void crowd() {
        clear();
        // All ten thousand have an `onFrame`; the first thousand also run a routine that wakes
        // every frame and never ends by itself.
        for (int i = 0; i < 10000; ++i) {
            auto busy = world().scene().addChild("busy")->add<Busy>();
            if (i < 1000) busy->work();
        }
        row("10,000 components and 1,000 routines", [] {});
    }

    // Goes between -1 and 1 by the number of the frame, not by time, so that the movement per
    // frame is the same on every machine. At 0.02 a frame, 120 frames cover 2.4 radians, more than
    // a third of a full swing.
    static float swing(float perFrame) { return std::sin(world().frameNumber * perFrame); }

    void clear() {
        world().scene().destroyChildren();
        // The list must go with the scene, or the next bare loop would still draw the old cars.
        cars.clear();
        frame();
    }

    Ref<Node> open(const std::string& path, const char* what) {
        clear();
        Ref<Node> scene;
        // The old scene has been cleared before the clock starts, so its removal is not counted as
        // loading.
        noteLoad(what, [&] { scene = createTemplate(path); });
        return scene;
    }

    // Returns only when the car is ready, drawing frames meanwhile. Only the fine form gets a job,
    // a bubble wash; the others are plain cars. The model is also kept in `cars`, in the form
    // shown, for the bare loop to draw.
    Ref<GameCarHandler> addCar(Node* stand, const std::string& type, CarForm form) {
        auto record = std::make_shared<CarData>();
        record->Type = type;
        record->Init(false);
        bool toRepair = form == CarForm::fine;
        if (toRepair) record->AllOpeList.push_back(OpeData::Make(OpeType::Bubble));
        auto car = GameCarHandler::Create(stand, form);
        car->InitCar(record, !toRepair, 64);
        while (!car->Inited()) frame();
        cars.emplace_back(car, loadModel(CarShape::fileOf(type, form)));
        return car;
    }

    // Times one run, since a second would find things loaded already. The frame is inside, because
    // what a scene puts off until it is first shown belongs to its load too.
    void noteLoad(const std::string& what, const std::function<void()>& load) {
        Cost cost = measure(1, [&] {
            load();
            frame();
        });
        char line[100];
        // A longer line would be cut at 99 characters and lose its line break, so names have to
        // stay short.
        std::snprintf(line, sizeof line, "%-44s %7.1f %7.1f\n", (what + ": load and first picture").c_str(), cost.usual,
                      cost.unhindered);
        loads += line;
    }

    // Tells whether the renderer drew a picture, which `costOf` counts.
    bool frame() {
        world().frame();
        bool drawn = renderer.draw();
        glFinish();
        return drawn;
    }

    // The scene is measured first, so that the bare loop copies it as the last frame left it.
    // Measuring the bare loop does not touch `drawn`, which still counts the scene's own pictures.
    void row(const char* name, const std::function<void()>& change) {
        const Cost cost = costOf(change);
        const auto bare = bareLoop();
        std::printf("%-44s %7.2f %7.2f %7.2f %6d | %7.2f %9zu\n", name, cost.usual, cost.unhindered, cost.processor,
                    drawn, costOf(*bare).unhindered, bare->triangles());
    }

    // Sixty frames run unmeasured, with the same change, and their pictures are then struck from
    // the count. `drawn` is thus at most 120, and less where frames needed no new picture.
    Cost costOf(const std::function<void()>& change) {
        constexpr int framesToSettle = 60;
        auto step = [&] {
            change();
            drawn += frame();
        };
        for (int i = 0; i < framesToSettle; ++i) step();
        drawn = 0;
        return measure(runs, step);
    }

    static Cost costOf(const BareLoop& bare) {
        return measure(runs, [&] {
            bare.draw();
            glFinish();
        });
    }

    // Takes a still copy of the scene: active props, then the listed cars, then the interface. The
    // order matters, as `addInterface` closes the part that holds models.
    std::unique_ptr<BareLoop> bareLoop() const {
        auto bare = std::make_unique<BareLoop>(pixels);
        for (auto& prop : world().scene().findAll<Prop>())
            if (prop->active()) bare->add(prop->file(), worldMatrix(&prop->node()));
        for (auto& [car, model] : cars) bare->add(*model, worldMatrix(car->CarModelRoot));
        bare->addInterface();
        bare->finish();
        return bare;
    }

    glm::ivec2 pixels;
    Window window{Window::OffScreen()};
    Session session;
    Renderer& renderer;
    // Each car with the model that the bare loop draws for it; the shared pointer keeps that model
    // loaded until `clear`.
    std::vector<std::pair<Ref<GameCarHandler>, std::shared_ptr<const Model>>> cars;
    std::string loads;
    int drawn = 0;  ///< pictures, in the last measurement
};

const Command bench("--bench", "prints what frames cost on this machine", [](const Options& options) {
    Bench(options).run();
    return 0;
});

}

// Makes a whole session of its own, with window and game data, for this one line.
void printMovingWorkshop(const Options& options) { Bench(options).movingWorkshop(); }
