#pragma once
#include "framework/guide/guide_popup.h"
#include "framework/widgets/operation_control.h"

inline constexpr float openSpotRadius = 1000;  ///< of a veil's hole that leaves the screen free
inline constexpr const char* guideClickSound = "_Sounds/click_001";

/// A veil whose hole closes in on its target. It stays until "TipBtn" in the hole has set `TimeCount` above 30.
class SpotlightPopup : public GuidePopup {
public:
    SETTING(float, tPosY);  ///< the hole lies so far above the middle of its target
    float TimeCount = 0;

    void onFrame() override;

protected:
    Routine closeIn(GuideTarget target, float radius, float speed, float softness);
    void finish();
};

/// A hand points at one spot; a tap there closes it. The tap does not reach what lies below: whoever opened it acts.
///     co_await gone(GameFtueHandPopup::pointAt(BuyBtn));
class GameFtueHandPopup : public SpotlightPopup {
public:
    GuideTarget TargetUi = vec2(0);
    SETTING(float, lightSpeed, 8);  ///< the hole loses so many times its radius a second
    SETTING(float, lightTransition, 5);
    SETTING(float, lightRadius, 115);
    SETTING(int, MaxTipCount, 1);  ///< taps until it closes
    Event<> ClickHandAc;

    static Ref<GameFtueHandPopup> pointAt(GuideTarget target, vec2 handOffset = {}, float radius = 115);
    /// The same without a veil, for a key under news that the player is still reading.
    static Ref<GameFtueHandPopup> pointBelowNews(GuideTarget key, vec2 handOffset, float radius);
    void SetConfig(GuideTarget pTarget, vec2 pHandOffset, float tRadius);

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
};

/// The same over an object in space.
class GameFtueTipPopup : public SpotlightPopup {
public:
    Ref<Node> TargetModel;

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
};

/// A hand swipes to and fro until the player has done the same. Touches go on to the game's own touch surface.
class GameFtueDragPopup : public ZubPopupBase {
public:
    BIND(GameOperationControl, OpeCtrl);
    BIND(Node, HandRoot);
    SETTING(float, DragDis, 200);
    float CurDis = 0;  ///< the farthest that a finger has got from where it came down

    void ProcessStart() override;

private:
    void showHint(bool shown);
    void onPress(bool pressed, const Pointer& pointer);
    void onDrag(int step, const Pointer& pointer);
};
