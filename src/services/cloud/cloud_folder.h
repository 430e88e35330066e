#pragma once
#include "services/cloud/saved_games.h"

/// Snapshots as files `NAME.snapshot` in a folder, which a share or a sync tool carries to other machines. Others write
/// there too: it takes only plain files with the names of a save, and follows no link. It never makes the folder,
/// since one that is missing may be a disk that is not mounted.
class CloudFolder : public SavedGames {
public:
    explicit CloudFolder(std::string folder) : folder(std::move(folder)) {}

    bool signIn() override;
    std::optional<std::vector<std::string>> list() override;
    std::optional<Snapshot> read(const std::string& name) override;
    bool commit(const std::vector<Snapshot>& snapshots) override;
    bool remove(const std::string& name) override;

private:
    std::string pathOf(const std::string& name) const;
    std::string draftOf(const Snapshot& snapshot) const;

    const std::string folder;
};
