#include "engine/data/files.h"
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <unistd.h>

static Files *shipped, *owned;
Files& resources() { return *shipped; }
Files& savedFiles() { return *owned; }
void useFiles(Files& resources, Files& saved) {
    shipped = &resources;
    owned = &saved;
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
    std::ifstream file(folder + "/" + name, std::ios::binary);
    if (!file) return false;
    std::ostringstream all;
    all << file.rdbuf();
    content = all.str();
    return true;
}
bool DiskFiles::write(const std::string& name, const std::string& content) {
    std::string final = folder + "/" + name, draft = final + ".new";
    FILE* file = std::fopen(draft.c_str(), "wb");
    if (!file) return false;
    bool whole = std::fwrite(content.data(), 1, content.size(), file) == content.size() && !std::fflush(file) &&
                 !fsync(fileno(file));
    whole = !std::fclose(file) && whole;
    if (!whole) {
        std::remove(draft.c_str());
        return false;
    }
    return !std::rename(draft.c_str(), final.c_str());
}
void DiskFiles::remove(const std::string& name) { std::remove((folder + "/" + name).c_str()); }
std::vector<std::string> DiskFiles::list(const std::string& ending) const {
    std::vector<std::string> names;
    for (auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().filename().string().ends_with(ending)) names.push_back(entry.path().filename().string());
    return names;
}

std::string programFolder() { return std::filesystem::read_symlink("/proc/self/exe").parent_path(); }

bool ShippedFiles::read(const std::string& name, std::string& content) const {
    return MemoryFiles::read(name, content) || generated.read(name, content) || written.read(name, content);
}
