/*
 * Compares the game's state with that of the frame before and throws when a change is not
 * explained by a report of money or a granted reward. A launch installs the listeners and, from
 * the second one on, must find what the last one ended with. The listeners gather entries between
 * frames; each frame checks Gold, stands, cars and customers against them, then empties the list.
 * Parts, cards and coins are compared less often, over the whole time since the last count.
 */
#include "support/auditor.h"
#include "core/activities/winter.h"
#include "core/cars/car_stock.h"
#include "core/cars/king_cars.h"
#include "core/garage/showroom.h"
#include "core/market/market_levels.h"
#include "core/market/market_visit.h"
#include "core/messages/messages.h"
#include "core/messages/order_debt.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "core/tables/race_tables.h"
#include "core/tasks/tasks.h"
#include "core/zub_keys.h"
#include "engine/script/script.h"
#include "framework/game/game_manager.h"
#include "market/levels/departure.h"
#include "market/rules/purchase.h"
#include <cmath>

namespace {
// These must equal the reasons that the game reports, letter for letter. A reason worded
// differently would not be found, and its trade would look unpaid.
const std::string sale = "卖车收益", purchase = "购买车辆", deposit = "收车定金", scrap = "车辆报废",
                  refund = "挽回损失";
const std::string orderReward = "订单完成收益", levelReward = "等级奖励", showIncome = "展厅收益", blend = "王牌车合成";

template<class... Values> void require(bool holds, const char* otherwise, const Values&... values) {
    if (!holds) throw ScriptFailure("the books: " + formatText(otherwise, values...));
}

/// Some sums have fractions, and some are rounded on their way.
bool isAbout(double amount, double expected) { return std::abs(amount - expected) <= 0.51; }

// A part that comes and goes between two counts is judged by its net change only.
constexpr int framesBetweenStocktakings = 20;

int numberOf(const std::map<std::string, int>& goods, const std::string& name) {
    auto found = goods.find(name);
    return found == goods.end() ? 0 : found->second;
}

bool isCard(const std::string& kind) {
    return kind == ZubKeys::CardRepairKey || kind == ZubKeys::CardBrokenKey || kind == ZubKeys::Card5StarCarKey;
}

// Things of which there are none are left out, and numberOf reads a missing name as 0. The names
// must be those under which the listener in checkLaunch enters rewards, or a granted card would
// seem to come from nowhere.
std::map<std::string, int> countGoods() {
    std::map<std::string, int> goods;
    auto enter = [&](const std::string& name, int count) {
        if (count > 0) goods[name] = count;
    };
    for (auto& [id, part] : GameData::PartDataAllDic) enter(id, GameData::GetPartAmount(id));
    for (auto kind : {ZubKeys::CardRepairKey, ZubKeys::CardBrokenKey}) enter(kind, int(ZubKeys::GetCurrency(kind)));
    for (auto& [type, level] : GameData::CurCarTypeGldDic)
        enter(ZubKeys::Card5StarCarKey + type, int(ZubKeys::GetCurrency(ZubKeys::Card5StarCarKey, type)));
    return goods;
}

int boxesOpened() { return Tasks::GetAchievementNum(GameAchievementType::OpenBoxCount); }

// Each thing is entered as the words that a failure prints. Stars are entered one by one, so a
// race that falls from 3 stars to 2 is reported as having lost its star 3.
std::set<std::string> countWhatStays() {
    std::set<std::string> won;
    for (auto& [type, level] : GameData::CurCarTypeGldDic)
        if (MarketLevels::IsUnLock(level.LockOrder)) won.insert("the market of " + type);
    for (auto& [type, kings] : GameData::AllCarKingGldDic)
        for (const CarKingGld& king : kings)
            if (KingCars::isObtained(king)) won.insert("the king car " + king.Key());
    for (auto& [id, level] : GameData::AllRaceLevelDic) {
        if (id < GameData::GetLevelId()) won.insert(formatText("race {0}", id));
        for (int star = 1; star <= GameData::GetLevelStar(id); ++star)
            won.insert(formatText("star {0} of race {1}", star, id));
    }
    return won;
}

int repairsDone(const CarData& car) {
    return int(std::ranges::count_if(car.AllOpeList, [](auto& operation) { return operation->IsFinished; }));
}

int partsPaid(const CarData& car) {
    auto isPaid = [&car](auto& fitted) { return car.hasPaidPart(fitted.first); };
    return int(std::ranges::count_if(car.CurPartDic, isPaid) + std::ssize(car.SpareParts));
}

void enter(Holdings& holdings, const MessageItem& order) {
    // The car of an order is read only past this point, so orders of other types never have theirs
    // touched.
    if (order.Type != PhoneMessageType::Repair && order.Type != PhoneMessageType::Refit) return;
    Holdings::Customers& customers = holdings.customers[order.DialogGroup];
    customers.orders += 1;
    customers.work += repairsDone(*order.SelfCar) + partsPaid(*order.SelfCar);
}

void enter(Holdings& holdings, const CarData& car, int port) {
    Holdings::Car entry{car.Type,
                        port,
                        GameData::CarReallyPrice(car),
                        int(car.configuration().SellRVAddPrice),
                        repairsDone(car),
                        car.GetChanel == CarStock::reward || car.GetPrice == 0};  // a gift may take a free slot
    // The map takes a number once, so a car that is both owned and in a port, or in two ports,
    // fails here.
    require(holdings.cars.emplace(car.BuyCarNum, entry).second, "car {0} is in two places", car.BuyCarNum);
}
}

