/*
 * Checks the life of customer orders: how a dialog group becomes an order, which car, customer and
 * reward it gets, and when it arrives, goes stale or is deleted. AddMessage puts an order straight
 * into GameData::MessageItemList, while stories wait in a queue or behind a delay until
 * deliverWaitingMessages moves them there. Most tests compare that list after each step. Time
 * stands still unless a test raises GameData::TimeOffset, so due times can be checked to the
 * second.
 */
#include "core/cars/car_stock.h"
#include "core/market/market_levels.h"
#include "core/messages/message_clock.h"
#include "core/messages/messages.h"
#include "core/messages/single_chats.h"
#include "core/selling/sell_yard.h"
#include "core/tables/order_tables.h"
#include "core/tables/progress_tables.h"
#include "engine/device/services.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>
#include <set>

namespace {
// GoogleTest builds a new fixture for each test, so the game member is loaded afresh before every
// body and no orders carry over.
struct Orders : testing::Test {
    static std::vector<std::string> listed() {
        std::vector<std::string> groups;
        for (const MessagePtr& order : GameData::MessageItemList) groups.push_back(order->DialogGroup);
        return groups;
    }
    // A thousand draws turn a random choice into a set that can be compared as a whole; a model
    // that may be drawn is then practically sure to appear.
    static std::set<std::string> drawnModels(int kind, int offset, bool noSuperCar, const std::string& avoided) {
        std::set<std::string> models;
        for (int draw = 0; draw < 1000; ++draw)
            models.insert(Messages::GetRandomUnlockedCar(kind, offset, noSuperCar, avoided));
        return models;
    }

    LoadedGame game;
};
using Groups = std::vector<std::string>;
}

TEST_F(Orders, EveryShippedGroupGivesAnOrderThatCanBePlayed) {
    // Some groups ask the player to sell a car, and without one in stock they would yield no
    // order.
    game.ownCar();
    // An empty table would let the loops below pass without checking a single group.
    ASSERT_FALSE(GameData::DialogGroupDic.empty());
    for (int level : {1, 7, 14}) {
        game.reachLevel(level);
        for (auto& [id, group] : GameData::DialogGroupDic) {
            SCOPED_TRACE(id);
            MessagePtr order = Messages::GetMessage(id);
            ASSERT_TRUE(order);
            EXPECT_TRUE(GameData::CustomerDataDic.has(order->CustomerId));
            EXPECT_TRUE(order->BgIndex >= 1 && order->BgIndex <= 9);
            // A question may come without a car, and then there is no car type to look up.
            if (order->Type == PhoneMessageType::Question && !order->SelfCar) continue;
            EXPECT_TRUE(GameData::CurCarTypeGldDic.has(order->CarType));
            // These two kinds name a model the customer wants, so they have a type but need no car
            // of their own.
            if (order->Type == PhoneMessageType::FindCar || order->Type == PhoneMessageType::PriceOff) continue;
            ASSERT_TRUE(order->SelfCar);
            EXPECT_EQ(order->SelfCar->Type, order->CarType);
            // A repair needs something left to do, while a refit starts from a car with no repairs
            // open.
            if (order->Type == PhoneMessageType::Repair) EXPECT_FALSE(order->SelfCar->IsClear());
            if (order->Type == PhoneMessageType::Refit) EXPECT_TRUE(order->SelfCar->IsClear());
        }
    }
}

TEST_F(Orders, StoriesGetTheirOwnCars) {
    MessagePtr overpriced = Messages::GetMessage("S_R8");
    EXPECT_EQ(overpriced->SelfCar->Stars(), 1);
    EXPECT_EQ(GameData::CarReallyPrice(*overpriced->SelfCar), 520000);
    EXPECT_EQ(overpriced->TempCars.at(0)->Type, "1026000");
    EXPECT_EQ(Messages::GetMessage("S_Dunmarsh_god")->SelfCar->CurPartDic.at("4")->Id, "40014");
    EXPECT_EQ(Messages::GetMessage("S_Final_Challenge")->SelfCar->TrumpIndex, 102);
    // A story may bring a car without star data or no car at all, so code that reads SelfCar or
    // CarStar has to test the pointer first.
    EXPECT_FALSE(Messages::GetMessage("S_Old_Jatta")->SelfCar->CarStar);
    EXPECT_FALSE(Messages::GetMessage("S_G63")->SelfCar);
    // Unknown groups give a null order instead of failing; callers rely on this when they pass ids
    // from tables.
    EXPECT_FALSE(Messages::GetMessage(""));
    EXPECT_FALSE(Messages::GetMessage("no such group"));
}

