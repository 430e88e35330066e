#include "racing/drive/car_controller.h"
#include "core/game_config.h"
#include "core/game_data.h"

using namespace flat;

/// The feel of every car. Speeds in km/h of the controller, lengths in metres, angles in radians.
namespace {
constexpr float leastGrip = 6.5f, gripByHandling = 0.085f;  // sideways pull of the tyres, m/s²
constexpr float slideGrip = 0.92f;                          // the part of it that a full handbrake leaves
constexpr float turnRadius = 7;                             // tightest circle at walking pace
constexpr float turnRate = 0.8f;                            // fastest turn of the nose, a second
constexpr float turnAnswer = 18;                            // how fast the nose follows the key, 1/s
constexpr float slideAngle = 0.5f;                          // the nose turns no further out of the way the car moves
constexpr float mostAstray = 1.1f;                          // keys turn the nose no further from the road's direction
constexpr float straighten = 3.2f;                          // nose back to the way the car moves, 1/s

constexpr float roadHelp = 0.55f;  // the part of a bend that the car takes by itself
constexpr float laneHelp = 1.2f;   // without a key the nose comes back to the road's direction, 1/s
constexpr float comeBack = 0.12f;  // on the grass it comes back to this much inwards instead
constexpr float helpTime = 3;      // these helps end so many seconds after the last key
constexpr float edgeHelp = 0.9f;   // push back from the edge of the asphalt, as a share of the grip
constexpr float edgeBegins = 3.5f;

constexpr float braking = 75, handbraking = 16;  // km/h a second
constexpr float dragAboveCap = 0.9f;             // 1/s
constexpr float reverseSpeed = 25, grassShare = 0.45f, nitroThrust = 2.4f;
constexpr float wallLoss = 0.30f, wallRub = 0.35f;  // speed lost by a full hit; in a second of leaning on the wall
constexpr float carWidth = 1.9f, carLength = 4.4f;

float cubed(float value) { return value * value * value; }
float bounce() { return GameConfig::Instance().CarCollisionBounc; }
}

int CarMotion::groundedWheels() const { return tilted() ? 0 : roll > 15 && roll < 345 ? 2 : 4; }

float CarMotion::slide() const { return dot(velocity, ahead(yaw)) < 2 ? 0 : shortest(yawOf(velocity) - yaw); }

void CarController::fit(const CarFigures& from) {
    figures = from;
    figures.topSpeed = std::max(from.topSpeed, 1.0f);
    figures.engineTorque = std::max(from.engineTorque, 1.0f);
    topspeedCache = topSpeed = figures.topSpeed;
    engineTorque = figures.engineTorque;
    setup.gearCount = figures.gearCount;
    rebuildGears();

    // Thrust fades with the cube of the speed; this is the one that reaches 100 in the time of the sheet.
    float needed = 0;
    for (float speed = 0.5f; speed < std::min(100.0f, 0.9f * topSpeed); ++speed)
        needed += 1 / (1 - cubed(speed / topSpeed));
    thrust = needed / std::max(figures.AccTime, 0.5f);
}

void CarController::rebuildGears() {
    constexpr int mostGears = 12;
    setup.gearCount = std::clamp(setup.gearCount, 1, mostGears);
    gearSpeeds.clear();
    for (int gear = 1; gear <= setup.gearCount; ++gear)
        gearSpeeds.push_back(topspeedCache * float(gear) / float(setup.gearCount));
    gearSpeeds.back() += std::max(GameData::AiTopSpeed, 0.0f);
}

void CarController::place(const Pose& pose, float at) {
    position = pose.place;
    yaw = pose.yaw;
    distance = at;
    velocity = {};
    turning = roll = 0;
}

float CarController::shownSpeed(float nitro) const {
    float extra = nitro * figures.nitroAddedSpeed / figures.topSpeed * figures.shownTopSpeed;
    return std::abs(currentSpeed()) / figures.topSpeed * (figures.shownTopSpeed + extra);
}

float CarController::grip() const {
    return (leastGrip + gripByHandling * figures.handling) * (1 + extraGrip) *
           setup.gripFactor(length(velocity) / metresPerUnit);
}

float CarController::bendSpeed(float curvature) const {
    return std::sqrt(grip() / std::max(std::abs(curvature), 1e-3f)) / metresPerUnit;
}

int CarController::currentGear() const {
    return 1 + int(std::lower_bound(gearSpeeds.begin(), gearSpeeds.end() - 1, currentSpeed()) - gearSpeeds.begin());
}

float CarController::rpm() const {
    constexpr float afterShift = 0.42f;
    int gear = currentGear();
    float from = gear == 1 ? 0 : gearSpeeds[gear - 2];
    float through = share((std::abs(currentSpeed()) - from) / std::max(gearSpeeds[gear - 1] - from, 1.0f));
    if (gear == setup.gearCount) through = std::sqrt(through);  // the last gear is long
    return glm::mix(setup.minRpm, setup.maxRpm, glm::mix(gear == 1 ? 0 : afterShift, 1.0f, through));
}

void CarController::step(const RacingLine& line, float seconds) {
    carHit = 0;
    if (!controllable) motorInput = brakeInput = handbrakeInput = steerInput = 0;
    RacingLine::Spot here = line.GetRoutePoint(distance);
    if (groundedWheels() == 0) {
        velocity *= 1 - share(3 * seconds);
    } else {
        drive(seconds);
        holdTheRoad(here, seconds);
        turn(here, seconds);
    }
    position += velocity * seconds;
    stayBetweenWalls(line, seconds);
}

