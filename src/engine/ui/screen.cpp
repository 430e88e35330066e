/*
 * Holds the screen's size in canvas units, and lays out, orders and paints the widgets on it. A
 * layout places the outermost widgets first and then shifts those that follow something; a draw
 * gathers the veils, then paints the canvases from back to front. Conversions between screen,
 * canvas and widget units run through the poses of a widget's holders. A question about a node
 * whose widget has no valid place yet triggers a layout of its whole screen first.
 */
#include "engine/ui/screen.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/ui/draw_once.h"
#include "engine/ui/widgets/touchable.h"
#include <algorithm>

namespace {
constexpr vec2 leastSize{768, 1366};
constexpr float overhang = 120;  // how far shadows and pinned parts may reach beyond a widget that is culled
ScreenSize current;

/// Sorts by draw order, within one by arrival, and then as the tree is walked.
std::vector<int> rankOf(const Widget& widget) {
    std::vector<int> rank;
    for (const Node* node = &widget.node(); node->parent(); node = node->parent()) rank.push_back(int(node->index()));
    // The nearest widget with an arrival of its own counts, or else the outermost one.
    const Widget* arrived = &widget;
    while (!arrived->arrival && arrived->above()) arrived = arrived->above();
    rank.push_back(arrived->arrival);
    rank.push_back(widget.drawOrder());
    // Collected from the widget upwards, so it is turned around: draw order 2, arrival 5, second
    // child of a first child gives {2, 5, 0, 1}. With equal order and arrival a holder sorts
    // before what it holds, as its list is the shorter.
    std::ranges::reverse(rank);
    return rank;
}

// Recurses up to the outermost widget, which starts from `canvas`, and applies the holders' poses
// on the way back down.
Canvas::Pose poseAround(const Widget& widget, const Canvas::Pose& canvas = {}) {
    Widget* holder = widget.above();
    return holder ? holder->poseInside(holder->poseIn(poseAround(*holder, canvas))) : canvas;
}

void layOut(Widget& screen, const Node* evenIfHidden = nullptr) {
    screen.gather(evenIfHidden);
    // What follows something takes the size it wants; any other screen fills the whole canvas.
    if (!screen.follows) return screen.place(vec2(0), current.size);
    screen.place(vec2(0), {screen.wanted(), screen.heightIn(screen.wanted())});
}

/// From where layout has put the widget's pivot to a place, in the units of what holds it, y down.
vec2 wayTo(const Widget& widget, vec2 place) {
    vec2 pivot = widget.corner + widget.extent * widget.pivot.share();
    // If the holder's pose can't be undone, the way is zero and the widget stays where it is.
    return poseAround(widget).back(ui::pointAt(place)).value_or(pivot) - pivot;
}

// The way is measured from the present corner, so following again adds nothing while all else
// stays put. `placedWidget` needs this, as it also moves followers that it has not laid out anew.
void follow(Widget& widget) {
    guarded("follows", [&] { widget.corner += wayTo(widget, widget.follows()); });
}

/// The widget that a node stands for, with a valid place.
Widget* placedWidget(const Node* node) {
    // The nearest widget at or above the node. Without one the result is null, and callers fall
    // back on the canvas itself.
    Widget* widget = nullptr;
    for (; node && !widget; node = node->parent()) widget = Widget::of(*node);
    if (!widget || widget->placed()) return widget;
    Widget* screen = widget;
    while (Widget* holder = screen->above()) screen = holder;
    // Layout runs from the outermost widget down, and naming the node gives it a place even while
    // it is hidden.
    layOut(*screen, &widget->node());
    if (!widget->node().active()) layOut(*screen);  // its siblings close the gap again
    for (Widget* follower : Widget::all())
        if (follower->follows && follower->node().active()) follow(*follower);
    return widget;
}

const Look& lookOf(const Widget& widget) {
    auto touchable = widget.node().find<Touchable>();
    if (!touchable || !touchable->locked) return styles::look(widget.look);
    // A locked "button.red" turns into "button.grey", and so does a plain "button", since without
    // a dot the whole name is kept.
    std::string locked = widget.look.substr(0, widget.look.find('.')) + ".grey";
    return styles::look(styles::hasLook(locked) ? locked : widget.look);
}

// `paint` hands the ground down from holder to child, but a canvas drawn by itself has to find it
// among its holders.
Ground groundUnder(const Widget& widget) {
    for (Widget* holder = widget.above(); holder; holder = holder->above())
        if (!holder->look.empty() && lookOf(*holder).ground) return *lookOf(*holder).ground;
    return {};
}

/// A dark, clear box as large as the screen dims what lies below it.
struct Veil {
    const Widget* widget;
    float cover;
    float shown = 1;  ///< share of its cover
};
// Rebuilt by each `draw`. A widget that isn't listed paints its look at full strength.
std::vector<Veil> veils;

float coverOfVeil(const Widget& widget) {
    constexpr int dark = 64;
    if (widget.look.empty() || glm::any(glm::lessThan(widget.extent, current.size))) return 0;
    if (widget.fill <= 0 || !widget.node().active()) return 0;
    const Look& look = styles::look(widget.look);
    auto colour = look.top.value;
    if (!look.filled || look.top != look.bottom || colour.a == 255 || std::max({colour.r, colour.g, colour.b}) > dark)
        return 0;
    // Half a tint over a colour of alpha 128 covers about a quarter.
    return ui::poseOf(widget).tint.a * float(colour.a) / 255;
}

/// Veils over veils would end in black. So only the topmost dims, and one below it at most adds what that lacks.
void gatherVeils() {
    veils.clear();
    for (Widget* widget : Widget::all())
        if (float cover = coverOfVeil(*widget); cover > 0) veils.push_back({widget, cover});
    // A single veil would be shown in full anyway.
    if (veils.size() < 2) return veils.clear();
    std::ranges::sort(veils, std::greater{}, [](const Veil& veil) { return rankOf(*veil.widget); });
    float above = 0;
    for (Veil& veil : veils) {
        float together = std::max(above, veil.cover);
        // With 0.5 on top and 0.8 below, the lower is shown at 0.3 / 0.5 / 0.8 = 0.75. It then
        // covers 0.6, and both together let through 0.5 * 0.4 = 0.2, just as 0.8 alone would. The
        // test keeps a full cover above from dividing by zero.
        veil.shown = above < 1 ? (together - above) / (1 - above) / veil.cover : 0;
        above = together;
    }
}

void paintLook(Canvas& canvas, const Widget& widget, const Look& look) {
    auto veil = std::ranges::find(veils, &widget, &Veil::widget);
    if (veil != veils.end()) canvas.pose.tint.a *= veil->shown;
    look.paint(canvas, widget.extent, {widget.fill, widget.fills});
}

void paint(Canvas& canvas, Widget& widget, const Canvas::Pose& outer, Ground ground, bool inWindow) {
    const Canvas::Pose pose = canvas.pose = widget.poseIn(outer);
    if (pose.tint.a <= 0) return;
    // Tests just the direct children of a window; one that is culled takes all it holds with it.
    if (inWindow && !pose.around(vec2(-overhang), widget.extent + overhang).overlaps(canvas.clip())) return;
    if (!widget.look.empty()) {
        const Look& look = lookOf(widget);
        paintLook(canvas, widget, look);
        // `paintLook` may have weakened the tint for a veil, which must not fade the widget's own
        // content.
        canvas.pose = pose;
        ground = look.ground.value_or(ground);
    }
    widget.paint(canvas, ground);
    const Canvas::Bounds outerClip = canvas.clip();
    auto window = widget.window();
    // Cut to the outer clip, so a nested window can't show more than the one around it. The old
    // clip returns below for the siblings.
    if (window) canvas.clip(pose.around(window->low, window->high).within(outerClip));
    const Canvas::Pose inner = widget.poseInside(pose);
    for (Widget* child : widget.inside()) paint(canvas, *child, inner, ground, window.has_value());
    if (window) canvas.clip(outerClip);
}
}

