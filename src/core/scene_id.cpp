/*
 * Translates between scene ids and names through one table built from `SCENE_IDS`, so a scene
 * added there is known here too.
 */
#include "core/scene_id.h"

namespace {
#define NAMED_ID(Name, Number) {SceneId::Name, #Name},
constexpr std::pair<SceneId, const char*> scenes[] = {SCENE_IDS(NAMED_ID)};
#undef NAMED_ID
}

std::string sceneName(SceneId scene) {
    for (auto& [id, name] : scenes)
        if (id == scene) return name;
    return std::to_string(int(scene));
}

std::vector<std::string> roomNames() {
    std::vector<std::string> names;
    for (auto& [id, name] : scenes)
        if (id > SceneId::Main) names.push_back(name);
    return names;
}

std::optional<SceneId> sceneNamed(const std::string& name) {
    for (auto& [id, known] : scenes)
        if (id > SceneId::Main && name == known) return id;
    return std::nullopt;
}
