#pragma once
#include "services/cloud/snapshot.h"

/// A back end that keeps snapshots by name. Its calls may take long, so they are made off the main thread.
class SavedGames {
public:
    virtual ~SavedGames() = default;
    virtual bool signIn() = 0;
    /// The names of all snapshots, also of those that do not read. None when the cloud cannot be reached.
    virtual std::optional<std::vector<std::string>> list() = 0;
    virtual std::optional<Snapshot> read(const std::string& name) = 0;  ///< none when it is missing or damaged
    /// What tells this state of a snapshot from any other, even if it is missing or damaged. Empty when the cloud
    /// cannot be reached.
    virtual std::string markOf(const std::string& name) = 0;
    /// They take effect in their order; none before all have been sent, and none unless the key store still has that
    /// mark.
    virtual bool commit(const std::vector<Snapshot>& snapshots, const std::string& keyStoreMark) = 0;
    virtual bool remove(const std::string& name) = 0;
    virtual void leave() {}  ///< the game ends: calls that are under way return at once
};
