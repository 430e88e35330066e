/*
 * Reads sizes from text and gives widgets their places, in two passes over the tree. gather()
 * collects the shown children and finds natural widths from the bottom up; place() then hands
 * corners and sizes down. Between them stands arrange(), which each kind of container has in its
 * own form: with put false it measures the height for a width, with put true it also places the
 * children. A height of -1 means that none is given yet. Texts take part by breaking their lines
 * for the width offered, and paint() draws the lines left by the last such call.
 */
#include "engine/core/world.h"
#include "engine/ui/widget.h"
#include <algorithm>
#include <cmath>
#include <sstream>

bool fromText(const std::string& text, Length& value) {
    if (text == "*") value = {Length::rest};
    else if (text == "fit") value = {Length::fit};
    else {
        // "120+" gives at least 120 units, "120" exactly 120. The sign is cut off before the
        // number is read.
        bool least = text.ends_with('+');
        value.kind = least ? Length::least : Length::fixed;
        return fromText(text.substr(0, text.size() - least), value.units);
    }
    return true;
}
bool fromText(const std::string& text, Pin& value) {
    // The pin counts as set even for an empty text. "middle" is accepted but changes nothing, so
    // "top" and "top middle" mean the same. An unknown word fails with the words before it already
    // applied.
    value = {true};
    std::istringstream in(text);
    for (std::string word; in >> word;) {
        if (word == "left") value.x = -1;
        else if (word == "right") value.x = 1;
        else if (word == "top") value.y = -1;
        else if (word == "bottom") value.y = 1;
        else if (word != "middle") return false;
    }
    return true;
}
bool fromText(const std::string& text, Insets& value) {
    std::istringstream in(text);
    float n[4];
    int count = 0;
    while (count < 4 && in >> n[count]) ++count;
    // The order is left, top, right, bottom. "8 4" gives 8 at the sides and 4 above and below.
    // Three numbers are refused, and value then stays as it was.
    if (count == 1) value = {n[0], n[0], n[0], n[0]};
    else if (count == 2) value = {n[0], n[1], n[0], n[1]};
    else if (count == 4) value = {n[0], n[1], n[2], n[3]};
    else return false;
    return true;
}

// Pinned children take no room among the others; place() sets them afterwards.
std::vector<Widget*> Widget::flow() const {
    std::vector<Widget*> all;
    for (Widget* child : inside)
        if (!child->pin.set) all.push_back(child);
    return all;
}
static float across(const Insets& pad) { return pad.left + pad.right; }
static float down(const Insets& pad) { return pad.top + pad.bottom; }
static Insets operator+(const Insets& a, const Insets& b) {
    return {a.left + b.left, a.top + b.top, a.right + b.right, a.bottom + b.bottom};
}

vec2 Widget::sideNow() const {
    // Turns a side from -1 to 1 into the share of free room that goes before the content: 0, 0.5
    // or 1.
    auto share = [](const Widget& widget) { return vec2(widget.side.x + 1, widget.side.y + 1) / 2.f; };
    if (side.set) return share(*this);
    auto above = node().parent();
    // A widget without a side may take the one of its direct parent, but not if it has a look of
    // its own. Just the horizontal share is taken over; down it stays in the middle.
    Widget* parent = above && takesSide() && look.empty() ? of(*above) : nullptr;
    return parent && parent->side.set ? vec2(share(*parent).x, 0.5f) : vec2(0.5f);
}

void Widget::gather() {
    inside.clear();
    for (Node* child : node().childList()) {
        if (!child->shown()) continue;
        // The child is gathered first, since contentWidth() below asks for what it wants. A child
        // node without a widget is passed over with all below it.
        if (Widget* widget = of(*child)) inside.push_back(widget), widget->gather();
    }
    edges = safe ? ui::screen().safe : Insets{};
    natural = w.kind == Length::fixed ? w.units : contentWidth();
    // No height is known any more: the content may have changed even where the width has not.
    knownWidth = -1;
}

float Widget::heightIn(float width) {
    if (h.kind == Length::fixed) return h.units;
    if (knownWidth != width) {
        // With art set, the content is laid out at that width and scaled. If it is 300 high at art
        // 400, it takes 150 at width 200.
        knownHeight = art > 0 ? arrange(art, -1, false) * width / art : arrange(width, -1, false);
        knownWidth = width;
    }
    // The minimum is applied on the way out, so that the remembered height stays that of the
    // content.
    return h.kind == Length::least ? std::max(h.units, knownHeight) : knownHeight;
}