TEST_F(Orders, ACrashedElectricCarHasNoWorkInTheEngineBay) {
    // The model is drawn at random, so every one is made electric; the damage is random too, hence
    // the fifty draws.
    for (auto& [type, model] : GameData::AllCarConfigurationDic) model.CarType = 1;
    for (int draw = 0; draw < 50; ++draw) EXPECT_TRUE(Messages::GetMessage("R_Fix_crash")->SelfCar->IsNacelleClear());
}

TEST_F(Orders, ASellOrderNeedsAnOrdinaryFinishedCarAndGoesWhenItIsTunedOrSold) {
    // None of the three cars may be sold: the first has five stars, the second is owned with the
    // extra flag set, and 1034000 is one of the models that the super car filter leaves out. The
    // 1003000 below is then the only possible choice.
    game.ownCar("1001000", 5);
    game.ownCar("1001000", 3, true);
    game.ownCar("1034000");
    ASSERT_FALSE(Messages::AddMessage(SingleChat::dailySale));
    CarPtr car = game.ownCar("1003000");
    EXPECT_EQ(Messages::AddMessage(SingleChat::dailySale)->SelfCar, car);
    // The single suitable car is already tied to the standing order, so no second one can be made.
    EXPECT_FALSE(Messages::AddMessage(SingleChat::dailySale));

    // The story is there to show that only the sell order is dropped when the car changes.
    Messages::AddMessage("S_Orsun_reunion");
    Messages::dropStaleMessages();
    EXPECT_EQ(listed().size(), 2u);
    // One spare part makes the car a tuned one, and the order that wanted it as it was goes.
    car->SpareParts = {"60006"};
    Messages::dropStaleMessages();
    EXPECT_EQ(listed(), Groups{"S_Orsun_reunion"});

    car->SpareParts.clear();
    EXPECT_TRUE(Messages::AddMessage(SingleChat::dailySale));
    CarStock::remove(car);
    Messages::dropStaleMessages();
    EXPECT_EQ(listed(), Groups{"S_Orsun_reunion"});
    // The record on disk has to lose the order as well, or the next start would bring it back for
    // a car that is gone.
    EXPECT_EQ(game.savedFile(GameData::MessageRecFile).find(SingleChat::dailySale), std::string::npos);
}

TEST_F(Orders, DrawnModelsKeepToTheLevelAndTheFilters) {
    using Models = std::set<std::string>;
    game.reachLevel(2);
    // A kind of -1 admits every kind, and the last argument removes one model from the choice, as
    // the next line shows.
    EXPECT_EQ(drawnModels(-1, -2, false, ""), (Models{"1001000", "1003000", "1007000"}));
    EXPECT_EQ(drawnModels(-1, -2, false, "1003000"), (Models{"1001000", "1007000"}));
    // An offset of 5 does not reach past the player's level: at level 2 the choice ends at six
    // models.
    EXPECT_EQ(drawnModels(-1, 5, false, "").size(), 6u);
    // A draw must always name a car, so an empty choice falls back to 1001000.
    EXPECT_EQ(drawnModels(2, 0, false, ""), Models{"1001000"}) << "none of that kind";
    game.reachLevel(14);
    EXPECT_TRUE(drawnModels(-1, 0, false, "").contains("1032000"));
    Models modest = drawnModels(0, 0, true, "");
    for (const char* model : {"1032000", "1034000", "1036000", "1042000", "1043000"})
        EXPECT_FALSE(modest.contains(model)) << model;
}

TEST_F(Orders, ADiscountIsOnlyForCarsWhoseCardIsOpen) {
    game.reachLevel(5);
    for (int order = 0; order < 60; ++order) {
        MessagePtr discount = Messages::GetMessage(SingleChat::discount);
        EXPECT_TRUE(MarketLevels::isOpen(GameData::CurCarTypeGldDic.at(discount->CarType))) << discount->CarType;
    }
}

