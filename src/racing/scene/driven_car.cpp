#include "racing/scene/driven_car.h"
#include "car/model/car_model.h"
#include "core/cars/special_cars.h"
#include "racing/scene/cameras.h"
#include "racing/scene/car_sounds.h"

COMPONENT(RaceCarFactor);
COMPONENT(DrivenCar);

namespace {
constexpr float divePerPull = 0.2f, rollPerPull = 0.26f;  // degrees for one m/s²
constexpr vec2 mostLean{2.6f, 4.6f};
constexpr float bodyLift = 0.03f;  // metres, so that a leaning body stays off the tyres
constexpr float mostWheelSteer = 24;

/// In a race, a car between the camera and the player's would hide the road with its roof.
float opacityOverRoad(vec3 fromCamera) {
    constexpr float hiddenUpTo = 2.6f, seenFrom = 4.6f;   // metres ahead of the camera
    constexpr float hiddenWithin = 2, seenBeyond = 2.8f;  // ... and to its side
    return std::max(flat::share((fromCamera.z - hiddenUpTo) / (seenFrom - hiddenUpTo)),
                    flat::share((std::abs(fromCamera.x) - hiddenWithin) / (seenBeyond - hiddenWithin)));
}

/// All other cameras see a car as it is, unless it drives through them: nobody should look into its shell.
float opacityAround(vec3 camera) {
    constexpr vec3 middle{0, 0.8f, 0}, half{0.9f, 0.8f, 2.2f};
    constexpr float seenFrom = 0.6f;  // metres
    return flat::share(length(glm::max(glm::abs(camera - middle) - half, vec3(0))) / seenFrom);
}

void emitWhile(Particles* particles, bool emits) {
    if (emits && !particles->emitting()) particles->play();
    if (!emits) particles->stop();
}
}

Ref<DrivenCar> DrivenCar::create(const std::string& path, Node* parent, const Entrant& entrant,
                                 const CarController& controller) {
    auto car = ::create<DrivenCar>(path, parent);
    car->controller = &controller;
    car->build(entrant);
    car->node().find<CarSounds>()->listenTo(controller, *entrant.car);
    car->onFrame();
    return car;
}

Ref<GameCarHandler> DrivenCar::standUp(const CarPtr& record, CarForm form) const {
    auto car = GameCarHandler::Create(Mount, form);
    car->InitCar(record, isRival, 64);
    if (record->Type == SpecialCar::enduranceRacer) createTemplate("_Car/Car_Racer", car->CarBodyRoot);  // a pilot
    return car;
}

void DrivenCar::build(const Entrant& entrant) {
    CarHandler = standUp(entrant.car, CarForm::race);
    if (Tint paint; fromText(entrant.paint, paint)) CarHandler->paintBody({vec3(vec4(paint))});
    bodyHeight = CarHandler->CarBodyRoot->position.y + bodyLift;
    modelYaw = CarHandler->CarModelRoot->angles.y;
    placeFittings();
}

Ref<GameCarHandler> DrivenCar::poseOnGrid() {
    CarHandler->CarModelRoot->hide();
    return posing = standUp(CarHandler->SelfData, CarForm::fine);
}

void DrivenCar::endPose() {
    if (!posing) return;
    posing->node().destroy();
    CarHandler->CarModelRoot->show();
}

void DrivenCar::placeFittings() {
    const CarShape& shape = CarHandler->Shape();
    vec3 wheel = shape.wheelPlaces.empty() ? vec3(0.7f, 0, -1.3f) : shape.wheelPlaces.back();
    for (size_t index : {0, 1}) {
        vec3 side{index == 0 ? -1 : 1, 1, 1};
        Smoke[index]->node().position = Dust[index]->node().position = side * vec3(std::abs(wheel.x), 0.3f, wheel.z);
    }
    NitroFlames->setParent(CarHandler->CarBodyRoot);
    for (Node* pipe : CarHandler->CreateRoot_GasRoots) {
        createTemplate("_Racing/NitroFlame", NitroFlames)->position = pipe->position;
        NitroGlow->position.x += pipe->position.x / float(CarHandler->CreateRoot_GasRoots.size());
    }
}

float DrivenCar::skidding(const CarController& car) {
    if (car.onGrass() || length(car.velocity) < 8) return 0;
    return flat::share(std::abs(car.slide()) * 7 - 0.35f + car.handbrakeInput * 0.6f);
}

void DrivenCar::onFrame() {
    const CarController& car = *controller;
    node().position = flat::lifted(car.position, car.groundedWheels() < 4 ? 1 : 0);
    node().angles = {0, wrappedAngle(glm::degrees(car.yaw)), car.roll};
    float seconds = world().clocks.frame;
    if (seconds <= 0) return;
    lean(seconds);
    turnWheels(seconds);
    showEffects();
    if (isRival) suitCamera();
}

