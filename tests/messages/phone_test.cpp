/*
 * Plays the phone's chats and its list through scripts, then compares what is left with what each
 * way through should leave: the listed orders, the currencies, the cars and the widgets on screen.
 * A typical test lists an order, plays its chat up to the job, calls comeBack in place of the room
 * that would do the job, and plays the rest. Orders, money and cars live in static tables, so the
 * loops over cases build a new game for each case. Scripts report trouble as text, and run stops
 * its own body on it, not the test that called it.
 */
#include "car/pictures/car_photo.h"
#include "core/cars/car_stock.h"
#include "core/market/market.h"
#include "core/messages/message_clock.h"
#include "core/messages/order_debt.h"
#include "core/tasks/tasks.h"
#include "engine/space/prop.h"
#include "framework/game/sale_button.h"
#include "framework/widgets/ui_layer.h"
#include "messages/chat/answers.h"
#include "messages/phone_game.h"
#include "support/screen_check.h"
#include <set>

TEST(phone, ARepairIsHandedOverAndPaidWithItsCashDoubled) {
    PhoneGame game;
    MessagePtr order = game.read("S_Old_Jatta");
    // Fixed numbers in place of the order's own make the sums below exact: the video turns 100
    // Gold into 200, while Popularity stays at 20.
    order->RewardDic = {{"Gold", 100}, {"Popularity", 20}};
    game.run("play chat \n wait scene Repair and playing \n wait gone LineRoot");
    EXPECT_EQ(GameData::CurCar, order->SelfCar);
    // The phone is only hidden during the repair and still holds the chat. Neither a close event
    // from another popup nor the back key may destroy it, because comeBack calls straight into it.
    ZubEvents::uiButtonClickEvent("BaseClosePop");
    ZubEvents::removeClosedEvent();
    game.run("back \n wait 1");
    ASSERT_TRUE(game.phone()) << "nothing but the yard closes the hidden phone";

    game.comeBack();
    // The swipe starts and ends on either side of ClaimBtn and must not count as a tap on it. If
    // it claimed the plain reward, the cash below would be 100 and not 200.
    game.run("play chat answers 1 \n back \n drag ClaimBtn by -90 0 ClaimBtn by 90 0 in 0.2 \n wait 1");
    game.run("tap BtnCanvas/RvBtn \n wait gone ComDialogPopup");
    EXPECT_EQ(game.cash(), 200);
    EXPECT_EQ(game.fame(), 20);
    EXPECT_FALSE(Messages::isListed("S_Old_Jatta") || Messages::CurMessage);
    EXPECT_EQ(Tasks::GetDailyTaskCount(GameTaskType::OderMsgCount), 1);
    // A count above 0 or blocked touches would outlive the phone and spoil the yard, so both are
    // checked after the popup has gone.
    EXPECT_EQ(*ZubUiLayer::AsTopCount, 0);
    EXPECT_TRUE(ui::takesTouches());
}

TEST(phone, CoversTheYardUntilTheLoadingScreenDoes) {
    // The two orders lead to different rooms, the workshop and the market, and both ways out have
    // to keep the yard covered.
    for (const char* order : {"S_Old_Jatta", "R_Car_Discount"}) {
        PhoneGame game;
        game.read(order);
        while (!GameManager::InLoading) game.run("tap OkBtn if reachable OkBtn \n wait 0.02");
        // Loading has only just begun here. A phone that faded at once would show the yard before
        // the loading screen hides it.
        game.run("wait 0.1");
        EXPECT_EQ(game.phone()->scaleParent->alpha, 1) << order;
        game.run("wait playing");
    }
}

