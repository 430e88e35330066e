/*
 * Keeps the list of living widgets, lays out what is inside each of them, and starts the motions
 * with which they appear. Layout takes two passes: `gather` goes down the tree, sorts the children
 * into `flow` and `pinned` and works out natural widths from the innermost outwards; then `place`
 * gives a widget its corner and extent and passes the room on through `arrange` and `placePinned`.
 * The second pass reads what the first has left, so `gather` has to come first. `poseIn` and
 * `poseInside` turn the result, with the node's own motion on top, into poses.
 */
#include "engine/ui/widget.h"
#include "engine/core/missing.h"
#include "engine/ui/screen.h"
#include <algorithm>

namespace {
std::vector<Widget*>& existing() {
    // Made at first use and never freed, so widgets that are destroyed late, at exit, still find
    // it.
    static auto* widgets = new std::vector<Widget*>;
    return *widgets;
}

/// A hop, a small one after it, and then a rest in which nothing has to be drawn.
float hopHeight(float seconds) {
    constexpr float first = 0.4f, second = 0.24f, height = 18, afterHeight = 6;
    // An arch is highest in its middle: 18 units at 0.2 s, 6 at 0.52 s, and nothing from 0.64 s
    // on.
    auto arch = [](float share) { return share < 0 || share > 1 ? 0 : 4 * share * (1 - share); };
    return height * arch(seconds / first) + afterHeight * arch((seconds - first) / second);
}

// Looks through plain nodes but stops at each widget. A hidden node takes all below it along, and
// widgets with an `order` are left out because they are canvases of their own.
void collectShown(const Node& parent, std::vector<Widget*>& widgets) {
    for (Node* child : parent.childList()) {
        if (!child->shown()) continue;
        Widget* widget = Widget::of(*child);
        if (!widget) collectShown(*child, widgets);
        else if (!widget->order) widgets.push_back(widget);
    }
}
}

Widget::Widget() : slot(existing().size()) { existing().push_back(this); }

Widget::~Widget() {
    // The last widget moves into the gap and learns its new slot, which spares a search. So the
    // list keeps no order, and must not be walked while widgets come or go.
    existing()[slot] = existing().back();
    existing()[slot]->slot = slot;
    existing().pop_back();
}

const std::vector<Widget*>& Widget::all() { return existing(); }

Widget* Widget::above() const {
    for (Node* up = node().parent(); up; up = up->parent())
        if (Widget* widget = of(*up)) return widget;
    return nullptr;
}

std::vector<Widget*> Widget::inside() const {
    std::vector<Widget*> widgets;
    collectShown(node(), widgets);
    if (!std::ranges::is_sorted(widgets, {}, &Widget::layer)) std::ranges::stable_sort(widgets, {}, &Widget::layer);
    return widgets;
}

int Widget::drawOrder() const {
    if (order) return *order;
    Widget* holder = above();
    return holder ? holder->drawOrder() : layer;
}

std::optional<Canvas::Bounds> Widget::window() const {
    if (!clips) return {};
    return Canvas::Bounds{vec2(0), extent};
}

// Layout

void Widget::gather(const Node* evenIfHidden) {
    flow.clear();
    pinned.clear();
    gatherBelow(node(), evenIfHidden);
    // Needs `flow` filled and the children's own widths known, hence after `gatherBelow`. The -1
    // below makes `heightIn` measure anew, as no real width equals it.
    naturalWidth = w.kind == Length::fixed ? w.units : contentWidth();
    knownWidth = -1;
}

void Widget::gatherBelow(const Node& parent, const Node* evenIfHidden) {
    for (Node* child : parent.childList()) {
        // A hidden branch is still gathered when `evenIfHidden` lies in it, so that a hidden
        // widget can be measured.
        if (!child->shown() && !(evenIfHidden && evenIfHidden->isWithin(child))) continue;
        Widget* widget = of(*child);
        if (!widget) {
            gatherBelow(*child, evenIfHidden);
            continue;
        }
        (widget->pin.set || widget->follows ? pinned : flow).push_back(widget);
        widget->heldInPlace = keepsPlaces && widget->placed();
        widget->gather(evenIfHidden);
    }
}

