#pragma once
#include "engine/engine.h"

/// One of a burst of icons that spring from a reward, scatter, and fly to a bar. Positions are places of the screen:
/// `ui::placeOf(node)`. For the usual case see `payWithIcons`.
class ComFlyIconTool : public Component {
public:
    BIND(Image, IconImage);
    vec2 StartPos{0}, EndPos{0};

    // The burst
    SETTING(vec2, AppearAmountVec, vec2(10, 14));  ///< how many icons, from and below
    SETTING(float, AppearDuration, 0.075f);        ///< seconds from one icon to the next
    SETTING(vec2, IconScalePercent, vec2(0));      ///< what share of them gets another size, from and to
    SETTING(vec2, IconScaleVec, vec2(1));          ///< that size, from and to
    // Scattering
    float AppearDelayTime = 0;
    SETTING(vec2, scatter, vec2(100));  ///< at most so far to either side, and up or down
    SETTING(float, AppearTime, 0.3f);
    SETTING(Ease, AppearType, Ease::quadIn);
    // The flight
    SETTING(float, MoveDelayTime);
    SETTING(float, MoveTime, 0.5f);
    SETTING(Ease, MoveType, Ease::quadIn);
    SETTING(bool, DestoryOnEnd, true);

    /// `pIcon` is a currency, or the path of a picture.
    static void FlyIcon(const std::string& pIcon, vec2 pStartPos, vec2 pEndPos);
    /// Five icons, one after another and without scattering.
    static void FlyIconNative(const std::string& pIcon, vec2 pStartPos, vec2 pEndPos);
    static Ref<ComFlyIconTool> Create(const std::string& pType, Node* pParent);

    void StartFly();
    void OnAppearFinished();
    void OnAnimComplete();

private:
    static Ref<ComFlyIconTool> makeIcon(const std::string& icon, vec2 from, vec2 to);
};

/// A won car or part that flies to its place. It starts in the next frame, so the caller may adjust it before.
class ComFlyStarTool : public Component {
public:
    BIND(Image, IconImage);
    BIND(Node, selfParticle);
    vec2 StartPos{0}, EndPos{0};
    SETTING(float, MoveDelayTime);
    SETTING(float, MoveTime, 0.5f);
    SETTING(Ease, MoveType, Ease::quadIn);
    SETTING(vec3, FromScale, vec3(1));
    SETTING(vec3, ToScale, vec3(1));
    SETTING(bool, DestoryOnEnd, true);
    SETTING(bool, UseScaleAppear);

    static Ref<ComFlyStarTool> FlyIcon(vec2 pStartPos, vec2 pEndPos, float pDelayTime, float pMoveTime);
    static Ref<ComFlyStarTool> Create(Node* pParent);
    void SetIcon(const std::string& pPath, vec3 pScale = vec3(1));

    void onFirstFrame() override;
};
