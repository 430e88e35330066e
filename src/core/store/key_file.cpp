/*
 * Holds three typed maps in memory and writes them together as one JSON file. Each setter ends in
 * changed, which saves at once unless writes are held, and the last release then saves a single
 * time. Derived files can replace save and scrambled without touching that flow.
 */
#include "core/store/key_file.h"
#include "engine/core/log.h"
#include "engine/data/files.h"

bool KeyFile::load() {
    std::string bytes;
    // The same scrambled serves reading and writing, so an override must undo itself when applied
    // twice.
    if (savedFiles().read(fileName, bytes) && replaceMaps(scrambled(bytes))) return true;
    // Set aside so that the next save does not overwrite the unreadable file.
    if (savedFiles().has(fileName)) savedFiles().keepAside(fileName);
    return false;
}

void KeyFile::save() { savedFiles().write(fileName, scrambled(toJson(SaveData))); }

bool KeyFile::replaceMaps(const std::string& json) {
    // Parsed into separate maps first, so bad JSON leaves the current values untouched.
    PlayerSaveData maps;
    if (!fromJson(json, maps, fileName)) {
        logs::error("数据已损坏，存档丢失，Json Content: " + json);
        return false;
    }
    SaveData = std::move(maps);
    return true;
}

bool KeyFile::hasKey(const std::string& key) const {
    return SaveData.AllIntDatas.has(key) || SaveData.AllFloatDatas.has(key) || SaveData.AllStringDatas.has(key);
}

int KeyFile::getInt(const std::string& key, int initial) { return SaveData.AllIntDatas.valueOr(key, initial); }

double KeyFile::getDouble(const std::string& key, double initial) {
    return SaveData.AllFloatDatas.valueOr(key, initial);
}

std::string KeyFile::getString(const std::string& key, const std::string& initial) {
    return SaveData.AllStringDatas.valueOr(key, initial);
}

void KeyFile::setInt(const std::string& key, int value) {
    SaveData.AllIntDatas[key] = value;
    changed();
}

void KeyFile::setDouble(const std::string& key, double value) {
    SaveData.AllFloatDatas[key] = value;
    changed();
}

void KeyFile::setString(const std::string& key, const std::string& value) {
    SaveData.AllStringDatas[key] = value;
    changed();
}

// The key may stand in several maps, so it is erased from all three. This saves directly, even
// while writes are held.
void KeyFile::deleteKey(const std::string& key) {
    SaveData.AllIntDatas.erase(key);
    SaveData.AllFloatDatas.erase(key);
    SaveData.AllStringDatas.erase(key);
    save();
}

void KeyFile::deleteAll() {
    SaveData = {};
    save();
}

void KeyFile::changed() {
    unsaved = holds > 0;
    if (!unsaved) save();
}

void KeyFile::releaseWrites() {
    // With two holds and three changed keys, the first release does nothing and the second saves
    // once. The count is 0 by then, so changed clears the mark and writes.
    if (--holds == 0 && unsaved) changed();
}
