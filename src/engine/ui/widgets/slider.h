#pragma once
#include "engine/ui/pointer.h"

/// A knob on a track, for a number between two ends.
class Slider : public Widget, public PointerListener {
public:
    SETTING(float, value);  ///< writing it tells nobody
    SETTING(float, least, 0);
    SETTING(float, most, 1);
    SETTING(float, step);  ///< 0: any number
    SETTING(std::string, kind, "blue");
    Event<float> onChange;

    void change(float next);  ///< as the player would: kept within the ends, and told when it is a change

    float contentWidth() override;
    float arrange(float, float, bool) override;
    void paint(Canvas&, const Ground&) override;
    void onPointerDown(const Pointer& pointer) override { onDrag(pointer); }
    void onDrag(const Pointer&) override;
    bool keepsDrags() const override { return true; }
};
