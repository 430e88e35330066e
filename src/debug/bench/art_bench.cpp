// ./play --bench-art: what each place and each car costs to load, and a frame with that car while the camera moves.
#include "car/car_handler.h"
#include "core/game_data.h"
#include "core/store/player_prefs.h"
#include "debug/bench/meter.h"
#include "engine/app/session.h"
#include "engine/device/window.h"
#include "engine/draw/gl.h"
#include "engine/draw/renderer.h"
#include "engine/space/space.h"
#include <cstdio>

namespace {

constexpr double placeLimit = 150, carLimit = 20, frameLimit = 16.6;  // milliseconds
constexpr const char* places[] = {"repair_room", "refit_room",     "sell_yard", "market",
                                  "market_noon", "market_evening", "showroom",  "track"};

class ArtBench {
public:
    explicit ArtBench(const Options& options) : session(options), renderer(session.startDrawing()) {}

    void run() {
        ZubPlayerPrefs::install();
        GameData::InitGame();
        std::printf("Milliseconds by the clock, and as they would be with all cores free. A star: over the limit.\n");
        openWorkshop();  // shaders are compiled once, and belong to no place or car
        addCar(GameData::AllCarConfigurationDic.begin()->first, true);
        // One picture of a dirty car is drawn before anything is timed, so what it loads for the
        // first time is in no figure below.
        settle();

        std::printf("\n%-16s%17s\n", "place", "load and picture");
        for (const char* place : places) measurePlace(place);

        std::printf("\n%-16s%17s%17s%17s\n", "car", "load", "moving, clean", "moving, dirty");
        // The places have emptied the scene, and the cars need their stand again.
        openWorkshop();
        for (const auto& [type, configuration] : GameData::AllCarConfigurationDic) measureCar(type);
        std::printf("\n%d over their limits by the clock (place %.0f, car %.0f, frame %.1f)\n", overLimit, placeLimit,
                    carLimit, frameLimit);
    }

private:
    void measurePlace(const std::string& name) {
        clear();
        std::printf("%-16s", name.c_str());
        print(placeLimit, measure(1, [&] {
                  auto place = world().scene().addChild("Place");
                  place->hide();  // it reads its model when it first shows
                  place->add<Place>()->model = "models/places/" + name;
                  place->show();
                  auto camera = world().scene().addChild("Camera");
                  camera->position = {0, 2, -6};
                  camera->add<Camera>();
                  frame();
              }));
        std::printf("\n");
    }

    /// Nothing holds the type's files when its load begins.
    void measureCar(const std::string& type) {
        std::printf("%-16s", type.c_str());
        removeCar();
        // Only this call is timed. What the car still does in later frames until it is ready falls
        // to the untimed wait in `settle`, and the load of the dirty car is not measured.
        print(carLimit, measure(1, [&] { addCar(type, false); }));
        measureMovingCamera();
        removeCar();
        addCar(type, true);
        measureMovingCamera();
        std::printf("\n");
    }

    // Takes the middle of 30 frames while the camera swings by up to 10 either way. The sine
    // advances by 0.02 a frame, so a full swing takes about 314 frames and these see about a tenth
    // of it.
    void measureMovingCamera() {
        constexpr int frames = 30;
        settle();
        auto orbit = workshop->findBelow<Orbit>();
        print(frameLimit, measure(frames, [&] {
                  orbit->yaw = 10 * std::sin(float(world().frameNumber) * 0.02f);
                  frame();
              }));
    }

    // Stars and counts by the clock alone: a frame of 17.0 ms is over the limit of 16.6, even if
    // free cores would need only 9.0.
    void print(double limit, const Cost& cost) {
        overLimit += cost.usual > limit;
        std::printf("%9.1f%c%7.1f", cost.usual, cost.usual > limit ? '*' : ' ', cost.unhindered);
    }

    void openWorkshop() {
        clear();
        workshop = createTemplate("_Debug/BenchWorkshop");
    }

    void addCar(const std::string& type, bool dirty) {
        auto record = std::make_shared<CarData>();
        record->Type = type;
        record->Init(false);
        // Comes after `Init`, so that no job it may have listed stays: a clean car has none, a
        // dirty one just the water.
        record->AllOpeList.clear();
        if (dirty) record->AllOpeList.push_back(OpeData::Make(OpeType::Water));
        car = GameCarHandler::Create(workshop->findNode("CarRoot_Repair"));
        car->InitCar(record, false, 64);
    }

    // A frame passes after the destruction, so that its work stays out of the next measurement.
    void removeCar() {
        if (car) car->node().destroy();
        frame();
    }

    // Needs a car from `addCar`. The frames spent waiting are not drawn, but the last one is, so
    // the first picture of the car is not part of a measurement.
    void settle() {
        while (!car->Inited()) world().frame();
        frame();
    }

    void clear() {
        world().scene().destroyChildren();
        frame();
    }

    // Without `glFinish` the clock could stop when the commands are handed over, before the
    // picture is done.
    void frame() {
        world().frame();
        renderer.draw();
        glFinish();
    }

    // Members are made in this order: the constructor asks the session for the renderer, so the
    // session must come first.
    Window window{Window::OffScreen()};
    Session session;
    Renderer& renderer;
    Ref<Node> workshop;
    Ref<GameCarHandler> car;
    int overLimit = 0;
};

const Command bench("--bench-art", "prints load times of all places and cars, and what a frame costs with each car",
                    [](const Options& options) {
                        ArtBench(options).run();
                        return 0;
                    });

}
