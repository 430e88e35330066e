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
// In seconds of the race's own time. A race that is not over after 400 is broken off, which is
// 24000 steps.
constexpr float frame = 1 / 60.0f, longestRace = 400, handicapLasts = 0.3f;
const Saved<int> winBalance{"WinNums"};
const Saved<float> recentFirsts{"RecentFirstPlaces"};

// Puts one part of each group on the car. A group in which no part qualifies gets no entry, so the
// car keeps what it has there.
void fitParts(CarData& car, RaceTrial::Tuning tuning) {
    using enum RaceTrial::Tuning;
    if (tuning == bare) return;
    std::map<int, std::vector<PartPtr>> groups;
    for (auto& [id, part] : GameData::PartDataAllDic)
        if (tuning != speedOnly || part->AllScoreDic.valueOr("TopSpScore") > 0) groups[part->Group].push_back(part);
    for (auto& [group, parts] : groups) {
        // Stable, so among parts with equal stars the later one in the table stays last and is
        // chosen. Half tuning takes the middle: index 2 of four or of five.
        std::ranges::stable_sort(parts, {}, &PartData::Star);
        car.CurPartDic[std::to_string(group)] = tuning == half ? parts[parts.size() / 2] : parts.back();
    }
}
}

RaceTrial::RaceTrial()
    : track(create<RundoTrackHandler>("_Racing/Track", nullptr, {{"model", "models/places/track"}})) {}

/// A level for any car is raced with those of the class before it.
CarPtr RaceTrial::carFor(const RaceLevel& level, bool dearest, Tuning tuning) {
    // The level's own class counts as well. With D, C and then a level for any car, the third is
    // raced in class C.
    std::string carClass = "D", type;
    for (auto& [id, earlier] : GameData::AllRaceLevelDic)
        if (id <= level.LevelId && !earlier.SpecifyLevel.empty()) carClass = earlier.SpecifyLevel;
    const CarKingGld* king = nullptr;
    // No price is compared: the first match stays, or with `dearest` each later one replaces it,
    // so the choice rests on the order of the table.
    for (auto& [key, row] : GameData::AllCarKingTypeDic)
        if (GameData::AllCarConfigurationDic.at(row.CarId).Level == carClass && (dearest || !king)) king = &row;
    // In a class without a king the search goes on to an ordinary car, which fitParts then gives
    // the parts with the most stars.
    if (tuning == Tuning::king && king) return CarStock::makeKing(*king);
    for (auto& [name, model] : GameData::AllCarConfigurationDic)
        if (model.Level == carClass && model.CarType != model.HumanPowered && (dearest || type.empty())) type = name;
    CarPtr car = CarStock::Make(type);
    fitParts(*car, tuning);
    return car;
}

RaceTrial::Result RaceTrial::run(const Entry& entry, int races) {
    Result result;
    while (result.races < float(races)) {
        // Set back before each race, so that all of them start from the same recent past, whereas
        // climb lets it build up.
        recentFirsts = entry.recentFirsts;
        race(entry, result);
    }
    return result;
}

RaceTrial::Climb RaceTrial::climb(const std::string& skill, int players, int balance) {
    constexpr float mostRaces = 40;
    Climb ladder;
    for (int player = 0; player < players; ++player) {
        // A new player starts here; both values then carry over from race to race and from level
        // to level.
        winBalance = balance;
        recentFirsts = 0;
        for (auto& [id, level] : GameData::AllRaceLevelDic) {
            if (!Ladder::isRace(level)) continue;
            Result& result = ladder[id];
            // The result is shared by all players, so the goals are set from where it stands. If
            // the first player left 3 counted in 8 races and the level asks for 3, the second
            // stops at 6 counted or at 48 races.
            float passed = result.counted + float(level.DriverNumber), given = result.races + mostRaces;
            while (result.counted < passed && result.races < given)
                race({&level, carFor(level, false, Tuning::bare), RaceHand::skillNamed(skill)}, result);
        }
    }
    return ladder;
}

