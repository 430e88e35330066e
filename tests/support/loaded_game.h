#pragma once
#include "core/cars/car_save_data.h"
#include "core/game_data.h"
#include "core/store/player_prefs.h"
#include "core/zub_keys.h"
#include "engine/test/driver.h"

/// A test game on the real key store, with nothing loaded yet: put saved files or sheets in place, then call
/// `GameData::InitGame()`.
class StoredGame : public TestGame {
public:
    StoredGame() { ZubPlayerPrefs::install(); }

    /// Puts a sheet in place of the shipped one of that name, and of its variant for the first launch.
    void addSheet(const std::string& name, const std::string& text);
    std::string savedFile(const std::string& name) const;  ///< empty when there is none
    /// Forgets all that the books hold in memory, as the end of the program does. Files and nodes stay.
    void forgetBooks();
};

/// A new player's game after the start-up load, with the shipped sheets and texts and no scene.
class LoadedGame : public StoredGame {
public:
    explicit LoadedGame(const std::string& language = "en");

    static void reachLevel(int level);  ///< the popularity that it takes, and its celebration
    static void setMarketPrice(const std::string& car, int price);  ///< whatever the sheet of today says
    /// A car that nobody owns yet, with drawn repairs or none.
    static CarPtr newCar(const std::string& type = "1001000", int stars = 3, bool needsRepairs = false);
    static CarPtr ownCar(const std::string& type = "1001000", int stars = 3, bool needsRepairs = false);
};