TEST(phone, TheTutorialsChatsCannotBeLeftAndMoveItOn) {
    struct Case {
        const char* group;
        int step, stepAfter;
    };
    // The last two rows play the same chat. From step 70001 it moves the tutorial to 80000; from
    // 85000 the step has to stay where it is.
    for (auto [group, step, stepAfter] :
         {Case{"S_Old_Jatta", 30002, 79999}, {"S_Wash_wuling", 70001, 80000}, {"S_Wash_wuling", 85000, 85000}}) {
        PhoneGame game("en", step);
        game.read(group);
        // During the tutorial both buttons are absent, and the back key must not bring up the
        // question whose YesBtn would end the chat.
        if (!GameData::FtueFinished())
            game.run("expect gone DialogCloseBtn and gone DialogBackBtn \n back \n wait 1 \n expect gone YesBtn");
        // The first half runs up to the job, comeBack reports the job as done, and the second half
        // plays the customer's thanks to the end.
        game.run("play chat");
        game.comeBack();
        game.run("play chat");
        EXPECT_EQ(GameData::CurFtueStep, stepAfter) << group;
    }
}

TEST(phone, WaysOutOfAChat) {
    struct Case {
        const char *group, *way, *answer;
        bool keepsOrder, keepsPhone, keepsChat;
    };
    // YesBtn does not mean the same everywhere. After either button on the screen it drops the
    // R_Fix_wash order and closes the phone; after the back key it ends the chat but keeps both.
    // For S_Fat even the close button with YesBtn keeps the order.
    const Case cases[] = {
        {"R_Fix_wash", "tap DialogCloseBtn", "YesBtn", false, false, false},
        {"R_Fix_wash", "tap DialogCloseBtn", "NoBtn", true, false, false},
        {"R_Fix_wash", "tap DialogBackBtn", "YesBtn", false, false, false},
        {"R_Fix_wash", "tap DialogBackBtn", "NoBtn", true, true, false},
        {"R_Fix_wash", "tap DialogBackBtn", "CloseBtn", true, true, true},
        {"R_Fix_wash", "back", "YesBtn", true, true, false},
        {"S_Fat", "tap DialogCloseBtn", "YesBtn", true, false, false},
        {"S_Fat", "tap DialogCloseBtn", "StayBtn", true, true, true},
    };
    for (const Case& way : cases) {
        SCOPED_TRACE(formatText("{0}: {1}, {2}", way.group, way.way, way.answer));
        PhoneGame game;
        game.read(way.group);
        game.run(formatText("wait 4 \n {0} \n tap {1} \n wait 1", way.way, way.answer));
        EXPECT_EQ(Messages::isListed(way.group), way.keepsOrder);
        EXPECT_EQ(bool(game.phone()), way.keepsPhone);
        EXPECT_EQ(bool(Messages::CurMessage), way.keepsChat);
        // The car built for the chat's pictures has to live exactly as long as the chat. One left
        // behind would still be found here after CurMessage is gone.
        EXPECT_EQ(bool(game.world.root().findBelow<ComCarCreateRT>()), way.keepsChat);
    }
}

TEST(phone, ARefusalDropsTheOrderAndCannotBeInterrupted) {
    PhoneGame game;
    game.read("R_Fix_wash");
    // The back key comes 0.6 after the refusal, while the customer's reply is still due. A
    // question opened now could end the chat before the order is dropped.
    game.run("tap \"The sponge is on strike.\" \n wait 0.6 \n back \n wait 0.5 \n expect gone YesBtn");
    game.run("wait text \"No hard feelings.\" \n expect not chat");
    EXPECT_FALSE(Messages::isListed("R_Fix_wash"));
    EXPECT_TRUE(ui::takesTouches());
}

TEST(phone, WorkIsLostNeitherByARefusalNorByLeaving) {
    // Work shows in two ways: as a State of 1, or as a single finished operation on a car whose
    // order is otherwise untouched. Either has to protect the order.
    for (bool isDone : {true, false}) {
        PhoneGame game;
        MessagePtr order = Messages::AddMessage("R_Fix_wash");
        if (isDone) order->State = 1;
        else order->SelfCar->AllOpeList[0]->IsFinished = true;
        game.run("open chat R_Fix_wash \n tap \"The sponge is on strike.\" \n wait text \"No hard feelings.\"");
        // That the chat opens a second time already shows that the refusal kept the order. YesBtn
        // would drop an R_Fix_wash without work, as in WaysOutOfAChat, but not this one.
        game.run("open chat R_Fix_wash \n wait 4 \n tap DialogCloseBtn \n tap YesBtn \n wait gone ComDialogPopup");
        EXPECT_TRUE(Messages::isListed("R_Fix_wash")) << isDone;
    }
}

