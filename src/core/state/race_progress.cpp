/*
 * Books the result of a race into saved values: the win balance, a running share of first places,
 * the ladder of challenge levels and the points of a timed event. UpdateRaceNum is the entry and
 * calls the rest. The balance and the event are handled for a race on or off the ladder, while the
 * ladder moves only on a win in a challenge level. The per-level counts, stars and rewards each
 * have a saved key that ends in the level id.
 */
#include "core/activities/trophy.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/racing/races.h"
#include "core/zub_keys.h"

namespace {
const Saved<int> levelReached{"LevelId"}, winBalance{"WinNums"};
const Saved<float> firstPlaces{"RecentFirstPlaces"};
const Saved<bool> labourDayFinished{"ModelWorkerStatue2022"};
const Saved<int> labourDayRaces{"ModelWorkerRaceNum"};

Saved<int> bestStars(int levelId) { return Saved<int>("Race_Level_Star_" + std::to_string(levelId)); }
Saved<int> rewardTaken(int levelId) { return Saved<int>("Race_Level_Reward_" + std::to_string(levelId)); }

// A single -1 among the four is enough to have the race treated as an ordinary one.
bool playsChallengeLevel() {
    return GameData::CurLevelId != -1 && GameData::NextLevelId != -1 && GameData::UnlockRaceNum != -1 &&
           GameData::WinRank != -1;
}

void reportLadder(const std::string& event) {
    Analytics::SendEventByDic(event, {{"race_challenge_id", std::to_string(levelReached)}});
}
}

const Saved<int> GameData::LastLevelId{"LastLevelId"};
const Saved<int> GameData::NewUnlockLevel{"NewUnlockLevel"};
const Saved<int> GameData::NewRaceNum{"NewRaceNum"};
Saved<int> GameData::levelRaceNum(int levelId) { return Saved<int>("Race_Num_Level_" + std::to_string(levelId)); }
Saved<int> GameData::lastLevelRaceNum(int levelId) {
    return Saved<int>("Last_Race_Num_Level_" + std::to_string(levelId));
}

// With a WinRank of 1, second place loses on a challenge level though it wins an ordinary race.
bool Races::isWin(int rank) {
    constexpr int lastOnThePodium = 3;
    return rank <= (playsChallengeLevel() ? GameData::WinRank : lastOnThePodium);
}

void GameData::UpdateRaceNum(int pRankNum) {
    UpdateWinNums(pRankNum);
    UpdateModelWorkerProgress(pRankNum);
    if (!playsChallengeLevel() || !Races::isWin(pRankNum)) return;

    reportLadder("Race_Challenge_Level_progressed");
    // Copied to an int before the writes below, because the last line overwrites the same key.
    int winsBefore = levelRaceNum(CurLevelId);
    // The win being booked counts too. With UnlockRaceNum at 3, two earlier wins complete the
    // level and the count becomes 3; one earlier win only raises it to 2. Replaying a finished
    // level leaves the count at 3.
    bool completed = winsBefore >= UnlockRaceNum - 1;
    lastLevelRaceNum(CurLevelId) = winsBefore;
    NewRaceNum = completed ? 0 : 1;
    if (completed) UpdateLevelId(CurLevelId, NextLevelId);
    levelRaceNum(CurLevelId) = completed ? UnlockRaceNum : winsBefore + 1;
}

int GameData::GetWinNums() { return winBalance; }
void GameData::UpdateWinNums(int pRankNum) {
    constexpr float weightOfOneRace = 0.15f;
    // A loss takes one off, so the balance can fall below zero.
    winBalance += Races::isWin(pRankNum) ? 1 : -1;
    // A moving average: a share of 0.5 becomes 0.575 after a first place and 0.425 after any other
    // rank.
    firstPlaces = glm::mix(Races::recentFirsts(), float(pRankNum == 1), weightOfOneRace);
}
float Races::recentFirsts() { return firstPlaces; }

int GameData::GetLevelId() { return levelReached; }
bool GameData::UpdateLevelId(int pCurLevelId, int pNextLevelId) {
    // Winning an earlier level again must not lower the ladder or announce the unlock twice.
    if (levelReached >= pNextLevelId) return false;
    // Sent before levelReached changes, so the event carries the old id.
    reportLadder("Race_Challenge_Level_completed");
    LastLevelId = pCurLevelId;
    levelReached = pNextLevelId;
    NewUnlockLevel = 1;
    return true;
}

int GameData::GetLevelStar(int pLevelId) { return bestStars(pLevelId); }
void GameData::UpdateLevelStar(int pLevelId, int pStar) {
    if (pStar > bestStars(pLevelId)) bestStars(pLevelId) = pStar;
}

bool GameData::CanGetLevelReward(int pLevelId) { return rewardTaken(pLevelId) == 0; }
void GameData::UpdateGetLevelReward(int pLevelId) { rewardTaken(pLevelId) = 1; }

bool GameData::IsModelWorkerStatueFinish() { return labourDayFinished || TrophyEvent::isDue(); }
int GameData::GetModelWorkerProgress() { return TrophyEvent::progress; }
int GameData::GetModelWorkerRaceNum() { return labourDayRaces; }

// Clears the points but keeps the count of races. The flag also stops UpdateModelWorkerProgress
// from adding more.
void GameData::SetModelWorkerStatueFinish() {
    labourDayFinished = true;
    TrophyEvent::progress = 0;
}

void GameData::UpdateModelWorkerProgress(int pRankNum) {
    constexpr int fewestPoints = 7, mostPoints = 13;
    if (labourDayFinished || !TrophyEvent::CanActivityEnabled()) return;
    if (RaceCarType != ZubKeys::Race_Competition || pRankNum != 1) return;
    TrophyEvent::progress += world().random.whole(fewestPoints, mostPoints + 1);
    labourDayRaces += 1;
}
