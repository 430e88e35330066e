#pragma once
#include "engine/data/files.h"
#include <set>

/// The player's files. A purchase puts a car into one file and takes its price out of another, so the changes of one
/// step hold together or not at all: each is made at once, but the file as it was stays under a second name until the
/// step ends. Opening the folder takes back a step that never ended.
class SaveFolder : public DiskFiles {
public:
    explicit SaveFolder(std::string folder);

    bool write(const std::string& name, const std::string& content) override;
    void remove(const std::string& name) override;
    bool rename(const std::string& name, const std::string& newName) override;
    void beginStep() override { inStep = true; }
    void endStep() override;

private:
    void remember(const std::string& name);
    void takeBack();
    void forget();

    bool inStep = false;
    std::set<std::string> remembered;
};
