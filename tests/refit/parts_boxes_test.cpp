/*
 * Checks how parts are drawn from boxes, from the row of a weight table that a roll picks to the
 * parts that come out over many random rounds at a given level. Sets gathered over the rounds are
 * compared whole, so there must be enough rounds for rare parts to turn up. Melting is checked
 * against the copies in stock.
 */
#include "refit/rules/part_lists.h"
#include "refit/rules/parts_boxes.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>
#include <set>

TEST(PartsBoxes, ARollTakesTheFirstRowThatReachesIt) {
    // With weights 0, 10 and 10 the running sums are 0, 10 and 20: roll 0 stops at the first row,
    // 10 at the second, 11 at the third.
    std::vector<GameLotteryWeight> rows{{1, 3, 0}, {1, 4, 10}, {1, 6, 10}};
    for (auto [roll, group] : {std::pair{0, 3}, {1, 4}, {10, 4}, {11, 6}, {19, 6}})
        EXPECT_EQ(PartsBoxes::rowAt(rows, roll).TypeId, group) << roll;
}

TEST(PartsBoxes, PerformancePartsKeepToTheLevelAndTheFreeBoxHoldsOnlyDecals) {
    LoadedGame game;
    game.reachLevel(2);
    std::set<int> looks, performance;
    int drawn = 0;
    for (int round = 0; round < 150; ++round) {
        EXPECT_EQ(PartsBoxes::GetReward(GameData::AllGameLotteryTypeList[0]).at(0)->Type, PartType::Decal);
        auto parts = PartsBoxes::GetReward(GameData::AllGameLotteryTypeList[1]);
        EXPECT_EQ(parts.back()->Tab, ZubKeys::RefitTabProp);
        // One from the free box plus those of the other; the copies in stock must add up to the
        // same, doubles included.
        drawn += 1 + int(parts.size());
        for (auto& part : parts) (part->Tab == ZubKeys::RefitTabProp ? performance : looks).insert(part->Star);
    }
    EXPECT_EQ(performance, (std::set{1, 2}));
    EXPECT_TRUE(looks.contains(12) && !looks.contains(0));
    int owned = 0;
    for (auto& [id, part] : GameData::PartDataAllDic) owned += GameData::GetPartAmount(id);
    EXPECT_EQ(owned, drawn);
}

TEST(PartsBoxes, APartMayComeWheneverSomeBoxDrawsIt) {
    LoadedGame game;
    game.reachLevel(5);
    std::set<std::string> drawn, promised;
    for (int round = 0; round < 6000; ++round)
        for (auto& box : GameData::AllGameLotteryTypeList)
            for (int draw = 1; draw <= box.RewardCount; ++draw)
                drawn.insert(PartsBoxes::GetIndex(box, box.Id == 2 && draw == box.RewardCount)->Id);
    for (auto& [id, part] : GameData::PartDataAllDic)
        if (PartsBoxes::mayHold(*part)) promised.insert(id);
    EXPECT_EQ(promised, drawn);
    EXPECT_FALSE(PartsBoxes::mayHold(*PartLists::cleanPart(PartType::Decal)));
}

TEST(PartsBoxes, AGroupWithNothingAtThisLevelGivesItsLowestPart) {
    LoadedGame game;
    GameData::AllGameLotteryWeughtDic.at(2) = {{2, int(PartType::ExhaustPipe), 1}};
    // With its Star raised to 9, 90001 is no longer the lowest of the group, so 90002 must come.
    GameData::PartDataAllDic.at("90001")->Star = 9;
    EXPECT_EQ(PartsBoxes::GetIndex(GameData::AllGameLotteryTypeList[1], false)->Id, "90002");
    game.reachLevel(14);
    EXPECT_EQ(PartsBoxes::bestGrade(), "SSS");
}

TEST(PartsBoxes, MeltingPaysOnlyForCopiesThatAreThere) {
    LoadedGame game;
    const PartData& part = *GameData::PartDataAllDic.at("20008");
    GameData::SetPartAmount(part.Id, 3);
    // Of 3 copies one is kept back, so 2 are paid; the next call asks for 5 and is paid for the 1
    // left.
    EXPECT_EQ(PartsBoxes::melt(part, PartsBoxes::spareCopies(part, true)), 2 * part.SplitNum);
    EXPECT_EQ(PartsBoxes::melt(part, 5), part.SplitNum);
    EXPECT_EQ(PartsBoxes::spareCopies(part, true), 0);

    for (auto& [id, decal] : GameData::PartDataAllDic) {
        if (decal->SplitNum > 0) continue;
        GameData::SetPartAmount(id, 3);
        EXPECT_EQ(PartsBoxes::spareCopies(*decal, false), 0) << id << " would be lost for nothing";
    }
}
