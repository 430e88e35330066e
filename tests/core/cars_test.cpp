/*
 * Checks how cars and messages get through saving, loading and buying, and how a car's repairs,
 * parts, colour and price follow from the tables. The file tests write or hand over a record, let
 * the game read it, and compare the books with what must be left. Some state is static, such as
 * the shared colour and the message counter, so restarts are played by forgetting the books and
 * calling `InitGame` again. The workshop tests replace the game's tables with tiny ones whose
 * results can be worked out by hand.
 */
#include "core/garage/barn.h"
#include "core/message_item.h"
#include "core/tables/progress_tables.h"
#include "core/tasks/tasks.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

TEST(CarFile, HasItsFixedShape) {
    LoadedGame game;
    EXPECT_EQ(game.savedFile("carrecf.rec"),
              R"({"ShouldSave":false,"CarNum":10000,"AllCarDic":{},"MarketCarDic":{},"AllSellCarDic":{}})");
    CarData car{.carAttrition = std::make_shared<CarAttrition>(CarAttrition{20}),
                .AllOpeList = {OpeData::Make(OpeType::Rust)}};
    EXPECT_EQ(
        toJson(car),
        R"({"StaticColor":0,"InRepair":false,"IsAlerts":true,"IsNew":true,"IsSelect":false,"IsECD":false,)"
        R"("UseRvECD":false,"IsBroken":false,"BrokenName":"\u6C34\u6CE1\u8F66","Type":null,"IsShow":false,)"
        R"("IsRefit":false,"IsEarnRV":false,"GetChanel":0,"CarStar":null,"BuyPrice":0,"SellPrice":0,"GetPrice":0,)"
        R"("StaticSellPrice":0,"carAttrition":{"DesKey":"txt_des_CarAttrition_attrition_20","attrition":20,)"
        R"("weight":0,"years":0,"mileage":0,"SellCarPriceRange":null,"CarPreparingNum":0,"ReallyAttrition":0,)"
        R"("DealRate":0},"AllOpeList":[{"Type":20,"Index":1,"IsFinished":false,"PosList":[],"DownPrice":false}],)"
        R"("BuyCarNum":0,"BuyTimeStamp":null,"RentState":0,"RentEvent":0,"RentSlot":"","DefaultBodyHeight":-9999,)"
        R"("DefaultWheelWide":-9999,"DefaultWheelEulr":-9999,"BodyHeight":-9999,"WheelWide":-9999,)"
        R"("WheelEulr":-9999,"ColorIndex":1,"DefaultPartDic":{},"CurPartDic":{},"PreviewPartDic":{},)"
        R"("TrumpIndex":-1,"TrumpPartSave":false,"SpareParts":[],"SpareStance":[],"ShelfParts":[]})");
}

TEST(CarFile, BringsCarsAndTheSharedColourBackAfterARestart) {
    LoadedGame game;
    CarData::StaticColor = 3;
    std::string before = toJson(*game.ownCar("1003000", 2, true));
    game.forgetBooks();
    // The colour belongs to all cars together. It must be back at 0 here, or the check below could
    // pass without the file having brought it back.
    ASSERT_EQ(CarData::StaticColor, 0);
    GameData::InitGame();
    EXPECT_EQ(toJson(*GameData::SaveData->AllCarDic.at("10001")), before);
    EXPECT_EQ(GameData::SessionNum, 2);
}

