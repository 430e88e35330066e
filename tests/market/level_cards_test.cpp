/*
 * Plays the pager of level cards in a launched game and checks which card is chosen, what a press
 * costs and whether the market starts to load. The fixture's open() prepares level, prices and
 * gold, opens the cards on a given car, and the tests then go on by script lines or by direct
 * calls. Results are read back from state shared by the whole game, such as
 * MarketLevels::lastSelectLevel, the currencies in ZubKeys and GameManager::InLoading. Two tests
 * at the end do without the fixture, since they need a game of their own for each pass.
 */
#include "core/cars/king_cars.h"
#include "core/market/market.h"
#include "core/message_item.h"
#include "core/scene_id.h"
#include "core/tasks/tasks.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "engine/test/play_script.h"
#include "framework/game/game_manager.h"
#include "market/levels/level_cards.h"
#include "market/rules/purchase.h"
#include "shop/rules/purchasing.h"
#include "support/launched_game.h"
#include "support/screen_check.h"
#include <gtest/gtest.h>

namespace {
constexpr const char* cardsPath = "_Popup/GameCurViewPopup";

class LevelCards : public testing::Test {
protected:
    /// Over the market's own scene, where no popup comes by itself.
    void open(const std::string& carType, int level, float gold) {
        // The prices give round deposits of a tenth: 1250 for "1003000" and 2000 for "1012000".
        // The tests below count on these sums.
        game.launch(SceneId::BuyScene, LaunchedGame::tutorialOver, [&] {
            LoadedGame::reachLevel(level);
            LoadedGame::setMarketPrice("1003000", 12500);
            LoadedGame::setMarketPrice("1012000", 20000);
        });
        ZubKeys::SetCurrency("Gold", gold);
        // Must come before the popup opens, for the popup starts on the car chosen here.
        MarketLevels::showCar(carType);
        cards = openPopup(cardsPath)->find<GameCurViewPopup>();
        game.play(1);
    }
    // A failed ASSERT leaves only this helper, so the test itself runs on after a script that
    // broke off.
    void play(const std::string& lines) { ASSERT_EQ(playScript(game, lines), ""); }
    static float gold() { return ZubKeys::GetCurrency("Gold"); }
    void TearDown() override { EXPECT_EQ(game.faults(), 0); }

    LaunchedGame game;
    // Turns false once the popup is gone, which a test uses to see that the cards were closed.
    // Declared after the game, so it is released before it.
    Ref<GameCurViewPopup> cards;
};
}

TEST_F(LevelCards, SwipesKeysAndNumbersTurnThemAndStopAtTheEnds) {
    open("1001000", 2, 0);
    EXPECT_TRUE(MarketLevels::ScrollAtStart);
    // Each step starts from the card where the one before ended. Cards count from zero but their
    // number keys from one, so "6" leads to card 5, and "7" then leaves card 5 in place.
    const std::pair<const char*, int> steps[] = {
        {"expect gone LeftBtn", 0},
        {"drag 500 400 300 400", 1},
        {"tap 384 400", 1},
        {"tap OpePanel/RightBtn", 2},
        {"drag 300 400 500 400", 1},
        {"tap \"6\"", 5},
        {"tap \"7\"", 5},
    };
    for (auto [line, card] : steps) {
        play(line + std::string("\n wait 0.6"));
        EXPECT_EQ(MarketLevels::lastSelectLevel, card) << line;
        // The chosen card must also have come to rest in the middle, not just be noted as chosen.
        EXPECT_NEAR(ui::placeOf(&cards->gameCurViewItems[card]->node()).x, 0, 0.5) << line;
    }
    // SelectIndex takes a distance from the present card, not a card number: the last index less
    // the present one leads to the end.
    cards->SelectIndex(int(cards->gameCurViewItems.size()) - 1 - MarketLevels::lastSelectLevel);
    play("expect shown LeftBtn and gone RightBtn");
}