TEST_F(Orders, NoCustomerWritesTwiceAtOnceOrAgainBeforeAllOthersHave) {
    // Only customers of group 1 are drawn for these orders, so their number is the length of one
    // full round.
    size_t poolSize = std::ranges::count_if(GameData::CustomerDataDic, [](auto& row) { return row.second.Group == 1; });
    std::set<std::string> customers;
    for (size_t order = 0; order < poolSize; ++order) {
        customers.insert(Messages::AddMessage("R_Fix_wash")->CustomerId);
    }
    EXPECT_EQ(customers.size(), poolSize);
    // All of them have an order standing now, and the draw falls back to a fixed customer.
    EXPECT_EQ(Messages::GetRandomName(1), "character_008");

    // With no orders standing, only the memory of who was drawn before can keep the next round
    // free of repeats.
    Messages::CleanMessages();
    customers.clear();
    for (size_t draw = 0; draw < poolSize; ++draw) customers.insert(Messages::GetRandomName(1));
    EXPECT_EQ(customers.size(), poolSize);
}

TEST_F(Orders, RewardsGrowWithTheLevel) {
    game.reachLevel(4);
    // The row has to be fetched after reachLevel, since LevelGld answers for the current level.
    const CarPopularityLevelGLD& level = *GameData::LevelGld();
    GameData::DialogRewardDic["R_Fix1"] = GameData::DialogRewardDic["S_Fat"] = {{"Gold", 100}, {"Popularity", 7777}};
    auto pay = [](const char* group) {
        auto reward = Messages::GetRandomReward(group);
        return std::pair(reward.valueOr("Gold"), reward.valueOr("Popularity"));
    };
    // Gold is multiplied by the level, 100 * 4 = 400. A story keeps the popularity of its row,
    // while an ordinary repair takes that of the level instead.
    EXPECT_EQ(pay("S_Fat"), std::pair(400, 7777));
    EXPECT_EQ(pay("R_Fix1"), std::pair(400, level.DialogExp));
    EXPECT_EQ(pay(SingleChat::discount), std::pair(level.PriceOffCash, level.PriceOffExp));
    for (int draw = 0; draw < 50; ++draw) {
        auto [gold, popularity] = pay("without a row");
        // Without a row the reward is random and small, but never nothing.
        EXPECT_TRUE(gold + popularity > 0 && gold < 100 && popularity < 100);
    }
}

TEST_F(Orders, AnOrderBuzzesOnlyAClosedPhone) {
    {
        // The inner block ends the phone's life. Nothing resets Messages::phone afterwards, so the
        // second half depends on a destroyed phone counting as closed.
        Living phone;
        Messages::phone = &phone;
        Messages::AddMessage("R_Fix1");
    }
    EXPECT_FALSE(Messages::HaveNewMessage);
    EXPECT_FALSE(deviceServices().vibrating());
    // Orders of one group are numbered from 0, and the stored count includes the one that arrived
    // while the phone was open: two in all.
    EXPECT_EQ(Messages::AddMessage("R_Fix1")->Index, 1);
    EXPECT_TRUE(Messages::HaveNewMessage);
    EXPECT_TRUE(deviceServices().vibrating());
    EXPECT_EQ(keyStore().getInt("dialog_group_finish_R_Fix1", 0), 2);
}

TEST_F(Orders, TheRefreshClockRestartsWhenAFullListLosesAnOrder) {
    // Five orders stand, but only the three repairs count towards the limit; the story and the
    // discount do not.
    for (const char* group : {"R_Fix1", "R_Fix1", "R_Fix_wash", "S_Fat", SingleChat::discount})
        Messages::AddMessage(group);
    EXPECT_EQ(Messages::loopOrderCount(), 3);
    // A copy is kept because after the deletion index 0 holds another order, and the second call
    // has to name the same one again.
    MessagePtr first = GameData::MessageItemList[0];
    EXPECT_TRUE(Messages::deleteMessage(first));
    EXPECT_FALSE(Messages::deleteMessage(first));
    // Losing one of three repairs starts a wait of 300 seconds.
    DateTime due = GameData::NowTime() + 300;
    EXPECT_EQ(Messages::RefreshTime(), due);
    GameData::TimeOffset += 10;
    auto story = std::ranges::find(GameData::MessageItemList, "S_Fat", [](auto& item) { return item->DialogGroup; });
    Messages::deleteMessage(MessagePtr(*story));
    EXPECT_EQ(Messages::RefreshTime(), due);
    // The list was no longer full, so this loss leaves the running wait alone. Restarting it would
    // put the next order off each time the player finishes one.
    Messages::deleteMessage(GameData::MessageItemList[0]);
    EXPECT_EQ(Messages::RefreshTime(), due);
    EXPECT_EQ(listed(), (Groups{"R_Fix_wash", SingleChat::discount}));
}

