/*
 * Plays one bundle of files through the game's readers and reports whether the saves survive a
 * round trip. The bundle is first split: some files go straight to a reader, the others into
 * in-memory stores that replace the real ones or into a cloud save kept aside. Only then does the
 * game start, because it loads from those stores. The cloud save is handed over after that start,
 * a short play touches what was loaded, and the saves are compared last.
 */
#include "fuzz/outside_texts.h"
#include "core/cars/car_save_data.h"
#include "core/game_config.h"
#include "core/game_data.h"
#include "core/store/cloud_save.h"
#include "core/store/player_prefs.h"
#include "core/zub_keys.h"
#include "engine/core/world.h"
#include "engine/data/files.h"
#include "engine/data/picture.h"
#include "engine/space/model.h"
#include "services/cloud/snapshot.h"
#include "services/server/login_reply.h"

namespace {
/// As it is, and with a checksum that fits: no fuzzer would find that by itself.
void readSnapshot(const std::string& bytes) {
    for (const std::string& file : {bytes, "gasket snapshot 1\n" + checksum(bytes) + "\n" + bytes})
        if (auto snapshot = Snapshot::fromBytes(file)) {
            snapshot->file();
            snapshot->header.modified.calendar();
        }
}

// A runtime_error counts as a proper refusal of the bytes; an exception of another type passes
// through and ends the run.
void readDamagedModel(const std::string& name, const std::string& bytes) {
    try {
        readModel(name, bytes);
    } catch (const std::runtime_error&) {  // says what is wrong with them
    }
}

void unpack(std::string_view bundle, CloudSave& inCloud) {
    // Text before the first "@@" is skipped. For the last file `next` is npos, so the length below
    // is huge and substr cuts it at the end of the bundle.
    for (size_t mark = bundle.find("@@"), next; mark != bundle.npos; mark = next) {
        next = bundle.find("@@", mark + 2);
        std::string_view file = bundle.substr(mark + 2, next - mark - 2);
        // A file without a line break is all name and no content. For "cloud" nameEnd is 5, and
        // the second min keeps the start of the content at 5, since substr throws when it starts
        // beyond the end.
        size_t nameEnd = std::min(file.find('\n'), file.size());
        std::string name(file.substr(0, nameEnd)), content(file.substr(std::min(nameEnd + 1, file.size())));
        // The order of these tests decides: "cloud/a.png" is read as a picture and does not reach
        // the cloud save.
        if (name == "cloud") ZubPlayerPrefs::ForceInit(content);
        else if (name == "reply") LoginReply::read(content);
        else if (name == "snapshot") readSnapshot(content);
        else if (name.ends_with(".glb")) readDamagedModel(name, content);
        else if (name.ends_with(".png")) Picture::fromPng(content);
        else if (name.starts_with("cloud/")) inCloud.files[name.substr(6)] = content;
        else if (name.ends_with(".rec") || name.ends_with(".data") || name == "DeviceSettings.json")
            savedFiles().write(name, content);
        else resources().write(name, content);
    }
}

void lookAt(CarData& car) {
    car.GetTotalScore();
    car.GetRentPrice();
    car.CanInSellOrder();
    car.Color();
    car.RandomOpePos();
    GameData::CarReallyPrice(car);
    for (auto& ope : car.AllOpeList) ope->GetIcon(true);
    for (auto& [group, part] : car.CurPartDic) part->GetIcon();
}

void play() {
    GameData::InitActivityGld();
    GameData::InitDailyRewardGld();
    GameData::InitMixReward();
    GameConfig::Instance().DragCamCurve.at(0.5f);
    GameConfig::Instance().ElectricColorCurve.at(0.5f);
    ZubKeys::GetStringStr(ZubKeys::GetCurrency(ZubKeys::GoldKey));
    GameData::OfflineTime.get().text();

    auto car = std::make_shared<CarData>();
    // The bundle may bring no car configurations, and begin() of an empty dictionary must not be
    // dereferenced.
    if (!GameData::AllCarConfigurationDic.empty()) car->Type = GameData::AllCarConfigurationDic.begin()->first;
    car->GetChanel = 2;
    car->Init(true);
    GameData::BuyCar(car);
    for (auto& [number, owned] : GameData::SaveData->AllCarDic) lookAt(*owned);
}

bool savesReadBack() {
    std::string keys = ZubPlayerPrefs::GetContentJson();
    size_t cars = GameData::SaveData->AllCarDic.size();
    CarSaveData record;
    return ZubPlayerPrefs::ForceInit(keys) && ZubPlayerPrefs::GetContentJson() == keys &&
           fromJson(toJson(*GameData::SaveData), record) && record.AllCarDic.size() == cars;
}
}

bool survivesOutsideTexts(std::string_view bundle) {
    MemoryFiles shipped, saved;
    useFiles(shipped, saved);
    World world;
    // A fixed date keeps the result of a bundle from depending on the day it is run.
    world.clocks.device = [] { return DateTime::of(2024, 3, 5); };
    CloudSave inCloud;
    unpack(bundle, inCloud);
    GameData::InitGame();
    CloudSave::arrived = inCloud;
    CloudSave::takeArrived();
    play();
    return savesReadBack();
}
