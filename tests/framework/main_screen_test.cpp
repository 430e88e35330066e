/*
 * Presses the keys of the main screen in a running game and checks which popups open, which badges
 * light up and when input is refused. A test registers bare popups under the paths that the keys
 * ask for, launches into a scene at a tutorial step, and then clicks keys by name or raises the
 * events behind them. The results are read from the list of open popups, from the visibility of
 * nodes and from static game state. The last test plays no game but builds the screen with its
 * badges showing and has its looks judged.
 */
#include "core/cars/car_stock.h"
#include "core/cars/king_cars.h"
#include "core/cars/repair.h"
#include "core/garage/barn.h"
#include "core/garage/showroom.h"
#include "core/messages/message_clock.h"
#include "core/messages/messages.h"
#include "core/popularity.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "core/shop/shop.h"
#include "core/tables/dialog_tables.h"
#include "core/tasks/tasks.h"
#include "core/top_up.h"
#include "core/tutorial_steps.h"
#include "engine/core/missing.h"
#include "engine/device/sound.h"
#include "framework/currency/payment.h"
#include "framework/guide/hand_popups.h"
#include "framework/guide/speech_popup.h"
#include "framework/popups/popup.h"
#include "framework/shell_fixture.h"
#include "framework/widgets/ui_layer.h"
#include "support/screen_check.h"

namespace {
class MainScreen : public ShellTest {
protected:
    static size_t popups() { return ZubDialogManager::existPopupList().size(); }
    // Reports a key that cannot be tapped by its name, then plays on a little so that the effect
    // of the click is there when the test looks.
    void click(const std::string& key) {
        EXPECT_TRUE(game.tap(key)) << key;
        game.play(0.15);
    }
    // Closes what is open and waits until it is gone. The first wait is needed because popups that
    // still pop in are spared by removeClosedEvent; the second lets the closing ones leave the
    // list, which keeps them until their animation ends.
    void closeAll() {
        game.play(0.4);
        ZubEvents::removeClosedEvent();
        game.play(0.4);
    }
};
}

TEST_F(MainScreen, EachKeyOpensItsPopup) {
    std::pair<const char*, const char*> keys[] = {
        {"TaskBtn", "GameTaskSystemPopup"},
        {"DailyBtn", "GameMixRewardPopup"},
        {"MessageBtn", "ComDialogPopup"},
        {"CarBarnBtn", "GameCarBarnListAllPopup"},
        {"RecycleCarBtn", "GameCurViewPopup"},
        {"SettingBtn", "GameSettingPopup"},
        {"BtnMainLevelTip", "GameLevelUpgradeTipsPopup"},
        {"BtnMainStoreGold", "GameCurrencyNotEnoughPopup"},
        {"BtnMainStoreGem", "GameStorePopup"},
    };
    // Popups are registered by their full path but looked up by the bare name below.
    for (auto [key, popup] : keys) addBarePopup(std::string("_Popup/") + popup);
    game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] {
        LoadedGame::reachLevel(2);  // with it comes the key to the days
        SellYard::CurLevel = 2;
        GameData::ComLoginTime = GameData::Today();
    });
    for (auto [key, popup] : keys) {
        click(key);
        EXPECT_TRUE(game.popupOpen(popup)) << key;
        closeAll();
    }
    // The bare popups show nothing, so what the keys handed over is read from the static fields:
    // tab 1 for the shop and half of the current level's GiveCash as the amount, 500 for a
    // GiveCash of 1000.
    EXPECT_EQ(Shop::openTab, 1);
    EXPECT_EQ(*TopUp::amount, Popularity::GetCurPopGld()->GiveCash / 2);
}

