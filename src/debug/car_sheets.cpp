/// Contact sheets of all cars, drawn by the game itself in its repair room.
#include "car/pictures/car_icon.h"
#include "car/pictures/car_photo.h"
#include "car/pictures/car_preview.h"
#include "core/game_data.h"
#include "debug/contact_sheet.h"
#include "engine/app/options.h"
#include "engine/app/session.h"
#include "engine/device/window.h"

namespace {

// Moves the game on without drawing anything itself. The count must not be negative, since the
// loop ends only at 0.
void playFrames(int count = 30) {
    while (count--) world().frame();
}

/// `number` chooses the looks and the places of the damage.
CarPtr wreckOf(const std::string& type, int number) {
    using enum OpeType;
    // Init() comes first and its list of operations is thrown away, so that the car carries just
    // the seven below.
    auto car = std::make_shared<CarData>();
    car->Type = type;
    car->Init(false);
    car->AllOpeList.clear();
    for (OpeType repair : {Water, Rust, Scratch, SheetMetal, ChangeBumper, AddElectricity, ChangeWheel}) {
        // Number 7 gives the look 7 % 5 + 1 = 3 and the place 7 % 3 = 1. Looks run from 1 to 5 and
        // places from 0 to 2; wheels always take look 1.
        int index = repair == ChangeWheel ? 1 : number % 5 + 1;
        car->AllOpeList.push_back(std::make_shared<OpeData>(OpeData{repair, index, false, {number % 3}}));
    }
    return car;
}

// Takes one car through its repair and photographs each stage. Every treatment alters what the
// next picture shows, so the order of the steps is the order of the sheets. The record needs at
// least one operation with a place.
void filmRepair(const CarPtr& record, Studio& studio, std::map<std::string, ContactSheet>& sheets) {
    auto car = GameCarHandler::Create(&studio.node());
    car->InitCar(record, false, 64);
    car->InitEngine();
    // Lets the car settle before the first camera is looked up on it.
    playFrames();
    Camera& camera = *studio.camera();
    // Moves the one camera of the studio to the given view, plays frames so that the picture
    // follows, and adds it to the named sheet. A sheet that is not there yet is made by the map.
    auto shoot = [&](const std::string& sheet, const Node* view, float fov) {
        takeWorldPose(&camera.node(), view);
        camera.fov = fov;
        playFrames();
        sheets[sheet].add(*studio.photograph());
    };
    // One operation speaks for all: wreckOf() gives the same place to each of them, and the
    // cameras below are chosen by it.
    auto position = size_t(record->AllOpeList[0]->PosList[0]);
    shoot("dirty", studio.node().findNode("StartCamList_0"), 34);
    car->finishTreatment(OpeType::Water);
    shoot("rust", &car->RustCreater->PaintCameras[position]->node(), 30);
    car->finishTreatment(OpeType::Rust);
    shoot("scratches", &car->ScratchCreater->PaintCameras[position]->node(), 30);
    car->finishTreatment(OpeType::Scratch);
    shoot("dents", &car->dentViews[position]->node(), 24);
    car->SetCoverOpen(true);
    // The bays are looked at from the side where this car has its engine.
    shoot("bays", studio.node().findNode(record->RearEngine() ? "StartCamList_1" : "StartCamList_2"), 36);
    // The studio is shared by all cars, so the next one must find it empty.
    car->node().destroy();
}

// The picture is asked for anew and needs frames to be made; only then is it read.
Picture iconOf(const CarPtr& record) {
    GameCarScreenImage::renew(record);
    playFrames();
    return GameCarScreenImage::LoadSprite(*record)->picture;
}

// The frames must run before the film is read, as they are what fills it. `place` chooses the spot
// where the car is photographed.
Picture photoOf(const CarPtr& record, int place) {
    auto rig = ComCarCreateRT::Create(record, place, true);
    playFrames();
    rig->node().destroy();
    return *rig->Film->photograph();
}

// As for the photo, frames come first and the film is read last; `full` is handed on to
// SetCarmreVector() before them.
Picture previewOf(const CarPtr& record, bool full) {
    auto preview = ShowCarItem::Create(nullptr, record);
    GameUsedCarItem::Create(preview->tCarItemParent, record, false, 64);
    preview->SetCarmreVector(full);
    playFrames();
    preview->node().destroy();
    return *preview->Film->photograph();
}

// Each car gives its pictures in turn, and the sheets are written only when all cars are done, so
// a failure on the way leaves no files.
int makeSheets(const Options& options) {
    constexpr int photoPlaces = 9;
    Window window(Window::OffScreen{});
    Session session(options);
    session.startDrawing();
    GameData::InitGame();
    auto studio = create<Studio>("_Debug/CarSheetStudio");
    // Only these two sheets need a number of their own; the others are made with the usual one
    // when their first picture comes.
    std::map<std::string, ContactSheet> sheets{{"photos", ContactSheet(3)}, {"previews", ContactSheet(2)}};
    int number = 0;
    for (const auto& [type, configuration] : GameData::AllCarConfigurationDic) {
        // The number is raised here: the first car is damaged as number 0, but counts as 1 in the
        // lines below.
        auto record = wreckOf(type, number++);
        filmRepair(record, *studio, sheets);
        // The first nine cars are photographed, at the places 1 to 9, still with their damage.
        if (number <= photoPlaces) sheets["photos"].add(photoOf(record, number));
        // The record is shared by all the pictures. From here on the car is whole, so what shows
        // damage must come before this line.
        record->AllOpeList.clear();
        sheets["icons"].add(iconOf(record));
        // The first car gives the plain preview and the second the full one.
        if (number <= 2) sheets["previews"].add(previewOf(record, number == 2));
    }
    const std::string folder = options.arguments.empty() ? programFolder() + "/pictures/cars" : options.arguments[0];
    for (const auto& [name, sheet] : sheets) writePicture(folder, name, sheet.all);
    return 0;
}

int photographStart(const Options& options) {
    Window window(Window::OffScreen{});
    Session session(options);
    session.startDrawing();
    GameData::InitGame();
    auto studio = create<Studio>("_Debug/RaceStart");
    // The places on the grid are named after the types of the cars that stand there, so renaming a
    // node changes the car.
    for (Node* place : studio->node().findNode("Grid")->children()) {
        auto record = std::make_shared<CarData>(CarData{.Type = place->name});
        record->Init(false);
        // Racers stand there undamaged, whatever Init() has given them.
        record->AllOpeList.clear();
        record->ColorIndex = 1;
        auto car = GameCarHandler::Create(place);
        car->InitCar(record, false, 64);
        car->paintBody({car->bodyColour(), CarFinish::matte});  // mirrored sky would turn red to pink
    }
    // Once for all cars together, since one photograph shows the whole grid.
    playFrames();
    writePicture(options.arguments.empty() ? programFolder() + "/pictures" : options.arguments[0], "start",
                 *studio->photograph());
    return 0;
}

const Command raceStart("--race-start",
                        "photographs the start of a race for the lobby, into build/pictures or a folder",
                        photographStart);
const Command carSheets("--car-sheets", "draws all cars, damaged and open, into build/pictures/cars or a folder",
                        makeSheets);

}
