/*
 * Counts what the player does and turns the counts into claimable rows. A reported deed raises a
 * stored counter, may move one row from running to claimable, and then fires countedAc for the
 * screens. Daily counts first pass through the check for a new day, which resets tasks and video
 * quotas and itself counts as a login for the achievements. The discount order is kept here too:
 * SetSaletTask starts it, and hasRunOut tells when it can no longer be completed.
 */
#include "core/tasks/tasks.h"
#include "core/cars/car_save_data.h"
#include "core/clock_ahead.h"
#include "core/message_item.h"
#include "core/popularity.h"
#include "core/store/save_wide.h"
#include "core/tables/market_tables.h"
#include "core/zub_keys.h"
#include <algorithm>
#include <limits>

namespace {
constexpr int taskOfTheLesson = 2;
constexpr int firstLevelWithKingCars = 3;
constexpr float saleDiscount = 0.7f;
constexpr int saleCars = 3;
constexpr int64_t saleLength = 10 * minutes;

const Saved<DateTime> CurDialyTime{"CurDialyTimeStrSaveKey"};
const Saved<bool> kingCarsEnabled{"EnableCarKing"};
SaveWide<bool> lessonStarted;

// Both enums have names such as BuyCarCount, so the prefix is what keeps the daily counter apart
// from the lifetime one.
Saved<int> counterOf(GameTaskType type) { return Saved<int>("DailyTaskKey_" + nameOf(type)); }

Saved<int> counterOf(GameAchievementType type) { return Saved<int>("GameAchievementTypeKey_" + nameOf(type)); }

int earnedEver(const std::string& currency) {
    double total = ZubKeys::GetCurrency(ZubKeys::GetAllEarnCurrencyKey(currency));
    // The total is capped before the cast, since converting a double beyond int's range is
    // undefined. A total of 3,000,000,000 gives 2,147,483,647.
    return int(std::min<double>(total, std::numeric_limits<int>::max()));
}

// Looks at the count as well as the state, because openFirstReached moves just one row a call.
// With two rows that need 3, a count of 3 marks one claimable, yet both are open here.
template<class Row> bool isOpen(const Row& row, int count) {
    int state = row.State();
    return state == Tasks::claimable || (state == Tasks::running && count >= row.NeedCount);
}

/// One row a count, so that rows with the same need come one after the other.
template<class Rows, class Type> void openFirstReached(const Rows& rows, Type type, int count) {
    for (auto& row : rows) {
        if (row.Type != type || row.NeedCount > count || row.State() != Tasks::running) continue;
        row.State() = Tasks::claimable;
        return;
    }
}

void startLessonIfDue() {
    if (lessonStarted || Tasks::lessonShown.isStored()) return;
    for (const GameTaskGLD& task : GameData::AllGameTaskList)
        if (task.Id == taskOfTheLesson && Tasks::isOpenForClaim(task)) lessonStarted = true;
    if (lessonStarted) Tasks::startFtueAc();
}
}

void Tasks::UpdateDailyTaskAc(GameTaskType type) {
    // The new day has to begin before the deed is counted; otherwise the reset would wipe out the
    // day's first deed.
    UpdateDailyTaskTimeAc();
    // Adding 1.0 makes the sum a double, so a counter at int's maximum doesn't overflow in the
    // addition.
    int count = truncateToInt(GetDailyTaskCount(type) + 1.0);
    SetDailyTaskNum(type, count);
    openFirstReached(GameData::AllGameTaskList, type, count);
    countedAc();
}

void Tasks::UpdateAchievementAc(GameAchievementType type) {
    // King cars are counted from the cars owned, which already include the new one, so nothing is
    // added for them.
    SetAchievementNum(type,
                      truncateToInt(GetAchievementNum(type) + (type == GameAchievementType::GetCarKing ? 0.0 : 1.0)));
    // Read again instead of reusing the sum above: for coins, gems and king cars GetAchievementNum
    // ignores the stored counter.
    openFirstReached(GameData::AllGameAchievementGLDList, type, GetAchievementNum(type));
    countedAc();
}

