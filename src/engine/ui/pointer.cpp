#include "engine/ui/pointer.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/ui/screen.h"
#include "engine/ui/second_tap.h"
#include "engine/ui/widgets/scroll.h"
#include "engine/ui/widgets/text_field.h"
#include "engine/ui/widgets/touchable.h"
#include <algorithm>
#include <glm/geometric.hpp>
#include <limits>

namespace {
constexpr float listThreshold = 20;  // units before a list takes a finger over; no tap may be lost to a shaky thumb
constexpr float shortestSwipe = 45;  // units; sloppy taps on a wide key stay below, also in a bus
constexpr float unitsPerNotch = 90;

using Hearing = void (PointerListener::*)(const Pointer&);

void tell(Node* node, Hearing hearing, const Pointer& pointer) {
    if (!node) return;
    for (auto& listener : node->findAll<PointerListener>()) {
        auto* part = dynamic_cast<Component*>(listener.get());
        if (part && &part->node() == node && part->enabled) guarded("touch", [&] { (*listener.*hearing)(pointer); });
    }
}

vec2 screenPositionOf(vec2 point) { return {point.x, ui::screen().size.y - point.y}; }

/// The lists that may take over a finger on this node, the innermost first.
std::vector<Slides*> listsAround(Node* node) {
    std::vector<Slides*> lists;
    for (; node; node = node->parent()) {
        if (Slides* list = node->find<Slides>()) {
            if (list->scrolls) lists.push_back(list);
        } else if (auto listener = node->find<PointerListener>(); listener && listener->keepsDrags()) break;
    }
    return lists;
}

/// The surface that a key lies on, as on a page of cards: a finger that swipes there may come down on the key.
Node* surfaceUnder(Node* key) {
    for (Node* node = key; node; node = node->parent())
        if (auto listener = node->find<PointerListener>(); listener && listener->keepsDrags())
            return node == key ? nullptr : node;
    return nullptr;
}

struct Drag {
    Node* thing;
    float begins;  ///< units from where the finger has come down
};

/// What a finger drags that has pressed this node and gone this way.
Drag dragAfter(Node* pressed, vec2 way) {
    auto lists = listsAround(pressed);
    if (lists.empty()) {
        Node* surface = surfaceUnder(pressed);
        return surface ? Drag{surface, shortestSwipe} : Drag{pressed, ui::input().dragThreshold};
    }
    auto list = std::ranges::find(lists, std::abs(way.x) > std::abs(way.y), &Slides::across);
    if (list == lists.end()) return {pressed, listThreshold};
    return {&(*list)->node(), (*list)->range() > 0 ? listThreshold : Pointer::longestSlip};
}

/// Lists stop under a finger. Nobody can aim at what passes in one that rolls, so nothing there is pressed.
Node* stopLists(Node* target, const Pointer& pointer) {
    constexpr float fastestAim = 200;  // units a second
    bool rolled = false;
    for (Node* node = target; node; node = node->parent()) {
        Slides* list = node->find<Slides>();
        if (!list) continue;
        rolled |= list->seenSpeed > fastestAim;
        list->onPointerDown(pointer);
    }
    return rolled ? &target->findAbove<Slides>()->node() : target;
}

/// One finger from down to up.
struct Touch {
    Pointer pointer;
    Ref<Node> pressed, dragged;
    vec2 reported;      // the position of the last drag event
    bool over = false;  // cancelled, or never let in: nothing is heard until it lifts
    TapMemory::Sight sight;
    const char* whyLost = nullptr;  // as a tap; null if it counts
    std::vector<vec2> trail{};      // where it was at the end of each of the last frames
    float pinched = 0;
    bool hadCompany = false;  // another finger has come down meanwhile

    /// One frame alone may hold two of a screen's reports, or none, and the last one only a part of the way.
    void measureSpeed() {
        constexpr size_t longestTrail = 6;
        trail.push_back(pointer.position);
        if (trail.size() > longestTrail) trail.erase(trail.begin());
        const auto frames = std::max(trail.size() - 1, size_t(1));
        pointer.speed = (trail.back() - trail.front()) / float(double(frames) * World::frameLength);
    }

    void moveTo(vec2 position) {
        pointer.position = position;
        stray(glm::distance(position, pointer.start));
    }

