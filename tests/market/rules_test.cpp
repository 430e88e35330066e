/*
 * Checks which cars the market offers and what the player is billed for them, by running the rules
 * on the global tables of GameData, Market, Messages and Tasks. A test builds a LoadedGame before
 * it overwrites the few globals that its rule reads, such as the lesson step, the level, the
 * current message or the discount order. Offers are drawn at random, so their tests repeat visits
 * and check counts, bounds or shares. The purchase tests use a car of fixed price instead, whose
 * sums can be worked out by hand.
 */
#include "core/cars/car_stock.h"
#include "core/garage/barn.h"
#include "core/market/market.h"
#include "core/messages/messages.h"
#include "core/popularity.h"
#include "core/tasks/tasks.h"
#include "market/rules/offers.h"
#include "market/rules/purchase.h"
#include "support/loaded_game.h"
#include <algorithm>
#include <gtest/gtest.h>
#include <set>

namespace {
constexpr int freePlay = 100000;

int count(const Offers::Cars& cars, bool (*fits)(const CarData&)) {
    return int(std::ranges::count_if(cars, [fits](const CarPtr& car) { return fits(*car); }));
}
bool isWreck(const CarData& car) { return car.IsBroken; }
bool isSoundWithFiveStars(const CarData& car) { return !car.IsBroken && car.Stars() == 5; }

void sendByCustomer(PhoneMessageType type, const std::string& group = "") {
    Messages::CurMessage = std::make_shared<MessageItem>();
    Messages::CurMessage->Type = type;
    Messages::CurMessage->DialogGroup = group;
}

/// Of the first level, whose price is 10000. Three of its repairs count, each at `repairPrice`.
CarPtr offerFor10000(bool inspected, float repairPrice = 500) {
    CarPtr car = CarStock::Make("1001000");
    car->CarStar = Market::GetRandomCarStar(3, -1, -1);
    car->BuyPrice = 10000;
    car->IsECD = inspected;
    // The repair prices go into a global table under this car's own level, so the LoadedGame must
    // exist before the offer is made. At 500 each, the three that count come to 1500, though four
    // are listed.
    for (OpeType type : {OpeType::Bubble, OpeType::Ignition, OpeType::Rust, OpeType::Scratch}) {
        car->AllOpeList.push_back(OpeData::Make(type));
        GameData::AllCarPreparingTypeGLDDic[int(type)].CarLevelPirceDic[car->configuration().Level] = repairPrice;
    }
    return car;
}

void startDiscountOrder(float factor, int cars) {
    CarSale& order = Tasks::CarSaleTask;
    order.State = 1;
    order.CarType = "1001000";
    order.discount = factor;
    order.BuyCarCount = cars;
    order.NowBuyCount = 0;
}
}

TEST(MarketOffers, WrecksFollowTheRateAndTheCardAlwaysFindsASoundCar) {
    struct Case {
        int brokenRate;
        bool customer;
        int wrecks;
    };
    // A rate of 0 still leaves one wreck among the cars and a rate of 100 makes two, while an
    // order to find a car rules them out even at 100.
    for (Case each : {Case{0, false, 1}, {100, false, 2}, {100, true, 0}}) {
        LoadedGame game;
        GameData::CurFtueStep = 80000;  // no five stars are drawn yet
        GameData::AllPopularityLvDic[1].BrokenRate = each.brokenRate;
        if (each.customer) sendByCustomer(PhoneMessageType::FindCar);
        for (int visit = 0; visit < 40; ++visit) {
            bool card = visit % 2 == 0;
            // The test never takes the card back. That the odd visits show no sound car with five
            // stars proves that the visit before has used it up.
            if (card) Market::UsedFiveStarCard = true;
            Offers::Cars cars = Offers::forVisit();
            EXPECT_EQ(count(cars, isWreck), each.wrecks);
            EXPECT_EQ(count(cars, isSoundWithFiveStars), card ? 1 : 0);
        }
    }
}

