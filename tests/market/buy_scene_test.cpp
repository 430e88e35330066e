/*
 * Plays through the car market: choosing among three offers, inspecting, buying, leaving and the
 * first purchases of the tutorial. The fixture enters the scene with a known amount of gold and
 * waits for the cars to stand, after which tests tap through scripts and compare gold, owned cars
 * and popups. Several sums rest on the deposit, which is taken off the price at the purchase.
 * Leaving replaces the scene, so a further visit has to fetch the new manager. The last tests look
 * at the inspection report and the outcome popup outside the fixture.
 */
#include "core/cars/car_stock.h"
#include "core/market/market_visit.h"
#include "core/scene_id.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "engine/test/play_script.h"
#include "framework/game/game_manager.h"
#include "framework/guide/speech_popup.h"
#include "framework/widgets/numbers.h"
#include "framework/widgets/relays.h"
#include "market/buy_scene.h"
#include "market/outcome_popup.h"
#include "market/rules/purchase.h"
#include "support/launched_game.h"
#include "support/screen_check.h"
#include <algorithm>
#include <gtest/gtest.h>

namespace {
// Gold is set to the start amount when the scene is entered. The deposit counts as paid before
// that, so a purchase takes the price less 1000.
constexpr float startGold = 50000, deposit = 1000;

class BuyScene : public testing::Test {
protected:
    void enter(int step = LaunchedGame::tutorialOver, int level = 1) {
        game.launch(SceneId::BuyScene, step, [&] {
            LoadedGame::reachLevel(level);
            LoadedGame::setMarketPrice("1001000", 10 * deposit);
            ZubKeys::SetCurrency("Gold", startGold);
        });
        arrive();
    }
    // Needed after each entry, since `market` would otherwise still refer to the manager of the
    // scene before. A failed ASSERT leaves only this method, not the test that called it.
    void arrive() {
        market = GameBuySceneManager::Instance;
        ASSERT_TRUE(game.playUntil([&] { return !market->IsChange; }));
        game.play(1);  // until the cars stand
    }
    // Prepares another visit after the scene was left. Loading has to finish before the market can
    // be entered again. Unrepaired cars are removed so that the count of owned cars starts from
    // none, and popups left over are closed before arriving.
    void comeAgain() {
        game.finishLoading();
        game.enter(SceneId::BuyScene);
        CarStock::removeUnrepaired();
        game.play(1);
        // Runs over a copy of the list, because destroying a popup may change the list itself.
        for (auto& popup : RefList<ZubPopupBase>(ZubDialogManager::existPopupList())) popup->node().destroy();
        arrive();
    }
    // Selects the first offer whose IsBroken equals `wreck`. There must be one: without a match
    // the end of the list would be dereferenced.
    CarPtr choose(bool wreck) {
        auto found = std::ranges::find(market->CurCarDatas, wreck, &CarData::IsBroken);
        market->ProcessSelect(int(found - market->CurCarDatas.begin()));
        game.play(1);
        return *found;
    }
    // The inspection has to be running right after the tap and to end within 20 seconds, so
    // callers find a finished report.
    void inspect(const std::string& key) {
        play("tap " + key);
        ASSERT_TRUE(market->ECDIng);
        ASSERT_TRUE(game.playUntil([&] { return !market->ECDIng; }, 20));
    }
    // Relies on the price labels being in the same order as the cars. The car is found by its
    // address, so it must be one of the current offers; for another car at() throws.
    std::string priceOver(const CarData& car) {
        auto index = std::ranges::find(market->CurCarDatas, &car, &CarPtr::get) - market->CurCarDatas.begin();
        return market->node().findAll<ComBuyCarUI>().at(index)->PriceText->words();
    }
    /// Taps what the lesson offers; before each tap, the back key and a tap somewhere else.
    void followLesson(uint64_t seed) {
        // The seed makes the wrong taps repeatable. It stops when the game begins to load another
        // scene or after 400 rounds, so a lesson that hangs shows up in the caller's checks.
        Random fingers(seed);
        for (int round = 0; round < 400 && !GameManager::InLoading; ++round) {
            play(formatText("back \n tap {0} {1}", fingers.whole(0, 768), fingers.whole(120, 1366)));
            // One key at most is tapped in a round, with HandBtn tried first.
            for (const char* key : {"HandBtn", "TipBtn", "BgBtn"})
                if (game.tap(key)) break;
            game.play(0.2);
        }
    }
    void play(const std::string& lines) { ASSERT_EQ(playScript(game, lines), ""); }
    // Negative when there is more gold than at the start, as after a deposit has been returned.
    static float spent() { return startGold - ZubKeys::GetCurrency("Gold"); }
    static size_t owned() { return GameData::SaveData->AllCarDic.size(); }
    void TearDown() override { EXPECT_EQ(game.faults(), 0); }

