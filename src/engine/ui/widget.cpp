#include "engine/ui/widget.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/data/files.h"
#include "engine/data/text.h"
#include <algorithm>
#include <cmath>

COMPONENT(Box);
COMPONENT(Row);
COMPONENT(Column);
COMPONENT(Grid);
COMPONENT(Scroll);
COMPONENT(Strip);
COMPONENT(Text);
COMPONENT(Icon);
COMPONENT(Image);
COMPONENT(Ring);
COMPONENT(Stars);
COMPONENT(Confetti);
COMPONENT(Touchable);
COMPONENT(Toggle);
COMPONENT(Choice);

float (*ui::textWidth)(const std::string&, Font, float) = [](const std::string& text, Font, float size) {
    return text.size() * size * 0.5f;
};
const Texture* (*ui::sprite)(const std::string&) = [](const std::string&) -> const Texture* { return nullptr; };

ScreenSize& ui::screen() {
    static ScreenSize screen;
    return screen;
}
void ui::setScreen(vec2 pixels, Insets safe) {
    float scale = std::min(pixels.x / 768, pixels.y / 1366);
    screen() = {
        pixels, pixels / scale, {safe.left / scale, safe.top / scale, safe.right / scale, safe.bottom / scale}, scale};
}

/// Widgets without one above fill the canvas; those of higher layers come last.
static std::vector<Widget*> screens() {
    std::vector<Widget*> all;
    std::function<void(Node&)> look = [&](Node& node) {
        for (Node* child : node.childList()) {
            if (!child->shown()) continue;
            if (Widget* widget = Widget::of(*child)) all.push_back(widget);
            else look(*child);
        }
    };
    look(world().root());
    std::stable_sort(all.begin(), all.end(), [](auto* a, auto* b) { return a->layer < b->layer; });
    return all;
}

bool ui::reload() {
    static std::string known;
    std::string now;
    resources().read("Styles.xml", now);
    bool changed = !known.empty() && now != known && !now.empty();
    if (changed) styles::load(now);
    known = now;
    return reloadTemplates() || changed;
}

void ui::layout() {
    for (Widget* widget : screens()) widget->gather(), widget->place({0, 0}, screen().size);
}

Canvas::Pose Widget::poseIn(const Canvas::Pose& outer) const {
    const Node& n = node();
    float turn = glm::radians(-n.angles.z), c = std::cos(turn), s = std::sin(turn);
    if (n.angles.z == 0) c = 1, s = 0;
    Canvas::Pose pose = outer;
    vec2 middle = outer(corner + extent / 2.f + vec2(n.position.x, -n.position.y));
    pose.x = (outer.x * c + outer.y * s) * n.scale.x, pose.y = (outer.y * c - outer.x * s) * n.scale.y;
    pose.at = middle - pose.x * extent.x / 2.f - pose.y * extent.y / 2.f;
    return pose;
}
static Canvas::Pose artPose(const Widget& widget, Canvas::Pose pose) {
    if (widget.art <= 0) return pose;
    float scale = widget.extent.x / widget.art;
    pose.x *= scale, pose.y *= scale, pose.sharp *= scale;
    return pose;
}

static void paintLook(Canvas& canvas, const Look& look, vec2 size, float fill) {
    if (fill <= 0) return;
    vec2 shown(std::max(size.x * std::min(fill, 1.f), fill < 1 ? std::min(size.x, size.y) : 0.f), size.y);
    if (look.shadowBlur > 0)
        canvas.shadow({{0, 0}, shown + vec2(0, look.lip), look.radius}, look.shadowDown, look.shadowBlur,
                      look.shadowColour);
    if (look.tail > 0) {  // a corner of a square looks out below
        const Canvas::Pose before = canvas.pose;
        float half = look.tail / 2, turned = 0.7071f;
        canvas.pose.at = before(vec2(shown.x / 2, shown.y - half / 2));
        canvas.pose.x = (before.x + before.y) * turned, canvas.pose.y = (before.y - before.x) * turned;
        canvas.box({vec2(-half), vec2(look.tail), 5}, look.bottom);
        canvas.pose = before;
    }
    if (look.lip > 0) canvas.box({{0, look.lip}, shown, look.radius}, look.lipColour);
    if (look.filled) canvas.box({{0, 0}, shown, look.radius}, look.top, look.bottom, look.edge, look.edgeColour);
}

