/*
 * Reports king cars as enabled by a stored flag or a popularity level above 2.
 */
#include "core/tasks.h"
#include "core/popularity.h"

static const Saved<bool> hasHadKingCar{"EnableCarKing"};

bool Tasks::EnableCarKing() { return hasHadKingCar || Popularity::CarPopularityLevel() > 2; }
void Tasks::SetEnableCarKing(bool enabled) { hasHadKingCar = enabled; }
