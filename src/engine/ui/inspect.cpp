/*
 * Asks the laid-out widgets what a player could see and touch, and puts layout flaws into lines of
 * text. Searches by name, for overlaps and for stray drawings start from a list of the shown
 * widgets, in which a later place counts as lying on top. Bounds are brought into points and cut
 * to the screen and to the lists around a widget; a few points in them are then probed with
 * ui::listenerAt. Answers hold for the last layout, so both flaw searches run layout() before they
 * look.
 */
#include "engine/ui/inspect.h"
#include "engine/core/world.h"
#include "engine/data/text.h"
#include "engine/ui/key_parts.h"
#include "engine/ui/screen.h"
#include "engine/ui/widgets/scroll.h"
#include "engine/ui/widgets/touchable.h"
#include <algorithm>
#include <map>
#include <span>

namespace {
// A widget goes in before what is inside it, so its subtree follows it without a gap. Name lookup,
// overlaps and strays all rely on this order.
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
        // The widget's own node is tested first, then the bare nodes directly above it. The climb
        // stops at a node with a widget, which gets its own turn in the outer loop. Several
        // widgets can share a bare node, hence the search for duplicates; the first find, the
        // topmost, keeps its place.
        do {
            if (node->name == name && std::ranges::find(nodes, node) == nodes.end()) nodes.push_back(node);
            node = node->parent();
        } while (node && !Widget::of(*node));
    }
    return nodes;
}

Canvas::Bounds boundsOf(const Widget& widget) { return ui::poseOf(widget).around(vec2(0), widget.extent); }

/// What the lists around a widget leave of these bounds, in points.
Canvas::Bounds clippedFor(const Widget& widget, Canvas::Bounds bounds) {
    // A window is given in the units of its list, so the pose of that list turns it into points.
    // The climb ends at a widget with an order: lists further out do not cut it.
    for (const Widget* inner = &widget; !inner->order && inner->above(); inner = inner->above())
        if (auto window = inner->above()->window())
            bounds = bounds.within(ui::poseOf(*inner->above()).around(window->low, window->high));
    return bounds;
}

Canvas::Bounds boundsInSight(const Widget& widget) {
    return clippedFor(widget, boundsOf(widget).within({vec2(0), ui::screen().size}));
}

/// A key answers for itself, for the frame around it and for the label inside it.
bool answersFor(const Node* listener, const Node& named) {
    if (!listener) return false;
    // A node that listens must be met itself; a key inside it or around it does not count.
    if (ui::listens(named)) return listener == &named;
    return listener->isWithin(&named) || (listener->find<Touchable>() && named.isWithin(listener));
}

std::optional<vec2> reachIn(const Widget& widget, const Node& named) {
    // Tries up to 35 points, the middle row first and in each row the middle first. For bounds
    // from (0, 0) to (100, 40) these are (50, 20), (30, 20), (70, 20) and so on. The rows at 0.02
    // and 0.98 find a key of which just a rim is free.
    auto [low, high] = boundsInSight(widget);
    if (low.x >= high.x || low.y >= high.y) return {};
    for (float down : {0.5f, 0.3f, 0.7f, 0.1f, 0.9f, 0.02f, 0.98f})
        for (float across : {0.5f, 0.3f, 0.7f, 0.1f, 0.9f}) {
            vec2 point = low + (high - low) * vec2(across, down);
            if (answersFor(ui::listenerAt(point), named)) return point;
        }
    return {};
}

// One widget above that takes no input shuts off all below it.
bool isInput(const Widget& widget) { return widget.takesInput && (!widget.above() || isInput(*widget.above())); }

// The nearest name at or above the node; empty if there is none up to the root.
std::string wayTo(const Node& node) {
    if (!node.name.empty() || !node.parent()) return node.name;
    return wayTo(*node.parent());
}

// Serves both as the least size worth reporting and as the tolerance at the edges of the screen.
constexpr float slack = 2;  // points

bool hasArea(const Canvas::Bounds& bounds) {
    return bounds.high.x - bounds.low.x > slack && bounds.high.y - bounds.low.y > slack;
}

/// Where the letters of each line stand, from the base line to the top of a capital, as far as lists leave them.
std::vector<Canvas::Bounds> inkOf(const Text& text) {
    constexpr float capitalHeight = 0.7f;  // ems
    std::map<int, Canvas::Bounds> lines;
    for (const Letter& letter : text.placedLetters()) {
        if (!letter.shown || letter.code == ' ' || letter.code == '\n') continue;
        // The pen stands on the base line and y grows downwards: at size 20 and pen (10, 50) a
        // letter reaches from y 36 to 50. What hangs below the base line is left out, so tightly
        // set lines do not count as overlapping.
        vec2 low = letter.pen - vec2(0, letter.size * capitalHeight), high = letter.pen + vec2(letter.width(), 0);
        // The first letter of a line sets its box and later ones widen it; for the first, the min
        // and max below change nothing.
        Canvas::Bounds& line = lines.try_emplace(letter.line, Canvas::Bounds{low, high}).first->second;
        line = {glm::min(line.low, low), glm::max(line.high, high)};
    }
    std::vector<Canvas::Bounds> ink;
    for (auto& [number, line] : lines)
        if (auto seen = clippedFor(text, ui::poseOf(text).around(line.low, line.high)); hasArea(seen))
            ink.push_back(seen);
    return ink;
}

