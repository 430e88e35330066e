/*
 * Checks that prizes, offers and refills in the yard pay the right sum exactly once, however the
 * player leaves the popup. The fixture launches the yard, notes the cash and, after each test,
 * compares the cash bar with the stored sum. Tests open a popup through the game's own calls,
 * leave it mostly with leaveBy, which also taps other keys in a hurry, and then read gained(). The
 * level and absence tests run once for each key that can close them.
 */
#include "core/cars/part_data.h"
#include "core/rewards/prices.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "core/tables/market_tables.h"
#include "core/tables/progress_tables.h"
#include "core/tasks/tasks.h"
#include "engine/test/play_script.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "rewards/card_use_popup.h"
#include "rewards/refill_bars.h"
#include "rewards/reward_popups.h"
#include "rewards/reward_sequence.h"
#include "services/settings/rate_us.h"
#include "support/launched_game.h"
#include <gtest/gtest.h>

namespace {
/// The yard of a player who has had today's gift, so that nothing opens by itself.
class RewardsInYard : public testing::Test {
protected:
    void SetUp() override {
        // An empty node is enough as the layout of this popup, as no test here looks inside it.
        game.addFile("_Popup/GameTaskSystemPopup.xml", "<node/>");
        game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] {
            GameData::ComLoginTime = GameData::Today();
            GameRateUsPopup::starsGiven = 5;
            GameData::Ftue_CarRace = 10;
            ZubKeys::SetPower("DriveOil", 10);
        });
        // Noted after the launch, so that gained() counts only what the test itself brings in.
        cashBefore = ZubKeys::GetCurrency("Gold");
    }
    void TearDown() override {
        // Gives prizes that are still flying time to land; then the text of the bar must equal the
        // stored cash, or something was counted twice or not at all.
        game.play(3);
        EXPECT_EQ(ZubCurrencyBarControl::GetCurrencyBar("Gold")->ValueText->text,
                  ZubKeys::GetStringStr(ZubKeys::GetCurrency("Gold")));
        EXPECT_EQ(game.faults(), 0);
    }
    int gained() const { return int(ZubKeys::GetCurrency("Gold") - cashBefore); }
    void back() {
        game.world.keys.tap(KeyCode::back);
        game.frames(2);
    }
    bool tapWhenThere(const std::string& key) {
        // The condition does the tapping: it is tried again until the key takes it, and the first
        // success ends the wait, so the key is hit once.
        return game.playUntil([&] { return game.tap(key); });
    }
    bool allClosed() {
        return game.playUntil([] { return !ZubDialogManager::hasPopup(); });
    }
    /// The named key, and then all that an impatient player might do on top of it. The back key comes too early, too:
    /// before the keys or the whole sum are there, it takes nothing away.
    void leaveBy(const std::string& key, std::initializer_list<const char*> keys) {
        if (key == "back") ASSERT_EQ(playScript(game, "back \n wait reachable GetBtn \n wait 0.7 \n back"), "");
        else ASSERT_TRUE(tapWhenThere(key));
        // Results are ignored here, since most of these keys should be gone; a key that still pays
        // shows up later in gained().
        for (int round = 0; round < 3; ++round) {
            for (const char* other : keys) game.tap(other);
            game.play(0.1);
        }
        ASSERT_TRUE(allClosed());
    }
    static const CarPopularityLevelGLD& row(int level) { return GameData::AllPopularityLvDic.at(level); }
    static void celebrate(int level) {
        // Popularity is set to the sum of that level, then the yard is asked for the popup that
        // celebrates it.
        ZubKeys::SetCurrency("Popularity", float(row(level).CarPopularity));
        SellYard::CurGamePopup();
    }

    LaunchedGame game;
    float cashBefore = 0;
};

struct Way {
    const char* key;
    // How many times the prize is paid. The back key takes a level's prize once but declines the
    // pay for an absence, hence 1 and 0.
    int shares, sharesOfAbsence;
};
class RewardsByEachWay : public RewardsInYard, public testing::WithParamInterface<Way> {};
INSTANTIATE_TEST_SUITE_P(Keys, RewardsByEachWay,
                         testing::Values(Way{"GetBtn", 1, 1}, Way{"BtnRv", 2, 2}, Way{"back", 1, 0}),
                         [](auto& info) { return info.param.key; });
}

