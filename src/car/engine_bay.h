#pragma once
#include "engine/engine.h"
#include "engine/space/surface.h"

/// The engine bay and its parts that tools move. One model serves all cars; it is scaled to the opening of each.
///
/// The parts that move rest with zero angles, in frames whose +z points at the person who leans over the bay, +x to
/// their left and +y up. Pour points and terminals look the way that person does.
class GameOpeEngineHandler : public Component {
public:
    BIND(Node, EngineRoot, EngineCreateRoot);
    Ref<Node> oilCover, AntiFreezeCover;       ///< caps; they turn about y
    Ref<Node> GlassWaterCover;                 ///< opens to -85 about x
    Ref<Node> AirChipCover;                    ///< a frame of its own: the lid lies along -x and opens to -85 about z
    RefList<Node> AirChipModels;               ///< old and new; they are seated at x = z = 0
    RefList<Node> OilChipModels;               ///< old and new
    BIND(Node, GlassWaterPos, AntiFreezePos);  ///< where a bottle pours
    Ref<Node> ElectricClip_1, ElectricClip_2;  ///< the battery's terminals
    BIND(Surface, ElectricProgress);           ///< the bar on the battery
    BIND(Surface, SheetMetal);                 ///< to be tinted with the car's colour

    void InitAirFliter(bool pNeedChange);  ///< shows the old filter, or else the new one
    void InitOilFliter(bool pNeedChange);
    void showCharge(float share);  ///< length and colour of the bar
    /// Oil and dust on the bay and on the engine in it: 1 as found, 0 clean.
    void showGrime(float share, float seconds = 0);
    void ForceSetAsGood();

    void onCreate() override;

private:
    Ref<Node> addFrame(vec3 position, float yaw);
    Ref<Node> mount(const std::string& part, Node* frame, vec3 pivot = vec3(0));

    std::vector<std::pair<Ref<Node>, vec3>> seats;  ///< each part that moves, and where it rests
};