/// `widgets` reach from one text to a later one. A ground among them hides the first where it covers it.
bool collide(std::span<Widget* const> widgets, const std::vector<Canvas::Bounds>& lower,
             const std::vector<Canvas::Bounds>& upper) {
    for (auto& one : lower)
        for (auto& other : upper) {
            Canvas::Bounds shared = one.within(other);
            // A ground needs a look, must be visible, and counts as soon as it overlaps the shared
            // area.
            auto covers = [&](Widget* ground) {
                return !ground->look.empty() && ui::isVisible(*ground) && boundsOf(*ground).overlaps(shared);
            };
            // The first widget of the span is the lower text itself, whose own look lies beneath
            // its words, so it is skipped. The last is the upper text, whose look does count as a
            // ground.
            if (hasArea(shared) && std::ranges::none_of(widgets.subspan(1), covers)) return true;
        }
    return false;
}

std::string describe(Text& text) { return '"' + text.words() + "\" in " + wayTo(text.node()); }

void addOverlaps(Node& screen, std::vector<std::string>& lines) {
    struct Inked {
        size_t place;
        Text* text;
        std::vector<Canvas::Bounds> ink;
    };
    std::vector<Widget*> widgets = shownWidgets();
    std::vector<Inked> earlier;
    // The place is counted among all widgets, not among the texts, so that the span between two
    // texts also holds the grounds drawn between them. Texts at places 3 and 7 give a span of five
    // widgets.
    for (size_t place = 0; place < widgets.size(); ++place) {
        auto* text = dynamic_cast<Text*>(widgets[place]);
        if (!text || !text->node().isWithin(&screen) || !ui::isVisible(*text)) continue;
        std::vector<Canvas::Bounds> ink = inkOf(*text);
        for (const Inked& lower : earlier)
            if (collide(std::span(widgets).subspan(lower.place, place - lower.place + 1), lower.ink, ink))
                lines.push_back(describe(*text) + " lies on " + describe(*lower.text));
        earlier.push_back({place, text, std::move(ink)});
    }
}

std::optional<std::string> flawOf(Text& text) {
    auto [low, high] = boundsOf(text);
    bool slidesAcross = text.node().findAbove<Strip>();
    // Sideways the whole frame is tested, without the cut by lists. A text in a Strip may lie
    // outside, as a player can bring it in.
    if (!slidesAcross && (low.x < -slack || high.x > ui::screen().size.x + slack)) return "runs off the screen";
    // These boxes are already cut by the lists, so a line scrolled out of its list raises no
    // complaint. On a screen 400 wide, a frame beyond 402 runs off, while letters beyond 398 touch
    // the edge.
    for (auto& line : inkOf(text)) {
        if (line.low.y < -slack || line.high.y > ui::screen().size.y + slack) return "runs off the screen";
        if (!slidesAcross && (line.low.x < slack || line.high.x > ui::screen().size.x - slack))
            return "touches the edge of the screen";
    }
    if (!text.fits()) return "has no room";
    return {};
}

/// What a widget draws itself, as far as a player sees it.
struct Drawing {
    Widget* widget;
    Canvas::Pose pose;
    Canvas::Bounds own;   // in the widget's units
    Canvas::Bounds seen;  // in points

    // Members are set in the order of their declaration; seen needs both pose and own, and so
    // comes last, in the body.
    explicit Drawing(Widget* widget) : widget(widget), pose(ui::poseOf(*widget)), own(ui::paintedBy(*widget)) {
        seen = clippedFor(*widget, pose.around(own.low, own.high).within({vec2(0), ui::screen().size}));
    }
    bool lies(vec2 point) const {
        auto spot = pose.back(point);
        // The first test is in the widget's units, the second in points: it drops what a list or
        // the edge of the screen cuts off.
        return spot && ui::holds(own, *spot) && ui::holds(seen, point);
    }
};

// The nearest widget with an order, or the topmost one, stands for the screen a widget belongs to.
const Widget* screenOf(const Widget& widget) {
    return widget.order || !widget.above() ? &widget : screenOf(*widget.above());
}

/// The key on which a widget is drawn; null when it lies on none, or on one that takes no touches.
const Node* keyUnder(const Widget* widget) {
    while (widget && !ui::listens(widget->node())) widget = widget->above();
    // The climb has ended at the first widget that listens. If that one fails here, no key further
    // up is tried.
    return widget && widget->node().find<Touchable>() && isInput(*widget) ? &widget->node() : nullptr;
}

