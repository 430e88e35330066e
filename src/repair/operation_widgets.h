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
    BIND(Widget, ImagePress);              ///< the knob on the end of the fill
    BIND(Icon, TurnIcon);
    SETTING(std::vector<std::string>, PressLooks);  ///< of the knob: released, pressed

    void SetTipUiEnable(bool pEnable) { TipTextUi->show(pEnable); }
    void SetUiPressed(bool pPress) { ImagePress->look = PressLooks[pPress]; }
    void SetClockwise(bool clockwise);  ///< of the fill, the knob's arrow and the hand

    void onLateFrame() override;
};
