#pragma once
#include <string>

/// Tells the player that this build lacks the template which a key leads to.
void tellNotBuilt(const std::string& path);
