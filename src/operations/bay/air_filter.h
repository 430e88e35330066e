#pragma once
#include "framework/widgets/numbers.h"
#include "operations/bay/bay_tool.h"
#include "operations/plane_drag.h"

/// A tap opens the air box; the old filter is dragged out onto a marker, and the new one in.
class ComOpeBaseChangeAirChip : public BayTool {
public:
    enum Step { lidShut, lidOpening, draggingOut, exchanging, draggingIn, lidClosing };

    BIND(GameProgressBar, CurProgressBar);
    BIND(Widget, TipCanvas);                        ///< the marker that catches a filter
    BIND(Node, Bin, Seat);                          ///< its two looks, for the old filter and for the new one
    BIND(Node, CoverCollider, ChipCollider, Dust);  ///< the second goes with the filter that may move
    SETTING(vec2, BinPlace);                        ///< of the marker for the old filter
    SETTING(float, CarryHeight, 0.37f);             ///< at which filters clear the open lid

    void InitAssets() override;
    void ProcessPress(bool pPress, const Pointer& pData) override;
    void ProcessDrag(int pState, const Pointer& pData) override;
    void ProcessDestroy() override;

private:
    Ref<Node> subject() const override { return bay().AirChipModels[0]; }
    Routine work() override;
    Routine openLid();
    Routine takeOldFilterOut();
    Routine putNewFilterIn();
    Routine letDrag(Ref<Node> filter, Step step, vec2 markerPlace, Ref<Node> look);
    void hideMarker();
    Routine closeLid();
    void advanceBar(float to, float seconds);
    void placeHandTip() override;

    vec2 markerPosition() const { return ui::screenPositionAt(ui::placeOf(&TipCanvas->node())); }

    vec3 RecordAirChipPos{0};  ///< the seat of both filters
    Ref<Node> loose;           ///< the filter that may be dragged now ...
    vec3 waitingPos{0};        ///< ... and where it returns to when it is let go too early
    PlaneDrag drag;
};