TEST(phone, AVideoForAnOrderIsNotAskedForAgain) {
    PhoneGame game;
    MessagePtr order = game.read("S_Crash_4S");
    // The chat is left right after the video, before an answer is chosen, so what the video earned
    // has to be kept with the order and not with the open chat.
    game.run("play chat answers 0 \n tap RvBtn \n back \n tap YesBtn \n wait not chat \n open chat S_Crash_4S");
    game.run("play chat answers 0 \n expect gone RvBtn \n tap \"10,000. Car and nerves.\" \n play chat");
    game.comeBack();
    game.run("play chat");
    // The sum has two parts: 10000 from the chosen answer and the order's own Gold, each paid
    // once.
    EXPECT_EQ(game.cash(), 10000 + order->RewardDic.at("Gold"));
}

TEST(phone, ACarThatThePlayerWasSentToBuyIsBoughtOnce) {
    for (bool isSold : {false, true}) {
        PhoneGame game;
        CarPtr car = LoadedGame::ownCar();
        MessagePtr order = Messages::AddMessage("R_Car_sell");
        // CarBuyNum links the order to a car by its purchase number. Set before the chat opens, it
        // makes the order look as if the player had already been to the market for it.
        order->CarBuyNum = std::to_string(car->BuyCarNum);
        // The player may also have sold that car before reading the order again. The order must
        // then still end and pay, without a second purchase.
        if (isSold) CarStock::Sell(car);
        // A refusal does not drop this order, since the next script opens the same chat again.
        game.run("open chat R_Car_sell \n tap \"My yard is full.\" \n wait text \"No hard feelings.\"");
        game.run("open chat R_Car_sell \n play chat answers 0 \n expect gone RvBtn \n play chat");
        // No trip to the market may follow. Both the scene and InLoading are checked, because a
        // load that has only begun would still show the yard as the scene.
        EXPECT_TRUE(GameManager::inScene(SceneId::CarsSell) && !GameManager::InLoading);
        EXPECT_EQ(game.cash(), order->RewardDic.at("Gold"));
        // Only a car that is still owned passes to the forOrder channel; for one sold beforehand
        // the comparison expects any other channel.
        EXPECT_EQ(car->GetChanel == CarStock::forOrder, !isSold) << "it takes no place in the barn";
    }
}

TEST(phone, ARefusalDropsTheOrderAndLeavesThePlayerTheCarThatHeHasFound) {
    PhoneGame game;
    CarPtr car = LoadedGame::ownCar();
    Messages::AddMessage("R_Car_order")->CarBuyNum = std::to_string(car->BuyCarNum);
    game.run(
        "open chat R_Car_order \n tap \"Not this week, sorry.\" \n wait text \"No hard feelings.\" \n wait not chat");
    // Here the refusal does remove the order, unlike that of R_Car_sell above. The car must
    // survive it and still be found by its purchase number.
    EXPECT_FALSE(Messages::isListed("R_Car_order"));
    EXPECT_TRUE(CarStock::find(std::to_string(car->BuyCarNum)));
}

TEST(phone, TheListOfRepairsMarksWhatIsDoneAlready) {
    PhoneGame game;
    MessagePtr order = Messages::AddMessage("R_Fix1");
    // Finished before the chat opens, so the list has to read the state of the car and not what
    // was done during this chat.
    order->SelfCar->AllOpeList[0]->IsFinished = true;
    game.run("open chat R_Fix1 \n play chat answers 0");
    std::vector<bool> done;
    // Widgets are gathered in the order of the tree, which has to match AllOpeList. With three
    // operations and the first one finished, done would be true, false, false.
    for (auto& box : game.world.root().findAll<Widget>())
        if (box->look.starts_with("plate.")) done.push_back(box->look == "plate.done");
    ASSERT_EQ(done.size(), order->SelfCar->AllOpeList.size());
    EXPECT_EQ(std::ranges::count(done, true), 1);
    EXPECT_TRUE(done[0]);
}

