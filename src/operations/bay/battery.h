#pragma once
#include "framework/widgets/numbers.h"
#include "operations/bay/bay_tool.h"
#include "operations/plane_drag.h"

/// One of the charger's clips: "_OpeTool/ChargerClip". Its origin is its bite; it waits where the template puts it.
class ChargerClip : public Component {
public:
    BIND(Node, Jaw_1, Jaw_2, Grip, HitParticle, LoopParticle);
    BIND(Surface, Halo);      ///< sets a free clip off from the red engine and the dark bay
    SETTING(vec3, HidePos);   ///< from where it flies in
    SETTING(vec3, BiteEulr);  ///< its angles on the terminal
    Ref<Node> Terminal;
    Ref<Widget> clipTip;  ///< marks the terminal
    bool attached = false;

    Tween flyIn();
    void flyBack();
    void bite();
    Tween flyOut();

private:
    void setJaws(float degreesOpen, float seconds);

    vec3 ShowPos{0};
};

/// Two clips are dragged onto the battery's terminals, then a key is held until it is full.
class ComOpeBaseAddElectricity : public BayTool {
public:
    enum Step { attaching, attached, charging, charged };

    BIND(ChargerClip, ClipTrans_1, ClipTrans_2);
    BIND(Widget, ClipTip_1, ClipTip_2);
    BIND(Widget, AddElectricBtn);  ///< the panel with both keys
    BIND(Node, ElectricRightBtn);
    BIND(GameProgressBar, ChargeBar);
    SETTING(float, ChargeTime, 2);  ///< seconds of holding
    float CurPercent = 0;

    Ref<ChargerClip> nextClip() const;  ///< the first that is still free

    void InitAssets() override;
    void ProcessDrag(int pState, const Pointer& pData) override;
    void HideTool() override;

private:
    Ref<Node> subject() const override { return bay().ElectricClip_1; }
    std::array<Ref<ChargerClip>, 2> clips() const { return {ClipTrans_1, ClipTrans_2}; }
    void onBayOpen() override { blinking = blink(); }
    Routine blink();
    Routine work() override;
    Routine bringClips();
    void takeClip(vec2 finger);
    Routine charge();
    void setCurrent(bool flows);
    void OnBthPressEvent(const std::string& pName, bool pPress);
    void placeHandTip() override;

    Ref<ChargerClip> CurDragClip;  ///< stays in hand until it bites or the other is taken
    PlaneDrag drag;
    Routine blinking;
    bool LeftBtnPress = false, RightBtnPress = false, currentFlows = false;
};
