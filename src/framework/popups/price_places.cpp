/*
 * Keeps the finger that has just tapped off the prices of what opens next. One part shifts a whole
 * panel by the smallest way that frees the tap, the other pads the lower end of its widget. Both
 * do nothing without a latest tap, and measure right after a layout, with y growing downwards.
 */
#include "framework/popups/price_places.h"
#include "core/events.h"
#include "engine/ui/screen.h"
#include "engine/ui/second_tap.h"
#include "engine/ui/widgets/scroll.h"
#include "engine/ui/widgets/touchable.h"
#include <algorithm>
#include <cmath>

COMPONENT(EndsAboveTap);

namespace {
constexpr float hand = 44;  // units by which taps at one place differ

/// As it will lie once its popup has popped in.
Canvas::Bounds restingBounds(const Widget& widget) {
    vec2 corner(0);
    for (auto* part = &widget; part; part = part->above()) corner += part->corner;
    return {corner, corner + widget.extent};
}

bool isPrice(const Touchable& key) {
    const Node& node = key.node();
    return key.active() && node.findAbove<LosesSecondTap>() && !node.findAbove<Slides>() && node.name != "CloseBtn";
}
}

void keepPricesFromTap(Widget& panel) {
    constexpr float margin = 60;  // to the screen's ends
    const auto tap = ui::latestTap();
    if (!tap) return;
    ui::layout();
    // A node's y grows upwards, the layout's downwards: hence the minus here and at the end.
    auto boundsNow = [lowered = vec2(0, -panel.node().position.y)](const Widget& widget) {
        auto [low, high] = restingBounds(widget);
        return Canvas::Bounds{low + lowered, high + lowered};
    };
    std::vector<Canvas::Bounds> prices;
    std::vector<float> ways{0};  // down
    for (auto& key : panel.node().findAll<Touchable>()) {
        const Widget* widget = Widget::of(key->node());
        if (!widget || !isPrice(*key)) continue;
        auto [low, high] = boundsNow(*widget);
        if (tap->x <= low.x - hand || tap->x >= high.x + hand) continue;
        prices.push_back({low - hand, high + hand});
        // Up until the price's lower end clears the tap, or down until its upper end does. With a
        // tap at 500 and a price from 480 to 540 these are -84 and 64.
        ways.insert(ways.end(), {std::floor(tap->y - high.y - hand), std::ceil(tap->y - low.y + hand)});
    }
    const auto [top, bottom] = boundsNow(panel);
    const float mostUp = std::min(margin - top.y, 0.f),
                mostDown = std::max(ui::screen().size.y - margin - bottom.y, 0.f);
    // A way that clears one price may bring another under the finger, so each is tried against
    // all.
    std::erase_if(ways, [&](float way) {
        auto liesThere = [&](auto& price) { return tap->y > price.low.y + way && tap->y < price.high.y + way; };
        return way < mostUp || way > mostDown || std::ranges::any_of(prices, liesThere);
    });
    // Where it need not move, it stays. Else the finger stays above it: a tap beside the panel would close it.
    auto badness = [&](float way) { return std::pair(way != 0 && tap->y > bottom.y + way, std::abs(way)); };
    // False sorts before true. If the panel ends at 560, -84 would leave the tap below it, so 64
    // wins. With no way left the panel stays.
    if (!ways.empty()) panel.node().position.y -= std::ranges::min(ways, {}, badness);
}

void EndsAboveTap::onFirstFrame() {
    constexpr float price = 100;  // high
    auto widget = Widget::of(node());
    const auto tap = ui::latestTap();
    if (!tap) return;
    ui::layout();
    const float end = restingBounds(*widget).high.y;
    if (tap->y < end - price - hand) return;
    // With the end at 1000 and a tap at 900 the pad is 144, which is 44 above the finger.
    widget->pad.bottom = std::max(end - (tap->y - hand), 0.f);
    ZubEvents::popupShowedEvent.add(this, [widget](const std::string&) { widget->pad.bottom = 0; });
}
