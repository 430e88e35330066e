#pragma once
#include <functional>
#include <optional>
#include <string>

/// Where widgets get their words. The engine knows no language: the game registers how keys are looked up.
namespace texts {
using Lookup = std::function<std::optional<std::string>(const std::string& key)>;
Lookup useLookup(Lookup lookup);  ///< returns the one before
/// After each change of language: all texts look their words up again. "ja", "ko" and "tw" choose their own signs.
void setLanguage(const std::string& language);
std::string of(const std::string& keyOrWords);  ///< what is no key stands for itself
unsigned generation();                          ///< changes when the words may have
}