TEST_F(LevelCards, ASwipeOverTheirKeyTurnsThemToo) {
    open("1001000", 2, 20000);
    // Both drags begin on the buy key at height 1003. They must turn the card without pressing the
    // key, so the gold stays whole.
    play("drag 560 1003 280 1010 \n wait 0.6");
    EXPECT_EQ(MarketLevels::lastSelectLevel, 1);
    play("drag 200 1003 400 1010 \n wait 0.6");
    EXPECT_EQ(MarketLevels::lastSelectLevel, 0);
    EXPECT_EQ(gold(), 20000);
    // The first drag is too short at 20 units, and the second runs 200 units down but only 10
    // aside.
    play("drag 300 400 320 420 \n drag 300 400 310 600 \n wait 0.6");
    EXPECT_EQ(MarketLevels::lastSelectLevel, 0) << "no swipes";
    // Forty units aside on the key are too few for a swipe and still count as a press, so the
    // deposit is paid.
    play("drag 300 1003 340 1003");
    EXPECT_LT(gold(), 20000) << "a sloppy tap";
}

TEST_F(LevelCards, TheWholePriceMustBeThere) {
    // One coin short of the price of 20000, though far more than the deposit of 2000: the price
    // decides, not the deposit.
    open("1012000", 2, 19999);
    play("tap BtnState[0] \n wait 2");
    EXPECT_EQ(gold(), 19999);
    EXPECT_FALSE(*GameManager::InLoading);
}

TEST_F(LevelCards, OneDepositLeadsToTheMarketWhateverElseIsTried) {
    open("1012000", 2, 20000);
    play("tap BtnState[0] \n back");
    // The purchase is already under way here. Neither the back key, a second GotoCur nor the
    // closing event may stop it or charge again: 20000 less a single 2000 leaves 18000.
    cards->gameCurViewItems[0]->GotoCur();
    ZubEvents::removeClosedEvent();
    game.play(1.5);
    EXPECT_TRUE(*GameManager::InLoading);
    game.finishLoading();
    EXPECT_EQ(gold(), 18000);
    EXPECT_EQ(Market::CurLevel, "1012000");
    EXPECT_FALSE(cards);
}

TEST_F(LevelCards, WhoHasFoundTheMarketByAnyDoorIsShownTheWayNoLonger) {
    open("1001000", 1, 20000);
    GameData::CurFtueStep = TutorialStep::freePurchase;
    play("tap BtnState[0] \n wait 2");
    EXPECT_EQ(GameData::CurFtueStep, TutorialStep::freePlay);
}

TEST_F(LevelCards, NoPhoneComesAlongToTheMarket) {
    open("1012000", 2, 20000);
    openPopup("_Popup/ComDialogPopup");
    game.play(1);
    // Called directly, as the dialog opened last lies above the cards. It has to be gone when the
    // market has loaded.
    cards->CurViewItem->GotoCur();
    game.play(1.5);
    game.finishLoading();
    EXPECT_FALSE(ZubDialogManager::hasPopup());
}

TEST_F(LevelCards, AFiveStarCardIsSpentOnlyOnYes) {
    ZubKeys::SetCurrency("Card5StarCar", "1003000", 2);
    open("1003000", 1, 20000);
    // Going back from the question calls the purchase off, so the gold is untouched and the cards
    // can be pressed again.
    play("tap BtnState[0] \n tap GameUsedFiveStarCardTipPopup/BackBtn \n wait 1 \n expect gone ComDialogLeavePopup");
    EXPECT_EQ(gold(), 20000);
    play("tap BtnState[0] \n tap AgreeBtn");
    // Yes takes one of the two star cards and the usual deposit as well: 20000 - 1250 = 18750.
    EXPECT_EQ(ZubKeys::GetCurrency("Card5StarCar", "1003000"), 1);
    EXPECT_TRUE(Market::UsedFiveStarCard);
    EXPECT_EQ(gold(), 18750);
}

TEST_F(LevelCards, NoFiveStarCardIsAskedForWhereALessonFixesTheCars) {
    ZubKeys::SetCurrency("Card5StarCar", "1012000", 1);
    open("1012000", 2, 20000);
    GameData::CurFtueStep = 85000;
    // At this tutorial step the press buys at once. The star card is kept and the deposit of 2000
    // is paid.
    play("tap BtnState[0] \n wait 0.5 \n expect gone GameUsedFiveStarCardTipPopup");
    EXPECT_EQ(gold(), 18000);
    EXPECT_EQ(ZubKeys::GetCurrency("Card5StarCar", "1012000"), 1);
}

