#pragma once
#include <string>
#include <string_view>

namespace unicode {
std::u32string decode(std::string_view utf8);  ///< damaged bytes become the replacement character
std::string encode(std::u32string_view characters);
char32_t capital(char32_t character);  ///< of Latin and Cyrillic letters; all others stay
bool isBlank(char32_t character);
/// Whether a line may end between the two: after blanks and hyphens, and almost anywhere in Chinese and Japanese.
bool mayBreak(char32_t before, char32_t after);
}
