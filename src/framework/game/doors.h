#pragma once
#include "core/scene_id.h"
#include <string>

// A build may lack whole rooms. Their keys then say so on the spot, and no red point or offer calls the player there.

void tellNotBuilt(const std::string& path);

/// Whether the build has this template. If not, the player is told so.
bool doorOpens(const std::string& path);
inline bool doorOpens(SceneId scene) { return doorOpens(scenePath(scene)); }
