/*
 * Moves the plate of a newly chosen mark from where the previous one was seen to its own place.
 * glideFrom() turns the old position into offsets in `away`, and a tween shrinks them to zero.
 * Until then window() limits what is seen to the plate, and paint() draws the covered words, the
 * plate and the passed words in that order.
 */
#include "engine/ui/widgets/mark.h"
#include "engine/core/template.h"
#include "engine/ui/draw_once.h"
#include "engine/ui/screen.h"
#include "engine/ui/widgets/touchable.h"

COMPONENT(Mark);

Ref<Mark> Mark::shownBelow(const Node& node) {
    for (auto& mark : node.findAll<Mark>())
        if (mark->node().active()) return mark;
    return {};
}

void Mark::glideFrom(Mark& before) {
    constexpr float seconds = 0.16f;
    const Node* own = &node();
    auto seen = [&](vec2 corner) {  // from this one's middle
        vec2 fromMiddle = (corner - before.extent / 2.f) * vec2(1, -1);
        return ui::localIn(own, ui::placeOf(&before.node(), fromMiddle)) * vec2(1, -1);
    };
    vec2 half = ui::sizeOf(own) / 2.f;
    // Offsets count from this mark's own corners, half its size from the middle. Among marks 100
    // wide, one lying 100 to the left gives -100 for both corners. `before.away` must be read
    // before it is reset below, so that an interrupted glide goes on from where its plate was
    // seen.
    Canvas::Bounds start{seen(before.away.low) + half, seen(before.extent + before.away.high) - half};
    if (before.glide) before.glide->cancel();
    before.away = {vec2(0), vec2(0)};

    covered = {};
    passed.clear();
    auto tab = node().findAbove<Toggle>();
    if (auto choice = node().findAbove<Choice>(); choice && tab) passAbove(*choice, *tab);
    auto move = [this, start](float left) { away = {start.low * left, start.high * left}; };
    // Sets the plate back at once, without waiting for the tween's first step.
    move(1);
    glide = tween(this, 1, 0, seconds, Ease::quadOut, move).realTime();
}

void Mark::passAbove(const Choice& choice, const Toggle& own) {
    if (own.Off) covered = Widget::of(*own.Off);
    for (auto& tab : choice.node().findAll<Toggle>()) {
        Widget* holder = Widget::of(tab->node());
        // The chosen tab gets layer 1 and the others 0, so its plate passes above its neighbours.
        holder->layer = tab.get() == &own;
        if (holder->layer) continue;
        for (auto& mark : tab->node().findAll<Mark>()) {
            ui::sizeOf(&mark->node());  // lays it out if it has never been seen
            passed.push_back(mark.get());
        }
        for (Widget* badge : holder->inside())
            if (&badge->node() != tab->Off.get()) passed.push_back(badge);
    }
}

std::optional<Canvas::Bounds> Mark::window() const {
    if (away.low == vec2(0) && away.high == vec2(0)) return {};
    return Canvas::Bounds{away.low, extent + away.high};
}

void Mark::paint(Canvas& canvas, const Ground&) {
    if (!node().active()) return;  // it lends its words to another
    const Canvas::Pose pose = canvas.pose;
    auto onItsWay = window();
    if (onItsWay && covered) ui::drawOnce(canvas, *covered);
    canvas.pose = pose;
    canvas.pose.at = pose(away.low);
    styles::look(plate).paint(canvas, extent + away.high - away.low, {});
    if (!onItsWay) return;
    const Canvas::Bounds clip = canvas.clip();
    // The passed words show only where the plate is, and still within the clip that held before,
    // which is restored afterwards.
    canvas.clip(pose.around(onItsWay->low, onItsWay->high).within(clip));
    for (auto& widget : passed)
        if (widget) ui::drawOnce(canvas, *widget);
    canvas.clip(clip);
}
