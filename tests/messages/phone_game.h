#pragma once
#include "core/scene_id.h"
#include "core/zub_keys.h"
#include "engine/device/services.h"
#include "engine/test/play_script.h"
#include "framework/game/game_manager.h"
#include "messages/chat/line_item.h"
#include "messages/phone.h"
#include "support/launched_game.h"
#include <gtest/gtest.h>

/// The real game with bare rooms and an empty phone: the test does the jobs.
class PhoneGame : public LaunchedGame {
public:
    explicit PhoneGame(const std::string& language = "en", int tutorialStep = tutorialOver) {
        deviceServices().language = language;
        for (SceneId room : {SceneId::CarsSell, SceneId::Repair, SceneId::BuyScene, SceneId::CarRace})
            addFile(scenePath(room) + ".xml", "<node/>");
        launch(SceneId::CarsSell, tutorialStep, [this] { Messages::setRefreshTime(now + 30 * days); });
    }

    static Ref<ComDialogPopup> phone() { return ComDialogPopup::Instance; }
    static float cash() { return ZubKeys::GetCurrency("Gold"); }
    static float fame() { return ZubKeys::GetCurrency("Popularity"); }

    void run(const std::string& lines) { ASSERT_EQ(playScript(*this, lines), ""); }

    /// Lists a new order and opens its chat.
    MessagePtr read(const std::string& group) {
        MessagePtr order = Messages::AddMessage(group);
        run("open chat " + group);
        return order;
    }

    /// As the room of a job does when it is done.
    void comeBack() {
        finishLoading();
        phone()->ProcessFinishTask(true);
    }
};
