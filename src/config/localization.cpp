/*
 * Chooses the language from the device and serves texts, numbers and dates in it. `InitLanguage`
 * does the choosing once, then loads the table and connects the engine's text lookup to `find`.
 * Lookups, `number` and `day` call it themselves, so whichever comes first starts it. The table of
 * languages ties a language to its code, its file and its way of writing; the chosen value and the
 * loaded dictionary are shared by all callers.
 */
#include "config/localization.h"
#include "engine/core/log.h"
#include "engine/data/afresh.h"
#include "engine/data/files.h"
#include "engine/data/text.h"
#include "engine/device/services.h"
#include "engine/ui/texts.h"

namespace {
struct Language {
    GameLanguage value;
    std::string_view code;
    const char* table;
    /// Stands between the thousands of a number. Never a point: beside it short amounts have one before their decimals.
    const char* thousands = ",";
    const char* date = "{0}/{1}/{2}";  ///< of month, day and year
};
// The space is a no-break one, which keeps a number on one line. D2 pads to two digits, so 5 March
// 2024 becomes "05/03/2024" or "05.03.2024".
constexpr const char *space = "\u00a0", *dayFirst = "{1:D2}/{0:D2}/{2}", *dayFirstWithDots = "{1:D2}.{0:D2}.{2}";
constexpr const char* englishTable = "language_en";
// English has to stay first, as `languageOf` falls back to the first entry. Every `GameLanguage`
// needs an entry, since `currentLanguage` uses what it finds without a check.
constexpr Language languages[] = {
    {GameLanguage::English, "en", englishTable},
    {GameLanguage::ChineseSimplified, "zh", "language_zh_hans"},
    {GameLanguage::ChineseTraditional, "tw", "language_zh_hant"},
    {GameLanguage::Japanese, "ja", "language_ja", ",", "{2}年{0}月{1}日"},
    {GameLanguage::Korean, "ko", "language_ko", ",", "{2}년 {0}월 {1}일"},
    {GameLanguage::Russia, "ru", "language_ru", space, dayFirstWithDots},
    {GameLanguage::French, "fr", "language_fr", space, dayFirst},
    {GameLanguage::Italien, "it", "language_it", space, dayFirst},
    {GameLanguage::German, "de", "language_de", space, dayFirstWithDots},
    {GameLanguage::Spanish, "es", "language_es", space, dayFirst},
    {GameLanguage::Portuguese, "pt", "language_pt", space, dayFirst},
};

const Language& currentLanguage() {
    GameLocalization::InitLanguage();
    return *std::ranges::find(languages, GameLocalization::gameLanguage, &Language::value);
}

const Language& languageOf(const DeviceServices& device) {
    // The region matters for Chinese alone: "zh" with HK gives "tw", and "zh" with another region
    // stays "zh".
    bool writesTraditional = device.region == "TW" || device.region == "HK" || device.region == "MO";
    std::string code = device.language == "zh" && writesTraditional ? "tw" : device.language;
    for (const Language& language : languages)
        if (language.code == code) return language;
    return languages[0];
}
}

GameLanguage GameLocalization::gameLanguage = afresh(gameLanguage, GameLanguage::English);
bool GameLocalization::localizationHasBeenSet = afresh(localizationHasBeenSet);
TextTable GameLocalization::mOldDictionary = afresh(mOldDictionary);
const Saved<std::string> GameLocalization::language{"Language", std::string(englishTable)};

std::string GameLocalization::Get(const std::string& key) { return find(key).value_or(key); }

std::optional<std::string> GameLocalization::find(const std::string& key) {
    InitLanguage();
    auto found = mOldDictionary.find(key);
    if (found == mOldDictionary.end()) return std::nullopt;
    return found->second;
}

void GameLocalization::InitLanguage() {
    if (localizationHasBeenSet) return;
    logs::info("InitLanguage " + deviceServices().language);
    const Language& chosen = languageOf(deviceServices());
    gameLanguage = chosen.value;
    // Set before the steps below, so that a `find` made during them returns from here at once and
    // does not start the choice over.
    localizationHasBeenSet = true;
    // Loading stores the name again, and a fallback to English replaces it; this one remains when
    // both files are missing.
    language = chosen.table;
    LoadDictionary(chosen.table);
    // The test keeps an early lookup from choosing the language, which `find` would otherwise do.
    texts::useLookup([](const std::string& key) { return localizationHasBeenSet ? find(key) : std::nullopt; });
    texts::setLanguage(std::string(chosen.code));
}

bool GameLocalization::LoadDictionary(const std::string& pValue) {
    std::string bytes;
    if (resources().read(pValue + ".txt", bytes)) {
        Set(pValue, bytes);
        return true;
    }
    logs::warning("the language file " + pValue + ".txt is missing");
    // The comparison ends the recursion: a missing "language_ko" leads to the English table, and a
    // missing English one gives false.
    return pValue != englishTable && LoadDictionary(englishTable);
}

void GameLocalization::Set(const std::string& languageName, const std::string& bytes) {
    if (int line = firstLineNotUtf8(bytes))
        logs::error(formatText("{0}.txt, line {1}: not UTF-8; the file is read as it stands", languageName, line));
    Set(languageName, GameByteReader(bytes).ReadDictionary());
}

// Replaces the whole table; keys of the former one do not linger.
void GameLocalization::Set(const std::string& languageName, TextTable dictionary) {
    language = languageName;
    mOldDictionary = std::move(dictionary);
}

std::string GameLocalization::number(double value) {
    std::string written;
    for (char digit : formatText("{0:N0}", value)) {
        // The mark is a text and not a character, because a no-break space takes two bytes in
        // UTF-8. In French, 1,234,567 gets such a space for both commas.
        if (digit == ',') written += currentLanguage().thousands;
        else written += digit;
    }
    return written;
}

std::string GameLocalization::day(DateTime moment) {
    auto [year, month, day, hour, minute, second] = moment.calendar();
    // The order of the arguments is what the patterns count on: 5 March 2024 is "3/5/2024" in
    // English and "2024年3月5日" in Japanese.
    return formatText(currentLanguage().date, month, day, year);
}

std::vector<std::string> GameLocalization::codes() {
    std::vector<std::string> all;
    for (const Language& each : languages) all.emplace_back(each.code);
    return all;
}

// Does not choose the language itself, unlike `number` and `day`, so `InitLanguage` has to come
// first. The same holds for `chatsAreEnglish`.
bool GameLocalization::isChinese() {
    return gameLanguage == GameLanguage::ChineseSimplified || gameLanguage == GameLanguage::ChineseTraditional;
}

bool GameLocalization::chatsAreEnglish() {
    using enum GameLanguage;
    return gameLanguage == English || gameLanguage == Japanese || gameLanguage == Russia || gameLanguage == Italien;
}
