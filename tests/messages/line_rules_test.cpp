/*
 * Checks the rules behind the chats without a phone: which words and which next line an order
 * gets, what it pays and how a story goes on, with emoji texts and flying comments at the end. The
 * chat tests go through begin, which lists an order and makes it Messages::CurMessage. LineRules
 * then works on that order and on globals such as RefitType and CurRandomLineTag, so a rule has to
 * be asked while its own order is the current one.
 */
#include "core/cars/repair.h"
#include "core/messages/message_clock.h"
#include "core/scene_id.h"
#include "core/tables/order_tables.h"
#include "events/trophy/bullet_screen.h"
#include "framework/game/game_manager.h"
#include "messages/chat/emoji_text.h"
#include "messages/rules/order_deal.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>
#include <map>

namespace {
const DialogLine& line(const std::string& id) { return GameData::DialogLineDic.at(id); }

MessagePtr begin(const std::string& group) {
    LineRules::beginChat(Messages::AddMessage(group));
    return Messages::CurMessage;
}
}

TEST(LineRules, AChatKeepsToOneTaleAndALineToItsWords) {
    LoadedGame game;
    auto variant = [](const char* tag, const char* words) { return DialogLine{.Tag = tag, .DialogTxt = words}; };
    GameData::RandomLineDic["why"] = {variant("1", "hen"), variant("2", "goat"), variant("3", "cat")};
    // The tags tie the two tables together: after hen, tag 1, comes bye hen. Cat has tag 3, which
    // this table lacks, so the line tagged 999 serves. The tables are sorted differently, so that
    // a choice by position would fail.
    GameData::RandomLineDic["bye"] = {variant("999", "bye"), variant("2", "bye goat"), variant("1", "bye hen")};
    const DialogLine why{.Id = "a", .RandomTxt = "why"}, bye{.Id = "b", .RandomTxt = "bye"};
    for (int chat = 0; chat < 30; ++chat) {
        begin("R_Fix1");
        std::string animal = LineRules::Text(why);
        EXPECT_EQ(LineRules::Text(bye), animal == "cat" ? "bye" : "bye " + animal);
        EXPECT_EQ(LineRules::Text(why), animal);
    }
}

TEST(LineRules, AQuizKeepsToTheQuestionThatItHasDrawn) {
    LoadedGame game;
    const DialogLine toss{
        .Id = "toss", .Type = DialogType::ShowSelection, .SelectList = {{.Content = "hen"}, {.Content = "goat"}}};
    std::map<std::string, int> drawn;
    for (int order = 0; order < 30; ++order) {
        begin("Q_Car_Ad");
        // The first reading draws and the order keeps the result. With even odds each animal comes
        // about 15 times in 30 orders, so 5 or fewer would point to a lopsided draw.
        const std::string animal = LineRules::nextLine(toss);
        ++drawn[animal];
        for (int reading = 0; reading < 5; ++reading) EXPECT_EQ(LineRules::nextLine(toss), animal);
    }
    EXPECT_GT(drawn["hen"], 5);
    EXPECT_GT(drawn["goat"], 5);
}

TEST(LineRules, OrdersKeepComingForMonthsAndNoTaleReturnsSoon) {
    LoadedGame game;
    GameData::CurFtueStep = 100000;
    game.reachLevel(6);
    LoadedGame::ownCar();
    std::map<std::string, std::vector<std::string>> told;
    for (int day = 0; day < 120; ++day) {
        game.now = game.now + days;
        MessageClock::runSecond();
        ASSERT_EQ(Messages::loopOrderCount(), Messages::loopOrderLimit) << "on day " << day;
        // Walks over a copy, because deleteMessage changes the list itself. Emptying it makes room
        // for the orders of the next day.
        for (MessagePtr order : std::vector(GameData::MessageItemList)) {
            LineRules::beginChat(order);
            // Follows the chat only until a tale has been drawn or no line is next. Text is what
            // draws the tale, so it is called on a line before the next one is looked up.
            for (auto* next = &line(order->CurGroup().StartDialog); next && Messages::CurRandomLineTag.empty();
                 next = GameData::DialogLineDic.find(LineRules::nextLine(*next)))
                LineRules::Text(*next);
            if (!Messages::CurRandomLineTag.empty()) told[order->DialogGroup].push_back(Messages::CurRandomLineTag);
            Messages::deleteMessage(order);
        }
    }
    EXPECT_GE(told.size(), 6u);
    for (auto& [group, tales] : told)
        for (size_t turn = 2; turn < tales.size(); ++turn)
            EXPECT_TRUE(tales[turn] != tales[turn - 1] && tales[turn] != tales[turn - 2]) << group;
}

