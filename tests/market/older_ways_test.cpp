/*
 * Drives the seat market, the level map, the chapter list and the paid inspection, and checks that
 * coins, gold and stamina are taken once or not at all. The fixture opens the seat market's scene
 * and keeps its manager, through which tests choose seats, while keys are pressed by script or
 * sent as events. Repeated presses are deliberate: they show that a second one has no effect while
 * the first is being carried out. The last two tests look for texts without room in popups and
 * seats.
 */
#include "core/cars/car_stock.h"
#include "core/market/market.h"
#include "core/market/market_levels.h"
#include "core/scene_id.h"
#include "engine/device/services.h"
#include "engine/test/play_script.h"
#include "framework/game/game_manager.h"
#include "market/map/level_map.h"
#include "market/paid_inspection.h"
#include "market/seats/seat_market.h"
#include "support/launched_game.h"
#include "support/screen_check.h"
#include <gtest/gtest.h>

namespace {
float gold() { return ZubKeys::GetCurrency("Gold"); }

class SeatMarket : public testing::Test {
protected:
    void SetUp() override {
        game.launch();
        // The manager may be looked up only after this wait, when the scene stands and its lock
        // key can be pressed.
        play("open _Scene/SeatMarket \n wait reachable LockBtn");
        market = world().scene().findBelow<GameSelectCarManager>();
    }
    void TearDown() override { EXPECT_EQ(game.faults(), 0); }
    void play(const std::string& lines) { ASSERT_EQ(playScript(game, lines), ""); }
    // The wait lets the move to the seat end before anything is checked or tapped.
    void goTo(int seat) {
        market->SelectCarSpace(seat);
        game.play(2.1);
    }

    LaunchedGame game;
    Ref<GameSelectCarManager> market;
};
}

TEST(PaidInspection, TakesTwentyCoinsOrNone) {
    // Half a coin too few must leave the purse as it was, with no callback; exactly 20 leaves
    // nothing.
    for (auto [coins, left, told] : {std::tuple{20.f, 0.f, 1}, {19.5f, 19.5f, 0}}) {
        LoadedGame game;
        GameData::Ftue_ECD = 1;
        ZubKeys::SetCurrency("Gem", coins);
        int paid = 0;
        auto popup = GameECDRvPopup::Show({}, [&](bool) { ++paid; });
        game.play(0.5);
        popup->ClickChildBtn("GemBtn");
        // Pressed twice on purpose: the counter would reach 2 if the second press were told as
        // well.
        popup->ClickChildBtn("GemBtn");
        game.play(0.5);
        EXPECT_FALSE(popup);
        EXPECT_EQ(ZubKeys::GetCurrency("Gem"), left);
        EXPECT_EQ(paid, told);
        EXPECT_EQ(ZubDialogManager::hasPopup(), !told);  // the way to more coins
    }
}

TEST(PaidInspection, WithoutCoinsThereIsNoLessonAndABrokenVideoIsTold) {
    LoadedGame game;
    // Optional, so that a callback with false can be told from no callback at all.
    std::optional<bool> watched;
    auto popup = GameECDRvPopup::Show([&](bool result) { watched = result; }, {});
    game.play(0.5);
    ZubEvents::rewardVideoResultEvent({"BuyCarECD"}, false);
    game.play(0.5);
    EXPECT_EQ(watched, false);
    EXPECT_FALSE(popup);
    EXPECT_EQ(GameData::Ftue_ECD, 0);
}

TEST(LevelMap, EntersWithoutADepositAndOnlyWhereItIsOpen) {
    LaunchedGame game;
    game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] { MarketLevels::lastSelectLevel = 35; });
    auto map = ZubDialogManager::CreatePopup<GameCurLevelPopup>("_Popup/GameCurLevelPopup");
    game.play(0.5);
    // This key must not start loading on the level set above.
    map->ClickBtn(1);
    EXPECT_FALSE(GameManager::InLoading);
    // Typed levels count from one and the buttons from zero, so "3" chooses levelButtons[2].
    map->InputField->value = "3";
    map->SelectCur();
    EXPECT_EQ(map->cuuentbutton, map->levelButtons[2]);
    // A double press enters once, and stamina stands at 9 afterwards.
    map->ClickBtn(0);
    map->ClickBtn(0);
    game.finishLoading();
    EXPECT_TRUE(Market::withoutDeposit && GameManager::inScene(SceneId::BuyScene));
    EXPECT_EQ(MarketStamina::CurLevelVITCount, 9);
}

TEST(LevelList, HoldsOnlyChaptersThatSellCarsAndSlidesAnyToTheTop) {
    LoadedGame game;
    game.reachLevel(14);
    auto list = openPopup("_Popup/GameCurListPopup");
    game.play(1);
    RefList<Node> rows = list->findNode("ItemParent")->children();
    // Fatal, because rows[11] below would otherwise reach past the end of a shorter list.
    ASSERT_EQ(rows.size(), 12u);
    // A place is a node's middle and y grows upwards, so half the height is added to get the upper
    // edge.
    auto topOf = [](Node* row) { return ui::placeOf(row).y + ui::sizeOf(row).y / 2; };
    float top = topOf(rows[0]);
    EXPECT_EQ(playScript(game, "tap GameCurListItem:12/ShowBdInfo \n wait 1"), "");
    EXPECT_NEAR(topOf(rows[11]), top, 1);
}

