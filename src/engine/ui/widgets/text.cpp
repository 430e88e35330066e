#include "engine/ui/widgets/text.h"
#include "engine/data/text.h"
#include "engine/ui/texts.h"
#include <algorithm>
#include <cmath>

COMPONENT(Text);

namespace {
constexpr float leastSize = 22, leastShare = 0.7f, boundless = 1e6f;

/// "{0}" and "{0:N0}" take the first value as it is written.
std::string fillIn(const std::string& pattern, const std::string& with) {
    std::vector<std::string> values;
    fromText(with, values);
    std::string filled;
    for (size_t i = 0; i < pattern.size(); ++i) {
        size_t end = pattern[i] == '{' ? pattern.find('}', i) : pattern.npos;
        size_t number = end != pattern.npos ? size_t(pattern[i + 1] - '0') : values.size();
        if (number >= values.size()) {
            filled += pattern[i];
            continue;
        }
        filled += texts::of(values[number]);
        i = end;
    }
    return filled;
}
}

float Text::sizeNow() const { return size > 0 ? size : styles::text(kind).size; }

void Text::read() {
    unsigned generation = 1 + texts::generation() + styles::generation();
    if (source.text == text && source.with == with && source.kind == kind && source.size == size &&
        source.leading == leading && source.capitals == capitals && source.generation == generation)
        return;
    source = {text, with, kind, size, leading, capitals, generation};
    lines = {fillIn(verbatim ? text : texts::of(text), with), styles::text(kind).font, sizeNow(), capitals};
    lines.breakAt(boundless, 1, leading);
    unbroken = lines.size();
    wrappedHeight.reset();
    refresh();
}

const std::string& Text::words() {
    read();
    return lines.words();
}

float Text::contentWidth() {
    read();
    return std::ceil(unbroken.x) + pad.both().x;
}

float Text::contentHeight(float width) {
    read();
    float room = width - pad.both().x;
    if (room >= unbroken.x) return unbroken.y + pad.both().y;
    if (!wrappedHeight || wrappedHeight->first != room) {
        fitInto({room, boundless});
        wrappedHeight = {room, lines.size().y};
    }
    return wrappedHeight->second + pad.both().y;
}

/// The height of the room counts only once the text wraps: one line may be higher than the row that it stands in.
void Text::fitInto(vec2 room) {
    bool label = styles::text(kind).font == Font::Display;
    float full = sizeNow(), least = std::min(full, std::max(leastSize, full * leastShare));
    auto breakWith = [&](float letters, float width) { lines.breakAt(width + 0.5f, letters / full, leading); };
    for (float tried = full;; tried = std::max(least, tried - 1)) {
        breakWith(tried, room.x);
        bool tooLarge = lines.splitsWord() || (lines.wraps() && (label || lines.size().y > room.y + 1));
        if (!tooLarge || tried == least) break;
    }
    if (!label || !lines.wraps() || lines.splitsWord() || room.y == boundless) return;

    // A label that must wrap need not be small, too: it grows while air stays around it and its lines are as many.
    const vec2 airy = room * 0.92f;
    const float emsHigh = lines.size().y / least + 0.1f;
    for (float tried = full; tried > least; --tried) {
        breakWith(tried, airy.x);
        if (!lines.splitsWord() && lines.size().y <= airy.y && lines.size().y / tried < emsHigh) return;
    }
    breakWith(least, room.x);
}

float Text::arrange(float width, float height, bool put) {
    if (!put) return contentHeight(width);
    read();
    vec2 room = vec2(width, height) - pad.both();
    glm::vec4 wantedFor(room, sideShare().x, pad.left + pad.top);
    if (placedFor == wantedFor) return height;
    placedFor = wantedFor;
    fitInto(room);
    roomy = !lines.splitsWord() && (!lines.wraps() || lines.size().y <= room.y + sizeNow() / 3);
    placed = lines.placedIn(pad.corner(), room, sideShare().x);
    onLetters(placed);
    return height;
}

void Text::paint(Canvas& canvas, const Ground& ground) {
    const TextKind& style = styles::text(kind);
    const std::string& named = colour.empty() ? style.colour : colour;
    Colour ink = !named.empty() ? styles::colour(named) : style.second ? ground.second : ground.ink;
    int outline = ground.outlined && ink != ground.outline ? style.outline : 0;
    size_t count = letters < 0 ? placed.size() : std::min(placed.size(), size_t(letters));
    canvas.write({placed.data(), count}, {ink, ink, outline, ground.outline, outline ? style.drop : 0});
}

Tween countTo(Text* text, float from, float to, const std::string& format, float seconds) {
    return tween(text, from, to, seconds, Ease::quadOut, [=](float value) { text->text = formatText(format, value); });
}
