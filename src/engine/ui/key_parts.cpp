/*
 * Works out which part of a widget is really painted, so that a touch or a check can tell a
 * drawing from its empty frame. Bounds are in the widget's own units, and an empty box stands for
 * nothing drawn.
 */
#include "engine/ui/key_parts.h"
#include "engine/ui/widgets/image.h"
#include "engine/ui/widgets/shapes.h"
#include "engine/ui/widgets/text.h"
#include <glm/common.hpp>

COMPONENT(PartOfKey);

namespace {
Canvas::Bounds around(const std::vector<Letter>& letters) {
    constexpr float ascent = 0.8f, descent = 0.2f;  // ems
    std::optional<Canvas::Bounds> all;
    for (const Letter& letter : letters) {
        // Letters without width, or not yet shown, must not widen the box.
        if (!letter.shown || letter.width() <= 0) continue;
        vec2 low = letter.pen - vec2(0, ascent * letter.size);
        vec2 high = letter.pen + vec2(letter.width(), descent * letter.size);
        all = all ? Canvas::Bounds{glm::min(all->low, low), glm::max(all->high, high)} : Canvas::Bounds{low, high};
    }
    return all.value_or(Canvas::Bounds{vec2(0), vec2(0)});
}

/// A picture keeps its form, and so may leave room beside it.
Canvas::Bounds around(Image& image) {
    vec2 own = image.nativeSize(), size = image.extent;
    if (own.x <= 0 || own.y <= 0) return {vec2(0), vec2(0)};
    // The smaller ratio fits the whole picture in: 200 by 100 in a frame of 100 by 100 becomes 100
    // by 50, centred from y 25 to 75.
    if (!image.covers && !image.stretches) size = own * std::min(size.x / own.x, size.y / own.y);
    return {(image.extent - size) / 2.f, (image.extent + size) / 2.f};
}
}

Canvas::Bounds ui::paintedBy(Widget& widget) {
    if (!widget.look.empty() || dynamic_cast<Icon*>(&widget) || dynamic_cast<Stars*>(&widget))
        return {vec2(0), widget.extent};
    if (auto* text = dynamic_cast<Text*>(&widget)) return around(text->placedLetters());
    if (auto* image = dynamic_cast<Image*>(&widget)) return around(*image);
    return {vec2(0), vec2(0)};
}

// Low edges belong to the box and high ones do not, so a spot on a shared edge is held by one
// neighbour.
bool ui::holds(const Canvas::Bounds& bounds, vec2 spot) {
    return spot.x >= bounds.low.x && spot.y >= bounds.low.y && spot.x < bounds.high.x && spot.y < bounds.high.y;
}
