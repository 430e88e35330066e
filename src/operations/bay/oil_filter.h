#pragma once
#include "operations/bay/bay_tool.h"
#include "operations/bay/screw_ring.h"

/// The old oil filter is screwed off and the new one on. `MoveRoot` is the wrench that sits on the one in work: a round
/// can alone would not show that it turns.
class ComOpeBaseChangeOilChip : public BayTool {
public:
    enum Step { unscrewing, exchanging, screwingOn, done };

    BIND(ScrewRing, FilterRing);
    BIND(GameProgressBar, CurProgressBar);
    BIND(Node, Drips);

    void InitAssets() override;
    void ProcessPress(bool pPress, const Pointer& pData) override { FilterRing->ProcessPress(pPress, pData); }
    void ProcessDrag(int pState, const Pointer& pData) override { FilterRing->ProcessDrag(pState, pData); }

private:
    Ref<Node> subject() const override { return bay().OilChipModels[0]; }
    Routine work() override;
    Routine exchange(Ref<Node> worn, Ref<Node> fresh);

    vec3 RecordCoverPos{0};  ///< the seat of both filters
};
