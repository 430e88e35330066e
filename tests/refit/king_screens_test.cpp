/*
 * Tests the making of king cars at three depths: the slots and candidates of a KingBlend by
 * themselves, the popups played by script in a running game, and the room for words in several
 * languages. The blend popup is told its row through KingCars::toBlend, so openBlend sets that
 * before it opens the popup. A script returns an empty string on success; the stock and the
 * currency are then read to see what was taken.
 */
#include "core/cars/car_stock.h"
#include "core/scene_id.h"
#include "engine/test/play_script.h"
#include "refit/kings/blend_popup.h"
#include "refit/kings/car_detail.h"
#include "support/launched_game.h"
#include "support/screen_check.h"
#include <gtest/gtest.h>
#include <set>

namespace {
// Dereferences what find gives, so the type and variant must be in the table.
const CarKingGld& king(const std::string& type, int variant = 100) { return *CarKingGld::find(type, variant); }

Ref<Node> openBlend(const CarKingGld& row) {
    // A pointer is kept, not a copy: the row has to outlive the popup's use of it.
    KingCars::toBlend = &row;
    return openPopup("_Popup/GameCarKingBlendPopup");
}

/// Every blend is within reach, and those of the named types are still to be made.
void obtainAllBut(const std::set<std::string>& types) {
    LoadedGame::reachLevel(15);
    // Compares the type alone, so a named type is left untouched in each of its variants.
    for (auto& [key, row] : GameData::AllCarKingTypeDic)
        if (!types.contains(row.CarId)) KingCars::SetCarKingState(row.CarId, row.TypeId, 1);
}
}

TEST(KingBlend, TakesOneCarOfEachOfFiveTypesAndOffersNoCarTwice) {
    LoadedGame game;
    // Two slots are enough to show that a car in one is not offered for the other; the row is
    // changed before the blend is built from it.
    GameData::AllCarKingTypeDic.at("1001000_100").NeedCarNum = 2;
    KingBlend twins(king("1001000"));
    CarPtr first = game.ownCar("1001000", 5), second = game.ownCar("1001000", 5);
    game.ownCar("1001000", 4);
    twins.cars[0] = first;
    // The first car is taken by slot 0, and the one made with 4 in place of 5 does not qualify.
    EXPECT_EQ(twins.candidates(1), std::vector{second});
    twins.cars[1] = second;
    EXPECT_TRUE(twins.complete());
    // The slot still holds the car, so complete() must look into the stock and not just for filled
    // slots.
    CarStock::remove(first);
    EXPECT_FALSE(twins.complete());

    CarKingGld row = king("1036000");
    row.NeedCarNum = 2;
    KingBlend five(row);
    for (size_t slot = 0; slot < five.cars.size(); ++slot) {
        EXPECT_FALSE(five.complete());
        five.cars[slot] = game.ownCar(five.slotTypes[slot], 5);
    }
    EXPECT_TRUE(five.complete());
    five.consumeCars();
    // Three cars were made for the twins and one was removed; the two left over must survive the
    // blend of the others.
    EXPECT_EQ(GameData::SaveData->AllCarDic.size(), 2u);
}

TEST(KingBlend, KnowsTheGoalOfEveryGift) {
    LoadedGame game;
    EXPECT_EQ(goalThatGives(king("1004000")), 7);
    EXPECT_TRUE(goalThatGives(king("1008000", 0)));
    EXPECT_TRUE(goalThatGives(king("1025000")));
}

TEST(KingBlendPopup, TakesNothingFromWhoIsShortAndOpensTheNextKing) {
    LaunchedGame game;
    game.launch(SceneId::CarsSell, game.tutorialOver, [] {
        for (int car = 0; car < king("1001000").NeedCarNum; ++car) LoadedGame::ownCar("1001000", 5);
    });
    const size_t needed = GameData::SaveData->AllCarDic.size();
    openPopup("_Popup/GameCarKingListPopup");
    EXPECT_EQ(playScript(game,
                         "wait 1 \n expect gone King_1003000_100/FixBtn \n tap King_1001000_100/FixBtn \n"
                         "wait shown AddBtn \n while shown AddBtn \n tap AddBtn \n wait 0.7 \n tap SelectBtn \n end \n"
                         "tap RemoverBtn \n tap AddBtn \n back \n tap AddBtn \n wait 0.7 \n tap SelectBtn \n"
                         "tap GameCarKingBlendPopup/FixBtn \n wait popup GameCurrencyNotEnoughPopup \n back"),
              "");
    EXPECT_EQ(GameData::SaveData->AllCarDic.size(), needed);

    // Three more than the price, so the balance of 3 further down proves that it was paid just
    // once.
    ZubKeys::SetCurrency("Gold", float(king("1001000").UnlockMoney + 3));
    // One tuned car is enough to bring up the warning; refusing it must keep the cars.
    GameData::SaveData->AllCarDic.begin()->second->SpareParts = {"20008"};
    EXPECT_EQ(playScript(game, "tap GameCarKingBlendPopup/FixBtn \n wait text \"tuning would go\" \n tap NoBtn"), "");
    EXPECT_EQ(GameData::SaveData->AllCarDic.size(), needed);
    EXPECT_EQ(playScript(game, "tap GameCarKingBlendPopup/FixBtn \n tap YesBtn \n wait 1"), "");
    EXPECT_EQ(ZubKeys::GetCurrency("Gold"), 3);
    ASSERT_EQ(GameData::SaveData->AllCarDic.size(), 1u);
    EXPECT_TRUE(GameData::SaveData->AllCarDic.begin()->second->isKingCar());
    EXPECT_EQ(
        playScript(game, "wait reachable GameCarKingBlendPopup/WatchBtn \n back \n wait shown King_1003000_100/FixBtn"),
        "");
    EXPECT_EQ(game.faults(), 0);
}

