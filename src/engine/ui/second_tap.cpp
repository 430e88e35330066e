#include "engine/ui/second_tap.h"
#include "engine/core/template.h"
#include "engine/ui/key_parts.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include "engine/ui/widgets/scroll.h"
#include <algorithm>
#include <glm/geometric.hpp>

COMPONENT(HearsEveryTap);
COMPONENT(LosesSecondTap);

namespace {
constexpr float sameSpot = 44;  // units: half of the smallest key

/// Not one that has stepped aside, as the phone does during a job: it lives on, with nothing to see.
bool isOpen(const Widget& screen) {
    bool isBare = screen.look.empty() && !ui::listens(screen.node());
    return screen.node().active() && !(isBare && std::ranges::none_of(screen.node().children(), &Node::active));
}

bool lieInOneList(const Node& key, const Node* other) {
    auto list = key.findAbove<Slides>();
    return list && other && list == other->findAbove<Slides>();
}

bool cameToLightAfter(const TapMemory::Sight& now, double time) {
    auto part = now.key ? now.key->findAbove<LosesSecondTap>() : nullptr;
    return part && part->shownSince >= time;
}

/// Tabs, for one, slide into the middle when they are tapped. A row that goes once it is claimed has no key any more.
bool slidAside(const TapMemory::Sight& first, const TapMemory::Sight& now) {
    return first.key && first.key != now.key && first.key->active() && lieInOneList(*first.key, now.key.get()) &&
           ui::listenerAt(ui::pointAt(ui::placeAt(first.spot))) != first.key.get();
}
}

TapMemory::Sight TapMemory::look(vec2 spot, Widget* over, Node* key) {
    Sight sight{.spot = spot, .screen = over, .isSeen = false, .screens = {}, .key = key};
    if (over) sight.isSeen = ui::poseOf(*over).tint.a > 0 && (ui::listens(over->node()) || ui::paints(*over));
    while (sight.screen && sight.screen->above()) sight.screen = sight.screen->above();
    for (Widget* widget : Widget::all())
        if (!widget->above() && isOpen(*widget)) sight.screens.push_back(widget);
    return sight;
}

void TapMemory::keep(const Sight& ofTap) {
    if (ofTap.isSeen) latest.push_back({ofTap, world().clocks.real});
}

bool TapMemory::isSecond(const Sight& ofTap) {
    std::erase_if(latest, [](const Tap& tap) { return world().clocks.real > tap.time + slowestSecondTap; });
    return std::ranges::any_of(latest, [&](const Tap& first) {
        bool opened = std::ranges::find(first.screens, ofTap.screen.get(), &Ref<Widget>::get) == first.screens.end();
        bool cameToLight = !first.screen || !first.screen->node().active();
        return glm::distance(first.spot, ofTap.spot) < sameSpot &&
               (opened || cameToLight || cameToLightAfter(ofTap, first.time) || slidAside(first, ofTap));
    });
}