float Widget::wanted() const { return w.kind == Length::least ? std::max(w.units, naturalWidth) : naturalWidth; }

float Widget::heightIn(float width) {
    if (h.kind == Length::fixed) return h.units;
    if (knownWidth != width) {
        // With `art`, the contents are measured at that width and scaled: 300 high at an `art` of
        // 400 makes 150 in a width of 200.
        knownHeight = art > 0 ? arrange(art, -1, false) * width / art : arrange(width, -1, false);
        knownWidth = width;
    }
    return h.kind == Length::least ? std::max(h.units, knownHeight) : knownHeight;
}

void Widget::place(vec2 to, vec2 room) {
    if (!heldInPlace) {
        corner = to + margin.corner();
        extent = room - margin.both();
    }
    placedOn = ui::screen().size;
    // What is inside counts in units of `art`: an extent of 200 x 150 with an `art` of 400 gives a
    // room of 400 x 300. A widget held in place still arranges its contents.
    room = art > 0 ? extent * art / std::max(1.f, extent.x) : extent;
    arrange(room.x, room.y, true);
    placePinned(room);
}

bool Widget::placed() const { return placedOn == ui::screen().size; }

void Widget::placePinned(vec2 room) {
    Insets edges = safe ? ui::screen().safe : Insets{};
    room -= edges.both();
    for (Widget* child : pinned) {
        // A small widget may carry a larger one, such as a tag on a key; only the screen's edge makes it wrap.
        float widest = std::max(room.x, ui::screen().size.x - 32);
        vec2 own;
        own.x = child->w.kind == Length::rest    ? room.x - 2 * child->in.x
                : child->w.kind == Length::fixed ? child->w.units
                                                 : std::min(child->wanted(), widest);
        own.y = child->h.kind == Length::rest ? room.y - 2 * child->in.y : child->heightIn(own.x);
        vec2 inwards = child->in * vec2(child->pin.x > 0 ? -1 : 1, child->pin.y > 0 ? -1 : 1);
        // What takes the rest already leaves `in` on both sides when centred: a room of 400 with
        // an `in` of 20 gives a width of 360 and 20 left and right. A further shift would push it
        // off the middle.
        if (child->w.kind == Length::rest && child->pin.x == 0) inwards.x = 0;
        if (child->h.kind == Length::rest && child->pin.y == 0) inwards.y = 0;
        child->place(edges.corner() + (room - own) * child->pin.share() + inwards, own);
    }
}

vec2 Widget::sideShare() const {
    if (side.set) return side.share();
    Widget* holder = takesSide() && look.empty() ? above() : nullptr;
    return {holder ? holder->side.share().x : 0.5f, 0.5f};
}

Insets Widget::padding() const { return safe ? pad + ui::screen().safe : pad; }

float Widget::contentWidth() {
    float widest = 0;
    for (Widget* child : flow) widest = std::max(widest, child->wanted());
    return widest + padding().both().x;
}

float Widget::arrange(float width, float height, bool put) {
    Insets around = padding();
    vec2 room = vec2(width, height) - around.both();
    float tallest = 0;
    for (Widget* child : flow) {
        vec2 own;
        own.x = child->w.kind == Length::rest    ? room.x
                : child->w.kind == Length::fixed ? child->w.units
                                                 : std::min(child->wanted(), room.x);
        own.y = put && child->h.kind == Length::rest ? room.y : child->heightIn(own.x);
        // Only when placing is `height` real; while measuring it is -1 and must not limit
        // anything.
        if (put && child->h.kind != Length::fixed) own.y = std::min(own.y, room.y);  // a list inside gives way
        if (put) child->place(around.corner() + (room - own) * sideShare(), own);
        tallest = std::max(tallest, own.y);
    }
    return tallest + around.both().y;
}