    LaunchedGame game;
    Ref<GameBuySceneManager> market;
};
}

TEST_F(BuyScene, AllThreeCarsAreInSight) {
    enter();
    for (int offer = 0; offer < 3; ++offer) {
        float across = ui::pointAt(market->placeOfOffer(offer, 0)).x / ui::screen().size.x;
        EXPECT_GT(across, 0.05f);
        EXPECT_LT(across, 0.95f);
    }
}

TEST_F(BuyScene, AKingsStageLiesUnderTheKingCar) {
    // Launches by itself, because `enter` has a fixed preparation and the index has to be set
    // before the offers are drawn.
    game.launch(SceneId::BuyScene, game.tutorialOver, [] { Market::TrumpIndex = 100; });
    arrive();
    auto king = std::ranges::find_if(market->CurCarDatas, &CarData::isKingCar);
    ASSERT_NE(king, market->CurCarDatas.end());
    vec3 parked = market->GameUsedCarItems[size_t(king - market->CurCarDatas.begin())]->node().position;
    EXPECT_LT(glm::distance(market->node().descendants("KingStage").at(0)->position, parked), 0.01f);
}

TEST_F(BuyScene, ATapChoosesACarAndADragSpringsBack) {
    enter();
    game.play(1);
    // Places are measured from the middle of the screen: on one 768 wide, a car may be at most 284
    // to either side.
    for (int offer = 0; offer < Offers::CarCount; ++offer)
        EXPECT_LT(std::abs(market->placeOfOffer(offer).x), ui::screen().size.x / 2 - 100) << "in sight from the start";
    vec2 car = ui::pointAt(market->placeOfOffer(2, 0.7f));
    play(formatText("tap {0:F0} {1:F0} \n wait 1.2", car.x, car.y));
    EXPECT_EQ(market->SelectIndex, 2);
    // The last car has no neighbour on the right, so that arrow goes.
    EXPECT_FALSE(market->LeftRightBtns[1]->shown());

    // The finger's way of 200 to the right must turn the camera by more than 1, and 0.3 seconds
    // after the drag it must be back where it was.
    const float atRest = market->CamParent->angles.y;
    play("drag 200 300 400 300 in 0.5");
    EXPECT_LT(market->CamParent->angles.y, atRest - 1);
    game.play(0.3);
    EXPECT_NEAR(market->CamParent->angles.y, atRest, 0.01);
}

TEST_F(BuyScene, ATapOnAWheelChoosesItsCarAndNotTheNextOne) {
    enter();
    for (size_t offer = 0; offer < size_t(Offers::CarCount); ++offer) {
        const Ref<GameCarHandler> car = market->GameUsedCarItems[offer]->CarHandler;
        for (size_t wheel : {0, 2}) {  // on the side that one sees
            vec2 place =
                ui::pointAt(ui::placeAt(market->MainCam->toScreen(toWorld(car->WheelRoteRoot[wheel], vec3(0)))));
            // The middle car counts as chosen before the tap. For the outer cars the tap has to
            // change that, and for the middle one no neighbour may take it.
            market->SelectIndex = 1;
            play(formatText("tap {0:F0} {1:F0} \n wait 0.2", place.x, place.y));
            EXPECT_EQ(market->SelectIndex, int(offer)) << "wheel " << wheel;
            // Back to the view of all three, so that the next wheel is looked up and tapped from
            // the same camera position.
            market->showAllCars();
            game.play(2);
        }
    }
}

