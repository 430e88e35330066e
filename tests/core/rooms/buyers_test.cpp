/*
 * Checks the selling side: the wear and price of a car, the orders buyers bring, the bargain over
 * one order, and quick sales to dealers or for recycling. Orders live in five numbered slots and a
 * CarOrder refers to its slot, so changing one changes the stored order. A Bargain joins such an
 * order with a car, and a successful bid uses up both. Helpers fix the price, the offer or the
 * terms, so that the expected numbers do not hang on what was drawn.
 */
#include "core/cars/car_stock.h"
#include "core/cars/car_types.h"
#include "core/cars/colours.h"
#include "core/cars/wear.h"
#include "core/market/market_levels.h"
#include "core/selling/bargain.h"
#include "core/selling/quick_sales.h"
#include "core/tasks/tasks.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>
#include <set>

namespace {
/// Of one star: its class is all that counts.
CarOrder orderForClassD(int offer) {
    CarOrder order = BuyerOrders::CarOrderLis().at(0);
    order.OrderStarLevel() = 1;
    order.TakeMoney() = offer;
    order.carOrderTERMSTypes() = R"({"CarLevel":"D"})";
    return order;
}

// A fixed price of 10000 makes rates easy to read: an offer of 10000 is then 100 percent.
CarPtr carWorth(int price) {
    CarPtr car = LoadedGame::ownCar();
    car->StaticSellPrice = price;
    return car;
}

/// As good as new, and with all that the order asks for.
CarPtr dreamCarOf(CarOrder order) {
    std::vector<OrderTerm> terms = order.carOrderTERMSTypeIndexList();
    std::vector<std::string> types{terms[0].value};
    // A class stands for several car types, and one of them may meet the other terms where another
    // fails, so each is tried.
    if (terms[0].kind == CarTERMSTyp::CarLevel) types = typesOfClasses(types);
    for (auto& type : types) {
        CarPtr car = LoadedGame::newCar(type, 5);
        for (auto& [id, part] : GameData::PartDataAllDic)
            if (part->isTuningPart() && part->Type != PartType::Color) car->CurPartDic[groupKey(part->Type)] = part;
        // Colour numbers start at 1, so the last valid one equals the size of the list.
        for (car->ColorIndex = 1; car->ColorIndex <= int(GameData::CarColorDic.at(type).size()); ++car->ColorIndex)
            if (std::ranges::all_of(terms, [&](auto& term) { return meets(*car, term); })) return car;
    }
    return nullptr;
}
}

TEST(Wear, ACarWithoutARecordTakesTheRowOfItsStars) {
    LoadedGame game;
    for (int stars = 1; stars <= 5; ++stars) {
        CarPtr car = LoadedGame::newCar("1001000", stars);
        const int percent = GameData::AllCarAttritionList.at(size_t(5 - stars)).attrition;  // the best comes first
        EXPECT_EQ(wearOf(*car).ReallyAttrition, percent);
        EXPECT_EQ(wearOf(*car).mileage, car->CarStar->Km);
        EXPECT_EQ(basePriceOf(*car), GameData::CarReallyPrice(*car));
        EXPECT_EQ(car->GetRentPrice(), int(car->configuration().Price) * percent / 36000);
        // Working out the wear must not leave a record on the car.
        EXPECT_EQ(car->carAttrition, nullptr);
    }
}

TEST(BuyerOrders, EveryOrderCanBeMetInFullAndNoFaceComesTwice) {
    LoadedGame game;
    MarketLevels::setGameUnLockCurLevel(10);
    // Orders are drawn at random, so each of the five slots is replaced forty times to reach rare
    // combinations of terms.
    for (int round = 0; round < 200; ++round) {
        std::set<int> faces;
        for (CarOrder order : BuyerOrders::openOrders()) faces.insert(order.userId());
        ASSERT_EQ(faces.size(), 5u);
        CarOrder order = BuyerOrders::RefrushCarOrder(round % 5);
        CarPtr car = dreamCarOf(order);
        // No car at all means that the drawn terms contradict each other or name a colour the type
        // does not have.
        ASSERT_TRUE(car) << order.carOrderTERMSTypes().get();
        ASSERT_FALSE(isKingOnly(car->Type));
        ASSERT_EQ(Bargain(order, car).carneedLBR, 100) << order.carOrderTERMSTypes().get();
    }
}

