/*
 * Runs the selling ports of the yard from the choice of a car to its payment, together with the
 * traffic, the speed-up, the locks and the barn. Most tests prepare cars and sales in the callback
 * of openYard, then tap or change a port and let time pass, comparing the port's data with its
 * tag, the vehicles and the gold. Two clocks matter: play and frames run the game, while setting
 * now lets sales run out at once. Direct changes to a port reach the view only through its update,
 * which is why some tests call UpdateSellCarPortAc themselves. The last test taps at random and
 * balances the gold after each step.
 */
#include "car/car_handler.h"
#include "core/cars/car_stock.h"
#include "core/garage/barn.h"
#include "core/garage/slot_unlock.h"
#include "core/money.h"
#include "core/popularity.h"
#include "core/tables/car_tables.h"
#include "framework/game/game_manager.h"
#include "selling/sell_list.h"
#include "selling/speed_up_popup.h"
#include "support/screen_check.h"
#include "support/yard_game.h"
#include "support/yard_traffic.h"
#include <gtest/gtest.h>

namespace {
// The YardGame base gives the tests their game, clock and helpers, so each test starts with a new
// yard and has to call openYard or launch before it touches a port.
class Ports : public testing::Test, public YardGame {
protected:
    // Runs after each test, so a fault noted along the way fails it even if its own expectations
    // hold.
    void TearDown() override { EXPECT_EQ(faults(), 0); }

    /// A car that has long been standing on port 0.
    CarPtr openWithSale(int64_t secondsLeft) {
        CarPtr car;
        openYard([&] {
            port(0).startSale(car = LoadedGame::ownCar());
            // With only 30 seconds left the sale looks nearly over while the yard opens. The time
            // that the caller wants is set below, once the yard stands.
            port(0).Timer = now + 30;
            ZubKeys::SetCurrency("Gem", 45);
        });
        // The sale has to be longer than what is left of it. SellTimer counts whole minutes and
        // the division rounds down, so one is added: 45 minutes left give a sale of 46.
        GameData::AllCarConfigurationDic.at(car->Type).SellTimer = int(secondsLeft / minutes) + 1;
        port(0).Timer = GameData::NowTime() + secondsLeft;
        return car;
    }

    // Needs a running sale on port 0. A failed ASSERT leaves only this helper, not the test that
    // called it.
    void openSpeedUp() {
        tapPort(0);
        ASSERT_TRUE(popupOpen("GameCarSellTipsPopup"));
    }
};
}

TEST_F(Ports, ACarIsChosenDrivesInLeavesAndIsPaidForOnce) {
    CarPtr car;
    openYard([&] { car = LoadedGame::ownCar(); });
    int64_t saleLength = car->configuration().SellTimer * minutes;
    float goldBefore = gold();

    tapPort(4);
    ASSERT_EQ(script("tap SelectBtn"), "");
    ASSERT_TRUE(playUntilParked(4));
    EXPECT_FALSE(CarStock::owns(*car));
    EXPECT_NEAR(port(4).secondsLeft(), saleLength, 1) << "the sale counts from the arrival";

    // One second past the end, counted from the arrival, so the sale is surely over.
    now = now + saleLength + 1;
    play(1.1);
    ASSERT_EQ(port(4).State, CarSellPort::sold);
    EXPECT_TRUE(playUntil([] { return cars().empty(); }));
    // The second tap comes 0.2 seconds after the first, when the money is already on its way. It
    // must neither pay again nor open the list of cars for the port that has become free.
    tapPort(4);
    play(0.2);
    tapPort(4);
    play(1.2);
    EXPECT_EQ(gold(), goldBefore + GameData::CarReallyPrice(*car));
    EXPECT_EQ(ZubKeys::GetCurrency("Popularity"), car->configuration().ExpNum);
    EXPECT_FALSE(ZubDialogManager::hasPopup()) << "the second tap was still meant for the money";
    EXPECT_TRUE(tag(4).SelfUIState->UIState[0]->active());
}