Holdings Holdings::now() {
    Holdings holdings{.gold = ZubKeys::GetCurrency(ZubKeys::GoldKey),
                      .coins = ZubKeys::GetCurrency(ZubKeys::GemKey),
                      .owed = OrderDebt::owed().valueOr(ZubKeys::GoldKey),
                      .stake = MarketVisit::deposit,
                      .onStands = Showroom::Earnings(),
                      .wreck = MarketVisit::unsettledWreck,
                      .orders = GameData::MixOrderFinishNum,
                      .cars = {},
                      .customers = {}};
    for (auto& stand : Showroom::AllCarRefitPortDic())
        if (CarPtr car = stand.Car()) holdings.step += Showroom::stepOf(*car) * Showroom::boostOf(*car);
    for (auto& order : GameData::MessageItemList) enter(holdings, *order);
    // A chat of the winter event is entered on its own, besides the list of messages. After a
    // launch checkLaunch reads these orders from the event's saved messages.
    if (const MessagePtr& order = Messages::CurMessage; order && WinterEvent::isOwnChat(order->DialogGroup))
        enter(holdings, *order);
    std::set<std::pair<std::string, int>> kings;
    for (auto& [number, car] : GameData::SaveData->AllCarDic) {
        enter(holdings, *car, -1);
        // The pair is entered only for king cars, so ordinary cars of the same type may be owned
        // more than once.
        require(!car->isKingCar() || kings.emplace(car->Type, car->TrumpIndex).second, "there are two kings {0} {1}",
                car->Type, car->TrumpIndex);
    }
    for (auto& port : SellYard::AllCarSellPortDic()) {
        int state = port.State;
        require(bool(port.Car()) == (state > CarSellPort::open), "port {0} belies its state {1}", port.Index, state);
        if (port.Car()) enter(holdings, *port.Car(), port.Index);
    }
    return holdings;
}

void Auditor::checkLaunch() {
    Money::reported.set(this, [this](const Money::Entry& entry) { entries.push_back(entry); });
    Rewards::granted.set(this, [this](const RewardData& line, const GrantOptions& options) {
        bool isMoney = line.AssetType == ZubKeys::GoldKey || line.AssetType == ZubKeys::GemKey;
        int amount = line.AssetAmount * options.rate;
        // Grants with a label are not entered here. The books add up only if Money reports those
        // itself.
        if (isMoney && options.label.empty()) entries.push_back({line.AssetType, "a reward", double(amount)});
        if (isCard(line.AssetType)) rewards[line.AssetType + line.AssetId] += amount;
        if (line.AssetType == ZubKeys::RefitKey) rewards[line.AssetId] += amount;
    });
    Holdings now = Holdings::now();
    if (std::exchange(launchedBefore, true)) {
        // A launch settles a running chat and gives back the deposit of a visit that was cut off.
        // With 20 Gold, -50 owed and a deposit of 200, max(20 - 50, 0) + 200 = 200 is due: the
        // debt stops at zero and does not eat into the deposit.
        double due = std::max(last.gold + last.owed, 0.0) + last.stake;
        require(isAbout(now.gold, due), "the launch finds {0} Gold in place of {1}", now.gold, due);
        require(now.cars == last.cars, "the launch finds {0} cars, other than the {1} that there were", now.cars.size(),
                last.cars.size());
        require(isAbout(now.onStands, last.onStands), "the launch finds {0} Gold on the stands in place of {1}",
                now.onStands, last.onStands);
        require(now.wreck == last.wreck, "the launch has forgotten a wreck");
        // A copy, so that the event's saved orders serve this comparison only and do not get into
        // the state that the next frame is compared with.
        Holdings withEvent = now;
        if (std::ranges::any_of(last.customers, [](auto& entry) { return WinterEvent::isOwnChat(entry.first); }))
            for (auto& order : WinterEvent::readMessages()) enter(withEvent, *order);
        checkWork(withEvent, false);
        require(isAbout(now.coins, last.coins), "the launch finds {0} coins in place of {1}", now.coins, last.coins);
        for (auto& [name, count] : goods) {
            int found = numberOf(countGoods(), name);
            // A visit that was cut off may also give back one five-star card, hence one more than
            // was counted.
            bool returned = last.stake > 0 && name.starts_with(ZubKeys::Card5StarCarKey) && found == count + 1;
            require(found == count || returned, "the launch finds {0} of {1} in place of {2}", found, name, count);
        }
        auto stays = countWhatStays();
        for (auto& thing : wonForGood) require(stays.contains(thing), "the launch has forgotten {0}", thing);
    }
    entries.clear();
    // Must come before the stocktaking, which takes its coins from here.
    last = now;
    takeStock();
}