TEST_F(MainScreen, TheBarsLieAboveAPageAndOpenOnlyOnePopupAndNoneInARepair) {
    game.addFile("Wide.xml", "<Page/>");
    // The file exists but cannot be read as a template, so the key for the level tip finds no
    // popup to open.
    game.addFile("_Popup/GameLevelUpgradeTipsPopup.xml", "not a template");
    addBarePopup("_Popup/GameCurrencyNotEnoughPopup");
    game.launch();
    openPopup("Wide");
    game.play(0.4);
    click("BtnMainLevelTip");  // a missing popup must not bar the others
    click("BtnMainStoreGold");
    click("BtnMainStoreGold");
    // The page and one currency popup: neither the failed key before nor the second click on the
    // gold key adds to the list.
    EXPECT_EQ(popups(), 2u);
    closeAll();
    // Every popup that raised the bars has to lower them again when it closes, or the count would
    // stay above 0.
    EXPECT_EQ(*ZubUiLayer::AsTopCount, 0);

    openPopup("Wide");
    // This opens the currency popup itself, so together with the page there are two before the key
    // is clicked.
    offerShortfall(0, 100);
    game.play(0.4);
    click("BtnMainStoreGold");
    EXPECT_EQ(popups(), 2u) << "a purchase has offered cash already";
    closeAll();

    game.enter(SceneId::Repair);
    click("BtnMainStoreGold");
    click("BtnMainStoreGem");
    EXPECT_EQ(popups(), 0u);
}

TEST_F(MainScreen, TheBarsOverAPageRestWhileAGuideTalksOrPoints) {
    game.addFile("Wide.xml", "<Page/>");
    addBarePopup("_Popup/GameStorePopup");
    game.launch();
    openPopup("Wide");
    game.play(0.5);
    // Taps the point where the gem key lies instead of using click, because here a tap without
    // effect is expected and click would report it as a failure.
    auto opensShop = [&] {
        game.tapAt(ui::pointAt(ui::placeOf(GameManager::Instance->node().findNode("BtnMainStoreGem"))));
        game.play(0.5);
        return game.popupOpen("GameStorePopup");
    };
    Ref<Node> speech = &GameDialogPopup::say({"Hello!"})->node();
    Ref<Node> hand = &GameFtueHandPopup::pointBelowNews(vec2(0), {}, 100)->node();
    game.play(1);
    EXPECT_FALSE(opensShop());
    // The hand goes first, so the next check shows that the speech alone is enough to hold the
    // bars back.
    hand->destroy();
    EXPECT_FALSE(opensShop());
    speech->destroy();
    game.frames();
    EXPECT_TRUE(opensShop());
}

TEST_F(MainScreen, AFullBarnBlinksWithoutInputAndTheLessonStillMovesOn) {
    addBarePopup("_Popup/GameCarBarnFullPopup");
    game.launch(SceneId::CarsSell, 80000);
    // Fills the barn car by car, whatever its size is; the limit of 100 ends the test if it never
    // gets full.
    for (int number = 0; !Barn::IsBarnFull(); ++number) {
        ASSERT_LT(number, 100);
        GameData::SaveData->AllCarDic[std::to_string(number)] = std::make_shared<CarData>();
    }
    click("RecycleCarBtn");
    // The step of the lesson moves on with the click itself, although the full barn keeps the key
    // from doing its usual work.
    EXPECT_EQ(GameData::CurFtueStep, 80001);
    // Touches are off while the barn blinks. The wait for the popup happens inside popupOpen, the
    // only call between the two checks, and by its end touches are back.
    EXPECT_FALSE(ui::takesTouches());
    EXPECT_TRUE(game.popupOpen("GameCarBarnFullPopup"));
    EXPECT_TRUE(ui::takesTouches());
}

TEST_F(MainScreen, RacesNeedALevelAndALife) {
    addBarePopup("GameDriveCarSelectPopup");
    game.launch();
    SellYard::CurLevel = 4;
    // The click is raised as an event, so the key need not be in reach on the screen.
    ZubEvents::uiButtonClickEvent("CarDriveBtn");
    game.play(0.3);
    // The text names the level that is needed, 5, and not the player's 4.
    EXPECT_TRUE(game.sees(formatText(texts::of("race_btn_lock_lv_x"), 5)));
    SellYard::CurLevel = 5;
    GameData::CurLife = 0;
    ZubEvents::uiButtonClickEvent("CarDriveBtn");
    game.play(0.3);
    EXPECT_TRUE(game.sees(texts::of("race_btn_lock_oil_less")));
    // Checked after both refusals: each showed its text and opened nothing.
    EXPECT_EQ(popups(), 0u);
    GameData::CurLife = 1;
    ZubEvents::uiButtonClickEvent("CarDriveBtn");
    EXPECT_EQ(popups(), 1u);
}

