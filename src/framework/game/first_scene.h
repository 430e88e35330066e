#pragma once
#include "core/scene_id.h"

/// Where a launch goes on: the scene of the tutorial's step, else the workshop while a car is in repair, else the yard.
/// Sets the car and the workshop's mode where that scene needs them.
SceneId prepareFirstScene();
