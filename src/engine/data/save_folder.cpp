#include "engine/data/save_folder.h"
#include "engine/core/log.h"
#include "engine/data/kept_errno.h"
#include <algorithm>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <sstream>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace fs = std::filesystem;

namespace {
// Folders of the files as they were. An ended one that cannot be deleted keeps its name, and the next gets a number.
constexpr const char *openStep = "step.open", *endedStep = "step.ended";
constexpr const char* wasAbsent = ".absent";  // ending of the mark for a new file
constexpr const char* draftEnding = ".new";   // of a file that may not be whole yet
constexpr const char* goodSet = "last-good.bak";
constexpr uint64_t stepsBetweenTries = 60, stepsBetweenGoodSets = 3600;  // a second; a minute

bool isPlainName(const std::string& name) {
    return !name.empty() && !name.starts_with('.') && name.find_first_of("/\n") == name.npos;
}

fs::file_type typeOf(const std::string& path) {
    KeptErrno ofWhoeverAsks;
    std::error_code seenInTheType;
    return fs::symlink_status(path, seenInTheType).type();
}

/// For each file its name, its length and its bytes; then an empty line.
std::string bundled(const FileSet& files) {
    std::string bundle;
    for (auto& [name, content] : files) bundle += name + "\n" + std::to_string(content.size()) + "\n" + content;
    return bundle + "\n";
}

FileSet unbundled(const std::string& bundle) {
    FileSet files;
    std::istringstream in(bundle);
    for (std::string name; std::getline(in, name);) {
        if (name.empty()) return files;
        size_t length = 0;
        if (!SaveFolder::isData(name) || !(in >> length) || in.get() != '\n' || length > bundle.size()) break;
        if (!in.read(files.insert_or_assign(name, std::string(length, 0)).first->second.data(), length)) break;
    }
    return {};
}

bool isMissing(const std::string& path) {
    std::error_code seenInTheType;
    return fs::status(path, seenInTheType).type() == fs::file_type::not_found;
}

[[noreturn]] void refuse(const std::string& path, const std::string& reason) {
    throw std::runtime_error(path + " cannot be opened (" + reason + "). The save is left as it is.");
}

void flush(const std::string& path) {
    int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return;
    fsync(file);
    close(file);
}
}

SaveFolder::SaveFolder(std::string path) : folder(std::move(path)) {
    std::error_code refusal;
    fs::create_directories(folder, refusal);
    if (refusal && isMissing(folder)) refuse(folder, "it is not there, and cannot be made: " + refusal.message());
    if (refusal) refuse(folder, refusal.message());
    if (faccessat(AT_FDCWD, folder.c_str(), R_OK | X_OK, AT_EACCESS) != 0) refuse(folder, std::strerror(errno));
    if (!lock()) throw std::runtime_error("The game is running already: its save in " + folder + " is in use.");
    try {
        std::error_code notOurs;
        for (const std::string& name : DiskFiles(folder).list(""))
            if (name.starts_with(endedStep)) fs::remove_all(pathOf(name), notOurs);
        if (typeOf(pathOf(openStep)) == fs::file_type::directory) {
            logs::info("saving was cut short; its last step is taken back");
            if (!takeBack()) refuse(pathOf(openStep), std::strerror(errno));
        } else fs::remove(pathOf(openStep), notOurs);

        for (const std::string& name : list("")) {
            if (!isData(name) || read(name, data[name])) continue;
            bool isFile = typeOf(pathOf(name)) == fs::file_type::regular;
            refuse(pathOf(name), isFile ? std::strerror(errno) : "it is a link");
        }
    } catch (...) {
        close(locked);
        throw;
    }
}

SaveFolder::~SaveFolder() {
    if (flushing.valid()) flushing.get();
    if (openSteps == 0) {
        saveNow();
        if (keepsGood) keepAsGood();
    }
    if (flushing.valid()) flushing.get();
    close(locked);
}

