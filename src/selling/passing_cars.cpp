#include "selling/passing_cars.h"
#include "engine/space/pose.h"
#include "engine/space/surface.h"
#include "framework/popups/dialog_manager.h"
#include "selling/car_move.h"
#include <algorithm>

COMPONENT(PassingCars);

namespace {
constexpr float braking = 22, pickingUp = 7;  // metres a second, each second
constexpr float tooLate = 4, lookAhead = 13;  // metres: for what is nearer, it clears the way by driving on
constexpr float lookAside = 9;                // metres: far enough into the lane to see who comes out

constexpr float laneWidth = 2;
constexpr float firstPause = 3;  // seconds: most visits to the yard are short

/// On a vehicle of an event: passing cars stay behind it while it is in their lane.
class RoadUser : public Component, public Listed<RoadUser> {
public:
    RoadUser() : Listed(this) {}
};
COMPONENT(RoadUser);

bool drives(const GameCarMoveAc* car) { return car->CurCarState != GameCarMoveAc::idle; }
}

Routine PassingCars::sendCars() {
    Random whim(world().frameNumber);  // the game's luck stays as it is
    auto anyOf = [&](const auto& choices) { return choices[size_t(whim.whole(0, int(choices.size())))]; };
    for (size_t sent = 0;; ++sent) {
        co_await tweenDelay(this, sent == 0 ? firstPause : whim.between(pause.x, pause.y));
        co_await until(
            [] { return !ZubDialogManager::hasPopup() && std::ranges::none_of(GameCarMoveAc::all(), drives); });

        vec3 start = lanes[sent % lanes.size()];
        goal = -start.x;
        heading = glm::sign(goal);
        pace = speed;
        passing = anyOf(node().childList());
        passing->position = start;
        passing->angles.y = 90 * heading;
        passing->show();
        passing->findNode("Body")->find<Surface>()->colour = anyOf(paints);
        co_await until([this] { return !passing; });
    }
}

void PassingCars::onFrame() {
    if (!passing) return;
    float seconds = world().clocks.frame;
    pace = std::clamp(pace + (mustYield() ? -braking : pickingUp) * seconds, 0.f, float(speed));
    passing->position.x += heading * pace * seconds;
    if ((goal - passing->position.x) * heading < 0) std::exchange(passing, nullptr)->hide();
}

bool PassingCars::mustYield() const {
    auto isAhead = [this](Node& other, float aside) {
        vec3 way = worldPosition(&other) - worldPosition(passing);
        float ahead = way.x * heading;
        return other.active() && ahead > tooLate && ahead < lookAhead && std::abs(way.z) < aside;
    };
    return std::ranges::any_of(GameCarMoveAc::all(),
                               [&](auto car) { return drives(car) && isAhead(car->node(), lookAside); }) ||
           std::ranges::any_of(RoadUser::all(), [&](auto user) { return isAhead(user->node(), laneWidth); });
}

/// Whoever is in its lane already, and not too near, it waits for: the two must not wait for each other.
bool PassingCars::goesFirstAt(vec3 place) const {
    constexpr float length = 6, besideTheLane = 5;  // metres
    if (!passing) return false;
    vec3 way = place - worldPosition(passing);
    float ahead = way.x * heading, aside = std::abs(way.z);
    return aside < besideTheLane && ahead > -length && ahead <= (aside < laneWidth ? tooLate : lookAhead);
}
