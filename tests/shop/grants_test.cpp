/*
 * Checks what each kind of shop pack and the timed gift hand out, both in the player's data and in
 * the reward lines announced. Each test rewrites table entries through the shop fixture, then
 * grants a pack directly or raises a purchase event, and compares balances before and after. The
 * table must be changed before the grant that reads it. Cars are counted in the save data, king
 * cars through their own state.
 */
#include "core/cars/king_cars.h"
#include "core/events.h"
#include "core/market/market_levels.h"
#include "core/rewards/timed_gift.h"
#include "core/tables/market_tables.h"
#include "core/tables/progress_tables.h"
#include "shop/rules/purchasing.h"
#include "shop/shop_fixture.h"
#include <set>

namespace {
class PackGrants : public ShopTest {
protected:
    void SetUp() override { game.launch(); }
    /// The lines that are announced.
    std::vector<RewardData> grant(const std::string& id) {
        // The lambda writes to a local list, so only rewards announced before GetStoreReward
        // returns are caught. An empty result means nothing was announced.
        Living listener;
        std::vector<RewardData> told;
        ZubEvents::ShowRewardEvent.add(&listener, [&](auto&, auto& lines) { told = lines; });
        GameStorePurchasing::GetStoreReward(id);
        return told;
    }
    static size_t cars() { return GameData::SaveData->AllCarDic.size(); }
};
}

TEST_F(PackGrants, CashIsMinutesOfIncomeAndOnlyAFirstPaymentDoublesCoins) {
    // An income of 25 a minute for 60 minutes gives the 1500 expected below.
    GameData::AllCarOfflineGldDic[1].EarnNum = 25;
    pack("moneypack_001").RewardCount = 60;
    pack("coinpack_001").RewardCount = 80;
    float cash = owned("Gold"), coins = owned("Gem");
    grant("moneypack_001");
    EXPECT_EQ(owned("Gold"), cash + 1500);

    // A failed purchase gives nothing. The first paid one doubles 80 to 160; the plain grant and
    // the second payment add 80 each, which makes 320.
    StoreConfigData product{.StoreId = "coinpack_001"};
    ZubEvents::purchaseResultEvent(false, product, false);
    EXPECT_EQ(owned("Gem"), coins);
    ZubEvents::purchaseResultEvent(false, product, true);
    EXPECT_EQ(owned("Gem"), coins + 160);
    grant("coinpack_001");
    ZubEvents::purchaseResultEvent(false, product, true);
    EXPECT_EQ(owned("Gem"), coins + 320);
}

TEST_F(PackGrants, TicketsAndPassesAddToTheirCurrencyAndAnUnknownPackIsNotAnnounced) {
    // pack() creates a missing entry, so this works whether or not the table already has the pack.
    pack("noad_unlimited") = {.Id = "noad_unlimited",
                              .CommodityType = GameStoreCommodityType::RvFreeCommodity,
                              .RewardType = "RvFree",
                              .RewardCount = 1};
    pack("noad_002").RewardCount = 30;
    pack("vip_01").RewardCount = 1;
    const std::tuple<const char*, const char*, float> packs[] = {
        {"noad_002", "RvTicket", 30}, {"noad_unlimited", "RvFree", 1}, {"vip_01", "Vip", 1}};
    for (auto [id, currency, amount] : packs) {
        float before = owned(currency);
        // These packs raise their currency but announce no reward lines.
        EXPECT_TRUE(grant(id).empty());
        EXPECT_EQ(owned(currency), before + amount) << id;
    }
    Living listener;
    ZubEvents::ShowRewardEvent.add(&listener, [](auto& id, auto&) { ADD_FAILURE() << id; });
    GameStorePurchasing::GetStoreReward("no_such_pack");
}

TEST_F(PackGrants, ABoxPaysItsCashOnceAndTurnsEachCardIntoACar) {
    pack("boxpack_002").RewardCount = 3;
    // The amounts 7 and 2 do not decide the outcome: the count of 3 does, giving one cash line and
    // three cars. With a GiveCash of 1000 the cash would be 300.
    fill("boxpack_002", {always({"Gold", -1, "", 7}), always({"Card5StarCar", -1, "", 2})});
    float cash = owned("Gold");
    auto lines = grant("boxpack_002");
    EXPECT_EQ(owned("Gold"), cash + int(GameData::LevelGld()->GiveCash * 3 / 10));
    ASSERT_EQ(lines.size(), 4u);
    EXPECT_EQ(lines[1].AssetType, "Car");
    ASSERT_EQ(cars(), 3u);
    for (auto& [number, car] : GameData::SaveData->AllCarDic) EXPECT_TRUE(car->Stars() == 5 && !car->isKingCar());
    game.play(0.1);
    EXPECT_EQ(game.text("BtnMainStoreGold"), ZubKeys::GetStringStr(owned("Gold"))) << "no popup has told the bar";
}

TEST_F(PackGrants, AWrongLineCostsOnlyItselfAndAnOwnedKingCarIsListedButNotGiven) {
    pack("giftpack_001").RewardCount = 1;
    // Nine lines go in and five must be announced, so a wrong one drops out alone and those after
    // it still pay.
    fill("giftpack_001",
         {always({"CarUnlockKey", -1, "nothing", 1}), always({"RefitKey", 0, "nothing", 1}),
          always({"Car", -1, "nothing", 1}), always({"Car", 77, "1001000", 1}), always({"Car", 100, "1001000", 1}),
          always({"Car", 100, "1003000", 1}), always({"CarUnlockKey", -1, "1004000", 1}),
          always({"RefitKey", 0, "60006", 2}), always({"DriveOil", -1, "", 3})});
    // Makes 1001000 an owned king car before the grant, while 1003000 is still to be won.
    KingCars::SetCarKingState("1001000", 100, 1);
    ZubKeys::SetPower("DriveOil", 2);
    logs::Capture log;
    EXPECT_EQ(grant("giftpack_001").size(), 5u);
    EXPECT_TRUE(log.has("there is no RefitKey \"nothing\""));
    EXPECT_EQ(cars(), 1u);
    EXPECT_EQ(KingCars::GetCarKingState("1003000", 100), 1);
    EXPECT_TRUE(MarketLevels::IsUnLock(GameData::CurCarTypeGldDic.at("1004000").LockOrder));
    EXPECT_EQ(GameData::GetPartAmount("60006"), 2);
    // The balance stays at the 2 set above, although the pack holds a line of 3.
    EXPECT_EQ(ZubKeys::GetPower("DriveOil"), 2);
}

TEST_F(PackGrants, TheTimedGiftHoldsAShareOfTheFreeCashAndAnyOneCard) {
    int free = GameData::LevelGld()->GiveCash;
    std::set<std::string> cards;
    // Were the three kinds of card equally likely, the chance of missing one in 60 draws would be
    // below one in a billion.
    for (int draw = 0; draw < 60; ++draw) {
        auto lines = drawTimedGift();
        ASSERT_EQ(lines.size(), 2u);
        // The cash lies between 0.3 and 0.5 of the free cash, with 1 to spare for rounding: 299 to
        // 501 for 1000.
        EXPECT_NEAR(lines[0].AssetAmount, 0.4 * free, 0.1 * free + 1);
        EXPECT_EQ(lines[1].AssetId.empty(), lines[1].AssetType != "Card5StarCar");
        cards.insert(lines[1].AssetType);
    }
    EXPECT_EQ(cards, (std::set<std::string>{"CardBroken", "CardRepair", "Card5StarCar"}));
}
