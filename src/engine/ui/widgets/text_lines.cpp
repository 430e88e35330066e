#include "engine/ui/widgets/text_lines.h"
#include "engine/core/fields.h"
#include "engine/ui/canvas/unicode.h"
#include "engine/ui/style.h"
#include <algorithm>

namespace {
constexpr char32_t pictureBlank = U'\u2001', wordEnd = U'\u200B';
constexpr float baseBelowMiddle = 0.36f;  // in ems: capitals then stand in the middle of their line

/// Reads the tags of a text while its letters are collected.
class Markup {
public:
    explicit Markup(float size) : sizes{size} {}

    void addCharacter(char32_t code) {
        letters.push_back({code, {}, sizes.back(), {}, 0, true, colours.back(), colours.back()});
    }

    /// False when it is no tag.
    bool addTag(const std::string& tag) {
        size_t equals = tag.find('=');
        std::string name = tag.substr(0, equals), value = equals == tag.npos ? "" : tag.substr(equals + 1);
        Colour colour;
        float size;
        if (name == "color" && fromText(value, colour)) colours.push_back(colour);
        else if (name == "size" && fromText(value, size) && size > 0) sizes.push_back(std::min(size, 400.f));
        else if (tag == "/color") colours.resize(std::max<size_t>(1, colours.size() - 1));
        else if (tag == "/size") sizes.resize(std::max<size_t>(1, sizes.size() - 1));
        else if (name == "icon" && styles::icon(value)) addIcon(styles::icon(value));
        else if (name == "sprite" && !value.empty()) addPicture(value);
        else return tag == "b" || tag == "/b" || tag == "i" || tag == "/i";
        return true;
    }

    std::vector<Letter> letters;
    std::vector<std::pair<size_t, Glyph>> ownGlyphs;  // of the letters that are not of the text's font

private:
    void addIcon(char32_t code) {
        ownGlyphs.emplace_back(letters.size(), fonts::shape({&code, 1}, Font::Icons)[0]);
        addCharacter(pictureBlank);
    }
    void addPicture(const std::string& path) {
        ownGlyphs.emplace_back(letters.size(), Glyph{.advance = 1.2f});
        addCharacter(pictureBlank);
        letters.back().picture = sprites::get(path);
    }

    std::vector<std::optional<Colour>> colours{std::nullopt};
    std::vector<float> sizes;
};

bool endsSentence(char32_t code) { return code == U'。' || code == U'！' || code == U'？'; }

size_t wordLength(const std::vector<Letter>& letters, size_t first) {
    size_t end = first;
    while (end < letters.size() && letters[end].code > U'9' && letters[end].code != U'\u00a0') ++end;
    return end - first;
}
}

TextLines::TextLines(const std::string& marked, Font font, float size, bool capitals) : ownSize(size) {
    Markup markup(size);
    const std::u32string source = unicode::decode(marked);
    for (size_t i = 0; i < source.size(); ++i) {
        size_t end = source[i] == U'<' ? source.find(U'>', i) : source.npos;
        if (end != source.npos && markup.addTag(unicode::encode(source.substr(i + 1, end - i - 1)))) i = end;
        else if (source[i] == wordEnd) wordStarts.push_back(markup.letters.size());
        else markup.addCharacter(source[i]);
    }
    letters = std::move(markup.letters);

    std::u32string characters;
    for (const Letter& letter : letters) characters += letter.code;
    plain = unicode::encode(characters);
    if (capitals) std::ranges::transform(characters, characters.begin(), unicode::capital);
    auto glyphs = fonts::shape(characters, font);
    for (auto& [index, glyph] : markup.ownGlyphs) glyphs[index] = glyph;
    for (size_t i = 0; i < letters.size(); ++i) letters[i].glyph = glyphs[i];
}

