/*
 * Plays visits to the refit stand against a loaded game and checks what gets fitted, charged, kept
 * and counted. A visit begins on a car and holds the parts and slider positions being tried;
 * checkOut settles them by paying, by the lesson's rule or by discarding. What is really fitted
 * lives in the car's CurPartDic, so the tests compare that with the balances and shelf amounts.
 * Order matters: begin takes up the car as it stands, sumUp comes before the preview costs are
 * read, and finish comes before IsRefit and the daily task are checked.
 */
#include "core/cars/car_stock.h"
#include "core/messages/messages.h"
#include "core/money.h"
#include "core/popularity.h"
#include "core/tables/market_tables.h"
#include "core/tasks/tasks.h"
#include "engine/data/files.h"
#include "messages/rules/line_rules.h"
#include "refit/rules/part_lists.h"
#include "refit/rules/visit.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

namespace {
using enum PartType;
using Groups = std::vector<PartType>;

class Refit : public testing::Test {
protected:
    // The member initialisers have loaded the tables and made the car before this body runs, which
    // is what lets it set prices. The visit begins last, so that it starts from the prepared
    // stance.
    Refit() {
        for (auto id : {"20001", "30001", "30002"}) price(id, ZubKeys::Cost_Cash, 1500);
        price("40003", ZubKeys::Cost_Cash, 2600);
        price("60004", ZubKeys::Cost_Gem, 24);
        // Current and default values agree, so the suspension counts as the factory's until a test
        // moves visit.stance, whose first two entries are BodyHeight and WheelWide.
        car->BodyHeight = car->WheelWide = car->WheelEulr = 500;
        car->DefaultBodyHeight = car->DefaultWheelWide = car->DefaultWheelEulr = 500;
        visit.begin(car);
    }
    static void price(const std::string& id, const std::string& currency, int cost) {
        GameData::PartDataAllDic.at(id)->CostType = currency;
        GameData::PartDataAllDic.at(id)->CostValue = cost;
    }
    void tryOn(const std::string& id) { visit.tryOn(GameData::PartDataAllDic.at(id)); }
    RefitVisit::Receipt checkOut(RefitVisit::Checkout way = RefitVisit::Checkout::pay) {
        return visit.checkOut(way, [](auto& currency, float price) { Money::book(currency, -price); });
    }
    // Reads the car and not the visit, so a part that waits for its checkout does not show here.
    std::string fitted(PartType group) const {
        PartPtr part = car->CurPartDic.valueOr(groupKey(group));
        return part ? part->Id : "none";
    }
    static float gold() { return ZubKeys::GetCurrency("Gold"); }

