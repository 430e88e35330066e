/*
 * Stages the tuning race as a single routine that starts on the first frame: pictures, cars, the
 * end of loading, the countdown, then the board. It takes both cars and avatars from GameData,
 * which must be filled before the scene starts; without both cars the building is skipped and the
 * rest still runs. WaitSceneInit is raised in onCreate and lowered by the routine, and the back
 * key takes the same way out as the buttons.
 */
#include "car/car_handler.h"
#include "core/game_data.h"
#include "core/scene_id.h"
#include "engine/space/space.h"
#include "framework/game/game_manager.h"

namespace {
/// The tuning race: two cars side by side, a countdown, and a board with both drivers. Nothing is driven or won.
class GameRefitRaceManager : public Component, public IBackEventLister {
public:
    BIND_LIST(Node, CarPlaces);  ///< the player's first
    BIND(Text, TimeCountText, TimeRemainText);
    BIND(Node, VsRoot, VsUi);
    BIND(Image, VsIconImage_Player, VsIconImage_NPC);

    void ClickChildBtn(std::string pName) {
        if (pName == "BackBtn" || pName == "SkipBtn") GameManager::EnterScene(SceneId::CarsSell);
    }
    ACTIONS(ClickChildBtn);

    bool ProcessBackKeyEvent() override {
        ClickChildBtn("BackBtn");
        return true;
    }

    void onCreate() override {
        if (!GameManager::restartsWithoutGame(*this)) GameManager::WaitSceneInit = true;
    }

    void onFirstFrame() override {
        ZubBackEventService::AddListener(this);
        StartGame();
    }

private:
    Routine StartGame() {
        ZubEvents::MoveCanvasAc("AllCanvas", false, 0);
        co_await nextFrame();
        VsIconImage_Player->sprite = "role/" + GameData::PlayerAvatar.get();
        VsIconImage_NPC->sprite = GameData::NpcAvatar.empty() ? "" : "role/" + GameData::NpcAvatar;
        if (GameData::CurCar && GameData::NpcCar) co_await buildCars();
        GameManager::WaitSceneInit = false;
        co_await GameManager::loadingOver();
        co_await seconds(0.2);
        co_await countDown();

        VsRoot->show();
        TimeRemainText->text = "10:00";
        VsUi->scale = vec3(5);
        scaleTo(VsUi, 1, 0.2f, Ease::quadIn);
    }

    Routine buildCars() {
        // Held until the routine ends, so touches stay blocked through both waits.
        InputLock noTouches;
        auto own = GameCarHandler::Create(CarPlaces[0]), rival = GameCarHandler::Create(CarPlaces[1]);
        own->InitCar(GameData::CurCar, false, 64);
        rival->InitCar(GameData::NpcCar, false, 64);
        // Both builds have been started by now, so the second wait covers just what the first left
        // over.
        co_await own->built();
        co_await rival->built();
    }

    Routine countDown() {
        static constexpr const char* words[] = {"3", "2", "1", "ui_race_go"};
        for (const char* word : words) {
            TimeCountText->text = word;
            // The word before left the text faded out and doubled in size. The tweens take 0.75 s
            // of each second, and the four words last four seconds.
            TimeCountText->alpha = 1;
            TimeCountText->node().scale = vec3(1);
            scaleTo(&TimeCountText->node(), 2, 0.75f);
            fadeTo(TimeCountText, 0, 0.75f, Ease::quadIn);
            co_await seconds(1);
        }
        TimeCountText->node().hide();
    }
};
COMPONENT(GameRefitRaceManager);
}
