#pragma once
#include "operations/body/paint_tool.h"

/// Foam and water: a jet that works all over the car for as long as it is held, while the view turns with it.
class WashTool : public PaintTool {
public:
    BIND(Particles, ParticleSpray);
    BIND(Node, Splash);                         ///< where the jet lands
    BIND(Widget, TurnLeftMark, TurnRightMark);  ///< at the edges: they light up while the view turns

    float Progress() const override;
    vec3 workMiddle() const override;
    void InitAssets() override;
    void onFrame() override;

protected:
    Routine comeIn(std::optional<float> timeToWideView);  ///< none: the view stays

private:
    void mountCamera();
    void placeHandTip() override;
    void orbit();
    void noteTurn(float degrees);
    void showSplash(const std::optional<CarHit>& hit);
    void setWorking(bool working) override;

    float turned = 0;  ///< degrees, either way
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
