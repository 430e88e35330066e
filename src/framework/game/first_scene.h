#pragma once
#include "core/room_visit.h"

/// Where a launch goes on: the scene of the tutorial's step, else the workshop while a car is in repair, else the yard.
RoomVisit firstVisit();
