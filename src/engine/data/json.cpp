/*
 * Turns JSON text into a `Json` tree and converts between such trees, plain values and text.
 * `Json::read` lets the library's parser send events to a builder, which fills the tree from the
 * root inwards. The `json::read` overloads then check the kind of a node through its `Place` and
 * assign the value only when it fits, so a default survives bad input. Reports climb the chain of
 * places, gaining a name at each level, and are logged at the outermost. The `write` overloads
 * append to one string and keep it plain ASCII.
 */
#include "engine/data/json.h"
#include "engine/core/log.h"
#include "engine/data/text.h"
#include <cfloat>
#include <charconv>
#include <climits>
#include <cmath>
#include <nlohmann/json.hpp>

namespace {
/// Builds our tree from the reader's events, so that no other file pays for the library's headers.
class TreeBuilder {
public:
    explicit TreeBuilder(Json& root) : root(root) {}
    std::string problem;

    bool null() { return put(Json::Kind::none, 0, ""); }
    bool boolean(bool value) { return put(Json::Kind::boolean, value, value ? "true" : "false"); }
    // The digits are kept beside the double, which is exact only up to 2^53: 9007199254740993
    // would come back as 9007199254740992.
    bool number_integer(int64_t value) { return put(Json::Kind::number, double(value), std::to_string(value)); }
    bool number_unsigned(uint64_t value) { return put(Json::Kind::number, double(value), std::to_string(value)); }
    bool number_float(double value, const std::string& text) { return put(Json::Kind::number, value, text); }
    bool string(std::string& value) { return put(Json::Kind::text, 0, value); }
    bool binary(std::vector<uint8_t>&) { return false; }
    bool start_object(size_t) { return start(Json::Kind::object); }
    bool start_array(size_t) { return start(Json::Kind::list); }
    bool end_object() { return finish(); }
    bool end_array() { return finish(); }
    bool key(std::string& name) {
        // The name goes in before its value arrives, so names and items share their index once the
        // value is there.
        open.back()->names.push_back(name);
        return true;
    }
    bool parse_error(size_t, const std::string&, const nlohmann::json::exception& error) {
        std::string_view what = error.what();
        // Cuts off the library's bracketed error code, up to the first "] ", and keeps at most 200
        // characters.
        problem = what.substr(what.find("] ") + 2, 200);
        return false;
    }

private:
    static constexpr size_t deepest = 100;  // trees are walked and freed by recursion

    Json& next() { return open.empty() ? root : open.back()->items.emplace_back(); }
    bool put(Json::Kind kind, double number, std::string text) {
        next() = {kind, number, std::move(text)};
        return true;
    }
    bool start(Json::Kind kind) {
        open.push_back(&next());
        open.back()->kind = kind;
        // The 101st open level sets the problem, and returning false makes the parser stop.
        if (open.size() > deepest) problem = "lists and objects are nested too deeply";
        return problem.empty();
    }
    bool finish() {
        open.pop_back();
        return true;
    }

    Json& root;
    // The chain of unfinished lists and objects, innermost last. The pointers stay valid because
    // only the innermost one gets new items, so no list that holds an open child can reallocate.
    std::vector<Json*> open;
};

void writeUtf16Unit(std::string& out, char32_t unit) {
    out += "\\u";
    for (int shift = 12; shift >= 0; shift -= 4) out += "0123456789ABCDEF"[unit >> shift & 15];
}

void writeEscaped(std::string& out, char32_t character) {
    static constexpr std::u32string_view special = U"\n\r\t\"\\\f\b";
    // Both strings must keep the same order: a tab is at index 2 in the first and becomes the 't'
    // at index 2 in the second.
    if (size_t which = special.find(character); which != special.npos) {
        out += '\\';
        out += "nrt\"\\fb"[which];
    } else if (character < 0x10000) {
        writeUtf16Unit(out, character);
    } else {
        // Beyond 16 bits a character needs a surrogate pair. U+1F600 less 0x10000 is 0xF600; its
        // upper bits 0x3D give D83D and its lower ten bits 0x200 give DE00.
        writeUtf16Unit(out, 0xD800 + ((character - 0x10000) >> 10));
        writeUtf16Unit(out, 0xDC00 + ((character - 0x10000) & 0x3FF));
    }
}

// Bytes of 0x80 and above fail this test whether `char` is signed or not, so UTF-8 sequences are
// escaped too.
bool needsNoEscape(char byte) { return byte >= 0x20 && byte <= 0x7E && byte != '"' && byte != '\\'; }

template<class Vector> bool readVector(const Json& from, Vector& vector, const json::Place& place) {
    std::vector<float> numbers;
    if (!json::read(from, numbers, place)) return false;
    // Reading the list skips items that are no numbers, so [1, "x", 3] arrives here with two and
    // is refused as a vec3. The vector is assigned whole or not at all.
    if (numbers.size() != size_t(vector.length())) {
        place.report(formatText("{0} numbers are expected", int(vector.length())));
        return false;
    }
    std::copy(numbers.begin(), numbers.end(), &vector[0]);
    return true;
}
}

bool Json::read(const std::string& text, Json& into, const std::string& source) {
    into = {};
    TreeBuilder builder(into);
    if (nlohmann::json::sax_parse(text, &builder)) return true;
    if (!source.empty()) logs::error(source + ": " + builder.problem);
    into = {};  // its last name may have no item
    return false;
}

