#include "core/events.h"
#include "core/garage/showroom.h"
#include "core/zub_keys.h"
#include "engine/engine.h"

namespace {
/// Lets the stands earn in every room, and shows on the showroom's key what waits there. There is one, beside the game
/// manager: the main screen itself is switched off during a race.
class GameRefitEarningsControl : public Component, public Showroom {
public:
    BIND_OPTIONAL(Text, EarningText);             ///< its parent is the badge
    SETTING(vec3, AnimDuration, vec3(9, 12, 0));  ///< x and y: least and most seconds between two pulses

    void onFirstFrame() override {
        UpdateRefitEaringStateAc.add(this, &GameRefitEarningsControl::UpdateEarningState);
        ZubEvents::SceneLoadAc.add(this, [](auto) { storeTimers(); });
        world().appPaused.add(this, [](bool) { storeTimers(); });
        world().appQuit.add(this, [] { storeTimers(); });
        UpdateEarningState();
    }

    void onFrame() override {
        if (earn(world().clocks.frame)) UpdateEarningState();
    }

private:
    void UpdateEarningState() {
        if (!EarningText) return;
        double sum = Earnings();
        EarningText->node().parent()->show(sum > 0);
        if (sum <= 0) return;
        EarningText->text = ZubKeys::GetStringStr(sum);
        SetEaringAnim();
    }

    void SetEaringAnim() {
        constexpr float beat = 0.17f;
        if (Timer > world().clocks.game) return;
        Timer = world().clocks.game + std::lerp(AnimDuration.x, AnimDuration.y, world().random.share());
        Ref<Node> badge = EarningText->node().parent();
        badge->scale = vec3(1);
        scaleTo(badge, 1.3f, beat).times(4, true);
    }

    double Timer = 0;  ///< no pulse before this game time
};
COMPONENT(GameRefitEarningsControl);
}