void Widget::place(vec2 to, vec2 room) {
    corner = to, extent = room;
    // corner and extent stay in the parent's units; from here on the room is in units of art. At
    // art 400, a room of 200 by 100 becomes 400 by 200. The max keeps a width of zero from
    // dividing.
    if (art > 0) room *= art / std::max(1.f, room.x);
    arrange(room.x, room.y, true);
    for (Widget* child : inside) {
        if (!child->pin.set) continue;
        // Pinned children are held off the screen's unusable edges, but not off the padding.
        vec2 free = room - vec2(edges.left + edges.right, edges.top + edges.bottom);
        float width = child->w.kind == Length::rest ? free.x - 2 * child->in.x
                                                    : std::min(child->wanted(), std::max(free.x, child->w.units));
        float height = child->h.kind == Length::rest ? free.y - 2 * child->in.y : child->heightIn(width);
        vec2 pins(child->pin.x, child->pin.y), own(width, height),
            inwards(pins.x > 0 ? -child->in.x : child->in.x, pins.y > 0 ? -child->in.y : child->in.y);
        // The free room is shared out by the pin, then the child moves inwards from its side. With
        // 300 free, a width of 100, a pin to the right and 10 inwards, x is 200 - 10 = 190 past
        // the left edge.
        child->place(vec2(edges.left, edges.top) + (free - own) * (pins + 1.f) / 2.f + inwards, own);
    }
}

// Children lie over one another.
float Widget::contentWidth() {
    float most = 0;
    for (Widget* child : flow()) most = std::max(most, child->wanted());
    return most + across(pad + edges);
}
float Widget::arrange(float width, float height, bool put) {
    Insets pad = this->pad + edges;
    float room = width - across(pad), most = 0;
    for (Widget* child : flow()) {
        float own = child->w.kind == Length::rest    ? room
                    : child->w.kind == Length::fixed ? child->w.units
                                                     : std::min(child->wanted(), room);
        // While no height is given, a child that wants the rest is measured by its content.
        float tall = child->h.kind == Length::rest && height >= 0 ? height - down(pad) : child->heightIn(own);
        if (height >= 0 && child->h.kind != Length::fixed)
            tall = std::min(tall, height - down(pad));  // a list inside gives way
        most = std::max(most, tall);
        // What room and height leave over is split by the side: 200 spare units at a share of 0.5
        // put the child 100 in.
        if (put)
            child->place(vec2(pad.left, pad.top) + vec2(room - own, height - down(pad) - tall) * sideNow(),
                         {own, tall});
    }
    return most + down(pad);
}

float Row::contentWidth() {
    auto children = flow();
    // Gaps lie between children, one fewer than there are; without the test an empty row would
    // come out narrower than its padding.
    float sum = children.empty() ? 0 : gap * (children.size() - 1);
    for (Widget* child : children) sum += child->wanted();
    return sum + across(pad + edges);
}
float Row::arrange(float width, float height, bool put) {
    Insets pad = this->pad + edges;
    auto children = flow();
    float free = width - across(pad) - (children.empty() ? 0 : gap * (children.size() - 1)), soft = 0, most = 0;
    int sharing = 0;
    for (Widget* child : children) {
        if (child->w.kind == Length::rest) {
            ++sharing;
            continue;
        }
        // Only children that do not share the rest are subtracted, so free ends as what the
        // sharing ones get, or below zero as what is lacking.
        free -= child->wanted();
        if (child->w.kind != Length::fixed && child->shrinks()) soft += child->wanted();
    }
    // Sharing children use up the free room, so none is left to align with. A row that is too full
    // starts at the left.
    float x = pad.left - shift + (sharing ? 0 : std::max(0.f, free) * sideNow().x);
    for (Widget* child : children) {
        float own = child->w.kind == Length::rest ? std::max(0.f, free) / sharing : child->wanted();
        // The lack is spread in proportion to the wanted widths. With free at -30 and two soft
        // children of 100 and 50, they lose 20 and 10.
        if (free < 0 && child->w.kind != Length::fixed && child->w.kind != Length::rest && child->shrinks())
            own += free * own / soft;  // too much: all that may shrink do
        float tall = child->h.kind == Length::rest && height >= 0 ? height - down(pad) : child->heightIn(own);
        most = std::max(most, tall);
        if (put) child->place({x, pad.top + (height - down(pad) - tall) * sideNow().y}, {own, tall});
        x += own + gap;
    }
    return most + down(pad);
}

