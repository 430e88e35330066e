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
bool isSameSpot(const TapMemory::Sight& one, const TapMemory::Sight& other) {
    constexpr float near = 44;  // units: half of the smallest key
    return glm::distance(one.spot, other.spot) < near;
}

/// Not one that has stepped aside, as the phone does during a job: it lives on, with nothing to see.
bool isOpen(const Widget& screen) {
    bool isBare = screen.look.empty() && !ui::listens(screen.node());
    return screen.node().active() && !(isBare && std::ranges::none_of(screen.node().children(), &Node::active));
}

/// Who taps on and on reads nothing. But nobody is kept out for good, and least of all who taps at a calm pace.
bool keepsOut(double hammeredSince, double latestTap) {
    constexpr double longest = 1.5, longestInHaste = 3, betweenHastyTaps = 0.4;  // seconds; a tap itself takes a tenth
    const double now = world().clocks.real;
    return now < hammeredSince + (now < latestTap + betweenHastyTaps ? longestInHaste : longest);
}

bool lieInOneList(const Node& key, const Node* other) {
    auto list = key.findAbove<Slides>();
    return list && other && list == other->findAbove<Slides>();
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

void TapMemory::keep(const Sight& ofTap, bool lost) { latest.push_back({ofTap, lost, world().clocks.real}); }

bool TapMemory::isSecond(Sight& ofTap) {
    std::erase_if(latest, [](const Tap& tap) { return world().clocks.real > tap.time + slowestSecondTap; });
    auto costly = ofTap.key ? ofTap.key->findAbove<LosesSecondTap>() : nullptr;
    double latestHere = 0;
    for (const Tap& before : latest) {
        if (!isSameSpot(before, ofTap)) continue;
        if (!before.lost && before.isSeen && meansAnother(before, ofTap, costly)) {
            ofTap.hammeredSince = before.time;
            return true;
        }
        ofTap.hammeredSince = before.hammeredSince;
        latestHere = before.time;
    }
    return costly && ofTap.hammeredSince && keepsOut(*ofTap.hammeredSince, latestHere);
}

bool TapMemory::meansAnother(const Tap& first, const Sight& now, const LosesSecondTap* costly) {
    bool opened = std::ranges::find(first.screens, now.screen.get(), &Ref<Widget>::get) == first.screens.end();
    bool cameToLight = !first.screen || !first.screen->node().active();
    if (opened || cameToLight || slidAside(first, now)) return true;
    return costly && (costly->newSince >= first.time || (first.key && !first.key->active()));
}
