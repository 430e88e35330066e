/*
 * Routes keyed values to one of two files: the device's settings in plain JSON, or the progress
 * file, which is scrambled and dated. CanUsePlayerPrefs picks the settings; otherwise store opens
 * the progress file on first use. Saved properties arrive through SavedProperties and take the
 * same path as direct calls. Getters also bring over values that stand only in the settings. A
 * reset empties both stores, deletes the files of the game and stops further writes of the
 * progress file.
 */
#include "core/store/player_prefs.h"
#include "core/events.h"
#include "core/store/cloud_save.h"
#include "core/store/key_file.h"
#include "core/store/save_check.h"
#include "engine/core/log.h"
#include "engine/data/afresh.h"
#include "engine/data/files.h"
#include "engine/data/text.h"
#include "engine/device/services.h"
#include <regex>

namespace {
class ProgressFile : public KeyFile {
public:
    ProgressFile() : KeyFile(ZubPlayerPrefs::FileName) {}

    void save() override {
        // After a reset, a later save would bring back the file that ClearSavedRecord has removed.
        if (ZubUtility::wasReset) return;
        // Put into the map before it becomes JSON, so the date is part of the saved game and
        // CloudSave::reads can ask for it.
        SaveData.AllStringDatas["SaveDataUpdateTime"] = world().clocks.device().text();
        std::string json = toJson(SaveData);
        savedFiles().write(fileName, scrambled(SaveCheck::withNote(json)));
        // Listeners get the plain JSON, without the note and the scrambling that the file has.
        ZubEvents::SaveDataAc(fileName, json, nullptr);
    }

private:
    std::string scrambled(std::string text) const override { return ZubPlayerPrefs::scrambled(std::move(text)); }
};

/// What `Saved` properties see of the key store.
class SavedProperties : public KeyStore {
    using Key = const std::string&;
    bool hasKey(Key key) const override { return ZubPlayerPrefs::HasKey(key); }
    int getInt(Key key, int initial) override { return ZubPlayerPrefs::GetInt(key, initial); }
    double getDouble(Key key, double initial) override { return ZubPlayerPrefs::GetDouble(key, initial); }
    std::string getString(Key key, const std::string& initial) override {
        return ZubPlayerPrefs::GetString(key, initial);
    }
    void setInt(Key key, int value) override { ZubPlayerPrefs::SetInt(key, value); }
    void setDouble(Key key, double value) override { ZubPlayerPrefs::SetDouble(key, value); }
    void setString(Key key, const std::string& value) override { ZubPlayerPrefs::SetString(key, value); }
};

std::shared_ptr<KeyFile> openSettings = afresh(openSettings), openProgress = afresh(openProgress);
[[maybe_unused]] const bool installedAtLaunch = (onEveryLaunch(ZubPlayerPrefs::install), true);

KeyFile& settings() {
    if (!openSettings) {
        openSettings = std::make_shared<KeyFile>("DeviceSettings.json");
        // The result is not needed: if nothing could be loaded, the maps are empty and the first
        // change writes the file.
        openSettings->load();
    }
    return *openSettings;
}

KeyFile& store() {
    // In this mode the store and the settings are the same object, which storeWith checks before
    // it moves a value.
    if (ZubPlayerPrefs::CanUsePlayerPrefs) return settings();
    if (!openProgress) {
        ZubPlayerPrefs::install();
        // Runs before the file is loaded, so the check comes ahead of any use of its values.
        SaveCheck::run();
        openProgress = std::make_shared<ProgressFile>();
        // A missing or unreadable file is replaced at once by a new one with empty maps and a
        // date.
        if (!openProgress->load()) openProgress->save();
    }
    return *openProgress;
}

/// The store, after the key's value has moved into that map of it from the device's settings, if it stood only there.
template<class Value> KeyFile& storeWith(const std::string& key, OrderedMap<std::string, Value> PlayerSaveData::* map) {
    KeyFile& file = store();
    // The settings keep their copy of the value. DeleteKey therefore has to clear both files, or
    // the next read would bring the value back.
    if (!(file.SaveData.*map).has(key) && &file != &settings() && settings().hasKey(key)) {
        (file.SaveData.*map)[key] = (settings().SaveData.*map).valueOr(key);
        file.save();
    }
    return file;
}

/// Also its copies: those that were kept aside, and the last good set, which would bring the old game back.
bool isPartOfTheSave(const std::string& name) {
    // Matches names such as "PlayerDatas.data.replaced" and "carrecf.unreadable-3.rec".
    // "DeviceSettings.json" does not match, so a reset empties that file but does not remove it.
    static const std::regex ours(R"((PlayerDatas|carrecf|mesrecf|20220501lcrec|olpcmrf80))"
                                 R"((\.unreadable-\d+)?\.(data|rec)(\.replaced)?|last-good\.bak)");
    return CloudSave::isIconName(name) || std::regex_match(name, ours);
}
}

