/*
 * Checks which packs the shop offers after a repair or a new king car, and what a gift pays out.
 * An offer takes two steps: one call notes the occasion, and a later take call returns the pack's
 * id or an empty string. Conditions such as level, owned cars and a running lesson are still
 * examined at the take, so a noted offer can wait. Some tests put their own packs in the tables,
 * others use the shipped ones.
 */
#include "core/market/market_levels.h"
#include "core/selling/sell_yard.h"
#include "core/shop/shop.h"
#include "core/tables/market_tables.h"
#include "core/tables/shop_tables.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

namespace {
// A line with rival set competes with the other rival lines of its gift, and rate is then its
// share; otherwise rate is the line's own chance in percent.
GiftData line(const std::string& kind, const std::string& id, int rate = 100, bool rival = false) {
    return {{kind, 0, id, 1}, rival, rate};
}

// Two tables have to agree: the store row points to the gift row through giftId, and the gift row
// lists the cars that the pack unlocks.
void stockCarPack(const std::string& pack, int giftId, const std::string& first, const std::string& second) {
    GameData::AllGameStoreGLDDic[pack] = {.Id = pack,
                                          .CommodityType = GameStoreCommodityType::CarGiftCommodity,
                                          .GiftId = giftId,
                                          .QuotaType = GameStoreQuotaType::PermanentQuota};
    GameData::AllGameGiftGLDDic[giftId] = {giftId, {line("CarUnlockKey", first), line("CarUnlockKey", second)}};
}

// Taking right after noting leaves no time for the level to change, so an empty result means that
// the repair itself earned no offer.
std::string offerAfterRepairing(const std::string& type) {
    Shop::AddCarGiftPop(type);
    return Shop::takeCarGift();
}
}

TEST(Offers, AChapterOffersAPackOnceAndItsGemLevelOnceMore) {
    LoadedGame game;
    stockCarPack("giftpack_002_01", 901, "1008000", "1005000");
    stockCarPack("giftpack_002_02", 902, "1004000", "1002000");
    for (const char* type : {"1001000", "1012000", "no such car"}) EXPECT_EQ(offerAfterRepairing(type), "") << type;
    EXPECT_EQ(offerAfterRepairing("1009000"), "giftpack_002_01");
    EXPECT_EQ(offerAfterRepairing("1009000"), "");
    // The chapter's ordinary offer is used up by now, yet this car still brings one. The pack is
    // picked by its contents: 902 lists 1004000 and 901 does not.
    EXPECT_EQ(offerAfterRepairing("1004000"), "giftpack_002_02") << "the pack that holds the car";
    EXPECT_EQ(offerAfterRepairing("1004000"), "");
}

TEST(Offers, PacksThatAreNearlyOwnedOrSoldOnlyOnceAreNotOffered) {
    LoadedGame game;
    stockCarPack("giftpack_002_01", 901, "1004000", "1002000");
    // Each pack is ruled out in its own way. The first would sell 1004000 and 1002000, but the
    // latter is unlocked here; the second has ConsumableType 1 in the store data.
    MarketLevels::SetUnLock(GameData::CurCarTypeGldDic.at("1002000").LockOrder, true);
    GameData::StoreDataDic["giftpack_002_02"].ConsumableType = 1;
    EXPECT_EQ(offerAfterRepairing("1004000"), "");
}

