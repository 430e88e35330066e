#pragma once
#include "framework/guide/guide_target.h"
#include "framework/popups/popup.h"
#include <optional>

/// Base of the popups that show where to tap: a veil with light on the target, a hand, and a key as large as both. All
/// of it goes with the target, whatever moves that: a list, a camera, or a window that changes its shape.
class GuidePopup : public ZubPopupBase {
public:
    BIND(Node, TipRoot, HandRoot);  ///< `HandRoot` is where the fingertip is, seen from the middle of the target
    BIND(GuideLight, SpotLight);

    bool ProcessBackKeyEvent() override { return true; }
    void onLateFrame() override;
    void DestroyPopup() override;

protected:
    void aimAt(GuideTarget target, vec2 handOffset, float radius);
    void stopAiming() { aim.reset(); }
    virtual void makeRoom(const GuideTarget&, float /*radius*/) {}  ///< moves what would cover the target
    virtual float floorFor(const GuideTarget&) const;               ///< how far down the hand may lie

private:
    struct Aim {
        GuideTarget target;
        vec2 handOffset;
        float radius;
    };
    std::optional<Aim> aim;
};
