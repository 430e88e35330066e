#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

struct TextArgument {
    enum { whole, fraction, words } kind;
    long long number = 0;
    double real = 0;
    std::string_view text;
    TextArgument(int value) : kind(whole), number(value), real(value) {}
    TextArgument(int64_t value) : kind(whole), number(value), real(double(value)) {}
    TextArgument(float value) : kind(fraction), real(value) {}
    TextArgument(double value) : kind(fraction), real(value) {}
    TextArgument(const std::string& value) : kind(words), text(value) {}
    TextArgument(const char* value) : kind(words), text(value) {}
};
std::string fillText(std::string_view pattern, std::initializer_list<TextArgument>);

/// Fills "{0}", "{1:D2}", "{0:F0}" or "{0:N0}". Halves round to even.
template<class... Values> std::string formatText(std::string_view pattern, const Values&... values) {
    return fillText(pattern, {TextArgument(values)...});
}