TEST(LineRules, ACustomersPhotoShowsTheCarAsItCame) {
    LoadedGame game;
    GameData::CurFtueStep = 100000;
    const PartPtr paint = GameData::PartDataAllDic.at("30005");
    for (std::string group : {"S_Dunmarsh_god", "R_Fix_wash", "R_Modify_car"}) {
        // The leading colons are needed: with a std::string as argument, std::begin would be found
        // as well and would fit better.
        CarPtr car = ::begin(group)->SelfCar;
        const std::string came = toJson(*car);
        for (const OpePtr& repair : car->AllOpeList) repair->IsFinished = true;
        car->CurPartDic[groupKey(paint->Type)] = paint;
        car->WheelWide = 800;
        const std::string worked = toJson(*car);
        // The work has changed repairs, paint and wheels, yet the picture must equal the car as it
        // was before. The second check makes sure that carOf has not reset the order's own car to
        // get there.
        EXPECT_EQ(toJson(*LineRules::carOf({})), came) << group;
        EXPECT_EQ(toJson(*car), worked) << group;
    }
    LoadedGame::ownCar();
    begin("R_Car_Lumbra2")->SelfCar->CurPartDic[groupKey(paint->Type)] = paint;
    EXPECT_EQ(LineRules::carOf({}), Messages::CurMessage->SelfCar) << "the player's own is for sale as it stands";
}

TEST(LineRules, ATuningOrderPaysForItsWishAndKeepsToIt) {
    LoadedGame game;
    const DialogLine& wish = line("R_Modify_car_1_1");
    for (int level = 1; level <= 15; ++level) {
        game.reachLevel(level);
        for (int chat = 0; chat < 12; ++chat) {
            begin("R_Modify_car");
            const std::string words = LineRules::bubbleText(wish);
            const PartType first = Messages::RefitType;
            // Replaces the messages in memory with the saved ones, so this holds only if the wish
            // was saved when it was told. The order must be fetched anew, since the list now has
            // other objects.
            ASSERT_TRUE(GameData::readMessages(game.savedFile(GameData::MessageRecFile)));  // a new launch
            MessagePtr order = GameData::MessageItemList.back();
            EXPECT_TRUE(Messages::paysFor(*order, first)) << level << " " << int(first);
            LineRules::beginChat(order);
            EXPECT_EQ(LineRules::bubbleText(wish), words);
            EXPECT_EQ(Messages::RefitType, first);

            // An unknown tale has to give way to one that the order really pays for, which is
            // written back to Tale and kept at the second reading.
            order->Tale = "of another build";
            for (int reading = 0; reading < 2; ++reading) {
                LineRules::beginChat(order);
                LineRules::bubbleText(wish);
            }
            EXPECT_TRUE(Messages::paysFor(*order, Messages::RefitType));
            EXPECT_EQ(order->Tale, Messages::CurRandomLineTag);
            Messages::deleteMessage(order);
        }
    }
}

TEST(LineRules, AWishThatAnOlderBuildForgotIsToldByThePartThatWasPaid) {
    LoadedGame game;
    game.reachLevel(9);
    MessagePtr order = begin("R_Modify_car");
    CarData& car = *order->SelfCar;
    // Clears the tale, so that the wish can be told only from what has been changed on the car.
    auto wishIs = [&](PartType paid) {
        order->Tale.clear();
        LineRules::beginChat(order);
        LineRules::bubbleText(line("R_Modify_car_1_1"));
        return Messages::RefitType == paid;
    };
    for (const char* id : {"30002", "40002", "110002", "20002", "10002", "60002", "70002", "90002"}) {
        PartMap asItCame = car.CurPartDic;
        PartPtr part = GameData::PartDataAllDic.at(id);
        car.CurPartDic[groupKey(part->Type)] = part;
        EXPECT_TRUE(wishIs(part->Type)) << id;
        car.CurPartDic = asItCame;
    }
    // The suspension shows in the height of the body and not in the part map.
    car.BodyHeight = car.DefaultBodyHeight + 200;
    EXPECT_TRUE(wishIs(PartType::Suspension));
}

