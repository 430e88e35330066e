/*
 * Writes the race fields of `GameData` before a race and turns its result into stars, rewards and
 * progress afterwards. Setup goes through `setLevel` and `setCar`, or through `orderPlainRace` for
 * a race that counts for no level. At the finish `bookResult` rates the time, pays the newly won
 * stars from `GameData::RaceRewards`, then has `UpdateRaceData` store the result. The level, car
 * and reward list must therefore still be those of the race just driven when the result is booked.
 */
#include "core/racing/races.h"
#include "core/cars/car_data.h"
#include "core/draws.h"
#include "core/events.h"
#include "core/game_data.h"
#include "core/messages/messages.h"
#include "core/messages/single_chats.h"
#include "core/money.h"
#include "core/rewards/rewards.h"
#include "core/selling/sell_yard.h"
#include "core/tables/car_tables.h"
#include "core/tables/progress_tables.h"
#include "core/tables/race_tables.h"
#include "core/tables/task_tables.h"
#include "core/tasks/tasks.h"
#include "core/zub_keys.h"

namespace {
constexpr int fastestRival = 260;  // km/h
constexpr int lapsWithoutLevel = 2, levelThatRatesOthers = 1;
constexpr int levelOfRaceStory = 5, levelOfJeskoStory = 12;
// Stops at 2. The first race booked at level 12 or above makes it 1; the second makes it 2 and
// queues the message, and later races return early.
const Saved<int> racesTowardsJesko{"Story_S_Buy_Jesko"};

// Collects the ids of named decals, wheel hubs and engines sold for gold, then draws one. With no
// match the id is empty, so nothing is drawn from an empty list.
std::string drawPart() {
    std::vector<std::string> ids;
    for (auto& [id, part] : GameData::PartDataAllDic) {
        if (!part->isTuningPart()) continue;
        bool fits = part->Type == PartType::Decal || part->Type == PartType::WheelHub || part->Type == PartType::Engine;
        if (fits && part->GetCurrencyKey() == ZubKeys::GoldKey && !part->PartName.empty()) ids.push_back(part->Id);
    }
    return ids.empty() ? "" : drawOne(ids);
}

MessagePtr orderOfRace() {
    const MessagePtr& order = Messages::CurMessage;
    return order && order->Type == PhoneMessageType::CarRace ? order : nullptr;
}

void tellStories() {
    if (SellYard::CurLevel >= levelOfRaceStory) Messages::addStoryOnce(SingleChat::racer);
    if (SellYard::CurLevel < levelOfJeskoStory || racesTowardsJesko > 1) return;
    racesTowardsJesko += 1;
    if (racesTowardsJesko == 2) Messages::AddMessageInQue(SingleChat::jesko);
}
}

// Every field is written in both cases, so a race without a level keeps nothing of the one before:
// ids, driver number and win rank become -1, difficulty 0 and laps 2.
void Races::setLevel(const RaceLevel* level) {
    GameData::CurLevelId = level ? level->LevelId : -1;
    GameData::NextLevelId = level ? level->NextLevelId : -1;
    GameData::UnlockRaceNum = level ? level->DriverNumber : -1;
    GameData::WinRank = level ? level->WinRank : -1;
    GameData::Difficulty = level ? level->Difficulty : 0;
    GameData::RaceLap = level ? level->RaceLap : lapsWithoutLevel;
}

void Races::setCar(const CarPtr& car) {
    GameData::CurCar = car;
    // A gap to the player's car, not a speed in itself: a car with a top speed of 200 gives 60,
    // and one faster than 260 gives a negative number.
    GameData::AiTopSpeed = float(fastestRival - car->configuration().TopSpeed);
}

void Races::orderPlainRace(const CarPtr& car) {
    GameData::RaceCarType = ZubKeys::Race_Competition;
    // With an empty list `rewardsFor` finds nothing to pay, whatever stars the race earns.
    GameData::RaceRewards.clear();
    setLevel(nullptr);
    setCar(car);
}

bool Races::isChallenge() { return GameData::RaceCarType == ZubKeys::Race_Challenge; }

// When `CurLevelId` finds no row, the time and coins of level 1 apply. That row must exist,
// because the result is a reference.
const RaceLevel& Races::ratedLevel() {
    const RaceLevel* level = GameData::AllRaceLevelDic.find(GameData::CurLevelId);
    return level ? *level : GameData::AllRaceLevelDic.at(levelThatRatesOthers);
}