TEST(MarketOffers, PricesAreWholePercentsWithinAFifthOfTheLevels) {
    LoadedGame game;
    LoadedGame::setMarketPrice("1001000", 10000);
    GameData::CurFtueStep = freePlay;
    std::set<int> prices;
    for (int visit = 0; visit < 200; ++visit)
        for (const CarPtr& car : Offers::forVisit()) prices.insert(car->BuyPrice);
    // One percent of 10000 is 100, so 8000 to 12000 in steps of 100 makes 41 prices. A price off
    // these steps would make the set larger.
    EXPECT_EQ(prices.size(), 41u);
    EXPECT_EQ(*prices.begin(), 8000);
    EXPECT_EQ(*prices.rbegin(), 12000);
}

TEST(MarketOffers, TheThreeCarsOfAVisitShareNeitherColourNorRepairs) {
    LoadedGame game;
    GameData::CurFtueStep = freePlay;
    for (const char* type : {"1001000", "1003000", "1043000", "1033000"})
        for (int visit = 0; visit < 20; ++visit) {
            Market::CurLevel = type;
            std::set<int> colours;
            std::set<std::string> repairs;
            for (const CarPtr& car : visit % 2 ? Offers::forVisit() : Offers::rerolled()) {
                std::string list;
                for (const OpePtr& repair : car->AllOpeList) list += nameOf(repair->Type) + " ";
                colours.insert(car->ColorIndex);
                repairs.insert(list);
            }
            EXPECT_EQ(colours.size(), 3u) << type;
            EXPECT_EQ(repairs.size(), 3u) << type;
        }
}

TEST(MarketOffers, KingCarsAndSledsAreNeverWrecksAndLeaveTheCardForLater) {
    LoadedGame game;
    GameData::CurFtueStep = freePlay;
    Market::UsedFiveStarCard = true;
    Market::CurLevel = "1034000";
    // The card is set during these visits too and must outlast them, which the last line of the
    // test checks for both halves.
    for (int visit = 0; visit < 30; ++visit)
        for (const CarPtr& car : Offers::forVisit())
            EXPECT_TRUE(!car->IsBroken && car->Stars() >= 2 && car->Stars() <= 4);

    Market::CurLevel = "1001000";
    Market::TrumpIndex = 100;
    Offers::Cars cars = Offers::forVisit();
    EXPECT_EQ(count(cars, [](const CarData& car) { return car.TrumpIndex == 100 && car.Stars() == 5; }), 1);
    EXPECT_EQ(count(cars, isWreck), 0);
    EXPECT_TRUE(Market::UsedFiveStarCard);
}

TEST(MarketOffers, TheThirdLessonBeginsAtItsLevelButNotForACustomer) {
    LoadedGame game;
    GameData::CurFtueStep = 85000;
    Market::CurLevel = "1012000";
    sendByCustomer(PhoneMessageType::FindCar);
    Offers::forVisit();
    EXPECT_EQ(GameData::CurFtueStep, 85000);

    Messages::CurMessage = nullptr;
    EXPECT_EQ(count(Offers::forVisit(), isSoundWithFiveStars), 3);
    EXPECT_EQ(GameData::CurFtueStep, 86000);
}

TEST(MarketOffers, ARerollHasAThreeAtMostOneFiveAndPoorerOddsFromTheEighthLevel) {
    LoadedGame game;
    for (auto [index, shareOfFives] : {std::pair{7, 0.75}, {8, 0.5}}) {
        Market::CurLevel = GameData::AllCurGLDOder.at(index).CarTypeID;
        int fives = 0, draws = 2000;
        for (int draw = 0; draw < draws; ++draw) {
            // ChangeStarWeight is a single draw and gives the share, while ChangeCarStar gives a
            // whole list. Over 2000 draws the share has a standard deviation of about 0.011, so
            // 0.04 allows for more than three of them.
            fives += Offers::ChangeStarWeight() == 5;
            std::vector<int> stars = Offers::ChangeCarStar();
            ASSERT_EQ(std::ranges::min(stars), 3);
            ASSERT_LE(std::ranges::count(stars, 5), 1);
        }
        EXPECT_NEAR(double(fives) / draws, shareOfFives, 0.04);
    }
}

