/*
 * Gives shop tests short ways to rewrite packs, read balances and play scripts. The fixture does
 * not launch the game; a derived test does so itself.
 */
#pragma once
#include "core/shop/shop.h"
#include "core/tables/shop_tables.h"
#include "engine/test/play_script.h"
#include "framework/currency/payment.h"
#include "framework/popups/dialog_manager.h"
#include "support/launched_game.h"
#include <gtest/gtest.h>

/// The real game, for tests that change packs and then play a few lines.
class ShopTest : public testing::Test {
protected:
    static GameStoreGLD& pack(const std::string& id) { return GameData::AllGameStoreGLDDic[id]; }
    static float owned(const std::string& currency) { return ZubKeys::GetCurrency(currency); }
    static GiftData always(RewardData line) { return {std::move(line), false, 100}; }
    // Lines are stored under the pack's GiftId, so set that first; packs with the same GiftId
    // share them.
    static void fill(const std::string& id, std::vector<GiftData> lines) {
        GameData::AllGameGiftGLDDic[pack(id).GiftId].GiftList = std::move(lines);
    }
    static size_t popups() { return ZubDialogManager::existPopupList().size(); }
    std::string play(const std::string& lines) { return playScript(game, lines); }
    // Any fault counted during a test fails it, even if its own checks passed.
    void TearDown() override { EXPECT_EQ(game.faults(), 0); }

    LaunchedGame game;
};
