#include "services/cloud/cloud_folder.h"
#include "core/store/cloud_save.h"
#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
constexpr const char* ending = ".snapshot";

bool isAccepted(const std::string& name) { return CloudSave::isDataName(name) || CloudSave::isIconName(name); }

/// Judged once it is open: until then somebody could put a link or a pipe in its place.
std::optional<std::string> readPlainFile(const std::string& path) {
    int file = open(path.c_str(), O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC);
    if (file < 0) return {};
    std::optional<std::string> bytes;
    if (struct stat facts{};
        fstat(file, &facts) == 0 && S_ISREG(facts.st_mode) && size_t(facts.st_size) <= Snapshot::largest) {
        bytes.emplace(size_t(facts.st_size), '\0');
        size_t filled = 0;
        for (ssize_t count; (count = ::read(file, bytes->data() + filled, bytes->size() - filled)) > 0;)
            filled += count;
        bytes->resize(filled);
    }
    close(file);
    return bytes;
}
}

std::string CloudFolder::pathOf(const std::string& name) const { return folder + "/" + name + ending; }

/// Each device has drafts of its own, and writes over those that a kill has left.
std::string CloudFolder::draftOf(const Snapshot& snapshot) const {
    return folder + "/." + snapshot.header.name + "." + Snapshot::checksum(snapshot.header.writer) + ".part";
}

bool CloudFolder::signIn() {
    std::error_code noFolder;
    return fs::is_directory(folder, noFolder) && access(folder.c_str(), R_OK | W_OK | X_OK) == 0;
}

std::optional<std::vector<std::string>> CloudFolder::list() {
    std::vector<std::string> names;
    std::error_code failure, goneMeanwhile;
    for (fs::directory_iterator entry(folder, failure), end; !failure && entry != end; entry.increment(failure)) {
        bool isPlain = fs::is_regular_file(entry->symlink_status(goneMeanwhile));
        if (std::string name = entry->path().stem(); isPlain && entry->path().extension() == ending && isAccepted(name))
            names.push_back(name);
    }
    if (failure) return {};
    std::ranges::sort(names);
    return names;
}

std::optional<Snapshot> CloudFolder::read(const std::string& name) {
    auto bytes = isAccepted(name) ? readPlainFile(pathOf(name)) : std::nullopt;
    auto snapshot = bytes ? Snapshot::fromBytes(*bytes) : std::nullopt;
    return snapshot && snapshot->header.name == name ? snapshot : std::nullopt;
}

bool CloudFolder::commit(const std::vector<Snapshot>& snapshots) {
    auto isDrafted = [this](const Snapshot& snapshot) {
        return isAccepted(snapshot.header.name) && writeNewFile(draftOf(snapshot), snapshot.toBytes());
    };
    auto takesItsName = [this](const Snapshot& snapshot) {
        return std::rename(draftOf(snapshot).c_str(), pathOf(snapshot.header.name).c_str()) == 0;
    };
    if (std::ranges::all_of(snapshots, isDrafted) && std::ranges::all_of(snapshots, takesItsName)) return true;
    for (const Snapshot& snapshot : snapshots)
        if (isAccepted(snapshot.header.name)) unlink(draftOf(snapshot).c_str());
    return false;
}

bool CloudFolder::remove(const std::string& name) { return isAccepted(name) && unlink(pathOf(name).c_str()) == 0; }
