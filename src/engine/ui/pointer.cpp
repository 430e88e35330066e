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
#include <ranges>

namespace {
// Units that a finger goes before it drags more than a thing in a scene.
constexpr float shortestPull = 20;   // no tap may be lost to a shaky thumb
constexpr float shortestSwipe = 45;  // sloppy taps on a wide key stay below, also in a bus
constexpr float shortestArc = 60;    // of a thumb that sets out across a list; taps in a bow stay below

constexpr float usualTap = 0.5f, slowTap = 0.9f;  // seconds; who stays longer may only rest there

using Hearing = void (PointerListener::*)(const Pointer&);

void tell(Node* node, Hearing hearing, const Pointer& pointer) {
    if (!node) return;
    for (auto& listener : node->findAll<PointerListener>()) {
        auto* part = dynamic_cast<Component*>(listener.get());
        if (part && &part->node() == node && part->enabled) guarded("touch", [&] { (*listener.*hearing)(pointer); });
    }
}

vec2 screenPositionOf(vec2 point) { return {point.x, ui::screen().size.y - point.y}; }

bool isKey(const Ref<Node>& node) { return node && node->find<Touchable>(); }
bool mayCost(const Ref<Node>& node) { return isKey(node) && node->findAbove<LosesSecondTap>(); }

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

/// Where a list hides no more than thumbs slip by, the tap counts, not the little that the list would move.
bool hasMore(const Slides& list) { return list.range() > Pointer::longestSlip; }

struct Drag {
    Node* thing;
    float after;  ///< units from where the finger has come down
};

/// What a finger drags that has pressed this node and goes this way, and after how many units; or nothing. One that has
/// once `setOutAcross` all lists there may slip off a key, swipe, or be a thumb that swings around its root.
std::optional<Drag> dragOf(Node* pressed, vec2 way, bool& setOutAcross) {
    auto lists = listsAround(pressed);
    if (lists.empty()) {
        Node* surface = surfaceUnder(pressed);
        return surface ? Drag{surface, shortestSwipe} : Drag{pressed, Pointer::shortestDrag};
    }
    const float aside = std::abs(way.x), upright = std::abs(way.y);
    auto list = std::ranges::find(lists, aside > upright, &Slides::across);
    const bool goesAcross = list == lists.end();
    if (goesAcross && glm::length(way) >= shortestPull) setOutAcross = true;
    if (!goesAcross && !setOutAcross)
        return Drag{&(*list)->node(), hasMore(**list) ? shortestPull : Pointer::longestSlip};
    Slides& innermost = *lists[0];
    const bool isArc = innermost.across ? aside > upright / 2 : upright > aside / 2;
    if (isArc && hasMore(innermost)) return Drag{&innermost.node(), shortestArc};
    return {};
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

constexpr float margin = 40;  // units: three millimetres on a phone, and twice as far on a tablet
bool isNearEnd(float at, float length) { return at < margin || at > length - margin; }
bool isAtSide(vec2 position) { return isNearEnd(position.x, ui::screen().size.x); }
bool isAtEdge(vec2 position) { return isAtSide(position) || isNearEnd(position.y, ui::screen().size.y); }

/// One finger from down to up. It taps what it came down on, drags something, or only holds the device.
struct Touch {
    Pointer pointer;
    Ref<Node> pressed, dragged;
    Ref<Slides> list;       // around what is pressed, which may go before it is pulled
    vec2 reported;          // the position of the last drag event
    bool finished = false;  // cancelled, or never let in: nothing is heard until it lifts
    TapMemory::Sight sight;
    const char* whyLost = nullptr;  // as a tap; null if it counts
    std::vector<vec2> trail{};      // where it was at the end of each of the last frames
    float apart = 0;                // units by which it and another have moved
    bool wasJoined = false;         // by a finger that came down later, or just before
    bool isPalm = false;
    bool onlyDrags = false;     // it has come down elsewhere, as if it were a palm
    bool setOutAcross = false;  // see `dragOf`

    /// Whether it taps, if it lifts now. Thumbs slide as they tap: a key hears them wherever they lift on it, unless a
    /// list has taken them over.
    bool taps() const {
        if (onlyDrags || (dragged && dragged->find<Slides>())) return false;
        if (mayCost(pressed) && !meansToPay()) return false;
        return (isKey(pressed) && !pressed->find<Touchable>()->movesWithView) || tapsScene();
    }

    /// Who swipes wants to see more, not to pay, also where nothing moves; and of several fingers one may only lie
    /// there.
    bool meansToPay() const { return pointer.strayed() <= shortestSwipe && !wasJoined; }

    /// What moves with the view may follow a finger. One that lies there while others tap holds the device; where they
    /// are not heard, they may be its palm.
    bool tapsScene() const {
        const bool rests = pointer.seconds > (ui::input().multiTouch ? usualTap : slowTap);
        return pointer.strayed() <= Pointer::longestSlip && !(wasJoined && rests);
    }

    /// A thumb at the side that keeps the other hand out: of a scene where one finger plays, or of the key under it,
    /// such as the dark around a popup, which is tapped only as its last finger lifts. There, time tells it from a tap.
    bool holdsDevice() const {
        if (finished || pointer.isFar() || !isAtSide(pointer.start)) return false;
        return isKey(pressed) ? pointer.seconds > usualTap : !ui::input().multiTouch;
    }

    /// Whether what comes down there belongs to the same hand: a palm lies lower than its finger, and brushes the edge.
    bool hasPalmAt(vec2 point) const {
        constexpr float hand = 600;  // units; farther off lies the other one
        const vec2 position = screenPositionOf(point);
        return holdsDevice() && !isKey(pressed) && ui::listenerAt(point) == pressed.get() && isAtEdge(position) &&
               position.y < pointer.start.y && glm::distance(position, pointer.start) < hand;
    }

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
        pointer.farthest = std::max(pointer.farthest, glm::distance(position, pointer.start));
    }

    void pinch(float way) { pointer.pinched = std::max(pointer.pinched, std::abs(apart += way)); }

    void move(bool overtaken) {
        if (finished || pointer.position == reported) return;
        pointer.delta = overtaken ? vec2(0) : pointer.position - reported;
        if (!pointer.dragged && !beginDrag()) return;
        reported = pointer.position;
        tell(dragged, &PointerListener::onDrag, pointer);
    }

    bool beginDrag() {
        const vec2 way = pointer.position - pointer.start;
        const float gone = glm::length(way);
        const auto drag = dragOf(pressed || !list ? pressed.get() : &list->node(), way, setOutAcross);
        if (!drag || gone < drag->after) return false;
        dragged = drag->thing;
        if (dragged && dragged->find<Slides>())  // it starts without a jump
            pointer.delta -= setOutAcross ? way : way * (drag->after / gone);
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
        const bool isLost = whyLost && taps();
        if (isLost && isKey(pressed))
            logs::info(pressed->name + " loses a second tap: " + whyLost + " since the first");
        pointer.cancelled = cancelled || isLost;
        pointer.isTap = !pointer.cancelled && taps();
        pointer.delta = vec2(0);
        tell(dragged, &PointerListener::onDragEnd, pointer);
        tell(pressed, &PointerListener::onPointerUp, pointer);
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
        memory.keep({.spot = screenPositionOf(point), .isSeen = true, .isTappedThrough = true});
    }

    void addPinch(float units) {
        pinched = units + (frameOfPinch == world().frameNumber ? pinched : 0);
        frameOfPinch = world().frameNumber;
        for (Touch& touch : touches) touch.pinch(units);
    }

    /// Two fingers on a touchpad are told in many small steps. Single ones stray, so those just before count, too.
    bool swipesAcross(vec2 notches) {
        constexpr double halfForgotten = 0.1;  // seconds
        const double now = world().clocks.real;
        swiped = swiped * float(std::exp2((swipedAt - now) / halfForgotten)) + glm::abs(notches);
        swipedAt = now;
        return swiped.x > swiped.y;
    }

private:
    void wake() {
        if (!std::exchange(awake, true)) world().input.push_back([this] { run(); });
    }

    void run() {
        awake = false;
        for (Touch& touch : touches) touch.pointer.seconds = float(world().clocks.real - touch.sight.time);
        cancelWhatMustEnd();
        const float spreadBefore = spread();
        bool sameFingers = true;
        for (Change change : std::exchange(changes, {})) sameFingers &= apply(change);
        for (Touch& touch : touches) {
            touch.measureSpeed();
            move(touch);
        }
        if (sameFingers) addPinch(spread() - spreadBefore);
        if (!touches.empty()) wake();
    }

    void cancelWhatMustEnd() {
        const vec2 screen = ui::screen().size;
        const bool isTurned = std::exchange(screenBefore, screen) != screen;  // or resized: all lies elsewhere now
        bool oneIsDown = false;
        for (Touch& touch : touches) {
            if (isTurned || !ui::takesTouches() || touch.lostItsWidget() || (oneIsDown && !switches.multiTouch))
                end(touch, true);
            oneIsDown |= !touch.finished;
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
        if (change.down && touch->isPalm && touch->pointer.isFar()) {  // it was none: those lie still
            touches.erase(touch);
            begin(change);
            touches.back().onlyDrags = true;
        }
        if (change.down) return true;
        move(*touch);
        // What is no tap only prolongs hammering. But a price that ignores a finger was seen.
        touch->sight.isSeen &= touch->taps() || mayCost(touch->pressed);
        memory.keep(touch->sight);
        end(*touch, !ui::takesTouches());
        touches.erase(touch);
        return false;
    }

    void begin(Change change) {
        constexpr float together = 0.1f;  // seconds between the fingers of a hand that is laid on the glass
        const bool isPalm = std::ranges::any_of(touches, [&](auto& each) { return each.hasPalmAt(change.point); });
        for (Touch& touch : touches)
            if (!isPalm && touch.holdsDevice()) end(touch, true);
        vec2 position = screenPositionOf(change.point);
        bool letIn = ui::takesTouches() && (switches.multiTouch || ui::fingers().empty());
        Pointer pointer{
            .finger = change.finger, .position = position, .start = position, .over = ui::hit(change.point)};
        Node* target = ui::listenerAt(change.point);
        if (letIn) target = stopLists(target, pointer);
        auto sight = TapMemory::look(position, pointer.over, target);
        bool joins = false;
        for (Touch& other : touches) {
            other.wasJoined = true;
            joins |= other.pointer.seconds < together;
        }
        touches.push_back({.pointer = pointer,
                           .pressed = target,
                           .list = target ? target->findAbove<Slides>() : nullptr,
                           .reported = position,
                           .finished = !letIn,
                           .sight = sight,
                           .whyLost = memory.whyLost(sight),
                           .wasJoined = joins,
                           .isPalm = isPalm});
        if (!letIn) return;
        frameOfDown = world().frameNumber;
        TextField::leaveUnless(target);
        tell(target, &PointerListener::onPointerDown, pointer);
    }

    /// Of the fingers that went far with this thing, the last to come down: no other moves it or lets it go meanwhile.
    /// A thumb that holds the device has only slipped, and never leads.
    const Touch* leaderOf(const Ref<Node>& thing) const {
        for (const Touch& touch : touches | std::views::reverse)
            if (thing && touch.dragged == thing && touch.pointer.isFar() && !touch.finished) return &touch;
        return nullptr;
    }

    void move(Touch& touch) {
        const Touch* leader = leaderOf(touch.dragged);
        touch.move(leader && leader != &touch);
    }

    void end(Touch& touch, bool cancelled) {
        if (std::exchange(touch.finished, true)) return;
        if (leaderOf(touch.dragged)) touch.dragged = nullptr;
        touch.end(cancelled);
    }

    static float spread() {
        auto down = ui::fingers();
        return down.size() < 2 ? 0 : glm::distance(down[0].position, down[1].position);
    }

    std::vector<Change> changes;
    vec2 screenBefore{0};
    vec2 swiped{0};
    double swipedAt = 0;
    TapMemory memory;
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

/// A page goes on over a strip in it. But a mouse has one wheel, so up and down also moves a strip that lies in no such
/// page: together with the way aside, lest a slanting swipe sends it to and fro.
void ui::wheel(vec2 point, vec2 notches) {
    world().input.push_back([=] {
        if (!takesTouches()) return;
        const bool across = state().swipesAcross(notches);
        const vec2 units = notches * vec2(1, -1) * Slides::unitsPerNotch;
        auto lists = listsAround(listenerAt(point));
        auto moves = [&](const Slides* list) { return list->across == across && list->range() > 0; };
        if (auto list = std::ranges::find_if(lists, moves); list != lists.end())
            (*list)->nudge(across ? units.x : units.y);
        else if (across) return;
        else if (lists.empty()) state().addPinch(-units.y);
        else lists[0]->nudge(units.x + units.y);
    });
}

InputSwitches& ui::input() { return state().switches; }
bool ui::takesTouches() { return input().enabled && !world().inputLocks; }

std::vector<Pointer> ui::fingers() {
    std::vector<Pointer> down;
    for (const Touch& touch : state().touches)
        if (!touch.finished) down.push_back(touch.pointer);
    return down;
}

bool ui::fingerCameDown() { return state().frameOfDown == world().frameNumber; }
float ui::pinch() { return state().frameOfPinch == world().frameNumber ? state().pinched : 0; }