void CarController::drive(float seconds) {
    float speed = currentSpeed(), cap = std::max(topSpeed, 1.0f);
    float push = thrust * std::clamp(engineTorque / figures.engineTorque, 0.0f, 10.0f) * setup.thrustFactor(speed);
    if (!usingNitro()) {
        ActiveNitro = InBoost = false;
    } else if (controllable) {
        cap += figures.nitroAddedSpeed;
        push *= nitroThrust;
        nitroCapacity = std::max(0.0f, nitroCapacity - seconds / std::max(figures.nitroTime, 0.5f));
    }
    if (onGrass()) cap *= grassShare;

    float change =
        speed < cap ? motorInput * push * (1 - cubed(std::max(speed, 0.0f) / cap)) : (cap - speed) * dragAboveCap;
    change -= speed * (setup.extraDrag() + (controllable ? 0 : dragAboveCap));
    float slowing = (brakeInput * braking + handbrakeInput * handbraking) * setup.brakeFactor();
    if (reverseGear && speed <= 0) change -= brakeInput * push * (1 + speed / reverseSpeed);
    else change -= sideOf(speed) * std::min(slowing, std::abs(speed) / seconds);
    velocity += ahead(yaw) * (change * metresPerUnit * seconds);
}

void CarController::holdTheRoad(const RacingLine::Spot& here, float seconds) {
    // Tyres pull the movement into the direction of the nose, as hard as their grip allows.
    float pull = grip() * (1 - handbrakeInput * (1 - slideGrip)) * seconds;
    velocity -= right(yaw) * std::clamp(dot(velocity, right(yaw)), -pull, pull);

    // Towards the edge of the asphalt the car is led back, before the wall has to do it. Not at walking pace: there the
    // help would take more speed than the engine gives, and the car would stand still with its nose to the wall.
    float beyond = share((std::abs(offset) - edgeBegins) / (Course::wall - edgeBegins)) * share(length(velocity) / 8);
    vec2 outwards = right(here.yaw) * sideOf(offset);
    velocity -= outwards * std::min(edgeHelp * grip() * beyond * seconds, std::max(dot(velocity, outwards), 0.0f));
}

void CarController::turn(const RacingLine::Spot& here, float seconds) {
    float speed = length(velocity), sliding = slide(), astray = shortest(yaw - here.yaw);
    float steer = eitherWay(currentSpeed() < 0 ? -steerInput : steerInput), way = sideOf(steer);
    bool nearWall = std::abs(offset) > Course::wall - 0.4f;
    if (nearWall && steer * offset > 0) steer = 0;  // nobody steers into the wall for long
    steer *= share((mostAstray - astray * way) / 0.4f);
    steer *= share(1 + sliding * way / (slideAngle * setup.slideFactor()));

    // The car helps whoever steers; it does not drive for somebody who has let go.
    idle = std::abs(steerInput) > 0.05f ? 0 : idle + seconds;
    float help = share(helpTime - idle);

    float wanted =
        steer * std::min(speed / turnRadius * setup.lockFactor(), turnRate * setup.turnFactor(currentSpeed()));
    wanted += sliding * straighten * setup.straightenFactor() + here.curvature * speed * roadHelp * help;
    float back = onGrass() ? std::copysign(comeBack, offset) : 0;
    wanted -= (astray + back) * laneHelp * help * (1 - std::abs(steer)) * share(speed / 10);
    if (nearWall && astray * offset > 0) wanted -= astray * 6;  // the wall turns the nose along the road
    turning += (wanted - turning) * share(turnAnswer * setup.answerFactor() * seconds);
    yaw = shortest(yaw + turning * seconds);
}

void CarController::stayBetweenWalls(const RacingLine& line, float seconds) {
    distance = line.nearest(position, distance);
    RacingLine::Spot here = line.GetRoutePoint(distance);
    offset = dot(position - here.place, right(here.yaw));
    wallHit = 0;
    if (std::abs(offset) <= Course::wall) return;

    float side = sideOf(offset);
    vec2 outwards = right(here.yaw) * side;
    position -= outwards * (std::abs(offset) - Course::wall);
    offset = side * Course::wall;
    wallHit = std::max(dot(velocity, outwards), 0.0f);
    velocity -= outwards * (wallHit * (1 + bounce()));
    velocity *= 1 - wallLoss * share(wallHit / 10);
    if (currentSpeed() > 40) velocity *= 1 - wallRub * seconds;
    yaw = shortest(yaw + shortest(here.yaw - side * 0.05f - yaw) * 0.2f);
}

bool CarController::pushApart(CarController& other) {
    vec2 gap = other.position - position;
    if (dot(gap, gap) > carLength * carLength) return false;
    float heading = yaw + shortest(other.yaw - yaw) / 2;
    float across = dot(gap, right(heading)) / carWidth, along = dot(gap, ahead(heading)) / carLength;
    float overlap = 1 - std::hypot(across, along);
    if (overlap <= 0) return false;

    // An oval twice the size of a car: the way out is mostly sideways, so nobody rides on another's nose.
    vec2 out = normalize(right(heading) * (across / carWidth + (across < 0 ? -1e-3f : 1e-3f)) +
                         ahead(heading) * (along / carLength));
    position -= out * (0.25f * overlap * carWidth);
    other.position += out * (0.25f * overlap * carWidth);

    constexpr float parting = 1;  // m/s: whoever touches also drifts apart
    float closing = dot(velocity - other.velocity, out);
    vec2 push = out * (0.5f * std::max({closing * (1 + bounce()), closing + parting, 0.0f}));
    velocity -= push;
    other.velocity += push;
    carHit = other.carHit = std::max(closing, 0.0f);
    return true;
}
