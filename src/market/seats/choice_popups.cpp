// Two questions of the seat market. Nothing in the game asks them.
#include "core/game_data.h"
#include "framework/game/game_manager.h"
#include "market/map/level_map.h"

namespace {
/// To the workshop, or not yet.
class GamBackToRepairPopup : public ZubPopupBase {
public:
    Event<bool> GoToRepairAc;  ///< only ever told false

    void ClickChildBtn(std::string pName) override {
        if (pName == "NoThanks") DontNeed();
        if (pName != "GoToRepairRoom" && pName != "MapBtn") return;
        GameCurLevelPopup::OpenMap = pName == "MapBtn";
        GameManager::EnterScene(RoomVisit::repair(GameData::CurCar));
        ClosePopup();
    }
    void DontNeed() {
        GoToRepairAc(false);
        ClosePopup();
    }
};
COMPONENT(GamBackToRepairPopup);

class GameCurExitTipsPopup : public ZubPopupBase {
public:
    Event<bool> GameExitCurAc;  ///< only ever told true

    void ClickChildBtn(std::string pName) override {
        if (pName != "AgreeBtn") return;
        GameExitCurAc(true);
        ClosePopup();
    }
};
COMPONENT(GameCurExitTipsPopup);
}