/// What is done for a customer stays done until his order goes.
void Auditor::checkWork(const Holdings& now, bool ordersMayGo) const {
    for (auto& [chat, before] : last.customers) {
        auto found = now.customers.find(chat);
        Holdings::Customers left = found == now.customers.end() ? Holdings::Customers() : found->second;
        // Work may shrink only together with the number of orders. From 2 orders with 5 pieces of
        // work to 1 with 2 is fine; 2 orders with 4 is a loss. A chat that is gone counts as no
        // orders and no work.
        require(left.work >= before.work || (ordersMayGo && left.orders < before.orders),
                "of {0} repairs and parts for the customers of {1}, {2} are left", before.work, chat, left.work);
    }
}

void Auditor::takeStock() {
    coinEntries.clear();
    rewards.clear();
    goods = countGoods();
    boxes = boxesOpened();
    coins = last.coins;
}

void Auditor::noteEnd() {
    if (!launchedBefore) return;
    // The last count may be some frames old. Without a new one the next launch would be compared
    // with goods that have since been used or won.
    takeStock();
    wonForGood = countWhatStays();
}

void Auditor::checkFrame() {
    Holdings now = Holdings::now();
    checkGold(now);
    checkShowroom(now);
    checkCarsGone(now);
    checkCarsCome(now);
    checkWork(now, true);
    // The checks above read the entries, so they are emptied only now. The list is already empty
    // while booked is raised, so a report made by a listener would belong to the next frame.
    for (auto& entry : std::exchange(entries, {})) {
        if (entry.currency == ZubKeys::GoldKey) ++reasons[entry.reason];
        if (entry.currency == ZubKeys::GemKey) coinEntries.push_back(entry);
        booked(entry);
    }
    checkRewards(now);
    // checkGoods compares with the coins in here, so it has to follow.
    last = now;
    if (++frames % framesBetweenStocktakings == 0) checkGoods();
}

void Auditor::checkGold(const Holdings& now) {
    double due = last.gold;
    std::string journal;
    for (auto& entry : entries) {
        if (entry.currency != ZubKeys::GoldKey) continue;
        // Zero is the floor after each entry, not just at the end: 50 with -80 and then +30 gives
        // 30, where the plain sum would give 0.
        due = std::max(due + entry.change, 0.0);
        journal += formatText(" {0} {1}", entry.reason, entry.change);
    }
    // A debt may be settled without a report, but only in full and when nothing is owed any more.
    bool settlesDebt = now.owed == 0 && isAbout(now.gold, due + last.owed);
    bool givesStakeBack = last.stake > 0 && isAbout(now.gold, due + last.stake);
    if (givesStakeBack) due += last.stake;
    require(isAbout(now.gold, due) || settlesDebt, "Gold went from {0} to {1}, with these reports:{2}", last.gold,
            now.gold, journal);

    bool atHome = GameManager::sceneStands(SceneId::CarsSell) && !GameManager::InLoading;
    // Counts only while the player stands in the yard with a deposit paid; a change of scene or
    // the end of the deposit sets it back to 0.
    secondsOfIdleStake = atHome && now.stake > 0 ? secondsOfIdleStake + World::frameLength : 0;
    require(secondsOfIdleStake < Departure::time + 1, "a deposit of {0} stands, and nobody has left for the market",
            now.stake);
    for (double paid : reported(deposit)) {
        require(last.stake == 0 || givesStakeBack, "a deposit of {0} is taken, and the last one of {1} is lost", -paid,
                last.stake);
        ++deposits;
    }
    size_t settlements = reported(scrap).size() + reported(refund).size();
    // The right side counts as 1 or 0: just one payment in the frame in which a wreck is settled,
    // and none in any other.
    require(settlements == (last.wreck > 0 && now.wreck != last.wreck), "a wreck is paid for {0} times", settlements);
}

