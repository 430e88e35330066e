/*
 * Runs a race step by step: racers decide, cars move, triggers and collisions are handled, and
 * then the field is ranked. Race owns the racers, while the ranking keeps plain pointers to them.
 * Finishes noted while the cars move wait in justFinished and are reported only after the ranking.
 */
#include "racing/drive/race.h"
#include <utility>

namespace {
constexpr float boxReach = 1.8f;

float distanceToStretch(glm::vec2 point, glm::vec2 from, glm::vec2 to) {
    glm::vec2 way = to - from;
    // The nearest point is kept within the stretch, so a box behind the start is measured from the
    // start. The 1e-6 guards against dividing by zero when the car has not moved.
    return distance(point, from + way * flat::share(dot(point - from, way) / std::max(dot(way, way), 1e-6f)));
}
}

int Rundo::RankManager::currentRacers() const { return int(std::ranges::count(racerRanks, false, &Racer::knockedOut)); }

/// Between equals, whoever was ahead stays ahead.
void Rundo::RankManager::update(RaceType type, float seconds) {
    if (totalRacers() < 2 || (sinceLast += seconds) < interval) return;
    sinceLast = 0;
    // Sorts by knocked out or not, then merit, then old rank. Merit counts as 0 for those knocked
    // out, so they keep their order among themselves.
    std::ranges::sort(racerRanks, {}, [type](const Racer* racer) {
        float merit = type == RaceType::SpeedTrap ? racer->speedRecord : racer->tracker.raceCompletion;
        return std::tuple(racer->knockedOut, racer->knockedOut ? 0 : -merit, racer->rank);
    });
    for (int place = 0; auto* racer : racerRanks) racer->rank = ++place;
}

Race::Race(Course track, const RaceRules& rules)
    : course(std::move(track)), rules(rules), boxAwayFor(course.nitroBoxes.size()) {}

void Race::enter(Racer& racer, const CarFigures& figures, const flat::Pose& slot) {
    racer.CarCtrl.fit(figures);
    racer.putOnGrid(slot);
    ranks.racerRanks.push_back(&racer);
    racer.rank = ranks.totalRacers();
}

void Race::step(float seconds) {
    time += seconds;
    for (float& away : boxAwayFor) away -= seconds;
    // All drivers decide before the first car moves, so nobody reacts to a rival's new position
    // earlier than the others do.
    for (auto& racer : racers) racer->drive(seconds);
    // Triggers are tested against the stretch driven: with nitro a step is longer than a metre.
    for (auto& racer : racers) {
        CarController& car = racer->CarCtrl;
        glm::vec2 placeBefore = car.position;
        float distanceBefore = car.distance;
        car.step(course.line, seconds);
        takeNitroBoxes(*racer, placeBefore);
        racer->keepRecord(seconds, distanceBefore);
    }
    partCars();
    ranks.update(rules.raceType, seconds);
    // The list is emptied before the calls, so a handler that notes another finish cannot disturb
    // this loop; that one is reported in the next step.
    for (Racer* racer : std::exchange(justFinished, {})) onFinish(*racer);
}

void Race::partCars() {
    // The inner loop starts one further on, so each pair meets once and no car meets itself.
    for (auto one = racers.begin(); one != racers.end(); ++one)
        for (auto other = one + 1; other != racers.end(); ++other) {
            if ((*one)->ignoresCollisions() || (*other)->ignoresCollisions()) continue;
            if ((*one)->CarCtrl.pushApart((*other)->CarCtrl)) onTouch(**one, **other);
        }
}

void Race::takeNitroBoxes(Racer& racer, glm::vec2 cameFrom) {
    for (size_t box = 0; box < boxAwayFor.size(); ++box) {
        if (!nitroBoxIsThere(box) ||
            distanceToStretch(course.nitroBoxes[box], cameFrom, racer.CarCtrl.position) > boxReach)
            continue;
        racer.CarCtrl.nitroCapacity = 1;
        boxAwayFor[box] = boxReturnsAfter;
        onNitroBox(racer, box);
    }
}

void Race::RespawnRacer(Racer& racer, size_t node, float ignoreCollisionTime) {
    if (!raceStarted) return;
    CarController& car = racer.CarCtrl;
    // Picks the copy of the node nearest to the car in metres over all laps. On a lap of 1000, a
    // car at 2990 and a node at 20 give 2990 + 30 = 3020.
    float at = car.distance + std::remainder(course.line.nodeDistances[node] - car.distance, course.line.Length());
    // A node beyond the finish line would carry the car over it unseen.
    if (course.line.passes(car.distance, at, course.finish)) at = car.distance;
    car.place(course.line.GetRoutePoint(at), at);
    racer.ghostTime = ignoreCollisionTime;
}

void Race::KnockoutRacer(Racer& racer) {
    if (!racer.racing()) return;
    racer.knockedOut = true;
    // Passing the whole interval makes update rank at once instead of waiting, so onKnockout sees
    // the new order. The flag must be set first, since the sort reads it.
    ranks.update(rules.raceType, ranks.interval);
    onKnockout(racer);
}

Racer* Race::player() const {
    auto found = std::ranges::find(racers, true, &Racer::IsPlayer);
    return found == racers.end() ? nullptr : found->get();
}

// Those knocked out are sorted last, so with 6 entered and 2 out this is index 3. If everybody is
// out it gives the first entry; it needs at least one racer.
Racer& Race::GetLastPlace() const { return *ranks.racerRanks[std::max(ranks.currentRacers(), 1) - 1]; }

bool Race::AllRacersFinished() const { return std::ranges::none_of(racers, &Racer::racing); }
