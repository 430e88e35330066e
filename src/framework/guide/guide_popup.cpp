#include "framework/guide/guide_popup.h"
#include "framework/game/game_manager.h"

namespace {
/// While one lives, the main screen takes no touches: raised over a page, its bars lie above every guide, too.
class DeafensMainScreen : public Component {
public:
    void onCreate() override {
        if (++*living == 1) letAnswer(false);
    }
    void onDestroy() override {
        if (--*living == 0) letAnswer(true);
    }

private:
    static void letAnswer(bool answers) {
        if (!GameManager::Instance) return;
        GameManager::Instance->GlobalCameraGo->findNode("MainScreen")->find<Widget>()->takesInput = answers;
    }
    static inline ClassWide<int> living;
};
COMPONENT(DeafensMainScreen);

/// Takes the back key from all that came before it.
class LessonShield : public Component, public IBackEventLister {
public:
    void onFirstFrame() override { ZubBackEventService::AddListener(this); }
    bool ProcessBackKeyEvent() override { return true; }
};
COMPONENT(LessonShield);
}

void GuidePopup::aimAt(GuideTarget target, vec2 handOffset, float radius) {
    aim = {target, handOffset, radius};
    onLateFrame();
}

void GuidePopup::onLateFrame() {
    if (!aim) return;
    auto& [target, handOffset, radius] = *aim;
    target.follow();
    ui::setPlace(TipRoot, target.place);
    makeRoom(target, radius);
    target.reach(*HandRoot, handOffset, floorFor(target));
    target.light(*SpotLight, *TipRoot->findBelow<GuideKey>(), radius);
}

/// Whoever waits for its end goes on in the next frame, in which a tap or the back key could still close what lies
/// below: so until then a shield takes its place.
void GuidePopup::DestroyPopup() {
    Ref<Node> shield = createTemplate("_Guide/Shield", node().parent());
    auto cover = shield->find<Widget>(), own = node().find<Widget>();
    cover->order = own->order;
    cover->arrival = own->arrival;
    world().tweens.after(World::frameLength, shield, [shield] { shield->destroy(); });
    ZubPopupBase::DestroyPopup();
}

float GuidePopup::floorFor(const GuideTarget&) const { return -ui::screen().size.y / 2; }
