/*
 * Decides who races and with what figures, then puts them on the track. `enterPlayer` and
 * `drawOpponents` only prepare entrants; `addRacer` turns each into a racer, and `matchRivals`
 * must come after the opponents have been added, since it goes through the racers already in the
 * race. Opponents come either from car models of the player's level or from the rivals' sheet, and
 * get their names and faces afterwards in one pass.
 */
#include "racing/drive/entrants.h"
#include "config/localization.h"
#include "core/cars/car_stock.h"
#include "core/cars/special_cars.h"
#include "core/draws.h"
#include "core/game_config.h"
#include "core/game_data.h"
#include "core/market/market.h"
#include "core/tables/car_tables.h"
#include "core/tables/dialog_tables.h"
#include "core/tables/race_tables.h"
#include "engine/data/text.h"
#include "racing/drive/race.h"
#include <set>

namespace {
// Numbers 1 to 55 are women's names and 56 to 110 men's, so both pools and `nameKeyFor` depend on
// this split.
constexpr int avatarCount = 8, nameCount = 110, womensNames = 55;  // which come first
const std::set<std::string> womensFaces{"playeravatar_001", "playeravatar_005", "playeravatar_007"};
constexpr const char* nameKey = "txt_race_ai_name_{0}";

/// Texts with the numbers from `first` to `last`, of which none is drawn twice.
class Pool {
public:
    Pool(const char* format, int first, int last) {
        for (int number = first; number <= last; ++number) left.push_back(formatText(format, number));
    }
    void remove(const std::string& text) { std::erase(left, text); }
    std::string draw() {
        std::string drawn = drawOne(left);
        remove(drawn);
        return drawn;
    }

private:
    std::vector<std::string> left;
};

// The bare model: `fromParts` stays zero here, and the overload for a `CarData` adds the parts on
// top.
CarFigures figuresOf(const CarConfiguration& model) {
    return {.topSpeed = float(model.TopSpeed),
            .shownTopSpeed = float(model.TopShowSpeed),
            .nitroAddedSpeed = float(model.NitroAddedSpeed),
            .AccTime = model.AccTime,
            .nitroTime = model.NitroTime,
            .handling = float(model.Score_Control),
            .engineTorque = float(model.EngineTorque),
            .gearCount = model.GearNum};
}

Entrant entrantWith(const CarPtr& car) {
    Entrant entrant{.car = car, .figures = figuresOf(car->configuration())};
    entrant.details.vehicleName = GameLocalization::Get(car->configuration().NameKey());
    entrant.details.CarSprite = "cars/ico_" + car->Type;
    return entrant;
}

// Takes the models of the player's level, apart from those in `neverDrawn`, in turn. The player's
// own model is not left out.
std::vector<Entrant> challengers(const CarData& playersCar, int count) {
    std::vector<std::string> types;
    for (auto& [type, model] : GameData::AllCarConfigurationDic)
        if (model.Level == playersCar.configuration().Level && !std::ranges::count(SpecialCar::neverDrawn, type))
            types.push_back(type);
    // Without any type the remainder below would divide by zero.
    if (types.empty()) types.push_back(playersCar.Type);

    std::vector<Entrant> field;
    for (int index = 0; index < count; ++index) {
        CarPtr car = CarStock::Make(types[index % types.size()]);
        car->CarStar = Market::GetRandomCarStar(5, -1, -1);
        auto colours = GameData::CarColorDic.find(car->Type);
        // Repeated models get the next colour: with three types, cars 0 to 2 have colour 1 and
        // cars 3 to 5 colour 2, up to the last colour there is.
        car->ColorIndex = std::min(index / int(types.size()) + 1, colours ? int(colours->size()) : 1);
        field.push_back(entrantWith(car));
        field.back().details.carId = index + 1;
    }
    return field;
}

// Starts from a real model and then overwrites most of its figures with the row's, so `handling`
// is still the model's. A row whose model is unknown borrows the player's.
Entrant rivalFrom(const AiCarConfiguration& row, const CarData& playersCar) {
    Random& chance = world().random;
    // Equal or reversed limits give the lower one without a draw.
    auto whole = [&](int least, int end) { return float(end > least ? chance.whole(least, end) : least); };
    Entrant rival =
        entrantWith(CarStock::Make(GameData::AllCarConfigurationDic.has(row.model) ? row.model : playersCar.Type));
    rival.paint = row.paint;
    rival.figures.nitroAddedSpeed = whole(row.NitroAddedSpeedMin, row.NitroAddedSpeedMax);
    // One draw serves both, so the speedometer agrees with the speed that is driven.
    rival.figures.topSpeed = rival.figures.shownTopSpeed = whole(row.TopSpeedMin, row.TopSpeedMax);
    rival.figures.AccTime = chance.between(row.AccTimeMin, row.AccTimeMax);
    rival.figures.nitroTime = chance.between(row.NitroTimeMin, row.NitroTimeMax);
    rival.figures.engineTorque = float(row.EngineTorque);
    rival.figures.gearCount = row.GearNum;
    rival.details.carId = row.CarId;
    rival.details.CarSprite = formatText("cars/AI_car_{0:D3}", row.CarId);
    return rival;
}

// Falls back to real models when no row lists the player's level. If there are fewer rows than
// opponents, rows repeat, but each rival draws its figures anew.
std::vector<Entrant> rivals(const CarData& playersCar, int count) {
    std::vector<const AiCarConfiguration*> rows;
    for (auto& [type, row] : GameData::AllAiCarConfigurationDic)
        if (std::ranges::count(row.RaceLevels, playersCar.configuration().Level)) rows.push_back(&row);
    if (rows.empty()) return challengers(playersCar, count);
    std::vector<Entrant> field;
    for (int index = 0; index < count; ++index) field.push_back(rivalFrom(*rows[index % rows.size()], playersCar));
    return field;
}

// The first customer found with such a car, or null if nobody has one.
const CustomerData* ownerOf(const std::string& type) {
    for (auto& [id, customer] : GameData::CustomerDataDic)
        if (customer.Car == type) return &customer;
    return nullptr;
}
}

