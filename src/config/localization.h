#pragma once
#include "config/byte_reader.h"
#include "engine/data/date_time.h"
#include "engine/data/enum_names.h"
#include "engine/data/saved.h"

enum class GameLanguage {
    English,
    ChineseSimplified,
    ChineseTraditional,
    Japanese,
    Korean,
    Russia,
    French,
    Italien,
    German,
    Spanish,
    Portuguese
};
ENUM_NAMES(GameLanguage, English, ChineseSimplified, ChineseTraditional, Japanese, Korean, Russia, French, Italien,
           German, Spanish, Portuguese);

/// Every text that the player reads, by key. The language is the system's, chosen once per launch.
class GameLocalization {
public:
    /// The text, or the key itself when there is none.
    static std::string Get(const std::string& key);
    static std::optional<std::string> find(const std::string& key);

    /// Chooses the language and loads its table, unless that is done. The first `Get` does it too.
    static void InitLanguage();
    /// Loads the table of that name or else the English one; false when both are missing.
    static bool LoadDictionary(const std::string& pValue);
    static void Set(const std::string& languageName, const std::string& bytes);
    static void Set(const std::string& languageName, TextTable dictionary);

    // As this language writes them. For the player's eyes only: what is stored, read back or reported never changes.
    static std::string number(double value);  ///< whole, with marks between the thousands
    static std::string day(DateTime moment);

    static std::vector<std::string> codes();  ///< of all languages: "en", "zh", ...
    static bool isChinese();
    static bool chatsAreEnglish();  ///< also in the languages that have no dialog sheets of their own

    static GameLanguage gameLanguage;
    static bool localizationHasBeenSet;
    static const Saved<std::string> language;  ///< name of the loaded table

private:
    static TextTable mOldDictionary;
};