TEST_F(Ports, CarsCollectedInARowShareAReceiptThatCoversNoPopup) {
    openYard([&] {
        // Both timers lie one second in the past, so the yard opens with two sold cars whose money
        // waits.
        for (int index : {0, 1}) port(index).startSale(LoadedGame::ownCar()), port(index).Timer = now - 1;
    });
    const float goldBefore = gold();
    tapPort(0);
    play(0.4);
    tapPort(1);
    // A popup queued between the payment and its receipt has to stay back until the receipt has
    // had its time.
    SellYard::AddPop({"_Popup/GameSettingPopup", 100});
    play(1);
    // The receipt shows the sum of both cars, and the single "Sold!" below proves that the second
    // payment joined the first receipt.
    EXPECT_EQ(text("Sum"), "+" + ZubKeys::GetStringStr(gold() - goldBefore));
    EXPECT_EQ(std::ranges::count(ui::visibleTexts(), "Sold!"), 1);
    EXPECT_FALSE(ZubDialogManager::hasPopup()) << "what comes unasked waits";

    auto popup = openPopup("_Popup/GameCarBarnListAllPopup");
    // A popup that the player opens does not wait, so it has to be drawn above the receipt that is
    // still there.
    play(0.1);
    EXPECT_LT(ui::findVisible("Receipt")->find<Widget>()->drawOrder(), popup->find<Widget>()->drawOrder());
}

TEST_F(Ports, CarsDriveSmoothlyParkStraightAndDoNotMeetWhenAllLeaveAtOnce) {
    openYard();
    for (int index = 0; index < 6; ++index) {
        port(index).startSale(LoadedGame::ownCar());
        ASSERT_TRUE(playUntil([&] { return bool(tag(index).moveAc); }));
        Node& car = tag(index).moveAc->node();
        Node& frontWheel = *car.findBelow<GameCarHandler>()->WheelRoteRoot[0];
        float steersRight[2] = {};  // forwards, in reverse: how well the wheels fit the curve
        // Each round plays one frame and compares the car before and after it, so a single jump in
        // place, direction or steering fails at the frame where it happens.
        while (tag(index).moveAc->CurCarState != GameCarMoveAc::idle) {
            vec3 place = worldPosition(&car), nose = rightOf(&car);
            float steer = signedAngle(frontWheel.angles.y), yaw = car.angles.y;
            frames();
            ASSERT_LT(glm::distance(place, worldPosition(&car)), 0.2f) << "port " << index;
            // The dot product of two unit directions falls below 0.99 at a turn of about 8 degrees
            // within one frame.
            ASSERT_GT(glm::dot(nose, rightOf(&car)), 0.99f) << "port " << index;
            ASSERT_LT(std::abs(signedAngle(frontWheel.angles.y) - steer), 8) << "port " << index;
            // A car that moves against its nose is reversing. The result also serves as index: 0
            // collects the forward frames, 1 those in reverse.
            const bool reverses = glm::dot(worldPosition(&car) - place, nose) < 0;
            // The product is positive when wheels and car turn the same way. In reverse the same
            // steering turns the car the other way, hence the sign: wheels at 20 and a turn of -1
            // degree give -20, which counts as +20.
            steersRight[reverses] += steer * signedAngle(car.angles.y - yaw) * (reverses ? -1.f : 1.f);
        }
        EXPECT_GT(steersRight[0], 100) << "port " << index;
        EXPECT_GE(steersRight[1], 0) << "port " << index;
        EXPECT_NEAR(signedAngle(frontWheel.angles.y), 0, 3) << "port " << index;
        // The position is relative to the parent, so a parked car has to end at its origin,
        // without a turn.
        EXPECT_LT(glm::length(car.position), 0.01f);
        EXPECT_NEAR(signedAngle(car.angles.y), 0, 0.5f);
    }
    frames(2);

    // A day ends the six sales in the same moment, so the cars compete for the way out.
    now = now + days;
    float nearest = 100;
    // Keeps the smallest distance between two cars over the whole departure and ends the wait once
    // the yard is empty.
    auto measure = [&] {
        auto driving = cars();
        for (auto& one : driving)
            for (auto& other : driving)
                if (one != other)
                    nearest =
                        std::min(nearest, glm::distance(worldPosition(&one->node()), worldPosition(&other->node())));
        return driving.empty();
    };
    EXPECT_TRUE(playUntil(measure, 40));
    EXPECT_GT(nearest, 3);
}

