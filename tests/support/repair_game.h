#pragma once
#include "core/scene_id.h"
#include "engine/test/play_script.h"
#include "repair/tool.h"
#include "support/launched_game.h"

/// The real game in the repair room:
///     RepairGame game;
///     ASSERT_EQ(game.run("repair 1001000 Bubble Water \n wait tool Bubble"), "");
///     game.tool<ComOpeBaseBubble>()->...
///     EXPECT_EQ(game.run("finish repair fast"), "");
class RepairGame : public LaunchedGame {
public:
    RepairGame() { world.openScene(scenePath(SceneId::Init)); }

    std::string run(const std::string& lines) { return playScript(*this, lines); }  ///< what went wrong, or nothing
    static Ref<GameRepairRoomManager> room() { return GameRepairRoomManager::Instance; }
    static Ref<GameCarHandler> car() { return GameCarHandler::CurCarHandler; }
    template<class Tool = ComOpeBase> static Ref<Tool> tool() { return room()->CurOpeBase->node().find<Tool>(); }
};