/// What is shown inside now, lowest first. Not the list that layout left behind: some of it may be gone.
static std::vector<Widget*> inOrder(const Widget& widget) {
    std::vector<Widget*> all;
    bool layered = false;
    for (Node* child : widget.node().childList())
        if (Widget* inside = child->shown() ? Widget::of(*child) : nullptr)
            all.push_back(inside), layered |= inside->layer != 0;
    if (layered) std::stable_sort(all.begin(), all.end(), [](auto* a, auto* b) { return a->layer < b->layer; });
    return all;
}

static void draw(Canvas& canvas, Widget& widget, const Ground& around) {
    if (widget.alpha <= 0) return;
    const Canvas::Pose before = canvas.pose;
    canvas.pose = widget.poseIn(before);
    if (auto& cut = canvas.clip()) {  // rows of a list that are out of sight cost nothing
        vec2 low = canvas.pose({-80, -80}), high = canvas.pose(widget.extent + 80.f);
        if (high.y < cut->low.y || low.y > cut->high.y || high.x < cut->low.x || low.x > cut->high.x) {
            canvas.pose = before;
            return;
        }
    }
    canvas.pose.alpha *= widget.alpha, canvas.pose.grey |= widget.grey;
    Ground ground = around;
    if (!widget.look.empty()) {
        std::string name = widget.look;
        if (auto touch = widget.node().find<Touchable>(); touch && touch->locked)
            name = name.substr(0, name.find('.')) + ".grey";
        if (auto* look = styles::look(name)) {
            paintLook(canvas, *look, widget.extent, widget.fill);
            if (look->hasInk) ground = look->ground;
        } else logs::error("Styles.xml has no look " + name), widget.look.clear();
    }
    widget.paint(canvas, ground);
    auto outside = canvas.clip();
    auto* slides = dynamic_cast<Slides*>(&widget);
    if (slides) {  // shadows may hang out at the other sides
        vec2 a = canvas.pose({0, 0}), b = canvas.pose(widget.extent);
        canvas.clip(slides->across ? Canvas::Bounds{{a.x, 0}, {b.x, 1e5}} : Canvas::Bounds{{0, a.y}, {1e5, b.y}});
    }
    canvas.pose = artPose(widget, canvas.pose);
    for (Widget* child : inOrder(widget)) draw(canvas, *child, ground);
    if (slides) canvas.unclip(outside);
    canvas.pose = before;
}

void ui::draw(Canvas& canvas) {
    auto& s = screen();
    canvas.pose = {{s.scale, 0}, {0, s.scale}, {0, 0}, 1, false, s.scale};
    const Ground scene;
    for (Widget* widget : screens()) ::draw(canvas, *widget, scene);
}

float Icon::contentWidth() {
    if (size > 0) return size;
    auto beside = node().parent() ? node().parent()->findBelow<Text>() : nullptr;
    return size = beside ? std::round(beside->sizeNow() * 1.2f) : 44;
}
void Icon::paint(Canvas& canvas, const Ground& ground) {
    Colour top = ground.ink, bottom = ground.ink, below;
    if (size_t end = colour.find(' '); !colour.empty()) {
        styles::colour(colour.substr(0, end), top), bottom = top;
        if (end != std::string::npos) styles::colour(colour.substr(end + 1), bottom);
    }
    auto* glyph = styles::icon(is);
    Font font = glyph ? Font::Icons : Font::Display;
    if (!glyph) glyph = &is;
    vec2 pen = extent / 2.f + vec2(-canvas.width(*glyph, font, size) / 2, 0.375f * size);
    if (!under.empty() && styles::colour(under, below))
        top.value = glm::mix(glm::vec4(top.value), glm::vec4(255), 0.18f),
        canvas.text(*glyph, pen + vec2(0, 3), font, size, {below, below});
    canvas.text(*glyph, pen, font, size, {top, bottom, outline, ground.outline, outline});
}
void Image::paint(Canvas& canvas, const Ground&) {
    if (auto* picture = sprite.empty() ? nullptr : ui::sprite(sprite)) {
        vec2 own(picture->width, picture->height),
            shown = own * std::min(extent.x / own.x, extent.y / own.y);  // keeps its form
        canvas.picture({(extent - shown) / 2.f, shown, round}, *picture);
    }
}
void Ring::paint(Canvas& canvas, const Ground&) {
    Colour lit, dark;
    styles::colour(colour, lit), styles::colour("well/70", dark);
    float radius = extent.x / 2 - thick / 2 - 8;
    canvas.ring(extent / 2.f, radius, thick + 16, 1, dark);
    canvas.ring(extent / 2.f, radius, thick, left ? -fill : fill, lit);
}