float Column::arrange(float width, float height, bool put) {
    Insets pad = this->pad + edges;
    auto children = flow();
    float room = width - across(pad), sum = children.empty() ? 0 : gap * (children.size() - 1);
    int sharing = 0;
    // Unlike in a Row, a minimum width takes the whole room here. Measuring and placing must use
    // the same width, or the sum of heights would not match.
    auto widthOf = [&](Widget* child) {
        return child->w.kind == Length::fixed ? child->w.units
               : child->w.kind == Length::fit ? std::min(child->wanted(), room)
                                              : room;
    };
    for (Widget* child : children) {
        // Without a height there is no rest to share, so such children are measured like the
        // others.
        if (child->h.kind == Length::rest && height >= 0) ++sharing;
        else sum += child->heightIn(widthOf(child));
    }
    if (!put) return sum + down(pad);
    // Of a height of 500 with 300 taken, two sharing children get 100 each and nothing is left for
    // alignment.
    float free = height - down(pad) - sum, y = pad.top - shift + (sharing ? 0 : free * sideNow().y);
    for (Widget* child : children) {
        float own = widthOf(child),
              tall = child->h.kind == Length::rest ? std::max(0.f, free) / sharing : child->heightIn(own);
        child->place({pad.left + (room - own) * sideNow().x, y}, {own, tall});
        y += tall + gap;
    }
    return sum + down(pad);
}

float Grid::contentWidth() {
    // Starting at -gap cancels the gap too many that the loop adds; max() catches the case without
    // children.
    float sum = -gap;
    for (Widget* child : flow()) sum += child->wanted() + gap;
    return std::max(0.f, cell > 0 ? cell : sum) + across(pad + edges);
}
float Grid::arrange(float width, float height, bool put) {
    Insets pad = this->pad + edges;
    auto children = flow();
    float room = width - across(pad), y = pad.top;
    // The added gap makes up for the last column, which has none after it. A room of 350 with
    // cells of 100 and gaps of 10 gives 360 / 110, so 3 columns, each widened to 110. Zero columns
    // means that children flow by their own widths.
    int columns = cell > 0 ? std::max(1, int((room + gap) / (cell + gap))) : 0;
    float cellWidth = columns ? (room - gap * (columns - 1)) / columns : 0;
    for (size_t from = 0, to; from < children.size(); from = to) {
        float used = -gap, most = 0;
        for (to = from; to < children.size(); ++to) {
            float own = columns ? cellWidth : std::min(room, children[to]->wanted());
            // A row takes at least one child, however wide, or the outer loop would not move on.
            // The half unit absorbs rounding.
            if (to > from && (columns ? int(to - from) == columns : used + gap + own > room + 0.5f)) break;
            used += gap + own, most = std::max(most, children[to]->heightIn(own));
        }
        float x = pad.left + (columns ? 0 : (room - used) * sideNow().x);
        for (size_t i = from; i < to && put; ++i) {
            float own = columns ? cellWidth : std::min(room, children[i]->wanted());
            // Each child gets the height of the tallest in its row.
            children[i]->place({x, y}, {own, most});
            x += own + gap;
        }
        y += most + gap;
    }
    (void)height;
    // Takes off the gap after the last row; max() covers an empty grid, where y never moved.
    return std::max(pad.top, y - gap) + pad.bottom;
}

float Scroll::arrange(float width, float height, bool put) {
    if (!put) return Column::arrange(width, height, false);
    // Measured without a height, so that children wanting the rest count with their content.
    // Content of 900 in a height of 600 can scroll by 300.
    most = std::max(0.f, Column::arrange(width, -1, false) - height);
    // Must be set before the placing call, which reads shift for its first y.
    shift = scrolled;
    return Column::arrange(width, height, true);
}
float Strip::arrange(float width, float height, bool put) {
    // Laid out at least as wide as its content, so the row never lacks room and its children do
    // not shrink.
    float all = std::max(width, contentWidth());
    most = all - width, shift = scrolled;
    return Row::arrange(all, height, put);
}
void Slides::glide() {
    // To be called once per step. It may go 120 past either end; a held list does not move by its
    // speed, which dies away faster.
    scrolled = std::clamp(scrolled + (held ? 0 : speed), -120.f, most + 120.f), speed *= held ? 0.7f : 0.94f;
    if (held) return;
    float beyond = scrolled < 0 ? scrolled : std::max(0.f, scrolled - most);
    // Pulls back a fifth of the overshoot each time: 100 beyond becomes 80, then 64, if no speed
    // is left.
    if (beyond != 0) scrolled -= beyond * 0.2f, speed *= 0.5f;
}