void ui::start() {
    current = {};
    fonts::forgetAll();
    sprites::forgetAll();
    styles::load();
    addForAttribute("press", "Touchable");
    world().layout = layout;
}

const ScreenSize& ui::screen() { return current; }

void ui::setScreen(vec2 pixels, Insets safe) {
    pixels = {std::max(1.f, pixels.x), std::max(1.f, pixels.y)};
    // The smaller ratio wins, so neither side falls below `leastSize`: 1080 x 2400 pixels give a
    // scale of 1.40625 and a canvas of 768 x 1706.7 units.
    float scale = std::min(pixels.x / leastSize.x, pixels.y / leastSize.y);
    Insets safeInUnits{safe.left / scale, safe.top / scale, safe.right / scale, safe.bottom / scale};
    current = {pixels, pixels / scale, safeInUnits, scale};
}

bool ui::reload() {
    styles::load();
    return reloadTemplates();
}

std::vector<Widget*> ui::canvases() {
    std::vector<std::pair<std::vector<int>, Widget*>> found;
    // A widget with an order is a canvas even inside another widget.
    for (Widget* widget : Widget::all())
        if (widget->node().active() && (widget->order || !widget->above())) found.emplace_back(rankOf(*widget), widget);
    std::ranges::sort(found);
    std::vector<Widget*> sorted;
    for (auto& [rank, widget] : found) sorted.push_back(widget);
    return sorted;
}