TEST_F(BuyScene, ADoubleTapOnTheNextCarGoesOneCarAlong) {
    enter();
    auto price = [&] { return ui::pointAt(ui::placeOf(&market->node().findAll<ComBuyCarUI>().at(1)->node())); };
    // Where to start and where to tap. Without a fixed place the tap goes to the middle car's
    // price label, which is looked up after the camera has come to rest.
    const std::pair<int, std::optional<vec2>> taps[] = {{0, vec2(700, 640)}, {2, vec2(130, 560)}, {2, std::nullopt}};
    // Two pauses between the taps, a short one and a longer one. Either way the second tap may not
    // carry the selection past the middle car to the far side.
    for (auto& [from, middleCar] : taps)
        for (double pause : {0.2, 0.45}) {
            SCOPED_TRACE(formatText("from {0} to {1}, after {2} s", from, middleCar ? "a car" : "a price", pause));
            market->ProcessSelect(from);
            game.play(2);
            const vec2 place = middleCar.value_or(price());
            play(formatText("repeat 2 \n hold {0:F0} {1:F0} for 0.1 \n wait {2} \n end", place.x, place.y, pause));
            game.play(1);
            EXPECT_EQ(market->SelectIndex, 1);
        }
}

TEST_F(BuyScene, ACarHearsAThumbThatSlidesAsItTapsButNoSecondTap) {
    enter();
    // A press that moves by `way` within a tenth of a second before it is let go.
    auto slide = [&](vec2 from, vec2 way) {
        game.pressAt(from);
        game.moveFinger(from + way, 0.1);
        game.release();
        game.play(0.35);
    };
    play("tap BackBtn \n wait reachable NoBtn");
    const vec2 key = ui::placeOf(world().root().findNode("NoBtn"));
    ASSERT_TRUE(GameTappedHandler::at(ui::screenPositionAt(key))) << "a car lies behind it";
    // The first slide answers the popup, and the second follows on the same spot, where a car lies
    // behind. HandTip still being shown tells that neither has chosen that car.
    for (int tap = 0; tap < 2; ++tap) slide(ui::pointAt(key), {14, 0});
    EXPECT_TRUE(market->HandTip->shown()) << "it was for the popup";

    game.play(1);
    const vec2 car = ui::pointAt(market->placeOfOffer(2, 0.7f));
    // Moving 40 is a drag and chooses nothing. Moving 18 both ways, about 25 in all, still counts
    // as a tap on the car.
    slide(car, {40, 0});
    EXPECT_TRUE(market->HandTip->shown()) << "a look around";
    slide(car, {18, 18});
    EXPECT_FALSE(market->HandTip->shown());
    EXPECT_EQ(market->SelectIndex, 2);
}

TEST_F(BuyScene, AnInspectedCarCostsWhatItsReportSaysAndNoKeyDisturbsThePurchase) {
    enter();
    CarPtr car = choose(false);
    inspect("FreeECDBtn");
    // The repairs found by the inspection come off the price, and the deposit is taken off this
    // lower sum when paying.
    float price = float(car->BuyPrice) - Purchase::repairCost(*car);
    EXPECT_LT(price, float(car->BuyPrice));
    EXPECT_EQ(market->ECDUI->FinalPriceTxt->words(), ZubKeys::GetStringStr(price));
    EXPECT_EQ(priceOver(*car), ZubKeys::GetStringStr(price)) << "where the three cars are compared";

    play("tap BuyBtn");
    EXPECT_TRUE(CarStock::owns(*car)) << "stored with the payment";
    // Raises the clicks directly, so they arrive even if the keys are covered or hidden. None of
    // them may disturb a purchase that is under way.
    for (const char* key : {"SelectYesBtn", "LeftBtn", "RightBtn", "FreeBtn", "BackBtn"})
        ZubEvents::uiButtonClickEvent(key);
    // Both must appear and vanish in the same frame, for half a minute's worth of sixtieths, that
    // is 30 frames.
    for (int frame = 0; frame < 30; ++frame, game.frames())
        ASSERT_EQ(ui::isVisible("BuyBtn"), ui::isVisible("ECDUI")) << "the key lies on the report";
    play("back \n wait 0.5 \n expect gone ComDialogLeavePopup \n wait scene Repair");
    EXPECT_FLOAT_EQ(spent(), price - deposit);
    EXPECT_EQ(owned(), 1u);
    EXPECT_EQ(GameData::CurCar, car);
}