CarFigures figuresOf(const CarData& car) {
    CarFigures figures = figuresOf(car.configuration());
    auto added = [&](const char* score) { return float(car.GetAddScoreByType(score)); };
    // In the order of the struct's fields, so `AccScore` ends up in `nitroAddedSpeed` and
    // `AccTime` stays as the sheet gives it. Parts worth 10 raise a top speed of 150 to 160, shown
    // and driven alike.
    figures.fromParts = {added("TopSpScore"), added("AccScore"), added("ControlScore")};
    figures.topSpeed += figures.fromParts.topSpeed;
    figures.shownTopSpeed += figures.fromParts.topSpeed;
    figures.nitroAddedSpeed += figures.fromParts.nitroAddedSpeed;
    figures.handling += figures.fromParts.handling;
    return figures;
}

Entrant enterPlayer(const CarPtr& car) {
    Entrant player = entrantWith(car);
    // Replaces the bare figures from `entrantWith`, which leave out the fitted parts.
    player.figures = figuresOf(*car);
    player.details.racerName = GameData::PlayerName.get();
    player.details.AvatarSprite = "role/" + GameData::PlayerAvatar.get();
    return player;
}

std::vector<Entrant> drawOpponents(const CarData& playersCar, int count, bool challenge) {
    std::vector<Entrant> field = challenge ? challengers(playersCar, count) : rivals(playersCar, count);
    Pool avatars("playeravatar_{0:D3}", 1, avatarCount);
    Pool women(nameKey, 1, womensNames), men(nameKey, womensNames + 1, nameCount);
    // Nobody else may wear the player's face. If it is one of the eight, seven are left to draw,
    // one for each opponent.
    avatars.remove(GameData::PlayerAvatar.get());
    std::set<std::string> namedTypes;
    for (Entrant& entrant : field) {
        Rundo::RacerDetails& details = entrant.details;
        details.roleId = avatars.draw();
        // In a challenge the first car of each type is driven by the customer who owns one;
        // further cars of that type get a drawn name, so no owner appears twice for the same type.
        // In other races `insert` is not even reached.
        auto owner = challenge && namedTypes.insert(entrant.car->Type).second ? ownerOf(entrant.car->Type) : nullptr;
        // The face is drawn before the name, as it decides which pool the name comes from.
        Pool& names = womensFaces.contains(details.roleId) ? women : men;
        details.racerName = owner ? owner->GetName() : GameLocalization::Get(names.draw());
        details.AvatarSprite = owner ? owner->GetAvatar() : "role/" + details.roleId;
    }
    return field;
}

// Gives the key of name 1 or name 56, the first of each half. It expects the bare avatar name,
// without the "role/" in front.
std::string nameKeyFor(const std::string& avatar) {
    return formatText(nameKey, womensFaces.contains(avatar) ? 1 : womensNames + 1);
}

Rundo::Statistics& addRacer(Race& race, const Entrant& entrant, const flat::Pose& slot, bool isPlayer) {
    auto& racer = race.add<Rundo::Statistics>(entrant.figures, slot);
    racer.racerDetails = entrant.details;
    racer.IsPlayer = isPlayer;
    // The steering setting is for the player alone; opponents keep the usual angle.
    if (isPlayer) racer.CarCtrl.setup.steerAngle = GameConfig::Instance().SteerMaxAngle;
    else racer.AIMode();
    return racer;
}

/// The rivals spread out along the road: one to chase, one or two to fight with, one in the mirror.
void matchRivals(Race& race, const Racer& player, AiDifficulty difficulty) {
    // Wished places relative to the player, positive ahead. With the random shift, the first rival
    // gets 16 to 22; a sixth would start the list again.
    constexpr float homes[] = {19, 8, -6, 13, 2};
    for (size_t index = 0; auto& racer : race.racers) {
        // The cast holds only while every racer in the race was added as `Rundo::Statistics`, as
        // `addRacer` does. Racers without a driver are passed over and use up no entry of `homes`.
        Rundo::OpponentControl* driver = static_cast<Rundo::Statistics&>(*racer).driver.get();
        if (!driver) continue;
        driver->SetDifficulty(difficulty);
        driver->SetPlayer(player);
        driver->likes = homes[index++ % std::size(homes)] + world().random.between(-3, 3);
    }
}
