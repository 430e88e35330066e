#include "core/market/market_levels.h"
#include "framework/game/game_manager.h"

namespace {
/// On the main screen's market key: it calls for attention when asked to, and has a red point for a new level.
class GameBtnAnimControl : public Component {
public:
    BIND(Node, RedPoint_Market);

    void SetAnimState(bool state) { GameManager::SetCarMarketAnimEnable(state); }
    void SetRedPointState() { RedPoint_Market->show(MarketLevels::hasNewLevel()); }

    void onFirstFrame() override {
        MarketLevels::AnimStateAc.add(this, &GameBtnAnimControl::SetAnimState);
        MarketLevels::RedPointAc.add(this, &GameBtnAnimControl::SetRedPointState);
        SetRedPointState();
    }
};
COMPONENT(GameBtnAnimControl);
}