float Ring::arrange(float width, float height, bool put) {
    // A ring is as high as it is wide, so the width is returned whatever the content needs.
    if (!rides) return Widget::arrange(width, put ? height : width, put), width;
    float radius = width / 2 - thick / 2 - 8, turn = fill * 6.2831853f * (left ? -1 : 1);
    for (Widget* child : flow()) {
        vec2 own(child->wanted(), child->heightIn(child->wanted()));
        // The children sit centred where the fill ends. The turn starts at the top and goes
        // clockwise: a fill of 0.25 puts them at the right, or at the left if left is set.
        if (put)
            child->place(vec2(width, height) / 2.f + radius * vec2(std::sin(turn), -std::cos(turn)) - own / 2.f, own);
    }
    return width;
}

// Text

float Text::contentWidth() {
    // So much room that lines end just where the text itself breaks. This replaces the lines, and
    // arrange() must shape them again for the real width.
    shape(1e6);
    return std::ceil(widest) + across(pad);
}
float Text::arrange(float width, float, bool) {
    // The half unit keeps a text that got exactly its own width from wrapping through rounding.
    shape(width - across(pad) + 0.5f);
    return lines.size() * shownSize * 1.2f + down(pad);
}

static std::string fillIn(std::string text, const std::string& with) {
    // The parts of with are divided by '|': "3|5" turns "{0} of {1}" into "3 of 5". The first
    // place with each number is filled, and numbers have one digit. The <= lets an empty last part
    // count as well.
    size_t from = 0;
    for (char index = '0'; from <= with.size(); ++index) {
        size_t end = std::min(with.find('|', from), with.size()), at = text.find({'{', index, '}'});
        if (at != std::string::npos) text.replace(at, 3, with, from, end - from);
        from = end + 1;
    }
    return text;
}

/// Latin, Greek and Cyrillic letters; all others stay.
static std::string inCapitals(const std::string& text) {
    std::string out;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char a = text[i], b = i + 1 < text.size() ? text[i + 1] : 0;
        if (a < 0x80) {
            out += char(std::toupper(a));
            continue;
        }
        // Works on pairs of UTF-8 bytes. In the first two cases the capital lies 0x20 lower: C3 A9
        // becomes C3 89, é to É. The signs ÷ and ÿ are left out, as they have no capital there. In
        // the third the lead byte changes too: D1 80 becomes D0 A0.
        if (a == 0xC3 && b >= 0xA0 && b != 0xB7 && b != 0xBF) out += char(a), out += char(b - 0x20), ++i;
        else if (a == 0xD0 && b >= 0xB0) out += char(a), out += char(b - 0x20), ++i;
        else if (a == 0xD1 && b >= 0x80 && b < 0x90) out += char(0xD0), out += char(b + 0x20), ++i;
        else out += char(a);
    }
    return out;
}