/// A disk that knows no locks leaves the folder open to all.
bool SaveFolder::lock() {
    int opened = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (opened >= 0 && flock(opened, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        close(opened);
        return false;
    }
    if (locked >= 0) close(locked);
    locked = opened;
    return true;
}

bool SaveFolder::isData(const std::string& name) {
    bool hasEnding = name.ends_with(".data") || name.ends_with(".rec") || name.ends_with(".json");
    return hasEnding && isPlainName(name) && !wasKeptAside(name);
}

bool SaveFolder::read(const std::string& name, std::string& content) const {
    if (auto changed = changes.find(name); changed != changes.end()) {
        if (changed->second) content = *changed->second;
        return changed->second.has_value();
    }
    return isPlainName(name) && typeOf(pathOf(name)) == fs::file_type::regular && DiskFiles(folder).read(name, content);
}

std::vector<std::string> SaveFolder::list(const std::string& ending) const {
    std::vector<std::string> names = DiskFiles(folder).list(ending);
    std::erase_if(names, [this](auto& name) {
        return changes.contains(name) || typeOf(pathOf(name)) == fs::file_type::directory;
    });
    for (auto& [name, content] : changes)
        if (content && name.ends_with(ending)) names.push_back(name);
    std::ranges::sort(names);
    return names;
}

bool SaveFolder::write(const std::string& name, const std::string& content) { return change(name, content); }
void SaveFolder::remove(const std::string& name) { change(name, std::nullopt); }

bool SaveFolder::change(const std::string& name, std::optional<std::string> content) {
    if (!isPlainName(name)) return false;
    if (isData(name)) {
        if (content) data[name] = *content;
        else data.erase(name);
        newerThanGood = true;
    }
    changes[name] = std::move(content);
    if (openSteps == 0) commit();
    return true;
}

void SaveFolder::endStep() {
    if (--openSteps > 0) return;
    ++steps;
    if (!isBehind() || steps % stepsBetweenTries == 0) commit();
    if (keepsGood && steps % stepsBetweenGoodSets == 0) goodSetIsDue = true;
    writeGoodSet();
}

void SaveFolder::commit() {
    auto isDue = [this](auto& change) {
        auto found = refused.find(change.first);
        return found == refused.end() || found->second <= steps;
    };
    if (std::ranges::none_of(changes, isDue)) return;
    bool stands = folderStands();
    if (stands) mendDeletions();

    Names books, others;
    for (auto& change : changes)
        if (isDue(change)) (isData(change.first) ? books : others).push_back(change.first);
    Names all = books;
    all.insert(all.end(), others.begin(), others.end());
    bool written = stands && writeTogether(all);
    if (stands && !written && !others.empty()) {
        written = writeTogether(books);
        if (written) writeOneByOne(others);
    }

    const int before = std::exchange(reason, written ? 0 : errno != 0 ? errno : EIO);
    if (!written && before == 0)
        logs::error("nothing can be saved in " + folder + " (" + std::strerror(reason) + "); the game keeps trying");
    if (written && before != 0) logs::warning("saving works again, and nothing was lost");
}

SaveFolder::Refusal SaveFolder::refusal() const {
    switch (reason) {
    case ENOSPC:
    case EDQUOT: return Refusal::full;
    case EACCES:
    case EPERM:
    case EROFS: return Refusal::forbidden;
    case ENOENT: return Refusal::gone;
    default: return Refusal::other;
    }
}

void SaveFolder::saveNow() {
    refused.clear();
    commit();
}

/// A folder that somebody has deleted is made again. Whatever stands in its place, such as a disk that was away for a
/// while, may hold older files, so it gets all of them. They may also be of another game, so they are kept, too.
bool SaveFolder::folderStands() {
    struct stat held{}, there{};
    if (fstat(locked, &held) == 0 && stat(folder.c_str(), &there) == 0 && held.st_dev == there.st_dev &&
        held.st_ino == there.st_ino)
        return true;
    std::error_code refusal;
    fs::create_directories(folder, refusal);
    if (!refusal && faccessat(AT_FDCWD, folder.c_str(), W_OK, AT_EACCESS) != 0)
        refusal.assign(errno, std::generic_category());
    if (refusal) {
        // Where a stick has been pulled out, only the place for it is not ours. It may stay behind, empty.
        const bool isForbidden = refusal == std::errc::permission_denied || refusal == std::errc::read_only_file_system;
        std::error_code unread;
        errno = isForbidden && (isMissing(folder) || fs::is_empty(folder, unread)) ? ENOENT : refusal.value();
        return false;
    }
    if (locked >= 0) close(std::exchange(locked, -1));
    if (!lock()) return false;
    for (auto& [name, content] : data) {
        std::string found;
        bool isFile = typeOf(pathOf(name)) == fs::file_type::regular;
        if (isFile && DiskFiles(folder).read(name, found) && found != content) changes[name + ".replaced"] = found;
        changes.try_emplace(name, content);
    }
    return true;
}

/// Else, after somebody has emptied the folder, the next launch would find the money without the cars.
void SaveFolder::mendDeletions() {
    for (auto& [name, content] : data)
        if (!changes.contains(name) && typeOf(pathOf(name)) == fs::file_type::not_found) changes[name] = content;
}

/// All drafts are written before the first takes its name, so a full disk changes nothing.
bool SaveFolder::writeTogether(const Names& names) {
    auto draftOf = [this](const std::string& name) { return pathOf(name) + draftEnding; };
    auto isDrafted = [&](auto& name) { return !changes[name] || writeNewFile(draftOf(name), *changes[name]); };
    auto takesItsName = [&](auto& name) {
        if (changes[name]) return replaceFile(draftOf(name), pathOf(name));
        unlink(pathOf(name).c_str());  // what cannot be removed holds nothing else back
        return true;
    };
    if (halfDone && !takeBack()) return false;
    bool several = names.size() > 1;
    bool ready = std::ranges::all_of(names, isDrafted) && (!several || remember(names));
    if (ready && std::ranges::all_of(names, takesItsName) && (!several || forget())) {
        for (auto& name : names) {
            changes.erase(name);
            refused.erase(name);
        }
        return true;
    }
    KeptErrno ofTheWrite;
    if (ready && several) takeBack();
    for (auto& name : names) unlink(draftOf(name).c_str());
    return false;
}

/// A picture that cannot be written must not hold the books back.
void SaveFolder::writeOneByOne(const Names& names) {
    for (auto& name : names) {
        if (writeTogether({name})) continue;
        if (!refused.contains(name))
            logs::error(pathOf(name) + " cannot be written (" + std::strerror(errno) + "); all else is saved");
        refused[name] = steps + stepsBetweenTries;
    }
}

/// The files as they were get a second name. A disk that knows none gets copies, which count once they are whole.
bool SaveFolder::remember(const Names& names) {
    if (typeOf(pathOf(openStep)) != fs::file_type::not_found && !forget()) return false;
    if (mkdir(pathOf(openStep).c_str(), 0755) != 0) return false;
    auto isKept = [this](auto& name) {
        std::string path = pathOf(name), kept = pathOf(openStep) + "/" + name, content;
        if (link(path.c_str(), kept.c_str()) == 0) return true;
        if (errno == ENOENT || typeOf(path) == fs::file_type::directory) return writeNewFile(kept + wasAbsent, "");
        return typeOf(path) == fs::file_type::regular && DiskFiles(folder).read(name, content) &&
               writeNewFile(kept + draftEnding, content) &&
               std::rename((kept + draftEnding).c_str(), kept.c_str()) == 0;
    };
    if (std::ranges::all_of(names, isKept)) return true;
    KeptErrno ofTheCopy;
    forget();
    return false;
}

/// May itself be cut short and run again. Nothing can be renamed out of a folder that root has left, only copied.
bool SaveFolder::takeBack() {
    halfDone = typeOf(pathOf(openStep)) == fs::file_type::directory;
    if (!halfDone) return true;
    DiskFiles asTheyWere(pathOf(openStep)), files(folder);
    if (access(pathOf(openStep).c_str(), R_OK | X_OK) != 0) return false;
    for (fs::path name : asTheyWere.list("")) {
        std::string kept = pathOf(openStep) / name, content;
        if (typeOf(kept) != fs::file_type::regular || name.extension() == draftEnding) continue;
        if (name.extension() == wasAbsent) {
            unlink(pathOf(fs::path(name).replace_extension()).c_str());
            unlink(kept.c_str());
        } else if (!replaceFile(kept, pathOf(name)) &&
                   !(asTheyWere.read(name, content) && files.write(name, content))) {
            if (isData(name)) return false;
            logs::error(pathOf(name) + " could not be taken back");
        }
    }
    halfDone = !forget();
    return !halfDone;
}

/// The one renaming is the moment from which the step holds.
bool SaveFolder::forget() {
    std::error_code triedAgainAtNextLaunch;
    std::string ended = pathOf(endedStep);
    for (int number = 2; std::rename(pathOf(openStep).c_str(), ended.c_str()) != 0; ++number) {
        if (typeOf(ended) == fs::file_type::not_found) return false;
        ended = pathOf(endedStep) + "-" + std::to_string(number);
    }
    fs::remove_all(ended, triedAgainAtNextLaunch);
    return true;
}

void SaveFolder::keepAsGood() {
    keepsGood = goodSetIsDue = true;
    writeGoodSet();
}

/// It holds only what has reached the disk: else, after a kill, the launch would miss files that never were.
/// One file, so that the set is replaced as a whole. Waiting for the disk is left to a thread.
void SaveFolder::writeGoodSet() {
    if (!goodSetIsDue || openSteps > 0 || isBehind()) return;
    if (flushing.valid() && flushing.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    goodSetIsDue = false;
    if (!newerThanGood) return;
    newerThanGood = false;
    flushing = std::async(std::launch::async, [folder = folder, path = pathOf(goodSet), bundle = bundled(data)] {
        std::string draft = path + ".new";
        if (!writeNewFile(draft, bundle)) return void(unlink(draft.c_str()));
        flush(draft);
        replaceFile(draft, path);
        flush(folder);
    });
}

FileSet SaveFolder::lastGood() const {
    std::string bundle;
    return read(goodSet, bundle) ? unbundled(bundle) : FileSet{};
}
