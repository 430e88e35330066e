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

    // Real touches. A name is that of a node; points are canvas units from the upper left, as in a picture.
    /// False, and nothing is touched, when no finger could get to anything of that name now. Takes one frame.
    bool tap(const std::string& name);
    void tapAt(vec2 point);
    bool press(const std::string& name);  ///< and hold, until `release`
    void pressAt(vec2 point);
    void moveFinger(vec2 point, double seconds = 0);  ///< in a straight line, one step a frame
    void release();
    void drag(vec2 from, vec2 to, double seconds = 0.3);
    void type(const std::string& typed);  ///< into the field that is being edited; "\n" ends

    std::string text(const std::string& name);  ///< as shown now: translated, without tags
    bool sees(const std::string& words);        ///< as a part of any visible text
    int faults() const;                         ///< mistakes caught since the start
    void addFile(const std::string& path, const std::string& content) { shipped.write(path, content); }

    DateTime now = DateTime::of(2024, 3, 5, 12);  ///< the device clock; moves with the frames

private:
    MemoryFiles saved;
    ShippedFiles shipped;
    class MemoryKeys;
    std::unique_ptr<MemoryKeys> keys;
    size_t faultsBefore;
    vec2 fingerAt{0};

public:
    World world;
};