/// The farthest ports are filled first, so each car has to pass the one before it. Others leave meanwhile, and one is
/// sold as it drives in.
TEST_F(Ports, CarsThatComeAndGoMeetNobody) {
    openYard();
    for (int index : {0, 1, 2}) sendIn(index);
    // playUntil gives false when its time runs out, so this demands 15 seconds without a meeting.
    ASSERT_FALSE(playUntil(vehiclesMeet, 15));
    for (int index : {5, 4, 3}) {
        // Pairs the ports as 2 with 5, 1 with 4 and 0 with 3, so one car leaves while another
        // heads for a farther place, and the next pair follows after 0.7 seconds.
        sendAway(index - 3);
        sendIn(index);
        ASSERT_FALSE(playUntil(vehiclesMeet, 0.7)) << "port " << index;
    }
    ASSERT_FALSE(playUntil(vehiclesMeet, 4));
    sendAway(5);
    ASSERT_FALSE(playUntil(vehiclesMeet, 20));
    // Ports 0, 1 and 2 were emptied in the loop and port 5 afterwards, so only the cars on 3 and 4
    // remain.
    EXPECT_EQ(cars().size(), 2u);
    EXPECT_TRUE(tag(3).SelfUIState->active() && tag(4).SelfUIState->active());
}

/// In the widest view, with the camera moved as far as it goes to either side, and at home.
TEST_F(Ports, WhoeverDrivesComesAndGoesOutOfSight) {
    constexpr float widest = 38, farAway = 100;
    openYard();
    YardCamera& view = *yard().View;
    const vec3 home = view.node().position;
    view.stay();
    std::map<const Node*, vec3> there;
    // Clamping leaves a point on the screen unchanged, so a difference means that the point lies
    // outside. On a screen 768 wide, x = -50 becomes 0 and passes.
    auto expectUnseen = [&](vec3 place) {
        const vec2 point = view.m_camera->toScreen(place);
        EXPECT_NE(point, glm::clamp(point, vec2(0), ui::screen().size)) << place.x << " " << place.z;
    };
    // Compares the vehicles with those of the previous call: a new one is judged by its first
    // place, a vanished one by its last known place. The true returned on a failure ends playUntil
    // early. The local map now hides the clock of the same name.
    auto watch = [&] {
        std::map<const Node*, vec3> now;
        for (auto& vehicle : vehiclesInYard()) now[vehicle.frame] = worldPosition(vehicle.frame);
        for (auto& [frame, place] : now)
            if (!there.contains(frame)) expectUnseen(place);
        for (auto& [frame, place] : there)
            if (!now.contains(frame)) expectUnseen(place);
        there = std::move(now);
        return HasFailure();
    };
    for (auto [size, aside] : {std::pair{widest, -farAway},
                               {widest, farAway},
                               {view.CamPinchLimit.z, -farAway},
                               {view.CamPinchLimit.z, farAway},
                               {view.CamPinchLimit.z, 0.f}}) {
        view.m_camera->size = size;
        // The offset is added to the home position and not to the last one, so the rounds do not
        // add up. The 100 goes beyond the range, and the two frames let the view draw it back to
        // its limit.
        view.node().position = home + vec3(aside, 0, 0);
        frames(2);
        there.clear();
        // What already stands in the yard is taken as known, otherwise the first call of watch
        // would count it as having just appeared in full view.
        for (auto& vehicle : vehiclesInYard()) there[vehicle.frame] = worldPosition(vehicle.frame);
        for (int index = 0; index < 6; ++index) sendIn(index);
        EXPECT_FALSE(playUntil(watch, 20)) << size << " " << aside;
        for (int index = 0; index < 6; ++index) sendAway(index);
        EXPECT_FALSE(playUntil(watch, 20)) << size << " " << aside;
    }
}

