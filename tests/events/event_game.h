#pragma once
#include "support/yard_game.h"
#include <gtest/gtest.h>

/// The yard of a player at some level, with its events running and no popup or guide in the way.
class EventGame : public testing::Test, public YardGame {
protected:
    void openAt(int level, const std::function<void()>& prepare = {}) {
        keyStore().setInt("FireworksFtue2022", 0);
        openYard([&] {
            LoadedGame::reachLevel(level);
            if (prepare) prepare();
        });
        ASSERT_EQ(script("wait 1 \n back if popup GameMixRewardPopup \n wait reachable RecycleCarBtn"), "");
    }
    void TearDown() override { EXPECT_EQ(faults(), 0); }
};
