// ./play --race-table: how the races of the ladder go for pretended players with bare and tuned cars.
#include "debug/race_trial.h"
#include "core/cars/car_stock.h"
#include "core/game_data.h"
#include "core/racing/races.h"
#include "core/store/player_prefs.h"
#include "core/tables/car_tables.h"
#include "engine/app/options.h"
#include "engine/test/driver.h"
#include "racing/drive/entrants.h"
#include "racing/lobby/ladder.h"
#include "racing/scene/track.h"

namespace {
constexpr float frame = 1 / 60.0f, longestRace = 400, handicapLasts = 0.3f;
constexpr float farthestSeen = 60, cameraBehind = 7, halfLens = 0.47f;  // metres; sideways for each metre ahead
const Saved<int> winBalance{"WinNums"};

bool sees(const CarController& own, const CarController& other) {
    glm::vec2 gap = other.position - own.position;
    float ahead = dot(gap, flat::ahead(own.yaw)), aside = std::abs(dot(gap, flat::right(own.yaw)));
    return &own != &other && ahead > -4 && ahead < farthestSeen && aside < (ahead + cameraBehind) * halfLens + 1;
}

void fitParts(CarData& car, RaceTrial::Tuning tuning) {
    using enum RaceTrial::Tuning;
    if (tuning == bare) return;
    std::map<int, std::vector<PartPtr>> groups;
    for (auto& [id, part] : GameData::PartDataAllDic)
        if (tuning != speedOnly || part->AllScoreDic.valueOr("TopSpScore") > 0) groups[part->Group].push_back(part);
    for (auto& [group, parts] : groups) {
        std::ranges::stable_sort(parts, {}, &PartData::Star);
        car.CurPartDic[std::to_string(group)] = tuning == half ? parts[parts.size() / 2] : parts.back();
    }
}
}

RaceTrial::RaceTrial()
    : track(create<RundoTrackHandler>("_Racing/Track", nullptr, {{"model", "models/places/track"}})) {}

/// A level for any car is raced with those of the class before it.
CarPtr RaceTrial::carFor(const RaceLevel& level, bool dearest, Tuning tuning) {
    std::string carClass = "D", type;
    for (auto& [id, earlier] : GameData::AllRaceLevelDic)
        if (id <= level.LevelId && !earlier.SpecifyLevel.empty()) carClass = earlier.SpecifyLevel;
    const CarKingGld* king = nullptr;
    for (auto& [key, row] : GameData::AllCarKingTypeDic)
        if (GameData::AllCarConfigurationDic.at(row.CarId).Level == carClass && (dearest || !king)) king = &row;
    if (tuning == Tuning::king && king) return CarStock::makeKing(*king);
    for (auto& [name, model] : GameData::AllCarConfigurationDic)
        if (model.Level == carClass && model.CarType != model.HumanPowered && (dearest || type.empty())) type = name;
    CarPtr car = CarStock::Make(type);
    fitParts(*car, tuning);
    return car;
}

RaceTrial::Result RaceTrial::run(const Entry& entry, int races) {
    Races::setLevel(entry.level);
    Races::setCar(entry.car);
    winBalance = entry.winBalance;
    Result result;
    for (int count = 0; count < races; ++count) race(entry, result);
    for (float* sum :
         {&result.first, &result.counted, &result.threeStars, &result.inView, &result.seconds, &result.gap})
        *sum /= float(races);
    std::ranges::sort(result.times);
    return result;
}