TEST_F(LevelCards, TheLastThroneShowsTheKingThatSitsOnIt) {
    open("1042000", 14, 0);
    // The state set here names 102, and the same number must come out as the TrumpIndex of the car
    // shown. No gold is needed for it.
    KingCars::SetCarKingState("1042000", 102, 1);
    CarKingGld::RefreshProgressAc("1042000");
    play("tap UnLockBtn \n wait 0.5");
    ASSERT_TRUE(*GameManager::InLoading);
    EXPECT_EQ(GameData::CurCar->TrumpIndex, 102);
}

TEST_F(LevelCards, AKingsCardShowsItselfOnceAndThenTheyOpenWhereThePlayerBuys) {
    open("1001000", 12, 0);
    // These indices count from one while lastSelectLevel counts from zero, hence the "- 1"
    // wherever the two meet.
    auto cardOf = [](const char* type) { return GameData::CurCarTypeGldDic.at(type).index; };
    const int usualCard = cardOf("1037000"), firstKing = cardOf("1036000"), lastKing = cardOf("1042000");
    auto openAnew = [&] {
        cards->ClosePopup();
        game.play(1);
        cards = openPopup(cardsPath)->find<GameCurViewPopup>();
        game.play(1);
        return cards->CurViewItem->SelfCur.index;
    };
    // Clears the mark of novelty from the cards before the kings, so that only kings can be new in
    // what follows.
    for (auto& [index, level] : GameData::AllCurGLDOder)
        if (index < firstKing) MarketLevels::SetNew(level.LockOrder, false);
    for (int card : {firstKing, lastKing, usualCard}) {  // the kings are out of reach, and only paged past
        cards->SelectIndex(card - 1 - MarketLevels::lastSelectLevel);
        game.play(0.6);
    }
    EXPECT_EQ(openAnew(), usualCard);
    LoadedGame::reachLevel(14);
    // At level 14 each opening shows one king that is still new, the last one first, and uses up
    // its mark. After both, the popup returns to the card of the last purchase place, twice to
    // prove that it stays so.
    for (int card : {lastKing, firstKing, usualCard, usualCard}) EXPECT_EQ(openAnew(), card);
    EXPECT_FALSE(MarketLevels::hasNewLevel());

    // A remembered king's card is not opened again once it is no longer new: the popup falls back
    // to the card just before the first king.
    MarketLevels::lastSelectLevel = lastKing - 1;  // the game was ended there
    EXPECT_EQ(openAnew(), firstKing - 1);
}

TEST_F(LevelCards, NobodyPaysBeforeHeKnowsThatTheDiscountIsOver) {
    ZubKeys::SetCurrency("Card5StarCar", "1003000", 1);
    open("1003000", 1, 20000);
    CarSale& sale = Tasks::CarSaleTask;
    sale.CarType = "1003000";
    sale.discount = 0.7f;
    sale.BuyCarCount = 3;
    sale.State = 1;
    play("tap BtnState[0] \n wait popup GameUsedFiveStarCardTipPopup");
    // The discount ends while the question is still open. Yes must then only tell so and take
    // neither gold nor star card; the next try pays the full deposit of 1250.
    sale.State = 0;
    play("tap AgreeBtn \n wait text \"The discount is over!\"");
    EXPECT_EQ(gold(), 20000);
    EXPECT_EQ(ZubKeys::GetCurrency("Card5StarCar", "1003000"), 1);
    play("tap BtnState[0] \n tap AgreeBtn");
    EXPECT_EQ(gold(), 18750);
}

TEST_F(LevelCards, ALockIsPaidOnce) {
    open("1004000", 3, 0);
    const float price = GameData::CurCarTypeGldDic.at("1004000").LockMoney;
    // Enough for two payments, so a second charge by the quick second tap would show.
    ZubKeys::SetCurrency("Gem", 2 * price);
    play("tap BtnState[2] \n wait 0.3 \n tap BtnState[2] \n wait 1");
    EXPECT_EQ(ZubKeys::GetCurrency("Gem"), price);
    EXPECT_TRUE(cards->CurViewItem->BtnState[0]->shown());

    // Another locked card, opened by the other key, which must vanish afterwards.
    play("tap \"8\" \n wait 0.5");
    EXPECT_FALSE(cards->CurViewItem->BtnState[0]->shown());
    play("tap BtnRv \n wait 1");
    EXPECT_TRUE(MarketLevels::IsUnLock(cards->CurViewItem->SelfCur.LockOrder));
    EXPECT_FALSE(cards->CurViewItem->BtnRv->node().shown());
}