TEST_P(RewardsByEachWay, ALevelPaysOnceOrDouble) {
    celebrate(3);
    ASSERT_TRUE(game.popupOpen("GameCurLevelUpgradePopup"));
    // One share is stored as soon as the popup opens, before any key; the video only adds the
    // second.
    EXPECT_EQ(gained(), row(3).RewardCoin);
    EXPECT_FALSE(game.tap("GetBtn"));
    leaveBy(GetParam().key, {"GetBtn", "BtnRv"});
    EXPECT_EQ(gained(), GetParam().shares * row(3).RewardCoin);
    EXPECT_EQ(GameData::GetPartAmount(row(3).RefitType), GetParam().shares);
    EXPECT_FALSE(GameManager::Instance->node().findNode("CarKingBtn")->find<Widget>()->grey);
}

TEST_P(RewardsByEachWay, AnAbsenceIsPaidOrDeclinedOnce) {
    // 37 minutes and 40 seconds: the timer shows the seconds, but only the 37 whole minutes are
    // paid, once, twice or not at all.
    GameData::OfflineTime = GameData::NowTime() - (37 * minutes + 40);
    SellYard::OfflineReward();
    ASSERT_TRUE(game.popupOpen("GameOfflinePopup"));
    EXPECT_EQ(game.text("TimerTxt"), "00:37:40");
    leaveBy(GetParam().key, {"GetBtn", "BtnRv", "CloseBtn"});
    EXPECT_EQ(gained(), GetParam().sharesOfAbsence * 37 * GameData::AllCarOfflineGldDic.at(1).EarnNum);
    // The absence is settled even when it was declined, so asking again must queue nothing.
    SellYard::queueWhatIsOwed();
    EXPECT_TRUE(SellYard::m_PopQue.empty());
}

TEST_F(RewardsInYard, TheCrossDeclinesAnAbsenceEvenBeforeItsSumIsCounted) {
    GameData::OfflineTime = GameData::NowTime() - 37 * minutes;
    SellYard::OfflineReward();
    // Tapped as soon as the cross takes a touch, without waiting for the sum to finish counting.
    ASSERT_TRUE(tapWhenThere("CloseBtn"));
    EXPECT_TRUE(allClosed());
    EXPECT_EQ(gained(), 0);
}

TEST_F(RewardsInYard, TwoQueuedLevelsPayEachTheirOwn) {
    celebrate(4);
    // Popularity already stands at level 5 while the popup for level 4 is still to be answered;
    // that one must pay its own row nevertheless.
    celebrate(5);
    for (int popup = 0; popup < 2; ++popup) ASSERT_TRUE(tapWhenThere("GetBtn"));
    EXPECT_EQ(gained(), row(4).RewardCoin + row(5).RewardCoin);
}

TEST_F(RewardsInYard, AListIsStoredAtOnceAndShownInTurnAcrossScenes) {
    // The rate of 2 turns 250 into 500. Cash and car are in the save before any popup has been
    // answered.
    auto sequence =
        RewardSequence::grant({{"Gold", 0, "", 250}, {"Car", -1, "1021000", 1}, {"Box", 0, "", 1}}, {.rate = 2});
    EXPECT_EQ(gained(), 500);
    EXPECT_EQ(GameData::SaveData->AllCarDic.size(), 2u);
    ASSERT_TRUE(game.playUntil([&] { return game.sees("Cash +500"); }));
    back();
    ASSERT_TRUE(game.playUntil([&] { return game.sees("waiting in your garage"); }));
    // The scene changes while the car is on show; the sequence must live on, so two keys follow,
    // for the car and for the box.
    game.enter(SceneId::CarsSell);
    ASSERT_TRUE(tapWhenThere("CollectBtn"));
    ASSERT_TRUE(tapWhenThere("CollectBtn"));
    EXPECT_TRUE(game.playUntil([&] { return !sequence; }));
    // Showing the lines must not store them again, so cash and cars are the same as before the
    // first popup.
    EXPECT_EQ(gained(), 500);
    EXPECT_EQ(GameData::SaveData->AllCarDic.size(), 2u);
    EXPECT_FALSE(game.world.root().findNode("ShowCarItem"));
}

