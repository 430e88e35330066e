#pragma once
#include "operations/bay/bay_tool.h"
#include "operations/bay/pour_gauge.h"

/// A tool that tops up a fluid. `MoveRoot` carries the bottle of "_OpeTool/PourBottle"; at `ShowPos` it is over the
/// filler.
class PouringTool : public BayTool {
public:
    static constexpr int spilledStep = 10;

    BIND(Node, Bottle, Drops, Overflow);
    BIND(Surface, Stream);
    BIND(PourGauge, MiniGameCanvas);
    SETTING(bool, PressEmptiesReserve, true);
    PourRule pour;
    bool pouring() const { return attemptRuns; }

    void ProcessPress(bool pPress, const Pointer&) override;
    void onFrame() override;

protected:
    Routine bringBottle();
    /// Attempts until one is good. `CurStep` is `pourStep` during each, and `spilledStep` between them.
    Routine pourUntilGood(int pourStep, float firstHandDelay);
    Routine takeBottleAway();
    void placeHandTip() override;

private:
    Routine ProcessLose();
    void showBottle();
    void showRunning(bool runs);

    bool attemptRuns = false, streamRuns = false;
};