TEST(KingBlendPopup, NoticesWhatAShopAboveItGives) {
    LaunchedGame game;
    game.launch();
    GameData::AllCarKingTypeDic.at("1003000_100").UnlockTypeNum = 1;
    openBlend(king("1003000"));
    ASSERT_EQ(playScript(game, "wait popup GameCarKingBlendPopup \n expect shown LockTipUI"), "");
    // The first king meets the lowered UnlockTypeNum of 1 and frees the blend; the second is the
    // very car the popup is about, so it goes over to watching.
    for (auto [type, panel] : {std::pair("1001000", "FixBtn"), std::pair("1003000", "WatchBtn")}) {
        CarStock::keep(CarStock::makeKing(king(type)));
        KingCars::UpdateUIItemAc(king(type));
        EXPECT_EQ(playScript(game, std::string("wait reachable ") + panel), "");
    }
    EXPECT_EQ(playScript(game, "tap WatchBtn \n wait scene CarsShow and playing"), "");
    EXPECT_EQ(game.faults(), 0);
}

TEST(KingBlendPopup, KeepsTheWholePictureOfANewKingInTheWindow) {
    LaunchedGame game;
    game.launch(SceneId::CarsSell, game.tutorialOver, [] { ZubKeys::SetCurrency("Gem", 10000); });
    auto popup = openBlend(king("1023000"))->find<GameCarKingBlendPopup>();
    ASSERT_EQ(playScript(game, "tap BuyBtn"), "");
    // Otherwise the wait below would end on its first check and measure nothing of the film.
    ASSERT_TRUE(popup->InEffect);
    float reach = 0;
    EXPECT_TRUE(game.playUntil([&] {
        Node* film = &popup->Showcase->Film->node();
        reach = std::max(reach, ui::placeOf(film, {ui::sizeOf(film).x / 2, 0}).x);
        return !popup->InEffect;
    }));
    EXPECT_LE(reach, ui::screen().size.x / 2);
}

TEST(KingList, HidesPresentsAndCountsTheCarsThatComeWhileItIsOpen) {
    LaunchedGame game;
    game.launch();
    Ref<Node> list = openPopup("_Popup/GameCarKingListPopup");
    game.play(1);
    for (const char* present : {"King_1004000_100", "King_1035000_0"}) EXPECT_FALSE(list->findNode(present));
    CarStock::keep(CarStock::makeReward("1001000"));
    const int needed = king("1001000").NeedCarNum;
    EXPECT_EQ(playScript(game, formatText("expect text King_1001000_100/ProgressText \"1/{0}\"", needed)), "");
}

TEST(KingBanner, SlidesOnByItselfAndTurnsOnlyForALongSwipe) {
    LoadedGame game;
    Ref<Node> pages = openBlend(king("1001000"))->findNode("Content");
    // Lets 1 pass before it looks, so each call also moves the banner's time on; -1 means that no
    // page is within 1 of the centre.
    auto inTheMiddle = [&] {
        game.play(1);
        for (auto& page : pages->children())
            if (std::abs(page->position.x) < 1) return int(page->index());
        return -1;
    };
    EXPECT_EQ(inTheMiddle(), 1);
    auto swipe = [&](int way) {
        return playScript(game, formatText("drag KingBanner KingBanner by {0} 0 in 0.2", way));
    };
    // 40 falls short and the page comes back; 120 to the right turns from page 1 to page 0.
    ASSERT_EQ(swipe(-40), "");
    EXPECT_EQ(inTheMiddle(), 1);
    ASSERT_EQ(swipe(120), "");
    EXPECT_EQ(inTheMiddle(), 0);
    game.play(3);
    EXPECT_EQ(inTheMiddle(), 1);
}

TEST(KingScreens, HaveRoomForEveryWord) {
    for (std::string path : {"_Popup/GameCarKingListPopup", "_Popup/GameCarKingTipPopup", "_Popup/GamePictorialPopup"})
        EXPECT_EQ(flawsOf(path), "") << path;
    const Languages longest{"de", "ru", "ja"};
    for (std::string type : {"1001000", "1032000", "1036000", "1023000", "1025000"})
        EXPECT_EQ(flawsOf(
                      [&](LoadedGame&) {
                          // The comma runs obtainAllBut first and returns the popup. 1001000 is
                          // not among the exceptions, so it is checked as a king already made.
                          return obtainAllBut({"1032000", "1036000", "1023000", "1025000"}), openBlend(king(type));
                      },
                      longest),
                  "")
            << type;
    EXPECT_EQ(flawsOf([](LoadedGame&) { return openBlend(king("1017000")); }, longest), "");
    for (bool hasCar : {false, true})
        EXPECT_EQ(flawsOf(
                      [&](LoadedGame& game) {
                          if (hasCar) game.ownCar("1001000", 5)->IsShow = true;
                          Ref<Node> popup = openBlend(king("1001000"));
                          playScript(game, "tap AddBtn");
                          return popup;
                      },
                      longest),
                  "");
    EXPECT_EQ(flawsOf([](LoadedGame& game) {
                  Ref<Node> popup = openPopup("_Popup/GameShowCarMsgPopup");
                  popup->find<GameShowCarMsgPopup>()->SelfCar = game.ownCar("1017000", 3, true);
                  return popup;
              }),
              "");
}