void TextLines::breakAt(float width, float scale, float lineHeight) {
    shrunk = scale;
    leading = lineHeight;

    /// Sends the beginning of a sentence to the next line, unless too little would stay.
    auto endAtSentence = [&](Line& line) {
        constexpr float least = 0.35f;
        Line part{line.first, line.first, 0, 0}, sentences = line;
        while (part.end + 1 < line.end) {
            const Letter& letter = letters[part.end++];
            part.width += letter.width() * shrunk;
            part.largest = std::max(part.largest, letter.size * shrunk);
            if (endsSentence(letter.code) && part.width > width * least && placeBefore(part.end) == betweenWords)
                sentences = part;
        }
        line = sentences;
    };
    auto breakInto = [&](float limit, bool bySentence = false) {
        lines.clear();
        wrapped = splitWord = false;
        measured = {};
        do {
            lines.push_back(lineFrom(lines.empty() ? 0 : lines.back().end, limit));
            bool full = lines.back().end < letters.size() && letters[lines.back().end - 1].code != U'\n';
            if (bySentence && full) endAtSentence(lines.back());
            measured = {std::max(measured.x, lines.back().width), measured.y + lines.back().largest * leading};
        } while (lines.back().end < letters.size());
    };

    // One word alone on a last line looks lost: the lines above it give up words until it has company.
    auto endsPoorly = [&](const Line& line) {
        constexpr float shortEnd = 0.3f;
        bool ends = line.end == letters.size() || letters[line.end - 1].code == U'\n';
        bool begins = line.first == 0 || letters[line.first - 1].code == U'\n';
        return ends && !begins && line.width < measured.x * shortEnd;
    };
    auto breakEvenly = [&] {
        breakInto(width);
        for (size_t count = lines.size(); !splitWord && std::ranges::any_of(lines, endsPoorly);) {
            float enough = measured.x;
            breakInto(enough - 1);
            if (lines.size() > count || splitWord || measured.x >= enough) return breakInto(enough);
        }
    };
    breakEvenly();
    if (!wrapped || splitWord || wordStarts.empty()) return;

    // Chinese and Japanese read best with each sentence on a line of its own, where that costs no further line.
    size_t count = lines.size();
    breakInto(width, true);
    if (lines.size() > count || splitWord || std::ranges::any_of(lines, endsPoorly)) breakEvenly();
}

TextLines::Place TextLines::placeBefore(size_t letter) const {
    char32_t before = letters[letter - 1].code;
    const bool marked = std::ranges::binary_search(wordStarts, letter);
    if (before == U'/' && marked) return betweenWords;  // in the path of a folder
    if (!unicode::mayBreak(before, letters[letter].code)) return nowhere;
    if (before == U'-' && wordLength(letters, letter) < 4) return nowhere;  // "Gare-la" stays whole
    bool startsWithI =
        letter > 1 && letters[letter - 2].code == U'I' && (letter == 2 || unicode::isBlank(letters[letter - 3].code));
    if (before == U' ' && startsWithI) return anywhere;  // "I" belongs to its verb
    if (wordStarts.empty() || unicode::isBlank(before)) return betweenWords;
    return marked ? betweenWords : anywhere;
}

/// Blanks at the end of a line take no room.
TextLines::Line TextLines::lineFrom(size_t first, float width) {
    Line line{first, first, 0, first < letters.size() ? 0 : ownSize * shrunk};
    std::optional<Line> atLastWord, atLastBreak;
    for (float pen = 0; line.end < letters.size();) {
        const Letter& letter = letters[line.end];
        if (Place place = line.end > first ? placeBefore(line.end) : nowhere) {
            atLastBreak = line;
            if (place == betweenWords) atLastWord = line;
        }
        pen += letter.width() * shrunk;
        bool blank = unicode::isBlank(letter.code);
        if (!blank && pen > width && line.end > first) {
            wrapped = true;
            splitWord |= !atLastBreak;
            return atLastWord ? *atLastWord : atLastBreak.value_or(line);
        }
        line = {first, line.end + 1, blank ? line.width : pen, std::max(line.largest, letter.size * shrunk)};
        if (letter.code == U'\n') break;
    }
    return line;
}

std::vector<Letter> TextLines::placedIn(vec2 corner, vec2 room, float side) const {
    std::vector<Letter> placed = letters;
    float top = corner.y + (room.y - measured.y) / 2;
    for (size_t number = 0; number < lines.size(); ++number) {
        const Line& line = lines[number];
        vec2 pen(corner.x + (room.x - line.width) * side, top + line.largest * (leading / 2 + baseBelowMiddle));
        for (size_t i = line.first; i < line.end; ++i) {
            placed[i].size *= shrunk;
            placed[i].pen = pen;
            placed[i].line = int(number);
            pen.x += placed[i].width();
        }
        top += line.largest * leading;
    }
    return placed;
}