TEST_F(RewardsInYard, ABarThatHasCaughtUpDoesNotCountAPrizeAgain) {
    RewardSequence::grant({{"Gold", 0, "", 700}});
    // Brings the bar to the stored sum while the 700 are still to be collected. If collecting
    // added them to the bar again, the check in TearDown would fail.
    ZubEvents::CurrencyForceInitAc();
    EXPECT_TRUE(tapWhenThere("CollectBtn"));
}

TEST_F(RewardsInYard, FlyingLinesArePaidWithoutAPopup) {
    auto sequence = RewardSequence::grantFlying({{"Gold", 0, "", 300}, {"RefitKey", 0, "60004", 2}}, {});
    game.play(1);
    EXPECT_FALSE(ZubDialogManager::hasPopup());
    EXPECT_TRUE(game.playUntil([&] { return !sequence; }));
    EXPECT_EQ(gained(), 300);
    EXPECT_EQ(GameData::GetPartAmount("60004"), 2);
}

TEST_F(RewardsInYard, APlayedCardNamesItsSumAndGoesByItself) {
    // The fraction is cut off, not rounded: 750.9 reads 750.
    auto toast = GameMixCardUsePopup::Create("CardBroken", 750.9f);
    // Still there after three seconds, gone after four.
    game.play(3);
    EXPECT_EQ(game.text("ContentText"), "Insured! 750 comes back.");
    game.play(1);
    EXPECT_FALSE(toast);
}

TEST_F(RewardsInYard, CashComesOnceForTheLastVideoAndThenOnlyForCoins) {
    // Leaves one video, which pays exactly the missing 345.
    GameData::NowGetMoneyCount = 1;
    offerShortfall(0, 345);
    ASSERT_TRUE(game.popupOpen("GameCurrencyNotEnoughPopup"));
    EXPECT_TRUE(game.sees("Only 345 short?"));
    leaveBy("RvBtn", {"RvBtn", "GetBtn"});
    EXPECT_EQ(gained(), 345);

    ZubKeys::SetCurrency("Gem", 2);
    offerTopUp("Gold", 100);
    // No video is left and 2 gems are too few: both keys take the tap, but neither pays, and the
    // popup gives a hint instead.
    ASSERT_TRUE(tapWhenThere("RvBtn") && game.tap("GetBtn"));
    game.play(1);
    EXPECT_TRUE(game.sees("Customers still pay"));
    EXPECT_EQ(gained(), 345);
    // With 7 gems the same popup sells the 100 for 3, so 4 gems remain and the gain is 345 + 100.
    ZubKeys::SetCurrency("Gem", 7);
    leaveBy("GetBtn", {"GetBtn"});
    EXPECT_EQ(gained(), 445);
    EXPECT_EQ(ZubKeys::GetCurrency("Gem"), 4);
}

TEST_F(RewardsInYard, AnOfferThatIsTooSmallForThePriceSaysSo) {
    // The price less what is offered leaves 1,995,000, which reads 1.99M.
    offerShortfall(5000, 2e6);
    game.play(1);
    EXPECT_TRUE(game.sees("1.99M short!"));
}

TEST_F(RewardsInYard, AnOfferGoesWhenCashComesInButNotWhenMoreIsSpent) {
    auto offer = offerTopUp("Gold", 100);
    game.play(1);
    EXPECT_FALSE(game.sees("short")) << "he has asked for more, and lacks nothing";
    spend("Gold", 30, Money::unreported);
    game.play(1);
    EXPECT_TRUE(offer);
    // Any income closes the offer, even though 30 spent and 10 earned leave the player poorer than
    // when it opened.
    earn("Gold", 10, Money::unreported);
    game.play(1);
    EXPECT_FALSE(offer);
}