TEST_F(MainScreen, TheGiftShowsForFiveMinutesInTheOtherTestGroupOnly) {
    game.launch();
    auto& manager = *GameManager::Instance;
    // Sets the timer by hand and updates the key at once, so no test has to play through the
    // minutes.
    auto at = [&](int second) {
        manager.GiftTimer = second;
        manager.CheckGiftBtn();
        return manager.Btn_GiftBtn->shown() ? manager.Text_GiftTime->text : "hidden";
    };
    EXPECT_EQ(at(300), "hidden");
    GameData::Abtest_GP_ABCTest = 1;
    EXPECT_EQ(at(299), "hidden");
    // The text shows what is left until second 599: at 300 these are 299 seconds, or 04:59, at 598
    // one second, and at 599 nothing, so the key goes.
    EXPECT_EQ(at(300), "04:59");
    EXPECT_EQ(at(598), "00:01");
    EXPECT_EQ(at(599), "hidden");
    // At 600 the timer starts over from 0, which makes a round of five hidden minutes and five
    // with the gift.
    at(600);
    EXPECT_EQ(manager.GiftTimer, 0);
}

TEST_F(MainScreen, AQueuedMessageArrivesInTheYardWithSoundAndRedPoint) {
    game.launch(SceneId::Repair, 30000);
    Messages::AddMessageInQue("S_Fat");
    game.play(2);
    // Outside the yard the message stays in the queue, however long the player waits.
    EXPECT_FALSE(Messages::isListed("S_Fat"));
    game.enter(SceneId::CarsSell);
    EXPECT_TRUE(Messages::isListed("S_Fat"));
    EXPECT_TRUE(ui::isVisible("RedPoint_Message"));
    EXPECT_EQ(sounds().timesStarted("_Sounds/message"), 1);
}

TEST_F(MainScreen, NoKeyCallsForWhatIsGone) {
    CarPtr car;
    game.launch(SceneId::CarsSell, TutorialStep::freePlay, [&] { car = LoadedGame::ownCar("1003000", 4); });
    game.play(1);
    // Messages from the launch would light the badge too, so the list is emptied first.
    Messages::CleanMessages();
    auto isVisible = [&](const char* name) {
        game.frames();  // what comes on is laid out with the next
        return ui::isVisible(name);
    };
    auto phoneCalls = [&] { return std::pair(isVisible("RedPoint_Message"), Messages::rings()); };
    const std::pair yes(true, true), no(false, false);
    ASSERT_TRUE(Messages::AddMessage("R_Car_order2"));
    EXPECT_EQ(phoneCalls(), yes);
    // Starting a sale does what the message asked for, so badge and ringing end without anyone
    // opening the message. The next message brings both back.
    ASSERT_TRUE(SellYard::AllCarSellPortDic()[0].startSale(car));
    EXPECT_EQ(phoneCalls(), no);
    Messages::AddMessage("S_Fat");
    EXPECT_EQ(phoneCalls(), yes);

    CarPtr star = LoadedGame::ownCar("1012000", 5);
    Barn::BarnRedPoint();
    EXPECT_TRUE(isVisible("ToCarShowRoomBtn"));
    Showroom::AllCarRefitPortDic()[0].EarningsPrice = 12;
    // The price was written straight into the port, so the screen has to be told by hand; collect
    // tells it by itself.
    Showroom::UpdateRefitEaringStateAc();
    EXPECT_TRUE(isVisible("EarningText"));
    Showroom::collect();
    EXPECT_FALSE(isVisible("EarningText"));
    // Nothing refreshes the screen here by hand: the sale itself has to take away the key that the
    // star car brought.
    CarStock::Sell(star);
    EXPECT_FALSE(isVisible("ToCarShowRoomBtn"));
}