TEST_F(BuyScene, SumsFallOffThePriceOneByOneAndCoverNoRepair) {
    // The test needs a car with more than two repairs, which it checks at the end.
    enter(LaunchedGame::tutorialOver, 12);
    CarPtr car = choose(false);
    Ref<ComReducingAnim> latest;
    size_t sums = 0;
    play("tap FreeECDBtn");
    while (market->ECDIng) {
        game.frames(1);
        auto falling = market->ECDUI->node().findAll<ComReducingAnim>();
        ASSERT_LE(falling.size(), 1u);
        if (falling.empty()) continue;
        // Heights grow upwards on the screen, so a falling sum has to lie below the price.
        EXPECT_LT(ui::placeOf(&falling[0]->PriceTxt->node()).y, ui::placeOf(&market->ECDUI->FinalPriceTxt->node()).y);
        EXPECT_EQ(falling[0]->PriceTxt->drawOrder(), market->ECDUI->FinalPriceTxt->drawOrder()) << "below popups";
        // The exchange stores the current animation and returns the one before. The count rises
        // only in the frame where a new sum appears, not in each frame it falls.
        sums += std::exchange(latest, falling[0]) != falling[0];
    }
    EXPECT_GT(sums, 2u);
    // One falling sum for each repair, no more and no fewer.
    EXPECT_EQ(sums, Purchase::repairs(*car).size());
}

TEST_F(BuyScene, ATapOnTheHandChoosesItsCarAndItPointsAtNoneThatIsKnown) {
    enter();
    play("tap Finger \n wait 1");
    inspect("FreeECDBtn");
    // Back among the three cars, the tip stays, but the finger no longer points, as one of the
    // cars has been inspected.
    market->showAllCars();
    EXPECT_TRUE(market->HandTip->shown() && !market->Finger->shown());
}

TEST_F(BuyScene, WhoIsShortPaysNothingAndMayTryAgain) {
    enter();
    choose(false);
    // Less than the price, so the tap must take nothing. `Buying` has to be false again
    // afterwards, or the next try would be blocked.
    ZubKeys::SetCurrency("Gold", 100);
    play("tap BuyBtn \n wait 1 \n back \n wait 1");
    EXPECT_EQ(ZubKeys::GetCurrency("Gold"), 100);
    EXPECT_EQ(owned(), 0u);
    EXPECT_FALSE(market->Buying);
}

TEST_F(BuyScene, WhoIsLedElsewhereGetsHisDepositAndCardBack) {
    enter();
    MarketVisit::begin(deposit, "1001000");
    // Beginning a second visit gives back the deposit of the first, so the gold rises from 50000
    // to 51000. Entering another scene returns the second deposit as well, making 52000, and by
    // then both cards are back.
    MarketVisit::begin(deposit, "1001000");
    EXPECT_EQ(spent(), -deposit);
    game.enter(SceneId::CarsPort);
    EXPECT_EQ(MarketVisit::deposit, 0);
    EXPECT_EQ(spent(), -2 * deposit);
    EXPECT_EQ(ZubKeys::GetCurrency("Card5StarCar", "1001000"), 2);
}

TEST_F(BuyScene, TheQuestionAtTheExitNamesAllThatStaysBehind) {
    enter();
    for (auto [card, words] : {std::pair{"", "free coffee"}, {"1001000", "your five-star card"}}) {
        // Ends the visit of the round before, so that the question speaks only of the deposit and
        // card begun here. The NoBtn in the script keeps the player in the scene for the next
        // round.
        MarketVisit::end();
        MarketVisit::begin(deposit, card);
        play(formatText("back \n wait text \"{0}\" \n expect text \"deposit\" \n tap NoBtn \n wait 1", words));
    }
}