TEST(phone, NoVideoIsOfferedForACarThatIsRepairedAlready) {
    PhoneGame game;
    MessagePtr order = Messages::AddMessage("R_Fix1");
    // With every operation finished there is nothing left to skip, so a video would buy the player
    // nothing.
    for (const OpePtr& operation : order->SelfCar->AllOpeList) operation->IsFinished = true;
    game.run("open chat R_Fix1 \n play chat answers 0 \n expect gone SkipBtn");
}

TEST(phone, ASkippedRepairIsPaidWithoutTheWorkshop) {
    PhoneGame game;
    MessagePtr order = game.read("R_Fix_wash");
    // The scene has to stay CarsSell to the end of the chat: the skip finishes the operations on
    // the car itself, which IsClear confirms below.
    game.run("tap SkipBtn \n play chat \n expect scene CarsSell");
    EXPECT_TRUE(order->SelfCar->IsClear());
    EXPECT_EQ(game.cash(), order->RewardDic.at("Gold"));
}

TEST(phone, APriceIsReturnedWhenTheChatIsLeftBeforeTheCarComes) {
    PhoneGame game;
    // The purse is far above the price, so that a drop below 1e6 can only mean that the price was
    // taken.
    ZubKeys::SetCurrency("Gold", 1e6f);
    game.read("R_Car_sell2");
    game.run("play chat answers 0 \n tap OkBtn");
    // Play stops at the first moment when the price is gone and the car has not come yet. Leaving
    // in this gap must give back the full sum, down to the last coin.
    ASSERT_TRUE(game.playUntil([&] { return game.cash() < 1e6f; }));
    game.run("tap DialogBackBtn \n tap NoBtn \n wait not chat");
    EXPECT_EQ(game.cash(), 1e6f);
    EXPECT_EQ(*ZubUiLayer::AsTopCount, 0);
}

TEST(phone, ABoughtCarIsMarkedForTheWorkshopBeforeTheRewardAndGoesThere) {
    PhoneGame game;
    ZubKeys::SetCurrency("Gold", 1e6f);
    MessagePtr order = game.read("R_Car_sell2");
    // Once the car is bought there is no way out but the reward: both the back and the close
    // button are gone.
    game.run("play chat answers 1 \n expect shown ClaimBtn and gone DialogBackBtn and gone DialogCloseBtn");
    // Ownership and InRepair are checked while ClaimBtn still waits, so the car does not depend on
    // the reward being claimed.
    EXPECT_TRUE(CarStock::owns(*order->SelfCar) && order->SelfCar->InRepair);
    game.run("play chat \n wait scene Repair");
    EXPECT_EQ(GameData::CurCar, order->SelfCar);
    EXPECT_FALSE(Messages::CurMessage);
}

TEST(phone, ASoldCarBringsWhatTheCustomerOffered) {
    PhoneGame game;
    CarPtr car = LoadedGame::ownCar("1002000", 1);
    MessagePtr order = game.read("R_Car_order2");
    // The customer offers twelve tenths of the car's price, so 5000 would make 6000. The same
    // figure has to appear in the chat and, with the order's Gold added, in the purse.
    float price = float(GameData::CarReallyPrice("1002000") * 12 / 10);
    game.run("wait text \"" + ZubKeys::GetStringStr(price) + " for it\" \n play chat");
    EXPECT_EQ(game.cash(), price + float(order->RewardDic.at("Gold")));
    EXPECT_FALSE(CarStock::owns(*car));
}

TEST(phone, AWrongAnswerIsTriedAgainOrEndsTheQuiz) {
    PhoneGame game;
    game.read("S_M4");
    const std::string answerWrongly = "tap \"A free starfish? Buy it!\" \n wait popup ComDialogQuestionPopup \n";
    // The video grants another try: the quiz starts over with no line left in LineItemDic, and the
    // same wrong answer can be tapped again below.
    game.run(answerWrongly + "tap ComDialogQuestionPopup/RvBtn \n wait shown ComDialogMessageReward");
    EXPECT_TRUE(game.phone()->LineItemDic.empty());
    // Neither the back key nor a swipe across CloseBtn may close the question, since closing it
    // costs the order. Only the plain tap at the end does so, and nothing is paid.
    game.run(answerWrongly + "back \n wait 1 \n drag CloseBtn by -40 0 CloseBtn by 40 0 in 0.2 \n wait 1 \n expect "
                             "popup ComDialogQuestionPopup \n tap CloseBtn \n wait not chat");
    EXPECT_FALSE(Messages::isListed("S_M4"));
    EXPECT_EQ(game.cash(), 0);
}