void Tasks::UpdateDailyTaskTimeAc() {
    if (hasBegunToday(CurDialyTime)) return;
    // Stamped before the events below, so a listener that reports a deed finds the day already
    // begun and doesn't reset it again.
    CurDialyTime = GameData::Today();
    for (const GameTaskGLD& task : GameData::AllGameTaskList) task.State() = running;
    // Runs until a value has no name, so the enum must stay contiguous from 0 and each value must
    // be listed in ENUM_NAMES.
    for (int type = 0; !nameOf(GameTaskType(type)).empty(); ++type) SetDailyTaskNum(GameTaskType(type), 0);
    DailyTaskGroupState = running;
    GameData::NowSellRVCount = GameData::AllSellRVCount;
    GameData::NowGetMoneyCount = GameData::AllGetMoneyCount;
    GameData::NowGetDriveOilCount = GameData::AllGetDriveOilCount;
    GameData::NowEcdRVCount = GameData::AllEcdRVCount;
    UpdateAchievementAc(GameAchievementType::LoginRewardCount);
    UpdateTaskStateAc();  // yesterday's tasks can no longer be claimed
}

int Tasks::GetDailyTaskCount(GameTaskType type) { return counterOf(type); }

void Tasks::SetDailyTaskNum(GameTaskType type, int count) {
    counterOf(type) = count;
    // The counter is written first because the lesson's check reads it back. The eased selling
    // task needs 2 cars, which is the first count that passes this test.
    if (type == GameTaskType::SellCarCount && count > 1) startLessonIfDue();
}

int Tasks::GetAchievementNum(GameAchievementType type) {
    switch (type) {
    case GameAchievementType::CollectCoinCount: return earnedEver(ZubKeys::GoldKey);
    case GameAchievementType::CollectGemCount: return earnedEver(ZubKeys::GemKey);
    case GameAchievementType::GetCarKing:
        return int(std::ranges::count_if(GameData::SaveData->AllCarDic,
                                         [](auto& owned) { return owned.second->isKingCar(); }));
    default: return counterOf(type);
    }
}

void Tasks::SetAchievementNum(GameAchievementType type, int count) { counterOf(type) = count; }

bool Tasks::isOpenForClaim(const GameTaskGLD& task) { return isOpen(task, GetDailyTaskCount(task.Type)); }

bool Tasks::isOpenForClaim(const GameAchievementGLD& achievement) {
    return isOpen(achievement, GetAchievementNum(achievement.Type));
}

bool Tasks::hasTaskToClaim() {
    return std::ranges::any_of(GameData::AllGameTaskList, [](auto& row) { return isOpenForClaim(row); });
}

bool Tasks::hasAchievementToClaim() {
    return std::ranges::any_of(GameData::AllGameAchievementGLDList, [](auto& row) { return isOpenForClaim(row); });
}

bool Tasks::EnableCarKing() { return kingCarsEnabled || Popularity::CarPopularityLevel() >= firstLevelWithKingCars; }

// Passing false clears just the flag; from level 3 on, EnableCarKing still returns true.
void Tasks::setEnableCarKing(bool enable) { kingCarsEnabled = enable; }

bool CarSale::hasRunOut() const {
    bool isForSale = GameData::CurCarTypeGldDic.find(CarType);
    if (State == 1) limitWait(Timer, saleLength);
    // A completed order doesn't run out, however late it is. An order for a car that has left the
    // sheets runs out at once, whatever its timer says.
    return State == 1 && !isComplete() && (!isForSale || Timer.get() <= GameData::NowTime());
}

void Tasks::SetSaletTask(const MessageItem& message) {
    CarSaleTask.CarType = message.CarType;
    CarSaleTask.CustomerId = message.CustomerId;
    CarSaleTask.discount = saleDiscount;
    CarSaleTask.BuyCarCount = saleCars;
    // Both counts default to 1, which reads as complete. Starting at 0 of 3 is what makes the
    // discount apply.
    CarSaleTask.NowBuyCount = 0;
    CarSaleTask.Timer = GameData::NowTime() + saleLength;
    CarSaleTask.RewardPrice = message.RewardDic.valueOr(ZubKeys::GoldKey);
    CarSaleTask.RewardExp = message.RewardDic.valueOr(ZubKeys::PopKey);
    // Set last, so that with no earlier order running, appliesTo and hasRunOut take no notice of
    // this one until its fields are filled.
    CarSaleTask.State = 1;
}
