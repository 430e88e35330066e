#include "framework/guide/guide_target.h"
#include "engine/space/camera.h"
#include "engine/ui/canvas/canvas.h"
#include "engine/ui/style.h"

COMPONENT(GuideLight);
COMPONENT(GuideKey);

namespace {
constexpr float rim = 12;                        // of light around a key
constexpr float holeCorner = 36, lineWidth = 7;  // the line lies around that light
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
    constexpr float dark = 4000, fading = 110;
    if (radius <= 0) return Veil::paint(canvas, ground);
    const vec2 middle = extent / 2.f + vec2(centre.x, -centre.y), half = radius + stretch;
    if (stretch == vec2(0)) return canvas.veil(extent, styles::colour(colour), middle, radius, fading);
    auto frame = [&](float width, Colour colour) {
        Colour clear = colour;
        clear.value.a = 0;
        canvas.box({middle - half - width, 2.f * (half + width), holeCorner + width}, clear, clear, width, colour);
    };
    frame(dark, styles::colour(colour));
    frame(lineWidth, styles::colour(rim));
}

void GuideKey::fit(vec2 size, float newCorner) {
    auto widget = node().find<Widget>();
    widget->w = size.x;
    widget->h = size.y;
    corner = std::min({newCorner, size.x / 2, size.y / 2});
}

bool GuideKey::isLit(vec2 place) const {
    const vec2 straight = ui::sizeOf(&node()) / 2.f - corner;
    return glm::length(glm::max(glm::abs(ui::localIn(&node(), place)) - straight, vec2(0))) <= corner;
}

void GuideKey::onPointerUp(const Pointer& pointer) {
    Pointer lifted = pointer;
    const bool cameDownOnHand = pointer.over && &pointer.over->node() != &node();
    lifted.isTap &= cameDownOnHand || isLit(pointer.place());
    ZubCommButtonView::onPointerUp(lifted);
}

GuideTarget::GuideTarget(Node* key) {
    if (!key) return;
    auto button = key->findAbove<ZubCommButtonView>();
    if (!button || !glm::all(glm::lessThan(2.f * halfOf(&button->node()), largestKey)))
        button = key->findBelow<ZubCommButtonView>();
    this->key = button ? &button->node() : key;
    follow();
}

GuideTarget GuideTarget::inSpace(Ref<Node> object, float metresAbove) {
    GuideTarget target(vec2(0));
    target.object = object;
    target.metresAbove = metresAbove;
    target.follow();
    return target;
}

/// Once the key or the object is gone, it stays where that was.
void GuideTarget::follow() {
    if (key) {
        place = ui::placeOf(key) + vec2(0, lift);
        half = halfOf(key);
    } else if (auto camera = Camera::main(); camera && object) {
        vec2 seen = camera->toScreen(worldPosition(object) + vec3(0, metresAbove, 0));
        place = ui::placeAt(seen) + vec2(0, lift);
    }
}

vec2 GuideTarget::lit(float radius) const { return half.x > 0 ? half + rim : vec2(radius); }

void GuideTarget::light(GuideLight& veil, GuideKey& key, float radius) const {
    const vec2 hole = lit(radius);
    const float line = half.x > 0 ? lineWidth : 0;
    veil.centre = place;
    veil.stretch = hole - radius;
    key.fit(2.f * (hole + line), half.x > 0 ? holeCorner + line : radius);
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
