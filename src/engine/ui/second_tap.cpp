#include "engine/ui/second_tap.h"
#include "engine/core/template.h"
#include "engine/ui/key_parts.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include "engine/ui/widgets/scroll.h"
#include <algorithm>
#include <glm/geometric.hpp>
#include <ranges>

COMPONENT(HearsEveryTap);
COMPONENT(LosesSecondTap);

namespace {
constexpr float smallestKey = 88, farthestAstray = 132;  // units

bool liesNear(const TapMemory::Sight& one, const TapMemory::Sight& other, float reach) {
    return glm::distance(one.spot, other.spot) < reach;
}

/// Two thumbs come down on both ends of a wide key. Where it costs something, a tap that follows at once has not been
/// aimed at another key: the hand has strayed.
bool meetSameThing(const TapMemory::Sight& one, const TapMemory::Sight& later, bool costly) {
    constexpr double toAim = 0.3;  // seconds
    const bool atOnce = costly && later.time < one.time + toAim;
    return (one.key && one.key == later.key) || liesNear(one, later, atOnce ? farthestAstray : smallestKey / 2);
}

bool hasGone(const Ref<Widget>& screen) { return !screen || !screen->node().active(); }

bool wasThere(const Ref<Widget>& screen, const TapMemory::Sight& at) {
    return std::ranges::find(at.screens, screen.get(), &Ref<Widget>::get) != at.screens.end();
}

/// Or one that went with the tap, such as the thanks for a payment.
bool hitNoKey(const TapMemory::Sight& tap) { return !tap.key || !tap.key->active(); }

/// Not one that has stepped aside, as the phone does during a job: it lives on, with nothing to see.
bool isOpen(const Widget& screen) {
    bool isBare = screen.look.empty() && !ui::listens(screen.node());
    return screen.node().active() && !(isBare && std::ranges::none_of(screen.node().children(), &Node::active));
}

bool lieInOneList(const Node& key, const Node* other) {
    auto list = key.findAbove<Slides>();
    return list && other && list == other->findAbove<Slides>();
}

/// Tabs, for one, slide into the middle when they are tapped. A row that goes once it is claimed has no key any more.
bool slidAside(const TapMemory::Sight& first, const TapMemory::Sight& now) {
    const bool pressedKey = first.key && !first.key->find<Slides>();  // else it has only stopped the list
    return pressedKey && first.key != now.key && first.key->active() && lieInOneList(*first.key, now.key.get()) &&
           ui::listenerAt(ui::pointAt(ui::placeAt(first.spot))) != first.key.get();
}
}

TapMemory::Sight TapMemory::look(vec2 spot, Widget* over, Node* key) {
    Sight sight{.spot = spot, .screen = over, .isSeen = false, .screens = {}, .key = key};
    sight.isTappedThrough = key && key->find<HearsEveryTap>();
    if (over) sight.isSeen = ui::poseOf(*over).tint.a > 0 && (ui::listens(over->node()) || ui::paints(*over));
    while (sight.screen && sight.screen->above()) sight.screen = sight.screen->above();
    for (Widget* widget : Widget::all())
        if (!widget->above() && isOpen(*widget)) sight.screens.push_back(widget);
    return sight;
}

/// A slow thumb presses longer and then pauses for less. So up to 0.2 s of a long press belong to the pause.
void TapMemory::keep(const Sight& ofTap) {
    constexpr double usual = 0.2;
    const double lifted = world().clocks.real;
    latest.push_back({ofTap, std::clamp(ofTap.time + usual, lifted - usual, lifted)});
}

/// Nobody reads within a second a price that lay below what his finger has just closed: he only taps on.
bool TapMemory::tapsOn(const Sight& ofTap) const {
    constexpr double toRead = 1;  // seconds
    const Sight* next = &ofTap;
    for (const Tap& tap : latest | std::views::reverse) {
        if (next->time > tap.end + toRead || !liesNear(tap, *next, smallestKey / 2)) return false;
        if (tap.isSeen && hasGone(tap.screen) && wasThere(ofTap.screen, tap)) return !tap.isTappedThrough;
        next = &tap;
    }
    return false;
}

/// Who hammers reads nothing, so all his taps are seconds of his first. But nobody is kept out for good.
const char* TapMemory::whyLost(const Sight& ofTap) {
    constexpr double haste = 0.475, longest = 3;  // seconds; from press to press, a calm hand takes half a second
    std::erase_if(latest, [&](const Tap& tap) { return ofTap.time > tap.end + longest; });
    if (ofTap.isTappedThrough) return nullptr;
    auto costly = ofTap.key ? ofTap.key->findAbove<LosesSecondTap>() : nullptr;
    if (costly && costly->wanted != ofTap.key && tapsOn(ofTap)) return "what lay over it has gone";
    const Sight* next = &ofTap;
    std::vector<const Sight*> burst{next};  // of taps that meant one thing, or may have
    for (const Tap& tap : latest | std::views::reverse) {
        const bool meets = std::ranges::any_of(burst, [&](auto* each) { return meetSameThing(tap, *each, costly); });
        const bool strays = std::ranges::any_of(burst, [&](auto* each) { return liesNear(tap, *each, smallestKey); });
        const bool misses = hitNoKey(tap) && liesNear(tap, *next, farthestAstray);
        if (!meets && !(costly && (strays || misses))) continue;  // aimed at another key
        const bool isSoon = ofTap.time < tap.end + slowestSecondTap, inHaste = next->time < tap.time + haste;
        if (!isSoon && !(costly && inHaste)) return nullptr;
        if (auto change = meets && tap.isSeen ? changeSince(tap, ofTap, costly) : nullptr) return change;
        next = &tap;
        if (meets || strays) burst.push_back(next);
    }
    return nullptr;
}

const char* TapMemory::changeSince(const Tap& first, const Sight& now, const LosesSecondTap* costly) {
    if (!wasThere(now.screen, first)) return "its screen has opened";
    if (hasGone(first.screen)) return "what lay over it has gone";
    if (slidAside(first, now)) return "a list has slid it there";
    if (costly && costly->newSince >= first.time) return "it costs something, and has come up or been paid";
    if (costly && first.key && !first.key->active()) return "it costs something, and the key that was tapped has gone";
    return nullptr;
}
