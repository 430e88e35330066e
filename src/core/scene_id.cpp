#include "core/scene_id.h"

std::string sceneName(SceneId scene) {
    switch (scene) {
    case SceneId::Init: return "Init";
    case SceneId::Main: return "Main";
    case SceneId::Repair: return "Repair";
    case SceneId::CarsPort: return "CarsPort";
    case SceneId::CarsSell: return "CarsSell";
    case SceneId::BuyScene: return "BuyScene";
    case SceneId::CarsShow: return "CarsShow";
    case SceneId::CarRace: return "CarRace";
    case SceneId::CarRace_002: return "CarRace_002";
    case SceneId::CarRace_003: return "CarRace_003";
    case SceneId::RefitRace: return "RefitRace";
    }
    return std::to_string(int(scene));
}
