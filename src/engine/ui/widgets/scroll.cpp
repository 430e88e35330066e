#include "engine/ui/widgets/scroll.h"
#include "engine/core/world.h"
#include "engine/ui/screen.h"
#include <algorithm>
#include <cmath>

COMPONENT(Scroll);
COMPONENT(Strip);

namespace {
// Lists move in real time: a pause does not stop them. Shares are those of one frame.
constexpr float framesPerSecond = float(1 / World::frameLength);
constexpr float farthestBeyond = 160, keptSpeed = 0.95f, pull = 0.2f;
constexpr float flickSpeed = 400;  // units a second from which a short drag turns the page
}

float Slides::share() const { return range() > 0 ? std::clamp((scrolled - least) / range(), 0.f, 1.f) : 0; }
int Slides::page() const { return pageNear(scrolled); }

int Slides::pageNear(float units) const {
    auto nearest = std::ranges::min_element(stops, {}, [&](float stop) { return std::abs(stop - units); });
    return int(nearest - stops.begin());
}

float Slides::stopOf(int child) const { return stops.empty() ? 0 : stops[std::clamp(child, 0, int(stops.size()) - 1)]; }

void Slides::scrollTo(float units, bool glide) {
    askedFor = [units] { return units; };
    glidesThere = glide;
}

void Slides::scrollToShare(float share, bool glide) {
    askedFor = [this, share] { return least + range() * share; };
    glidesThere = glide;
}

void Slides::scrollToPage(int child, bool glide) {
    askedFor = [this, child] { return stopOf(child); };
    glidesThere = glide;
}

void Slides::reveal(const Node* inner, bool glide) {
    askedFor = [this, widget = inner->findBelow<Widget>()] {
        if (!widget) return scrolled;
        vec2 middle = widget->extent / 2.f;
        for (Widget* each = widget; each && each != this; each = each->above()) {
            if (each != widget && each->art > 0) middle *= each->extent.x / each->art;
            middle += each->corner;
        }
        return (middle - extent / 2.f)[axis()];
    };
    glidesThere = glide;
}

void Slides::nudge(float units) {
    if (held()) return;  // a hand that drags by the mouse's left button may brush the wheel
    const float from = goal.value_or(scrolled);
    goal = snaps ? stopOf(pageNear(from) + pagesFor(units)) : std::clamp(from + units, least, most);
    velocity = 0;
}

/// A notch of a wheel turns one page. A touchpad tells of many small steps, and some of them stray.
int Slides::pagesFor(float units) {
    pushed += units / unitsPerNotch;
    const float pages = std::round(pushed);
    pushed -= pages;
    return int(pages);
}

void Slides::shiftChildren(float contentLength, float viewLength) {
    stops.clear();
    for (Widget* child : flow) stops.push_back((child->corner + child->extent / 2.f)[axis()] - viewLength / 2);
    bool paged = snaps && !stops.empty();
    least = paged ? stops.front() : 0;
    most = std::max(least, paged ? stops.back() : contentLength - viewLength);
    if (askedFor) {
        goal = std::clamp(std::exchange(askedFor, nullptr)(), least, most);
        velocity = 0;
        if (!glidesThere) scrolled = *std::exchange(goal, {});
    }
    scrolled = std::clamp(scrolled, least - farthestBeyond, most + farthestBeyond);
    for (Widget* child : flow) child->corner[axis()] -= scrolled;
}

void Slides::onFrame() {
    seenSpeed = std::max(std::abs(velocity), seenSpeed * 0.85f);
    if (!held() && goal) {
        scrolled += (*goal - scrolled) * pull;
        if (std::abs(*goal - scrolled) < 0.25f) scrolled = *std::exchange(goal, {});
    } else if (!held()) runOut();
    if (snaps && toldPage != page()) onSnap(toldPage = page());
}

void Slides::runOut() {
    scrolled += velocity / framesPerSecond;
    float beyond = scrolled - (snaps ? stopOf(page()) : std::clamp(scrolled, least, most));
    velocity *= beyond == 0 ? keptSpeed : 0.5f;
    if (std::abs(velocity) < 10) velocity = 0;
    scrolled -= std::abs(beyond) < 0.25f ? beyond : beyond * pull;
}

/// `seenSpeed` goes on fading: who taps twice to stop a list means nothing that lies in it.
void Slides::onPointerDown(const Pointer&) { velocity = 0; }

void Slides::onDragBegin(const Pointer&) {
    if (!scrolls) return;
    underFinger = true;
    pageAtDrag = page();
    goal.reset();
}

void Slides::onDrag(const Pointer& pointer) {
    if (!held() && pointer.isFar()) onDragBegin(pointer);  // it has rested while another finger threw the list
    if (!held()) return;
    float step = across ? -pointer.delta.x : pointer.delta.y;
    float next = scrolled + step, beyond = next - std::clamp(next, least, most);
    scrolled += beyond * step > 0 ? 0.4f * step : step;
}

void Slides::onDragEnd(const Pointer& pointer) {
    if (!std::exchange(underFinger, false)) return;
    velocity = !inertia || pointer.cancelled ? 0 : across ? -pointer.speed.x : pointer.speed.y;
    if (velocity != 0) goal.reset();  // else it may go on to what has come in meanwhile, such as a chat's new line
    if (!snaps) return;
    bool flicked = page() == pageAtDrag && std::abs(velocity) > flickSpeed;
    goal = stopOf(page() + (!flicked ? 0 : velocity > 0 ? 1 : -1));
    velocity = 0;
}

/// Shadows and dots may hang out at the other two sides.
std::optional<Canvas::Bounds> Slides::window() const {
    vec2 margin = clips ? vec2(0) : across ? vec2(0, 100) : vec2(100, 0);
    return Canvas::Bounds{-margin, extent + margin};
}

Scroll::Scroll() : Slides(false) {
    h = Length::rest;
    side = {true, 0, -1};
}

float Scroll::arrange(float width, float height, bool put) {
    float length = arrangeInColumn(width, -1, false);
    if (!put) return length;
    arrangeInColumn(width, std::max(length, height), true);
    shiftChildren(length, height);
    return length;
}

float Strip::arrange(float width, float height, bool put) {
    float length = std::max(width, widthInRow()), tallest = arrangeInRow(length, height, put);
    if (put) shiftChildren(length, width);
    return tallest;
}
