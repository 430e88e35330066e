#include "engine/ui/widgets/touchable.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/ui/screen.h"
#include "engine/ui/widgets/mark.h"
#include <algorithm>

COMPONENT(Touchable);
COMPONENT(Toggle);
COMPONENT(Choice);
COMPONENT(TouchArea);

void Touchable::onPointerDown(const Pointer&) {
    if (++fingers == 1) pressed(true);
}

void Touchable::onPointerUp(const Pointer& pointer) {
    if (fingers == 0 || --fingers > 0) return;
    bool stillOnIt = pointer.isTap && ui::listenerAt(ui::pointAt(pointer.place())) == &node();
    pressed(false);
    if (!stillOnIt) return;
    auto choice = node().findAbove<Choice>();
    Ref<Node> marked = choice ? &choice->node() : &node();
    auto before = Mark::shownBelow(*marked);
    tap();
    if (!before || !marked) return;
    if (auto now = Mark::shownBelow(*marked); now && now != before) now->glideFrom(*before);
}

void Touchable::pressed(bool down) {
    if (grows != 1) scaleTo(&node(), down ? grows : 1, 0.1f, Ease::quadOut).realTime();
    onHold(down);
}

void Touchable::tap() {
    if (!press.empty() && !callAction(&node(), press, argument.empty() ? node().name : argument))
        logs::error("press of " + node().name + ": nothing above offers " + press);
    onTap();
}

void Toggle::set(bool next) {
    on = next;
    if (On) On->show(on);
    if (OnMark) OnMark->show(on);
    if (Off) Off->show(!on);
    if (shows.empty()) return;
    for (Node* up = &node(); up; up = up->parent())
        if (auto page = up->findNode(shows)) return page->show(on);
    logs::error(node().name + " shows " + shows + ", which is not there");
}

void Toggle::change(bool next) {
    if (on == next) return;
    set(next);
    onChange(next);
}

void Toggle::tap() {
    tapped();
    if (auto choice = node().findAbove<Choice>()) choice->choose(this);
    else change(!on);
    Touchable::tap();
}

int Choice::chosen() const {
    auto toggles = node().findAll<Toggle>();
    auto lit = std::ranges::find_if(toggles, [](auto& toggle) { return toggle->on; });
    return lit == toggles.end() ? -1 : int(lit - toggles.begin());
}

void Choice::choose(int index) { choose(node().findAll<Toggle>()[index].get()); }

void Choice::choose(Toggle* toggle) {
    if (!toggle || toggle->on) return;
    for (auto& other : node().findAll<Toggle>())
        if (other.get() != toggle) other->change(false);
    toggle->change(true);
    onChange(chosen());
}

void Choice::onCreate() {
    if (auto first = node().findBelow<Toggle>(); first && chosen() < 0) first->on = true;
}

TouchArea::TouchArea() {
    w = h = Length::rest;
    blocks = true;
}
