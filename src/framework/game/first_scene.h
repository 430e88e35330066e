#pragma once
#include "core/scene_id.h"

/// Where a launch goes on: the scene of the tutorial's step, else the workshop while a car is in repair, else the yard.
/// Sets the car and the workshop's mode where that scene needs them.
SceneId prepareFirstScene();

/// The last lesson leads through the showroom to the refit screen. In a build that lacks either, the tutorial ends
/// where that lesson would begin: income while away, cars of five stars and some orders all wait for its end.
void passOverLessonWithoutRooms();
