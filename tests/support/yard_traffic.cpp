/*
 * Takes the vehicles out of the running yard's scene as boxes, each in its own frame, and tests
 * whether two of them overlap on the ground. The list is gathered anew at each call and points to
 * live nodes, so it holds for that moment only.
 */
#include "support/yard_traffic.h"
#include "car/car_handler.h"
#include "engine/space/pose.h"
#include "selling/passing_cars.h"
#include "selling/sell_yard.h"
#include <algorithm>

bool Vehicle::reaches(vec3 place) const {
    vec3 point = toLocal(frame, place);
    return point.x > box.low.x && point.x < box.high.x && point.z > box.low.z && point.z < box.high.z;
}

std::vector<Vehicle> vehiclesInYard() {
    constexpr float grownUp = 0.5f;  // of those that grow out of the road
    std::vector<Vehicle> found;
    Node& yard = GameCarsSellManager::Instance->node();
    for (auto& car : yard.findAll<GameCarMoveAc>())
        if (auto handler = car->node().findBelow<GameCarHandler>(); handler && car->node().scale.x > grownUp)
            found.push_back({handler->CarModelRoot, handler->Shape().bounds});
    if (Node* passing = yard.findBelow<PassingCars>()->passing)
        found.push_back({passing, {{-1, 0, -2.2f}, {1, 1, 2.2f}}});
    if (Node* hungry = yard.findNode("Game2022WorkerCallCar"); hungry && hungry->active())
        found.push_back({hungry, {{-0.8f, 0, -1.6f}, {0.8f, 1, 1.6f}}});
    return found;
}

bool vehiclesMeet() {
    constexpr float mirror = 0.15f, longest = 6;  // metres
    auto vehicles = vehiclesInYard();
    // Both boxes give way: two cars 2 m wide, side by side with 1.8 m between their centres, do
    // not meet, as 0.85 + 0.85 is less than 1.8.
    for (auto& each : vehicles) each.box.low += mirror, each.box.high -= mirror;
    // Each pair is tried both ways round, because the points on one car's sides can all miss a box
    // whose own points fall inside the first.
    return std::ranges::any_of(vehicles, [&](const Vehicle& one) {
        return std::ranges::any_of(vehicles, [&](const Vehicle& other) {
            float between = glm::distance(worldPosition(one.frame), worldPosition(other.frame));
            if (one.frame == other.frame || between > longest) return false;
            for (float along : {0.f, 0.25f, 0.5f, 0.75f, 1.f})
                for (float x : {one.box.low.x, one.box.high.x})
                    if (other.reaches(toWorld(one.frame, {x, 0, glm::mix(one.box.low.z, one.box.high.z, along)})))
                        return true;
            return false;
        });
    });
}