TEST(BuyerOrders, ComeBackOneEveryFiveMinutes) {
    LoadedGame game;
    DateTime start = GameData::NowTime();
    for (CarOrder order : BuyerOrders::openOrders()) {
        BuyerOrders::consume(order);
        game.now = game.now + 10;
    }
    // The first sale starts the timer, and the four that follow within the next 40 seconds must
    // not push it back.
    EXPECT_EQ(BuyerOrders::OrderTimer.get() - start, 5 * minutes);
    EXPECT_TRUE(BuyerOrders::refill().empty());
    game.now = start + 17 * minutes;
    // Buyers are due at 5, 10 and 15 minutes, so three return at minute 17 and the next is three
    // minutes away, at minute 20.
    EXPECT_EQ(BuyerOrders::refill().size(), 3u);
    EXPECT_EQ(BuyerOrders::OrderTimer.get() - GameData::NowTime(), 3 * minutes);
    BuyerOrders::bringBuyersSooner();
    EXPECT_EQ(BuyerOrders::refill().size(), 2u);

    BuyerOrders::consume(CarOrder{2});
    game.now = start - days;
    EXPECT_TRUE(BuyerOrders::refill().empty());
    // With the clock a day back the old due time would be more than a day off, so the wait is cut
    // to one usual period.
    EXPECT_EQ(BuyerOrders::OrderTimer.get() - GameData::NowTime(), 5 * minutes);
}

TEST(BuyerOrders, AWishThatTheSheetsHaveLostIsDrawnAgain) {
    LoadedGame game;
    for (int slot : {0, 1, 2}) CarOrder{slot}.OrderStarLevel() = 1;
    CarOrder{0}.CarTypeID() = "9";
    CarOrder{1}.CarTypeID() = "1001000";
    CarOrder{2}.OrderStarLevel() = 9;
    // Slot 0 names an unknown type and slot 2 an unknown star level, so both are drawn again and
    // get an offer. Slot 1 is still valid and keeps its 0, which shows that it was left alone.
    for (CarOrder order : BuyerOrders::openOrders()) EXPECT_EQ(order.TakeMoney() == 0, order.ID == 1);
}

TEST(BuyerOrders, BareSheetsAndDamagedTermsDoNoHarm) {
    LoadedGame game;
    CarPtr car = LoadedGame::newCar();
    for (auto kind : {CarTERMSTyp::Color, CarTERMSTyp::Property, CarTERMSTyp::Score, CarTERMSTyp::Refit})
        EXPECT_FALSE(meets(*car, {kind, ""}));
    GameData::AllCarOrderTERMSDic.at(0).carOrderTERMSTypes.clear();
    GameData::AllCarDealerDic.clear();
    GameData::AllCarMarketGLDDic.at(1).carLevels = {"Z"};
    for (int round = 0; round < 30; ++round) {
        CarOrder order = BuyerOrders::RefrushCarOrder(0);
        // With the class unknown, its name "Z" ends up as the car type and the offer is a fixed
        // 100000.
        EXPECT_EQ(order.TakeMoney() == 100000, order.CarTypeID() == "Z");
    }
    CarOrder{0}.carOrderTERMSTypes() = "{\"Car";
    // Terms that cannot be parsed give a match of 0 and not an error.
    EXPECT_EQ(Bargain(CarOrder{0}, car).carneedLBR, 0);
}

TEST(Bargain, TheChanceFollowsRateAndBids) {
    // The car is worth 10000. The buyer's rate is the offer in percent of that, held between 20
    // and 200: 50000 would be 500 and becomes 200, 100 would be 1 and becomes 20. The asked rate
    // has the same bounds, so 999 gives a price of 20000 and -50 gives 2000. Asking just the
    // buyer's rate with three bids left gives a chance of 90; with one bid left it is 84, and with
    // none it is 0.
    const struct {
        int offer, asked, bids, buyersRate, chance, price;
    } cases[] = {
        {10000, 100, 3, 100, 90, 10000}, {10000, 100, 1, 100, 84, 10000}, {10000, 140, 3, 100, 50, 14000},
        {10000, 50, 2, 100, 97, 5000},   {10000, 999, 3, 100, 6, 20000},  {10000, 200, 0, 100, 0, 20000},
        {50000, 200, 3, 200, 90, 20000}, {100, -50, 3, 20, 90, 2000},
    };
    LoadedGame game;
    CarPtr car = carWorth(10000);
    for (auto& each : cases) {
        Bargain deal(orderForClassD(each.offer), car);
        deal.order.CarBidCount() = each.bids;
        deal.ask(each.asked);
        EXPECT_EQ(deal.BuyerBidRate, each.buyersRate);
        EXPECT_EQ(deal.NowLBR(), each.chance);
        EXPECT_EQ(deal.CarBidPirce(), each.price);
    }
    car->carAttrition = std::make_shared<CarAttrition>();  // worth nothing
    // A value of 0 must not be divided by; the rate goes to its upper limit.
    EXPECT_EQ(Bargain(orderForClassD(10000), car).BuyerBidRate, 200);
}