TEST_F(Ports, LongCarsAndOthersTurnBetweenEachOther) {
    openYard();
    for (int index = 0; index < 6; ++index) sendIn(index);
    // Gives the six cars time to park, so each exchange below happens between occupied ports.
    play(25);
    for (const char* type : {longestCar, "1001000"})
        for (int index = 0; index < 6; ++index) {
            sendAway(index);
            sendIn(index, type);
            // Stops at a meeting as well as at the arrival. A car that gets stuck therefore fails
            // here, and a collision in the next line, which names the port and type.
            ASSERT_TRUE(playUntil([&] { return vehiclesMeet() || tag(index).SelfUIState->active(); }, 20));
            ASSERT_FALSE(vehiclesMeet()) << "port " << index << ", " << type;
        }
}

TEST_F(Ports, ANewCarIsThereSoonAlsoWhenAllOthersHaveJustLeft) {
    openYard();
    // Several rounds, so that a way left blocked by an earlier crowd would delay a later car.
    for (int round = 0; round < 4; ++round) {
        for (int index = 0; index < 6; ++index) sendIn(index);
        play(25);
        for (int index = 0; index < 6; ++index) sendAway(index);
        play(5);
        // The last of the old cars were sent off just 5 seconds ago, yet the new one has to be
        // parked within 8.5 seconds.
        sendIn(0);
        ASSERT_TRUE(playUntil([] { return tag(0).SelfUIState->active(); }, 8.5)) << "round " << round;
        sendAway(0);
        play(8);
    }
}

TEST_F(Ports, ASpeedUpHoldsAlsoWhileItsCarWaitsToComeIn) {
    openYard();
    sendIn(0);
    ASSERT_TRUE(playUntilParked(0));
    sendAway(0);
    sendIn(0);
    play(0.5);
    // Takes 30 seconds off while the new car still waits behind the departing one. The arrival
    // normally starts the countdown, so it could overwrite the shorter time; the exact comparison
    // at the end rules that out.
    const DateTime paidFor = port(0).Timer.get() - 30;
    port(0).Timer = paidFor;
    ASSERT_TRUE(playUntilParked(0));
    EXPECT_EQ(port(0).Timer.get(), paidFor);
}

TEST_F(Ports, NoGhostCarStaysWhenASaleEndsEarly) {
    openYard();
    for (int framesUntilSold : {1, 60}) {  // while its model is built; while it drives in
        port(0).startSale(LoadedGame::ownCar());
        frames(framesUntilSold);
        // handOver frees the port only in its data; the update after it lets the view remove the
        // car. The next sale starts with no frame in between, when the work on the first car may
        // still be under way.
        port(0).handOver();
        SellYard::UpdateSellCarPortAc(0);
        CarPtr next = LoadedGame::ownCar("1003000");
        port(0).startSale(next);
        SellYard::UpdateSellCarPortAc(0);
        play(20);
        // The next car is of another type, so a node with the first car's name could only be a
        // leftover.
        EXPECT_EQ(tag(0).CarPortTran->descendants("Car_1001000").size(), 0u);
        EXPECT_EQ(cars().size(), 1u);
        port(0).handOver();
        SellYard::UpdateSellCarPortAc(0);
        EXPECT_TRUE(playUntil([] { return cars().empty(); }));
    }
}

TEST_F(Ports, AFullGarageIsListedToItsLastCar) {
    openYard([&] {
        for (int count = 0; count < 30; ++count) LoadedGame::ownCar("1003000", count % 2 ? 5 : 3);
    });
    tapPort(1);
    // The list may fill over several frames, but the thirtieth item has to be there within one
    // second.
    EXPECT_TRUE(playUntil([] { return GameSellCarListPopup::Instance->AllListItems.size() == 30; }, 1));
}

