#pragma once
#include "repair/room.h"

/// Plays one of "_OpeTool/Fx/" at a point of the world. It outlives the tool and cleans up after itself.
inline void playEffect(const std::string& name, vec3 point, vec3 direction = {0, 0, 1}) {
    auto effect = createTemplate("_OpeTool/Fx/" + name, &GameRepairRoomManager::Instance->node());
    setWorldPosition(effect, point);
    setWorldTurn(effect, turnTowards(direction));
}
