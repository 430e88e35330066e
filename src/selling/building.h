#pragma once
#include "engine/data/enum_names.h"
#include "engine/space/surface.h"

enum class BuildType { CurTag, RefitTag, CarBarnTag, CarMarket, RepairTag };
ENUM_NAMES(BuildType, CurTag, RefitTag, CarBarnTag, CarMarket, RepairTag);

/// A building of the yard as a door: it lights up under a finger, and a tap opens what it stands for.
class GameBdTag : public Component {
public:
    SETTING(BuildType, buildType);
    SETTING(Tint, GrayMaterial, Tint(0xFFFFFF, 0.3f));  ///< laid over it while it is pressed
    BIND_OPTIONAL(Surface, TargetRender);               ///< its own surface unless it holds one of this name

    void ProcessSelect();
    void ChangeMaterial() { light(GrayMaterial); }
    void InitMaterial() { light(Tint(0, 0)); }

    void onFirstFrame() override;

private:
    void light(Tint highlight);
};
