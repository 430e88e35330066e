#pragma once
#include "core/store/cloud_save.h"
#include "services/cloud/saved_games.h"
#include <set>

// Whole games on their way to and from a `SavedGames`. These calls touch nothing of the game: a thread makes them.

/// Which games in the cloud this device may replace without asking.
struct CloudClaim {
    using Marks = std::vector<std::string>;

    std::string device;
    int playedSeconds = 0;  ///< its own game with more than this is one that the device has lost
    std::string decided;    ///< the mark of the game that the player has been asked about
    /// The marks of its own game: as it last lay there, and as it may lie there since. The device's id does not tell:
    /// whoever copies the save folder to another machine has two of the same id.
    Marks own;
};

/// What the cloud holds.
struct CloudView {
    std::vector<std::string> names;
    std::optional<Snapshot> keyStore;  ///< none when it is missing or damaged
    std::string mark;                  ///< tells this state of the key store from any other

    bool holdsGame() const;
    bool belongsTo(const CloudClaim& claim) const;
    static std::optional<CloudView> of(SavedGames& cloud);  ///< none when it cannot be reached
};

struct PulledGame {
    CloudView view;
    CloudSave save;  ///< without what is damaged, and without a record that is not of the key store's moment
    bool isWhole = false;

    static std::optional<PulledGame> from(SavedGames& cloud);
};

/// A game on its way up. Its cars' icons follow one by one.
class CloudPush {
public:
    enum class Outcome { failed, done, foreign };  ///< `foreign`: another device's game is there, and was left alone
    struct Result {
        Outcome outcome;
        CloudClaim::Marks own;  ///< by which the device knows its game from now on
    };

    /// `files` holds all three data files.
    CloudPush(CloudClaim claim, DateTime now, FileSet files, std::set<std::string> removals = {});

    const std::string& mark() const { return ownMark; }
    Result to(SavedGames& cloud) const;

private:
    bool commit(SavedGames& cloud, const CloudView& view) const;

    CloudClaim claim;
    FileSet files;
    std::set<std::string> removals;
    Snapshot keyStore;
    std::string ownMark;  ///< of the key store
};

/// Puts an icon beside the device's own game, and beside no other.
bool pushIcon(SavedGames& cloud, const CloudClaim& claim, DateTime now, const std::string& name,
              const std::string& png);
std::optional<std::string> pullIcon(SavedGames& cloud, const std::string& name);