/// A question is the line at which it is asked.
TEST(phone, AQuizKeepsToItsQuestionUntilItIsAskedAgain) {
    PhoneGame game;
    // Gives the place of the first wrong answer on the screen, counted from 1 as the script
    // counts: index 0 becomes 1. An answer is wrong when the line that its Content leads to has
    // the type WrongAnswer.
    auto wrongAnswer = [&] {
        auto answers = game.phone()->node().findAll<ConDialogSelectItem>();
        auto isWrong = [](auto& answer) {
            return GameData::DialogLineDic.at(answer->SelfSelect.Content).Type == DialogType::WrongAnswer;
        };
        return std::ranges::find_if(answers, isWrong) - answers.begin() + 1;
    };
    Messages::AddMessage("Q_mouheqi");
    std::set<std::string> questions;
    for (int take = 0; take < 12; ++take) {
        // From the second take on, the chat is still open after the video, hence the condition.
        game.run("open chat Q_mouheqi if not chat \n play chat answers 0");
        // The last key in LineItemDic is the line shown latest, which is the question now being
        // asked.
        const std::string question = std::prev(game.phone()->LineItemDic.end())->first;
        questions.insert(question);
        game.run("tap DialogCloseBtn \n tap YesBtn \n wait gone ComDialogPopup");
        // Reading the saved file back replaces the orders in memory, so the question survives only
        // if it was written to the file.
        ASSERT_TRUE(GameData::readMessages(game.savedFile(GameData::MessageRecFile)));  // a new launch
        game.run("open chat Q_mouheqi \n play chat answers 0");
        EXPECT_TRUE(game.phone()->LineItemDic.has(question)) << take;
        // A wrong answer followed by a video has the quiz asked anew, which is the one point in
        // the loop where the question may change.
        game.run(
            formatText("tap ConDialogSelectItem:{0} \n tap ComDialogQuestionPopup/RvBtn \n wait 1", wrongAnswer()));
    }
    // At least three different questions in twelve takes show that the quiz does change when it is
    // asked again.
    EXPECT_GT(questions.size(), 2u);
}

TEST(phone, AnswersWaitForAFingerThatTapsOnAtTheHighestOfThem) {
    PhoneGame game;
    game.read("S_M4");
    game.run("wait reachable ConDialogSelectItem:3 within 30 \n wait 2");
    auto highest = game.phone()->node().findBelow<ConDialogSelectItem>();
    EXPECT_FALSE(game.phone()->isTappedOn());
    // Half the height less 1 from the middle: on an answer 80 high that is 39, just inside its
    // edge. A finger there counts as tapping on, although it lies on an answer.
    game.pressAt(ui::pointAt(ui::placeOf(&highest->node(), vec2(0, ui::sizeOf(&highest->node()).y / 2 - 1))));
    EXPECT_TRUE(game.phone()->isTappedOn());
}

