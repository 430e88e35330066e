#pragma once
#include "engine/data/saved.h"

/// The key store: all progress that is no car and no message. It is read at its first use in a launch, and every
/// write replaces its file at once. `Saved` properties read and write here; prefer them to these functions.
struct ZubPlayerPrefs {
    static constexpr const char* FileName = "PlayerDatas.data";

    static int GetInt(const std::string& key, int defaultValue = 0);
    static double GetDouble(const std::string& key, double defaultValue = 0);
    static std::string GetString(const std::string& key, const std::string& defaultValue = "");
    static void SetInt(const std::string& key, int value);
    static void SetDouble(const std::string& key, double value);
    static void SetString(const std::string& key, const std::string& value);
    static bool HasKey(const std::string& key);
    static void DeleteKey(const std::string& key);
    static void DeleteAll();
    static void Save();

    /// While one lives, changes wait in memory; the file is rewritten once as it goes. Never keep it over a frame.
    struct OneWrite {
        OneWrite();
        ~OneWrite();
        OneWrite(const OneWrite&) = delete;
    };

    static std::string GetContentJson();             ///< not scrambled
    static std::string scrambled(std::string text);  ///< turns the JSON into the file's bytes, and those back
    /// Replaces all values by those of a plain JSON text; the file follows with the next write.
    /// False, and nothing changes, when the text is empty or no JSON object.
    static bool ForceInit(const std::string& pStr);

    /// The device's own settings: a second store, which no cloud keeps. Older builds had the progress there, so a key
    /// that the key store lacks moves over from it when it is read.
    static KeyStore& deviceSettings();
    static bool CanUsePlayerPrefs;  ///< sends every read and write to the device's settings instead

    /// Makes this the store of the `Saved` properties. Every launch begins so; a bare test game then takes it back.
    static void install();
};

struct ZubUtility {
    /// Deletes the key store, the records and the icons, and no file that is not the game's. What is in memory of cars
    /// and messages stays, so the game must end next: until then nothing more is saved.
    static void ClearSavedRecord();
    static bool wasReset;
    static void ForceQuitGame();
};
