#pragma once
#include "engine/data/files.h"
#include <future>
#include <optional>

/// The player's files: one flat folder, which one game at a time may open, and in which no link is followed.
///
/// A purchase puts a car into one file and takes its price out of another, so the changes of one step reach the disk
/// together when it ends, or not at all. What the disk refuses stays in memory and is tried again. Only what is no data
/// file, such as a picture, may fail alone.
///
/// Against a power cut, which may leave any lately written file empty, it keeps a last good set of the data files.
class SaveFolder : public Files {
public:
    /// Takes back a step that a kill has cut short. Throws when another game has the folder, or when a data file is
    /// there but cannot be opened: to begin anew would then lose a save that is probably whole.
    explicit SaveFolder(std::string folder);
    ~SaveFolder() override;

    bool read(const std::string& name, std::string& content) const override;
    bool write(const std::string& name, const std::string& content) override;
    void remove(const std::string& name) override;
    std::vector<std::string> list(const std::string& ending) const override;

    void beginStep() override { ++openSteps; }
    void endStep() override;
    bool isBehind() const override { return reason != 0; }

    /// The one that `savedFiles()` gives; null while they are only in memory.
    static SaveFolder* inUse() { return dynamic_cast<SaveFolder*>(&savedFiles()); }
    const std::string& path() const { return folder; }
    enum class Refusal { full, forbidden, gone, other };
    Refusal refusal() const;  ///< why the disk takes nothing, while it is behind
    void saveNow();           ///< tries at once what waits; not within a step

    void keepAsGood() override;
    FileSet lastGood() const override;
    static bool isData(const std::string& name);  ///< part of the progress, unlike a picture or a log

private:
    using Names = std::vector<std::string>;

    bool change(const std::string& name, std::optional<std::string> content);
    void commit();
    bool folderStands();
    void mendDeletions();
    bool lock();
    bool writeTogether(const Names& names);  ///< all of these changes or none
    void writeOneByOne(const Names& names);
    bool remember(const Names& names);
    bool takeBack();
    bool forget();
    void writeGoodSet();
    std::string pathOf(const std::string& name) const { return folder + "/" + name; }

    std::string folder;
    int locked = -1;                                            ///< descriptor of the folder
    std::map<std::string, std::optional<std::string>> changes;  ///< not yet on the disk; without content: removed
    std::map<std::string, uint64_t> refused;                    ///< of `changes`: the step that tries them again
    FileSet data;                                               ///< the data files, as the game sees them
    int openSteps = 0;
    int reason = 0;         ///< the `errno` with which the disk refuses; 0 while it takes what is written
    bool halfDone = false;  ///< a step is still to be taken back
    bool keepsGood = false, goodSetIsDue = false, newerThanGood = true;
    uint64_t steps = 0;
    std::future<void> flushing;
};
