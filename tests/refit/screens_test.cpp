/*
 * Tests the tuning screen, its popups and the car picker, both for words that do not fit and by
 * scripted taps, drags and purchases. Layout checks build a screen in a given state and hand its
 * root node to flawsOf; the others launch a game, let playScript bring it to a scene and then read
 * prices, cash, camera angles or the list of changes. Much of the state lies in statics:
 * GameData::CurCar is set before the screen is built, and the screen itself is looked up afresh
 * through screen(), which is empty once it has gone.
 */
#include "core/cars/car_stock.h"
#include "core/messages/messages.h"
#include "engine/test/play_script.h"
#include "refit/boxes/box_opening.h"
#include "refit/boxes/dissolve_popups.h"
#include "refit/rules/part_lists.h"
#include "refit/screen/popups.h"
#include "refit/screen/refit_screen.h"
#include "repair/car_check_popup.h"
#include "repair/picker/car_picker.h"
#include "repair/room.h"
#include "support/launched_game.h"
#include "support/screen_check.h"
#include <gtest/gtest.h>
#include <set>

namespace {
Ref<GameRefitUiControl> screen() { return GameRefitUiControl::Instance; }

Ref<Node> openRefitScreen(LoadedGame& game) {
    // The car and its handler come before the template, and screen() can be used only once the
    // template is there.
    GameData::CurCar = game.ownCar("1012000");
    GameCarHandler::CurCarHandler = GameCarHandler::Create(nullptr);
    GameCarHandler::CurCarHandler->InitCar(GameData::CurCar, true, 64);
    GameData::SetPartAmount("20008", 12);
    auto root = createTemplate("_Popup/GameRefitUiControl");
    game.frames(2);
    screen()->ShowRefitUis();
    ZubEvents::RefitSelectCateAc(int(PartType::Empennage));
    for (auto id : {"30018", "10006", "20008"}) ZubEvents::RefitSelectItemAc(GameData::PartDataAllDic.at(id));
    screen()->BtnOkUi->show();
    return root;
}

// Builds the popup and lets fill set its fields before flawsOf sees it. A plain function pointer
// takes only lambdas that capture nothing.
template<class Popup> std::string flawsOfFilled(const std::string& name, void (*fill)(Popup&, PartPtr)) {
    return flawsOf([=](LoadedGame&) {
        GameData::SetPartAmount("60012", 120);
        auto popup = create<Popup>("_Popup/" + name);
        fill(*popup, GameData::PartDataAllDic.at("60012"));
        return Ref<Node>(&popup->node());
    });
}
}

TEST(RefitScreens, TheScreenHasRoomForItsWords) {
    EXPECT_EQ(flawsOf(openRefitScreen, allLanguages), "");
    EXPECT_EQ(flawsOf([](LoadedGame& game) {
                  // The wish is set before the screen is opened; its group is then chosen in place
                  // of the Empennage that openRefitScreen picks.
                  Messages::CurMessage = Messages::GetMessage("R_Modify_car");
                  Messages::hasWish = true;
                  Messages::RefitType = PartType::Suspension;
                  auto root = openRefitScreen(game);
                  ZubEvents::RefitSelectCateAc(int(PartType::Suspension));
                  return root;
              }),
              "");
}

TEST(RefitScreens, ThePopupsHaveRoomForTheirWords) {
    for (std::string name : {"GameRefitLeaveMessagePopup", "GameRefitRacePopup", "GameRefitStorePopup",
                             "GameLotteryPopup", "GameEmptyRepairPopup"})
        EXPECT_EQ(flawsOf("_Popup/" + name), "") << name;
    EXPECT_EQ(flawsOfFilled<GameRefitConformPopup>("GameRefitConformPopup",
                                                   [](auto& popup, PartPtr) { popup.warnOfSuspension(12500, false); }),
              "");
    EXPECT_EQ(flawsOfFilled<GameRefitConformPopup>("GameRefitConformPopup",
                                                   [](auto& popup, PartPtr) { popup.warnOfSuspension(12500, true); }),
              "");
    EXPECT_EQ(flawsOfFilled<GameRefitConformPopup>("GameRefitConformPopup",
                                                   [](auto& popup, PartPtr) { popup.speakOfOwnParts(); }),
              "");
    EXPECT_EQ(
        flawsOfFilled<GameRefitBuyPopup>("GameRefitBuyPopup", [](auto& popup, PartPtr part) { popup.SelfData = part; }),
        "");
    EXPECT_EQ(flawsOfFilled<GameDissolveTipsPopup>("GameDissolveTipsPopup",
                                                   [](auto& popup, PartPtr part) { popup.SelfData = part; }),
              "");
    EXPECT_EQ(flawsOfFilled<GameDissolveAllTipsPopup>(
                  "GameDissolveAllTipsPopup", [](auto& popup, PartPtr part) { popup.PartDatas.assign(9, part); }),
              "");
    EXPECT_EQ(
        flawsOfFilled<GameCarCheckPopup>(
            "GameCarCheckPopup", [](auto& popup, PartPtr) { popup.SelfCar = LoadedGame::newCar("1001000", 3, true); }),
        "");
    // ShowState is static and would keep the last round's view, so each round sets it before the
    // popup is built.
    for (int view : {GameAllCarsPopup::fullList, GameAllCarsPopup::refitStrip})
        EXPECT_EQ(flawsOf([view](LoadedGame& game) {
                      for (auto type : {"1001000", "1031000", "1020000"}) game.ownCar(type);
                      GameAllCarsPopup::ShowState = view;
                      return createTemplate("_Popup/GameAllCarsPopup");
                  }),
                  "");
}

