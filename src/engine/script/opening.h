#pragma once
#include <functional>
#include <string>

/// Shows one template in the running game, for `--open` and the word `open`. A path that begins with "_Scene/"
/// replaces the scene; anything else is put into it, unless a floor above has a better way.
void openForLooking(const std::string& path);

/// That better way, for example for popups. It returns false for what is not its own.
struct TemplateOpener {
    explicit TemplateOpener(std::function<bool(const std::string& path)> open);
};