TEST_F(LevelCards, WhereALockWasNoDepositIsPaidUnread) {
    open("1004000", 3, 900000);
    ZubKeys::SetCurrency("Gem", 1000);
    for (const char* lock : {"BtnState[2]", "BtnRv"}) {
        SCOPED_TRACE(lock);
        // Taken before the tap, because the lock's key is gone afterwards and the deposit key
        // appears in its stead.
        const vec2 place = ui::pointAt(ui::placeOf(cards->CurViewItem->node().findNode(lock)));
        play(std::string("tap ") + lock);
        ASSERT_TRUE(game.playUntil([&] { return cards->CurViewItem->BtnState[0]->shown(); }));
        // Three taps within 0.75 seconds of the change, on the spot and 90 units to either side,
        // must all be ignored. The wait after them would bring out a late payment.
        for (float aside : {0, 90, -90}) {  // an impatient hand
            game.play(0.25);
            game.tapAt(place + vec2(aside, 0));
        }
        game.play(0.7);
        EXPECT_EQ(gold(), 900000);
        if (lock != std::string("BtnRv")) play("tap \"8\" \n wait 0.5");
    }
    play("tap BtnState[0] \n wait 0.1");
    EXPECT_LT(gold(), 900000) << "who means it taps again";
}

TEST_F(LevelCards, TheShopAboveThemOpensWhatItSells) {
    ZubKeys::SetCurrency("Gem", 100);
    open("1027000", 7, 0);
    EXPECT_TRUE(cards->CurViewItem->BtnState[2]->shown());
    // The reward arrives while the card is open, which must swap its keys without being opened
    // anew.
    GameStorePurchasing::GetStoreReward("giftpack_002_02");
    EXPECT_TRUE(cards->CurViewItem->BtnState[0]->shown() && !cards->CurViewItem->BtnState[2]->shown());
}

TEST(Discount, EndsOnAnOpenCardButNotOnceItsDepositIsPaid) {
    for (bool leaves : {false, true}) {
        LaunchedGame game;
        game.launch();
        ZubKeys::SetCurrency("Gold", 50000);
        MessageItem offer;
        offer.CarType = "1001000";
        Tasks::SetSaletTask(offer);
        MarketLevels::showCar(offer.CarType);
        auto cards = openPopup(cardsPath)->find<GameCurViewPopup>();
        game.play(1);
        auto card = cards->CurViewItem;
        EXPECT_TRUE(card->SaleText->node().active());
        if (leaves) EXPECT_EQ(playScript(game, "tap BtnState[0]"), "");
        // Moves the clock past the end of the offer. An open card loses the discount, but with the
        // deposit paid both its text and the lower factor remain.
        game.now = game.now + 10 * minutes;
        game.play(1);
        EXPECT_EQ(card->SaleText->node().active(), leaves);
        EXPECT_EQ(Purchase::factor(offer.CarType) < 1, leaves);
    }
}

TEST(LevelCardLooks, EveryKindOfCardHasRoomForItsTexts) {
    for (auto [type, level] : {std::pair{"1001000", 1}, {"1017000", 5}, {"1036000", 13}, {"1042000", 13}})
        EXPECT_EQ(flawsOf(
                      [type = type, level = level](LoadedGame& game) {
                          LoadedGame::reachLevel(level);
                          ZubKeys::SetCurrency("Card5StarCar", type, 2);
                          // An empty box serves as the screen, so that the card is judged alone
                          // and without the popup around it.
                          game.addFile("Middle.xml", "<Box/>");
                          Ref<Node> screen = createTemplate("Middle");
                          GameCurViewItem::Create(screen, GameData::CurCarTypeGldDic.at(type));
                          return screen;
                      },
                      {"de", "ru", "ja"}),
                  "")
            << type;
    EXPECT_EQ(flawsOf("_Popup/GameUsedFiveStarCardTipPopup"), "");
}