TEST_F(BuyScene, OtherCarsComeOnceAfterAVideoAndBringBackTheFreeInspection) {
    enter(LaunchedGame::tutorialOver, 4);
    // The free inspection is spent on a wreck. The wreck cannot be bought after it, and the next
    // car offers only the inspection by video.
    choose(true);
    inspect("FreeECDBtn");
    play("wait 0.3 \n expect not reachable BuyBtn \n expect gone AllCarChangeBtnRV");
    EXPECT_TRUE(choose(false) && !market->FreeECDBtn->shown());
    inspect("ECDBtnRv");

    play("tap AllCarChangeBtnRV");
    arrive();
    for (auto& car : market->GameUsedCarItems) {
        // The new offers hold no wreck, have not been inspected and have at least three stars.
        EXPECT_TRUE(!car->m_SelfCarData->IsBroken && !car->m_SelfCarData->IsECD && car->m_SelfCarData->Stars() >= 3);
        EXPECT_EQ(car->node().position.z, 0);
    }
    // Exactly three, so the cars they replace are gone from the scene.
    EXPECT_EQ(market->CarTrans->findAll<GameUsedCarItem>().size(), 3u);
    choose(false);
    play("expect reachable FreeECDBtn \n expect gone AllCarChangeBtnRV");
}

TEST_F(BuyScene, TheKeyForOtherCarsWarnsWhoseCardHasBroughtOne) {
    enter();
    for (auto [card, note] : {std::pair{"", "ui_offer_new_note"}, {"1001000", "ui_offer_new_card"}}) {
        MarketVisit::end();
        MarketVisit::begin(deposit, card);
        // Leaves the chosen car first, so the note is looked at after a fresh choice made under
        // the new visit.
        market->showAllCars();
        choose(false);
        EXPECT_EQ(market->NewCarsNote->text, note);
    }
}

TEST_F(BuyScene, AFiveStarCarWaitsForTheAnswerAtTheExit) {
    enter();
    // The stars are set by hand, as the draw need not bring a car with five. The question at the
    // exit is opened while the inspection runs, and the popup about the stars may follow only
    // after that question is answered.
    choose(false)->CarStar->Star = 5;
    play("tap FreeECDBtn \n wait 1 \n tap BackBtn \n wait popup ComDialogLeavePopup \n wait 8");
    play("expect popup ComDialogLeavePopup \n back \n wait popup GameFiveStarCarTipPopup");
}

TEST_F(BuyScene, TheOutcomeTellsTheSumsBeforeADiscount) {
    enter();
    CarPtr car = choose(false);
    car->BuyPrice = 40000;
    // Paying 20000 of 40000 is half, so the price after an inspection is halved too. With repairs
    // of 4000 it would be 36000 before the discount and 18000 after it.
    const float inspected = 40000 - Purchase::repairCost(*car);
    auto popup = GameGotoRepairPopup::Create(car, 20000, false);
    game.play(0.1);
    EXPECT_EQ(popup->FullPrice->text, ZubKeys::GetStringStr(40000));
    EXPECT_EQ(popup->CarFinalPrice->text, ZubKeys::GetStringStr(20000));
    EXPECT_EQ(popup->FullIfInspected->text, ZubKeys::GetStringStr(inspected));
    EXPECT_EQ(popup->CarPrice->text, ZubKeys::GetStringStr(std::trunc(inspected / 2)));
}

TEST_F(BuyScene, PipIsSorryForAWreckOnly) {
    enter();
    // The false round matters as much as the true one: the worried picture must be absent for a
    // car that runs.
    for (bool wreck : {false, true}) {
        auto popup = GameGotoRepairPopup::Create(choose(wreck), 20000, false);
        game.play(0.1);
        EXPECT_EQ(popup->RoleIdle->findBelow<Image>()->sprite.find("worried") != std::string::npos, wreck);
    }
}