TEST(MarketPurchase, Bills) {
    struct Case {
        const char* name;
        bool inspected;
        float repairPrice;
        void (*prepare)();
        Purchase::Bill bill;
    };
    // The last number of a bill is 10000, less 1500 of repairs if inspected, times the discount.
    // The middle one is lower by the deposit of 1000, if one was paid: 8500 and 7500 for the
    // inspected car. At 505 a repair, 8485 times 0.7 is 5939.5, where the last number drops the
    // half and the middle one keeps it as 4939.5.
    const Case cases[] = {
        {"unseen", false, 500, [] {}, {9000, 9000, 10000}},
        {"inspected", true, 500, [] {}, {6000, 7500, 8500}},
        {"discount order", false, 500, [] { startDiscountOrder(0.8f, 2); }, {7000, 7000, 8000}},
        {"a discount that leaves half a dollar", true, 505, [] { startDiscountOrder(0.7f, 2); }, {4200, 4939.5f, 5939}},
        {"fulfilled discount order", false, 500, [] { startDiscountOrder(0.8f, 0); }, {9000, 9000, 10000}},
        {"by a short cut", false, 500, [] { Market::withoutDeposit = true; }, {10000, 10000, 10000}},
        {"no deposit was paid",
         false,
         500,
         [] { sendByCustomer(PhoneMessageType::FindCar, "R_Car_sell"); },
         {7200, 8000, 8000}},
        {"best bargain, before a discount order",
         true,
         500,
         [] {
             // Half of 8500 is 4250, whereas the discount order would give 5950. The bargain takes
             // the place of the discount, and the two are not multiplied.
             startDiscountOrder(0.7f, 2);
             sendByCustomer(PhoneMessageType::BuyCar, "R_Car_sell");
             Messages::TotalScore = 2;
         },
         {3000, 3250, 4250}},
        {"dear repairs never pay the player", true, 3200, [] {}, {0, 0, 400}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        LoadedGame game;
        LoadedGame::setMarketPrice("1001000", 10000);
        each.prepare();
        CarPtr car = offerFor10000(each.inspected, each.repairPrice);
        Purchase::Bill bill = Purchase::billFor(*car);
        if (each.inspected) EXPECT_EQ(Purchase::priceInspected(*car), float(bill.price)) << "not what the report said";
        // With dear repairs 10000 less 9600 leaves 400, and taking off the deposit would give
        // -600, for which the bill must show 0.
        EXPECT_FLOAT_EQ(bill.needed, each.bill.needed);
        EXPECT_FLOAT_EQ(bill.pay, each.bill.pay);
        EXPECT_EQ(bill.price, each.bill.price);
    }
}

TEST(MarketPurchase, ADiscountOrderCountsOnlyAsManyCarsAsItAskedFor) {
    LoadedGame game;
    GameData::CurFtueStep = freePlay;
    startDiscountOrder(0.7f, 1);
    // The order asks for one car, so the second purchase must leave NowBuyCount at 1, yet both
    // cars go to the player.
    for (int bought = 0; bought < 2; ++bought) Purchase::keep(offerFor10000(false));
    EXPECT_EQ(Tasks::CarSaleTask.NowBuyCount, 1);
    EXPECT_EQ(GameData::SaveData->AllCarDic.size(), 2u);
    for (auto& [number, car] : GameData::SaveData->AllCarDic) EXPECT_TRUE(car->InRepair);
}

TEST(MarketPurchase, ACarForWhichTheShopHasLeftNoPlaceIsAGuest) {
    LoadedGame game;
    GameData::CurFtueStep = freePlay;
    while (!Barn::IsBarnFull()) game.ownCar();
    CarPtr car = offerFor10000(false);
    // A full barn does not stop the purchase, but the car is then marked as one for an order.
    Purchase::keep(car);
    EXPECT_EQ(car->GetChanel, CarStock::forOrder) << "the garage would not show it";
}
