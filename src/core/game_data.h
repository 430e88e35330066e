#pragma once
#include "core/records.h"
#include "core/state/game_settings.h"
#include "core/state/game_tables.h"
#include "engine/core/event.h"

/// The game's state as every file sees it: the sheets (GameTables), the stored settings (GameSettings), the owned cars,
/// the messages, the clock, and what one scene leaves for the next. All of it starts afresh with each world.
/// This header only announces the records; core/records.h tells where each is declared.
struct GameData : GameTables, GameSettings {
    /// Counts the launch, loads the sheets and the saved records, and does what an update asks for. Once per launch.
    static void InitGame();

    // The game clock, for every timer: the device's time, moved by `TimeOffset`.
    static DateTime NowTime();
    static DateTime Today() { return NowTime().date(); }
    static DateTime yesterday() { return Today() - days; }

    // The saved records. Change them in memory, then save.
    static constexpr const char *CarRecordFile = "carrecf.rec", *MessageRecFile = "mesrecf.rec";
    static std::shared_ptr<CarSaveData> SaveData;
    static std::vector<MessagePtr> MessageItemList;
    static void InitCarRecord();
    static bool ReadCarRecord(const std::string& pContent);  ///< false, and the record stays, when it does not read
    static void SaveCarRecord();
    static void initMessageRecord();
    static bool readMessages(const std::string& pContent);  ///< false, and the list stays, when it does not read
    static void SaveMessages();
    /// Makes the car the player's, under the number `SaveData->CarNum`, which the caller has moved on.
    static void BuyCar(CarPtr pCar);

    // What cars are worth and need.
    static int CarReallyPrice(const std::string& pType);
    static int CarReallyPrice(const CarData& carData);
    static float GetPriceDownByOpeType(OpeType pType);  ///< the share of the price that the cheap way costs
    /// New operations of a named set, for a car of that `CarConfiguration::CarType`.
    static std::vector<OpePtr> GetOpeListById(const std::string& pGroup, int pCarType);

    // Counters by car type or part.
    static int GetRepairCarNum(const std::string& pType);
    static void AddRepairCarNume(const std::string& pType);
    static int GetSellCarNum(const std::string& pType);
    static void AddSellCarNum(const std::string& pType);
    static int GetMixCarSellNum(const std::string& pCarType);
    static void AddMixCarSellNum(const std::string& pCarType, int pAddNum);
    static int GetPartAmount(const std::string& pId);
    static void SetPartAmount(const std::string& pId, int pValue);

    static const CarPopularityLevelGLD* LevelGld();  ///< of the current popularity; null below the first level
    static int CarBarnCount();

    // Skins of the chat window.
    static bool GetDialogSkinUnlockState(int pIndex);
    static void SetDialogSkinUnlockState(int pIndex, int pState);
    static int GetDialogSkinPieceNum(int pIndex);
    static void SetDialogSkinPieceNum(int pIndex, int pNum);

    // The ladder of race challenges.
    static int GetLevelId();  ///< the furthest that is open
    static bool IsLevelComplete(int pLevelId) { return GetLevelId() >= pLevelId; }
    static bool UpdateLevelId(int pCurLevelId, int pNextLevelId);  ///< false when that one was open already
    static void UpdateRaceNum(int pRankNum);                       ///< after every race
    static int GetWinNums();                                       ///< wins less losses
    static void UpdateWinNums(int pRankNum);
    static int GetLevelStar(int pLevelId);
    static void UpdateLevelStar(int pLevelId, int pStar);
    static bool CanGetLevelReward(int pLevelId);
    static void UpdateGetLevelReward(int pLevelId);
    static const Saved<int> LastLevelId, NewUnlockLevel, NewRaceNum;  ///< what the lobby has yet to show
    static Saved<int> levelRaceNum(int levelId);                      ///< wins counted there
    static Saved<int> lastLevelRaceNum(int levelId);                  ///< the same before the latest win

    // The Labour Day races.
    static bool IsModelWorkerStatueFinish();
    static void SetModelWorkerStatueFinish();
    static int GetModelWorkerProgress();
    static int GetModelWorkerRaceNum();
    static void UpdateModelWorkerProgress(int pRankNum);

    /// Reports a change of a currency or energy, after it is booked. `eventType` is "Get" or "Cost".
    static void SendEventByCoins(const std::string& type, const std::string& method, double number,
                                 const std::string& eventType);

    // What one scene leaves for the next. None of it is saved.
    static CarPtr CurCar;      ///< the car being worked on, shown or raced
    static int GotoRepairPos;  ///< where to return to: 0 the barn's list, 1 the king cars
    static bool gameIsStart;
    static bool EnableVideo;                            ///< frames the camera for recording
    static bool EnableRefitRace;                        ///< shows the race lives
    static int PlayedTime;                              ///< seconds in this launch
    static std::string CurRvId, CurRvPlace, CurRvType;  ///< of the video being shown

    // The race to run, as the lobby sets it.
    static std::string RaceCarType;  ///< "Competition" or "Challenge"
    static CarPtr NpcCar;
    static std::string NpcName, NpcAvatar;
    static int CurLevelId, NextLevelId, UnlockRaceNum, WinRank;  ///< -1 outside a challenge level
    static float Difficulty, AiTopSpeed;
    static int RaceLap;
    static std::vector<RewardData> RaceRewards;  ///< for the first, second and third star

    // Ids that are open until the game ends.
    static bool IsTempUnlocked(const std::string& pId);
    static void AddTempUnlocked(const std::string& pId);
    static void RemoveTempUnlocked(const std::string& pId);
    static void ClearTempUnlockedData();

    static Event<bool> doNotSellAc;  ///< for the ads' back end, as `EnableInfoDataSup` is set

    static constexpr float ComFlyTime = 0.7f, ContinueUiAnimTime = 1.5f, FtueWaitTime = 30;  ///< seconds
    static constexpr int DialogSkinCount = 6, StarsPerChapter = 5, FireworksRewardNum = 88;
    static constexpr int SellRVTime = 10, SellRVTimeAdd = 5;
};
