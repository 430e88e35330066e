#include "core/state/start_up.h"
#include "config/global_settings.h"
#include "config/platform_config.h"
#include "core/events.h"
#include "core/game_data.h"
#include "core/garage/barn.h"
#include "core/market/market_visit.h"
#include "core/messages/messages.h"
#include "core/messages/order_debt.h"
#include "core/selling/sell_yard.h"
#include "core/store/player_prefs.h"
#include "core/store/save_wide.h"
#include "core/tables/progress_tables.h"
#include "core/zub_keys.h"
#include "engine/core/world.h"
#include "engine/data/files.h"
#include "engine/data/text.h"
#include "engine/device/services.h"

namespace {
/// Popularity is on the sheet's curve. Moving it there a second time would shift or cut the player's progress.
const Saved<bool> popularityIsRemapped{"PopularityRemappedKey"};

void countLaunch() {
    GameData::SessionNum += 1;
    if (!GameData::InstallTime.isStored()) GameData::InstallTime = world().clocks.device();
}

/// There is no fuel before the race tutorial hands it out.
void holdBackRaceFuel() {
    constexpr int lastStepWithoutFuel = 9;
    if (GameData::Ftue_CarRace > lastStepWithoutFuel) return;
    ZubKeys::SetPower(ZubKeys::DriveOilKey, 0);
    ZubKeys::SetPowerDateTime(ZubKeys::DriveOilKey, GameData::NowTime().plusYears(20));
}

/// Early builds stored no build number: "0.8.1" was build 81.
int buildOfVersion(const std::string& version) {
    double build = 0;
    for (auto& number : splitText(version, '.')) build = build * 10 + parseInt(number).value_or(0);
    return truncateToInt(build);
}

void offerUpdateGift(const std::string& lastVersion, int build) {
    if (GameData::BundleCode == 0) GameData::BundleCode = buildOfVersion(lastVersion);
    bool comesFromEarlyBuild = GameData::BundleCode >= 80 && GameData::BundleCode <= 99 && build >= 100;
    if (comesFromEarlyBuild && SellYard::CurLevel >= 2 && GameData::GiveGoldenLandoverState == 0)
        GameData::GiveGoldenLandoverState = 1;
}

/// Keeps the player as far into the level as the curve of the early builds had them.
void remapPopularity() {
    constexpr int oldTopLevel = 14;
    constexpr float oldStarts[] = {0,     0,     620,   1550,  3097,  6513,   10533,  15693,
                                   24273, 35333, 48153, 68683, 98483, 147483, 211083, 211083 + 54000};
    int level = SellYard::CurLevel;
    const CarPopularityLevelGLD* row = GameData::AllPopularityLvDic.find(level);
    if (!row || level < 1 || level > oldTopLevel) return;

    double beyondStart = ZubKeys::GetCurrency(ZubKeys::PopKey) - oldStarts[level];
    double share = std::clamp(beyondStart / (oldStarts[level + 1] - oldStarts[level]), 0.0, 1.0);
    double points = share * row->Delta;
    if (level == oldTopLevel) points -= 1;
    ZubKeys::SetCurrency(ZubKeys::PopKey, row->CarPopularity + std::floor(points));
}

void noteRunningBuild() {
    constexpr int firstBuildOfNewCurve = 70;
    std::string lastVersion = GameData::GameVersion, version = deviceServices().version;
    int build = PlatformConfig::Instance().VersionCode;

    if (!lastVersion.empty() && lastVersion != version) offerUpdateGift(lastVersion, build);
    if (build >= firstBuildOfNewCurve && !popularityIsRemapped) {
        if (lastVersion != version && lastVersion != "0.8.1") remapPopularity();
        popularityIsRemapped = true;
    }
    GameData::GameVersion = version;
    GameData::BundleCode = build;
}

/// What an update asks for, and what the end of the last launch has left open.
void catchUp() {
    noteRunningBuild();
    OrderDebt::settle();
    MarketVisit::undoIfCutOff();
}
}

void GameData::InitGame() {
    ZubPlayerPrefs::install();
    GameLocalization::InitLanguage();
    countLaunch();

    InitCarConfigurationGLD();
    InitCurGLD();
    if (!GlobalSettingData::Instance().isDebugMode) EnableVideo = false;
    holdBackRaceFuel();
    InitCarRecord();
    InitGameLotteryGLD();
    InitGameTaskGLD();
    InitRaceLevel();
    InitGameStoreGLD();
    InitGameGuideGLD();

    catchUp();
    savedFiles().keepAsGood();
}

void settleReplacedSave() {
    ++detail::gamesReplaced;
    ZubEvents::HideStoreFreeGiftTime = DateTime();
    forgetRememberedDates();
    GameData::CurCar = nullptr;
    Messages::CurMessage = nullptr;
    Messages::m_AddNewMessage = true;
    SellYard::m_DailyPopShowed = false;
    for (auto& slot : Barn::AllCarBarnPortDic()) slot.SelfCarData = nullptr;  // all else of a slot is in the key store
    holdBackRaceFuel();
    catchUp();
    savedFiles().keepAsGood();
}
