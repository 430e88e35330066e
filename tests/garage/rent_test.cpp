/*
 * Checks renting cars out: pay by the period, bonuses and events, slots that end, pay for an
 * absence, and the popups around all this. The fixture starts the rent control on a fresh rental
 * stock, and the tests then move game time and read the gold, the car's rent state and its slot.
 * The rent state links the parts, as it decides whether a car earns, comes first in the list or
 * stands still on the map. The last two tests build games of their own.
 */
#include "core/cars/car_stock.h"
#include "debug/rental_stock.h"
#include "engine/test/play_script.h"
#include "framework/game/game_manager.h"
#include "framework/game/rent_control.h"
#include "garage/rent/dialogs.h"
#include "garage/rent/rent_popup.h"
#include "support/launched_game.h"
#include "support/screen_check.h"
#include <gtest/gtest.h>

namespace {
float gold() { return ZubKeys::GetCurrency("Gold"); }
RentSlotData& slot(const std::string& id) { return GameData::AllRentSlotDic.at(id); }

// Owns a new car and rents it out at once. A second call for the same slot replaces the car that
// is there, which one test relies on.
CarPtr rentOut(const std::string& id) {
    CarPtr car = LoadedGame::ownCar("1001000", 5);
    Rent::StartRent(slot(id), *car);
    return car;
}

class Rental : public testing::Test {
protected:
    void SetUp() override {
        GameCarRentControl::Init();
        stockRental();
        Rent::ShouldRefresh = true;
    }
    // Faults logged during a test fail it even when its own checks pass.
    void TearDown() override { EXPECT_EQ(game.faults(), 0); }
    LoadedGame game;
};
}

TEST_F(Rental, ACarEarnsEveryTwentySecondsUnlessAnEventWaits) {
    CarPtr car = rentOut("1");
    // Pay falls at 20 and 40 seconds: nothing after 19, one payment after 21, a second after 41
    // although a bonus waits. The payment due at 60 is left out, because by then an event waits.
    game.play(19);
    EXPECT_EQ(gold(), 0);
    EXPECT_NE(game.savedFile("carrecf.rec").find(R"("RentState":1)"), std::string::npos);
    game.play(2);
    const int pay = car->GetRentPrice() / 3;  // of a minute
    EXPECT_EQ(gold(), pay);
    car->RentState = Rent::bonusWaits;
    game.play(20);
    EXPECT_EQ(gold(), 2 * pay);
    car->RentState = Rent::eventWaits;
    game.play(21);
    EXPECT_EQ(gold(), 2 * pay);
}

TEST_F(Rental, ANewCarTakesOverTheRunningPeriodAndASoldOneFreesItsSlot) {
    CarPtr first = rentOut("1");
    // The first car has run 15 of the 20 seconds. The 5.5 after the change complete the period,
    // which is paid in full at the second car's rate.
    game.play(15);
    CarPtr second = rentOut("1");
    EXPECT_TRUE(first->RentState == Rent::home && first->RentSlot.empty());
    game.play(5.5);
    EXPECT_EQ(gold(), second->GetRentPrice() / 3);
    CarStock::remove(second);
    // The slot is not freed by the removal itself but soon after it, so the control gets a moment
    // to run.
    game.play(0.3);
    EXPECT_EQ(slot("1").InUseCar(), "");
}

TEST_F(Rental, AVideosSlotSendsItsCarHomeAfterADay) {
    Rent::unlockByVideo(slot("4"));
    CarPtr car = rentOut("4");
    // One second past a full day.
    game.now = game.now + days + 1;
    game.play(0.3);
    EXPECT_TRUE(car->RentState == Rent::home && car->RentSlot.empty());
    EXPECT_EQ(slot("4").InUseCar(), "");
}

TEST_F(Rental, SomethingHappensWithinFiveMinutesAndWithoutEventsItIsABonus) {
    CarPtr car = rentOut("1");
    // Nothing may happen in the first 119 seconds, and something must within the next 125, so by
    // second 244.
    EXPECT_FALSE(game.playUntil([&] { return car->RentState != Rent::renting; }, 119));
    EXPECT_TRUE(game.playUntil([&] { return car->RentState != Rent::renting; }, 125));
    // With no events to draw from, a bonus is all that is left. Chance is involved, hence twenty
    // rounds.
    GameData::AllRentEventDic.clear();
    for (int round = 0; round < 20; ++round) {
        // Without this the state left by the round before would satisfy the check.
        Rent::resume(*car);
        Rent::drawRentEvent();
        ASSERT_EQ(car->RentState, Rent::bonusWaits);
    }
}

TEST_F(Rental, TheListPutsWhatWaitsFirstAndEndsAtTheSecondSlotOutOfReach) {
    rentOut("2");
    rentOut("3")->RentState = Rent::bonusWaits;
    GameData::AllRentSlotDic["7"] = {"7", 6};
    std::string order;
    for (RentSlotData* each : Rent::slotsToShow()) order += each->Id;
    // Slot 3 leads as its bonus waits, then comes 2, which is rented. After 1 the list goes on to
    // 4 and 5, which are out of reach, and stops there, so slot 7 does not appear.
    EXPECT_EQ(order, "32145");
}