TEST(Bargain, NeitherACarNorAnOrderSellsTwice) {
    LoadedGame game;
    CarPtr car = carWorth(10000), other = carWorth(10000);
    Bargain deal(orderForClassD(10000), car);
    // Takes chance out of the bid, so that the sale itself can be checked.
    deal.m_MustDeal = true;
    ASSERT_TRUE(deal.bid());
    EXPECT_FALSE(CarStock::owns(*car));
    EXPECT_EQ(Tasks::GetAchievementNum(GameAchievementType::SellCarCount), 1);
    EXPECT_EQ(BuyerOrders::CarBuyerCount, 4);
    // Used order with a new car, then new order with the sold car: either half alone is enough to
    // refuse. The last pair shows that nothing else was blocked.
    EXPECT_FALSE(Bargain(deal.order, other).canBid());
    EXPECT_FALSE(Bargain(CarOrder{1}, car).canBid());
    EXPECT_TRUE(Bargain(CarOrder{1}, other).canBid());
}

TEST(Bargain, ASprayedCarHasTheColourOfItsPaint) {
    LoadedGame game;
    CarPtr car = LoadedGame::newCar();
    PartPtr tomatoRed = GameData::PartDataAllDic.at("30001");
    // The paint's Icon holds the colour without its alpha, hence the FF.
    OrderTerm factory{CarTERMSTyp::Color, hexOf(car->Color())}, tomato{CarTERMSTyp::Color, tomatoRed->Icon + "FF"};
    EXPECT_TRUE(meets(*car, factory) && !meets(*car, tomato));
    car->CurPartDic["3"] = tomatoRed;
    EXPECT_TRUE(!meets(*car, factory) && meets(*car, tomato));
}

TEST(QuickSales, RecyclingReturnsTunedPartsAndCountsForNoTask) {
    LoadedGame game;
    CarPtr car = GameData::CurCar = carWorth(10000), waiting = LoadedGame::ownCar("1003000", 3, true);
    // Noted before the sale, to show below that only the two fitted parts go into stock and the
    // factory engine does not.
    std::string factoryEngine = car->CurPartDic.at("7")->Id;
    car->CurPartDic["6"] = GameData::PartDataAllDic.at("60003");
    car->CurPartDic["2"] = GameData::PartDataAllDic.at("20001");
    // 80 percent of the 10000.
    EXPECT_EQ(QuickSales::recyclingPrice(*car), 8000);
    EXPECT_TRUE(QuickSales::recycle(car));
    EXPECT_FALSE(QuickSales::recycle(car));
    EXPECT_EQ(GameData::GetPartAmount("60003"), 1);
    EXPECT_EQ(GameData::GetPartAmount("20001"), 1);
    EXPECT_EQ(GameData::GetPartAmount(factoryEngine), 0);
    // The sold car was the current one, so the other car has to take its place.
    EXPECT_EQ(GameData::CurCar, waiting);
    EXPECT_EQ(GameData::GetSellCarNum(car->Type), 1);
    EXPECT_EQ(Tasks::GetAchievementNum(GameAchievementType::SellCarCount), 0);
}

TEST(QuickSales, DealersDifferAndTheLowestComesLast) {
    using enum CommonParamType;
    LoadedGame game;
    CarPtr car = LoadedGame::ownCar("1001000", 3);
    // The ranges are pinned here, so the bounds below do not depend on the sheets.
    GameData::AllCommonParamDic[SellCarPriceRange] = {SellCarPriceRange, 0.95f, 1.05f};
    GameData::AllCommonParamDic[NoRepairPriceRange] = {NoRepairPriceRange, 0.8f, 0.8f};
    GameData::AllCommonParamDic[SellCarPlatePrice] = {SellCarPlatePrice, 0.05f, 0};
    const float usual = GameData::AllCommonParamDic.at(SellCarPrice).minValue * float(wearOf(*car).attrition) / 100;
    for (int round = 0; round < 20; ++round) {
        auto offers = QuickSales::drawOffers(*car);
        EXPECT_EQ(std::set({offers[0].carDealer, offers[1].carDealer, offers[2].carDealer}).size(), 3u);
        EXPECT_LE(offers[2].money, std::min(offers[0].money, offers[1].money));
        // The draw may stray 5 percent either way; the extra 0.1 percent leaves room for rounding.
        EXPECT_NEAR(offers[0].money / car->configuration().Price, usual, usual * 0.051);
    }
    car->BuyPrice = car->SellPrice = 10000;
    car->AllOpeList = {OpeData::Make(OpeType::SheetMetal), OpeData::Make(OpeType::Rust)};
    car->AllOpeList[0]->DownPrice = true;
    // Open repairs switch to the range pinned at 0.8, so 10000 gives exactly 8000.
    EXPECT_EQ(QuickSales::drawOffers(*car)[0].money, 8000);
    // Two repairs are listed, but the 5 percent of 10000 is taken once.
    EXPECT_EQ(QuickSales::UsedCost(*car), 500);
}
