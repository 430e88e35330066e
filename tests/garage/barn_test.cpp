/*
 * Drives the barn's list of cars and its preview through scripted taps and checks the cells, the
 * tabs and their marks. Tests that need scenes prepare their cars in the callback given to launch,
 * while the others fill a loaded game directly and open the popup themselves. The stock is shared
 * game data, so cars kept while a list is open must turn up in it without reopening. The last test
 * opens the garage popups with a varied stock and looks for layout flaws.
 */
#include "core/cars/car_stock.h"
#include "core/scene_id.h"
#include "engine/test/play_script.h"
#include "garage/barn/barn_list.h"
#include "garage/barn/barn_preview.h"
#include "support/launched_game.h"
#include "support/screen_check.h"
#include <gtest/gtest.h>

namespace {
constexpr const char* barnList = "_Popup/GameCarBarnListAllPopup";

// The row of the king list is dereferenced unchecked, so `type` must have an entry for 100.
CarPtr ownKing(const std::string& type) {
    CarPtr king = CarStock::makeKing(*CarKingGld::find(type, 100));
    CarStock::keep(king);
    return king;
}

/// Pip's lesson on the fourth comes as soon as it can be bought.
void startWithThreePlaces() {
    // Barn places 1 to 3 are open and all later ones shut. Only the fourth gets new terms: level 2
    // and 6000 gold.
    for (CarSpaceGld& row : GameData::AllCarSpaceGldList) {
        if (row.carSpaceType != CarSpaceType::Barn) continue;
        row.UnLock = row.Index <= 3;
        if (row.Index == 4) row.Popularity = 2, row.Money = 6000;
    }
}

/// Cells of every kind.
void stock() {
    LoadedGame::reachLevel(2);
    LoadedGame::ownCar("1017000", 5);
    LoadedGame::ownCar("1026000", 5)->GetChanel = CarStock::reward;
    LoadedGame::ownCar("1001000", 2)->GetChanel = CarStock::forOrder;
    ownKing("1017000");
    ownKing("1036000");
}
}

TEST(BarnList, TheLessonWaitsUntilThePlaceCanBeBoughtAndTheOtherGroupPaysOnTheSpot) {
    LaunchedGame game;
    game.launch(SceneId::CarsSell, game.tutorialOver, [] {
        startWithThreePlaces();
        // Three cars fill the three open places, yet at this level the fourth cannot be bought, so
        // neither a lesson nor the note about a full barn may show.
        for (int car = 0; car < 3; ++car) LoadedGame::ownCar();
    });
    EXPECT_EQ(
        playScript(game, "tap CarBarnBtn \n wait 2 \n expect gone GameDialogPopup and not value CarBarnFullTipKey"),
        "");
    EXPECT_EQ(playScript(game, "tap CarsTab \n back \n wait gone GameCarBarnListAllPopup"), "");
    EXPECT_EQ(game.eventsSent("Garage_tab_tap"), 1) << "the tab that is shown reports nothing";

    GameData::Abtest_GP_ABCTest = 1;
    // The fourth place, at index 3. Its own terms set the level and the gold below, so the test
    // follows the row.
    const CarSpaceGld fourth = CarSpaceGld::allOfKind(CarSpaceType::Barn)[3];
    LoadedGame::reachLevel(fourth.Popularity);
    // One gold more than the price: of 6001 the purchase takes 6000, and the 1 left over shows
    // that it was charged once.
    ZubKeys::SetCurrency("Gold", float(fourth.Money + 1));
    openPopup(barnList);
    EXPECT_EQ(playScript(game,
                         "tap 384 200 until reachable HandBtn \n back \n tap HandBtn \n wait text CarBarnTxt \"3/4\" \n"
                         "expect gone RedPoint_CarBarn \n wait reachable BtnMainStoreGold"),
              "");
    EXPECT_EQ(ZubKeys::GetCurrency("Gold"), 1);
}

TEST(BarnList, ANewGuestIsInSightThoughTheBarnIsFull) {
    LaunchedGame game;
    game.launch(SceneId::CarsSell, game.tutorialOver, [] {
        while (!Barn::IsBarnFull()) LoadedGame::ownCar();
        // The cars that fill the barn are marked as seen first, so only the guest that follows can
        // bring up the mark for something new.
        Barn::markCarsSeen();
        LoadedGame::ownCar("1004000", 5)->GetChanel = CarStock::reward;
    });
    EXPECT_EQ(playScript(game, "tap CarBarnBtn \n wait 1 \n expect shown NewTips"), "");
}

TEST(BarnList, ItsTabCallsForANewKingUntilItIsOpened) {
    LaunchedGame game;
    // The mark has to vanish on opening the kings' tab and stay away after going back to the cars.
    game.launch(SceneId::CarsSell, game.tutorialOver, [] { ownKing("1001000"); });
    EXPECT_EQ(playScript(game, "tap CarBarnBtn \n wait shown NewKingPoint \n tap KingsTab \n wait shown NewTips \n"
                               "expect gone NewKingPoint \n tap CarsTab \n wait 0.5 \n expect gone NewKingPoint"),
              "");
}