TEST_F(BuyScene, AWreckPaysBackOnceHoweverItsPopupIsLeft) {
    // The taps that leave the popup, the cards owned beforehand and the share of the price paid
    // back: a tenth for giving up, all of it for the video or the card.
    struct Case {
        const char* lines;
        float cards, share;
    };
    enter();
    for (Case each : {Case{"tap BrokenBtn", 0, 0.1f},
                      {"tap BtnRv", 0, 1},
                      {"tap BtnRv", 1, 1},
                      {"wait shown GameGotoRepairPopup/BackBtn \n back \n tap YesBtn \n wait 0.5", 0, 0.1f}}) {
        SCOPED_TRACE(each.lines);
        // Gold is reset in every round, so spent() counts this purchase alone.
        ZubKeys::SetCurrency("Gold", startGold);
        ZubKeys::SetCurrency("CardBroken", each.cards);
        float price = float(choose(true)->BuyPrice);
        play("tap BuyBtn \n" + std::string(each.lines));
        // If the popup is still there, its key is pressed once more; a second payment would show
        // in the sum below.
        if (auto popup = world().scene().findBelow<GameGotoRepairPopup>()) popup->ClickChildBtn("BrokenBtn");
        play("wait scene CarsSell");
        // For a wreck of 20000, a tenth back leaves 20000 - 1000 - 2000 = 17000 spent. With
        // everything back it is -1000, since the deposit was paid before the count began.
        EXPECT_FLOAT_EQ(spent(), price - deposit - price * each.share);
        EXPECT_EQ(ZubKeys::GetCurrency("CardBroken"), 0);
        EXPECT_EQ(owned(), 0u);
        comeAgain();
    }
}

TEST_F(BuyScene, PipStandsBelowTheCarThatHeTalksAbout) {
    enter(TutorialStep::firstPurchase);
    play("tap BgBtn until reachable HandBtn \n tap HandBtn \n wait gone GameDialogPopup \n wait popup GameDialogPopup");
    game.play(1);
    auto speech = ZubDialogManager::existPopupList().back()->node().find<GameDialogPopup>();
    // A place is the middle of a node and heights grow upwards, so half the size is added to reach
    // the upper edge.
    const float topOfCard = ui::placeOf(speech->DialogRoot).y + ui::sizeOf(speech->DialogRoot).y / 2;
    // A point on the middle car, 2 units along its own x axis. It has to appear above the card
    // with the speech.
    const vec3 nose = toWorld(&market->GameUsedCarItems[1]->node(), {2, 0, 0});
    EXPECT_GT(ui::placeAt(market->MainCam->toScreen(nose)).y, topOfCard);
}

TEST_F(BuyScene, AMonkeyGetsOutWithOneCarAtMostAndEveryGoldAccountedFor) {
    enter(LaunchedGame::tutorialOver, 4);
    // A fixed seed, so a failure can be played again with the same taps.
    Random fingers(7);
    int purchases = 0;
    for (int visit = 0; visit < 12; ++visit) {
        SCOPED_TRACE(visit);
        ZubKeys::SetCurrency("Gold", startGold);
        for (int round = 0; round < 3000 && !GameManager::InLoading; ++round) {
            // The back key comes up only now and then among the random taps. Pressed more often,
            // it would end most visits before a car is bought.
            if (fingers.whole(0, 60) == 0) play("back");
            else play(formatText("tap {0} {1}", fingers.whole(0, 768), fingers.whole(120, 1366)));
        }
        ASSERT_TRUE(*GameManager::InLoading) << "stuck";
        // The scene is being left, but `market` still holds its manager, which knows the choice
        // and whether a purchase was made. It has to be read before comeAgain replaces it.
        CarPtr car = market->CurCarDatas[market->SelectIndex];
        float price = float(car->GetPrice), paid = market->Buying ? price - deposit : 0;
        bool gotWreck = market->Buying && car->IsBroken, gotCar = market->Buying && !car->IsBroken;
        // What the player should have paid less what is really gone. For a wreck of 20000 that is
        // paid back in full, 19000 was paid and the gold ends 1000 above the start, so this gives
        // 20000, the price.
        float paidBack = paid - spent();
        if (gotWreck) EXPECT_TRUE(paidBack == price || std::abs(paidBack - price / 10) < 0.1f) << paidBack;
        else EXPECT_EQ(paidBack, 0);
        EXPECT_EQ(owned(), gotCar ? 1u : 0u);
        purchases += market->Buying;
        // Also removes a car just bought, so that each visit counts from none.
        comeAgain();
    }
    EXPECT_GE(purchases, 3);  // the other visits end at the exit, which answers at all times
}

// The step to start from, and what must hold after the purchase: the next step, the car's stars
// and whether it was inspected.
struct MarketLesson {
    int step, nextStep, stars;
    bool inspected;
};
class FirstPurchases : public BuyScene, public testing::WithParamInterface<MarketLesson> {};