TEST(CarFile, FromElsewhereLosesOnlyWhatCannotBeUsed) {
    LoadedGame game;
    game.ownCar();
    // Text that is empty, cut short or no object is refused as a whole, and the car already owned
    // stays.
    for (auto text : {"", "null", "[]", "{\"CarNum\":"}) EXPECT_FALSE(GameData::ReadCarRecord(text));
    EXPECT_EQ(GameData::SaveData->AllCarDic.size(), 1u);

    // A readable record replaces the books, and its unusable entries drop out one by one. Car `3`
    // stays although its list of repairs and its parts hold only null; it then counts as clear.
    // The empty sale slot `0` keeps its place. The result is also written back to the file, as the
    // last check shows.
    ASSERT_TRUE(GameData::ReadCarRecord(R"({"MarketCarDic":null,"AllSellCarDic":{"0":null},"AllCarDic":{"1":null,
        "2":{"Type":"1036000"},"3":{"Type":"1036000","TrumpIndex":100,"AllOpeList":[null],"CurPartDic":{"3":null}}}})"));
    ASSERT_EQ(GameData::SaveData->AllCarDic.size(), 1u);
    EXPECT_TRUE(GameData::SaveData->AllCarDic.at("3")->IsClear());
    EXPECT_TRUE(GameData::SaveData->AllSellCarDic.has("0"));
    EXPECT_EQ(game.savedFile("carrecf.rec"), toJson(*GameData::SaveData));
}

TEST(CarFile, CarsOfUnknownTypesLeaveTheGameButNotTheFile) {
    LoadedGame game;
    ASSERT_TRUE(GameData::ReadCarRecord(R"({"CarNum":10001,"AllCarDic":{"10001":{"Type":"9000","BuyPrice":7}},
        "AllSellCarDic":{"0":{"Type":"9001","BuyCarNum":10002}},"MarketCarDic":{"0":{"1":{"Type":"9002"}}}})"));
    EXPECT_TRUE(GameData::SaveData->AllCarDic.empty());
    EXPECT_FALSE(GameData::SaveData->AllSellCarDic.at("0"));
    EXPECT_FALSE(GameData::SaveData->MarketCarDic.at("0").at("1"));
    // Buying saves the game while the unknown cars are out of sight, which is when they could be
    // lost from the file. The new car gets number 10003, because 10002 belongs to the hidden car
    // in the sale slot.
    GameData::BuyCar(game.newCar());

    // Makes two of the types known, as a build with more cars would. Reading the same file again
    // must then bring their cars back, with the price of 7 intact.
    for (std::string type : {"9000", "9001"}) GameData::AllCarConfigurationDic[type].Type = type;
    ASSERT_TRUE(GameData::ReadCarRecord(game.savedFile("carrecf.rec")));
    EXPECT_EQ(GameData::SaveData->AllCarDic.at("10001")->BuyPrice, 7);
    EXPECT_EQ(GameData::SaveData->AllCarDic.at("10002")->Type, "9001");
    EXPECT_EQ(GameData::SaveData->AllCarDic.at("10003")->Type, "1001000");
}

// 2147483647 is the largest `int`, so simply counting on would overflow. Three cars at the end
// show that both purchases found free numbers and replaced nothing.
TEST(CarFile, ACounterAtItsEndCostsNoCar) {
    LoadedGame game;
    ASSERT_TRUE(GameData::ReadCarRecord(R"({"CarNum":2147483647,"AllCarDic":{"2147483647":{"Type":"1003000"}}})"));
    for (int i = 0; i < 2; ++i) GameData::BuyCar(game.newCar());
    EXPECT_EQ(GameData::SaveData->AllCarDic.size(), 3u);
}

TEST(MessageFile, RestoresTheCounterAndDropsWhatCannotBePlayed) {
    LoadedGame game;
    auto order = std::make_shared<MessageItem>(MessageItem{.Index = 4,
                                                           .DialogGroup = "R_Car_sell2",
                                                           .CustomerId = GameData::CustomerDataDic.begin()->first,
                                                           .SelfCar = game.newCar()});
    auto withoutCar = std::make_shared<MessageItem>(*order);
    withoutCar->SelfCar = nullptr;
    order->Type = PhoneMessageType(7);
    // Only the first of the four entries can be played; the others are null, lack their car or
    // name a dialogue that does not exist.
    GameData::MessageItemList = {order, nullptr, withoutCar,
                                 std::make_shared<MessageItem>(MessageItem{.DialogGroup = "gone"})};
    // The counter is saved inside the message record, as the text below shows, and is set to 0
    // before the restart so that the 5 can only come from the file.
    MessageItem::CurMessageIndex = 5;
    GameData::SaveMessages();
    EXPECT_TRUE(game.savedFile("mesrecf.rec").starts_with(R"([{"CurMessageIndex":5,"Index":4,"Star":0,"IsNew":true)"));

    MessageItem::CurMessageIndex = 0;
    game.forgetBooks();
    GameData::InitGame();
    ASSERT_EQ(GameData::MessageItemList.size(), 1u);
    order->CarType = order->SelfCar->Type;  // the file had none
    // The type 7 set above comes back as `BuyCar`, so the expected message is changed to match
    // before the comparison.
    order->Type = PhoneMessageType::BuyCar;
    EXPECT_EQ(toJson(GameData::MessageItemList[0]), toJson(order));
    EXPECT_EQ(MessageItem::CurMessageIndex, 5);
}

