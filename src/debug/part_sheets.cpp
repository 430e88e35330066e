/// Every part on every car, and every king, drawn by the game itself.
#include "car/car_handler.h"
#include "core/game_data.h"
#include "debug/contact_sheet.h"
#include "engine/app/options.h"
#include "engine/app/session.h"
#include "engine/device/window.h"
#include "engine/space/studio.h"

namespace {

using enum PartType;

// Holds what both commands need to photograph cars away from the screen. A caller stands a car up,
// fits parts to it if it likes, and takes pictures, all on the same studio and with one car at a
// time.
class Shoot {
public:
    Shoot(const Options& options, const std::string& studioTemplate) : session(options) {
        session.startDrawing();
        // Fills the tables that the commands loop over and that fit reads, so it comes before
        // either.
        GameData::InitGame();
        studio = create<Studio>(studioTemplate);
    }

    // A `king` below 0 means an ordinary car. The old car is destroyed first, so references to it
    // end here. The list of operations is emptied to show the car without damage, and ten frames
    // pass before the first picture.
    void standUp(const std::string& type, int king = -1) {
        if (car) car->node().destroy();
        auto record = std::make_shared<CarData>(CarData{.Type = type, .TrumpIndex = king});
        record->Init(false);
        record->AllOpeList.clear();
        car = GameCarHandler::Create(&studio->node());
        car->InitCar(record, king < 0, 512);
        car->InitEngine();
        play(10);
    }

    /// The part of that place in its group's list; after the last comes the first again.
    void fit(PartType group, size_t place) {
        // A copy, so that dropping the parts that are not for tuning leaves the table whole. With
        // five left, place 7 gives index 2; at least one must be left.
        auto listed = GameData::PartDataGroupDic.at(int(group));
        std::erase_if(listed, [](const PartPtr& part) { return !part->isTuningPart(); });
        // The record is changed first, because the call after it gets only the group's key.
        car->SelfData->CurPartDic[groupKey(group)] = listed[place % listed.size()];
        car->SetOutlookByData(groupKey(group));
    }

    /// From a direction in the car's frame, so near that `width` metres fill the picture.
    Picture take(vec3 target, vec3 from, float width, int frames = 1) {
        Camera& camera = *studio->camera();
        // Half the picture's height in metres over the tangent of half the vertical angle. For 4 m
        // across a picture of 800 by 400 that is 1 m, and at 90 degrees the camera stands 1 m
        // away.
        float distance = width * studio->pixels.y / studio->pixels.x / 2 / std::tan(glm::radians(camera.fov / 2));
        setWorldPosition(&camera.node(), toWorld(car->CarModelRoot, target + glm::normalize(from) * distance));
        lookAt(&camera.node(), toWorld(car->CarModelRoot, target));
        play(frames);
        return *studio->photograph();
    }

    // Members are made in this order and destroyed in reverse, so the window is there before the
    // session and outlasts it.
    Window window{Window::OffScreen{}};
    Session session;
    Ref<Studio> studio;
    Ref<GameCarHandler> car;

private:
    static void play(int frames) {
        while (frames--) world().frame();
    }
};

// Adds up to 34 pictures of the car that stands. The groups move on together, and one with fewer
// parts than pictures starts over. Aiming points are shares of the body's bounds, so they suit
// long and short cars alike.
void filmParts(Shoot& shoot, std::map<std::string, ContactSheet>& sheets) {
    GameCarHandler& car = *shoot.car;
    const Bounds& body = car.Shape().bounds;
    for (size_t place = 0; place < 14; place++) {
        for (PartType group : {Cover, FrontBumper, WheelHub, Decal}) shoot.fit(group, place);
        sheets.at("fronts").add(shoot.take({0, 0.55f, body.high.z * 0.3f}, {0.9f, 0.5f, 1}, 4));
    }
    car.SetGasTailEnable(car.SelfConfig->CarType == 0);
    for (size_t place = 0; place < 8; place++) {
        for (PartType group : {Empennage, ExhaustPipe, Decal}) shoot.fit(group, place);
        sheets.at("tails").add(shoot.take({0, body.high.y * 0.58f, body.low.z * 0.7f}, {-0.8f, 0.32f, -1}, 3.7f, 20));
    }
    // A car without an engine handler adds nothing to the engine sheet.
    if (!car.EngineHandler) return;
    car.SetCoverOpen(true);
    // In the car's frame, so that its sign along z tells which end the engine is at and the camera
    // looks in from there.
    vec3 bay = toLocal(car.CarModelRoot, worldPosition(car.EngineRootModel));
    for (size_t place = 0; place < 12; place++) {
        shoot.fit(Engine, place);
        // The first picture comes 30 frames after the cover is told to open; the later ones need a
        // single frame.
        sheets.at("engines").add(
            shoot.take(bay + vec3(0, 0.25f, 0), {0.3f, 0.8f, bay.z > 0 ? 1 : -1}, 2.2f, place ? 1 : 30));
    }
}

std::string folderOf(const Options& options) {
    return options.arguments.empty() ? programFolder() + "/pictures/cars" : options.arguments[0];
}

int makePartSheets(const Options& options) {
    Shoot shoot(options, "_Debug/PartSheetStudio");
    // Argument 0 is the folder, so types start at 1. All are checked before the first car is
    // built, but after Shoot has loaded the table they are looked up in.
    for (size_t place = 1; place < options.arguments.size(); place++) {
        const std::string& type = options.arguments[place];
        const CarConfiguration* car = GameData::AllCarConfigurationDic.find(type);
        if (!car || car->CarType == CarConfiguration::HumanPowered)
            throw std::invalid_argument("\"" + type + "\" is no type of car that takes parts");
    }
    // The numbers match the loops in filmParts and should change with them.
    std::map<std::string, ContactSheet> sheets{
        {"fronts", ContactSheet(14)}, {"tails", ContactSheet(8)}, {"engines", ContactSheet(12)}};
    for (const auto& [type, configuration] : GameData::AllCarConfigurationDic) {
        if (options.arguments.size() > 1 && !std::ranges::count(options.arguments, type)) continue;
        shoot.standUp(type);
        if (!shoot.car->isHumanPowered()) filmParts(shoot, sheets);
    }
    // A sheet can stay empty, as when no chosen car has an engine to show.
    for (const auto& [name, sheet] : sheets)
        if (!sheet.all.pixels.empty()) writePicture(folderOf(options), name, sheet.all);
    return 0;
}

int photographKings(const Options& options) {
    Shoot shoot(options, "_Debug/KingStudio");
    for (const auto& [key, king] : GameData::AllCarKingTypeDic) {
        shoot.standUp(king.CarId, king.TypeId);
        writePicture(folderOf(options), key, shoot.take({0, 0.7f, 0}, {-7.2f, 2.5f, 7.6f}, 6.4f));
    }
    return 0;
}

const Command partSheets("--part-sheets",
                         "draws every part on every car into build/pictures/cars, or: FOLDER [TYPE ...]",
                         makePartSheets);
const Command kingPictures("--king-pictures", "photographs every king car on a clear ground, into the same place",
                           photographKings);

}
