#pragma once
#include "engine/app/options.h"

/// One line: a frame of the workshop under a moving camera, as a multiple of the bare loop. Without presenting.
void printMovingWorkshop(const Options& options);
