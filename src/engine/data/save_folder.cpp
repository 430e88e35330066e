#include "engine/data/save_folder.h"
#include "engine/core/log.h"
#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

namespace {
constexpr const char *openStep = "step.open", *endedStep = "step.ended";  // folders of the files as they were
constexpr const char* wasAbsent = ".absent";                              // ending of the mark for a new file
}

SaveFolder::SaveFolder(std::string folder) : DiskFiles(std::move(folder)) {
    std::error_code nothingThere;
    fs::remove_all(pathOf(endedStep), nothingThere);
    if (fs::exists(pathOf(openStep), nothingThere)) takeBack();
}

bool SaveFolder::write(const std::string& name, const std::string& content) {
    remember(name);
    return DiskFiles::write(name, content);
}

void SaveFolder::remove(const std::string& name) {
    remember(name);
    DiskFiles::remove(name);
}

bool SaveFolder::rename(const std::string& name, const std::string& newName) {
    remember(name);
    remember(newName);
    return DiskFiles::rename(name, newName);
}

void SaveFolder::endStep() {
    inStep = false;
    if (!remembered.empty()) forget();
}

/// Where the disk knows no second names, each file is still whole by itself.
void SaveFolder::remember(const std::string& name) {
    if (!inStep || !remembered.insert(name).second) return;
    fs::path kept = fs::path(pathOf(openStep)) / name;
    std::error_code error;
    fs::create_directories(kept.parent_path(), error);
    fs::create_hard_link(pathOf(name), kept, error);
    if (error == std::errc::no_such_file_or_directory) std::ofstream(kept += wasAbsent).close();
}

/// May itself be cut short and run again.
void SaveFolder::takeBack() {
    logs::info("the game was ended in the middle of saving; its last step is taken back");
    std::error_code error;
    std::vector<fs::path> names;
    for (auto& entry : fs::recursive_directory_iterator(pathOf(openStep), error))
        if (entry.is_regular_file()) names.push_back(entry.path().lexically_relative(pathOf(openStep)));
    for (fs::path& name : names) {
        if (name.extension() == wasAbsent) DiskFiles::remove(name.replace_extension());
        else if (!DiskFiles::rename(openStep / name, name)) logs::error(name.string() + " could not be taken back");
    }
    forget();
}

/// The one renaming is the moment from which the step holds.
void SaveFolder::forget() {
    DiskFiles::rename(openStep, endedStep);
    std::error_code triedAgainAtNextLaunch;
    fs::remove_all(pathOf(endedStep), triedAgainAtNextLaunch);
    remembered.clear();
}
