#pragma once
#include "engine/ui/widget.h"

/// Shows the particles below it as a part of the interface, around its middle. A metre is a canvas unit, so give the
/// ready-made ones a scale: `<ParticleLayer><Fx.Confetti scale="150"/></ParticleLayer>`.
class ParticleLayer : public Widget {
public:
    void paint(Canvas& canvas, const Ground&) override;

private:
    const std::shared_ptr<Sprite>& spriteOf(const std::string& picture);
    std::map<std::string, std::shared_ptr<Sprite>> held;
};
