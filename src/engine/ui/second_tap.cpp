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
constexpr float halfKey = 44, farthestAstray = 132;  // units; of the smallest key

/// Two thumbs come down on both ends of a wide key. Where it costs something, a tap that follows at once has not been
/// aimed at another key: the hand has strayed.
bool meantSame(const TapMemory::Sight& one, const TapMemory::Sight& later, bool costly) {
    constexpr double toAim = 0.38;  // seconds
    const bool atOnce = costly && later.time < one.time + toAim;
    return (one.key && one.key == later.key) ||
           glm::distance(one.spot, later.spot) < (atOnce ? farthestAstray : halfKey);
}

/// A tap beside the price may mean nothing: the hand strays. It goes farthest on what it has only closed, such as the
/// thanks for a payment.
bool wentAstray(const TapMemory::Sight& tap, const TapMemory::Sight& next, const LosesSecondTap* costly) {
    const bool hasClosed = costly && costly->newSince < tap.time && !(tap.key && tap.key->active());
    return costly && glm::distance(tap.spot, next.spot) < (hasClosed ? farthestAstray : 2 * halfKey);
}

Widget* screenOf(Widget* part) {
    while (part && part->above()) part = part->above();
    return part;
}

/// Around a small key another screen may lie all the time: who has missed the key taps again at once.
bool isStillThere(const TapMemory::Sight& tap) {
    return tap.screen && screenOf(ui::hit(ui::pointAt(ui::placeAt(tap.spot)))) == tap.screen.get();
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
    Sight sight{.spot = spot, .screen = screenOf(over), .isSeen = false, .key = key};
    sight.isTappedThrough = key && key->find<HearsEveryTap>();
    if (over) sight.isSeen = ui::poseOf(*over).tint.a > 0 && (ui::listens(over->node()) || ui::paints(*over));
    return sight;
}

/// A slow thumb presses longer and then pauses for less. So up to 0.2 s of a long press belong to the pause.
void TapMemory::keep(const Sight& ofTap) {
    constexpr double usual = 0.2;
    const double lifted = world().clocks.real;
    latest.push_back({ofTap, std::clamp(ofTap.time + usual, lifted - usual, lifted)});
}

/// Nobody reads within a second a price that lay below what his finger has just closed: he only taps on. But who has
/// bought there before may want the same again, so only the very next tap is lost, as where a tap is free, and where
/// the price has come up under the finger and `unasked`.
const char* TapMemory::tapsOn(const Sight& ofTap, const LosesSecondTap& costly) const {
    constexpr double toRead = 1;  // seconds
    const Sight* next = &ofTap;
    for (const Tap& tap : latest | std::views::reverse) {
        if (next->time > tap.end + toRead || glm::distance(tap.spot, next->spot) >= halfKey) return nullptr;
        const bool hasClosed = tap.isSeen && !(tap.screen && tap.screen->node().active());
        if (hasClosed && costly.madeAt < tap.time) return tap.isTappedThrough ? nullptr : "what lay over it has gone";
        if (costly.sold == ofTap.key) return nullptr;
        if (costly.unasked && std::max(costly.madeAt, costly.newSince) >= tap.time)
            return next == &ofTap ? "nobody can have read it" : nullptr;
        if (costly.costsLater) return nullptr;
        next = &tap;
    }
    return nullptr;
}

/// Who hammers reads nothing, so all his taps are seconds of his first. But nobody is kept out for good.
const char* TapMemory::whyLost(const Sight& ofTap) {
    constexpr double haste = 0.475, longest = 3;  // seconds; from press to press, a calm hand takes half a second
    std::erase_if(latest, [&](const Tap& tap) { return ofTap.time > tap.end + longest; });
    if (ofTap.isTappedThrough) return nullptr;
    auto costly = ofTap.key ? ofTap.key->findAbove<LosesSecondTap>() : nullptr;
    if (auto why = costly && costly->wanted != ofTap.key ? tapsOn(ofTap, *costly) : nullptr) return why;
    std::vector<const Sight*> burst{&ofTap};  // of taps that meant one thing, the latest first
    for (const Tap& tap : latest | std::views::reverse) {
        const Sight& next = *burst.back();
        const bool meant = std::ranges::any_of(burst, [&](auto* each) { return meantSame(tap, *each, costly); });
        if (!meant && !wentAstray(tap, next, costly)) continue;  // it was for another key
        const bool isSoon = ofTap.time < tap.end + slowestSecondTap, inHaste = next.time < tap.time + haste;
        if (!isSoon && !(costly && inHaste)) return nullptr;
        if (auto change = meant && tap.isSeen ? changeSince(tap, ofTap, costly) : nullptr) return change;
        burst.push_back(&tap);
    }
    return nullptr;
}

const char* TapMemory::changeSince(const Tap& first, const Sight& now, const LosesSecondTap* costly) {
    if (first.screen != now.screen && !isStillThere(first)) return "another screen lies there";
    if (slidAside(first, now)) return "a list has slid it there";
    if (costly && costly->newSince >= first.time) return "it costs something, and has come up or been paid";
    if (costly && first.key && !first.key->active()) return "it costs something, and the key that was tapped has gone";
    return nullptr;
}