TEST_F(Ports, AFiveStarCarIsSoldOnlyOnAClearYes) {
    CarPtr car;
    openYard([&] {
        car = LoadedGame::ownCar("1003000", 5);
        LoadedGame::ownCar()->TrumpIndex = 0;
    });
    tapPort(1);
    ASSERT_TRUE(popupOpen("GameSellCarListPopup"));
    EXPECT_EQ(GameSellCarListPopup::Instance->AllListItems.size(), 1u) << "king cars are not for sale";
    // Three ways to say no come first: the back key, the close button and a tap near the top edge.
    // The sale has to be last, because it takes the car out of the stock that is checked at the
    // start of each round.
    for (std::string answer :
         {"back", "tap GameSellCarListRefitTipsPopup/CloseBtn", "wait 0.5 \n tap 384 20", "tap SellBtn"}) {
        EXPECT_TRUE(CarStock::owns(*car)) << "before " << answer;
        ASSERT_EQ(script("tap SelectBtn \n wait popup GameSellCarListRefitTipsPopup \n" + answer + "\n wait 1"), "");
    }
    EXPECT_EQ(port(1).Car(), car);
    EXPECT_FALSE(ZubDialogManager::hasPopup());
}

TEST_F(Ports, SoIsOneWithPaidParts) {
    CarPtr car;
    openYard([&] {
        // With two stars the car would not raise the question by its stars; the part fitted below
        // has to do so, and with its own warning text.
        car = LoadedGame::ownCar("1003000", 2);
        car->CurPartDic[groupKey(PartType::Empennage)] = GameData::PartDataAllDic.at("20008");
    });
    tapPort(1);
    ASSERT_EQ(script("tap SelectBtn \n wait shown PartsWarning \n expect gone Warning \n tap CloseBtn \n wait 1"), "");
    EXPECT_TRUE(CarStock::owns(*car));
}

TEST_F(Ports, CoinsTakeHalfAnHourOffThenSellWithABonus) {
    CarPtr car = openWithSale(45 * minutes);
    float goldBefore = gold(), bonus = float(car->configuration().SellRVAddPrice);
    openSpeedUp();
    // The first payment takes 30 of the 45 minutes off. The second would take more than the 15
    // that remain, so it sells the car instead.
    ASSERT_EQ(script("tap GemSellBtn \n wait 0.3"), "");
    EXPECT_NEAR(port(0).secondsLeft(), 15 * minutes, 3);
    EXPECT_EQ(gold(), goldBefore);

    Ref<GameCarSellTipsPopup> popup = GameCarSellTipsPopup::Instance;
    ASSERT_EQ(script("tap GemSellBtn"), "");
    // A click and a video result that arrive after the sale must not pay a second time.
    popup->OnSellClick();
    popup->OnRvResult(true);
    // The bonus may vary by a tenth either way: for a bonus of 500, the gold above the car's price
    // has to lie between 449 and 551.
    EXPECT_NEAR(gold() - goldBefore - GameData::CarReallyPrice(*car), bonus, bonus * 0.1f + 1);
    // Two payments of 20 leave 5 of the 45.
    EXPECT_EQ(ZubKeys::GetCurrency("Gem"), 5);
    EXPECT_EQ(port(0).State, CarSellPort::open);
    // The Ref turns empty once the popup is gone, so this waits for both the popup and the car to
    // disappear.
    EXPECT_TRUE(playUntil([&] { return !popup && cars().empty(); }));
}

TEST_F(Ports, TooFewCoinsOrAFailedVideoChangeNothing) {
    openWithSale(45 * minutes);
    DateTime end = port(0).Timer;
    // One less than the 20 that a payment costs.
    ZubKeys::SetCurrency("Gem", 19);
    openSpeedUp();
    GameCarSellTipsPopup::Instance->OnRvResult(false);
    ASSERT_EQ(script("tap GemSellBtn"), "");
    EXPECT_EQ(port(0).Timer.get(), end);
    EXPECT_EQ(ZubKeys::GetCurrency("Gem"), 19);
}