/// All that is drawn on a key must answer as that key, also where it hangs out. A screen above may take its touches,
/// and a small key near it what it has left empty.
void addStrays(Node& screen, std::vector<std::string>& lines) {
    const std::vector<Widget*> widgets = shownWidgets();
    std::vector<Drawing> drawings;
    for (Widget* widget : widgets)
        if (Drawing drawing(widget); hasArea(drawing.seen) && ui::isVisible(*widget)) drawings.push_back(drawing);
    // Just a widget of another screen that comes later in the drawing order may take touches
    // without complaint; within one screen that would be a flaw.
    auto liesAbove = [&](const Widget& taker, const Widget& widget) {
        return screenOf(taker) != screenOf(widget) &&
               std::ranges::find(widgets, &taker) > std::ranges::find(widgets, &widget);
    };
    for (auto drawing = drawings.begin(); drawing != drawings.end(); ++drawing) {
        const Node* key = keyUnder(drawing->widget);
        // Other screens are passed over here but stay in the list, as their drawings may cover
        // this one.
        if (!key || !key->isWithin(&screen)) continue;
        auto strays = [&](vec2 share) {
            const vec2 point = drawing->pose(glm::mix(drawing->own.low, drawing->own.high, share));
            auto isOnTop = [&](const Drawing& upper) { return upper.lies(point); };
            // A point that is cut off, or on which a later drawing lies, is not seen as part of
            // this one and proves nothing.
            if (!drawing->lies(point) || std::any_of(drawing + 1, drawings.end(), isOnTop)) return false;
            const Widget* taker = ui::hit(point);
            // A hit outside the taker's own bounds means that the taker reaches beyond its frame,
            // which is allowed.
            if (taker && (liesAbove(*taker, *drawing->widget) || !ui::holds(boundsOf(*taker), point))) return false;
            // No listener at all counts as straying too, since key is not null here.
            return ui::listenerAt(point) != key;
        };
        // Shares of the drawn box, the centre and 15 % in from each side: in a box of 100 by 40
        // the points (50, 20), (50, 6), (50, 34), (15, 20) and (85, 20). One stray point is
        // enough, and gives one line per drawing.
        constexpr vec2 cross[] = {{0.5f, 0.5f}, {0.5f, 0.15f}, {0.5f, 0.85f}, {0.15f, 0.5f}, {0.85f, 0.5f}};
        if (std::ranges::none_of(cross, strays)) continue;
        auto* text = dynamic_cast<Text*>(drawing->widget);
        std::string name = text ? '"' + text->words() + '"' : "a picture";
        lines.push_back(name + " on the key " + wayTo(*key) + " does not answer as that key");
    }
}

// The filter applies to the checks of single texts; overlaps and strays choose by isVisible.
std::vector<std::string> flawsIn(Node& screen, const std::function<bool(Text&)>& counts) {
    std::vector<std::string> lines;
    for (auto& text : screen.findAll<Text>())
        if (counts(*text))
            if (auto flaw = flawOf(*text)) lines.push_back(describe(*text) + " " + *flaw);
    addOverlaps(screen, lines);
    addStrays(screen, lines);
    return lines;
}
}

std::optional<vec2> ui::reach(const Node& node) {
    if (!takesTouches() || !node.active()) return {};
    // Besides the node's own widget, those below that listen are probed, so a frame is reached
    // through a key inside it. A label is reached by its own widget, through the key around it.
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
    // A name comes once for each reachable node that bears it, in drawing order.
    for (Widget* widget : shownWidgets()) {
        const Node& node = widget->node();
        if (!node.name.empty() && listens(node) && reach(node)) names.push_back(node.name);
    }
    return names;
}

void ui::reveal(const Node& node) {
    // Goes from the innermost list outwards and lays out after each move, so that the next list
    // works with current places.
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
    // Asks for active texts, not visible ones, so faded or scrolled texts count. A node without
    // one passes the question to the next of that name.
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

std::vector<std::string> ui::flawsInSight() {
    layout();
    return flawsIn(world().root(), [](Text& text) { return isVisible(text); });
}

std::vector<std::string> ui::flaws(Node& screen) {
    layout();
    // Also takes texts that are out of sight, unlike flawsInSight. This runs before the loop below
    // moves any list.
    auto lines = flawsIn(screen, [](Text& text) { return text.node().active() && poseOf(text).tint.a > 0; });
    for (auto& key : screen.findAll<Touchable>()) {
        Widget* widget = Widget::of(key->node());
        if (!key->node().active() || !widget || !isInput(*widget)) continue;
        // A key may just be scrolled away, so it gets a second try after its lists have moved.
        // They are not moved back.
        if (!reach(key->node())) reveal(key->node());
        if (!reach(key->node())) lines.push_back("a key in " + wayTo(key->node()) + " is out of reach");
    }
    return lines;
}
