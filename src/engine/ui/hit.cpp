// Which widget lies under a finger.
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include <algorithm>
#include <glm/common.hpp>

namespace {
constexpr float leastReach = 88;  // a key answers within at least this square of the screen

bool contains(const Canvas::Bounds& bounds, vec2 point) {
    return point.x >= bounds.low.x && point.y >= bounds.low.y && point.x < bounds.high.x && point.y < bounds.high.y;
}

/// In the widget's own units, which its holders may have scaled.
float reachIn(const Canvas::Pose& pose) { return leastReach / std::max(glm::length(pose.x), 0.01f); }

bool isSmall(const Widget& widget) { return std::min(widget.extent.x, widget.extent.y) < reachIn(ui::poseOf(widget)); }

Widget* hitIn(Widget& widget, const Canvas::Pose& pose, vec2 point, bool withReach) {
    auto local = pose.back(point);
    if (!widget.takesInput || !local) return nullptr;
    if (auto window = widget.window(); window && !contains(*window, *local)) return nullptr;
    Canvas::Pose inner = widget.poseInside(pose);
    auto children = widget.inside();
    for (auto child = children.rbegin(); child != children.rend(); ++child)
        if (Widget* found = hitIn(**child, (*child)->poseIn(inner), point, withReach)) return found;

    bool listens = ui::listens(widget.node());
    vec2 reach = listens && withReach ? glm::max(vec2(0), (reachIn(pose) - widget.extent) / 2.f) : vec2(0);
    bool stops = listens || widget.blocks || !widget.look.empty();
    return stops && contains({-reach, widget.extent + reach}, *local) ? &widget : nullptr;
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

Widget* listenerAbove(Widget* widget) {
    while (widget && !ui::listens(widget->node())) widget = widget->above();
    return widget;
}
}

bool ui::listens(const Node& node) { return node.find<PointerListener>(); }

/// The reach of a small key does not take a touch away from a small neighbour that the finger is really on.
Widget* ui::hit(vec2 point) {
    Widget *reached = hitAny(point, true), *exact = hitAny(point, false);
    Widget* neighbour = listenerAbove(exact);
    bool competes = reached && neighbour && isSmall(*neighbour) && !neighbour->node().findAll<PointerListener>()[1];
    return competes ? exact : reached;
}

Node* ui::listenerAt(vec2 point) {
    Widget* listener = listenerAbove(hit(point));
    return listener ? &listener->node() : nullptr;
}