/// A part that is gone was fitted or melted, and a card was used. Only melting and the boxes' price are not reported.
void Auditor::checkGoods() {
    auto now = countGoods();
    std::set<std::string> names;
    const std::map<std::string, int>* lists[] = {&goods, &now, &rewards};
    for (auto list : lists)
        for (auto& [name, count] : *list) names.insert(name);
    int melted = 0;
    for (const std::string& name : names) {
        // What was there plus what was granted, less what is left: 3 + 2 - 4 means that 1 was
        // used. Below zero, something came without a grant.
        int used = numberOf(goods, name) + numberOf(rewards, name) - numberOf(now, name);
        require(used >= 0, "{0} of {1} have come without a reward", -used, name);
        auto part = GameData::PartDataAllDic.find(name);
        if (!part) require(used <= 1, "{0} cards {1} are used at once", used, name);
        else melted += used * (*part)->SplitNum;
    }
    double due = coins;
    for (auto& entry : coinEntries) due = std::max(due + entry.change, 0.0);
    if (double unreported = last.coins - due; !isAbout(unreported, 0)) {
        // Coins may go without a report only if a box was opened since the last count. Unreported
        // gains must match the melted parts, such as 10 coins for 2 parts with a SplitNum of 5.
        bool opened = unreported < 0 && boxesOpened() > boxes;
        require(opened || isAbout(unreported, melted), "{0} coins have come without a report", unreported);
        booked({ZubKeys::GemKey, opened ? "boxes of parts" : "melted parts", unreported});
    }
    takeStock();
}

/// The stands gain a step at a time, and lose only what is paid out: once, or twice for a video.
void Auditor::checkShowroom(const Holdings& now) const {
    std::vector<double> paid = reported(showIncome);
    // At most one payout in a frame, of the sum held in the frame before or of twice that.
    for (double sum : paid)
        require(paid.size() == 1 && (isAbout(sum, last.onStands) || isAbout(sum, 2 * last.onStands)),
                "{0} Gold is collected from stands that held {1}", sum, last.onStands);
    double kept = paid.empty() ? last.onStands : 0;
    double most = std::max(last.step, now.step);  // a car may go in the frame in which it has earned
    // With 500 held and a step of 12 the stands may show 500 to 513, or 0 to 13 after a payout.
    require(now.onStands >= kept && now.onStands <= kept + most + 1, "the stands went from {0} to {1} Gold", kept,
            now.onStands);
}

void Auditor::checkCarsGone(const Holdings& now) {
    std::vector<double> earnings = reported(sale);
    for (auto& [number, car] : last.cars) {
        if (now.cars.contains(number)) continue;
        if (car.port < 0) {
            // A car outside the ports may go only in a frame in which an order is finished or a
            // blend is reported.
            require(now.orders > last.orders || !reported(blend).empty(), "car {0} of type {1} has vanished", number,
                    car.type);
            continue;
        }
        auto price = std::ranges::find_if(earnings, [&](double earned) {
            // With a worth of 1000 and a rush bonus of 200, a payment from 1000 to 1221 fits.
            return earned >= car.worth && earned <= car.worth + 1.1 * car.rushBonus + 1;
        });
        require(price != earnings.end(), "car {0} has left its port without bringing {1}", number, car.worth);
        // Each payment serves one car, so two cars gone in one frame need two. What is left after
        // the loop was paid for no car.
        earnings.erase(price);
        ++sold;
    }
    require(earnings.empty(), "a sale is paid without a car");
}

void Auditor::checkCarsCome(const Holdings& now) {
    // A new wreck was paid for but brings no car, so it counts as one purchase from the start.
    int goods = now.wreck != last.wreck && now.wreck > 0;
    for (auto& [number, car] : now.cars) {
        if (last.cars.contains(number)) continue;
        // The set is kept over launches, so a number that has come once cannot come again as a new
        // car.
        require(numbersUsed.insert(number).second, "car {0} has come back", number);
        // Gifts are not paid for, and a car that comes in the frame of a finished order is not
        // taken for a bought one either.
        goods += !car.isGift && now.orders == last.orders;
    }
    int purchases = int(reported(purchase).size());
    require(goods == purchases, "{0} cars have come for {1} payments", goods, purchases);
    require(purchases == 0 || now.stake == 0, "the deposit of a bought car would be given back");
    bought += purchases;
}

/// A video may double a level's reward, which is then reported twice.
void Auditor::checkRewards(const Holdings& now) const {
    auto times = [this](const std::string& reason) { return reasons.contains(reason) ? reasons.at(reason) : 0; };
    require(times(orderReward) <= now.orders, "more orders are paid than finished");
    // Nothing is paid for the first level: at level 3 two rewards are due, so with videos up to 4
    // reports.
    require(times(levelReward) <= 2 * (SellYard::CurLevel - 1), "more levels are paid than reached");
}

// One item for each report in this frame, not their sum, so callers can count trades. It finds
// nothing once checkFrame has emptied the entries.
std::vector<double> Auditor::reported(const std::string& reason) const {
    std::vector<double> changes;
    for (auto& entry : entries)
        if (entry.reason == reason && entry.currency == ZubKeys::GoldKey) changes.push_back(entry.change);
    return changes;
}