TEST(BuyCar, GivesRewardsABarnSlotWhileOneIsFreeAndNeverReplacesACar) {
    LoadedGame game;
    int slots = Barn::openPortCount();
    ASSERT_GT(slots, 0);
    // The loop runs once more than there are free slots. Rewards that find a slot have their
    // channel set to 0; the last finds none and keeps its 2.
    for (int i = 0; i <= slots; ++i) {
        CarPtr reward = game.newCar();
        reward->GetChanel = 2;
        GameData::BuyCar(reward);
        EXPECT_EQ(reward->GetChanel, i < slots ? 0 : 2);
    }
    // A null car is ignored and must not add to the count.
    GameData::BuyCar(nullptr);
    EXPECT_EQ(int(GameData::SaveData->AllCarDic.size()), slots + 1);
}

TEST(BuyCar, TheFirstKingCarOpensTheCollection) {
    LoadedGame game;
    Living button;
    int refreshed = 0;
    Tasks::UpdateCarKingBtn.add(&button, [&] { ++refreshed; });
    for (int i = 0; i < 2; ++i) {
        CarPtr king = game.newCar("1036000", 5);
        king->TrumpIndex = 100;
        king->CarStar->Km = 500;
        GameData::BuyCar(king);
        // Buying resets the king's kilometres from 500 to 0. `CorrectTrumpPartData` returns
        // whether it had to change something, so a second call has nothing left to do.
        EXPECT_EQ(king->CarStar->Km, 0);
        EXPECT_TRUE(king->CorrectTrumpPartData());
        EXPECT_FALSE(king->CorrectTrumpPartData());
    }
    // Two kings were bought, but only the first one opens the collection and tells the button.
    EXPECT_EQ(refreshed, 1);
    EXPECT_EQ(ZubPlayerPrefs::GetInt("EnableCarKing"), 1);
}

/// Three models, one of each kind, and one set of repairs.
class SmallWorkshop : public testing::Test, public StoredGame {
protected:
    // The sheets must be in place before `InitGame` at the end, which builds the game's data from
    // them.
    SmallWorkshop() {
        addSheet("车辆基础配置", "车辆基础id,车辆类型,基础卖出价格,显示极速,加速,操控,轮胎编号\n"
                                 "fuel,燃油车,1200,10,10,10,6\nelectric,新能源,1,1,1,1,\npedal,人力车,1,1,1,1,");
        addSheet("知名度等级", "展示等级文字,知名度数,整备项组合1\n1,0,set");
        addSheet("整备项搭配", "Type,,,,,,\nremarks,x,x,x,x,x,x\nset,,,x,x,,x");
        addSheet("车辆颜色配置表", "车类型id,颜色值\nfuel,FF0000\nfuel,\nfuel,0000FF00");
        addSheet("改装配件配置", "配件id,配件组id,排序,加速\n50000,5,3,0\n90000,9,1,0\n6,6,2,4\nturbo,8,1,7");
        addSheet("关卡配置表", "小关卡,大关卡,车型id\n1,2,fuel");
        GameData::InitGame();
    }
    static CarData car(const std::string& type) {
        CarData made{.Type = type};
        made.Init(true);
        return made;
    }
    // Joins the names in the order of the list, each with a space behind it, so the tests check
    // the order of repairs as well.
    static std::string repairsOf(const CarData& car) {
        std::string names;
        for (auto& ope : car.AllOpeList) names += nameOf(ope->Type) + " ";
        return names;
    }
};

