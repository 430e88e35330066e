#pragma once
#include <optional>
#include <string>

/// The scenes of the game. The numbers reach analytics and the cheat panel.
enum class SceneId {
    Init = 0,
    Main = 1,
    Repair = 2,
    CarsPort = 3,  ///< the showroom
    CarsSell = 4,  ///< the sell yard
    BuyScene = 5,  ///< the market
    CarsShow = 6,
    CarRace = 7,
    CarRace_002 = 8,
    CarRace_003 = 9,
    RefitRace = 70,
};

std::string sceneName(SceneId scene);  ///< "CarsSell"; the number when it has no name
inline std::string scenePath(SceneId scene) { return "_Scene/" + sceneName(scene); }
inline bool isRaceScene(SceneId scene) { return scene >= SceneId::CarRace && scene <= SceneId::CarRace_003; }

/// The room of that name, if the game has a number for it.
inline std::optional<SceneId> sceneNamed(const std::string& name) {
    for (int number = int(SceneId::Repair); number <= int(SceneId::RefitRace); ++number)
        if (sceneName(SceneId(number)) == name) return SceneId(number);
    return std::nullopt;
}