Canvas::Pose Widget::poseIn(const Canvas::Pose& outer) const {
    const Node& own = node();
    vec2 fixedPoint = extent * pivot.share();
    Canvas::Pose pose = outer.turned(corner + fixedPoint + vec2(own.position.x, -own.position.y), -own.angles.z);
    pose.x *= own.scale.x;
    pose.y *= own.scale.y;
    // Comes after the scaling, so that the pivot stays where it is: with a pivot 50 units in and a
    // scale of 2, the corner moves out to 100 units from it.
    pose.at = pose(-fixedPoint);
    pose.tint *= tint.shares() * glm::vec4(1, 1, 1, std::clamp(alpha, 0.f, 1.f));
    pose.grey |= grey;
    return pose;
}

Canvas::Pose Widget::poseInside(Canvas::Pose own) const {
    if (art <= 0) return own;
    float scale = extent.x / art;
    own.x *= scale;
    own.y *= scale;
    own.sharp *= scale;
    return own;
}

// Motion

void Widget::onShow() {
    if (enter.empty()) return;
    constexpr float outside = 240;
    Node* own = &node();
    // Shown again, a widget would otherwise have two endless motions pulling at the same node.
    if (endlessMotion) endlessMotion->cancel();
    if (Pin from; fromText(enter, from)) {
        // The node's y goes up while the pin's goes down, hence the minus. The way ends at
        // position 0, which is where layout has put the widget.
        own->position = vec3(from.x, -from.y, 0) * outside;
        moveTo(own, vec3(0), 0.2f, Ease::quadOut);
    } else if (enter == "pop") {
        own->scale = vec3(0);
        scaleTo(own, 1, 0.3f, Ease::backOut).realTime();  // a tip may come in a pause
    } else if (enter == "pulse" || enter == "beckon") {
        auto swell = [own](float scale) { own->scale = vec3(scale); };
        endlessMotion = tween(this, 1, 1.05f, 1, Ease::quadInOut, swell).repeat(true);
        if (enter == "beckon") endlessMotion->times(8, true);
    } else if (enter == "bob") {
        auto lift = [own](float height) { own->position.y = height; };
        endlessMotion = tween(this, 0, 10, 0.4f, Ease::quadInOut, lift).repeat(true);
    } else if (enter == "hop") {
        constexpr float every = 8;  // seconds; each picture of a hop costs the resting yard
        auto lift = [own](float share) { own->position.y = hopHeight(share * every); };
        endlessMotion = tween(this, 0, 1, every, Ease::linear, lift).repeat();
    } else if (enter == "rows") enterRows();
    else reportMissing("motion", enter, "`enter` knows none of that name");
}

void Widget::enterRows() {
    float delay = 0;
    for (Widget* row : inside()) {
        if (row->pin.set) continue;
        // Set at once and not by the delayed tweens, so a row stays unseen until its turn. The
        // delay grows by 0.04 s a row up to 0.5 s; from the fourteenth row on all come together.
        row->alpha = 0;
        row->node().position.y = -60;
        fadeTo(row, 1, 0.2f).delay(delay);
        moveTo(&row->node(), vec3(0), 0.2f, Ease::quadOut).delay(delay);
        delay = std::min(delay + 0.04f, 0.5f);
    }
}

// Starts from the `alpha` at the time of the call, so a different start has to be set before, as
// `enterRows` does.
Tween fadeTo(Widget* widget, float alpha, float seconds, Ease ease) {
    return tween(widget, widget->alpha, alpha, seconds, ease, [widget](float value) { widget->alpha = value; });
}

Tween fillTo(Widget* widget, float fill, float seconds, Ease ease) {
    return tween(widget, widget->fill, fill, seconds, ease, [widget](float value) { widget->fill = value; });
}