/// Beside it stands an answer for a video, which brings up to six times as much.
TEST(phone, OnlyATapThatIsMeantTakesTheLowerPay) {
    struct Case {
        const char* group;
        int place;
        bool isAskedAfterTheJob;
    };
    for (auto [group, place, isAskedAfterTheJob] :
         {Case{"S_Mini", 1, true}, {"S_Beatles", 2, true}, {"S_86", 2, false}, {"R_Car_sell", 2, false}}) {
        SCOPED_TRACE(group);
        PhoneGame game;
        MessagePtr order = game.read(group);
        if (isAskedAfterTheJob) {
            game.run("play chat");
            // An order to find a car has none of its own yet, so the test supplies one of the
            // wanted type before the phone hears that the job is done.
            if (order->Type == PhoneMessageType::FindCar) order->SelfCar = LoadedGame::newCar(order->CarType);
            game.comeBack();
        }
        const std::string key = formatText("ConDialogSelectItem:{0}/OkBtn", place);
        // Twenty rounds of quick taps, on the key whenever it can be reached and on a fixed point
        // of the screen, imitate a player who hurries through the chat. None of them may take the
        // answer.
        game.run("repeat 20 \n tap " + key + " if reachable " + key + "\n tap 384 1300 \n wait 0.9 \n end");
        // After a pause, a swipe from 150 left of the key to 150 right of it must leave it in
        // place too. Only the single tap that follows takes it.
        game.run("wait 1.4 \n drag " + key + " by -150 0 " + key + " by 150 0 in 0.25 \n wait 1 \n expect reachable " +
                 key);
        game.run("tap " + key + "\n wait 0.5 \n expect not reachable " + key);
    }
}

TEST(phone, NoQuizIsWonByAlwaysTappingTheSameKey) {
    LoadedGame game;
    std::set<int> placesOfRightAnswers;
    // Follows each answer of the quiz to its target line and notes the answer's Order if that line
    // is the right one. The set keeps each place once, so places 1, 3, 1, 2 would give a size of
    // 3.
    for (auto& [id, line] : GameData::DialogLineDic)
        for (const DialogSelect& answer : line.SelectList)
            if (auto* target = GameData::DialogLineDic.find(answer.Content);
                id.starts_with("Q_mouheqi") && target && target->Type == DialogType::RightAnswer)
                placesOfRightAnswers.insert(answer.Order);
    EXPECT_EQ(placesOfRightAnswers.size(), 3u);
}

TEST(phone, TheDiscountsPopupFitsEveryLanguage) {
    auto popup = [](LoadedGame&) {
        // The popup shows the current sale, so the sale has to be set before it opens.
        Tasks::SetSaletTask(*Messages::GetMessage("R_Car_Discount"));
        return openPopup("_Popup/GameCarSalePopup");
    };
    EXPECT_EQ(flawsOf(popup), "");
    auto completed = [&](LoadedGame& game) {
        auto opened = popup(game);
        // The count is changed after the popup has opened, so the completed state has to appear in
        // a popup that already stands on the screen.
        Tasks::CarSaleTask.NowBuyCount = 3;
        return opened;
    };
    EXPECT_EQ(flawsOf(completed), "");
}

TEST(phone, ADiscountStartsItsSaleAndTakesItsButtonAway) {
    PhoneGame game;
    MessagePtr order = game.read("R_Car_Discount");
    game.run("wait shown GameSaleBtnItem \n expect text \"0/3\" \n wait text \"Too much?\"");
    // The button already exists and counts 0/3, but at scale 0 it takes no room while the customer
    // is shown.
    EXPECT_EQ(GameManager::Instance->SaleBtnItem->node().scale, vec3(0)) << "it lies on the customer's face";
    game.run("play chat \n wait scene BuyScene");
    // The sale, the level at which the market opens and the order must agree on one type of car;
    // otherwise the player would arrive at cars without the discount.
    EXPECT_TRUE(Tasks::CarSaleTask.appliesTo(order->CarType));
    EXPECT_EQ(Market::CurLevel, order->CarType);
    EXPECT_TRUE(Market::withoutDeposit);
    EXPECT_FALSE(GameManager::Instance->SaleBtnItem || Messages::CurMessage);
}

TEST(phone, ADragTurnsAPhotoAndATapPutsItBack) {
    PhoneGame game;
    game.read("S_Old_Jatta");
    game.run("play chat answers 0 \n tap ImageBtn \n wait popup ComDialogTexturePopup");
    auto orbit = game.world.root().findBelow<ComCarCreateRT>()->CamYaw;
    float yaw = orbit->yaw;
    game.run("drag 200 700 500 700 \n wait 1 \n expect popup ComDialogTexturePopup");
    EXPECT_NE(orbit->yaw, yaw);
    // The finger slides 18 each way, about 25 in all, and still counts as a tap. The drag of 300
    // above turned the car and left the popup open.
    game.run("press 384 700 \n move 402 718 in 0.1 \n release \n wait gone ComDialogTexturePopup");
    EXPECT_EQ(orbit->yaw, yaw) << "thumbs slide as they tap";
}

