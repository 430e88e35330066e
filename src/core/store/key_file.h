#pragma once
#include "engine/data/json.h"
#include "engine/data/saved.h"

/// What a key file holds. One key may stand in several of the maps.
struct PlayerSaveData {
    OrderedMap<std::string, int> AllIntDatas;
    OrderedMap<std::string, double> AllFloatDatas;
    OrderedMap<std::string, std::string> AllStringDatas;

    MEMBERS(AllIntDatas, AllFloatDatas, AllStringDatas);
};

/// Typed values by key in one saved file, which every change rewrites.
class KeyFile : public KeyStore {
public:
    explicit KeyFile(std::string fileName) : fileName(std::move(fileName)) {}

    /// False when there is no file, or one that cannot be read: that is kept aside.
    bool load();
    virtual void save();
    /// Takes the maps from plain JSON; false, and the maps stay, unless it is an object.
    bool replaceMaps(const std::string& json);

    bool hasKey(const std::string& key) const override;
    int getInt(const std::string& key, int initial) override;
    double getDouble(const std::string& key, double initial) override;
    std::string getString(const std::string& key, const std::string& initial) override;
    void setInt(const std::string& key, int value) override;
    void setDouble(const std::string& key, double value) override;
    void setString(const std::string& key, const std::string& value) override;
    void deleteKey(const std::string& key);
    void deleteAll();
    void holdWrites() { ++holds; }
    void releaseWrites();  ///< the last release saves what has changed meanwhile

    const std::string fileName;
    PlayerSaveData SaveData;

protected:
    /// Turns the JSON into the file's bytes, and those back.
    virtual std::string scrambled(std::string text) const { return text; }

private:
    void changed();

    int holds = 0;
    bool unsaved = false;
};
