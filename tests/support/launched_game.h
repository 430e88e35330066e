#pragma once
#include "core/records.h"
#include "support/loaded_game.h"
#include <optional>

/// The real game, from its first scene on, without a window:
///     LaunchedGame game;
///     game.launch(SceneId::BuyScene, 10000);                      // at that step of the tutorial
///     game.launch(SceneId::Repair, LaunchedGame::tutorialOver, [] { GameData::CurCar = ...; });
/// Each game is launched once. What is written to the key store before that is the saved game.
class LaunchedGame : public StoredGame {
public:
    static constexpr int tutorialOver = 100000;

    /// Until the loading screen has gone. Without a scene, the saved game leads the way. `prepare` runs when the sheets
    /// and the save are loaded, before any room opens.
    void launch();  ///< into the yard
    void launch(std::optional<SceneId> scene, int tutorialStep = tutorialOver,
                const std::function<void()>& prepare = {});
    void launchToTitle(const std::function<void()>& prepare = {});  ///< until the start key can be touched
    void enter(SceneId scene);                                      ///< until the loading screen has gone
    void finishLoading();                                           ///< of a change that the game has begun itself

    bool popupOpen(const std::string& name);  ///< waits briefly until the popup of that file or class is fully shown
    int eventsSent(const std::string& name) const;  ///< to analytics, since the launch
};