void RaceTrial::race(const Entry& entry, Result& sums) {
    track->layOutPickups();
    Race race(track->course(), {.totalLaps = GameData::RaceLap});
    for (const Entrant& rival : drawOpponents(*entry.car, entry.level ? 3 : 5, entry.level))
        addRacer(race, rival, race.course.grid[race.racers.size()], false).CarCtrl.controllable = true;
    Racer& player = addRacer(race, enterPlayer(entry.car), race.course.grid[race.racers.size()], true);
    matchRivals(race, player, AiDifficulty::Meduim);
    race.raceStarted = true;

    CarController& car = player.CarCtrl;
    RaceHand hand(*entry.skill, world().random.whole(1, 1 << 30));
    PlayerInputs inputs;
    float tap = hand.boostTap().value_or(0), inView = 0;
    bool perfect = std::abs(tap - 1) < 0.2f;
    car.nitroCapacity = perfect ? 0.5f : 0;
    car.ActiveNitro = perfect;
    while (!race.AllRacersFinished() && race.time < longestRace) {
        if (player.racing()) {
            car.controllable = race.time >= (perfect ? tap - 1 : handicapLasts);
            DriveKeys keys = hand.decide(race.course.line, car);
            car.ActiveNitro = (car.ActiveNitro || keys.nitro) && !keys.brake;
            inputs.ProcessInputs(keys, car, frame);
            if (std::ranges::any_of(race.racers, [&](auto& other) { return sees(car, other->CarCtrl); }))
                inView += frame;
        }
        race.step(frame);
    }

    int balanceBefore = winBalance;
    GameData::UpdateWinNums(player.rank);
    sums.first += player.rank == 1;
    sums.counted += winBalance > balanceBefore;
    sums.threeStars += Races::starsFor(player.rank, player.totalTimeCounter, Races::ratedLevel()) == 3;
    sums.inView += inView / player.totalTimeCounter;
    sums.seconds += player.totalTimeCounter;
    sums.gap += race.ranks.racerRanks[1]->totalTimeCounter - race.ranks.racerRanks[0]->totalTimeCounter;
    sums.unfinished += int(std::ranges::count_if(race.racers, &Racer::racing));
    sums.times.push_back(player.totalTimeCounter);
}

namespace {
void printTable() {
    using enum RaceTrial::Tuning;
    constexpr int races = 20, balance = 2;
    RaceTrial trial;
    std::printf("First places and time with a rival in view, in percent, over runs of %d races\n", races);
    std::printf("%-9s%-31s%-9s%-9s%-9s%-9s%-9s%-9s%-9s\n", "level", "cheapest: time, 3 stars, gap", "dearest", "half",
                "full", "speed", "king", "beginner", "good");
    auto row = [&](const std::string& name, const RaceLevel* level, const RaceLevel& carsOf) {
        auto cell = [&](bool dearest, RaceTrial::Tuning tuning, const char* skill = "average") {
            auto result = trial.run({level, trial.carFor(carsOf, dearest, tuning), RaceHand::skillNamed(skill),
                                     level && level->LevelId == 0 ? 0 : balance},
                                    races);
            std::printf("%3.0f %3.0f%c ", 100 * result.first, 100 * result.inView, result.unfinished ? '!' : ' ');
            return result;
        };
        std::printf("%-9s", name.c_str());
        auto usual = cell(false, bare);
        std::printf("%5.1f s %3.0f %4.1f s    ", usual.times[races / 2], 100 * usual.threeStars, usual.gap);
        for (auto tuning : {bare, half, full, speedOnly, king}) cell(true, tuning);
        std::printf("(%3.0f) ", 100 * cell(false, bare, "beginner").counted);
        cell(false, bare, "good");
        std::printf("\n");
    };
    for (auto& [id, level] : GameData::AllRaceLevelDic)
        if (Ladder::isRace(level)) row(formatText("{0} {1}", id, level.SpecifyLevel), &level, level);
    for (int id : {2, 22})
        row("fun " + GameData::AllRaceLevelDic.at(id).SpecifyLevel, nullptr, GameData::AllRaceLevelDic.at(id));
}

const Command table("--race-table", "simulates the races of the ladder with bare and tuned cars", [](const Options&) {
    TestGame game;
    GameData::InitGame();
    printTable();
    return 0;
});
}
