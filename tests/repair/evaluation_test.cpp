/*
 * Checks the popups around a repair: the evaluation with its counting digits, profit and verdict,
 * and the offers to replace a missing part or skip an operation. A test creates the popup, hands
 * it a car or an operation before playing time, and then reads the widgets or collects the answers
 * sent through its callbacks. The slower tests look for layout flaws in the supported languages.
 */
#include "repair/evaluation.h"
#include "repair/operation_offers.h"
#include "support/launched_game.h"
#include "support/screen_check.h"
#include <gtest/gtest.h>

namespace {
CarPtr carWorth(int value, int paid) {
    CarPtr car = LoadedGame::newCar();
    car->StaticSellPrice = value;
    car->BuyPrice = car->GetPrice = paid;
    return car;
}

// Reads the number off the scroll positions: a strip moved by 13 digit heights shows 3. Rounding
// absorbs what the animation leaves over.
std::string odometer(GameEvaluatePopup& popup) {
    std::string digits;
    for (auto& wheel : popup.Odometer->findAll<ComNumberScroll>())
        digits += std::to_string(std::lround(wheel->GroupRoot->position.y / wheel->NumberUiLength) % 10);
    return digits;
}
}

TEST(Evaluation, CountsUpToValueProfitAndPercentage) {
    struct Case {
        int value, paid;
        std::string wheels, profit, verdict;
    };
    // Percentages are rounded down: 49 on 1000 is 4.9 and shows 4%, and a loss of 5 is -0.5 and
    // shows -1%. From 5% on the verdict is a deal, from 0 to 4% it is better than a loss. A car
    // that cost nothing has no percentage, since there is nothing to divide by.
    for (const Case& deal : {Case{1500, 1000, "000001500", "$500", "What a deal!\n50%"},
                             Case{995, 1000, "000000995", "-$5", "It's worth more in love.\n-1%"},
                             Case{9460, 9400, "000009460", "$60", "Better than a loss!\n0%"},
                             Case{700, 700, "000000700", "$0", "Better than a loss!\n0%"},
                             Case{1049, 1000, "000001049", "$49", "Better than a loss!\n4%"},
                             Case{1050, 1000, "000001050", "$50", "What a deal!\n5%"},
                             Case{900, 0, "000000900", "$900", "What a deal!"}}) {
        LoadedGame game;
        auto popup = ZubDialogManager::CreatePopup<GameEvaluatePopup>("_Popup/GameEvaluatePopup");
        popup->SelfCar = carWorth(deal.value, deal.paid);
        game.play(1);
        popup->ClosePopup();
        // Ends either when the popup has vanished or when it takes the back key again, so the next
        // check can tell an early close from a finished count.
        ASSERT_TRUE(game.playUntil([&] { return !popup || popup->handleBackEvent; }));
        ASSERT_TRUE(popup) << "it must not close while it counts";
        EXPECT_EQ(odometer(*popup), deal.wheels);
        EXPECT_EQ(game.text("BenifitText"), deal.profit);
        EXPECT_EQ(game.text("PercentText"), deal.verdict);
        auto isLit = [&](const Ref<Icon>& star) { return star->colour == popup->StarColors[1]; };
        EXPECT_EQ(std::ranges::count_if(popup->StarRow->findAll<Icon>(), isLit), 3);
    }
}

TEST(Evaluation, MarksTheThousandsAsTheLanguageDoes) {
    // Spanish separates the thousands with a no-break space.
    for (auto [language, mark] : {std::pair("en", ","), std::pair("es", "\u00a0")}) {
        LoadedGame game(language);
        auto popup = ZubDialogManager::CreatePopup<GameEvaluatePopup>("_Popup/GameEvaluatePopup");
        popup->SelfCar = carWorth(12'210, 10'200);
        game.play(0.1f);
        for (auto& dot : popup->Dots) EXPECT_EQ(dot->text, mark) << language;
    }
}