TEST_P(FirstPurchases, EndWithTheirCarDespiteTheBackKeyAndWrongTaps) {
    MarketLesson lesson = GetParam();
    enter(lesson.step);
    // The step also serves as the seed, so every lesson gets its own wrong taps.
    followLesson(lesson.step);
    ASSERT_EQ(owned(), 1u);
    EXPECT_TRUE(GameManager::inScene(SceneId::Repair));
    EXPECT_EQ(GameData::CurFtueStep, lesson.nextStep);
    const CarData& car = *GameData::CurCar;
    EXPECT_EQ(car.Stars(), lesson.stars);
    EXPECT_EQ(car.IsECD, lesson.inspected);
    EXPECT_FALSE(car.UseRvECD);
    // Here the deposit is worked out from the type of the car bought, not taken from the constant
    // above.
    EXPECT_FLOAT_EQ(spent(), float(car.GetPrice) - Purchase::deposit(GameData::CurCarTypeGldDic.at(car.Type)));
    // Later lessons find this car by the stored key, so it must name the one just bought.
    if (lesson.step == 86000) EXPECT_EQ(CarStock::find(GameData::FtueCar_86000), GameData::CurCar);
}
INSTANTIATE_TEST_SUITE_P(All, FirstPurchases,
                         testing::Values(MarketLesson{10000, 20000, 3, false}, MarketLesson{50000, 60000, 4, true},
                                         MarketLesson{86000, 87000, 5, true}),
                         [](const auto& each) { return "Step" + std::to_string(each.param.step); });

TEST(MarketLooks, AReportTellsLossFromProfitToEyesThatSeeNoRedOrGreen) {
    LoadedGame game;
    auto report = create<InspectionReport>("_Market/Report", createTemplate("_Kit/Screen"));
    CarPtr car = game.newCar();
    for (auto [profit, verdict] : {std::pair(1790, "PROFIT+$1.79K"), {0, "LOSS$0"}, {-1790, "LOSS‒$1.79K"}}) {
        // Sets the price so that the car's worth exceeds it by exactly `profit`; a negative value
        // makes the car too dear.
        car->BuyPrice = GameData::CarReallyPrice(*car) - profit;
        report->InitECDUIState(*car);
        std::string shown;
        // The first state is the profit, the second the loss, and a profit of 0 counts as a loss.
        // The visible texts are joined, so the verdict has to be told by words and signs without
        // any colour.
        for (auto& text : report->PriceState[profit <= 0]->findAll<Text>())
            if (text->node().shown()) shown += text->words();
        EXPECT_EQ(shown, verdict);
        EXPECT_FALSE(report->PriceState[profit > 0]->shown());
    }
}

TEST(MarketLooks, ReportAndOutcomeHaveRoomForTheirTexts) {
    for (bool wreck : {false, true}) {
        auto offer = [wreck](LoadedGame& game) {
            game.reachLevel(12);
            Market::CurLevel = "1039000";
            // Draws at least 40 offers and keeps the one with the most entries in AllOpeList, so
            // that the texts are tested with a long list.
            Offers::Cars drawn;
            while (drawn.size() < 40) drawn.push_back(Offers::rerolled()[0]);
            CarPtr car = std::ranges::max(drawn, {}, [](const CarPtr& each) { return each->AllOpeList.size(); });
            car->CarStar = Market::GetRandomCarStar(1, -1, -1);
            car->IsBroken = wreck;
            car->BrokenName = "scene_buycar_edc_broken_3";
            return car;
        };
        auto report = [&](LoadedGame& game) {
            auto screen = createTemplate("_Kit/Screen");
            create<InspectionReport>("_Market/Report", screen, {{"w", "736"}})->InitECDUIState(*offer(game));
            return screen;
        };
        auto outcome = [&](LoadedGame& game) {
            auto popup = GameGotoRepairPopup::Create(offer(game), 1650000, false);
            // The popup builds up over time, so flaws are looked for only once its keys are shown.
            game.playUntil([popup] { return popup->keysShown; });
            return Ref<Node>(&popup->node());
        };
        EXPECT_EQ(flawsOf(report), "");
        EXPECT_EQ(flawsOf(outcome), "");
    }
}