void Stars::paint(Canvas& canvas, const Ground& ground) {
    Colour on, off;
    styles::colour("star", on), styles::colour(ground.outlined ? "star.dark" : "star.light", off);
    for (int i = 0; i < of; ++i) {
        Colour colour = i < lit ? on : off;
        canvas.text(*styles::icon("star"), vec2(size * 1.3f * i, extent.y / 2 + 0.375f * size), Font::Icons, size,
                    {colour, colour});
    }
}
void Confetti::paint(Canvas& canvas, const Ground&) {
    static const char* const colours[] = {"red", "green", "blue", "purple", "section", "white"};
    const Canvas::Pose before = canvas.pose;
    Random random(7);
    for (int i = 0; i < count; ++i) {
        float x = random.share(), y = random.share(), fall = random.between(0.04f, 0.09f),
              turn = random.between(0, 360), wide = random.between(10, 24);
        y = std::fmod(y + fall * float(world().clocks.game), 1.0f),
        turn = glm::radians(turn + 60 * float(world().clocks.game));
        vec2 at = before(vec2(x, y) * extent), a(std::cos(turn), std::sin(turn));
        float scale = glm::length(before.x);
        canvas.pose.x = a * scale, canvas.pose.y = vec2(-a.y, a.x) * scale, canvas.pose.at = at;
        Colour colour;
        styles::colour(colours[i % 6], colour);
        canvas.box({{-wide / 2, -6}, {wide, 12}, 4}, colour);
    }
    canvas.pose = before;
}

// Touches

static Widget* hitIn(Widget& widget, vec2 pixel, const Canvas::Pose& outer) {
    if (!widget.takesInput) return nullptr;
    Canvas::Pose pose = widget.poseIn(outer);
    float area = pose.x.x * pose.y.y - pose.x.y * pose.y.x;
    if (std::abs(area) < 1e-6f) return nullptr;
    vec2 d = pixel - pose.at, local((d.x * pose.y.y - d.y * pose.y.x) / area, (d.y * pose.x.x - d.x * pose.x.y) / area);
    auto within = [&](float more) {
        return local.x >= -more && local.y >= -more && local.x < widget.extent.x + more &&
               local.y < widget.extent.y + more;
    };
    bool slides = dynamic_cast<Slides*>(&widget);
    if (slides && !within(0)) return nullptr;
    Canvas::Pose inner = artPose(widget, pose);
    auto all = inOrder(widget);
    for (size_t i = all.size(); i--;)
        if (Widget* found = hitIn(*all[i], pixel, inner)) return found;
    bool touchable = bool(widget.node().find<Touchable>().get());
    float more = touchable ? std::max(0.f, (88 - std::min(widget.extent.x, widget.extent.y)) / 2)
                           : 0;  // small ones reach further
    return (touchable || !widget.look.empty() || slides) && within(more) ? &widget : nullptr;
}
Widget* ui::hit(vec2 point) {
    auto all = screens();
    for (size_t i = all.size(); i--;)
        if (Widget* found = hitIn(*all[i], point, {})) return found;
    return nullptr;
}
Touchable* ui::touched(vec2 point) {
    Widget* under = world().inputLocks ? nullptr : hit(point);
    return under ? under->node().findAbove<Touchable>() : nullptr;
}
vec2 ui::middleOf(const Widget& widget) {
    std::vector<const Widget*> way;
    for (const Widget* at = &widget; at; at = at->node().parent() ? Widget::of(*at->node().parent()) : nullptr)
        way.push_back(at);
    Canvas::Pose pose;
    for (size_t i = way.size(); i--;) {
        pose = way[i]->poseIn(pose);
        if (i) pose = artPose(*way[i], pose);
    }
    return pose(widget.extent / 2.f);
}