/// Breaks the text into lines. Labels shrink first, to 70 % but never below 22; others wrap at once.
void Text::shape(float room) {
    std::string now = texts::of(text);
    if (!with.empty()) now = fillIn(now, with);
    if (capitals) now = inCapitals(now);
    float size = sizeNow();
    // Measuring and placing ask repeatedly; the same text, room and size keep the lines they have.
    if (shapedText == now && shapedWidth == room && shapedSize == size) return;
    shapedText = now, shapedWidth = room, shapedSize = size, shownSize = size;
    auto& style = styles::text(kind);
    // Words, each with the blanks after it; every Chinese or Japanese sign is a word.
    std::vector<Piece> words(1);
    std::string colour;
    float own = 0;
    // Starts a new word in the current colour and size. One that is still empty is reused, so tags
    // in a row leave no empty pieces.
    auto cut = [&] {
        if (!words.back().text.empty()) words.emplace_back();
        words.back().colour = colour, words.back().size = own;
    };
    cut();
    for (size_t i = 0; i < now.size();) {
        if (now[i] == '<') {
            size_t end = now.find('>', i);
            std::string tag = now.substr(i + 1, end - i - 1);
            // Other tags, and a '<' that is never closed, are drawn as text. Tags do not nest: a
            // closing one returns to the plain style. After "size=" a number must follow, as
            // std::stof throws without one.
            if (end != std::string::npos &&
                (tag.starts_with("color=") || tag == "/color" || tag.starts_with("size=") || tag == "/size")) {
                if (tag[0] == 'c') colour = tag.substr(6);
                else if (tag[0] == 's') own = std::stof(tag.substr(5));
                else if (tag == "/color") colour.clear();
                else own = 0;
                i = end + 1;
                cut();
                continue;
            }
        }
        if (now[i] == '\n') {
            cut();
            words.back().breaks = true;
            ++i;
            continue;
        }
        unsigned char lead = now[i];
        size_t bytes = lead < 0x80 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
        bool alone = lead >= 0xE3 && lead < 0xEF;
        static const std::string closing = "，。！？：；、）」”";
        // A closing sign stays with the word before it, so that it does not begin a line.
        bool sticks = lead >= 0xE2 && closing.find(now.substr(i, bytes)) != std::string::npos;
        // Blanks belong to the word before them: "ab  cd" is cut into "ab  " and "cd".
        if ((alone && !sticks) || (!words.back().text.empty() && words.back().text.back() == ' ' && now[i] != ' '))
            cut();
        words.back().text += now.substr(i, bytes);
        i += bytes;
    }
    auto widthOf = [&](const Piece& piece, const std::string& part) {
        // Reads shownSize anew at each call, so the loop at the end can shrink it. Pieces with a
        // size of their own do not shrink.
        return ui::textWidth(part, style.font, piece.size > 0 ? piece.size : shownSize);
    };
    auto breakLines = [&] {
        lines.assign(1, {});
        float x = 0;
        widest = 0;
        for (Piece word : words) {
            std::string bare = word.text;
            while (!bare.empty() && bare.back() == ' ') bare.pop_back();
            // Blanks at the end may hang over the edge, so the bare word is measured. x > 0 keeps
            // a word wider than the room from leaving an empty line before it.
            if (word.breaks || (x > 0 && x + widthOf(word, bare) > room)) lines.emplace_back(), x = 0;
            auto& line = lines.back();
            if (!line.empty() && line.back().colour == word.colour && line.back().size == word.size) {
                Piece& piece = line.back();
                // Neighbours of one style become one piece, measured as a whole.
                piece.text += word.text, piece.width = widthOf(piece, piece.text), x = piece.x + piece.width;
            } else word.x = x, word.width = widthOf(word, word.text), x += word.width, line.push_back(word);
            widest = std::max(widest, x);
        }
    };
    breakLines();
    // The lines that the text itself asks for; more than these means that it has wrapped.
    size_t asked = 1 + std::count_if(words.begin(), words.end(), [](auto& word) { return word.breaks; });
    auto tooLarge = [&] {
        return widest > room || (style.shrinks && lines.size() > asked);
    };  // a long word shrinks in any case
    // Size 40 may go down to 28, 24 just to 22, and 18 stays. Each step breaks the lines anew, and
    // at the limit they stay as they are.
    float least = std::min(size, std::max(22.f, size * 0.7f));
    while (shownSize > least && tooLarge()) shownSize = std::max(least, shownSize - 1), breakLines();
}

void Text::paint(Canvas& canvas, const Ground& ground) {
    auto& style = styles::text(kind);
    Colour ink = style.second ? ground.second : ground.ink;
    if (!colour.empty() || !style.colour.empty()) styles::colour(colour.empty() ? style.colour : colour, ink);
    int outline = ground.outlined && ink.value != ground.outline.value ? style.outline : 0;
    // A negative count shows the whole text. Otherwise left runs down across all pieces and lines.
    int left = letters < 0 ? 1 << 30 : letters;
    // y is the middle of a line. Two lines of size 20 in a height of 100 take 48, begin at 26 and
    // have their first middle at 38.
    float y = pad.top + (extent.y - down(pad) - lines.size() * shownSize * 1.2f) / 2 + shownSize * 0.6f;
    for (auto& line : lines) {
        float width = line.empty() ? 0 : line.back().x + line.back().width;
        float start = pad.left + (extent.x - across(pad) - width) * sideNow().x;
        for (auto& piece : line) {
            Colour own = ink;
            if (!piece.colour.empty()) styles::colour(piece.colour, own);
            float size = piece.size > 0 ? piece.size : shownSize;
            size_t end = 0;
            while (end < piece.text.size() && left > 0)
                for (++end, --left; (piece.text[end] & 0xC0) == 0x80;) ++end;
            canvas.text(end < piece.text.size() ? piece.text.substr(0, end) : piece.text,
                        {start + piece.x, y + size * 0.36f}, style.font, size,
                        {own, own, outline, ground.outline, outline ? style.drop : 0});
        }
        y += shownSize * 1.2f;
    }
}
