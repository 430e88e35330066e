/*
 * Keeps the vocabulary of the script language and reads lines with it. Static `ScriptWord` and
 * `ScriptCondition` objects enter their functions by name; the two `read` methods later match the
 * front of a line against those names. Conditions are then combined into one that can be asked
 * repeatedly.
 */
#include "engine/script/words.h"
#include <map>

namespace {
/// In falling order, so that "give car" is tried before "give".
template<class Meaning> auto& vocabulary() {
    // Made at the first call, so static objects in other files can register in whatever order they
    // are initialised. Words and conditions have separate maps.
    static std::map<std::string, Meaning, std::greater<>> all;
    return all;
}

template<class Meaning> const Meaning& lookUp(ScriptLine& line, const std::string& what) {
    for (auto& [name, meaning] : vocabulary<Meaning>())
        if (line.accept(name)) return meaning;
    std::vector<std::string> known;
    // Inserting at the front turns the falling order back into an alphabetical one.
    for (auto& entry : vocabulary<Meaning>()) known.insert(known.begin(), entry.first);
    line.lacksOneOf(known, what);
}

Condition joined(Condition first, Condition second, bool needsBoth) {
    return {[=] { return needsBoth ? first.holds() && second.holds() : first.holds() || second.holds(); },
            first.found ? first.found : second.found};
}
}

// A name that is entered twice keeps the later meaning.
ScriptWord::ScriptWord(const std::string& name, Act act) { vocabulary<Act>()[name] = std::move(act); }

ScriptWord::ScriptWord(const std::string& name, std::function<void(ScriptPlayer&)> act)
    : ScriptWord(name, [act = std::move(act)](ScriptLine& line, ScriptPlayer& player) {
          line.expectEnd();
          act(player);
      }) {}

const ScriptWord::Act& ScriptWord::read(ScriptLine& line) { return lookUp<Act>(line, "a word of scripts"); }

ScriptCondition::ScriptCondition(const std::string& name, Make make) { vocabulary<Make>()[name] = std::move(make); }

Condition ScriptCondition::read(ScriptLine line) {
    // `or` is split before `and`, and `not` comes last: "not a and b or c" means ((not a) and b)
    // or c.
    if (ScriptLine other = line.cutAt("or"); !other.atEnd()) return joined(read(line), read(other), false);
    if (ScriptLine other = line.cutAt("and"); !other.atEnd()) return joined(read(line), read(other), true);
    if (line.accept("not")) {
        Condition opposite = read(line);
        return {[opposite] { return !opposite.holds(); }, opposite.found};
    }
    Condition condition = lookUp<Make>(line, "a condition")(line);
    line.expectEnd();
    return condition;
}