const Json* Json::find(std::string_view name) const {
    // Walks backwards so that the last of several equal names wins. The pointer leads into this
    // tree and lasts only as long as its items stay put.
    for (size_t i = names.size(); i--;)
        if (names[i] == name) return &items[i];
    return nullptr;
}

namespace json {
bool Place::holds(const Json& value, Json::Kind kind) const {
    // In the order of `Json::Kind`, whose values are the indices.
    static const char* const kinds[] = {"null", "true or false", "a number", "a text", "a list", "an object"};
    if (value.kind != kind && value.kind != Json::Kind::none)
        report(formatText("{0} is expected, not {1}", kinds[int(kind)], kinds[int(value.kind)]));
    return value.kind == kind;
}

void Place::report(const std::string& what) const {
    // "BuyPrice: ..." becomes "10001: BuyPrice: ..." one level up, and so on. An outermost place
    // without a name drops the report.
    if (within) within->report(std::string(name) + ": " + what);
    else if (!name.empty()) logs::warning(std::string(name) + ": " + what + "; skipped");
}

void write(std::string& out, bool value) { out += value ? "true" : "false"; }
void write(std::string& out, int value) { write(out, int64_t(value)); }
void write(std::string& out, int64_t value) {
    char text[24];
    out.append(text, std::to_chars(text, std::end(text), value).ptr);
}

// JSON has no words for the infinite and the undefined; writing them would make the whole file unreadable.
void write(std::string& out, double value) {
    // Infinities become the largest float, so they also fit a float when read back. The clamp
    // matters because the largest double, rounded to 15 digits, would exceed the range of a
    // double.
    value = std::isnan(value)   ? 0
            : std::isinf(value) ? std::copysign(FLT_MAX, value)
                                : std::clamp(value, -1e308, 1e308);
    char buffer[32];
    char* end = std::to_chars(buffer, std::end(buffer), value, std::chars_format::general, 15).ptr;
    std::replace(buffer, end, 'e', 'E');
    std::string_view text(buffer, end);
    out += text;
    // Marks the number as a fraction: 3 is written as 3.0, while 0.5 and 1E+20 stay as they are.
    if (text.find_first_of(".E") == text.npos) out += ".0";
}

void write(std::string& out, const std::string& value) {
    constexpr char32_t replacementCharacter = 0xFFFD;
    out += '"';
    for (size_t at = 0; at < value.size();) {
        // Copies a run of plain characters at once, then escapes the one that ended it. The loop
        // relies on `takeUtf8` to move `at` past that one; where it yields no character, U+FFFD is
        // written.
        size_t from = at;
        while (at < value.size() && needsNoEscape(value[at])) ++at;
        out.append(value, from, at - from);
        if (at < value.size()) writeEscaped(out, takeUtf8(value, at).value_or(replacementCharacter));
    }
    out += '"';
}

bool read(const Json& from, bool& value, const Place& place) {
    if (!place.holds(from, Json::Kind::boolean)) return false;
    value = from.number != 0;
    return true;
}

template<class Whole> static bool readWhole(const Json& from, Whole& value, const Place& place, Whole most) {
    if (!place.holds(from, Json::Kind::number)) return false;
    Whole number = 0;
    const char* last = from.text.data() + from.text.size();
    auto [end, error] = std::from_chars(from.text.data(), last, number);
    // The whole text must be digits with an optional minus: "1.5" stops at the point and "1E3" at
    // the E, so both are refused. The limit is the same on both sides, which also keeps `-most`
    // from overflowing.
    if (error != std::errc() || end != last || number > most || number < -most) {
        place.report(from.text + " is no whole number that fits");
        return false;
    }
    value = number;
    return true;
}
/// Anybody's file may hold any number. The limit leaves room, so that counting on from one cannot overflow.
bool read(const Json& from, int& value, const Place& place) { return readWhole(from, value, place, 1'000'000'000); }
bool read(const Json& from, int64_t& value, const Place& place) { return readWhole(from, value, place, INT64_MAX); }

bool read(const Json& from, double& value, const Place& place) {
    if (!place.holds(from, Json::Kind::number)) return false;
    value = from.number;
    return true;
}

bool read(const Json& from, float& value, const Place& place) {
    if (!place.holds(from, Json::Kind::number)) return false;
    // Clamped first, because converting a double beyond the range of a float is undefined: 1e300
    // becomes FLT_MAX, without a report.
    value = float(std::clamp<double>(from.number, -FLT_MAX, FLT_MAX));
    return true;
}

bool read(const Json& from, std::string& value, const Place& place) {
    if (!place.holds(from, Json::Kind::text)) return false;
    value = from.text;
    return true;
}

bool read(const Json& from, DateTime& value, const Place& place) {
    if (!place.holds(from, Json::Kind::text)) return false;
    // A text that is no date leaves `value` as it was.
    if (DateTime::read(from.text, value)) return true;
    place.report('"' + from.text + "\" is no date");
    return false;
}

bool read(const Json& from, glm::vec2& value, const Place& place) { return readVector(from, value, place); }
bool read(const Json& from, glm::vec3& value, const Place& place) { return readVector(from, value, place); }
bool read(const Json& from, glm::vec4& value, const Place& place) { return readVector(from, value, place); }

bool readKey(const std::string& name, std::string& key, const Place&) {
    key = name;
    return true;
}

// JSON has only texts as keys, so a number is parsed from the name. On failure the key stays
// untouched and the map being read skips the entry.
bool readKey(const std::string& name, int& key, const Place& place) {
    auto number = parseInt(name);
    if (number) key = *number;
    else place.report("the key is no whole number");
    return number.has_value();
}
}
