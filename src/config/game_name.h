#pragma once

/// The game's name, for its window and the folder of its saves.
extern const char* const gameName;
