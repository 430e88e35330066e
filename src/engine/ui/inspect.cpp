#include "engine/ui/inspect.h"
#include "engine/core/world.h"
#include "engine/ui/screen.h"
#include "engine/ui/widgets/scroll.h"
#include "engine/ui/widgets/touchable.h"
#include <algorithm>

namespace {
void collect(Widget& widget, std::vector<Widget*>& widgets) {
    widgets.push_back(&widget);
    for (Widget* child : widget.inside()) collect(*child, widgets);
}

std::vector<Widget*> shownWidgets() {
    std::vector<Widget*> widgets;
    for (Widget* canvas : ui::canvases()) collect(*canvas, widgets);
    return widgets;
}

/// The topmost first. A node without a widget counts where the last widget below it lies.
std::vector<Node*> shownNodes(const std::string& name) {
    std::vector<Node*> nodes;
    auto widgets = shownWidgets();
    for (auto widget = widgets.rbegin(); widget != widgets.rend(); ++widget) {
        Node* node = &(*widget)->node();
        do {
            if (node->name == name && std::ranges::find(nodes, node) == nodes.end()) nodes.push_back(node);
            node = node->parent();
        } while (node && !Widget::of(*node));
    }
    return nodes;
}

Canvas::Bounds boundsOf(const Widget& widget) { return ui::poseOf(widget).around(vec2(0), widget.extent); }

/// What the screen and the lists around it leave of a widget, in points.
Canvas::Bounds boundsInSight(const Widget& widget) {
    Canvas::Bounds bounds = boundsOf(widget).within({vec2(0), ui::screen().size});
    for (const Widget* inner = &widget; !inner->order && inner->above(); inner = inner->above())
        if (auto window = inner->above()->window())
            bounds = bounds.within(ui::poseOf(*inner->above()).around(window->low, window->high));
    return bounds;
}

/// A key answers for itself, for the frame around it and for the label inside it.
bool answersFor(const Node* listener, const Node& named) {
    if (!listener) return false;
    if (ui::listens(named)) return listener == &named;
    return listener->isWithin(&named) || (listener->find<Touchable>() && named.isWithin(listener));
}

std::optional<vec2> reachIn(const Widget& widget, const Node& named) {
    auto [low, high] = boundsInSight(widget);
    if (low.x >= high.x || low.y >= high.y) return {};
    for (float down : {0.5f, 0.3f, 0.7f, 0.1f, 0.9f, 0.02f, 0.98f})
        for (float across : {0.5f, 0.3f, 0.7f, 0.1f, 0.9f}) {
            vec2 point = low + (high - low) * vec2(across, down);
            if (answersFor(ui::listenerAt(point), named)) return point;
        }
    return {};
}

bool isInput(const Widget& widget) { return widget.takesInput && (!widget.above() || isInput(*widget.above())); }

std::string wayTo(const Node& node) {
    if (!node.name.empty() || !node.parent()) return node.name;
    return wayTo(*node.parent());
}

std::optional<std::string> flawOf(Text& text) {
    constexpr float slack = 2;
    auto [low, high] = boundsOf(text);
    bool slidesAcross = text.node().findAbove<Strip>();
    if (!slidesAcross && (low.x < -slack || high.x > ui::screen().size.x + slack)) return "runs off the screen";
    if (!text.fits()) return "has no room";
    return {};
}
}

std::optional<vec2> ui::reach(const Node& node) {
    if (!takesTouches() || !node.active()) return {};
    for (auto& widget : node.findAll<Widget>())
        if (widget->node().active() && (&widget->node() == &node || listens(widget->node())))
            if (auto point = reachIn(*widget, node)) return point;
    return {};
}

std::optional<vec2> ui::reach(const std::string& name) {
    for (Node* node : shownNodes(name))
        if (auto point = reach(*node)) return point;
    return {};
}

std::vector<std::string> ui::reachableNames() {
    std::vector<std::string> names;
    for (Widget* widget : shownWidgets()) {
        const Node& node = widget->node();
        if (!node.name.empty() && listens(node) && reach(node)) names.push_back(node.name);
    }
    return names;
}

void ui::reveal(const Node& node) {
    for (Node* up = node.parent(); up; up = up->parent())
        if (auto list = up->find<Slides>()) {
            list->reveal(&node);
            layout();
        }
}

bool ui::isVisible(const Widget& widget) {
    auto [low, high] = boundsInSight(widget);
    return widget.node().active() && poseOf(widget).tint.a > 0.01f && low.x < high.x && low.y < high.y;
}

Ref<Node> ui::findVisible(const std::string& name) {
    for (Node* node : shownNodes(name))
        for (auto& widget : node->findAll<Widget>())
            if (isVisible(*widget)) return node;
    return nullptr;
}

std::optional<std::string> ui::textOf(const std::string& name) {
    for (Node* node : shownNodes(name))
        for (auto& text : node->findAll<Text>())
            if (text->node().active()) return text->words();
    return {};
}

std::vector<std::string> ui::visibleTexts() {
    std::vector<std::string> all;
    for (Widget* widget : shownWidgets())
        if (auto* text = dynamic_cast<Text*>(widget); text && isVisible(*text) && !text->words().empty())
            all.push_back(text->words());
    return all;
}

std::vector<std::string> ui::flaws(Node& screen) {
    std::vector<std::string> lines;
    layout();
    for (auto& text : screen.findAll<Text>())
        if (text->node().active() && poseOf(*text).tint.a > 0)
            if (auto flaw = flawOf(*text))
                lines.push_back('"' + text->words() + "\" in " + wayTo(text->node()) + " " + *flaw);
    for (auto& key : screen.findAll<Touchable>()) {
        Widget* widget = Widget::of(key->node());
        if (!key->node().active() || !widget || !isInput(*widget)) continue;
        if (!reach(key->node())) reveal(key->node());
        if (!reach(key->node())) lines.push_back("a key in " + wayTo(key->node()) + " is out of reach");
    }
    return lines;
}