TEST_F(Ports, TheSpeedUpClosesWhenTheSaleRunsOut) {
    openWithSale(days + 2 * hours + 3 * minutes + 4);
    tag(0).SelfUIState->showTimeLeft();
    // The whole day does not appear in the text, only the hours, minutes and seconds beyond it.
    EXPECT_EQ(tag(0).SelfUIState->TimerTxt->text, "02:03:04");
    openSpeedUp();
    now = now + 2 * days;
    play(1.1);
    EXPECT_FALSE(GameCarSellTipsPopup::Instance);
    EXPECT_EQ(port(0).State, CarSellPort::sold);
}

TEST_F(Ports, ALockedPortNamesItsLevelOrIsBoughtForExactlyItsPrice) {
    launch(SceneId::CarsSell, tutorialOver, [] {
        // Reaches just the level of the second port: port 1 can then be bought, while port 5 still
        // asks for a higher level.
        LoadedGame::reachLevel(CarSpaceGld::allOfKind(CarSpaceType::Sell)[1].Popularity);
        GameData::ComLoginTime = GameData::Today();  // from level 2 on, the day's gift would open by itself
    });
    play(0.5);
    tapPort(5);
    play(0.3);
    EXPECT_TRUE(sees(formatText("opens at level {0}", port(5).spaceGld.Popularity)));
    EXPECT_FALSE(ZubDialogManager::hasPopup());

    // With exactly the price in hand, the purchase has to succeed and leave zero; a wrong amount
    // shows in either direction.
    ZubKeys::SetCurrency("Gold", float(port(1).spaceGld.Money));
    tapPort(1);
    ASSERT_EQ(script("tap MoneyUnLockBtn \n wait gone GameSellCarPortLockPopup"), "");
    EXPECT_EQ(gold(), 0);
    EXPECT_EQ(port(1).State, CarSellPort::open);
    EXPECT_TRUE(tag(1).SelfUIState->UIState[0]->active());
}

TEST_F(Ports, AFullBarnLeadsToAFreePort) {
    openYard([] {
        // Two cars more than the barn has open places, so that it is overfull and its recycling
        // key has to lead to the warning.
        for (int i = 0; i < Barn::openPortCount() + 2; ++i) LoadedGame::ownCar();
    });
    ASSERT_EQ(script("tap RecycleCarBtn \n wait popup GameCarBarnFullPopup"), "");
    EXPECT_EQ(text("NumText"), formatText("{0}/{0}", Barn::openPortCount()));
    ASSERT_EQ(script("tap GoSellBtn \n tap SellTipBtn \n tap SelectBtn"), "");
    EXPECT_EQ(port(0).State, CarSellPort::selling);
}

TEST_F(Ports, TheBarnGrowsOnlyForGoldAndPopularityTogether) {
    openYard();
    const CarBarnGld& level = GameData::AllCarBarnGldDic.at(GameData::CarBarnLevel);
    ZubKeys::SetCurrency("Gold", float(level.NeedMoney));
    openPopup("_Popup/GameCarBarnUpgradePopup");
    // The gold suffices but the popularity does not, so the tap must leave the gold untouched.
    ASSERT_EQ(script("tap CarBarnUpgradeBtn \n wait 0.3"), "");
    EXPECT_EQ(gold(), level.NeedMoney);

    // Now both conditions hold. The reference still names the entry of the old level, whose price
    // the upgrade takes.
    ZubKeys::SetCurrency("Popularity", float(level.Popularity));
    ASSERT_EQ(script("tap CarBarnUpgradeBtn"), "");
    EXPECT_EQ(gold(), 0);
    EXPECT_EQ(GameData::CarBarnLevel, 2);
}

TEST(YardScreens, HaveRoomForTheirTexts) {
    for (std::string name :
         {"GameSellCarListPopup", "GameSellCarPortLockPopup", "GameCarBarnFullPopup", "GameCarBarnUpgradePopup"})
        EXPECT_EQ(flawsOf("_Popup/" + name), "") << name;
    EXPECT_EQ(flawsOf([](LoadedGame& game) {
                  // The speed-up popup needs a sale to show, so one is started on the first port
                  // before it opens.
                  SellYard::AllCarSellPortDic()[0].startSale(game.ownCar("1021000", 5));
                  return openPopup("_Popup/GameCarSellTipsPopup");
              }),
              "");
    EXPECT_EQ(flawsOf([](LoadedGame& game) {
                  auto question = openPopup("_Popup/GameSellCarListRefitTipsPopup");
                  // The question gets its car only after it was opened, and the local pointer
                  // shares that car, so the spare part added below belongs to the one on show.
                  CarPtr car = question->find<GameSellCarListRefitTipsPopup>()->SelfCarType = game.ownCar("1021000", 5);
                  car->SpareParts = {"20001"};
                  return question;
              }),
              "");
}

