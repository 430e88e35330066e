/*
 * Collects this device's game for the cloud and puts an arrived game in its place. takeArrived
 * first has the arrival checked as a whole, and only then copies the old files aside, replaces the
 * key store, the cars and the orders, and lets settleReplacedSave bring the running game into
 * line. Its listeners hear the outcome in either case. Icons travel apart from the data files: the
 * old ones are removed here, and ownedIconNames lists those that belong to the current cars.
 */
#include "core/store/cloud_save.h"
#include "core/cars/car_stock.h"
#include "core/game_data.h"
#include "core/state/start_up.h"
#include "core/store/key_file.h"
#include "core/store/player_prefs.h"
#include <algorithm>

const std::array<std::string, 3> CloudSave::dataNames{GameData::CarRecordFile, GameData::MessageRecFile,
                                                      ZubPlayerPrefs::FileName};
ClassWide<std::optional<CloudSave>> CloudSave::arrived;

namespace {
bool isNumber(std::string_view text) {
    constexpr size_t mostDigits = 10;
    return !text.empty() && text.size() <= mostDigits && text.find_first_not_of("0123456789") == text.npos;
}

// Five million empty orders make a sound record, and a game that stands still for minutes.

/// Seen before a file is taken apart. A garage of a hundred cars comes to 0.4 MB.
bool isBeyondAnyGame(const std::string& file) {
    // This is 4,194,304 bytes, roughly ten times the garage mentioned above.
    constexpr size_t mostBytes = 4 << 20;
    return file.size() > mostBytes;
}

/// Each car, order and key is an entry.
bool isBeyondAnyGame(const Json& file) {
    constexpr size_t mostEntries = 20'000;
    // Counts the top level and the one beneath it: an object with three maps of 100 keys comes to
    // 303.
    size_t entries = file.items.size();
    for (const Json& item : file.items) entries += item.items.size();
    return entries > mostEntries;
}

// Has to run before the new game is saved, since it copies what is on the disk at that moment. A
// file that cannot be read gets no copy.
void keepReplacedFiles() {
    for (const std::string& name : CloudSave::dataNames)
        if (std::string bytes; savedFiles().read(name, bytes)) savedFiles().write(name + ".replaced", bytes);
}

/// Car numbers begin alike on every device, so an old icon could stand for another car. The new ones follow.
void removeIcons() {
    for (const std::string& name : savedFiles().list(".png"))
        if (CloudSave::isIconName(name)) savedFiles().remove(name);
}

/// What the player has refused for his data on this device stays refused, whatever the other game says.
class Refusals {
public:
    Refusals() {
        // A missing key reads as true, so only a stored false counts as a refusal.
        for (const char* key : {"EnableInfoDataSup", "EnableAdDataSup", "EnablePersonalAd", "ComEnablePersonalizedAds"})
            if (!Saved<bool>(key, true)) keys.push_back(key);
    }
    // Writes false and nothing else, so a refusal that came with the arrived game stands as well.
    void keep() const {
        for (const std::string& key : keys) Saved<bool>{key} = false;
    }

private:
    std::vector<std::string> keys;
};
}

bool CloudSave::isDataName(const std::string& name) { return std::ranges::count(dataNames, name) > 0; }

bool CloudSave::isIconName(const std::string& name) {
    constexpr std::string_view start = "ico_", ending = ".png";
    if (!name.starts_with(start) || !name.ends_with(ending)) return false;
    auto numbers = splitText(name.substr(start.size(), name.size() - start.size() - ending.size()), '_');
    // "ico_1001000_10001.png" passes; a name with one number, or with anything but digits between
    // the underscores, does not.
    return numbers.size() == 2 && std::ranges::all_of(numbers, isNumber);
}

CloudSave CloudSave::ofThisDevice() {
    CloudSave save{{{ZubPlayerPrefs::FileName, ZubPlayerPrefs::GetContentJson()}}};
    for (const char* record : {GameData::CarRecordFile, GameData::MessageRecFile})
        savedFiles().read(record, save.files[record]);
    return save;
}

std::vector<std::string> CloudSave::ownedIconNames() {
    std::vector<std::string> names;
    for (auto* cars : {&GameData::SaveData->AllCarDic, &GameData::SaveData->AllSellCarDic})
        for (auto& [key, car] : *cars)
            if (car && car->BuyCarNum > 0 && isIconName(CarStock::iconFile(*car)))
                names.push_back(CarStock::iconFile(*car));
    return names;
}

bool CloudSave::reads() const {
    auto holds = [this](const std::string& name, Json::Kind kind, auto&& isComplete) {
        auto file = files.find(name);
        Json tree;
        // The order matters: the size is tested before the text is parsed, and the entries are
        // counted once there is a tree.
        return file != files.end() && !isBeyondAnyGame(file->second) && Json::read(file->second, tree) &&
               tree.kind == kind && !isBeyondAnyGame(tree) && isComplete(tree);
    };
    // ProgressFile::save stamps this date on the key store, so a store without it is not accepted
    // as a whole game.
    auto hasItsDate = [](const Json& keys) {
        const Json* texts = keys.find("AllStringDatas");
        return texts && texts->find("SaveDataUpdateTime");
    };
    auto always = [](const Json&) { return true; };
    return holds(ZubPlayerPrefs::FileName, Json::Kind::object, hasItsDate) &&
           holds(GameData::CarRecordFile, Json::Kind::object, always) &&
           holds(GameData::MessageRecFile, Json::Kind::list, always);
}

void CloudSave::takeArrived() {
    // Emptied before the check, so an arrival that fails is not tried again on the next call.
    std::optional<CloudSave> save = std::exchange(*arrived, std::nullopt);
    if (!save || !save->reads()) return takenAc(false);

    Files::Step together(savedFiles());
    keepReplacedFiles();
    // Read while the old key store is still in place. They are written back after ForceInit, which
    // would otherwise replace them with the other game's answers.
    const Refusals refusals;
    ZubPlayerPrefs::ForceInit(save->files.at(ZubPlayerPrefs::FileName));
    refusals.keep();
    // ForceInit changes only the maps in memory; this writes them to the file even if there was no
    // refusal to keep.
    ZubPlayerPrefs::Save();
    GameData::ReadCarRecord(save->files.at(GameData::CarRecordFile));
    GameData::SaveCarRecord();
    GameData::readMessages(save->files.at(GameData::MessageRecFile));
    GameData::SaveMessages();
    removeIcons();
    // Needs the new keys, cars and orders in place, because it catches up on them; listeners are
    // told only afterwards.
    settleReplacedSave();
    takenAc(true);
}