TEST(Offers, TheShippedPacksSellWhatThePlayerMeetsSoonAndNothingJustAnnounced) {
    // Each row gives a level, the cars of the expected pack in the order of its gift lines, and
    // the car whose repair triggers the offer. An empty list means no offer.
    const struct {
        int level;
        const char *cars, *repaired;
    } offers[] = {{2, "1010000 1027000 1030000", "1009000"},
                  {3, "1010000 1027000 1030000", "1009000"},
                  {4, "", "1005000"},
                  {5, "1010000 1027000 1030000", "1005000"},
                  {6, "1010000 1027000 1030000", "1005000"},
                  {7, "1038000 1040000 1041000", "1023000"},
                  {8, "1038000 1040000 1041000", "1023000"},
                  {9, "1038000 1040000 1041000", "1025000"},
                  {10, "1010000 1027000 1030000", "1029000"},
                  {11, "1010000 1027000 1030000", "1031000"},
                  {12, "1010000 1027000 1030000", "1033000"},
                  {13, "1038000 1040000 1041000", "1033000"},
                  {15, "1038000 1040000 1041000", "1033000"}};
    for (auto& [level, cars, repaired] : offers) {
        // A new game for each row is needed because an offer is made only once; a shared game
        // would let one row use up the offer of the next.
        LoadedGame game;
        game.reachLevel(level);
        std::string offered;
        if (std::string pack = offerAfterRepairing(repaired); !pack.empty())
            for (auto& line : GameData::AllGameStoreGLDDic.at(pack).gift()->GiftList)
                offered += (offered.empty() ? "" : " ") + line.AssetId;
        EXPECT_EQ(offered, cars) << level;
    }
}

TEST(Offers, AnOfferThatTheNewLevelHasOvertakenWaits) {
    LoadedGame game;
    game.reachLevel(3);
    Shop::AddCarGiftPop("1009000");
    game.reachLevel(4);
    // The refusal must not discard the offer: at level 5 it is returned without another
    // AddCarGiftPop.
    EXPECT_EQ(Shop::takeCarGift(), "") << "it holds a car that this level announces";
    game.reachLevel(5);
    EXPECT_EQ(Shop::takeCarGift(), "giftpack_002_02");
}

TEST(Offers, AKingCarPackWaitsForTheEndOfTheLesson) {
    LoadedGame game;
    Shop::AddKingCarAc("1001000");
    // The lesson begins after the offer was noted, so the block has to act when the offer is
    // taken. CheckCarKingFtue ends the lesson, and the first take after it uses the offer up.
    SellYard::carKingFtueState = 1;
    EXPECT_EQ(Shop::takeKingCarGift(), "");
    SellYard::CheckCarKingFtue();
    EXPECT_TRUE(Shop::takeKingCarGift().starts_with("giftpack_003_"));
    EXPECT_EQ(Shop::takeKingCarGift(), "");
}

TEST(Offers, AGiftDrawsOneOfItsRivalLinesAndAddsUpAllButCards) {
    LoadedGame game;
    // The rival lines share their chances 30 to 70, Gold is certain, and Gem with a rate of 0
    // never comes.
    GameGiftGLD gift{1,
                     {line("Gold", ""), line("RefitKey", "a", 30, true), line("RefitKey", "b", 70, true),
                      line("Gem", "", 0), line("Card5StarCar", "")}};
    EXPECT_TRUE(gift.RandomRewardList(0).empty());
    OrderedMap<std::string, int> amounts, lines;
    for (const RewardData& reward : gift.RandomRewardList(1000)) {
        amounts[reward.AssetType + reward.AssetId] += reward.AssetAmount;
        ++lines[reward.AssetType];
    }
    EXPECT_EQ(amounts["Gold"], 1000);
    // Exactly one rival line is drawn per gift, so the two sums make 1000 together without any
    // tolerance.
    EXPECT_EQ(amounts["RefitKeya"] + amounts["RefitKeyb"], 1000);
    // The expected 300 has a standard deviation of about 14.5, so a margin of 60 is some four
    // deviations wide and rarely fails by chance.
    EXPECT_NEAR(amounts["RefitKeya"], 300, 60);
    EXPECT_GT(amounts["Card5StarCar1001000"], 0);
    // A thousand gifts give a single Gold line holding the total, but a thousand card lines, since
    // each card draws its own car model.
    EXPECT_EQ(std::tuple(lines["Gold"], lines["Gem"], lines["Card5StarCar"]), std::tuple(1, 0, 1000));
}