TEST_F(SmallWorkshop, RepairsAndPartsFollowTheKindOfCar) {
    CarData fuel = car("fuel"), electric = car("electric");
    EXPECT_EQ(repairsOf(fuel), "SheetMetal Rust Scratch AddOil ");
    EXPECT_EQ(repairsOf(electric), "SheetMetal Rust Scratch ");
    // The scratch lies where the dent was: both repairs share their index and first position.
    EXPECT_EQ(fuel.AllOpeList[0]->Index, fuel.AllOpeList[2]->Index);
    EXPECT_EQ(fuel.AllOpeList[0]->PosList.at(0), fuel.AllOpeList[2]->PosList.at(0));
    EXPECT_TRUE(fuel.CurPartDic.has("9") && !electric.CurPartDic.has("9"));
    // The car's part has order -1, while the same part in the table keeps its 3. The car therefore
    // holds a copy, and changing it must not reach the table.
    EXPECT_EQ(fuel.CurPartDic.at("5")->Order, -1);
    EXPECT_EQ(fuel.CurPartDic.at("6")->Order, 2);
    EXPECT_EQ(GameData::PartDataAllDic.at("50000")->Order, 3);

    // A pedal car's repairs are drawn at random. Were the seven sets equally likely, the chance
    // that 200 draws miss one would be far below one in a billion.
    std::set<std::string> pedalRepairs;
    for (int i = 0; i < 200; ++i) pedalRepairs.insert(repairsOf(car("pedal")));
    EXPECT_EQ(pedalRepairs.size(), 7u);
    EXPECT_TRUE(pedalRepairs.contains("Bubble Water SheetMetal Rust Scratch "));
}

TEST_F(SmallWorkshop, AColourThatTheTypeLacksShowsAsItsFirst) {
    CarData::StaticColor = 2;
    // `0000FF00` has eight digits, the last two being alpha, hence blue with alpha 0. The six
    // digits of `FF0000` give an alpha of 1.
    EXPECT_EQ(car("fuel").Color(), glm::vec4(0, 0, 1, 0));
    CarData::StaticColor = 4;
    // The index 4 is kept although the type has no such colour; only the colour shown falls back
    // to the first.
    EXPECT_EQ(car("fuel").ColorIndex, 4);
    EXPECT_EQ(car("fuel").Color(), glm::vec4(1, 0, 0, 1));
}

TEST_F(SmallWorkshop, ScoresAndValues) {
    CarData fuel = car("fuel");
    // A map of parts to try, one of them with an id that the table does not know.
    PartMap tried{{"8", GameData::PartDataAllDic.at("turbo")},
                  {"1", std::make_shared<PartData>(PartData{.Id = "lost"})}};
    EXPECT_EQ(fuel.GetTotalBaseScore(), 65);
    EXPECT_EQ(fuel.GetTotalScore(), 65 + 2 * 4);
    // The tried parts take the place of the car's own instead of adding to them: 65 + 2 * 7 = 79,
    // without the 8 points of the part it has. The unknown part counts for nothing.
    EXPECT_EQ(fuel.GetTotalScore(&tried), 65 + 2 * 7);

    fuel.CarStar = std::make_shared<CarStar>(CarStar{.Star = 3});
    // The base price is 1200. 113 and 150 percent give 1356 and 1800, but 84 percent gives 1007
    // and not 1008: the product falls just short in floating point and the fraction is cut off.
    // Rounding or integer arithmetic would change this price.
    for (auto [percent, value] : {std::pair{84, 1007}, {113, 1356}, {150, 1800}}) {
        GameData::CarStarLevelProfitDic[3]["2"] = percent;
        EXPECT_EQ(GameData::CarReallyPrice(fuel), value);
    }
    // A fixed price takes precedence over the one worked out from stars and percent.
    fuel.StaticSellPrice = 5;
    EXPECT_EQ(GameData::CarReallyPrice(fuel), 5);
}
