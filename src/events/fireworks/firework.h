#pragma once
#include "engine/engine.h"
#include "engine/space/particles.h"

/// One stage of a firework's burst. The `Particles` of its object play, or fly out to draw a figure.
class FireworkStage : public Component {
public:
    SETTING(float, delay);               ///< seconds after the bang
    SETTING(std::vector<vec2>, figure);  ///< corners of a line on which the sparks come to rest
    SETTING(float, spacing, 14);         ///< between those sparks

    Routine burn();

private:
    void drawFigure(Particles& sparks);
};

/// A rocket that climbs over the darkened yard and bursts: `<Events.Firework>`, with its stages inside.
class Firework : public Component {
public:
    BIND(Widget, Dusk);
    BIND(Node, Rocket, Burst);
    SETTING(vec2, burstArea);  ///< it bursts up to this far from where `Burst` stands

    Routine launch(vec2 from);
    bool isBurning() const { return burning; }

private:
    bool burning = false;
};