    // The order of these members matters: ownCar needs the loaded game, and at the end the visit
    // and the car are destroyed before it.
    LoadedGame game;
    CarPtr car = game.ownCar("1012000");
    RefitVisit visit;
};

TEST_F(Refit, ACarIsOfferedOnlyWhatFitsIt) {
    auto offers = [](const CarPtr& car, PartType group, bool hasHood = true) {
        return std::ranges::count(PartLists::categoriesOf(*car, hasHood), group) > 0;
    };
    EXPECT_EQ(PartLists::categoriesOf(*car, true), PartLists::CateOrderList);
    EXPECT_FALSE(offers(car, Engine, false));
    EXPECT_FALSE(offers(game.newCar("1031000"), FrontBumper));
    CarPtr electric = game.newCar("1043000");
    EXPECT_FALSE(offers(electric, Engine) || offers(electric, ExhaustPipe));

    // The key joins the car's type and its TrumpIndex, 1012000 and 100, so this row starts to
    // apply once TrumpIndex is set below.
    CarKingGld& king = GameData::AllCarKingTypeDic.at("1012000_100");
    king.WeiYiId = "20003";
    king.JinFengId = "no such part";
    car->TrumpIndex = 100;
    EXPECT_FALSE(offers(car, Color) || offers(car, Decal) || offers(car, Empennage));
    EXPECT_TRUE(offers(car, Cover));
}

TEST_F(Refit, AnOwnedPartIsUsedUpAndTheRestIsPaidInItsCurrency) {
    float suspension = float(PartLists::suspensionWork()->CostValue);
    ZubKeys::SetCurrency("Gold", 2000 + suspension);
    ZubKeys::SetCurrency("Gem", 30);
    GameData::SetPartAmount("20008", 2);
    // A suspension part on the shelf does not pay for work on the suspension: the sum below still
    // contains its full price.
    GameData::SetPartAmount(PartLists::suspensionId, 1);
    // 20008 comes off the shelf for nothing, and 30001 takes the place of 30002 in the colour
    // group, so one colour at 1500 cash and the rims at 24 gems remain to be paid.
    for (auto id : {"20008", "30002", "30001", "60004"}) tryOn(id);
    visit.stance[1] = 800;
    visit.sumUp();
    EXPECT_EQ(visit.PreviewCost_Gold, 1500 + suspension);
    EXPECT_EQ(visit.PreviewCost_Gem, 24);

    checkOut();
    EXPECT_EQ(gold(), 500);
    EXPECT_EQ(ZubKeys::GetCurrency("Gem"), 6);
    EXPECT_EQ(GameData::GetPartAmount("20008"), 1);
    EXPECT_EQ(car->WheelWide, 800);
    // The groups come in a fixed order and not in the order of trying, which was wing, colour,
    // rims.
    EXPECT_EQ(visit.NewChangeTypes, (Groups{Suspension, Color, WheelHub, Empennage}));
    EXPECT_TRUE(visit.unpaidParts().empty());
}

TEST_F(Refit, AnotherLookTakesTheOldIconAwayInTheSameFrame) {
    ZubKeys::SetCurrency("Gold", 99000);
    // Writes the icon anew before each change, so a removal by an earlier step cannot pass for one
    // by this step. No frame is played in between.
    auto losesIcon = [this](auto&& change) {
        savedFiles().write(CarStock::iconFile(*car), "picture");
        change();
        return !savedFiles().has(CarStock::iconFile(*car));
    };
    EXPECT_FALSE(losesIcon([this] { tryOn("30002"); }));
    EXPECT_TRUE(losesIcon([this] { checkOut(); }));
    // Going back to the factory's colour acts at once, without a checkout, so the icon has to go
    // here already.
    EXPECT_TRUE(losesIcon([this] { visit.tryOn(PartLists::cleanPart(Color)); }));
    visit.stance[1] = 800;
    EXPECT_TRUE(losesIcon([this] { checkOut(); }));
    EXPECT_TRUE(losesIcon([this] { visit.tryOn(PartLists::cleanPart(Suspension)); }));
}

TEST_F(Refit, WhatWasPaidForStaysWithTheCar) {
    ZubKeys::SetCurrency("Gold", 99000);
    for (auto id : {"20002", "20005"}) {
        tryOn(id);
        checkOut();
    }
    float left = gold();
    // 20002 was bought before and is now a spare, so it costs nothing, but it still waits for
    // checkOut while another paid part holds the place.
    tryOn("20002");
    EXPECT_EQ(fitted(Empennage), "20005") << "a tap does not take off what is paid";
    visit.sumUp();
    EXPECT_EQ(visit.PreviewCost_Gold, 0);
    checkOut(RefitVisit::Checkout::discard);
    EXPECT_EQ(fitted(Empennage), "20005");
    tryOn("20002");
    checkOut();
    EXPECT_EQ(fitted(Empennage), "20002");

    // The factory's wing is none. What made room for it comes back with one tap, also in a later game.
    visit.tryOn(PartLists::cleanPart(Empennage));
    EXPECT_EQ(fitted(Empennage), "none");
    checkOut();
    // Drops the state in memory and loads it again, so the car must be looked up by its number:
    // the old pointer belongs to the earlier game.
    game.forgetBooks();
    GameData::InitGame();
    car = CarStock::find(std::to_string(car->BuyCarNum));
    visit.begin(car);
    // 20001 was never bought and is merely a proposal. Tapping the spare 20005 replaces it and,
    // since the place holds the factory's state, fits at once without a checkout.
    tryOn("20001");
    EXPECT_EQ(visit.unpaidParts().size(), 1);
    tryOn("20005");
    EXPECT_EQ(fitted(Empennage), "20005");
    EXPECT_TRUE(visit.unpaidParts().empty());
    EXPECT_EQ(gold(), left);
    EXPECT_EQ(car->SpareParts, std::vector<std::string>{"20002"});
}

TEST_F(Refit, TheListedPartThatACarCameWithIsItsOwn) {
    ZubKeys::SetCurrency("Gold", 9000);
    // The dictionaries change after the constructor's begin, hence the second one.
    car->DefaultPartDic[groupKey(Decal)] = car->CurPartDic[groupKey(Decal)] = GameData::PartDataAllDic.at("40014");
    visit.begin(car);
    tryOn("40001");
    checkOut();
    float left = gold();
    EXPECT_LT(left, 9000);
    GameData::SetPartAmount("40014", 1);
    tryOn("40014");
    visit.sumUp();
    EXPECT_EQ(visit.PreviewCost_Gold, 0);
    checkOut();
    EXPECT_EQ(fitted(Decal), "40014");
    EXPECT_EQ(gold(), left);
    EXPECT_EQ(GameData::GetPartAmount("40014"), 1) << "the shelf keeps its copy";
    // The bought 40001 becomes a spare when it makes room, while the factory's own 40014 was not
    // listed as one.
    EXPECT_EQ(car->SpareParts, std::vector<std::string>{"40001"});
}

TEST_F(Refit, ASuspensionThatWasPaidForComesBackFromTheFactorys) {
    ZubKeys::SetCurrency("Gold", 99000);
    visit.stance = {100, 600, 500};
    checkOut();
    float left = gold();
    // This one tap goes both ways: from the paid stance to the factory's, and from there back to
    // the paid one, even after a new begin. Sliders moved without paying are first returned to the
    // factory's 500.
    auto reset = [this] { visit.tryOn(PartLists::cleanPart(Suspension)); };
    reset();
    EXPECT_EQ(car->BodyHeight, 500);
    visit.begin(car);
    reset();
    EXPECT_EQ(car->BodyHeight, 100);
    EXPECT_EQ(car->WheelWide, 600);
    reset();
    visit.stance[0] = 900;
    reset();
    EXPECT_EQ(visit.stance[0], 500) << "the sliders go home first";
    EXPECT_EQ(gold(), left);
}

TEST_F(Refit, GoingBackToWhatIsFittedCostsNothingAndIsNoRefit) {
    ZubKeys::SetCurrency("Gold", 9000);
    std::string rim = fitted(WheelHub);
    for (PartType group : {Color, WheelHub, Engine, ExhaustPipe}) {
        visit.tryOn(PartLists::sorted(group).back());
        // CurPartDic still names the old part because the trial before it was not checked out, so
        // this withdraws the proposal.
        visit.tryOn(car->CurPartDic.at(groupKey(group)));
    }
    EXPECT_TRUE(visit.unpaidParts().empty());
    checkOut();
    visit.finish();
    EXPECT_EQ(gold(), 9000);
    EXPECT_EQ(fitted(WheelHub), rim);
    EXPECT_FALSE(car->IsRefit);
    EXPECT_EQ(Tasks::GetDailyTaskCount(GameTaskType::RefitCarCount), 0);
}

TEST_F(Refit, TheLessonTakesNoMoneyButPutsBackWhatItWouldNotCover) {
    ZubKeys::SetCurrency("Gold", 1500);
    for (auto id : {"30001", "20001", "40003"}) tryOn(id);
    auto receipt = checkOut(RefitVisit::Checkout::lesson);
    EXPECT_EQ(gold(), 1500);
    EXPECT_EQ(receipt.spentGold, 0);
    // Each part is measured alone against the untouched 1500: the colour and the wing at 1500 each
    // both stay, though together they cost 3000, while the decal at 2600 goes back.
    EXPECT_EQ(fitted(Color) + " " + fitted(Empennage) + " " + fitted(Decal), "30001 20001 none");
    EXPECT_EQ(receipt.putBack, Groups{Decal});
    EXPECT_EQ(receipt.lacking, std::vector<std::string>{"Gold"});
}

TEST_F(Refit, LeavingDropsThePartsButChargesTheSuspensionWhenItCan) {
    GameData::SetPartAmount("20001", 1);
    tryOn("20001");
    visit.stance[0] = 100;
    EXPECT_EQ(checkOut(RefitVisit::Checkout::discard).putBack, (Groups{Empennage, Suspension}));
    EXPECT_EQ(GameData::GetPartAmount("20001"), 1);
    // The suspension could not be paid and the car was left as it was, but the visit keeps the
    // moved sliders, so the next checkout can charge for them.
    EXPECT_TRUE(visit.SuspensionChanged());

    ZubKeys::SetCurrency("Gold", float(PartLists::suspensionWork()->CostValue));
    checkOut(RefitVisit::Checkout::discard);
    visit.finish();
    EXPECT_EQ(gold(), 0);
    EXPECT_EQ(car->BodyHeight, 100);
    // Work on the suspension alone does not make the car a refitted one.
    EXPECT_FALSE(car->IsRefit);
}

TEST_F(Refit, ACarCountsForTheTaskEachTimeItLeavesItsFactoryState) {
    GameData::SetPartAmount("20001", 1);
    GameData::SetPartAmount("20002", 2);
    // Each row is one whole visit. The count rises on the step from factory state to refitted, so
    // swapping 20001 for 20002 leaves it at 1, and fitting a wing again after the clean part makes
    // it 2.
    struct {
        PartPtr part;
        bool refitted;
        int counted;
    } visits[] = {{GameData::PartDataAllDic.at("20001"), true, 1},
                  {GameData::PartDataAllDic.at("20002"), true, 1},
                  {PartLists::cleanPart(Empennage), false, 1},
                  {GameData::PartDataAllDic.at("20002"), true, 2}};
    for (auto& [part, refitted, counted] : visits) {
        visit.begin(car);
        visit.tryOn(part);
        checkOut();
        visit.finish();
        EXPECT_EQ(car->IsRefit, refitted);
        EXPECT_EQ(Tasks::GetDailyTaskCount(GameTaskType::RefitCarCount), counted);
        EXPECT_EQ(Repair::PartChangeDic.size(), 1u);
    }
}

TEST_F(Refit, AWishIsMetByItsGroupOrByItsVeryPart) {
    ZubKeys::SetCurrency("Gold", 99000);
    Messages::RefitType = Color;
    tryOn("30001");
    EXPECT_FALSE(visit.fulfilsOrder());
    checkOut();
    EXPECT_TRUE(visit.fulfilsOrder());
    // Naming a part narrows the wish: the colour 30001 met the group but does not meet 30005.
    Messages::RefitId = "30005";
    EXPECT_FALSE(visit.fulfilsOrder());
    tryOn("30005");
    checkOut();
    visit.begin(car);
    EXPECT_TRUE(visit.fulfilsOrder());
}

TEST_F(Refit, WorkOnACustomersCarCountsUntilItIsTakenOffAndOutlastsTheGame) {
    ZubKeys::SetCurrency("Gold", 99000);
    // Runs again after the reload, because the message, its car and the wish all have to be set
    // anew before the visit begins.
    auto openOrder = [this] {
        Messages::CurMessage = GameData::MessageItemList.at(0);
        car = Messages::CurMessage->SelfCar;
        Messages::RefitType = Empennage;
        visit.begin(car);
    };
    Messages::AddMessage("R_Modify_car");
    openOrder();
    EXPECT_TRUE(visit.NewChangeTypes.empty());
    for (auto id : {"20001", "30001"}) tryOn(id);
    checkOut();
    game.forgetBooks();
    GameData::InitGame();
    openOrder();
    EXPECT_TRUE(visit.fulfilsOrder());
    EXPECT_EQ(visit.NewChangeTypes, (Groups{Color, Empennage}));
    EXPECT_EQ(Repair::PartChangeDic.size(), 2u) << "the customer pays for both";

    visit.tryOn(PartLists::cleanPart(Empennage));
    EXPECT_FALSE(visit.fulfilsOrder());
    // The wing no longer counts for the customer, but the paid colour is still on the car.
    EXPECT_EQ(Repair::PartChangeDic.size(), 1u);
    EXPECT_TRUE(Messages::CurMessage->holdsPaidParts());
}

TEST_F(Refit, PartsOffTheShelfBringNoMoreThanACarOfThatLevel) {
    ZubKeys::SetCurrency("Gold", 99000);
    for (auto id : {"40001", "40014", "70011"}) GameData::SetPartAmount(id, 1);
    auto openOrder = [this] {
        Messages::CurMessage = GameData::MessageItemList.at(0);
        visit.begin(car = Messages::CurMessage->SelfCar);
    };
    auto pay = [] { return LineRules::redPackOf({.Id = "S_GTR_4_3"}).amount; };
    auto twice = [](auto id) { return 2 * float(GameData::PartDataAllDic.at(id)->CostValue); };
    Messages::AddMessage("S_GTR");
    openOrder();
    for (auto id : {"40001", "60001"}) tryOn(id);
    checkOut();
    EXPECT_EQ(pay(), twice("40001") + twice("60001"));

    for (auto id : {"40014", "70011"}) tryOn(id);
    checkOut();
    float mostForTheRest = float(Popularity::GetCurPopGld()->ShelfPartsCash);
    // 40014 has replaced 40001, and with the engine it makes up the shelf's share, which is now
    // cut to ShelfPartsCash. The bought 60001 is outside that limit and still brings twice its
    // price.
    EXPECT_EQ(pay(), mostForTheRest + twice("60001"));

    // Taken off and fitted again, in a later game, it has still cost nothing.
    visit.tryOn(PartLists::cleanPart(Engine));
    game.forgetBooks();
    GameData::InitGame();
    openOrder();
    // The engine place is back in its factory state, so the spare goes on without a checkout and
    // counts with the shelf parts as before.
    tryOn("70011");
    EXPECT_EQ(fitted(Engine), "70011");
    EXPECT_EQ(pay(), mostForTheRest + twice("60001"));
}

TEST_F(Refit, PaidWorkOnTheSuspensionIsNotGivenAwayUnnoticed) {
    ZubKeys::SetCurrency("Gold", 99000);
    EXPECT_FALSE(car->hasPaidParts());
    visit.stance[0] = 100;
    checkOut();
    EXPECT_TRUE(car->hasPaidParts());
    visit.tryOn(PartLists::cleanPart(Suspension));
    EXPECT_TRUE(car->hasPaidParts()) << "it can be had back for nothing";
}
}
