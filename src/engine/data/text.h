#pragma once
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Texts are UTF-8. Nothing here depends on the machine's language settings.

/// One value for `formatText`.
struct TextArgument {
    enum { whole, fraction, words } kind;
    long long number = 0;
    double real = 0;
    int digits = 0;  ///< of a fraction, that count
    std::string_view text;
    TextArgument(int value) : kind(whole), number(value), real(value) {}
    TextArgument(int64_t value) : kind(whole), number(value), real(double(value)) {}
    TextArgument(size_t value) : TextArgument(int64_t(value)) {}
    TextArgument(float value) : kind(fraction), real(value), digits(7) {}
    TextArgument(double value) : kind(fraction), real(value), digits(15) {}
    TextArgument(const std::string& value) : kind(words), text(value) {}
    TextArgument(std::string_view value) : kind(words), text(value) {}
    TextArgument(const char* value) : kind(words), text(value) {}
};
std::string fillText(std::string_view pattern, std::initializer_list<TextArgument>);

/// Fills "{0}", "{1:D2}", "{0:F0}" or "{0:N0}". Halves round to even. Other braces stay as they are.
template<class... Values> std::string formatText(std::string_view pattern, const Values&... values) {
    return fillText(pattern, {TextArgument(values)...});
}

std::string_view trimText(std::string_view text);                           ///< without white space at its ends
std::vector<std::string> splitText(std::string_view text, char separator);  ///< empty pieces are kept
std::string replaceText(std::string_view text, std::string_view from, std::string_view to);  ///< every occurrence
std::string lowerCaseText(std::string text);                                                 ///< A to Z only

std::optional<int> parseInt(std::string_view text);      ///< allows white space around it and a sign
std::optional<float> parseFloat(std::string_view text);  ///< the same, with "." as mark and "," between thousands
/// Drops the fraction. What lies beyond the range of an int gives its nearest end.
int truncateToInt(double value);

/// The character at `at`, which moves past it. A byte that is no UTF-8 gives nothing and is stepped over.
std::optional<char32_t> takeUtf8(std::string_view text, size_t& at);
/// The number, from 1, of the first line that is no UTF-8; 0 when all are.
int firstLineNotUtf8(std::string_view text);
std::string_view withoutByteOrderMark(std::string_view text);
