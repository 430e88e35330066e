#pragma once
#include "core/store/cloud_save.h"
#include "services/cloud/saved_games.h"
#include <set>

// Whole games on their way to and from a `SavedGames`. These calls touch nothing of the game: a thread makes them.

/// Which games in the cloud this device may replace without asking.
struct CloudClaim {
    std::string device;
    int playedSeconds = 0;  ///< its own game with more than this is one that the device has lost
    std::string decided;    ///< the `CloudView::mark` that the player has been asked about
};

/// What the cloud holds.
struct CloudView {
    std::vector<std::string> names;
    std::optional<Snapshot::Header> keyStore;  ///< none when it is missing or damaged
    std::string mark;                          ///< tells this state of the key store from any other

    bool holdsGame() const;
    bool belongsTo(const CloudClaim& claim) const;
    static std::optional<CloudView> of(SavedGames& cloud);  ///< none when it cannot be reached
};

struct PulledGame {
    CloudView view;
    CloudSave save;  ///< without what is damaged, and without a record that is not of the key store's moment

    static std::optional<PulledGame> from(SavedGames& cloud, bool withIcons);
};

struct CloudPush {
    enum class Outcome { failed, done, foreign };

    CloudClaim claim;
    DateTime now;
    FileSet files;  ///< always with all three data files; what the cloud holds already is not written again
    std::set<std::string> removals;

    Outcome to(SavedGames& cloud) const;  ///< `foreign`: the cloud's game is not this device's, and was left alone
};