void DrivenCar::suitCamera() {
    constexpr float seatsSeenUpTo = 14, usualLens = 60;  // metres; degrees: a longer lens brings them nearer
    auto camera = Camera::main();
    if (!camera) return;
    Node& eye = camera->node();
    vec3 place = toLocal(&eye, node().position);
    CarHandler->CarModelRoot->find<CarModel>()->opacity =
        eye.find<Rundo::PlayerCamera>() ? opacityOverRoad(place) : opacityAround(toLocal(&node(), worldPosition(&eye)));
    const float share = std::tan(glm::radians(camera->fov / 2)) / std::tan(glm::radians(usualLens / 2));
    if (CarHandler->ModInside) CarHandler->ModInside->show(length(place) * std::min(share, 1.0f) < seatsSeenUpTo);
}

/// The body hangs on damped springs: it dives, squats, leans out of bends, and is shaken by grass and walls.
void DrivenCar::lean(float seconds) {
    constexpr float stiffness = 110, damping = 13;
    const CarController& car = *controller;
    float speed = dot(car.velocity, flat::ahead(car.yaw));
    vec2 pull{(std::exchange(lastSpeed, speed) - speed) / seconds * divePerPull, car.turning * speed * rollPerPull};
    vec2 wanted = glm::clamp(pull, -mostLean, mostLean) * std::min(car.setup.softness(), 2.5f);
    if (std::abs(car.offset) > Course::asphalt - 1)  // a wheel is on the kerb, or beyond it
        wanted += vec2(std::sin(car.distance * 1.3f), std::sin(car.distance * 0.9f) * 2) * 1.6f;
    leaningSpeed.y += (car.wallHit + car.carHit) * flat::sideOf(car.offset) * -9;
    leaningSpeed += ((wanted - leaning) * stiffness - leaningSpeed * damping * car.setup.damping()) * seconds;
    leaning = glm::clamp(leaning + leaningSpeed * seconds, -3.0f * mostLean, 3.0f * mostLean);
    // The whole car leans and its wheels are turned back: a body that moved within its car would be reckoned anew.
    vec3 angles{wrappedAngle(leaning.x), 0, wrappedAngle(leaning.y)};
    CarHandler->CarModelRoot->angles = angles + vec3(0, modelYaw, 0);
    CarHandler->CarWheelRoot->angles = anglesOf(glm::inverse(turnOf(angles)));
    CarHandler->CarBodyRoot->position.y = bodyHeight + car.setup.rideHeight();
}

void DrivenCar::turnWheels(float seconds) {
    constexpr float fastestSeen = 26;  // degrees a frame: faster spokes would seem to stand or to turn backwards
    if (CarHandler->WheelRoteRoot.size() < 2) return;
    float turned = glm::degrees(lastSpeed * seconds / CarHandler->Shape().wheelRadius);
    wheelSpin = wrappedAngle(wheelSpin + std::clamp(turned, -fastestSeen, fastestSeen));
    CarHandler->spinWheels(wheelSpin);
    wheelSteer += (flat::eitherWay(controller->steerInput) * mostWheelSteer - wheelSteer) * flat::share(14 * seconds);
    CarHandler->steerWheels(wheelSteer);
}

void DrivenCar::showEffects() {
    const CarController& car = *controller;
    float speed = length(car.velocity);
    bool spinsWheels = !isRival && car.motorInput > 0.5f && speed > 0.1f && speed < 5 && !car.onGrass();
    for (Particles* smoke : Smoke) emitWhile(smoke, spinsWheels || skidding(car) > 0.25f);
    for (Particles* dust : Dust) emitWhile(dust, car.onGrass() && speed > 3);
    Sparks->node().position.x = flat::sideOf(car.offset) * 0.95f;
    emitWhile(Sparks, std::abs(car.offset) > Course::wall - 0.2f && speed > 5);
    if (car.wallHit > 1.5f) Sparks->emit(24);

    // Bulbs glow on for a moment: else they would flicker with every tap on a steering key.
    constexpr double afterglow = 0.2, spitLasts = 0.22;
    double now = world().clocks.game;
    if (car.brakeHeld || car.brakeInput > 0.2f || car.handbrakeInput > 0) brakesGlowUntil = now + afterglow;
    if (bool glow = now < brakesGlowUntil; std::exchange(brakesGlow, glow) != glow) CarHandler->shineBrakeLamps(glow);
    NitroFlames->show(car.usingNitro());
    NitroGlow->show(car.usingNitro());
    NitroGlow->scale = vec3(1 + 0.12f * std::sin(float(now) * 71) * std::sin(float(now) * 43));
    // A hot exhaust spits whenever the gears change.
    if (std::exchange(lastGear, car.currentGear()) != car.currentGear()) spitsUntil = now + spitLasts;
    bool flames = car.usingNitro() || (exhaustIsHot && now < spitsUntil);
    if (flames != std::exchange(flamesShown, flames)) CarHandler->SetGasTailEnable(flames);
}
