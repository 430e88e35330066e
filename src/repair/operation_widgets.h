#pragma once
#include "framework/widgets/movers.h"
#include "framework/widgets/numbers.h"

/// The ring around a cap or a filter that a circling finger turns: "_OpeTool/GameOpeUiRotate".
class GameOpeUiHandler : public Component {
public:
    BIND(GameProgressBar, CoverProgressBar);  ///< its node is the ring's middle; its fill image is the `Ring`
    BIND(Ring, ProgressFillImage);
    BIND(Node, TipTextUi);                 ///< the hand that shows the way round
    BIND(ZubRotateByAxis, TipRotateAxis);  ///< carries that hand
    BIND(Widget, ImagePress);              ///< the knob that keeps to the finger
    BIND(Icon, TurnIcon);
    SETTING(std::vector<std::string>, PressLooks);  ///< of the knob: released, pressed

    void SetTipUiEnable(bool pEnable) { TipTextUi->show(pEnable); }
    void SetUiPressed(bool pPress) { ImagePress->look = PressLooks[pPress]; }
    void setClockwise(bool clockwise);  ///< of the fill, the knob's arrow and the hand
    void setShare(float share);         ///< of the way; the fill stays visibly open until it is 1
    void moveKnob(vec2 towards);        ///< along the ring; counts from its middle

    void onLateFrame() override;
};

/// An upright gauge with two marks: "_OpeTool/GameOpeUseProgressControl". No tool uses it at present.
class GameOpeUseProgressControl : public Component {
public:
    BIND(GameProgressBar, ProgressBar);
    BIND(Text, NameText);
    BIND(Node, RedLineTrans, GreenLineTrans);
    SETTING(vec2, PercentVec, vec2(0.5f, 0.65f));  ///< where the red and the green mark stand at first
    SETTING(vec2, PosYLimitVec, vec2(-110, 46));   ///< height of a mark at nothing and at all
    SETTING(vec2, BarWidths, vec2(56, 84));        ///< small, big

    void SetBigSprite(bool pIsBig) { ProgressBar->node().find<Widget>()->w = BarWidths[pIsBig]; }
    void SetLinePos(Node* pLine, float pPercent) const;
    void SetVisible(bool pEnable) { node().show(pEnable); }

    void onCreate() override;
};