TEST_F(Rental, AnAbsenceIsPaidByWholeMinutesForHalfAnHour) {
    CarPtr car = rentOut("1");
    EXPECT_EQ(Rent::earnedAway(*car), 0);
    // 750 seconds are 12 and a half minutes and pay 12; two hours pay the limit of 30; a time in
    // the future, as after the clock was set back, pays nothing.
    for (auto [away, minutes] : {std::pair{750, 12}, {7200, 30}, {-600, 0}}) {
        Rent::SetOfflineTime(GameData::NowTime() - away);
        EXPECT_EQ(Rent::earnedAway(*car), minutes * car->GetRentPrice());
    }
}

TEST_F(Rental, AnEventPaysOrCostsWhatItShows) {
    // A result of -1 means that the dialog told nothing: with 299 gold the cost of 300 cannot be
    // paid, so the key neither charges nor answers. The case that gives the part comes last, since
    // parts, unlike gold, are not reset between cases.
    const struct {
        int event;
        const char* key;
        float goldBefore, goldAfter;
        int result, wings;
    } cases[] = {
        {1, "RvBtn", 0, 500, 1, 0},   {1, "BtnNo", 0, 0, 2, 0},      {2, "BtnNo", 300, 0, 2, 0},
        {2, "RvBtn", 300, 300, 1, 0}, {2, "BtnNo", 299, 299, -1, 0}, {3, "RvBtn", 0, 0, 1, 1},
    };
    for (auto& each : cases) {
        ZubKeys::SetCurrency("Gold", each.goldBefore);
        auto dialog = ZubDialogManager::CreatePopup<GameCarRentEventPopup>("_Popup/GameCarRentEventPopup");
        dialog->SelfCar = LoadedGame::newCar();
        dialog->SelfCar->RentEvent = each.event;
        int result = -1;
        dialog->SelectResultAc.add(dialog.get(), [&](int told) { result = told; });
        game.play(0.5);
        ASSERT_TRUE(game.tap(each.key));
        game.play(0.1);
        EXPECT_EQ(result, each.result);
        EXPECT_EQ(gold(), each.goldAfter);
        EXPECT_EQ(GameData::GetPartAmount("20001"), each.wings);
        // The callback above holds a reference to this round's `result`, so the dialog has to go
        // before the round ends.
        dialog->node().destroy();
    }
}

TEST_F(Rental, MarkersKeepToTheStreetsAndStandStillForAnEvent) {
    Rent::ShouldRefresh = false;
    CarPtr car = rentOut("1");
    auto popup = openPopup("_Popup/GameCarRentOutPopup");
    game.play(0.5);
    Ref<Node> marker = &popup->find<GameCarRentOutPopup>()->AllCarRentItem[0]->SelfItem->node();
    // A street is a rectangle, with its low corner in x and y and its high corner in z and w.
    // Clamping gives its nearest point: for a street from (0, 0) to (100, 0), a marker at (50, 8)
    // is 8 away and counts as on it.
    auto onStreet = [&](vec4 street) {
        vec2 place = marker->position;
        return glm::distance(place, glm::clamp(place, vec2(street), vec2(street.z, street.w))) < 12;
    };
    float driven = 0;
    for (int second = 0; second < 90; ++second) {
        vec3 before = marker->position;
        game.play(1);
        driven += glm::distance(before, marker->position);
        ASSERT_TRUE(std::ranges::any_of(popup->findBelow<RentStreets>()->streets, onStreet));
    }
    // About 20 units a second for 90 seconds. The tolerance leaves room for turns, where the
    // straight distance between two looks is shorter than the way driven.
    EXPECT_NEAR(driven, 1800, 200);
    car->RentState = Rent::eventWaits;
    vec3 stopped = marker->position;
    game.play(1);
    EXPECT_EQ(marker->position, stopped);
}

TEST(RentalChoice, ACarThatNeedsRepairsGoesToTheWorkshopInstead) {
    LaunchedGame game;
    game.launch();
    CarPtr car = LoadedGame::ownCar("1001000", 3, true);
    // The question is first refused, which must leave the choice open for a second OkBtn, and then
    // accepted.
    EXPECT_EQ(playScript(game, R"(open _Popup/GameCarRentOutPopup
                                  tap BtnEmpty
                                  tap OkBtn
                                  tap NoBtn
                                  tap OkBtn
                                  tap YesBtn
                                  wait scene Repair and playing
                                  expect gone GameCarRentOutPopup and gone GameCarRentSelectPopup)"),
              "");
    EXPECT_EQ(GameData::CurCar, car);
    EXPECT_EQ(car->RentState, Rent::home);
}

TEST(RentalScreens, HaveRoomInAllLanguages) {
    // The same stock serves every popup: a slot opened by video, a waiting bonus, a current car
    // with an event and a car in need of repair. It has to be complete before the popup opens.
    for (std::string name : {"Out", "Select", "Repair", "Event", "Offline", "Recall", "Upkeep"})
        EXPECT_EQ(flawsOf([&](LoadedGame&) {
                      stockRental();
                      Rent::unlockByVideo(slot("4"));
                      rentOut("1")->RentState = Rent::bonusWaits;
                      rentOut("4");
                      GameData::CurCar = LoadedGame::ownCar("1017000");
                      GameData::CurCar->RentEvent = 2;
                      LoadedGame::ownCar("1026000", 1, true);
                      return openPopup("_Popup/GameCarRent" + name + "Popup");
                  }),
                  "")
            << name;
}