/// Else the customer would pay for it, and his order could not be refused.
TEST(LineRules, ThePartWithWhichACarComesToBeTunedWasNotPaidByThePlayer) {
    LoadedGame game;
    GameData::orderCars["R_Modify_car"].part = "90006";
    MessagePtr order = begin("R_Modify_car");
    EXPECT_EQ(order->SelfCar->CurPartDic.at(groupKey(PartType::ExhaustPipe))->Id, "90006");
    EXPECT_FALSE(order->holdsPaidParts());
}

TEST(LineRules, TheArticleFitsTheCar) {
    struct Case {
        const char *language, *words, *beforeVowel;
    };
    const std::vector<Case> cases{
        {"en", "A #! Grandma #!", "An #! Grandma #!"},
        {"it", "\"A #\"", "\"An #\""},  // these chats are English
        {"fr", "Ma #. Ta #. «\u00a0sa #\u00a0»", "Mon #. Ton #. «\u00a0son #\u00a0»"},
        {"fr", "🙂La # de la #. Une #, voilà #.", "🙂L'# de l'#. Une #, voilà #."},
        {"fr", "Quel modèle # ! Un schéma # ?", "Quel modèle # ! Un schéma # ?"},  // only a whole word is an article
        {"fr", "D'la #. D’la #. Ta\u00a0#.", "D'l'#. D’l'#. Ton\u00a0#."},
        {"en", "Voilà: a\u00a0#", "Voilà: an\u00a0#"},
        {"es", "A #", "A #"},
    };
    for (auto& [language, words, beforeVowel] : cases) {
        LoadedGame game(language);
        // The # stands for the car's name both ways: it becomes the placeholder before the rule
        // runs, and the name that comes out becomes # again. One row thus serves two cars:
        // Edelmark begins with a vowel and must give the third column, while Kandrik must leave
        // the words as they were.
        auto said = [&](const char* chat, const char* car) {
            begin(chat);
            const DialogLine line{.DialogTxt = replaceText(words, "#", "[车名替换]")};
            return replaceText(LineRules::bubbleText(line), car, "#");
        };
        EXPECT_EQ(said("S_C63_gift", "Edelmark Habicht"), beforeVowel);
        EXPECT_EQ(said("S_Old_Jatta", "Kandrik Wren"), words);
    }
    LoadedGame game;
    GameData::AllCarConfigurationDic[begin("S_C63_gift")->SelfCar->Type].defaultName = "Élan";
    EXPECT_EQ(LineRules::bubbleText({.DialogTxt = "A [车名替换]"}), "An Élan");
}

TEST(LineRules, ACheapRacerCostsLessThanAQuickOne) {
    LoadedGame game;
    begin("S_Race");
    LineRules::afterBubble(line("S_Race_3_2"));
    // Read before the next call, which puts another car type into the same order.
    int cheap = GameData::CarReallyPrice(Messages::CurMessage->CarType);
    LineRules::afterBubble(line("S_Race_3_3"));
    EXPECT_LT(cheap, GameData::CarReallyPrice(Messages::CurMessage->CarType));
}

TEST(LineRules, RedPacks) {
    LoadedGame game;
    struct Case {
        const char *group, *line;
        float shareOfListPrice, cash;
    };
    for (auto [group, id, share, cash] : {Case{"S_Mustang", "S_Mustang_4_5", 0.2f, 0},
                                          {"S_Dont_chat", "S_Dont_chat_2_4", -0.8f, 0},
                                          {"S_Fix_Jesko", "S_Fix_Jesko_3_4", 0, 100000},
                                          {"S_R8", "S_R8_1_10", 0, -540000},
                                          {"S_Fat", "without a rule", 0.1f, 0}}) {
        float listPrice = float(GameData::CarReallyPrice(begin(group)->CarType));
        // The amount is a share of the car's list price plus a fixed sum, and below zero the
        // player pays. A share of -0.8 on a car listed at 50000 gives -40000.
        EXPECT_FLOAT_EQ(LineRules::redPackOf({.Id = id}).amount, listPrice * share + cash) << id;
    }
    MessagePtr order = begin("S_Civic_Wash");
    order->SelfCar->AllOpeList = {OpeData::Make(OpeType::Ignition)};
    EXPECT_EQ(LineRules::redPackOf(line("S_Civic_Wash_3_4")).amount, 0);
}

