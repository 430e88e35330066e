/*
 * Defines the GameData state that lives in memory, such as the current car, the race being
 * prepared and the running video, and a few services on top of it. NowTime supplies the game's
 * clock, SendEventByCoins passes each reported change of currency on to analytics, the log and
 * Money, and the last functions manage a list of temporary unlocks.
 */
#include "core/game_data.h"
#include "core/analytics.h"
#include "core/money.h"
#include "core/popularity.h"
#include "core/reward_data.h"
#include "core/tables/car_tables.h"
#include "core/zub_keys.h"
#include "engine/core/log.h"
#include "engine/data/afresh.h"
#include "engine/data/text.h"

CarPtr GameData::CurCar = afresh(CurCar);
int GameData::GotoRepairPos = afresh(GotoRepairPos);
bool GameData::gameIsStart = afresh(gameIsStart);
bool GameData::EnableVideo = afresh(EnableVideo);
bool GameData::EnableRefitRace = afresh(EnableRefitRace);
int GameData::PlayedTime = afresh(PlayedTime);
std::string GameData::CurRvId = afresh(CurRvId);
std::string GameData::CurRvPlace = afresh(CurRvPlace);
std::string GameData::CurRvType = afresh(CurRvType);

std::string GameData::RaceCarType = afresh(RaceCarType);
CarPtr GameData::NpcCar = afresh(NpcCar);
std::string GameData::NpcName = afresh(NpcName);
std::string GameData::NpcAvatar = afresh(NpcAvatar);
int GameData::CurLevelId = afresh(CurLevelId, -1);
int GameData::NextLevelId = afresh(NextLevelId, -1);
int GameData::UnlockRaceNum = afresh(UnlockRaceNum, -1);
int GameData::WinRank = afresh(WinRank, -1);
float GameData::Difficulty = afresh(Difficulty);
float GameData::AiTopSpeed = afresh(AiTopSpeed, 100);
int GameData::RaceLap = afresh(RaceLap, 2);
std::vector<RewardData> GameData::RaceRewards = afresh(RaceRewards);

// EnableInfoDataSup raises this on each write, with the opposite of the player's consent.
Event<bool> GameData::doNotSellAc;

// TimeOffset shifts everything that is timed by this clock, while InstallTime uses the device's
// clock directly.
DateTime GameData::NowTime() { return world().clocks.device() + TimeOffset.get(); }

const CarPopularityLevelGLD* GameData::LevelGld() { return Popularity::GetCurPopGld(); }

int GameData::CarBarnCount() { return AllCarBarnGldDic.valueOr(CarBarnLevel).Seat; }

void GameData::SendEventByCoins(const std::string& type, const std::string& method, double number,
                                const std::string& eventType) {
    // The balance is read at this moment, so the caller must change it before the call if the
    // event is to show what is left afterwards. Drive oil has its own getter.
    double amountLeft = type == ZubKeys::DriveOilKey ? ZubKeys::GetPower(type) : ZubKeys::GetCurrency(type);
    std::string name = eventType + "_coins";
    std::string change = ZubKeys::GetStringStr(number), left = ZubKeys::GetStringStr(amountLeft);
    Analytics::SendEventByDic(name, {{"type", type}, {"method", method}, {"number", change}, {"left", left}});
    logs::info(formatText("{0}: {1} {2} by {3}, {4} left", name, change, type, method, left));
    // Analytics receives the plain number and the kind of event in its name, but listeners here
    // get a signed change: a "Cost" of 50 arrives as -50, and any other event keeps its sign.
    Money::reported({type, method, eventType == "Cost" ? -number : number});
}

// This list is not a Saved value, so temporary unlocks do not outlast the process.
static std::vector<std::string> tempUnlockedList = afresh(tempUnlockedList);

bool GameData::IsTempUnlocked(const std::string& pId) { return std::ranges::count(tempUnlockedList, pId) > 0; }
void GameData::AddTempUnlocked(const std::string& pId) {
    // Each id is held once, so adding it again changes nothing and one removal is enough.
    if (!IsTempUnlocked(pId)) tempUnlockedList.push_back(pId);
}
void GameData::RemoveTempUnlocked(const std::string& pId) { std::erase(tempUnlockedList, pId); }
void GameData::ClearTempUnlockedData() { tempUnlockedList.clear(); }