TEST(phone, EachPhotoSetIsAnotherPlaceWhetherThePhotoTurnsOrNot) {
    LoadedGame game;
    auto placeOf = [](int index, bool still) {
        return ComCarCreateRT::Create(LoadedGame::newCar("1001000"), index, still)->node().findBelow<Place>()->model;
    };
    std::set<std::string> places;
    // A set keeps equal models once, so nine entries mean that no two photo sets share a place.
    for (int index = 1; index <= 9; ++index) places.insert(placeOf(index, false));
    EXPECT_EQ(places.size(), 9u);
    EXPECT_EQ(placeOf(2, true), placeOf(2, false));
    EXPECT_EQ(placeOf(10, true), placeOf(1, true)) << "a set that does not exist";
}

TEST(PhoneList, ARefreshFillsTheOrdersForCoins) {
    PhoneGame game;
    Messages::AddMessage("R_Fix1");
    // The first tap on GemRefreshBtn adds nothing: one order of three remains.
    game.run("tap MessageBtn \n tap GemRefreshBtn \n expect text OrderCount \"1/3\" and text StoryCount \"0/2\"");
    EXPECT_FALSE(Messages::HaveNewMessage);
    game.run(
        "give currency Gem 7 \n wait 1 \n tap GemRefreshBtn \n wait text OrderCount \"3/3\" \n expect gone RefreshRow");
    // 7 given and 2 left: the refresh costs 5 in all, however many places it fills, here two.
    EXPECT_EQ(ZubKeys::GetCurrency("Gem"), 2);
    EXPECT_EQ(game.phone()->MessageItemList.size(), 3u);
    // A full list has no RefreshRow. Deleting an order makes room again, and the clock has to
    // start running for it.
    Messages::deleteMessage(GameData::MessageItemList[0]);
    game.run("wait text RefreshClock \"09:58\"");
}

TEST(PhoneList, OnlyAnUnlockedWallpaperCanBeChosen) {
    PhoneGame game;
    game.run("tap MessageBtn \n wait 1 \n expect gone SkinBtn");
    GameData::SetDialogSkinUnlockState(2, 1);
    // The script counts items from 1 and the game counts skins from 0. Item 2 is skin 1, still
    // locked, and item 3 is skin 2, the one unlocked above.
    game.run("tap SkinBtn \n tap ComDialogSkinItem:2 \n wait text \"comes with an event\"");
    EXPECT_EQ(GameData::DialogSkin, 0);
    game.run("tap ComDialogSkinItem:3");
    EXPECT_EQ(game.phone()->Wallpaper->sprite, "_dialog/skin_2");
}

TEST(PhoneList, ScreensFitEveryLanguage) {
    auto list = [](LoadedGame&) {
        GameData::CurFtueStep = 100000;
        for (const char* group : {"S_Fix_Jesko", "R_Fix_crash"}) Messages::AddMessage(group);
        return openPopup("_Popup/ComDialogPopup");
    };
    EXPECT_EQ(flawsOf(list), "");
    for (const char* popup : {"ComDialogQuestionPopup", "ComDialogLeavePopup_Order", "ComDialogLeavePopup_Story"})
        EXPECT_EQ(flawsOf(std::string("_Popup/") + popup, {"de", "ru"}), "") << popup;
}

TEST(phone, TheLargestRewardAndTheCarsPriceFitAboveTheChat) {
    auto chat = [](LoadedGame& game) {
        LoadedGame::reachLevel(15);
        auto phone = openPopup("_Popup/ComDialogPopup");
        game.play(1);
        // The chat is started directly on the popup, after a second in which it can settle; four
        // more let the customer, the reward and the price appear before the screen is judged.
        ComDialogPopup::Instance->ProcessStartDialog(Messages::AddMessage("S_Supra_Ilvane"));
        game.play(4);
        return phone;
    };
    EXPECT_EQ(flawsOf(chat, allLanguages), "");
}