void ui::layout() {
    RefList<Widget> followers;
    for (Widget* widget : Widget::all()) {
        if (!widget->node().active()) continue;
        if (!widget->above()) guarded("layout", [&] { layOut(*widget); });
        if (widget->follows) followers.push_back(widget);
    }
    // Followers wait until the outermost widgets are laid out, since their targets may lie on
    // another screen.
    for (auto& widget : followers) follow(*widget);
}

void ui::draw(Canvas& canvas) {
    // Comes before any painting, as the strength of a lower veil depends on those above it.
    gatherVeils();
    for (Widget* widget : canvases()) drawOnce(canvas, *widget);
}

void ui::drawOnce(Canvas& canvas, Widget& widget) {
    const Canvas::Pose toPixels{.x = {current.scale, 0}, .y = {0, current.scale}, .sharp = current.scale};
    paint(canvas, widget, poseAround(widget, toPixels), groundUnder(widget), false);
}

vec2 ui::placeAt(vec2 screenPosition) { return screenPosition - current.size / 2.f; }
vec2 ui::screenPositionAt(vec2 place) { return place + current.size / 2.f; }
// A place counts from the middle with y up, a point from the upper left with y down: on 768 x 1366
// units, place (100, 200) is point (484, 483).
vec2 ui::pointAt(vec2 place) { return vec2(place.x, -place.y) + current.size / 2.f; }
vec2 ui::placeAtPoint(vec2 point) { return (point - current.size / 2.f) * vec2(1, -1); }

Canvas::Pose ui::poseOf(const Widget& widget) { return widget.poseIn(poseAround(widget)); }

vec2 ui::placeOf(const Node* node) { return placeOf(node, vec2(0)); }

vec2 ui::placeOf(const Node* node, vec2 local) {
    Widget* widget = placedWidget(node);
    // `local` counts from the widget's middle with y up, hence the flip.
    return widget ? placeAtPoint(poseOf(*widget)(widget->extent / 2.f + vec2(local.x, -local.y))) : local;
}

vec2 ui::localIn(const Node* node, vec2 place) {
    Widget* widget = placedWidget(node);
    if (!widget) return place;
    vec2 middle = widget->extent / 2.f;
    return (poseOf(*widget).back(pointAt(place)).value_or(middle) - middle) * vec2(1, -1);
}

vec2 ui::sizeOf(const Node* node) {
    Widget* widget = placedWidget(node);
    return widget ? widget->extent : current.size;
}

// The result is the whole offset from where layout put the pivot, not a step from the node's
// present position, so `setPlace` assigns it.
vec3 ui::positionFor(const Node* node, vec2 place) {
    Widget* widget = placedWidget(node);
    return {widget ? wayTo(*widget, place) * vec2(1, -1) : place, 0};
}

void ui::setPlace(Node* node, vec2 place) { node->position = positionFor(node, place); }

Tween ui::flyTo(Node* node, vec2 place, float seconds, Ease ease) {
    // The target is worked out once, at the call; a layout during the flight doesn't correct it.
    return moveTo(node, positionFor(node, place), seconds, ease);
}
