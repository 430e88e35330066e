#pragma once
#include "services/cloud/snapshot.h"

/// A back end that keeps snapshots by name. Its calls may take long or hang, so they are made off the main thread.
class SavedGames {
public:
    virtual ~SavedGames() = default;
    virtual bool signIn() = 0;
    /// The names of all snapshots, also of those that do not read. None when the cloud cannot be reached.
    virtual std::optional<std::vector<std::string>> list() = 0;
    virtual std::optional<Snapshot> read(const std::string& name) = 0;  ///< none when it is missing or damaged
    /// They take effect in their order, and none before all have been sent.
    virtual bool commit(const std::vector<Snapshot>& snapshots) = 0;
    virtual bool remove(const std::string& name) = 0;
};
