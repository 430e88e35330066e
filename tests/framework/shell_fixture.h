/*
 * Gives tests a game whose five main scenes are empty nodes, and bare popups on request; launching
 * is left to the test.
 */
#pragma once
#include "core/scene_id.h"
#include "framework/game/game_manager.h"
#include "support/launched_game.h"
#include <gtest/gtest.h>

/// The real game around empty rooms: what the framework does by itself.
class ShellTest : public testing::Test {
protected:
    ShellTest() {
        for (auto scene : {SceneId::Repair, SceneId::CarsPort, SceneId::CarsSell, SceneId::BuyScene, SceneId::CarRace})
            game.addFile(scenePath(scene) + ".xml", "<node/>");
    }
    // Runs after the test's body, so a fault raised anywhere in it fails that test.
    ~ShellTest() override { EXPECT_EQ(game.faults(), 0); }

    void addBarePopup(const std::string& path) { game.addFile(path + ".xml", R"(<Popup title="x"/>)"); }

    LaunchedGame game;
    Living listener;
};
