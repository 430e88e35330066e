#pragma once
#include "engine/space/wet_floor.h"
#include "operations/body/jet_fan.h"
#include "operations/body/paint_tool.h"

/// Foam and water: a jet that works all over the car for as long as it is held, while the view turns with it.
class WashTool : public PaintTool {
public:
    BIND(Particles, ParticleSpray);
    BIND(JetFan, Fan);
    BIND(Node, Splash);                         ///< where the jet lands
    BIND(Widget, TurnLeftMark, TurnRightMark);  ///< at the edges: they light up while the view turns
    SETTING(vec2, floorGets);                   ///< water and foam in a second, as `WetFloor` counts them
    SETTING(float, floorReach, 0.7f);           ///< metres

    float Progress() const override;
    vec3 workMiddle() const override;
    void InitAssets() override;
    void onFrame() override;
    void onDestroy() override;

protected:
    Routine comeIn(std::optional<float> timeToWideView);  ///< none: the view stays

private:
    void mountCamera();
    void placeHandTip() override;
    float leftInSight(float turn) const;
    std::optional<vec3> wheelInSight() const;
    void orbit();
    void noteTurn(float degrees);
    bool knowsTurning() const;
    void wetFloor(const std::optional<CarHit>& hit);
    void showSplash(const std::optional<CarHit>& hit);
    void setWorking(bool working) override;

    Ref<WetFloor> floor;  ///< the water takes it over from the foam
    float facing = 0;     ///< degrees from where the work began ...
    vec2 seen{0};         ///< ... and its farthest ends: wiping from edge to edge turns the view, but shows nothing new
    bool splashing = false;
};

class ComOpeBaseBubble : public WashTool {
public:
    void InitAssets() override;
    void ShowTool() override { comeIn(0); }

private:
    Routine leave() override;
};

class ComOpeBaseWater : public WashTool {
public:
    void InitAssets() override;
    void ShowTool() override;

private:
    Routine leave() override;
};
