#pragma once
#include "engine/ui/widget.h"

/// `fill` of a circle on a dark track, clockwise.
class Ring : public Widget {
public:
    SETTING(float, thick, 34);
    SETTING(std::string, colour, "lit");
    SETTING(std::string, track, "well/70");
    SETTING(bool, left);  ///< the other way round

    void paint(Canvas&, const Ground&) override;
};

class Stars : public Widget {
public:
    SETTING(int, lit);
    SETTING(int, of, 5);
    SETTING(float, size, 44);

    float contentWidth() override;
    float arrange(float, float, bool) override { return size; }
    bool shrinks() const override { return false; }
    void paint(Canvas&, const Ground&) override;
};

/// Little coloured papers that flutter down inside.
class Confetti : public Widget {
public:
    SETTING(int, count, 46);

    void paint(Canvas&, const Ground&) override;
};

/// Darkens all but a round hole. It stops touches only with `blocks`, and then in the hole too.
class Veil : public Widget {
public:
    SETTING(std::string, colour, "shade/72");
    SETTING(vec2, centre);        ///< of the hole, from the veil's middle, y up
    SETTING(float, radius);       ///< 0 closes the hole
    SETTING(float, softness, 1);  ///< width of its edge

    Veil() { w = h = Length::rest; }
    void paint(Canvas&, const Ground&) override;
};
