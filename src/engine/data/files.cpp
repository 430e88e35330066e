/*
 * Reads, replaces, lists and sets aside whole files by name, in memory or in a folder on disk.
 * `useFiles` must run before `resources` or `savedFiles`, whose pointers are null until then. The
 * base class builds moving, looking up and setting aside from the virtual calls. On disk, a write
 * fills a draft and renames it over the file, first moving a folder out of the way if one has the
 * name. Reads assign the content only on success, so several sources can be tried in turn.
 */
#include "engine/data/files.h"
#include "engine/core/log.h"
#include "engine/data/kept_errno.h"
#include <algorithm>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

static Files *shipped, *owned;
Files& resources() { return *shipped; }
Files& savedFiles() { return *owned; }
void useFiles(Files& resources, Files& saved) {
    shipped = &resources;
    owned = &saved;
}

// Copies first and removes last, so a failed read or write leaves the old file where it was.
bool Files::rename(const std::string& name, const std::string& newName) {
    std::string content;
    if (!read(name, content) || !write(newName, content)) return false;
    remove(name);
    return true;
}

// `list` matches endings: for "cars.rec" it may also give "oldcars.rec", so only the exact name
// counts.
bool Files::has(const std::string& name) const { return std::ranges::count(list(name), name) > 0; }

bool Files::wasKeptAside(const std::string& name) { return name.find(".unreadable-") != name.npos; }

void Files::keepAside(const std::string& name, const std::string& outcome) {
    // Without a dot `rfind` gives npos, which the minimum turns into the length, so the suffix
    // goes at the very end.
    size_t ending = std::min(name.rfind('.'), name.size());
    std::string aside;
    for (int number = 1; aside.empty() || has(aside); ++number)
        aside = name.substr(0, ending) + ".unreadable-" + std::to_string(number) + name.substr(ending);
    if (rename(name, aside)) logs::error(name + " cannot be used; it is kept as " + aside + ", and " + outcome);
    else logs::error(name + " can neither be used nor kept aside; " + outcome);
}

bool MemoryFiles::read(const std::string& name, std::string& content) const {
    auto found = all.find(name);
    if (found == all.end()) return false;
    content = found->second;
    return true;
}
std::vector<std::string> MemoryFiles::list(const std::string& ending) const {
    std::vector<std::string> names;
    for (auto& [name, content] : all)
        if (name.ends_with(ending)) names.push_back(name);
    return names;
}

bool DiskFiles::read(const std::string& name, std::string& content) const {
    int file = open(pathOf(name).c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return false;
    std::string all;
    struct stat about;
    if (fstat(file, &about) == 0) all.reserve(about.st_size);  // to grow into it would touch twice the memory
    char block[1 << 16];
    ssize_t count;
    while ((count = ::read(file, block, sizeof block)) > 0) all.append(block, count);
    close(file);
    // The loop ends with 0 at the end of the file and with -1 on an error, which must not pass for
    // a short file.
    if (count == 0) content = std::move(all);
    return count == 0;
}

// Relies on the rename of `DiskFiles`, which can move a folder; the one in `Files` would try to
// read it.
static void keepFolderAside(const std::filesystem::path& path) {
    DiskFiles(path.parent_path()).keepAside(path.filename(), "a file takes its place");
}

bool replaceFile(const std::string& draft, const std::string& path) {
    auto takesItsName = [&] { return std::rename(draft.c_str(), path.c_str()) == 0; };
    if (takesItsName()) return true;
    if (errno != EISDIR) return false;
    keepFolderAside(path);
    return takesItsName();
}

bool writeNewFile(const std::string& path, std::string_view content) {
    // Unlinking removes a link itself, not its target. O_EXCL then refuses to open whatever still
    // has the name.
    if (unlink(path.c_str()) != 0 && errno == EISDIR) keepFolderAside(path);
    int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0644);
    if (file < 0) return false;
    // One write may take only some of the bytes; what is left over after the loop means failure.
    for (ssize_t count; !content.empty() && (count = ::write(file, content.data(), content.size())) > 0;)
        content.remove_prefix(count);
    if (!content.empty()) {
        KeptErrno ofTheWrite;
        close(file);
        return false;
    }
    sync_file_range(file, 0, 0, SYNC_FILE_RANGE_WRITE);
    return close(file) == 0;
}

bool DiskFiles::write(const std::string& name, const std::string& content) {
    // The draft lies in the same folder, since a rename cannot cross file systems.
    std::string draft = name + ".new";
    std::error_code seenByTheWrite;
    std::filesystem::create_directories(std::filesystem::path(pathOf(name)).parent_path(), seenByTheWrite);
    if (writeNewFile(pathOf(draft), content) && replaceFile(pathOf(draft), pathOf(name))) return true;
    KeptErrno ofTheWrite;
    DiskFiles::remove(draft);
    return false;
}

bool DiskFiles::rename(const std::string& name, const std::string& newName) {
    return std::rename(pathOf(name).c_str(), pathOf(newName).c_str()) == 0;
}

void DiskFiles::remove(const std::string& name) { std::remove(pathOf(name).c_str()); }

std::vector<std::string> DiskFiles::list(const std::string& ending) const {
    std::vector<std::string> names;
    std::error_code noFolder;
    // A folder that is missing gives an empty list instead of an exception.
    for (auto& entry : std::filesystem::directory_iterator(folder, noFolder))
        if (std::string name = entry.path().filename(); name.ends_with(ending)) names.push_back(name);
    std::ranges::sort(names);
    return names;
}

std::string programFolder() { return std::filesystem::read_symlink("/proc/self/exe").parent_path(); }

bool ShippedFiles::read(const std::string& name, std::string& content) const {
    return MemoryFiles::read(name, content) || generated.read(name, content) || written.read(name, content) ||
           (name.find('/') == name.npos && written.read("_Named/" + name, content));
}
