#include "framework/widgets/operation_control.h"

namespace {
/// Pages side by side in a ring. They slide on by themselves, and follow a finger.
class KingBanner : public Component {
public:
    BIND(Node, Content);  ///< its children are the pages
    SETTING(float, pageDistance, 1049);
    SETTING(float, farthest, 1800);  ///< from the middle; beyond, a page goes round to the other side
    SETTING(float, restTime, 3);
    SETTING(float, MoveSpeed, 10);
    SETTING(float, turningShare, 0.075f);  ///< of the screen's width: a longer swipe turns the page

    void onFirstFrame() override {
        for (auto& page : Content->children())
            page->position.x = (float(page->index()) - float(MoveIndex)) * pageDistance;
        movePages(0);
        MoveTimer = world().clocks.game + restTime;
        node().find<GameOperationControl>()->OnDragEvent.add(this, &KingBanner::OnDrag);
    }

    void onFrame() override { ProcessDrag(); }

private:
    void ProcessDrag() {
        constexpr float arrived = 0.5f;
        if (PressEnable) return;
        if (MoveDis == 0) {
            if (MoveTimer < world().clocks.game) MoveDis = -pageDistance;
            return;
        }
        float left = MoveDis * (1 - std::clamp(float(world().clocks.frame) * MoveSpeed, 0.f, 1.f));
        if (std::abs(left) <= arrived) {
            left = 0;
            MoveTimer = world().clocks.game + restTime;
        }
        movePages(std::exchange(MoveDis, left) - left);
    }

    void OnDrag(int pDragState, const Pointer& pointer) {
        PressEnable = pDragState != GameOperationControl::dragEnds;
        if (PressEnable) {
            MoveDis = 0;
            return movePages(ui::localIn(Content, pointer.delta).x - ui::localIn(Content, vec2(0)).x);
        }
        float way = (pointer.position.x - pointer.start.x) / ui::screen().size.x;
        int pages = int(Content->childList().size());
        MoveIndex = (MoveIndex + pages + (way < -turningShare) - (way > turningShare)) % pages;
        MoveDis = -Content->child(MoveIndex)->position.x;
    }

    void movePages(float way) {
        float ring = pageDistance * float(Content->childList().size());
        for (auto& page : Content->children()) {
            float& x = page->position.x;
            x += way;
            if (std::abs(x) > farthest) x -= std::copysign(ring, x);
            page->show(std::abs(x) < pageDistance - 1);
        }
    }

    float MoveDis = 0;     ///< still to slide
    double MoveTimer = 0;  ///< game time of the next slide
    int MoveIndex = 1;     ///< the page that the last swipe chose
    bool PressEnable = false;
};
COMPONENT(KingBanner);
}
