/*
 * Sets up a game that keeps its files and keys in memory and steps the world by hand. The
 * constructor hands these stores to the engine before it starts the interface.
 */
#include "engine/test/driver.h"

// One map for each type: a key stored as an int reads as `initial` when it is asked for as a
// double.
class TestGame::MemoryKeys : public KeyStore {
    std::map<std::string, int> ints;
    std::map<std::string, double> doubles;
    std::map<std::string, std::string> strings;
    template<class Map, class T> static T read(const Map& map, const std::string& key, T initial) {
        auto found = map.find(key);
        return found == map.end() ? initial : found->second;
    }

public:
    bool hasKey(const std::string& key) const override {
        return ints.count(key) || doubles.count(key) || strings.count(key);
    }
    int getInt(const std::string& key, int initial) override { return read(ints, key, initial); }
    double getDouble(const std::string& key, double initial) override { return read(doubles, key, initial); }
    std::string getString(const std::string& key, const std::string& initial) override {
        return read(strings, key, initial);
    }
    void setInt(const std::string& key, int value) override { ints[key] = value; }
    void setDouble(const std::string& key, double value) override { doubles[key] = value; }
    void setString(const std::string& key, const std::string& value) override { strings[key] = value; }
};

TestGame::TestGame() : keys(std::make_unique<MemoryKeys>()), faultsBefore(logs::count(logs::Level::fault)) {
    useFiles(shipped, saved);
    useKeyStore(*keys);
    // Works out the time at each call, so a test may change `now` later; real seconds are cut to
    // whole ones.
    world.clocks.device = [this] { return now + int64_t(world.clocks.real); };
    ui::start();
}
TestGame::~TestGame() = default;

// The default limit of 10 seconds makes 600 frames. The condition is looked at before each, and
// once more after the last, which may have made it true.
bool TestGame::playUntil(const std::function<bool()>& condition, double limit) {
    for (int frame = 0; frame < limit * 60; ++frame) {
        if (condition()) return true;
        world.frame();
    }
    return condition();
}
int TestGame::faults() const { return int(logs::count(logs::Level::fault) - faultsBefore); }
