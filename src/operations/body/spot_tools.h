#pragma once
#include "framework/widgets/movers.h"
#include "operations/body/paint_tool.h"

/// Grinder and spray gun: they work close up on one spot of a flank, and only while they are moved.
class SpotTool : public PaintTool {
public:
    float Progress() const override { return CurCarHandler->treatedShare(SelfOpe->Type); }
    vec3 workMiddle() const override;

protected:
    Routine comeIn(bool movesCamera);
    bool worksOn(CarSurface surface) const override { return surface == CarSurface::body; }

private:
    Ref<CarRustCreater> stamper() const;  ///< null when the car shows no such damage
};

class ComOpeBaseRust : public SpotTool {
public:
    BIND(ZubRotateByAxis, Disc);
    BIND(Node, Debris);  ///< dust and sparks

    void InitAssets() override;
    void ShowTool() override { comeIn(true); }
    void onFrame() override;

private:
    void setWorking(bool working) override;
    void onMoved() override;
    std::optional<CarHit> restOnCar();
    void setBiting(bool biting);
    void StartShake();
    Routine leave() override;

    double ParticleEffectTime = 0;  ///< game time until which the disc bites
    Tween shakeRenewal;
};

class ComOpeBaseScratch : public SpotTool {
public:
    BIND(Particles, ParticleSpray);
    BIND(Surface, Paint);  ///< the gun's cup

    void InitAssets() override;
    void ShowTool() override { comeIn(!Repair::IsFinished(OpeType::Rust)); }

private:
    void setWorking(bool working) override;
    void onMoved() override;
    Routine leave() override;
};
