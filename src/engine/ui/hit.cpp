// Which widget lies under a finger.
#include "engine/ui/key_parts.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include "engine/ui/widgets/touchable.h"
#include <algorithm>
#include <glm/common.hpp>

namespace {
constexpr float leastReach = 88;  // a key answers within at least this square of the screen

/// In the widget's own units, which its holders may have scaled.
float reachIn(const Canvas::Pose& pose) { return leastReach / std::max(glm::length(pose.x), 0.01f); }

bool isSmall(const Widget& widget) { return std::min(widget.extent.x, widget.extent.y) < reachIn(ui::poseOf(widget)); }

Widget* listenerAbove(Widget* widget) {
    while (widget && !ui::listens(widget->node())) {
        auto part = widget->node().find<PartOfKey>();
        widget = part && part->key ? Widget::of(*part->key) : widget->above();
    }
    return widget;
}

bool isKey(const Widget* listener) { return listener && listener->node().find<Touchable>(); }

Widget* hitIn(Widget& widget, const Canvas::Pose& pose, vec2 point, bool withReach) {
    auto local = pose.back(point);
    if (!widget.takesInput || !local) return nullptr;
    if (auto window = widget.window(); window && !ui::holds(*window, *local)) return nullptr;
    Canvas::Pose inner = widget.poseInside(pose);
    auto children = widget.inside();
    for (auto child = children.rbegin(); child != children.rend(); ++child)
        if (Widget* found = hitIn(**child, (*child)->poseIn(inner), point, withReach)) return found;

    bool listens = ui::listens(widget.node());
    vec2 reach = listens && withReach ? glm::max(vec2(0), (reachIn(pose) - widget.extent) / 2.f) : vec2(0);
    bool stops = listens || widget.blocks || !widget.look.empty();
    if (stops) return ui::holds({-reach, widget.extent + reach}, *local) ? &widget : nullptr;
    bool isDrawn = !withReach && ui::holds(ui::paintedBy(widget), *local) && isKey(listenerAbove(&widget));
    return isDrawn ? &widget : nullptr;
}

bool openAbove(const Widget& widget) {
    Widget* holder = widget.above();
    return !holder || (holder->takesInput && openAbove(*holder));
}

Widget* hitAny(vec2 point, bool withReach) {
    auto all = ui::canvases();
    for (auto each = all.rbegin(); each != all.rend(); ++each)
        if (openAbove(**each))
            if (Widget* found = hitIn(**each, ui::poseOf(**each), point, withReach)) return found;
    return nullptr;
}
}

bool ui::listens(const Node& node) { return node.find<PointerListener>(); }

/// Words, pictures and badges belong to the key that they are drawn on, also where they hang out: a small key near them
/// reaches less far there, and beside a small neighbour that the finger is really on. On the key that holds it, it
/// keeps its reach.
Widget* ui::hit(vec2 point) {
    Widget *reached = hitAny(point, true), *exact = hitAny(point, false);
    Widget *reachedKey = listenerAbove(reached), *key = listenerAbove(exact);
    bool isOnKey = isKey(key) && (exact != key || isSmall(*key));
    bool liesOnThatKey = reachedKey && reachedKey != key && key && reachedKey->node().isWithin(&key->node());
    return isOnKey && !liesOnThatKey ? exact : reached;
}

Node* ui::listenerAt(vec2 point) {
    Widget* listener = listenerAbove(hit(point));
    return listener ? &listener->node() : nullptr;
}
