#pragma once
#include <optional>
#include <string>
#include <vector>

/// The scenes that the game enters, by the names of their templates. The numbers reach analytics and the cheat panel.
#define SCENE_IDS(ID)                                                                                                  \
    ID(Init, 0)                                                                                                        \
    ID(Main, 1)                                                                                                        \
    ID(Repair, 2)   /* the workshop */                                                                                 \
    ID(CarsPort, 3) /* the showroom */                                                                                 \
    ID(CarsSell, 4) /* the sell yard */                                                                                \
    ID(BuyScene, 5) /* the market */                                                                                   \
    ID(CarsShow, 6) /* one car alone */                                                                                \
    ID(CarRace, 7)                                                                                                     \
    ID(CarRace_002, 8)                                                                                                 \
    ID(CarRace_003, 9)                                                                                                 \
    ID(RefitRace, 70)

#define SCENE_ID(Name, Number) Name = Number,
enum class SceneId { SCENE_IDS(SCENE_ID) };
#undef SCENE_ID

std::string sceneName(SceneId scene);  ///< "CarsSell"; the number when it has no name
inline std::string scenePath(SceneId scene) { return "_Scene/" + sceneName(scene); }
inline bool isRaceScene(SceneId scene) { return scene >= SceneId::CarRace && scene <= SceneId::CarRace_003; }
std::vector<std::string> roomNames();                        ///< all that `sceneNamed` knows
std::optional<SceneId> sceneNamed(const std::string& name);  ///< the room of that name, if the game has a number for it