TEST(SlowEvaluation, EveryCarFitsInEveryLanguage) {
    for (std::string language : {"en", "zh", "tw", "ja", "ko", "ru", "fr", "it", "de", "es", "pt"}) {
        LoadedGame game(language);
        bool loses = false;
        for (auto& [type, row] : GameData::AllCarConfigurationDic) {
            auto popup = ZubDialogManager::CreatePopup<GameEvaluatePopup>("_Popup/GameEvaluatePopup");
            popup->SelfCar = LoadedGame::newCar(type);
            // Flips with each car, so huge losses and ordinary prices take turns and both the
            // widest negative figures and the normal ones are laid out. The first car of a
            // language gets the loss.
            popup->SelfCar->GetPrice = (loses = !loses) ? 999'000'000 : 1000;
            game.play(8);
            EXPECT_EQ(ui::flaws(popup->node()), std::vector<std::string>{}) << language << " " << type;
            popup->node().destroy();
        }
    }
}

TEST(Evaluation, AScoreRowScalesTheCarsOwnScoreByItsCondition) {
    LoadedGame game;
    CarPtr car = LoadedGame::newCar();
    car->carAttrition = std::make_shared<CarAttrition>(CarAttrition{.ReallyAttrition = 50});
    auto row = GameEvaluateListItem::Create("AccScore", 80, 12, car, nullptr);
    row->UpdateUI(0.2f);
    game.play(0.3);
    // Half of the car's own 80 points remain at a condition of 50, while the 12 added points are
    // shown in full.
    EXPECT_EQ(row->ScoreTxt->words(), "40(+12)");
    EXPECT_FLOAT_EQ(row->FillAmountScore->fill, 0.16f);
    // This bar reaches past the first one by the addition: 40 points fill 0.16 and 52 fill 0.208,
    // as if 250 points made a full bar.
    EXPECT_FLOAT_EQ(row->FillAmountaddition->fill, 0.208f);
}

TEST(OperationOffers, AMissingPartIsAnsweredOnceAndNotByTheBackKey) {
    for (bool video : {false, true}) {
        LaunchedGame game;
        game.launch();
        auto popup = ZubDialogManager::CreatePopup<GameOpeNotEnoughPopup>("_Popup/GameOpeNotEnoughPopup");
        popup->TargetOpe = OpeData::Make(OpeType::AddOil);
        std::vector<bool> answers;
        popup->BuyResultAc.add(popup.get(), [&](bool isNew) { answers.push_back(isNew); });
        game.play(0.5);
        // The back key must neither close this popup nor send an answer, otherwise the button
        // below could not be tapped or the list would hold two entries.
        popup->ProcessBackKeyEvent();
        ASSERT_TRUE(game.tap(video ? "RvBtn" : "BuyOldBtn"));
        EXPECT_TRUE(game.playUntil([&] { return !popup; }));
        EXPECT_EQ(answers, std::vector{video});
    }
}

TEST(OperationOffers, TheSkipOfOneOperationTellsWhetherItsVideoWasWatched) {
    for (bool video : {false, true}) {
        LaunchedGame game;
        game.launch();
        auto popup = ZubDialogManager::CreatePopup<GameOpeRvSkipPopup>("_Popup/GameOpeRvSkipPopup");
        popup->SelfCar = LoadedGame::newCar();
        popup->SelfCar->carAttrition = std::make_shared<CarAttrition>(CarAttrition{.ReallyAttrition = 50});
        // The skipped operation must be the very object in the car's list, so one pointer is
        // stored in both places.
        popup->SelfCar->AllOpeList = {popup->SelfOpe = OpeData::Make(OpeType::Rust)};
        std::vector<bool> answers;
        popup->OnRvSkipAc.add(popup.get(), [&](bool watched) { answers.push_back(watched); });
        game.play(0.5);
        EXPECT_GT(std::stoi(game.text("PriceText")), 0);
        if (video) ASSERT_TRUE(game.tap("RvBtn"));
        else popup->ProcessBackKeyEvent();
        EXPECT_TRUE(game.playUntil([&] { return !popup; }));
        EXPECT_EQ(answers, std::vector{video});
    }
}

TEST(RepairScreens, FitInAllLanguages) {
    for (std::string name : {"MiniGameEngineStartPopup", "GameOpeNotEnoughPopup", "GameOpeRvSkipPopup"})
        EXPECT_EQ(flawsOf("_Popup/" + name), "") << name;
    EXPECT_EQ(flawsOf("_Repair/SkipBar"), "");
}
