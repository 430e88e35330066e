#pragma once
#include "core/tutorial_steps.h"
#include "engine/data/saved.h"

/// The player's settings and counters, reached as `GameData::…`. Each read goes to the key store and each write to its
/// file: write only on a change. Their keys, defaults and limits stand in game_settings.cpp.
struct GameSettings {
    // Launches and builds.
    static const Saved<int> SessionNum;        ///< launches
    static const Saved<int> TotalTime;         ///< seconds played in all launches
    static const Saved<DateTime> InstallTime;  ///< on the device's clock
    static const Saved<std::string> VersionCode;
    static const Saved<std::string> GameVersion;      ///< of the last launch
    static const Saved<int> BundleCode;               ///< build number of the last launch
    static const Saved<int> GiveGoldenLandoverState;  ///< the update's gift: 0 none, 1 due, 2 given
    static const Saved<int> TimeOffset;               ///< seconds that the cheats have moved the clock

    // The player's choices.
    static const Saved<std::string> PlayerName;
    static const Saved<std::string> PlayerAvatar;
    static const Saved<bool> EnableShake;
    static const Saved<bool> EnableBgMusic;
    static const Saved<bool> EnableEffectMusic;
    static const Saved<bool> EnablePersonalAd;
    static const Saved<bool> EnableAdDataSup;
    static const Saved<bool> EnableInfoDataSup;  ///< personal data may be sold; see GameData::DoNotSellAc
    static const Saved<int> DialogSkin;

    // Tutorials.
    static const Saved<int> CurFtueStep;
    static const Saved<int> Ftue_CarRace;
    static const Saved<int> Ftue_ECD;               ///< the inspection's
    static const Saved<std::string> FtueCar_86000;  ///< number of the car bought at that step

    // Progress.
    static const Saved<int> CurLevel;  ///< the chapter in keys, always 1; not the popularity level
    static const Saved<int> CarBarnLevel;
    static const Saved<int> CarSellCount;
    static const Saved<int> GetMixCarTotalSellNum;  ///< cars sold, for the goals
    static const Saved<int> MixOrderFinishNum;      ///< orders done, for the goals
    static const Saved<int> CarRaceNum;
    static const Saved<int> CurRandomDialogIndex;  ///< next place in RandomDialogList
    static const Saved<int> HaveNewDialogSkin;     ///< skins not yet seen

    // Days. A date that was never stored is the smallest.
    static const Saved<DateTime> OfflineTime;       ///< when the player left
    static const Saved<int> CurDay;                 ///< daily rewards claimed; -1 before their sheet was first loaded
    static const Saved<DateTime> DailyLoginTime;    ///< the last of those claims
    static const Saved<int> LoginDay;               ///< login rewards claimed
    static const Saved<DateTime> ComLoginTime;      ///< the last of those claims
    static const Saved<DateTime> ComSellOrderTime;  ///< when the daily sell order last came

    // Rewarded videos: watched, and left for today.
    static const Saved<int> WatchedRvCount;
    static const Saved<int> WatchedRvNum;  ///< counted apart for the attribution's milestones
    static const Saved<int> NowSellRVCount;
    static const Saved<int> NowEcdRVCount;
    static const Saved<int> NowGetMoneyCount;
    static const Saved<int> NowGetDriveOilCount;
    static const Saved<DateTime> SellCarRVTimer;

    // Offers: how often, or where, each was shown.
    static const Saved<int> ShowGuideGiftNum;
    static const Saved<int> ShowCarGiftNum;
    static const Saved<int> ShowKingCarGiftNum;
    static const Saved<std::string> ShowVipLastPopup;

    // What refills. The first read of a date starts its period.
    static const Saved<int> UnlockedLife;
    static const Saved<int> CurLife;
    static const Saved<DateTime> LifeDateTime;
    static const Saved<int> CurFireworks;
    static const Saved<int> FireworksPlayNum;
    static const Saved<DateTime> FireworksDateTime;

    // A/B tests.
    static const Saved<int> Abtest_GP_ABCTest;  ///< not 0, as on the first launch: some sheets load as variants
    static const Saved<std::string> AbtestValue;
    static const Saved<std::string> GetAbTestRes;
    static const Saved<int> storedABTestGroup;  ///< read it through ABTestGroup

    // Boosts.
    static const Saved<float> MultipleBenifitTimer;
    static const Saved<int> MultipleBefinitValue;
    static const Saved<float> MultipleSpeedUpTimer;
    static const Saved<int> MultipleSpeedUpValue;

    static bool FtueFinished() { return CurFtueStep >= TutorialStep::freePurchase; }
    static int MaxLevel();
    static int ABTestGroup() { return OpenAbtest ? storedABTestGroup.get() : 0; }
    static void SetAbtestRes(bool pEnable, const std::string& pGroup);
    static bool IsSpeedUpOn() { return MultipleSpeedUpTimer > 0 && MultipleSpeedUpValue == 2; }
    static bool IsBenifitOn() { return MultipleBenifitTimer > 0; }
    static bool OpenAbtest;

    static constexpr int AllSellRVCount = 10, AllEcdRVCount = 10, AllGetMoneyCount = 15, AllGetDriveOilCount = 3;
    static constexpr int MinUnlockLife = 10, MaxUnlockLife = 10, MaxFireworksCount = 5;
    static constexpr int LifeFillTime = 300, FireworksFillTime = 60;
    static constexpr const char *InstallTimeTimeKey = "InstallTimeKey", *OfflineTimeSaveKey = "OfflineTimeSaveKey",
                                *DailyLoginSaveKey = "DailyLoginSaveKey", *m_ComLoginSaveKey = "ComLoginSaveKey",
                                *m_SellOrderSaveKey = "ComSellOrderSaveKey";
};