TEST_F(RewardsInYard, FuelRefillsOnItsBarAndIsToppedUpToTheBrim) {
    auto bar = ZubPowerBarControl::GetBar("DriveOil");
    bar->node().show();  // as the race key does
    ASSERT_TRUE(ZubPowerBarControl::Add("DriveOil", -6));
    // Six of ten are used, so 4 remain. In 1000 seconds 3 more arrive and the next is one third
    // full, which makes 300 seconds for each; cell 7, counted from 0, is the one filling.
    game.now = game.now + 1000;
    game.play(0.2);
    EXPECT_EQ(bar->ValueText->text, "7/10");
    EXPECT_NEAR(bar->node().findAll<RefillCell>()[7]->FillImage->fill, 1 / 3.0, 0.01);
    EXPECT_TRUE(bar->AddMark->shown());

    // Just the price of a refill, which fills all that is missing and so ends the countdown too.
    ZubKeys::SetCurrency("Gem", 3);
    ASSERT_TRUE(game.tap("BtnMainDriveOil"));
    leaveBy("GetBtn", {});
    EXPECT_EQ(bar->ValueText->text, "10/10");
    EXPECT_FALSE(bar->AddMark->shown());
    EXPECT_FALSE(bar->CountDown->node().shown());
    EXPECT_EQ(ZubKeys::GetCurrency("Gem"), 0);
    EXPECT_EQ(GameData::NowGetDriveOilCount, 3);
}

TEST_F(RewardsInYard, AFinishedTaskLightsItsKey) {
    const GameTaskGLD& task = GameData::AllGameTaskList.front();
    EXPECT_FALSE(GameManager::Instance->RedPoint_Task->shown());
    // Reports the task as often as its row demands; the point must be lit by the last report.
    for (int done = 0; done < task.NeedCount; ++done) Tasks::UpdateDailyTaskAc(task.Type);
    EXPECT_TRUE(GameManager::Instance->RedPoint_Task->shown());
}

TEST_F(RewardsInYard, TheDailyPopupPaysWhatItShowedOnceADay) {
    GameData::InitDailyRewardGld();
    GameData::CurDay = 6;  // the last day: its claim draws the parts anew
    // CurDay counts claimed days from 0 and the rows start at 1, so 6 leads to row 7.
    DailyRewardGld& day = GameData::AllDailyRewardDic.at(7);
    day.RewardList = {{"Car", 0, "", 1}, {"RefitKey", 1, "", 1}, {"Gold", 2, "", 100}};
    day.RandomReward();
    // Copied before the claim, because the claim draws other parts and the name would then be a
    // different one.
    std::string part = day.GetRefitName(1);
    // The second opening must add nothing: 200 cash and 2 parts are one doubled claim.
    for (int opening = 0; opening < 2; ++opening) {
        openPopup("_Popup/GameDailyReWardPopup");
        leaveBy("RvBtn", {"GetBtn", "RvBtn"});
    }
    EXPECT_EQ(gained(), 200);
    EXPECT_EQ(GameData::GetPartAmount(part), 2);
    EXPECT_EQ(GameData::SaveData->AllCarDic.size(), 2u);
    EXPECT_EQ(GameData::CurDay, 7);
}

TEST(RewardPrices, FollowTheLevelsIncome) {
    LoadedGame game;
    GameData::AllCarOfflineGldDic.at(2).EarnNum = 20;
    // Before level 2 a million costs only 3 gems; with an income of 20 a minute, 5000 costs 14,
    // and a small sum still costs 3.
    EXPECT_EQ(gemsForCash(1000000), 3);
    game.reachLevel(2);
    EXPECT_EQ(gemsForCash(5000), 14);
    EXPECT_EQ(gemsForCash(100), 3);
    // Five hours are 300 minutes, but only 120 are paid: 120 * 20 = 2400.
    EXPECT_EQ(offlineIncome(5 * hours), 120 * 20);
}
