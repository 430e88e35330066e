#pragma once
#include <optional>

/// The popularity that stands for a level and experience of the game's former scale; none for an unknown level.
std::optional<float> popularityOfOldSave(int level, float experience);
