#pragma once
#include "engine/data/files.h"
#include <filesystem>

/// A folder on the disk that goes with the test.
class ScratchDisk {
public:
    ScratchDisk() {
        if (!mkdtemp(path.data())) throw std::runtime_error("cannot make the folder " + path);
    }
    ~ScratchDisk() { std::filesystem::remove_all(path); }

    std::string operator/(const std::string& name) const { return path + "/" + name; }
    void write(const std::string& name, const std::string& content) const { DiskFiles(path).write(name, content); }
    std::string read(const std::string& name) const {  ///< empty when there is none
        std::string content;
        DiskFiles(path).read(name, content);
        return content;
    }

    std::string path = std::filesystem::temp_directory_path() / "gasket-test-XXXXXX";
};
