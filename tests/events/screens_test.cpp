/*
 * Checks that event popups, event keys and the main screen are laid out with enough room. The
 * first two tests hand an opener to flawsOf, which runs it on a game and returns an empty text
 * when it finds nothing amiss. The last opens the main screen in three window shapes and compares
 * the keys' rectangles with the projected corners of the six ports.
 */
#include "core/tasks/tasks.h"
#include "events/event_game.h"
#include "framework/buttons/button.h"
#include "framework/game/game_manager.h"
#include "support/screen_check.h"

namespace {
TEST(EventScreens, HaveRoomForTheirWords) {
    for (const char* path : {"Game20220222GamePopup", "Game20220501TaskPopup", "GameOlympicWinterGamePopup",
                             "Game2022WorkerCallPopup", "GameModelWorker2022Popup", "GameModelWorker2022RewardPopup"}) {
        auto open = [path](LoadedGame& game) {
            game.reachLevel(8);
            GameData::InitActivityGld();
            return openPopup(path);
        };
        EXPECT_EQ(flawsOf(open), "") << path;
    }
}

TEST(EventScreens, TheKeysHaveRoomForTheirNames) {
    auto open = [](LoadedGame& game) {
        game.addFile("Keys.xml", R"(<Box><Row gap="2"><Events.Key kind="pink" icon="twos" text="ui_event_twos"/>
            <Events.Key kind="ice" icon="snowman" text="ui_event_snow"/>
            <Events.Key kind="green" icon="worker" text="ui_event_busy"/></Row></Box>)");
        return createTemplate("Keys");
    };
    // Translations differ in length, so the three names are tried in each language and not just
    // the default one.
    EXPECT_EQ(flawsOf(open, allLanguages), "");
}

class EventYard : public EventGame, public testing::WithParamInterface<std::pair<int, int>> {};

TEST_P(EventYard, NoKeyOfTheMainScreenCoversAPortOrAnEvent) {
    // The window gets its shape before the game opens, so the screen is laid out for it from the
    // start.
    ui::setScreen({GetParam().first, GetParam().second});
    openAt(8, [] {
        GameData::Ftue_CarRace = 100;
        Tasks::CarSaleTask.State = 1;
        Tasks::CarSaleTask.CarType = "1001000";
    });
    // Waits until the three objects can be tapped, since positions are measured right after this;
    // script answers with an empty text on success.
    ASSERT_EQ(script("wait reachable HungryBtn and reachable Launcher and reachable Statue"), "");
    auto row = GameManager::Instance->node().findNode("BtnRoots[1]");
    EXPECT_EQ(row->findAll<ZubCommButtonView>().size(), 5u);

    Node* mainScreen = GameManager::Instance->node().findNode("MainScreen");
    for (auto& key : mainScreen->findAll<ZubCommButtonView>()) {
        if (!key->active()) continue;
        vec2 middle = ui::pointAt(ui::placeOf(&key->node())), reach = ui::sizeOf(&key->node()) / 2.0f;
        for (int port = 0; port < 6; ++port)
            for (vec3 corner : {vec3(-2.6, 0, -1.4), vec3(-2.6, 1.4, 1.4), vec3(2.6, 0, -1.4), vec3(2.6, 1.4, 1.4)}) {
                // Distance from the key's middle to the corner, less half the key's size. One
                // positive axis is enough to be clear: with a half size of 50, a corner 60 to the
                // side and level with the middle gives (10, -50), so the larger value is 10 and
                // the test passes.
                vec2 apart = glm::abs(pointOf(&tag(port).node(), corner) - middle) - reach;
                EXPECT_GT(std::max(apart.x, apart.y), 0) << key->name() << " covers port " << port;
            }
    }
}
INSTANTIATE_TEST_SUITE_P(Shapes, EventYard,
                         testing::Values(std::pair(768, 1366), std::pair(720, 1680), std::pair(1024, 1366)),
                         [](auto& each) { return formatText("{0}x{1}", each.param.first, each.param.second); });
}