TEST_F(MainScreen, TheConversionKeyHarmsNoSave) {
    game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] { ZubKeys::SetCurrency("Popularity", 7); });
    auto pressI = [&] {
        game.world.keys.tap(KeyCode('i'));
        game.frames(2);
        return ZubKeys::GetCurrency("Popularity");
    };
    developmentBuild = true;
    // No old values are set yet, so the key must leave the current 7 alone.
    EXPECT_EQ(pressI(), 7);
    GameManager::Instance->OldLv = 1;
    GameManager::Instance->OldExp = 230;
    // The old values now count: the result is half of the Delta of level 1, and the 7 is replaced.
    EXPECT_EQ(pressI(), GameData::AllPopularityLvDic.at(1).Delta / 2);
    developmentBuild = false;
}

TEST_F(MainScreen, TheKingKeyLightsUpWithTheLastCarOfABlend) {
    addBarePopup("_Popup/GameCarKingListPopup");
    game.launch();
    Tasks::setEnableCarKing(true);
    const CarKingGld& king = *CarKingGld::find("1001000", 100);
    // Adds one car with the given stars, announces it as the game does for a new car and returns
    // whether the badge is lit.
    auto gain = [](int stars) {
        CarPtr car = LoadedGame::ownCar("1001000");
        car->CarStar = std::make_shared<CarStar>();
        car->CarStar->Star = stars;
        ZubEvents::GetNewCarAc(car);
        return GameManager::Instance->RedPoint_CarKing->shown();
    };
    // The badge must stay dark until the last car needed: if three are needed, the answers are
    // false, false, true.
    for (int owned = 1; owned <= king.NeedCarNum; ++owned) EXPECT_EQ(gain(5), owned == king.NeedCarNum) << owned;
    CarStock::remove(GameData::SaveData->AllCarDic.begin()->second);
    EXPECT_FALSE(GameManager::Instance->RedPoint_CarKing->shown());
    EXPECT_TRUE(gain(5));
    // The last car decides: one with three stars puts the badge out, although enough cars with
    // five stars are still owned.
    EXPECT_FALSE(gain(3));
}

TEST_F(MainScreen, TheEndingIsQueuedOnceFromLevelElevenOn) {
    game.launch(SceneId::BuyScene);
    auto comesAt = [](int level) {
        // The queue is text holding a JSON list. Emptying it before each check means that a find
        // can only come from the check at this level.
        Messages::NeedAddMessages = "[]";
        SellYard::CurLevel = level;
        MessageClock::CheckUserState();
        return std::string(Messages::NeedAddMessages).find("S_Final_Challenge") != std::string::npos;
    };
    EXPECT_FALSE(comesAt(10));
    EXPECT_TRUE(comesAt(11));
    // The queue was emptied in between, so something other than the queue has to remember that the
    // ending was sent.
    EXPECT_FALSE(comesAt(12));
    EXPECT_TRUE(GameData::DialogGroupDic.find("S_Final_Challenge"));
}

TEST(MainScreenLooks, EachKeyAnswersWithItsWordPictureAndBadge) {
    auto open = [](LoadedGame&) -> Ref<Node> {
        Ref<Node> screen = createTemplate("_Hud/Main");
        // A badge may sit inside hidden parents, so every node from the badge up to the screen is
        // shown, without the screen itself.
        for (auto badge : {"RedPoint_Task", "RedPoint_Login", "CoinTaskRedPoint", "RedPoint_CarKing",
                           "RedPoint_Message", "RedPoint_CarBarn", "RedPoint_Market", "EarningText"})
            for (Node* hidden = screen->findNode(badge); hidden != screen.get(); hidden = hidden->parent())
                hidden->show();
        // The event keys and the market hand are added here by hand, so that they are judged in
        // their places among the other keys.
        for (auto event : {"TWOS", "PUMP"})
            create<Widget>("_Events/Key", screen->findNode("BtnRoots[1]"),
                           {{"text", event}, {"kind", "pink"}, {"icon", "fuel"}, {"count", "Count"}});
        createTemplate("_Yard/MarketHand", screen->findNode("RecycleCarBtn"));
        return screen;
    };
    // The flaws come back as text, so an empty string means none and a failure prints what was
    // found.
    EXPECT_EQ(flawsOf(open), "");
}
