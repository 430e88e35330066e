#pragma once
#include "engine/engine.h"

/// A game without window, sound or real time. Each test makes its own; nothing carries over.
class TestGame {
public:
    TestGame();
    ~TestGame();
    void frames(int count = 1) {
        while (count--) world.frame();
    }
    void play(double seconds) { frames(int(seconds * 60 + 0.5)); }
    /// Plays until the condition holds; false when it has not within the time.
    bool playUntil(const std::function<bool()>& condition, double limit = 10);
    /// As a finger would: false when nothing of that name can be touched now.
    bool tap(const std::string& name);
    std::string text(const std::string& name);  ///< as shown now
    int faults() const;                         ///< mistakes caught since the start
    void addFile(const std::string& path, const std::string& content) { shipped.write(path, content); }

    DateTime now = DateTime::of(2024, 3, 5, 12);  ///< the device clock; moves with the frames

private:
    MemoryFiles saved;
    ShippedFiles shipped;
    class MemoryKeys;
    std::unique_ptr<MemoryKeys> keys;
    size_t firstLine;

public:
    World world;
};