    void pinch(float apart) { stray(std::abs(pinched += apart)); }

    bool lastsLongerThanATap() const {
        constexpr double longestPress = 0.5;  // seconds
        return world().clocks.real > sight.time + longestPress;
    }

    /// A thumb that holds the device goes on lying there while others tap, and means nothing as it lifts.
    void noticeRest() {
        if (hadCompany && lastsLongerThanATap()) stray(std::numeric_limits<float>::infinity());
    }

    void stray(float way) { pointer.strayed = std::max(pointer.strayed, way); }

    void move(bool overtaken) {
        if (over || pointer.position == reported) return;
        pointer.delta = overtaken ? vec2(0) : pointer.position - reported;
        if (!pointer.dragged && !beginDrag()) return;
        reported = pointer.position;
        tell(dragged, &PointerListener::onDrag, pointer);
    }

    bool beginDrag() {
        const vec2 way = pointer.position - pointer.start;
        const auto [thing, begins] = dragAfter(pressed, way);
        if (glm::length(way) < begins) return false;
        dragged = thing;
        if (thing && thing->find<Slides>()) pointer.delta -= glm::normalize(way) * begins;  // it starts without a jump
        pointer.dragged = true;
        if (dragged != pressed) {
            Pointer lost = pointer;
            lost.cancelled = true;
            tell(std::exchange(pressed, nullptr), &PointerListener::onPointerUp, lost);
        }
        tell(dragged, &PointerListener::onDragBegin, pointer);
        return true;
    }

    void end(bool cancelled) {
        if (std::exchange(over, true)) return;
        const bool isLost = whyLost && isTap();
        if (isLost && pressed && pressed->find<Touchable>())
            logs::info(pressed->name + " loses a second tap: " + whyLost + " since the first");
        pointer.cancelled = cancelled || isLost || swipesOverPrice();
        pointer.delta = vec2(0);
        tell(dragged, &PointerListener::onDragEnd, pointer);
        tell(pressed, &PointerListener::onPointerUp, pointer);
    }

    /// Thumbs slide as they tap: a key still hears them, unless a list has taken the finger over.
    bool isTap() const {
        if (dragged && dragged->find<Slides>()) return false;
        return pointer.isTap() || (pressed && pressed->find<Touchable>());
    }

    /// Who swipes wants to see more, not to pay, also where nothing moves.
    bool swipesOverPrice() const {
        return pointer.strayed > shortestSwipe && pressed && pressed->find<Touchable>() &&
               pressed->findAbove<LosesSecondTap>();
    }

    /// A thumb that only holds the device, and keeps the other hand out: of a scene where one finger plays, or of a
    /// key, such as the dark around a popup. That one it would have pressed by now.
    bool holdsDevice() const {
        constexpr float margin = 40;  // units: three millimetres on a phone, and twice as far on a tablet
        const float x = pointer.start.x;
        const bool isAtSide = x < margin || x > ui::screen().size.x - margin;
        const bool isOnKey = pressed && pressed->find<Touchable>();
        return isAtSide && pointer.isTap() && (isOnKey ? lastsLongerThanATap() : !ui::input().multiTouch);
    }

    bool lostItsWidget() const { return (pressed && !pressed->active()) || (dragged && !dragged->active()); }
};

/// Turns what devices reported between two frames into what listeners hear.
class Touches {
public:
    struct Change {
        vec2 point;
        bool down;
        int finger;
    };
    void report(Change change) {
        changes.push_back(change);
        wake();
    }

    InputSwitches switches;
    std::vector<Touch> touches;
    uint64_t frameOfDown = -1, frameOfPinch = -1;
    float pinched = 0;

    void fetchedWindow(vec2 point) {  // and has closed nothing
        taps.keep({.spot = screenPositionOf(point), .isSeen = true, .isTappedThrough = true});
    }

    void addPinch(float units) {
        pinched = units + (frameOfPinch == world().frameNumber ? pinched : 0);
        frameOfPinch = world().frameNumber;
        for (Touch& touch : touches) touch.pinch(units);
    }

private:
    void wake() {
        if (!std::exchange(awake, true)) world().input.push_back([this] { run(); });
    }