bool ZubPlayerPrefs::CanUsePlayerPrefs = afresh(CanUsePlayerPrefs);

// Keeps honest players from editing their money; it is no secret. The JSON and the key are both 7-bit text, so the
// result is valid UTF-8 byte for byte.
std::string ZubPlayerPrefs::scrambled(std::string text) {
    static constexpr std::string_view key = "L0wer#Gasket_v8";
    // The key starts again with each block. XOR undoes itself, so the same call scrambles and
    // restores the text.
    for (size_t from = 0; from < text.size(); from += key.size())
        for (size_t i = 0, count = std::min(key.size(), text.size() - from); i < count; ++i) text[from + i] ^= key[i];
    return text;
}

void ZubPlayerPrefs::install() {
    // Static, because useKeyStore is given the object itself and it has to outlive this call.
    static SavedProperties properties;
    useKeyStore(properties);
}

KeyStore& ZubPlayerPrefs::deviceSettings() { return settings(); }

int ZubPlayerPrefs::GetInt(const std::string& key, int defaultValue) {
    return storeWith(key, &PlayerSaveData::AllIntDatas).getInt(key, defaultValue);
}

double ZubPlayerPrefs::GetDouble(const std::string& key, double defaultValue) {
    return storeWith(key, &PlayerSaveData::AllFloatDatas).getDouble(key, defaultValue);
}

std::string ZubPlayerPrefs::GetString(const std::string& key, const std::string& defaultValue) {
    return storeWith(key, &PlayerSaveData::AllStringDatas).getString(key, defaultValue);
}

// Setters need no move from the settings: once the store's map has the key, getters no longer look
// there.
void ZubPlayerPrefs::SetInt(const std::string& key, int value) { store().setInt(key, value); }
void ZubPlayerPrefs::SetDouble(const std::string& key, double value) { store().setDouble(key, value); }
void ZubPlayerPrefs::SetString(const std::string& key, const std::string& value) { store().setString(key, value); }
bool ZubPlayerPrefs::HasKey(const std::string& key) { return store().hasKey(key); }
void ZubPlayerPrefs::Save() { store().save(); }

void ZubPlayerPrefs::DeleteKey(const std::string& key) {
    if (settings().hasKey(key)) settings().deleteKey(key);
    store().deleteKey(key);
}

void ZubPlayerPrefs::DeleteAll() {
    settings().deleteAll();
    store().deleteAll();
}

// While this object lives, setters change only memory, and its end writes them in one go. Both
// ends ask for store anew, so CanUsePlayerPrefs must not change in between.
ZubPlayerPrefs::OneWrite::OneWrite() { store().holdWrites(); }
ZubPlayerPrefs::OneWrite::~OneWrite() { store().releaseWrites(); }

std::string ZubPlayerPrefs::GetContentJson() { return toJson(store().SaveData); }

// Replaces the maps in memory only, so the caller has to save. Empty or unreadable text returns
// false and leaves the current values as they were.
bool ZubPlayerPrefs::ForceInit(const std::string& pStr) { return !pStr.empty() && store().replaceMaps(pStr); }

bool ZubUtility::wasReset = afresh(wasReset);

void ZubUtility::ClearSavedRecord() {
    Files::Step together(savedFiles());
    // Set before DeleteAll, whose save would otherwise write an empty progress file and hand it to
    // the listeners. The device's settings do not look at the flag and are still written, empty.
    wasReset = true;
    ZubPlayerPrefs::DeleteAll();
    for (const std::string& name : savedFiles().list(""))
        if (isPartOfTheSave(name)) savedFiles().remove(name);
}

void ZubUtility::ForceQuitGame() { deviceServices().quit(); }
