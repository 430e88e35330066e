#pragma once
#include <string_view>

/// Starts the books on the files of `bundle` alone, plays a little with what they gave, saves, and reads the saves
/// back. A bundle is a run of files, each after a line "@@name". The name "cloud" stands for the key store's plain
/// JSON, "cloud/NAME" for a file of a game to restore, "snapshot" for a file of the cloud's folder and "reply" for the
/// server's answer to a login. Models (.glb) and pictures (.png) are only read. False when what was saved does not read
/// back the same. Needs no world: it makes its own.
bool survivesOutsideTexts(std::string_view bundle);
