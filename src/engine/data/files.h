#pragma once
#include <map>
#include <string>
#include <vector>

using FileSet = std::map<std::string, std::string>;  ///< the content of each name

/// A folder of whole files. `write` replaces a file in one step: a crash leaves the old or the new one.
class Files {
public:
    virtual ~Files() = default;
    virtual bool read(const std::string& name, std::string& content) const = 0;
    virtual bool write(const std::string& name, const std::string& content) = 0;
    virtual void remove(const std::string& name) = 0;
    virtual std::vector<std::string> list(const std::string& ending) const = 0;
    virtual bool rename(const std::string& name, const std::string& newName);
    /// What changes between these two belongs together; each frame is such a step. See `SaveFolder`.
    virtual void beginStep() {}
    virtual void endStep() {}
    /// A step outside of a frame. Within one it changes nothing.
    class Step {
    public:
        explicit Step(Files& files) : files(files) { files.beginStep(); }
        ~Step() { files.endStep(); }

    private:
        Files& files;
    };
    virtual bool isBehind() const { return false; }  ///< changes wait for a disk that refuses them

    /// The data files are good as they are: keeps a set of them now, then every minute and at the end.
    virtual void keepAsGood() {}
    virtual FileSet lastGood() const { return {}; }

    bool has(const std::string& name) const;  ///< even if it cannot be read
    /// Gives an unreadable file a free name with the same ending, "cars.unreadable-1.rec", and reports that.
    void keepAside(const std::string& name, const std::string& outcome = "it is begun anew");
    static bool wasKeptAside(const std::string& name);
};

class MemoryFiles : public Files {
public:
    bool read(const std::string& name, std::string& content) const override;
    bool write(const std::string& name, const std::string& content) override {
        all[name] = content;
        return true;
    }
    void remove(const std::string& name) override { all.erase(name); }
    std::vector<std::string> list(const std::string& ending) const override;

private:
    std::map<std::string, std::string> all;
};

/// A write goes beside its file and then takes the file's name, so the program may be killed at any moment. It sends
/// the bytes on their way to the disk but does not wait for them: the game writes several times a second, in its
/// frames.
class DiskFiles : public Files {
public:
    explicit DiskFiles(std::string folder) : folder(std::move(folder)) {}
    bool read(const std::string& name, std::string& content) const override;
    bool write(const std::string& name, const std::string& content) override;
    void remove(const std::string& name) override;
    std::vector<std::string> list(const std::string& ending) const override;
    bool rename(const std::string& name, const std::string& newName) override;

private:
    std::string pathOf(const std::string& name) const { return folder + "/" + name; }

    std::string folder;
};

/// Puts a new file at that path, in place of whatever file or link is there. A folder is kept aside.
bool writeNewFile(const std::string& path, std::string_view content);
bool replaceFile(const std::string& draft, const std::string& path);  ///< gives the draft that name, in the same way

std::string programFolder();  ///< where the running program lies
Files& resources();           ///< what the game ships with
Files& savedFiles();          ///< what the player owns
void useFiles(Files& resources, Files& saved);

/// What ships with the game: `generated/`, which the build makes beside the program, and `res/`, as written. What the
/// game writes there stays in memory and lies in front of both, so a test can put its own file in place of a shipped
/// one. A name without a folder is looked up in `res/_Named/`.
class ShippedFiles : public MemoryFiles {
public:
    bool read(const std::string& name, std::string& content) const override;

private:
    DiskFiles generated{programFolder() + "/generated"}, written{programFolder() + "/../res"};
};