TEST(CarPicker, ItsOwnerCanScrollItHideItAndCloseItAsChosen) {
    LaunchedGame game;
    game.launch();
    // Nine cars of another type fill the list, so that the wanted one starts out of reach and has
    // to be scrolled to.
    for (int car = 0; car < 9; ++car) CarStock::keep(LoadedGame::newCar("1001000", 3, true));
    ASSERT_EQ(playScript(game, "give car 1012000 \n open _Popup/GameAllCarsPopup \n wait popup GameAllCarsPopup"), "");
    auto picker = GameAllCarsPopup::Instance;
    ASSERT_EQ(playScript(game, "expect not reachable Car_1012000"), "");
    picker->StatisticMoveAnim(*picker->node().findAll<GameAllCarsGroup>().back());
    EXPECT_EQ(playScript(game, "wait reachable Car_1012000 within 2"), "");

    picker->ProcessHidePop();
    EXPECT_EQ(playScript(game, "wait gone Car_1012000 within 1"), "");
    picker->ProcessMoveTop(false, true);
    EXPECT_EQ(playScript(game, "wait reachable BtnToRefit within 1"), "");

    bool used = false;
    // The flag is read straight after ClosePopEvent, so the callback has to come during that call
    // and not some frames later.
    picker->UsedCarAc.add(picker.get(), [&](bool taken) { used = taken; });
    picker->ClosePopEvent();
    EXPECT_TRUE(used && picker->IsSelectCar);
    EXPECT_EQ(playScript(game, "wait gone GameAllCarsPopup"), "");
    EXPECT_EQ(game.faults(), 0);
}

/// As if to take off the next one: nothing that is paid for may come up there.
TEST(RefitScreens, ATapWhereACrossWasOnTheBillBuysNothing) {
    LaunchedGame game;
    game.launch();
    ASSERT_EQ(playScript(game, R"(give currency Gold 100000
                                  refit 1012000
                                  wait 1
                                  tap GameRefitUiItem_2
                                  tap Category_Empennage
                                  tap GameRefitUiItem_2
                                  wait 1
                                  tap Category_Cover
                                  tap GameRefitUiItem_2
                                  wait 1)"),
              "");
    const double cash = ZubKeys::GetCurrency(ZubKeys::GoldKey);
    // Three parts were put on the bill. Each round takes off the last row with its first tap, so
    // there are 3 rows, then 2; the second tap hits the same spot, where that cross no longer is.
    for (int left = 2; left > 0; --left) {
        auto rows = screen()->node().findAll<GameRefitPreviewItem>();
        ASSERT_EQ(int(rows.size()), left + 1);
        const vec2 cross = ui::pointAt(ui::placeOf(rows.back()->node().findNode("RmBtn")));
        for (int taps = 2; taps--; game.play(0.7)) game.tapAt(cross);
        EXPECT_EQ(ZubKeys::GetCurrency(ZubKeys::GoldKey), cash) << left;
    }
}

TEST(RefitScreens, TheCameraFramesAGroupFollowsAFingerAndComesToRest) {
    LaunchedGame game;
    game.launch();
    ASSERT_EQ(playScript(game, "refit 1031000 \n wait 1 \n tap Category_Engine"), "");
    Ref<Orbit> orbit = GameRepairRoomManager::Instance->CamRotateYaw;
    // Starts while the camera is still swinging to the engine, so it must leave the yaw at the
    // group's own 70.
    ASSERT_EQ(playScript(game, "drag 384 700 600 700 in 0.2 \n wait 1"), "");
    EXPECT_FLOAT_EQ(orbit->yaw, 70) << "a rear engine, and no drag during the swing";

    ASSERT_EQ(playScript(game, "drag 300 500 600 900 in 0.2"), "");
    // Kept to tell the drag from the glide after it: a value above 70 shows that the finger was
    // followed, and a larger yaw later that the camera ran on.
    float atRelease = orbit->yaw;
    game.play(1.5);
    EXPECT_GT(atRelease, 70);
    EXPECT_GT(orbit->yaw, atRelease);
    EXPECT_EQ(orbit->pitch, 60);
    EXPECT_TRUE(orbit->resting());
}

