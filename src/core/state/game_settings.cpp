/*
 * Binds each setting and counter to its key in the store, its default and the rule for writing it.
 * The helpers at the top are handed to Saved as hooks: some limit or announce a value before it is
 * written, some supply a default, and some add the chapter to the key. They are functions because
 * these statics are built at program start, before the sheets are loaded. Four dates also have a
 * copy in memory, which forgetRememberedDates resets together. A changed key or key ending would
 * cut players off from what they have stored.
 */
#include "config/localization.h"
#include "core/game_config.h"
#include "core/game_data.h"
#include "core/state/start_up.h"
#include "core/tables/car_tables.h"
#include "engine/core/world.h"
#include "engine/data/afresh.h"

using namespace std::string_literals;

namespace {
// These are the memory copies of four saved dates, each passed as the cache of its Saved value
// further down.
DateTime m_OfflineTime = afresh(m_OfflineTime), m_DailyLoginTime = afresh(m_DailyLoginTime),
         m_ComLoginTime = afresh(m_ComLoginTime), m_SellOrderTime = afresh(m_SellOrderTime);

std::function<int(int)> between(int lowest, int highest) {
    return [=](int value) { return std::clamp(value, lowest, highest); };
}
std::function<int(int)> upTo(int lowest, int (*highest)()) {
    // The upper limit is asked for at each write, and the lower one wins if they conflict. With 5
    // barn levels a written 7 becomes 5; with an empty sheet the limit is 0 and the result is
    // still 1, where std::clamp would be undefined.
    return [=](int value) { return std::max(lowest, std::min(value, highest())); };
}

int barnLevels() { return int(GameData::AllCarBarnGldDic.size()); }
// Unlike GameData::NowTime, this leaves out TimeOffset.
DateTime deviceTime() { return world().clocks.device(); }
std::string defaultPlayerName() { return GameLocalization::Get("txt_defalut_player_name"); }
std::string chapterEnding() { return "_" + std::to_string(GameData::CurLevel); }
// Chapter 1 uses the bare key and chapter 2 adds "_2", whereas chapterEnding adds "_1" in chapter
// 1 as well. The two are not interchangeable for keys already stored.
std::string laterChapterEnding() { return GameData::CurLevel == 1 ? "" : chapterEnding(); }

bool tellAdsOfConsent(bool maySell) {
    // The event asks the opposite question, so consent is negated for it, while the value to be
    // stored is returned unchanged.
    GameData::doNotSellAc(!maySell);
    return maySell;
}
}

// Only the copies in memory are emptied; the dates in the store are not touched.
void forgetRememberedDates() { m_OfflineTime = m_DailyLoginTime = m_ComLoginTime = m_SellOrderTime = {}; }

const Saved<int> GameSettings::SessionNum{"GameSessionNum"};
const Saved<int> GameSettings::TotalTime{"GameTotalTime"};
const Saved<DateTime> GameSettings::InstallTime = Saved<DateTime>::with(InstallTimeTimeKey, {.fallback = deviceTime});
const Saved<std::string> GameSettings::VersionCode{"GameVersionCode", "0.0.1"s};
const Saved<std::string> GameSettings::GameVersion{"GameVersionKey"};
const Saved<int> GameSettings::BundleCode{"GameBundleCodeKey"};
const Saved<int> GameSettings::GiveGoldenLandoverState{"GiveGoldenLandoverKey"};
const Saved<int> GameSettings::TimeOffset{"GameDebugTimeOffset"};

const Saved<std::string> GameSettings::PlayerName =
    Saved<std::string>::with("GamePlayerNameKey", {.fallback = defaultPlayerName});
const Saved<std::string> GameSettings::PlayerAvatar{"PlayerAvatarKey", "playeravatar_003"s};
const Saved<bool> GameSettings::EnableShake{"EnableShake", true};
const Saved<bool> GameSettings::EnableBgMusic{"EnableBgAudio", true};
const Saved<bool> GameSettings::EnableEffectMusic{"EnableEffectAudio", true};
const Saved<bool> GameSettings::EnablePersonalAd{"EnablePersonalAd", true};
const Saved<bool> GameSettings::EnableAdDataSup{"EnableAdDataSup", true};
// The hook runs on writes, so the default of true is not announced by itself.
const Saved<bool> GameSettings::EnableInfoDataSup =
    Saved<bool>::with("EnableInfoDataSup", {.initial = true, .beforeWrite = tellAdsOfConsent});
const Saved<int> GameSettings::DialogSkin{"ComDialogSkin"};

const Saved<int> GameSettings::CurFtueStep{"CurFtueStep"};
const Saved<int> GameSettings::Ftue_CarRace{"Ftue_CarRace"};
const Saved<int> GameSettings::Ftue_ECD{"Ftue_ECD"};
const Saved<std::string> GameSettings::FtueCar_86000{"FtueCar_86000"};

// A written chapter is held between 1 and the MaxLevel of the game's configuration.
const Saved<int> GameSettings::CurLevel =
    Saved<int>::with("curLevel", {.initial = 1, .beforeWrite = upTo(1, MaxLevel)});
const Saved<int> GameSettings::CarBarnLevel =
    Saved<int>::with("GameCarBarnLevelKey", {.initial = 1, .beforeWrite = upTo(1, barnLevels)});
