/*
 * Turns template text into values and records what each component class offers. Classes enter a
 * registry by name; the describe functions add fields and actions to the class in `describing`,
 * which the header's templates test before they call. The readers answer false for text that does
 * not fit and then leave the value untouched.
 */
#include "engine/core/fields.h"
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <map>

// Made on first use, because components enter it from static objects in other source files, whose
// order of construction is not fixed.
static std::map<std::string, ComponentClass*>& classes() {
    static std::map<std::string, ComponentClass*> all;
    return all;
}
ComponentClass* ComponentClass::named(const std::string& name) {
    auto found = classes().find(name);
    return found == classes().end() ? nullptr : found->second;
}

void ComponentClass::enter(ComponentClass& type) {
    if (classes().emplace(type.name, &type).second) return;
    // Before main(): there is no log yet, and templates could never tell the two apart.
    std::fprintf(stderr, "There are two components named %s; rename one of them.\n", type.name.c_str());
    std::abort();
}

void detail::describeLink(void* field, const char* name, LinkKind kind, bool (*join)(Node&, void*),
                          const char* typeName) {
    // The distance from the start of the object being built, so it finds the same field in later
    // objects of the class.
    describing.type->links.push_back({name, (char*)field - describing.object, kind, join, typeName});
}
void detail::describeSetting(void* field, const char* name, bool (*read)(const std::string&, void*)) {
    describing.type->settings.push_back({name, (char*)field - describing.object, read});
}
void detail::describeAction(const char* name, std::function<void(Component&, const std::string&)> call) {
    describing.type->actions.push_back({name, std::move(call)});
}

bool fromText(const std::string& text, bool& value) {
    if (text != "true" && text != "false") return false;
    value = text == "true";
    return true;
}

template<class Number, class... Base> static bool readNumber(std::string_view text, Number& value, Base... base) {
    // std::from_chars takes a minus sign but no plus.
    if (text.starts_with('+')) text.remove_prefix(1);
    Number number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base...);
    // The text must be used up: "12px" stops at the "p" and fails.
    if (error != std::errc() || end != text.data() + text.size()) return false;
    value = number;
    return true;
}

/// Reads numbers between blanks, at least so many; the others stay as they are.
template<class Vector> static bool readVector(std::string_view text, Vector& value, int atLeast) {
    constexpr std::string_view blanks = " \t\n";
    Vector read = value;
    int count = 0;
    for (size_t from = text.find_first_not_of(blanks); from != text.npos; ++count) {
        size_t end = text.find_first_of(blanks, from);
        // One number too many fails before read[count] could go past the end. For the last number
        // `end` may be npos, and substr then cuts at the end of the text.
        if (count == read.length() || !readNumber(text.substr(from, end - from), read[count])) return false;
        from = text.find_first_not_of(blanks, end);
    }
    if (count < atLeast) return false;
    value = read;
    return true;
}

bool fromText(const std::string& text, int& value) { return readNumber(text, value); }
bool fromText(const std::string& text, float& value) { return readNumber(text, value); }
bool fromText(const std::string& text, vec2& value) { return readVector(text, value, 2); }
bool fromText(const std::string& text, vec3& value) { return readVector(text, value, 2); }

bool fromText(const std::string& text, vec4& value) {
    if (!text.starts_with('#')) return readVector(text, value, 4);
    // "#FF8000" gains "FF", is read as 0xFF8000FF and split into 255, 128, 0 and 255, which gives
    // 1, about 0.5, 0 and 1.
    std::string digits = text.substr(1) + (text.size() == 7 ? "FF" : "");
    uint32_t packed = 0;
    if (digits.size() != 8 || !readNumber(digits, packed, 16)) return false;
    value = vec4(packed >> 24, packed >> 16 & 255, packed >> 8 & 255, packed & 255) / 255.0f;
    return true;
}