    void run() {
        awake = false;
        cancelWhatMustEnd();
        auto spreadBefore = spread();
        bool sameFingers = true;
        for (Change change : std::exchange(changes, {})) sameFingers &= apply(change);
        for (Touch& touch : touches) {
            touch.measureSpeed();
            move(touch);
        }
        if (sameFingers && spreadBefore && spread()) addPinch(*spread() - *spreadBefore);
        if (!touches.empty()) wake();
    }

    void cancelWhatMustEnd() {
        bool oneIsDown = false;
        for (Touch& touch : touches) {
            if (!ui::takesTouches() || touch.lostItsWidget() || (oneIsDown && !switches.multiTouch)) end(touch, true);
            oneIsDown |= !touch.over;
        }
    }

    /// False when a finger came or went.
    bool apply(Change change) {
        auto touch = std::ranges::find(touches, change.finger, [](auto& each) { return each.pointer.finger; });
        if (touch == touches.end()) {
            if (change.down) begin(change);
            return !change.down;
        }
        touch->moveTo(screenPositionOf(change.point));
        if (change.down) return true;
        touch->noticeRest();
        move(*touch);
        touch->sight.isSeen &= touch->isTap();  // what moves a list only goes on with hammering
        taps.keep(touch->sight);
        end(*touch, !ui::takesTouches());
        touches.erase(touch);
        return false;
    }

    void begin(Change change) {
        for (Touch& touch : touches)
            if (touch.holdsDevice()) end(touch, true);
        vec2 position = screenPositionOf(change.point);
        bool letIn = ui::takesTouches() && (switches.multiTouch || ui::fingers().empty());
        Pointer pointer{
            .finger = change.finger, .position = position, .start = position, .over = ui::hit(change.point)};
        Node* target = ui::listenerAt(change.point);
        if (letIn) target = stopLists(target, pointer);
        auto sight = TapMemory::look(position, pointer.over, target);
        for (Touch& other : touches) other.hadCompany = true;
        touches.push_back({pointer, target, nullptr, position, !letIn, sight, taps.whyLost(sight)});
        if (!letIn) return;
        frameOfDown = world().frameNumber;
        TextField::leaveUnless(target);
        tell(target, &PointerListener::onPointerDown, pointer);
    }

    /// The oldest first. Two fingers move a thing no farther than one: the latest leads it, and the last lets it go.
    std::vector<const Touch*> thoseThatDrag(const Ref<Node>& thing) const {
        std::vector<const Touch*> fingers;
        for (const Touch& touch : touches)
            if (thing && touch.dragged == thing && !touch.over) fingers.push_back(&touch);
        return fingers;
    }

    void move(Touch& touch) {
        auto together = thoseThatDrag(touch.dragged);
        touch.move(!together.empty() && together.back() != &touch);
    }

    void end(Touch& touch, bool cancelled) {
        if (thoseThatDrag(touch.dragged).size() > 1) touch.dragged = nullptr;
        touch.end(cancelled);
    }

    static std::optional<float> spread() {
        auto down = ui::fingers();
        if (down.size() < 2) return {};
        return glm::distance(down[0].position, down[1].position);
    }

    std::vector<Change> changes;
    TapMemory taps;
    bool awake = false;
};

Touches& state() {
    static ClassWide<Touches> touches;
    return *touches;
}
}

vec2 Pointer::place() const { return ui::placeAt(position); }

void ui::finger(vec2 point, bool down, int which) { state().report({point, down, which}); }

void ui::fetchedWindow(vec2 point) { state().fetchedWindow(point); }

void ui::wheel(vec2 point, float notches) {
    world().input.push_back([=] {
        if (!takesTouches()) return;
        auto lists = listsAround(listenerAt(point));
        if (lists.empty()) state().addPinch(notches * unitsPerNotch);
        else lists[0]->nudge(-notches * unitsPerNotch);
    });
}

InputSwitches& ui::input() { return state().switches; }
bool ui::takesTouches() { return input().enabled && !world().inputLocks; }

std::vector<Pointer> ui::fingers() {
    std::vector<Pointer> down;
    for (const Touch& touch : state().touches)
        if (!touch.over) down.push_back(touch.pointer);
    return down;
}

bool ui::fingerCameDown() { return state().frameOfDown == world().frameNumber; }
float ui::pinch() { return state().frameOfPinch == world().frameNumber ? state().pinched : 0; }
