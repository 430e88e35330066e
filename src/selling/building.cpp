/*
 * Turns a tap on a yard building into a popup or a change of scene, chosen by `buildType`, and
 * tints its surface under the finger. The tap handler is found or added on the first frame.
 */
#include "selling/building.h"
#include "core/market/market.h"
#include "core/scene_id.h"
#include "core/tutorial_steps.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"
#include "framework/widgets/relays.h"

COMPONENT(GameBdTag);

void GameBdTag::onFirstFrame() {
    node().findOrAdd<GameTappedHandler>()->TappedEvent.add(this, &GameBdTag::ProcessSelect);
}

void GameBdTag::ProcessSelect() {
    switch (buildType) {
    case BuildType::CurTag: openPopup("_Popup/GameCurViewPopup"); break;
    case BuildType::CarBarnTag: openPopup("_Popup/GameCarBarnListAllPopup"); break;
    case BuildType::CarMarket: GameManager::EnterScene(RoomVisit::market(Market::CurLevel, Deposit::none)); break;
    case BuildType::RefitTag:
        // Entry depends on the refit button being active, so the building opens no earlier than
        // the button does.
        if (GameManager::Instance->Btn_CarRefit->active()) GameManager::EnterScene(SceneId::CarsPort);
        break;
    case BuildType::RepairTag: break;
    }
}

void GameBdTag::light(Tint highlight) {
    if (buildType == BuildType::RepairTag) return;
    if (buildType == BuildType::RefitTag && GameData::CurFtueStep <= TutorialStep::refit) return;
    // A bound surface wins; otherwise the search result is kept for later presses.
    if (!TargetRender) TargetRender = node().find<Surface>();
    if (TargetRender) TargetRender->highlight = highlight;
}
