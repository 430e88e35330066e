#pragma once
#include "framework/widgets/numbers.h"
#include "repair/tool.h"

/// Pulls the dents out, one after the other: dragging down pulls, and a dent that is let go sinks back.
class ComOpeBaseSheetMatel : public ComOpeBase {
public:
    enum Step { comingIn = -1, pulling, dentOut, leaving };
    static constexpr float fullPull = 100;

    BIND(Surface, Puller);
    BIND(GameProgressBar, ProgressBar);
    SETTING(vec2, TipOffset, vec2(-400, -400));  ///< the hand's way
    SETTING(float, ToolDragSpeed, 100);          ///< of `CurBlendValue`, each second
    SETTING(float, ToolResumeSpeed, 200);

    float CurBlendValue = 0;  ///< 0 to `fullPull`
    int CurMetalIndex = 0;    ///< in the operation's `PosList`

    bool canWorkOn(const GameCarHandler& car) const override;
    void InitAssets() override;
    void ShowTool() override { comeIn(); }
    void ProcessPress(bool pPress, const Pointer&) override;
    void ProcessDrag(int pState, const Pointer& pData) override;
    void onFrame() override;
    void processSkipped() override;

private:
    int dent() const { return SelfOpe->PosList[CurMetalIndex]; }
    vec3 offPanel(float metres) const { return toWorld(CurCarHandler->dentAnchors[dent()], {metres, 0, 0}); }
    Routine comeIn();
    void placeHandTip() override;
    void pull(float seconds);
    void UpdateBlendShape();
    Routine popOut();
    void wobble(int place);
    Routine MoveSuccess();

    bool m_PressEnable = false;
    double lastDragTime = 0;
    Tween flashing;
};
