/*
 * Converts between UTF-8 and single code points, and decides on capitals and line breaks by fixed
 * ranges and lists. The functions keep no state between calls. `decode` takes any bytes, while
 * `encode` expects code points that UTF-8 can hold.
 */
#include "engine/ui/canvas/unicode.h"

std::u32string unicode::decode(std::string_view utf8) {
    std::u32string characters;
    for (size_t i = 0; i < utf8.size();) {
        unsigned char lead = utf8[i++];
        int following = lead < 0xC0 ? 0 : lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
        char32_t code = following ? lead & (0x3F >> following) : lead;
        for (; following && i < utf8.size() && (utf8[i] & 0xC0) == 0x80; --following)
            code = code << 6 | (utf8[i++] & 0x3F);
        // A sequence cut short ends before the byte that doesn't fit, which is then read as a new
        // start: E4 41 gives the replacement character and "A".
        bool damaged = following || (lead & 0xC0) == 0x80;
        characters += damaged ? U'\uFFFD' : code;
    }
    return characters;
}

std::string unicode::encode(std::u32string_view characters) {
    static constexpr unsigned char leads[] = {0x00, 0xC0, 0xE0, 0xF0};
    std::string utf8;
    for (char32_t code : characters) {
        int following = code < 0x80 ? 0 : code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
        // For "é", E9: C0 | 3 is C3, then 80 | 29 is A9.
        utf8 += char(leads[following] | code >> 6 * following);
        while (following--) utf8 += char(0x80 | (code >> 6 * following & 0x3F));
    }
    return utf8;
}

char32_t unicode::capital(char32_t character) {
    auto among = [=](char32_t first, char32_t last) { return character >= first && character <= last; };
    // The division sign lies among these small letters but has no capital.
    if (among(U'a', U'z') || (among(U'à', U'þ') && character != U'÷') || among(U'а', U'я')) return character - 0x20;
    if (among(U'ѐ', U'џ')) return character - 0x50;
    return character == U'œ' ? U'Œ' : character == U'ß' ? U'ẞ' : character;
}

bool unicode::isBlank(char32_t character) { return character == U' ' || character == U'\n' || character == U'\u3000'; }

bool unicode::mayBreak(char32_t before, char32_t after) {
    static constexpr std::u32string_view
        neverFirst = U"，。！？：；、・·）」』】》”…ー～〜々っッゃゅょャュョァィゥェォぁぃぅぇぉ,.!?:;)%",
        neverLast = U"（「『【《“(";
    auto standsAlone = [](char32_t code) { return (code >= 0x3000 && code < 0xA000) || code >= 0xF900; };
    // Comes first, so that no later rule can allow a break before a full stop or after an opening
    // bracket.
    if (isBlank(after) || neverFirst.find(after) != neverFirst.npos || neverLast.find(before) != neverLast.npos)
        return false;
    auto isKatakana = [](char32_t code) { return code >= U'ァ' && code <= U'ー' && code != U'・'; };
    if (isKatakana(before) && isKatakana(after)) return false;  // one word, mostly
    // A digit stays with the hyphen before it, so "-5" is not torn apart.
    return isBlank(before) || (before == U'-' && after > U'9') || standsAlone(before) || standsAlone(after);
}
