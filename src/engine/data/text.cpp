#include "engine/data/text.h"
#include <cstdio>
#include <cstdlib>

static std::string numberText(const TextArgument& value, std::string_view format) {
    char text[64];
    int digits = format.size() > 1                    ? std::atoi(std::string(format.substr(1)).c_str())
                 : format.empty() || format[0] == 'D' ? 0
                                                      : 2;
    switch (format.empty() ? ' ' : format[0]) {
    case 'D': std::snprintf(text, sizeof text, "%0*lld", digits + (value.number < 0), value.number); return text;
    case 'F':
    case 'N': std::snprintf(text, sizeof text, "%.*f", digits, value.real); break;
    default:
        if (value.kind == TextArgument::whole) return std::to_string(value.number);
        std::snprintf(text, sizeof text, "%.7G", value.real);
        return text;
    }
    std::string result = text;
    if (format[0] == 'N') {
        size_t point = result.find('.'), at = point == std::string::npos ? result.size() : point;
        while (at > 3 + size_t(result[0] == '-')) result.insert(at -= 3, ",");
    }
    return result;
}

std::string fillText(std::string_view pattern, std::initializer_list<TextArgument> values) {
    std::string out;
    for (size_t i = 0; i < pattern.size();) {
        size_t end = pattern[i] == '{' ? pattern.find('}', i) : std::string_view::npos;
        size_t index = end == std::string_view::npos
                           ? values.size()
                           : size_t(std::atoi(std::string(pattern.substr(i + 1, end - i - 1)).c_str()));
        if (index >= values.size()) {
            out += pattern[i++];
            continue;
        }
        auto& value = values.begin()[index];
        auto colon = pattern.substr(i, end - i).find(':');
        out +=
            value.kind == TextArgument::words
                ? std::string(value.text)
                : numberText(value,
                             colon == std::string_view::npos ? "" : pattern.substr(i + colon + 1, end - i - colon - 1));
        i = end + 1;
    }
    return out;
}