TEST(RefitScreens, EveryKindOfCarTakesEveryGroupAndLeavesAgain) {
    LaunchedGame game;
    game.launch();
    ASSERT_EQ(playScript(game, "set CarBarnFullTipKey 1"), "");  // no lesson of the full garage on the way back
    ZubKeys::SetCurrency("Gem", 9e3);
    for (std::string car : {"1034000", "1035000", "1043000", "1022000", "1017000 king 100"}) {
        ZubKeys::SetCurrency("Gold", 9e6);
        ASSERT_EQ(playScript(game, "refit " + car), "");
        // Counts the groups in which a part was fitted. A group without parts is just reset and
        // must leave no entry in PartChangeDic, so the two numbers have to agree.
        size_t groups = 0;
        for (auto& category : screen()->AllCateUis) {
            category->OnBtnClickEvent();
            if (screen()->AllItemUis.empty()) {
                screen()->ClickChildBtn("SuspResetBtn");  // which changes nothing: it is the factory's
            } else {
                screen()->AllItemUis.back()->ClickChildBtn("BtnReview");
                ++groups;
            }
            game.play(2);
        }
        ASSERT_EQ(playScript(game, "tap BtnBuyYes \n tap BtnOk \n wait scene CarsSell and playing"), "") << car;
        EXPECT_EQ(Repair::PartChangeDic.size(), groups) << car;
        EXPECT_FALSE(screen() || GameData::CurCar);
        ASSERT_EQ(playScript(game, "wait 1 \n back until reachable MessageBtn"), "");
    }
    EXPECT_EQ(game.faults(), 0);
}

TEST(RefitScreens, WhatIsFittedAndPaidShowsNoPriceWhileAnotherIsTriedOn) {
    LaunchedGame game;
    game.launch();
    ZubKeys::SetCurrency("Gem", 9e3);
    ZubKeys::SetCurrency("Gold", 9e7);
    // Tries on the part at the given place from the end, 1 being the last, and reads the price
    // text of the last part in each group that has parts. Equal texts fall together in the set, so
    // a single entry means that the groups agree.
    auto pricesOfLastPartsWhileTrying = [&game](size_t placeFromEnd) {
        std::set<std::string> prices;
        for (auto& category : screen()->AllCateUis) {
            category->OnBtnClickEvent();
            auto& cells = screen()->AllItemUis;
            if (cells.empty()) continue;
            cells[cells.size() - placeFromEnd]->ClickChildBtn("BtnReview");
            game.play(2);
            prices.insert(cells.back()->node().findNode("CostPriceText")->find<Text>()->text);
        }
        return prices;
    };
    for (std::string car : {"1012000", "1017000 king 100"}) {
        ASSERT_EQ(playScript(game, "refit " + car), "");
        // Run for its fitting of the last parts, which are then paid; the prices are not needed.
        // The later call tries on the last but one, so each last part is paid for but not the one
        // on trial.
        pricesOfLastPartsWhileTrying(1);
        ASSERT_EQ(playScript(game, "tap BtnBuyYes \n refit " + car), "");
        EXPECT_EQ(pricesOfLastPartsWhileTrying(2), std::set<std::string>{"txt_refit_preview_enough"}) << car;
    }
}

TEST(RefitScreens, WhatAnswersNothingDuringAnEngineSwapLooksSwitchedOff) {
    LaunchedGame game;
    game.launch();
    ZubKeys::SetCurrency("Gold", 9e6);
    auto keysThatLookReady = [] {
        auto keys = screen()->node().findAll<ZubCommButtonView>();
        // From each active button this climbs through the widgets above and stops at one that is
        // grey or tinted; a button counts as ready when the climb gets to the topmost widget. An
        // inactive button yields null and is left out.
        return std::ranges::count_if(keys, [](auto& key) {
            const Widget* widget = key->active() ? Widget::of(key->node()) : nullptr;
            while (widget && !widget->grey && widget->tint == Colour() && widget->above()) widget = widget->above();
            return widget && !widget->above();
        });
    };
    // 0.3 into the swap both buttons are still shown, so a count of 0 means switched off and not
    // hidden.
    ASSERT_EQ(playScript(game, R"(
        refit 1012000
        tap GameRefitUiItem_1
        tap BtnBuyYes
        tap Category_Engine
        wait 1
        tap GameRefitUiItem_5
        wait 0.3
        expect shown BtnBuyYes and shown BtnOk)"),
              "");
    EXPECT_EQ(keysThatLookReady(), 0);
    ASSERT_EQ(playScript(game, "wait reachable BtnBuyYes within 2 \n wait 0.3"), "");
    // Shows that the helper does find ready buttons, so the 0 during the swap says something.
    EXPECT_GT(keysThatLookReady(), 20);
}

TEST(RefitScreens, TheNextVisitMayBeginWhileTheLastScreenFades) {
    LaunchedGame game;
    game.launch();
    // No wait is put between the two visits, so the second is asked for as soon as the first has
    // begun.
    EXPECT_EQ(playScript(game, "refit 1031000 \n refit 1043000"), "");
    EXPECT_EQ(game.faults(), 0);
}