TEST(LineRules, TheBillForAPaintIsFixedOnItsButtonAndPaidInTheRedPack) {
    LoadedGame game;
    MessagePtr order = begin("S_911");
    PartPtr paint = GameData::PartDataAllDic.at("30007");
    Repair::PartChangeDic["3"] = paint;
    float bill = 2 * float(paint->CostValue);
    EXPECT_EQ(LineRules::payAhead(order->CurGroup().EndDiaglog).at("Gold"), bill);
    EXPECT_EQ(Messages::TotalScore, 0) << "looking ahead changes nothing";

    std::string button = LineRules::buttonText({.Content = "S_911_1_22"});
    // The paint is taken away once the button is written. The bubble and the red pack must repeat
    // the button's sum, as they can no longer work it out from the parts.
    Repair::PartChangeDic.clear();
    EXPECT_TRUE(button.starts_with(ZubKeys::GetStringStr(bill))) << button;
    EXPECT_EQ(LineRules::bubbleText(line("S_911_1_22")), button);
    EXPECT_EQ(LineRules::redPackOf(line("S_911_1_24")).amount, bill);
}

TEST(OrderDeal, StoriesGoOn) {
    LoadedGame game;
    begin("S_Golf_R");
    OrderDeal::refuse();
    EXPECT_EQ(Messages::DelayMessageId, "S_86");
    EXPECT_EQ(Messages::DelayMessageTime.get() - GameData::NowTime(), 300);

    MessagePtr gift = begin("S_Old_Jatta2");
    // Completing this order hands its car to the player, kept under its BuyCarNum, and queues the
    // next story.
    EXPECT_EQ(OrderDeal::Complete(), gift->SelfCar);
    EXPECT_TRUE(GameData::SaveData->AllCarDic.has(std::to_string(gift->SelfCar->BuyCarNum)));
    EXPECT_EQ(Messages::queuedMessages(), std::vector<std::string>{"S_Huge_Fit"});
}

TEST(EmojiText, TheLongestEmojiWinsAndTagsGoBothWays) {
    LoadedGame game;
    game.addFile("Emoji/Table.xml", R"(<EmojiTextManager>
        <EmojiItem emojiFileNames="1f642" textTag="{emoji:1}"/><EmojiItem emojiFileNames="1f642-2194" textTag="{emoji:2}"/>
        <EmojiItem textTag="{emoji:1}" sprite="Icons/ico_fame" type="1"/></EmojiTextManager>)");
    auto emoji = EmojiTextManager::Instance();
    auto text = game.world.root().addChild("Words")->add<Text>();
    // The smile with the arrow is one entry of the table and wins over the smile alone. Tag 7 is
    // asked for but has no entry, so it stays as text.
    emoji->SetChatTextEmoji(*text, "好🙂↔{emoji:1}{emoji:7}", "1|7");
    EXPECT_EQ(text->text, "好<sprite=Emoji/1f642-2194><sprite=Emoji/1f642>{emoji:7}");
    EXPECT_EQ(emoji->ConvertInputFieldText("🙂 🙂↔"), "{emoji:1} {emoji:2}");
    // Type 1 has its own entry for the same tag, so the number passed here decides which sprite is
    // shown.
    emoji->SetUITextThatHasIconByAtlas(*text, "a{emoji:1}", 1);
    EXPECT_EQ(text->text, "a<sprite=Icons/ico_fame>");
}

TEST(FlyingComments, AreReusedAndEndWithTheYard) {
    LoadedGame game;
    GameManager::CurSceneIndex = int(SceneId::CarsSell);
    auto screen = create<BulletScreenControl>("_Events/BulletScreen");
    game.frames(2);
    screen->ShowBulletScreen("First!", 2);
    game.play(0.6);
    EXPECT_TRUE(game.sees("First!"));
    game.play(1.5);
    screen->ShowBulletScreen("Second", 2);
    // The second comment has taken the item that the first gave back, and flies at the next
    // height.
    EXPECT_TRUE(screen->IdleBulletScreenItems.empty());
    EXPECT_EQ(screen->UseBulletScreenItems.at(0)->ScaleRoot->position.y, screen->BulletScreenHeights[1]);

    // Away from the yard a comment shown at once is lost, while one that was added as a pop waits
    // for the return. The single idle item proves that Dropped was given none of its own.
    ZubEvents::SceneLoadAc(SceneId::Repair);
    screen->ShowBulletScreen("Dropped", 2);
    screen->AddBulletScreenPop("Kept", 2);
    game.play(3);
    EXPECT_EQ(screen->IdleBulletScreenItems.size(), 1u);
    ZubEvents::SceneLoadAc(SceneId::CarsSell);
    game.play(0.6);
    EXPECT_TRUE(game.sees("Kept"));
    EXPECT_EQ(screen->UseBulletScreenItems.size(), 1u);
}