TEST_F(SeatMarket, ASwipeMustBeLongerThanAHundredUnits) {
    // The seat carries over from swipe to swipe: -100 is not enough, -101 leads to seat 1, 101
    // back to seat 0, and another 101 stays there because it is the first.
    for (auto [way, seat] : {std::pair{-100.f, 0}, {-101.f, 1}, {101.f, 0}, {101.f, 0}}) {
        game.drag({400, 560}, {400 + way, 560});
        game.play(1.5);
        EXPECT_EQ(*market->SelectIndex, seat);
    }
}

TEST_F(SeatMarket, OnlyTheChosenHallsCarsAreBuilt) {
    const size_t last = MarketSeats::seats().size() - 1;
    EXPECT_EQ(game.text("CarCountTxt"), formatText("{0}/{1}", MarketSeats::CarNum(), last + 1));
    goTo(int(last));
    // A hall has three seats, and those up to the last one are filled: with last = 4, for example,
    // the hall holds seats 3 and 4, thus 4 % 3 + 1 = 2 cars.
    EXPECT_EQ(market->node().findAll<GameCarHandler>().size(), last % 3 + 1);
    // Seat 7 lies in the hall of seats 6 to 8, where no car stands.
    goTo(7);
    EXPECT_EQ(market->node().findAll<GameCarHandler>().size(), 0u);
    // Leads from the empty hall to the last seat of the hall before it, from 7 to 5.
    market->CutCarSpace();
    game.play(2.1);
    EXPECT_EQ(*market->SelectIndex, 5);
    GameSelectCarManager::DebugChangeCarSpaceAc("1007000", 5);
    game.play(3);
    EXPECT_EQ(game.text("nametxt"), "Asahina Momi");
}

TEST_F(SeatMarket, AnOpenedSeatLosesItsPadlock) {
    auto space = market->node().findBelow<GameCarSpaceItem>();
    // Despite its name, this node is shown as long as the seat is locked.
    EXPECT_TRUE(space->UnLock->shown());
    play("tap LockBtn \n wait reachable BuyBtn \n wait 1");
    EXPECT_FALSE(space->UnLock->shown());
}

TEST_F(SeatMarket, ACarIsPaidOnceAndOnlyByWhoHasThePrice) {
    goTo(1);
    // Held from before the purchase, to compare later with the car that was really bought.
    CarPtr car = MarketSeats::seats()[1].carData;
    ZubKeys::SetCurrency("Gold", float(car->BuyPrice - 1));
    play("tap BuyBtn \n wait popup GameCurrencyNotEnoughPopup \n back \n wait gone GameCurrencyNotEnoughPopup");
    EXPECT_FALSE(CarStock::owns(*car));

    // Three times the price, so that a second purchase could be afforded and would show in the
    // gold.
    ZubKeys::SetCurrency("Gold", float(car->BuyPrice * 3));
    // Sent in one go, with no frame played between them. After the first yes, the others must
    // neither pay again, swap the car, move to another seat nor leave: one price is gone, and
    // stamina is still 10.
    for (const char* key : {"SelectYesBtn", "SelectYesBtn", "VitBtn_Change", "RightBtn", "SelectYesBtn", "BackBtn"})
        ZubEvents::uiButtonClickEvent(key);
    play("wait scene Repair and playing");
    EXPECT_EQ(gold(), car->BuyPrice * 2);
    EXPECT_EQ(GameData::CurCar, car);
    EXPECT_EQ(MarketStamina::CurLevelVITCount, 10);
}

TEST_F(SeatMarket, WithoutStaminaASwapOffersTheRefill) {
    goTo(1);
    CarPtr car = MarketSeats::seats()[1].carData;
    // Spends points until none is left and the call returns false.
    while (MarketStamina::spendPoint()) {
    }
    play("tap VitChangeBtn \n tap GemAddVITBtn");  // the opener has given the coins
    EXPECT_EQ(MarketStamina::CurLevelVITCount, 5);
    // The refill gives 5 points but does not carry out the swap that led to it, so the same car
    // stands there.
    EXPECT_EQ(MarketSeats::seats()[1].carData, car);
}

TEST(OlderMarketScreens, HaveRoomInAllLanguages) {
    for (std::string name : {"GameECDRvPopup", "GameCurLevelPopup", "GameCurVITAddPopup", "GameCurListPopup",
                             "GameCurLockStatePopup", "GamBackToRepairPopup", "GameCurExitTipsPopup"})
        EXPECT_EQ(flawsOf([&](LoadedGame& game) {
                      game.reachLevel(2);
                      auto popup = openPopup("_Popup/" + name);
                      game.play(0.5);
                      game.tap("ShowBdInfo");
                      return popup;
                  }),
                  "")
            << name;
}

TEST(OlderMarketScreens, TheSeatMarketHasRoomForEveryKindOfSeat) {
    for (const char* language : {"de", "ru", "fr"}) {
        LaunchedGame game;
        // Set before the launch, so that the texts are made in this language from the start.
        deviceServices().language = language;
        game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] { MarketSeats::handOver(2); });
        ASSERT_EQ(playScript(game, "open _Scene/SeatMarket \n wait reachable LockBtn"), "");
        for (int seat : {0, 1, 2}) {
            GameSelectCarManager::CameraToCarSapceAc(seat);
            game.play(1.2);
            // Compared with an empty list rather than by its size, so that a failure prints the
            // flaws themselves.
            EXPECT_EQ(ui::flaws(world().scene()), std::vector<std::string>{}) << language << ", seat " << seat;
        }
    }
}
