#pragma once
#include "engine/script/script.h"
#include <functional>

class ScriptPlayer;

/// Adds a word to the script language, from any floor. `docs/scripts.md` lists them all.
///     static const ScriptWord giveCars("give cars", [](ScriptLine& line, ScriptPlayer& player) {
///         const int count = line.whole(1, 9);
///         line.expectEnd();
///         …
///     });
struct ScriptWord {
    /// Reads the line to its end before it does anything: so a mistyped one leaves nothing half done.
    using Act = std::function<void(ScriptLine& line, ScriptPlayer& player)>;
    ScriptWord(const std::string& name, Act act);
    ScriptWord(const std::string& name, std::function<void(ScriptPlayer&)> act);  ///< for a word that stands alone

    /// Takes the longest name with which the line goes on; fails the script when there is none.
    static const Act& read(ScriptLine& line);
};

/// Something that is so or is not. It serves `wait`, `expect`, `until`, `if` and `while` alike.
struct Condition {
    std::function<bool()> holds;
    std::function<std::string()> found = {};  ///< what there is instead, for the message
};

/// Adds a condition to the script language, from any floor.
///     static const ScriptCondition cars("cars", [](ScriptLine& line) {
///         return Condition{[wanted = line.whole()] { return OwnedCars() == wanted; }};
///     });
struct ScriptCondition {
    using Make = std::function<Condition(ScriptLine& line)>;
    ScriptCondition(const std::string& name, Make make);

    /// All the rest of the line: conditions with `not` before them and `and` or `or` between them.
    static Condition read(ScriptLine line);
};
