/*
 * Queues the yard's popups and keeps account of the rewards behind them. A new level or an absence
 * is written to the key store before its popup is queued, `queueWhatIsOwed` rebuilds the queue
 * from those notes at the next start, and `noteLevelPaid` and `noteAbsenceSettled` strike off what
 * has been paid. It also saves the cars standing in the ports.
 */
#include "core/selling/sell_yard.h"
#include "core/activities/trophy.h"
#include "core/analytics.h"
#include "core/cars/car_save_data.h"
#include "core/clock_ahead.h"
#include "core/events.h"
#include "core/market/market_visit.h"
#include "core/messages/messages.h"
#include "core/popularity.h"
#include "core/rewards/rewards.h"
#include "core/tables/order_tables.h"
#include "core/tutorial_steps.h"
#include "engine/data/text.h"
#include <algorithm>

namespace {
constexpr int urgent = 100;  // order in the queue
constexpr int64_t shortestAbsence = 5 * minutes;
constexpr const char *offlinePopup = "_Popup/GameOfflinePopup", *dailyNote = "DailyPop";

const Saved<std::string> owedLevels{"OwedLevelRewards"};  // each followed by a comma
const Saved<int> owedAbsence{"OwedOfflineSeconds"};
const Saved<DateTime> paidUntil{"OfflinePaidUntil"};

/// A clock that is set on, back and on again is paid for its hours once. One that was far ahead by mistake costs a day.
DateTime unpaidSince(DateTime left, DateTime now) {
    if (paidUntil.get() > now + days) paidUntil = now + days;
    // Left at 10:00 and already paid until 12:00, a player back at 13:00 is owed one hour.
    return std::max(left, paidUntil.get());
}

void queueLevel(int level) {
    ZubPopQue popup("_Popup/GameCurLevelUpgradePopup", urgent);
    popup.Info = std::to_string(level);
    SellYard::AddPop(popup);
}

bool isQueued(std::string ZubPopQue::* field, const std::string& value) {
    return std::ranges::count(SellYard::m_PopQue, value, field) > 0;
}
}

void SellYard::SetSellCarDate(const std::string& key, CarPtr carData) {
    // A null car empties the port, as `CarSellPort::Car` then reads null. The whole car record is
    // saved at once, so related changes to it belong before this call.
    GameData::SaveData->AllSellCarDic[key] = std::move(carData);
    GameData::SaveCarRecord();
}

void SellYard::SendEventForSellCar(int index, int state) {
    Analytics::SendEvent("pelquin_game_sell",
                         {{"slotid", std::to_string(index)}, {"gameresult", std::to_string(state)}});
}

void SellYard::AddPop(ZubPopQue pPop) { m_PopQue.push_back(std::move(pPop)); }

void SellYard::reopenList(AfterLook list, const CarPtr& seen) {
    if (list == AfterLook::noList) return;
    bool kings = list == AfterLook::kingCars;
    ZubPopQue popup(kings ? "_Popup/GameCarKingListPopup" : "_Popup/GameCarBarnListAllPopup", 100);
    if (seen)
        popup.Info = kings ? formatText("{0}_{1}", seen->Type, seen->TrumpIndex) : std::to_string(seen->BuyCarNum);
    AddPop(popup);
}

void SellYard::CurGamePopup() {
    int level = Popularity::CarPopularityLevel();
    if (CurLevel >= level) return;
    // Raised before anything is queued, so that a further call at the same level returns early.
    CurLevel = level;
    // With "3," stored, level 4 makes it "3,4,".
    owedLevels = formatText("{0}{1},", owedLevels.get(), level);
    queueLevel(level);
    ZubEvents::MessageLevelUpgradeAc();
    Analytics::SendEventByDic("Levelup", {{"Level", std::to_string(level)}});
    Messages::bringStories(Cue::level, std::to_string(level));
}

void SellYard::OfflineReward() {
    DateTime left = GameData::OfflineTime, now = GameData::NowTime();
    if (left == DateTime{} || GameData::CurFtueStep <= TutorialStep::refit) return;
    // Negative when the clock was set back behind the paid time, and then nothing is owed.
    if (int64_t away = now - unpaidSince(left, now); away >= shortestAbsence) {
        paidUntil = now;
        owedAbsence = truncateToInt(double(owedAbsence + away));
        if (isQueued(&ZubPopQue::Prefab, offlinePopup)) {
            // A popup still waiting in the queue is made to cover the new absence too, instead of
            // a second one being added.
            Rewards::tSpane += away;
        } else {
            Rewards::tSpane = away;
            AddPop({offlinePopup, urgent});
        }
    }
    // Moved on even when the absence was too short, so that short absences do not add up to a
    // reward.
    GameData::OfflineTime = now;
}

void SellYard::CheckMixRewardPop() {
    bool claimedToday = wasToday(GameData::ComLoginTime);
    if (m_DailyPopShowed || CurLevel < 2 || claimedToday || isQueued(&ZubPopQue::Info, dailyNote)) return;
    ZubPopQue popup("_Popup/GameMixRewardPopup", 0);
    // This text is also the mark by which `isQueued` finds the entry above.
    popup.Info = dailyNote;
    AddPop(popup);
    m_DailyPopShowed = true;
}

void SellYard::queueWhatIsOwed() {
    // Pieces that are not numbers, such as an empty one after the last comma, are passed over. A
    // level that the sheet lacks gets no popup but stays noted.
    for (const std::string& entry : splitText(owedLevels.get(), ','))
        if (auto level = parseInt(entry); level && GameData::AllPopularityLvDic.find(*level)) queueLevel(*level);
    if (MarketVisit::unsettledWreck > 0) AddPop({"_Popup/GameGotoRepairPopup", urgent});
    if (TrophyEvent::isDue()) AddPop({"GameModelWorker2022RewardPopup", urgent});
    if (owedAbsence <= 0) return;
    Rewards::tSpane = owedAbsence;
    AddPop({offlinePopup, urgent});
}

void SellYard::noteLevelPaid(int level) {
    // The added comma in front lets whole entries match: paying 3 from "3,13," searches ",3,13,"
    // for ",3," and leaves "13,", with the 13 untouched.
    owedLevels = replaceText("," + owedLevels.get(), formatText(",{0},", level), ",").substr(1);
}

void SellYard::noteAbsenceSettled(int64_t secondsAway) {
    // Takes off only the time that was paid, so an absence added meanwhile stays owed: 900 less
    // 600 leaves 300.
    owedAbsence = truncateToInt(double(std::max<int64_t>(owedAbsence - secondsAway, 0)));
}
