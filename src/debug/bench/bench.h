#pragma once
#include "engine/app/options.h"

/// One line: a frame of the workshop under a moving camera, as a multiple of the bare loop. Without presenting.
void printMovingWorkshop(const Options& options);
/// One line: how much memory stays after each ten minutes of an hour's play, or of as many minutes as the second
/// argument says. It takes a fifth of that time.
void printVisit(const Options& options);
