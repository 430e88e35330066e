#pragma once
#include "services/cloud/courier.h"
#include "services/cloud/saved_games.h"

/// Snapshots as files `NAME.snapshot` in a folder, which a share or a sync tool carries to other machines. What others
/// put there under names that no save has is left alone.
class CloudFolder : public SavedGames {
public:
    explicit CloudFolder(std::string folder, double secondsForEachFile = 10);

    bool signIn() override;
    std::optional<std::vector<std::string>> list() override;
    std::optional<Snapshot> read(const std::string& name) override;
    std::string markOf(const std::string& name) override;
    bool commit(const std::vector<Snapshot>& snapshots, const std::string& keyStoreMark) override;
    bool remove(const std::string& name) override;
    void leave() override { courier.leave(); }

    Courier courier;
};
