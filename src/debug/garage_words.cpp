// What scripts and `--open` know of the barn, the showroom and the king cars.
#include "car/pictures/car_icon.h"
#include "core/cars/car_stock.h"
#include "core/garage/showroom.h"
#include "core/selling/sell_yard.h"
#include "debug/script_names.h"
#include "engine/script/opening.h"
#include "engine/script/player.h"
#include "engine/script/words.h"
#include "framework/game/game_manager.h"
#include "garage/barn/barn_preview.h"
#include "garage/showroom/showroom_scene.h"
#include "refit/kings/car_detail.h"
#include "tutorial/king_lessons.h"

namespace {
// A king the player has already is skipped, so `give king all` can be repeated without doubles.
void giveKing(const CarKingGld& king) {
    if (!KingCars::isObtained(king)) CarStock::keep(CarStock::makeKing(king));
}

const ScriptWord giveKingWord("give king", [](ScriptLine& line, ScriptPlayer& player) {
    // The save must exist before anything is read or given.
    if (!GameData::SaveData) player.run("boot");
    std::vector<const CarKingGld*> kings;
    if (line.accept("all"))
        for (auto& [key, king] : GameData::AllCarKingTypeDic) kings.push_back(&king);
    else kings.push_back(&readKing(line, readCarType(line)));
    // The kings are gathered first and given after this check, so a line with words left over
    // gives no car at all.
    line.expectEnd();
    for (auto king : kings) giveKing(*king);
    player.frames();
});

const ScriptWord giveGuest("give guest", [](ScriptLine& line, ScriptPlayer& player) {
    CarPtr car = CarStock::makeReward(readCarType(line));
    const auto channel = line.accept("order") ? CarStock::forOrder : CarStock::reward;
    line.expectEnd();
    CarStock::keep(car);
    // The channel is changed after the car has been kept, hence the explicit save that follows.
    car->GetChanel = channel;
    GameData::SaveCarRecord();
    player.frames();
});

const ScriptWord takeIcons("take icons", [](ScriptPlayer& player) {
    for (auto& [number, car] : ownedCars()) {
        // Takes one photo at a time, letting frames pass until it is done before it asks for the
        // next.
        Wait taken = GameCarScreenImage::renew(car);
        while (!taken.await_ready()) player.frames();
    }
});

const ScriptWord kingLesson("start king lesson", [](ScriptLine& line, ScriptPlayer& player) {
    const bool isShort = line.accept("short");
    line.expectEnd();
    if (!KingCarLessons::Instance) throw ScriptFailure("the lessons on king cars begin in the yard");
    // The short way gives the king outright and starts from the check for the starter pack. The
    // long way runs the lesson from its beginning.
    if (isShort) {
        giveKing(*CarKingGld::find("1017000", 100));
        SellYard::CheckCarKingFtueByStarterPack();
    } else KingCarLessons::Instance->StartFtue();
    player.frames();
});

const ScriptCondition onStand("stand", [](ScriptLine& line) {
    // Lists the types on the stands with a space between them, or says "empty" when the showroom
    // is closed or bare. The comparison is by text, so the order of the cars counts.
    auto standing = [] {
        std::string types;
        if (auto room = GameCarsPortManager::Instance)
            for (auto& car : room->CarPortTran->findAll<GameCarHandler>())
                types += (types.empty() ? "" : " ") + car->SelfData->Type;
        return types.empty() ? "empty" : types;
    };
    const std::string wanted = line.word();
    // Reads the wanted types only to check them: a misspelt one fails here at once, where it would
    // otherwise make a condition that can never hold.
    for (ScriptLine types(wanted); wanted != "empty" && !types.atEnd();) readCarType(types);
    return Condition{[standing, wanted] { return standing() == wanted; }, standing};
});

/// Hands a car to the popups that need one: the newest that the player has.
const TemplateOpener opener([](const std::string& path, ScriptPlayer& player) {
    // Other paths are declined before the game is touched.
    if (path != "_Popup/GameCarBarnShowCarPopup" && path != "_Popup/GameShowCarMsgPopup" &&
        path != "_Popup/GameCarKingBlendPopup")
        return false;
    if (!GameManager::GameEntered) player.run("open _Scene/CarsSell");
    // Makes sure that the loop below finds a car, as `car` would otherwise stay null.
    if (GameData::SaveData->AllCarDic.empty()) player.run("give car 1001000");
    CarPtr car;
    // Each pass overwrites the one before, so the last entry remains.
    for (auto& [number, owned] : GameData::SaveData->AllCarDic) car = owned;
    // A king chosen earlier is kept; the first of the table only fills a gap.
    if (!KingCars::toBlend) KingCars::toBlend = &GameData::AllCarKingTypeDic.begin()->second;
    Ref<Node> popup = openPopup(path);
    // Which popup it is shows by the component found on it, and only that one receives the car.
    if (auto preview = popup->find<GameCarBarnShowCarPopup>()) preview->SelfCarData = car;
    if (auto details = popup->find<GameShowCarMsgPopup>()) details->SelfCar = car;
    return true;
});
}