// The position in the list is the star that pays it: cash first, then a part, then gems.
// `rewardsFor` indexes by star, so the order matters. Each call draws a new part.
std::vector<RewardData> Races::rollStarRewards(const RaceLevel& level) {
    auto popularity = GameData::AllPopularityLvDic.find(SellYard::CurLevel);
    return {{.AssetType = ZubKeys::GoldKey, .AssetAmount = popularity ? popularity->RaceRewards[2] : 0},
            {.AssetType = ZubKeys::RefitKey, .AssetId = drawPart(), .AssetAmount = 1},
            {.AssetType = ZubKeys::GemKey, .AssetAmount = level.GemNum}};
}

// Cuts off instead of rounding: 61.239 seconds become 6123. Negative times become 0.
int Races::hundredths(float seconds) { return int(std::max(seconds, 0.0f) * 100); }

// First place gives three stars within the level's time and two beyond it; second and third give
// one. With a limit of 60 seconds, 60.004 still earns three, since both sides compare as 6000.
int Races::starsFor(int rank, float seconds, const RaceLevel& level) {
    if (rank == 1) return hundredths(seconds) <= level.WinTime * 100 ? 3 : 2;
    return rank <= 3 ? 1 : 0;
}

std::vector<RewardData> Races::rewardsFor(const Stars& stars) {
    std::vector<RewardData> rewards;
    // `best` stars have been paid before, so payment starts at that index: with 1 before and 3
    // now, entries 1 and 2 are paid. A negative best starts at 0, and a short reward list ends the
    // loop early.
    for (int star = std::max(stars.best, 0); star < std::min(stars.earned, int(GameData::RaceRewards.size())); ++star)
        rewards.push_back(GameData::RaceRewards[star]);
    return rewards;
}

void Races::payStars(const std::vector<RewardData>& rewards, int factor) {
    Rewards::grant(rewards, {.label = "比赛奖励", .rate = factor});
}

Races::Stars Races::bookResult(int rank, float seconds) {
    // The earlier best has to be read here, before `UpdateRaceData` stores this result, or no star
    // would count as new.
    Stars stars{starsFor(rank, seconds, ratedLevel()), GameData::GetLevelStar(GameData::CurLevelId)};
    auto rewards = rewardsFor(stars);
    payStars(rewards, 1);
    for (const RewardData& line : rewards)  // the total that the tasks look at; what a doubling adds never counts
        if (line.AssetType == ZubKeys::GoldKey || line.AssetType == ZubKeys::GemKey)
            Money::addUnbooked(ZubKeys::GetAllEarnCurrencyKey(line.AssetType), line.AssetAmount);
    // Repeating a level without beating its stars does not reach the achievement.
    if (stars.anyNew()) Tasks::UpdateAchievementAc(GameAchievementType::CompetitionWinCount);
    UpdateRaceData(rank, stars.earned);
    // Raised last, so listeners already find the stars, race count and order updated.
    ZubEvents::CarRaceEndAc(GameData::RaceCarType, rank);
    return stars;
}

void Races::UpdateRaceData(int rank, int stars) {
    GameData::UpdateLevelStar(GameData::CurLevelId, stars);
    GameData::UpdateRaceNum(rank);
    GameData::CarRaceNum += 1;
    tellStories();
    if (orderOfRace()) Messages::noteJobDone();
    // Only the first race goes further. Pulling a future fuel clock back to now ends the `held`
    // state that `Energy::refill` reports for it.
    if (GameData::Ftue_CarRace != beforeFirstRace) return;
    GameData::Ftue_CarRace = afterFirstRace;
    // When a chat ordered the first race, no lesson has started the clock that refills the fuel.
    if (GameData::NowTime() < ZubKeys::GetPowerDateTime(ZubKeys::DriveOilKey))
        ZubKeys::SetPowerDateTime(ZubKeys::DriveOilKey, GameData::NowTime());
}

// Any state other than 0 counts as done. Without a race order as the current message the answer is
// no.
bool Races::orderIsDone() {
    MessagePtr order = orderOfRace();
    return order && order->State != 0;
}
