#include "engine/core/missing.h"
#include "framework/game/game_manager.h"

namespace {
/// Stands in for a scene that this build lacks: it says so, and its key or the back key leads to the yard.
class NotBuiltScene : public Component, public IBackEventLister {
public:
    BIND(Text, PathText);
    BIND(Node, SellCarBtn);

    void onFirstFrame() override {
        PathText->text = scenePath(SceneId(*GameManager::CurSceneIndex));
        PathText->node().show(developmentBuild);
        // The main screen belongs to the yard; it works without the yard's own scene.
        bool isYard = GameManager::inScene(SceneId::CarsSell);
        SellCarBtn->show(!isYard);
        GameManager::SetGlobalCameraState(true);
        ZubEvents::MoveCanvasAc("AllCanvas", isYard, 0);
        if (isYard) ZubEvents::SetCanvasAlpha("AllCanvas", true, 1, 0);
        else ZubBackEventService::AddListener(this);
    }

    bool ProcessBackKeyEvent() override {
        GameManager::EnterScene(SceneId::CarsSell);
        return true;
    }
};
COMPONENT(NotBuiltScene);
}
