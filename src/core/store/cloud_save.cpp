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

void keepReplacedFiles() {
    for (const std::string& name : CloudSave::dataNames)
        if (std::string bytes; savedFiles().read(name, bytes)) savedFiles().write(name + ".replaced", bytes);
}

/// Car numbers begin alike on every device, so an old icon could stand for another car.
void replaceIcons(const FileSet& files) {
    for (const std::string& name : savedFiles().list(".png"))
        if (CloudSave::isIconName(name)) savedFiles().remove(name);
    for (const std::string& name : CloudSave::ownedIconNames())
        if (auto icon = files.find(name); icon != files.end()) savedFiles().write(name, icon->second);
}
}

bool CloudSave::isDataName(const std::string& name) { return std::ranges::count(dataNames, name) > 0; }

bool CloudSave::isIconName(const std::string& name) {
    constexpr std::string_view start = "ico_", ending = ".png";
    if (!name.starts_with(start) || !name.ends_with(ending)) return false;
    auto numbers = splitText(name.substr(start.size(), name.size() - start.size() - ending.size()), '_');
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
    if (!std::ranges::all_of(dataNames, [this](auto& name) { return files.contains(name); })) return false;
    PlayerSaveData keys;
    CarSaveData cars;
    Json orders;
    return fromJson(files.at(ZubPlayerPrefs::FileName), keys) && keys.AllStringDatas.has("SaveDataUpdateTime") &&
           fromJson(files.at(GameData::CarRecordFile), cars) &&
           Json::read(files.at(GameData::MessageRecFile), orders) && orders.kind == Json::Kind::list;
}

void CloudSave::takeArrived() {
    std::optional<CloudSave> save = std::exchange(*arrived, std::nullopt);
    if (!save || !save->reads()) return takenAc(false);

    Files::Step together(savedFiles());
    keepReplacedFiles();
    ZubPlayerPrefs::ForceInit(save->files.at(ZubPlayerPrefs::FileName));
    ZubPlayerPrefs::Save();
    GameData::ReadCarRecord(save->files.at(GameData::CarRecordFile));
    GameData::SaveCarRecord();
    GameData::readMessages(save->files.at(GameData::MessageRecFile));
    GameData::SaveMessages();
    replaceIcons(save->files);
    settleReplacedSave();
    takenAc(true);
}