TEST(BarnList, AGuestThatIsLookedAtLeadsBackToTheBarn) {
    LaunchedGame game;
    game.launch(SceneId::CarsSell, game.tutorialOver, [] { LoadedGame::ownCar()->GetChanel = CarStock::forOrder; });
    GameData::GotoRepairPos = 2;
    EXPECT_EQ(playScript(game, "tap CarBarnBtn \n tap GotoShowBtn \n wait scene Repair and playing \n tap BackBtn \n"
                               "wait scene CarsSell and popup GameCarBarnListAllPopup"),
              "");
}

TEST(BarnList, TheKingsRowIsFilledUpAndAlwaysHasRoom) {
    LoadedGame game;
    const char* types[] = {"1001000", "1003000", "1012000", "1002000"};
    // Indexed by the number of kings. Cells come in rows of three with at least one left free: two
    // kings still fit in 3 cells, while a third fills the row and brings the next, making 6.
    const size_t cellsWith[] = {3, 3, 3, 6, 6};
    for (size_t kings = 0; kings <= std::size(types); ++kings) {
        if (kings > 0) ownKing(types[kings - 1]);
        Ref<Node> list = openPopup(barnList);
        ASSERT_EQ(playScript(game, "tap KingsTab"), "");
        game.frames(2);
        EXPECT_EQ(list->findNode("CarKingItemParent")->children().size(), cellsWith[kings]);
        // The kings stay owned from round to round, but the list is closed so that the next round
        // builds it anew. The second of play lets the closing finish.
        list->destroy();
        game.play(1);
    }
}

TEST(BarnList, ShowsEachOfManyCarsOnceThoughOneComesWhileItFills) {
    LoadedGame game;
    startWithThreePlaces();
    const size_t kings = GameData::AllCarKingTypeDic.size(), places = Barn::AllCarBarnPortDic().size();
    // As many cars as there are open places sit in those places; the others get cells of their
    // own.
    const size_t plain = 20, parked = size_t(Barn::openPortCount());
    for (auto& [key, king] : GameData::AllCarKingTypeDic) CarStock::keep(CarStock::makeKing(king));
    for (size_t car = 0; car < plain; ++car) CarStock::keep(CarStock::makeReward("1002000"));
    Ref<Node> list = openPopup(barnList);
    auto cellsIn = [&](const char* tab) { return list->findNode(tab)->findAll<BarnCarCell>().size(); };
    EXPECT_LT(cellsIn("ItemParent"), places) << "all in one frame would hold up the screen";
    // Arrives while the list is still being filled: it must get one cell, neither none nor two.
    CarStock::keep(CarStock::makeReward("1002000"));
    game.frames(30);
    // With 3 open places, 21 cars leave 18 outside, so the tab shows 18 cells plus one for each
    // place, open or shut.
    EXPECT_EQ(cellsIn("ItemParent"), plain + 1 - parked + places);

    // The cells are counted right after the release, to catch this tab only partly filled.
    ASSERT_EQ(playScript(game, "press KingsTab \n release"), "");
    EXPECT_LT(cellsIn("CarKingItemParent"), kings);
    // A plain car that comes while the kings are being filled in must not add a cell to their tab.
    CarStock::keep(CarStock::makeReward("1002000"));
    game.frames(30);
    EXPECT_EQ(cellsIn("CarKingItemParent"), kings);
}

TEST(BarnList, ShowsTheCarsThatAShopAboveItSells) {
    LoadedGame game;
    openPopup(barnList);
    ASSERT_EQ(playScript(game, "tap KingsTab"), "");
    // The list is already open on the kings' tab, so it has to take these cars in by itself.
    for (auto type : {"1001000", "1003000", "1012000"}) CarStock::keep(CarStock::makeReward(type, 100));
    CarStock::keep(CarStock::makeReward("1002000"));
    game.frames(2);
    EXPECT_EQ(playScript(game,
                         "expect shown GameCarBarnListAllCarKingItem:3 \n tap CarsTab \n wait reachable CarMsgBtn \n"
                         "expect text CarBarnTxt has \"1/\""),
              "");
    EXPECT_EQ(game.faults(), 0);
}

TEST(GarageScreens, HaveRoomForEveryWord) {
    // The comma in the lambda runs stock() first and then returns the popup, so the popup opens on
    // a full stock.
    for (std::string path : {barnList, "_Popup/GameCarBarnListPopup", "_Popup/GameRefitCarListPopup"})
        EXPECT_EQ(flawsOf([&](LoadedGame&) { return stock(), openPopup(path); }), "") << path;
    EXPECT_EQ(flawsOf([](LoadedGame& game) {
                  stock();
                  Ref<Node> list = openPopup(barnList);
                  playScript(game, "tap KingsTab");
                  return list;
              }),
              "");
    for (bool king : {false, true})
        EXPECT_EQ(flawsOf([&](LoadedGame& game) {
                      // The popup is opened without a car and gets one before it is returned, so
                      // the search for flaws sees a filled preview. It runs once with a plain car
                      // and once with a king.
                      Ref<Node> preview = openPopup("_Popup/GameCarBarnShowCarPopup");
                      preview->find<GameCarBarnShowCarPopup>()->SelfCarData =
                          king ? ownKing("1017000") : game.ownCar("1017000", 5);
                      return preview;
                  }),
                  "");
    EXPECT_EQ(flawsOf("_Popup/GameCarBarnListRVItem"), "");
}