const Saved<int> GameSettings::CarSellCount{"CarSellCountKey"};
const Saved<int> GameSettings::GetMixCarTotalSellNum{"version_80_totalsellcar"};
const Saved<int> GameSettings::MixOrderFinishNum{"version_80_order_finish_num"};
const Saved<int> GameSettings::CarRaceNum{"CarRaceNum"};
const Saved<int> GameSettings::CurRandomDialogIndex{"CurRandomDialogIndex"};
const Saved<int> GameSettings::HaveNewDialogSkin{"HaveNewDialogSkin"};

// The key depends on CurLevel at the time of use, so each chapter has its own leaving time.
const Saved<DateTime> GameSettings::OfflineTime =
    Saved<DateTime>::with(OfflineTimeSaveKey, {.cache = &m_OfflineTime, .keyEnding = chapterEnding});
const Saved<int> GameSettings::CurDay{"GameCurDayNum", -1};
const Saved<DateTime> GameSettings::DailyLoginTime =
    Saved<DateTime>::with(DailyLoginSaveKey, {.cache = &m_DailyLoginTime});
const Saved<int> GameSettings::LoginDay{"GameLoginDayNum"};
const Saved<DateTime> GameSettings::ComLoginTime = Saved<DateTime>::with(m_ComLoginSaveKey, {.cache = &m_ComLoginTime});
const Saved<DateTime> GameSettings::ComSellOrderTime =
    Saved<DateTime>::with(m_SellOrderSaveKey, {.cache = &m_SellOrderTime});

const Saved<int> GameSettings::WatchedRvCount{"ComWatchedRvCount"};
const Saved<int> GameSettings::WatchedRvNum{"ComWatchedRvNum"};
// This and the next three count down what is left for today, so a new player starts with the full
// allowance, here 10.
const Saved<int> GameSettings::NowSellRVCount{"NowSellRVCountKey", AllSellRVCount};
const Saved<int> GameSettings::NowEcdRVCount{"NowEcdRVCountKey", AllEcdRVCount};
const Saved<int> GameSettings::NowGetMoneyCount{"NowGetMoneyCountKey", AllGetMoneyCount};
const Saved<int> GameSettings::NowGetDriveOilCount{"NowGetDriveOilCount", AllGetDriveOilCount};
const Saved<DateTime> GameSettings::SellCarRVTimer{"SellCarRVTimer", GameData::yesterday};

const Saved<int> GameSettings::ShowGuideGiftNum{"ShowGuideGiftNum"};
const Saved<int> GameSettings::ShowCarGiftNum{"ShowCarGiftNum"};
const Saved<int> GameSettings::ShowKingCarGiftNum{"ShowKingCarGiftNum"};
const Saved<std::string> GameSettings::ShowVipLastPopup{"ShowVipLastPopup"};

// Both limits are 10 at present, so any written value is stored as 10.
const Saved<int> GameSettings::UnlockedLife =
    Saved<int>::with("GameUnlockLife", {.initial = 10, .beforeWrite = between(MinUnlockLife, MaxUnlockLife)});
// The limit is read from UnlockedLife at each write: with 10 unlocked, 12 becomes 10 and -1
// becomes 0.
const Saved<int> GameSettings::CurLife =
    Saved<int>::with("GameCurrentLife", {.initial = 10, .beforeWrite = upTo(0, [] { return UnlockedLife.get(); })});
// NowTime is passed as a function, not called here, so the default is the time when it is needed
// and not the time of program start.
const Saved<DateTime> GameSettings::LifeDateTime{"GameLifeDateTime", GameData::NowTime};
const Saved<int> GameSettings::CurFireworks = Saved<int>::with(
    "GameCurrentFireworks", {.initial = MaxFireworksCount, .beforeWrite = between(0, MaxFireworksCount)});
const Saved<int> GameSettings::FireworksPlayNum{"GameFireworksPlayNum"};
const Saved<DateTime> GameSettings::FireworksDateTime{"GameFireworksDateTime", GameData::NowTime};

const Saved<int> GameSettings::Abtest_GP_ABCTest{"Abtest_GP_ABCTest", -1};
const Saved<std::string> GameSettings::AbtestValue{"GameABTestValueKey", "a"s};
const Saved<std::string> GameSettings::GetAbTestRes{"GetAbTestIDFAKey"};
const Saved<int> GameSettings::storedABTestGroup{"GameABTestGroupKey", -1};

// The timer and its value use the same key ending, so both always belong to the same chapter. The
// speed-up pair below has no ending and is shared by all chapters.
const Saved<float> GameSettings::MultipleBenifitTimer =
    Saved<float>::with("MultipleBenifitTimerKey", {.keyEnding = laterChapterEnding});
const Saved<int> GameSettings::MultipleBefinitValue =
    Saved<int>::with("MultipleBefinitValueKey", {.initial = 1, .keyEnding = laterChapterEnding});
const Saved<float> GameSettings::MultipleSpeedUpTimer{"MultipleSpeedUpTimerKey"};
// IsSpeedUpOn asks for exactly 2 as well as time left on the timer, so the default of 1 means no
// boost.
const Saved<int> GameSettings::MultipleSpeedUpValue{"MultipleSpeedUpValueKey", 1};

// While this is false, ABTestGroup answers 0 whatever number is stored.
bool GameSettings::OpenAbtest = afresh(OpenAbtest);

int GameSettings::MaxLevel() { return GameConfig::Instance().MaxLevel; }

void GameSettings::SetAbtestRes(bool pEnable, const std::string& pGroup) {
    // When the test is not enabled, the group name from before is kept. The stored number becomes
    // 0 in both cases and replaces the initial -1.
    if (pEnable) AbtestValue = pGroup;
    storedABTestGroup = 0;
}