TEST_F(Orders, StoriesFollowWhatTheyWaitFor) {
    // Each cue names an event, its subject and the group to bring; the optional number is a delay
    // in seconds. The rows for level 3 and for the refusal must stay silent.
    GameData::storyCues = {{Cue::level, "2", "of the level"},           {Cue::level, "3", "of another level"},
                           {Cue::marketCard, "1002000", "of the card"}, {Cue::firstRepair, "1005000", "of the repair"},
                           {Cue::order, "R_Fix1", "R_Fix_wash", 900},   {Cue::refusal, "R_Fix1", "of the refusal"}};
    game.reachLevel(2);
    // The last level the yard has seen is set back to 1, so that the popup check notices the rise
    // to 2 and brings that level's story.
    SellYard::CurLevel = 1;
    SellYard::CurGamePopup();
    MarketLevels::unlockByVideo(GameData::CurCarTypeGldDic.at("1002000"));
    Messages::bringStories(Cue::firstRepair, "1005000");
    EXPECT_EQ(Messages::queuedMessages(), (Groups{"of the level", "of the card", "of the repair"}));

    Messages::bringStories(Cue::order, "R_Fix1");
    // A story is due only once more than its delay has passed: at exactly 900 seconds it still
    // waits, at 901 it comes. The three queued texts name no group and therefore add nothing to
    // the list.
    for (int seconds : {0, 900}) {
        GameData::TimeOffset = seconds;
        Messages::deliverWaitingMessages();
        EXPECT_EQ(listed(), Groups{});
    }
    GameData::TimeOffset = 901;
    Messages::deliverWaitingMessages();
    EXPECT_EQ(listed(), Groups{"R_Fix_wash"});
}

TEST_F(Orders, WaitingStoriesArriveOnceEvenAfterARestartOrWhenAnotherIsDelayed) {
    game.addFile("_Popup/GameRefitUiControl.xml", "<node/>");  // the first is a refit
    Messages::AddMessageInQue("S_911");
    Messages::AddMessageInQue("S_911");
    Messages::AddMessageInQue("no such group");
    Messages::AddDelayMessage("S_Fat", 60);
    Messages::AddDelayMessage("S_86", 30);
    // The later delay replaces the first one; with 30 seconds S_86 would already be listed at the
    // first check below.
    Messages::AddDelayMessage("S_86", 60);
    // This stands for a restart: what is in memory is dropped, so the queue and the delays must
    // come back from the saved record.
    game.forgetBooks();
    GameData::InitGame();

    GameData::TimeOffset += 60;
    Messages::deliverWaitingMessages();
    EXPECT_EQ(listed(), (Groups{"S_911", "S_Fat"}));
    GameData::TimeOffset += 1;
    Messages::deliverWaitingMessages();
    // The second delivery shows that a story leaves the queue when it arrives.
    Messages::deliverWaitingMessages();
    EXPECT_EQ(listed(), (Groups{"S_911", "S_Fat", "S_86"}));
}

TEST_F(Orders, TheEndingMayComeTwiceButNeverStandsThereTwice) {
    const std::string ending = SingleChat::ending;
    const Groups once{ending};
    Messages::AddMessageInQue(ending);  // the last race's prize, at the end of a launch
    // At this level CheckUserState asks for the ending too, although it is already queued.
    SellYard::CurLevel = 11;
    MessageClock::CheckUserState();
    Messages::deliverWaitingMessages();
    EXPECT_EQ(listed(), once);
    MessageClock::CheckUserState();  // the next launch
    // While an ending stands, another one waits through any number of deliveries. It is not lost:
    // removing the first lets it in.
    for (int frame = 0; frame < 2; ++frame) Messages::deliverWaitingMessages();
    EXPECT_EQ(listed(), once);
    Messages::RmMessage(ending);
    Messages::deliverWaitingMessages();
    EXPECT_EQ(listed(), once);

    MessagePtr raced = Messages::AddMessage(ending);  // as older builds did
    raced->State = 1;
    MessageClock::CheckUserState();
    Messages::deliverWaitingMessages();
    // Comparing pointers proves that the very order in progress survived and was not replaced by a
    // new one.
    EXPECT_EQ(GameData::MessageItemList, std::vector{raced});
    Messages::deleteMessage(raced);
    Messages::deliverWaitingMessages();
    EXPECT_EQ(listed(), once);
    // No further request is waiting after this one, so the list stays empty.
    Messages::RmMessage(ending);
    Messages::deliverWaitingMessages();
    EXPECT_EQ(listed(), Groups{});
}