TEST_F(Ports, AMonkeyNeitherLosesNorDoublesCarsOrGold) {
    // The sheet has a heading and no rows, so no event takes place.
    addSheet("特殊活动", "活动名称,开启时间,结束时间,等级限制,生成入口,生成弹窗,父级索引\n");  // events pay Gold too
    openYard([] {
        ZubKeys::SetCurrency("Gem", 1e6f);
        ZubKeys::SetCurrency("Popularity", 1e7f);  // no level is left that would pay
        // Takes over the level that belongs to the raised popularity, so the yard sees no rise
        // that it would have to reward.
        SellYard::CurLevel = Popularity::CarPopularityLevel();
        GameData::ComLoginTime = GameData::NowTime().plusYears(1);
    });
    GameManager::Instance->node().findNode("MainScreen")->hide();  // its keys lead to other rooms and other Gold
    yard().node().findNode("Building_Garage")->hide();
    yard().node().findNode("Building_Showroom")->hide();
    double toppedUp = 0;  // whoever asks for a place may also ask for the Gold that it costs
    // Gold given under this reason is gathered apart, so the balance below can tell it from the
    // price of a car.
    Money::reported.add(&yard().node(), [&](const Money::Entry& entry) {
        if (entry.reason == "天使投资") toppedUp += entry.change;
    });
    // A fixed seed repeats the same taps in each run, so a failing step can be found again by its
    // number.
    Random luck(7);
    std::vector<CarPtr> unpaid;
    int paid = 0;
    for (int step = 0; step < 6000; ++step) {
        if (GameData::SaveData->AllCarDic.size() < 3) unpaid.push_back(LoadedGame::ownCar("1003000", luck.whole(3, 6)));
        // Starting each step at zero makes the gold at its end the income of that step alone.
        ZubKeys::SetCurrency("Gold", 0);
        // 0 lets up to three hours pass, 1 goes back if a popup is open, and numbers below 10
        // dismiss the offer if it is visible. Whatever does not apply falls through to a random
        // tap.
        int deed = luck.whole(0, 30);
        if (deed == 0) now = now + luck.whole(1, 3 * hours);
        else if (deed == 1 && ZubDialogManager::hasPopup()) world.keys.tap(KeyCode::back);
        else if (sees("Get one") && deed < 10) ZubEvents::removeClosedEvent();
        else tapAt({luck.between(60, 480), luck.between(260, 1150)});
        frames(luck.whole(1, 12));

        float least = float(std::exchange(toppedUp, 0)), most = least;
        paid += int(std::erase_if(unpaid, [&](const CarPtr& car) {
            // Counts where the car is: in the stock or on a port. Two places mean that it was
            // doubled. None means that it was handed over in this step, so its price has to be in
            // this step's gold.
            int places = CarStock::owns(*car);
            for (auto& each : SellYard::AllCarSellPortDic()) places += each.Car() == car;
            EXPECT_LE(places, 1);
            if (places > 0) return false;
            least += float(GameData::CarReallyPrice(*car));
            // The upper bound allows for the bonus with its tenth on top: a price of 1000 and a
            // bonus of 500 permit 1000 to 1550. A lost or doubled payment falls outside unless the
            // price is small beside the bonus.
            most += float(GameData::CarReallyPrice(*car)) + 1.1f * float(car->configuration().SellRVAddPrice);
            return true;
        }));
        ASSERT_TRUE(gold() >= least && gold() <= most) << "step " << step << ": " << gold() << " for " << least;
    }
    // Without enough completed sales, the balance above would have proved little.
    EXPECT_GT(paid, 30);
}
