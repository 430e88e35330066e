/*
 * Carries out one order on the files of a folder, and answers yes or no, followed by what was
 * asked for. `answer` picks the task, and an unknown one gets a no. A mark is the checksum of a
 * file's bytes; `replace` compares it before new files take their names. What is not a plain file,
 * or is larger than a snapshot may be, reads as missing.
 */
#include "services/cloud/shared_folder.h"
#include "engine/data/checksum.h"
#include "engine/data/files.h"
#include "services/cloud/snapshot.h"
#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
/// Waits for the disk: it may be a stick that is pulled out next.
bool writeToDisk(const std::string& path, const std::string& bytes) {
    if (!writeNewFile(path, bytes)) return false;
    // `fsync` needs a descriptor, but not one for writing: it also covers what was written through
    // another.
    int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return false;
    fsync(file);
    return close(file) == 0;
}
}

Parcel SharedFolder::answer(const Parcel& order) const {
    const std::string &task = order.at(0), &name = order.size() > 1 ? order[1] : "";
    if (task == "list") {
        if (auto names = list(name)) return names->insert(names->begin(), yes), *names;
        return {no};
    }
    if (task == "read") {
        auto bytes = read(name);
        return bytes ? Parcel{yes, std::move(*bytes)} : Parcel{no};
    }
    // This is never a no, since a missing file has a mark as well.
    if (task == "mark") return {yes, markOf(name)};
    std::error_code noFolder;
    bool done = (task == "look" && fs::is_directory(path, noFolder) && access(path.c_str(), R_OK | W_OK | X_OK) == 0) ||
                (task == "remove" && unlink(pathOf(name).c_str()) == 0) || (task == "replace" && replace(order));
    return {done ? yes : no};
}

/// Judged once it is open: until then somebody could put a link or a pipe in its place.
std::optional<std::string> SharedFolder::read(const std::string& name) const {
    // `O_NOFOLLOW` refuses a link. Without `O_NONBLOCK`, a pipe that nobody writes to would hold
    // up the call.
    int file = open(pathOf(name).c_str(), O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC);
    if (file < 0) return {};
    std::optional<std::string> bytes;
    if (struct stat facts{};
        fstat(file, &facts) == 0 && S_ISREG(facts.st_mode) && size_t(facts.st_size) <= Snapshot::largest) {
        bytes.emplace(size_t(facts.st_size), '\0');
        size_t filled = 0;
        // One read may bring less than was asked for. The loop ends at the size seen above even if
        // the file grows; if it shrinks from 1000 bytes to 600, the 600 are kept.
        for (ssize_t count; (count = ::read(file, bytes->data() + filled, bytes->size() - filled)) > 0;)
            filled += size_t(count);
        bytes->resize(filled);
    }
    close(file);
    return bytes;
}

std::string SharedFolder::markOf(const std::string& name) const {
    auto bytes = read(name);
    return bytes ? checksum(*bytes) : "nothing";
}

std::optional<Parcel> SharedFolder::list(const std::string& ending) const {
    Parcel names;
    std::error_code failure, goneMeanwhile;
    // Drafts end in `.part` and are passed over. A file that vanishes meanwhile is skipped, while
    // `failure` gives up the whole list.
    for (fs::directory_iterator entry(path, failure), end; !failure && entry != end; entry.increment(failure))
        if (entry->path().extension() == ending && fs::is_regular_file(entry->symlink_status(goneMeanwhile)))
            names.push_back(entry->path().filename());
    if (failure) return {};
    std::ranges::sort(names);
    return names;
}

bool SharedFolder::replace(const Parcel& order) const {
    struct File {
        std::string draft, path;
        const std::string& bytes;
    };
    std::vector<File> files;
    // An order of nine strings holds two files, which begin at 3 and 6.
    for (size_t at = 3; at + 2 < order.size(); at += 3)
        files.push_back({pathOf(order[at]), pathOf(order[at + 1]), order[at + 2]});

    auto isDrafted = [](const File& file) { return writeToDisk(file.draft, file.bytes); };
    auto takesItsName = [](const File& file) { return replaceFile(file.draft, file.path); };
    // The mark is compared after the slow writing, just before the renaming. Names are taken in
    // the order given, so the key store, which comes last, changes only after all others have.
    if (std::ranges::all_of(files, isDrafted) && markOf(order.at(1)) == order.at(2) &&
        std::ranges::all_of(files, takesItsName))
        return true;
    // A draft that has taken its name is no longer there, so this removes just the rest.
    for (const File& file : files) unlink(file.draft.c_str());
    return false;
}