void ui::finger(vec2 point, bool down, int which) {
    struct Finger {
        Ref<Touchable> held;
        Ref<Widget> under;
        Ref<Slides> list;
        vec2 start, last;
        bool down = false, moved = false;
    };
    static Finger fingers[10];
    Finger& f = fingers[which];
    if (down && !f.down) {
        f = {touched(point), world().inputLocks ? nullptr : hit(point), nullptr, point, point, true};
        if (f.held) f.held->pressed(true);
        return;
    }
    vec2 way = point - f.last, all = point - f.start;
    f.last = point;
    if (!f.moved && glm::length(all) > 12) {
        f.moved = true;
        for (Node* up = f.under ? &f.under->node() : nullptr; up && !f.list; up = up->parent())
            if (auto slides = up->find<Slides>(); slides && slides->across == (std::abs(all.x) > std::abs(all.y)))
                f.list = slides;
        if (f.list) f.list->hold(true);
        if (f.list && f.held) f.held->pressed(false), f.held = nullptr;  // the list takes over
    }
    if (f.moved && f.list) f.list->drag(way);
    else if (f.moved && f.held) f.held->onDrag({way.x, -way.y});
    if (down) return;
    if (f.list) f.list->hold(false);
    if (f.held) {
        f.held->pressed(false);
        if (touched(point) == f.held.get()) f.held->tap();
    }
    f = {};
}

void Touchable::tap() {
    if (!press.empty() && !callAction(&node(), press, argument.empty() ? node().name : argument))
        logs::error("press of " + node().name + ": nothing above offers " + press);
    onTap();
}
void Touchable::pressed(bool down) {
    scaleTo(&node(), down ? grows : 1, 0.1f, Ease::quadOut);
    onHold(down);
}

void Toggle::set(bool next) {
    on = next;
    if (On) On->show(on);
    if (Off) Off->show(!on);
    if (shows.empty()) return;
    for (Node* up = &node(); up; up = up->parent())
        if (auto page = up->findNode(shows)) return page->show(on);
    logs::error(node().name + " shows " + shows + ", which is not there");
}
void Toggle::tap() {
    auto choice = node().parent() ? node().parent()->findAbove<Choice>() : nullptr;
    if (choice) choice->choose(this);
    else set(!on);
    Touchable::tap();
    onChange(on);
}
void Choice::onCreate() {
    auto all = node().findAll<Toggle>();
    if (std::none_of(all.begin(), all.end(), [](auto& each) { return each->on; }) && all[0]) all[0]->on = true;
}
void Choice::choose(Toggle* chosen) {
    int index = 0;
    for (auto& each : node().findAll<Toggle>()) {
        each->set(each.get() == chosen);
        if (each.get() == chosen) onChange(index);
        ++index;
    }
}

// Motion

void Widget::onShow() {
    Node* n = &node();
    auto slide = [&](vec3 from) {
        n->position = from;
        moveTo(n, {0, 0, 0}, 0.2f, Ease::quadOut);
    };
    if (enter == "pop") n->scale = vec3(0), scaleTo(n, 1, 0.3f, Ease::backOut);
    if (enter == "top") slide({0, 240, 0});
    if (enter == "bottom") slide({0, -240, 0});
    if (enter == "left") slide({-240, 0, 0});
    if (enter == "right") slide({240, 0, 0});
    if (enter == "pulse")
        tween(n, 1, 1.05f, 1, Ease::quadInOut, [n](float scale) { n->scale = vec3(scale); }).repeat(true);
    if (enter != "rows") return;
    float delay = 0;
    for (Node* child : n->childList())
        if (Widget* row = of(*child)) {
            row->alpha = 0, child->position.y = -60;
            fadeTo(row, 1, 0.2f).delay(delay), moveTo(child, {0, 0, 0}, 0.2f, Ease::quadOut).delay(delay);
            delay += 0.04f;
        }
}
Tween fadeTo(Widget* widget, float alpha, float seconds, Ease ease) {
    return tween(&widget->node(), widget->alpha, alpha, seconds, ease,
                 [widget](float value) { widget->alpha = value; });
}
Tween countTo(Text* text, float from, float to, const std::string& format, float seconds) {
    return tween(&text->node(), from, to, seconds, Ease::quadOut,
                 [=](float value) { text->text = formatText(format, value); });
}
