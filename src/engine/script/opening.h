#pragma once
#include <functional>
#include <string>

class ScriptLine;
class ScriptPlayer;

/// Shows one template in the running game, for `--open` and the word `open`. A path that begins with "_Scene/"
/// replaces the scene; anything else is put into it.
void openForLooking(const std::string& path, ScriptPlayer& player);

/// Fails: the next word names no file of `res/` below that folder. Tells what there is, without folder and ending.
[[noreturn]] void lacksFile(const ScriptLine& line, const std::string& what, const std::string& folder,
                            const std::string& ending = ".xml");

/// Takes it away, so that it can be opened anew. False when it is gone already, or a scene: that stays.
bool clearAfterLooking(const std::string& path);

/// Lets a floor above get the game ready for that, or open the template in its own way: it then returns true.
struct TemplateOpener {
    using Open = std::function<bool(const std::string& path, ScriptPlayer& player)>;
    enum Turn { first, last };  ///< `last`: for one that takes whatever the others leave
    explicit TemplateOpener(Open open, Turn turn = first);
};
