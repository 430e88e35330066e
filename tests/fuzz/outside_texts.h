#pragma once
#include <string_view>

/// Starts the books on the files of `bundle` alone, plays a little with what they gave, saves, and reads the saves
/// back. A bundle is a run of files, each after a line "@@name". The name "cloud" stands for the key store's plain
/// JSON. False when what was saved does not read back the same. Needs no world: it makes its own.
bool survivesOutsideTexts(std::string_view bundle);
