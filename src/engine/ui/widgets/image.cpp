/*
 * Measures and draws a picture, or a sign written in letters, inside a widget's rectangle. Layout
 * asks for width and height first and then places; paint works with the `extent` that came out of
 * it. Both measures of a picture go through shown(), so measuring may already fetch the sprite. An
 * icon settles its size on first demand and sets its letters while it is placed, so that paint
 * only writes them.
 */
#include "engine/ui/widgets/image.h"
#include "engine/core/missing.h"
#include "engine/ui/canvas/unicode.h"
#include "engine/ui/widgets/text.h"
#include <algorithm>
#include <cmath>

COMPONENT(Image);
COMPONENT(Icon);

const std::shared_ptr<Sprite>& Image::shown() {
    if (picture) return picture;
    // A new generation of sprites makes the kept pointer stale even if the path is the same. An
    // empty path is kept as null.
    if (loadedPath != sprite || loadedGeneration != sprites::generation()) {
        loaded = sprite.empty() ? nullptr : sprites::get(sprite);
        loadedPath = sprite;
        loadedGeneration = sprites::generation();
    }
    return loaded;
}

vec2 Image::nativeSize() { return shown() ? shown()->size() * (part.high - part.low) : vec2(0); }

void Image::setNativeSize() {
    if (!shown()) return;
    w = nativeSize().x;
    h = nativeSize().y;
}

float Image::contentWidth() {
    vec2 own = nativeSize();
    if (own.y <= 0 || w.kind == Length::rest) return Widget::contentWidth();
    // With a fixed height of 50, a picture of 200 x 100 asks for a width of 100.
    return h.kind == Length::fixed ? h.units * own.x / own.y : own.x;
}

float Image::arrange(float width, float height, bool put) {
    float children = Widget::arrange(width, height, put);
    vec2 own = nativeSize();
    if (own.x <= 0 || h.kind == Length::rest) return children;
    bool sized = w.kind == Length::fixed || w.kind == Length::rest;
    // In a width of 300, a picture of 200 x 100 needs a height of 150 if `w` is fixed or rest, but
    // 100 if it fits its content, as min() stops at its own width. Taller children win.
    return std::max(children, (sized ? width : std::min(width, own.x)) * own.y / own.x);
}

void Image::paint(Canvas& canvas, const Ground&) {
    vec2 own = nativeSize();
    if (own.x <= 0 || own.y <= 0 || extent.x <= 0 || extent.y <= 0) return;
    if (!shown()->texture && shown()->picture.width == 0) return;  // a camera that has not filmed yet
    vec2 scale = extent / own, size = extent;
    Canvas::Cut cut = part;
    if (covers) {
        // The larger scale fills the widget, and the other direction loses the same share at both
        // ends. 100 x 50 in 100 x 100 has scales 1 and 2, so a quarter of the width goes on each
        // side.
        vec2 lost = (part.high - part.low) * (1.f - scale / std::max(scale.x, scale.y)) / 2.f;
        cut = {part.low + lost, part.high - lost};
    } else if (!stretches) size = own * std::min(scale.x, scale.y);
    canvas.picture({(extent - size) / 2.f, size, round}, shown(), cut, {fill, fills}, top, bottom);
}

float Icon::sizeNow() {
    if (size > 0) return size;
    auto beside = node().parent()->findBelow<Text>();
    // The answer is stored in `size`, so later changes of the text do not reach it. Text of 30
    // gives 36.
    return size = beside ? std::round(beside->sizeNow() * 1.2f) : 44;
}

float Icon::arrange(float width, float height, bool put) {
    if (!put) return sizeNow();
    // Shaping depends on the name alone; size and pen are renewed at each placing.
    if (shapedFor != is) {
        shapedFor = is;
        char32_t sign = styles::icon(is);
        std::u32string characters = sign ? std::u32string(1, sign) : unicode::decode(is);
        if (characters.size() > 2) {
            reportMissing("icon", is, "not in Styles.xml");
            characters = U"?";
        }
        letters.clear();
        for (Glyph glyph : fonts::shape(characters, sign ? Font::Icons : Font::Display)) letters.push_back({0, glyph});
    }
    vec2 pen(width / 2, height / 2 + 0.375f * sizeNow());  // signs are placed by their em square, not by their outline
    // Going back by half of every advance centres the signs. `size` can be read directly because
    // sizeNow() has just filled it.
    for (const Letter& letter : letters) pen.x -= letter.glyph.advance * size / 2;
    for (Letter& letter : letters) {
        letter.size = size;
        letter.pen = pen;
        pen.x += letter.width();
    }
    return size;
}

void Icon::paint(Canvas& canvas, const Ground& ground) {
    // "red blue" runs from red to blue. Without a blank the first substr takes the whole name, and
    // the bottom repeats the top.
    size_t blank = colour.find(' ');
    Colour top = colour.empty() ? ground.ink : styles::colour(colour.substr(0, blank));
    Colour bottom = blank == colour.npos ? top : styles::colour(colour.substr(blank + 1));
    if (under.empty()) return canvas.write(letters, {top, bottom, outline, ground.outline, outline});
    canvas.write(letters, {top.towards(Colour(), 0.18f), bottom, outline, styles::colour(under), 3});
}
