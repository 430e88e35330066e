#pragma once
#include "framework/widgets/numbers.h"
#include "repair/tool.h"

/// The dotted way that the hand takes over what is to be painted: "_OpeTool/GameOpePathNode".
class GameOpePathNode : public Component {
public:
    SETTING(std::vector<vec2>, Points);  ///< from the middle of the work
    SETTING(int, DotCount, 60);

    /// Shows it there, and gives the places for the hand. `fitted` may move a point, as seen from the middle.
    std::vector<vec2> layAround(vec2 middle, const std::function<vec2(vec2)>& fitted);
};

/// What foam, water, grinder and spray gun share. The tool works where `CurScreenPos` lies on the car, a bar shows how
/// much is done, and near the end a key offers to do the rest.
class PaintTool : public ComOpeBase {
public:
    enum Step { comingIn = -1, playing, finished };

    BIND(GameProgressBar, CurProgressBar);
    BIND(Node, FinishBtn);
    BIND_OPTIONAL(AudioSource, ContactAudio);  ///< heard on top of the tool while it meets the car
    SETTING(std::string, HintText);
    SETTING(std::string, HintNote);
    SETTING(float, PaintStrength, 1);  ///< share of what is left that one stroke takes
    /// From the spot that is worked on to the nozzle, in canvas units: a jet is seen only from the side.
    SETTING(vec2, NozzleOffset);

    virtual float Progress() const = 0;   ///< 0 to 1
    virtual vec3 workMiddle() const = 0;  ///< in the world
    void ClickFinishBtn();
    ACTIONS(ClickFinishBtn);

    void InitAssets() override;
    void ProcessPress(bool pPress, const Pointer& pData) override;
    void ProcessDrag(int pState, const Pointer& pData) override;
    void ProcessFinalPaint() override { CurCarHandler->finishTreatment(SelfOpe->Type); }
    void HideTool() override;

protected:
    Routine slideIn();  ///< the end of `ShowTool`
    std::optional<CarHit> hitAt(vec2 spot) const { return CurCarHandler->raycast(MainCam->rayThrough(spot)); }
    /// Holds the nozzle beside the spot, and lets the jet reach exactly there. It is +z of `MoveRoot`.
    /// Returns where it ends.
    vec3 aimJet(Particles& jet, const std::optional<CarHit>& hit);
    void paint(const std::optional<CarHit>& hit);  ///< on from the last hit; may finish the tool

    void hearContact(bool meetsCar);

    void placeHandTip() override;
    virtual void setWorking(bool working) = 0;  ///< the effects of a held tool
    virtual bool worksOn(CarSurface) const { return true; }
    virtual void onMoved() {}
    virtual Routine leave() = 0;  ///< from the praise to the next tool

    bool EnableDrag = false;  ///< the player holds the tool

private:
    void onHandTipHidden() override { PathNode->node().hide(); }
    void takeUp(vec2 finger);
    void putDown();
    void glideTo(vec3 position, float seconds, Ease ease);
    vec2 ontoCar(vec2 point) const;
    bool strokeTo(std::optional<CarHit> hit);  ///< false when there is nothing to work on
    void showProgress();

    Ref<GameOpePathNode> PathNode;
    vec2 lastSpot{0};  ///< on the screen
    std::optional<CarHit> lastHit;
};
