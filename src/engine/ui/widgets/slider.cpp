#include "engine/ui/widgets/slider.h"
#include "engine/ui/screen.h"
#include <algorithm>
#include <cmath>

COMPONENT(Slider);

namespace {
constexpr float knob = 56, track = 26;
}

void Slider::change(float next) {
    if (step > 0) next = least + std::nearbyint((next - least) / step) * step;
    next = std::max(least, std::min(next, most));
    if (std::exchange(value, next) != next) onChange(next);
}

float Slider::contentWidth() { return 5 * knob; }
float Slider::arrange(float, float, bool) { return knob + 8; }

void Slider::onDrag(const Pointer& pointer) {
    float share = ui::localIn(&node(), pointer.place()).x / std::max(1.f, extent.x - knob) + 0.5f;
    change(least + (most - least) * share);
}

void Slider::paint(Canvas& canvas, const Ground& ground) {
    float share = most > least ? std::clamp((value - least) / (most - least), 0.f, 1.f) : 0;
    float knobLeft = (extent.x - knob) * share;
    const Canvas::Pose own = canvas.pose;
    auto paintLook = [&](const std::string& name, float left, vec2 size) {
        canvas.pose.at = own({left, (extent.y - size.y) / 2});
        styles::look(name).paint(canvas, size, {});
    };
    paintLook(ground.outlined ? "track" : "track.light", 0, {extent.x, track});
    paintLook("bar." + kind, 3, {knobLeft + knob / 2, track - 6});
    paintLook("knob.slider", knobLeft, vec2(knob));
}