// Runs one race to its end and adds its figures to `sums`. Level and car are set first, and the
// track gets its pickups before the race is made on its course.
void RaceTrial::race(const Entry& entry, Result& sums) {
    Races::setLevel(entry.level);
    Races::setCar(entry.car);
    track->layOutPickups();
    Race race(track->course(), {.totalLaps = GameData::RaceLap});
    // The number of racers so far is the next free place on the grid, so rivals fill the front and
    // the player starts behind them.
    for (const Entrant& rival : drawOpponents(*entry.car, entry.level ? 3 : 5, entry.level))
        addRacer(race, rival, race.course.grid[race.racers.size()], false).CarCtrl.controllable = true;
    Racer& player = addRacer(race, enterPlayer(entry.car), race.course.grid[race.racers.size()], true);
    matchRivals(race, player, AiDifficulty::Meduim);
    race.raceStarted = true;

    CarController& car = player.CarCtrl;
    RaceHand hand(*entry.skill, world().random.whole(1, 1 << 30));
    PlayerInputs inputs;
    float tap = hand.boostTap().value_or(0);
    glm::vec2 near{0}, driven{0};  // in all and in the last lap, seconds
    // A tap between 0.8 and 1.2 is perfect and starts with nitro. A hand that does not tap has 0,
    // which is not.
    bool perfect = std::abs(tap - 1) < 0.2f;
    car.nitroCapacity = perfect ? 0.5f : 0;
    car.ActiveNitro = perfect;
    while (!race.AllRacersFinished() && race.time < longestRace) {
        // Once he has finished, his figures stand still while the race runs on for the others.
        if (player.racing()) {
            // After a perfect tap at 1.1 he can steer from 0.1 s on, at 0.9 from the start;
            // otherwise he waits 0.3 s.
            car.controllable = race.time >= (perfect ? tap - 1 : handicapLasts);
            DriveKeys keys = hand.decide(race.course.line, car);
            // Nitro stays on after its key is let go, until he brakes.
            car.ActiveNitro = (car.ActiveNitro || keys.nitro) && !keys.brake;
            inputs.ProcessInputs(keys, car, frame);
            // The second part grows only in the last lap.
            glm::vec2 passed{frame, player.lap >= GameData::RaceLap ? frame : 0};
            driven += passed;
            if (watchRivals(race, car, sums)) near += passed;
        }
        race.step(frame);
    }

    // Read before UpdateWinNums, since a race counts towards the level only if that call raises
    // the balance.
    float winsBefore = float(winBalance);
    GameData::UpdateWinNums(player.rank);
    sums.races += 1;
    sums.first += player.rank == 1;
    sums.counted += float(winBalance) > winsBefore;
    sums.threeStars += Races::starsFor(player.rank, player.totalTimeCounter, Races::ratedLevel()) == 3;
    sums.near += near.x / driven.x;
    // If he never reached the last lap both times are 0, and the floor of one frame makes the
    // share 0 instead of dividing by zero.
    sums.nearInLastLap += near.y / std::max(driven.y, frame);
    sums.seconds += player.totalTimeCounter;
    sums.gap += race.ranks.racerRanks[1]->totalTimeCounter - race.ranks.racerRanks[0]->totalTimeCounter;
    // Those still driving when the time ran out.
    sums.unfinished += int(std::ranges::count_if(race.racers, &Racer::racing));
    sums.times.push_back(player.totalTimeCounter);
}

/// Whether one is close enough to be fought with.
bool RaceTrial::watchRivals(const Race& race, const CarController& own, Result& sums) {
    constexpr float fights = 12, isSeen = 40;  // metres
    // The player's top speed with nitro, turned into metres. A rival's share of 1.1 means he went
    // a tenth faster than that.
    float closest = isSeen, withNitro = (own.figures.topSpeed + own.figures.nitroAddedSpeed) * own.metresPerUnit;
    for (auto& racer : race.racers) {
        const CarController& his = racer->CarCtrl;
        float apart = distance(his.position, own.position);
        // Because rivals beyond 40 m are skipped, `closest` keeps its first value when nobody is
        // near, and the answer is no.
        if (&his == &own || apart > isSeen) continue;
        closest = std::min(closest, apart);
        sums.fastestRival = std::max(sums.fastestRival, length(his.velocity) / withNitro);
    }
    return closest < fights;
}

namespace {
// All climbs are run before the first row is printed, since a row shows one level across every
// skill.
void printTable(int players, int balance) {
    using Result = RaceTrial::Result;
    RaceTrial trial;
    std::printf("%d players of each skill climb the ladder with bare cars. In percent: first places, time with a rival "
                "within 12 m,\nthe same in the last lap; then the races that a level takes.\n%-9s",
                players, "level");
    std::vector<RaceTrial::Climb> ladders;
    for (auto& skill : RaceHand::skills) {
        std::printf("%-24s", skill.name);
        ladders.push_back(trial.climb(skill.name, players, balance));
    }
    std::printf("average: time, 3 stars\n");
    // Races are divided by levels and players: 24 races of 10 players on one level print as 2.4.
    auto print = [&](const Result& result, float levels) {
        std::printf("%3.0f %3.0f %3.0f  %4.1f      ", 100 * result.mean(&Result::first),
                    100 * result.mean(&Result::near), 100 * result.mean(&Result::nearInLastLap),
                    result.races / levels / float(players));
    };
    std::vector<Result> all(ladders.size());
    // Every climb goes through the same levels, so the keys of the first serve for all.
    for (auto& [id, unused] : ladders[0]) {
        std::printf("%-2d %-6s", id, GameData::AllRaceLevelDic.at(id).SpecifyLevel.c_str());
        for (size_t skill = 0; skill < ladders.size(); ++skill) {
            Result &result = ladders[skill][id], &sum = all[skill];
            print(result, 1);
            for (auto part : {&Result::races, &Result::first, &Result::near, &Result::nearInLastLap})
                sum.*part += result.*part;
            sum.fastestRival = std::max(sum.fastestRival, result.fastestRival);
        }
        // The last two columns describe the second skill alone. Its time is the middle one of the
        // sorted list, the third of four.
        Result& average = ladders[1][id];
        std::ranges::sort(average.times);
        std::printf("%5.1f s %3.0f\n", average.times[average.times.size() / 2],
                    100 * average.mean(&Result::threeStars));
    }
    std::printf("%-9s", "all");
    // The sums cover all levels, so the races are divided by their number to give those of a
    // typical level.
    for (const Result& sum : all) print(sum, float(ladders[0].size()));
    std::printf("\nFastest rival near the player, as a share of his car with nitro: %.2f\n",
                std::ranges::max(all, {}, &Result::fastestRival).fastestRival);
}

const Command table("--race-table", "[PLAYERS [WINS]] simulates careers on the race map, from that balance of wins on",
                    [](const Options& options) {
                        // The test game is set up before the tables are loaded, and it lives until
                        // the table is printed.
                        TestGame game;
                        GameData::InitGame();
                        printTable(options.numberAt(0, 10), options.numberAt(1, 0, INT_MIN));
                        return 0;
                    });
}
