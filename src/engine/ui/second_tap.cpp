#include "engine/ui/second_tap.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/ui/key_parts.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include <algorithm>
#include <glm/geometric.hpp>

COMPONENT(HearsEveryTap);

namespace {
constexpr double slowest = 0.6;  // seconds between two taps that belong together
constexpr float sameSpot = 44;   // units: half of the smallest key
}

TapMemory::Sight TapMemory::look(vec2 spot, Widget* over) {
    Sight sight{.spot = spot, .screen = over, .isSeen = false, .screens = {}};
    if (over) sight.isSeen = ui::poseOf(*over).tint.a > 0 && (ui::listens(over->node()) || ui::paints(*over));
    while (sight.screen && sight.screen->above()) sight.screen = sight.screen->above();
    for (Widget* widget : Widget::all())
        if (!widget->above() && widget->node().active()) sight.screens.push_back(widget);
    return sight;
}

void TapMemory::keep(const Sight& ofTap) {
    if (ofTap.isSeen) latest.push_back({ofTap, world().clocks.real});
}

bool TapMemory::isSecond(const Sight& ofTap) {
    std::erase_if(latest, [](const Tap& tap) { return world().clocks.real > tap.time + slowest; });
    return std::ranges::any_of(latest, [&](const Tap& first) {
        bool opened = std::ranges::find(first.screens, ofTap.screen.get(), &Ref<Widget>::get) == first.screens.end();
        bool cameToLight = !first.screen || !first.screen->node().active();
        return glm::distance(first.spot, ofTap.spot) < sameSpot && (opened || cameToLight);
    });
}
