/*
 * Formats numbers into patterns, reads numbers back, and cuts, replaces and checks text,
 * independent of the system's locale. `fillText` finds the places in a pattern and hands each
 * number to `numberText`, which picks the style. `parseInt` serves callers and also reads the
 * indices and digit counts inside patterns. What cannot be read gives an empty optional instead of
 * an exception. `trimText` and `withoutByteOrderMark` return views, valid only as long as the
 * caller's text.
 */
#include "engine/data/text.h"
#include <algorithm>
#include <charconv>
#include <climits>
#include <cmath>

namespace {
std::string decimalText(double value, std::chars_format style, int precision) {
    char buffer[400];  // the largest double has 309 digits
    std::string text(buffer, std::to_chars(buffer, std::end(buffer), value, style, precision).ptr);
    // A small negative value may round to nothing: -0.001 with two decimals gives "-0.00", which
    // becomes "0.00".
    if (text[0] == '-' && text.find_first_not_of("-0.") == std::string::npos) text.erase(0, 1);
    std::replace(text.begin(), text.end(), 'e', 'E');
    return text;
}

// The sign does not count as a digit: -5 with three digits gives "-005".
std::string withLeadingZeros(long long value, size_t digits) {
    std::string text = std::to_string(value);
    size_t sign = value < 0;
    if (text.size() < digits + sign) text.insert(sign, digits + sign - text.size(), '0');
    return text;
}

std::string withThousands(std::string text) {
    size_t sign = text[0] == '-';
    // Goes from right to left, so that commas already set do not shift the places still to come.
    // The sign is left out, or -123456 would become "-,123,456".
    for (size_t at = std::min(text.find('.'), text.size()); at > 3 + sign;) text.insert(at -= 3, ",");
    return text;
}

std::string numberText(const TextArgument& value, std::string_view format) {
    char style = format.empty() ? ' ' : format[0];
    // "F" gives two decimals, "F50" thirty. The upper limit also keeps fixed text within the
    // buffer of `decimalText`: sign, 309 digits, point and 30 decimals make 341.
    auto digitsOr = [&](int usual) { return std::clamp(parseInt(format.substr(1)).value_or(usual), 0, 30); };
    switch (style) {
    case 'D': return withLeadingZeros(value.number, digitsOr(0));
    case 'F': return decimalText(value.real, std::chars_format::fixed, digitsOr(2));
    case 'N': return withThousands(decimalText(value.real, std::chars_format::fixed, digitsOr(2)));
    }
    if (value.kind == TextArgument::whole) return std::to_string(value.number);
    return decimalText(value.real, std::chars_format::general, value.digits);
}

template<class Number> std::optional<Number> parseWholeText(std::string_view text) {
    text = trimText(text);
    // `from_chars` takes no plus sign. "+-5" keeps its plus and is refused, else it would read as
    // -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number value{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}
}

std::string fillText(std::string_view pattern, std::initializer_list<TextArgument> values) {
    std::string out;
    for (size_t at = 0; at < pattern.size(); ++at) {
        size_t end = pattern[at] == '{' ? pattern.find('}', at) : std::string_view::npos;
        std::string_view inside = end == std::string_view::npos ? "" : pattern.substr(at + 1, end - at - 1);
        size_t colon = std::min(inside.find(':'), inside.size());
        // No index, an unreadable one or a negative one ends up at or beyond the count. The brace
        // is then copied as it is and the search goes on behind it, so "{{0}}" with 7 gives "{7}".
        size_t index = inside.empty() ? values.size() : size_t(parseInt(inside.substr(0, colon)).value_or(-1));
        if (index >= values.size()) {
            out += pattern[at];
            continue;
        }
        const TextArgument& value = values.begin()[index];
        if (value.kind == TextArgument::words) out += value.text;
        else out += numberText(value, inside.substr(std::min(colon + 1, inside.size())));
        at = end;
    }
    return out;
}

std::string_view trimText(std::string_view text) {
    const char* blanks = " \t\r\n\f\v";
    size_t first = text.find_first_not_of(blanks);
    // Without this, `substr` would throw for a text of blanks only.
    if (first == std::string_view::npos) return text.substr(0, 0);
    return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::vector<std::string> splitText(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    // `<=` keeps the piece after a final separator: "a,,b," gives "a", "", "b" and "". An empty
    // text gives one empty piece.
    for (size_t from = 0, end; from <= text.size(); from = end + 1) {
        end = std::min(text.find(separator, from), text.size());
        pieces.emplace_back(text.substr(from, end - from));
    }
    return pieces;
}

std::string replaceText(std::string_view text, std::string_view from, std::string_view to) {
    std::string out;
    // Goes on behind each find, so a `to` that contains `from` is not replaced again. An empty
    // `from` changes nothing.
    for (size_t found; !from.empty() && (found = text.find(from)) != std::string_view::npos;) {
        out.append(text.substr(0, found)).append(to);
        text.remove_prefix(found + from.size());
    }
    return out.append(text);
}

// Changes ASCII letters only, which leaves the bytes of longer UTF-8 characters whole.
std::string lowerCaseText(std::string text) {
    for (char& letter : text)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    return text;
}

std::optional<int> parseInt(std::string_view text) { return parseWholeText<int>(text); }

std::optional<float> parseFloat(std::string_view text) {
    // Every comma goes, so "1,234.5" reads as 1234.5, but "1,5" as 15. `from_chars` also accepts
    // "inf" and "nan", hence the second check.
    auto value = parseWholeText<float>(replaceText(text, ",", ""));
    return value && std::isfinite(*value) ? value : std::nullopt;
}

// Limits before converting, as a double outside the range of int has no defined result: 3e9 gives
// INT_MAX, -2.7 gives -2.
int truncateToInt(double value) { return std::isnan(value) ? 0 : int(std::clamp<double>(value, INT_MIN, INT_MAX)); }

// `at` must lie within the text. It ends up behind the character, or just one byte further when
// that is not valid.
std::optional<char32_t> takeUtf8(std::string_view text, size_t& at) {
    unsigned char first = text[at++];
    if (first < 0x80) return first;
    size_t more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    if (first < 0xC0 || first > 0xF4 || at + more > text.size()) return std::nullopt;
    // Keeps the payload bits of the first byte. E2 82 AC has two more bytes: 2, then 0x82, then
    // 0x20AC.
    char32_t code = first & (0x3F >> more);
    for (unsigned char next : text.substr(at, more)) {
        if ((next & 0xC0) != 0x80) return std::nullopt;
        code = code << 6 | (next & 0x3F);
    }
    static const char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    // Refuses codes written longer than needed, such as C0 80 for zero, and the surrogates, which
    // UTF-8 does not allow.
    if (code < smallest[more] || code > 0x10FFFF || (code >= 0xD800 && code <= 0xDFFF)) return std::nullopt;
    at += more;
    return code;
}

// Counts lines from 1; 0 means that the whole text is valid.
int firstLineNotUtf8(std::string_view text) {
    int line = 1;
    for (size_t at = 0; at < text.size();) {
        auto character = takeUtf8(text, at);
        if (!character) return line;
        line += *character == '\n';
    }
    return 0;
}

std::string_view withoutByteOrderMark(std::string_view text) {
    return text.starts_with("\xEF\xBB\xBF") ? text.substr(3) : text;
}
