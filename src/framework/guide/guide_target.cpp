#include "framework/guide/guide_target.h"
#include "engine/ui/canvas/canvas.h"
#include "engine/ui/style.h"
#include "framework/buttons/button.h"

COMPONENT(GuideLight);

namespace {
constexpr float rim = 12;  // of light around a key
constexpr float handLength = 150, handSide = 110;
constexpr float onTheKey = 12;         // how far the fingertip reaches over its edge
constexpr float clearOfTheWords = 32;  // farther to the right for a hand from above, whose fingertip lies among them
constexpr float wideKey = 180;         // half a width that leaves room for the hand beside the words
constexpr vec2 largestKey{740, 320};   // what is larger only lies behind the target

/// As it is seen in a frame that is drawn larger or smaller. The key's own scale is only a passing pulse.
vec2 halfOf(const Node* node) {
    const vec2 half = ui::sizeOf(node) / 2.f;
    return node->parent() ? glm::abs(ui::placeOf(node->parent(), half) - ui::placeOf(node->parent())) : half;
}
}

/// A key's light has a rim; its dark is the edge of a box that reaches beyond the screen on all sides. The light on a
/// place, such as a car, only fades: a rim would strike out the words around it.
void GuideLight::paint(Canvas& canvas, const Ground& ground) {
    constexpr float corner = 36, rimWidth = 7, dark = 4000, fading = 110;
    if (radius <= 0) return Veil::paint(canvas, ground);
    const vec2 middle = extent / 2.f + vec2(centre.x, -centre.y), half = radius + stretch;
    if (stretch == vec2(0)) return canvas.veil(extent, styles::colour(colour), middle, radius, fading);
    auto frame = [&](float width, Colour colour) {
        Colour clear = colour;
        clear.value.a = 0;
        canvas.box({middle - half - width, 2.f * (half + width), corner + width}, clear, clear, width, colour);
    };
    frame(dark, styles::colour(colour));
    frame(rimWidth, styles::colour(rim));
}

GuideTarget::GuideTarget(const Node* key) {
    if (!key) return;
    auto button = key->findAbove<ZubCommButtonView>();
    if (!button || !glm::all(glm::lessThan(2.f * halfOf(&button->node()), largestKey)))
        button = key->findBelow<ZubCommButtonView>();
    if (button) key = &button->node();
    place = ui::placeOf(key);
    half = halfOf(key);
}

vec2 GuideTarget::lit(float radius) const { return half.x > 0 ? half + rim : vec2(radius); }

void GuideTarget::light(GuideLight& veil, float radius) const {
    veil.centre = place;
    veil.stretch = lit(radius) - radius;
}

void GuideTarget::reach(Node& hand, vec2 offset, float floor) const {
    const vec2 edge = ui::screen().size / 2.f;
    const bool asksForLeft = offset.x < 0;
    auto hasRoomBelow = [&](float fingertip) { return fingertip - handLength >= std::max(floor, -edge.y); };
    bool fromAbove = half.y > 0 && !hasRoomBelow(place.y - half.y);
    const bool liesOnTheKey = fromAbove && half.x > wideKey;
    if (liesOnTheKey) {
        offset.x = half.x - handSide;
        fromAbove = !hasRoomBelow(place.y + offset.y);
        const bool hasRoomBeside = place.x + half.x + handLength < edge.x + onTheKey;
        const bool hasRoomOnTheKey = half.x > wideKey + handLength;
        if (fromAbove && (hasRoomBeside || hasRoomOnTheKey)) {
            hand.position = {half.x - (hasRoomBeside ? onTheKey : handLength), 0, 0};
            hand.angles.z = 90;
            hand.scale.x = 1;
            return;
        }
        if (fromAbove) offset.x += clearOfTheWords;
    } else if (half.x > 0) {
        offset.x = std::clamp(offset.x, -half.x / 2, half.x / 2);
        offset.y = (half.y - onTheKey) * (fromAbove ? 1.f : -1.f);
    }
    const float unturned = fromAbove ? -1 : 1;  // where the hand lies, seen from its fingertip
    float side = asksForLeft ? -1 : liesOnTheKey ? 1 : unturned;
    if (std::abs(place.x + offset.x + side * handSide) > edge.x) side = -side;
    hand.position = {offset, 0};
    hand.angles.z = fromAbove ? 180.f : 0.f;
    hand.scale.x = side * unturned;
}
