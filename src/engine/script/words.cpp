#include "engine/script/words.h"
#include <map>

namespace {
/// In falling order, so that "give car" is tried before "give".
template<class Meaning> auto& vocabulary() {
    static std::map<std::string, Meaning, std::greater<>> all;
    return all;
}

template<class Meaning> const Meaning& lookUp(ScriptLine& line, const std::string& kind) {
    for (auto& [name, meaning] : vocabulary<Meaning>())
        if (line.accept(name)) return meaning;
    std::string known;
    for (auto& entry : vocabulary<Meaning>()) known = entry.first + (known.empty() ? "" : ", ") + known;
    throw ScriptFailure("\"" + line.peek() + "\" is no " + kind + "; there are: " + known);
}

Condition joined(Condition first, Condition second, bool needsBoth) {
    return {[=] { return needsBoth ? first.holds() && second.holds() : first.holds() || second.holds(); },
            first.found ? first.found : second.found};
}
}

ScriptWord::ScriptWord(const std::string& name, Act act) { vocabulary<Act>()[name] = std::move(act); }

const ScriptWord::Act& ScriptWord::read(ScriptLine& line) { return lookUp<Act>(line, "word of scripts"); }

ScriptCondition::ScriptCondition(const std::string& name, Make make) { vocabulary<Make>()[name] = std::move(make); }

Condition ScriptCondition::read(ScriptLine line) {
    if (ScriptLine other = line.cutAt("or"); !other.atEnd()) return joined(read(line), read(other), false);
    if (ScriptLine other = line.cutAt("and"); !other.atEnd()) return joined(read(line), read(other), true);
    if (line.accept("not")) {
        Condition opposite = read(line);
        return {[opposite] { return !opposite.holds(); }, opposite.found};
    }
    Condition condition = lookUp<Make>(line, "condition")(line);
    line.expectEnd();
    return condition;
}
