#pragma once
#include "framework/widgets/operation_control.h"

/// The other way to knock a bumper off: a line sweeps along a bar, and a key must be pressed while it crosses each
/// marked zone. One stage for each dot.
class BumperTimingGame : public Component {
public:
    BIND(GameOperationControl, OpeCtrl);
    BIND(Widget, OpeImage, OpeCoolDownImage);
    BIND(Node, MoveLine);
    BIND_LIST(Widget, CheckLines);
    BIND_LIST(Widget, ProgressDots);
    SETTING(float, BgLineLength, 600);  ///< canvas units
    SETTING(float, ZoneWidth, 96);
    SETTING(float, MoveSpeed, 100);
    SETTING(std::vector<std::string>, OpePressLooks);  ///< released, pressed
    SETTING(std::string, DoneDotLook);

    Event<bool> struck;  ///< with whether it was a hit

    Routine Play();  ///< until the last stage is won
    bool lineIsInZone() const { return zoneUnderLine(); }

private:
    void InitMoveLines();
    Routine StartMoveLine();
    Ref<Widget> zoneUnderLine() const;
    bool stageIsWon() const;
    void OnHamerPressEvent(bool pPress, const Pointer&);

    bool m_MoveRight = true;
};
