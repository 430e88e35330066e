/*
 * Turns the text of a script into a flat list of steps, and hands out the words of a single line.
 * ScriptLine splits its text once and then moves a cursor to the right as words are taken; a
 * request that does not fit throws a ScriptFailure and leaves the cursor where it was.
 * ScriptReader goes through one file line by line, calls itself for nested blocks and makes a new
 * reader for an included file. Blocks become relative jumps or repeated copies, so a finished list
 * can be put into another at any place.
 */
#include "engine/script/script.h"
#include "engine/core/fields.h"
#include "engine/data/text.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iomanip>
#include <limits>
#include <sstream>
#include <utility>

// Quotes keep spaces inside one word, and a backslash escapes the next letter there. A # starts a
// comment only where a word could begin, so a#b stays one word.
ScriptLine::ScriptLine(const std::string& text) {
    std::istringstream letters(text);
    while (letters >> std::ws && !letters.eof() && letters.peek() != '#') {
        Word word{.quoted = letters.peek() == '"'};
        if (!(letters >> std::quoted(word.text))) throw ScriptFailure("a double quote is not closed");
        words.push_back(std::move(word));
    }
}

/// The share of letters that two names have in common, in the same order; a capital counts as its small letter.
static float likeness(const std::string& name, const std::string& given) {
    // Finds the longest common subsequence with a single row: common[at] already belongs to this
    // letter, common[at + 1] still to the last one, and before is the value diagonal to both.
    // "coin" against "cion" shares 3 letters, which gives 2 * 3 / 8 = 0.75.
    const std::string letters = lowerCaseText(name);
    std::vector<int> common(letters.size() + 1);  // of what has been looked at of both
    for (char letter : lowerCaseText(given)) {
        int before = 0;
        for (size_t at = 0; at < letters.size(); ++at) {
            const int here = letters[at] == letter ? before + 1 : std::max(common[at], common[at + 1]);
            before = std::exchange(common[at + 1], here);
        }
    }
    return 2.0f * float(common.back()) / float(name.size() + given.size());
}

void ScriptLine::lacks(const std::string& what, const std::string& more) const {
    throw ScriptFailure(what + " is needed " + (atEnd() ? "at the end" : "in place of \"" + peek() + "\"") + more);
}

void ScriptLine::lacksOneOf(std::vector<std::string> names, const std::string& what) const {
    constexpr size_t mostListed = 40, nearest = 10;
    if (names.empty()) lacks(what, "; there is none yet");
    // A name that begins with the given word gets 1 on top of its likeness, so it comes before
    // those that only resemble it. At the end of the line there is nothing to compare, and the
    // names keep their order.
    std::ranges::stable_sort(names, std::greater(), [&](const std::string& name) {
        return float(name.starts_with(peek())) + likeness(name, peek());
    });
    const bool tooMany = names.size() > mostListed;
    if (tooMany) names.resize(nearest);
    std::string list = tooMany ? "; there are, among others" : "; there are";
    for (const std::string& name : names) list += (&name == &names[0] ? ": " : ", ") + name;
    lacks(what, list);
}

std::string ScriptLine::word() {
    if (peek().empty()) lacks("a name or text");
    return words[next++].text;
}

std::string ScriptLine::text() {
    if (atEnd()) lacks("a text");
    return words[next++].text;
}

std::string ScriptLine::oneOf(const std::vector<std::string>& names, const std::string& what) {
    if (!std::ranges::count(names, peek())) lacksOneOf(names, what);
    return word();
}

bool ScriptLine::atNumber() const {
    float value = 0;
    return !atQuoted() && fromText(peek(), value);
}

/// "a number from 1 to 5", "a number from 1 on".
template<class Number> static std::string withLimits(const std::string& kind, Number least, Number most) {
    if (least == std::numeric_limits<Number>::lowest()) return kind;
    return formatText(most == std::numeric_limits<Number>::max() ? "{0} from {1} on" : "{0} from {1} to {2}", kind,
                      least, most);
}

float ScriptLine::number(float least, float most) {
    float value = 0;
    // A negated range check, so that a NaN, for which both comparisons are false, is refused too.
    if (!fromText(peek(), value) || !(value >= least && value <= most)) lacks(withLimits("a number", least, most));
    ++next;
    return value;
}

int ScriptLine::whole(int least, int most) {
    int value = 0;
    if (!fromText(peek(), value) || value < least || value > most) lacks(withLimits("a whole number", least, most));
    ++next;
    return value;
}

// The cursor moves only after all parts of the keyword have matched, so a caller can try one
// keyword after another. A word in quotes never matches, which lets a text be the same as a
// keyword.
bool ScriptLine::accept(const std::string& keyword) {
    std::istringstream wanted(keyword);
    size_t at = next;
    for (std::string part; wanted >> part; ++at)
        if (at == words.size() || words[at].quoted || words[at].text != part) return false;
    next = at;
    return true;
}

void ScriptLine::expect(const std::string& keyword) {
    if (!accept(keyword)) lacks("\"" + keyword + "\"");
}

void ScriptLine::expectEnd() const {
    if (!atEnd()) throw ScriptFailure("the line should end before: " + rest());
}

std::string ScriptLine::rest() const {
    std::ostringstream text;
    for (size_t at = next; at < words.size(); ++at) {
        if (at > next) text << ' ';
        if (words[at].quoted) text << std::quoted(words[at].text);
        else text << words[at].text;
    }
    return text.str();
}

ScriptLine ScriptLine::cutAt(const std::string& keyword) {
    auto found = std::find_if(words.begin() + next, words.end(),
                              [&](const Word& word) { return !word.quoted && word.text == keyword; });
    ScriptLine behind;
    if (found == words.end()) return behind;
    behind.words.assign(found + 1, words.end());
    // Because of this an empty result can only mean that the keyword is missing.
    if (behind.atEnd()) throw ScriptFailure("something must follow \"" + keyword + "\"");
    words.erase(found, words.end());
    return behind;
}

namespace {
using Steps = std::vector<Script::Step>;
using Kind = Script::Step::Kind;

/// A failure that names its line already.
struct PlacedFailure : ScriptFailure {
    using ScriptFailure::ScriptFailure;
};

std::string contentOf(const std::string& path) {
    std::ifstream file(path);
    if (!file || std::filesystem::is_directory(path)) throw ScriptFailure("there is no script " + path);
    return {std::istreambuf_iterator<char>(file), {}};
}

void append(Steps& steps, const Steps& more) { steps.insert(steps.end(), more.begin(), more.end()); }

class ScriptReader {
public:
    ScriptReader(const std::string& text, std::string path, int depth)
        : lines(text), path(std::move(path)), depth(depth) {}

    Steps readAll() try {
        Steps steps = readBlock();
        if (!closer.empty()) throw ScriptFailure("\"" + closer + "\" belongs to no block");
        return steps;
    } catch (const PlacedFailure&) {
        // Names its line already, perhaps one in an included file; adding this reader's place
        // would name a second one.
        throw;
    } catch (const ScriptFailure& failure) {
        throw PlacedFailure(where() + ": " + failure.what());
    }

private:
    std::string where() const { return path + ":" + std::to_string(lineNumber); }

    /// Up to `end`, `else` or the end of the file; `closer` tells which.
    Steps readBlock() {
        Steps steps;
        for (std::string text; std::getline(lines, text);) {
            ++lineNumber;
            ScriptLine line(text);
            if (line.atEnd()) continue;
            // Nested blocks overwrite closer as well, but it is set anew for each line that has
            // words, so on return it tells what ended this block.
            closer = line.rest();
            if (closer == "end" || closer == "else") return steps;
            append(steps, readStatement({Kind::word, where(), line.rest(), line}));
        }
        closer.clear();
        return steps;
    }

    Steps readStatement(Script::Step first) {
        // accept() takes the keyword off the line, so the steps of while and if hold just the
        // condition, while their text is still the whole line.
        if (first.line.accept("include")) return readIncluded(first.line);
        if (first.line.accept("repeat")) return readRepeat(first);
        if (first.line.accept("while")) return readWhile(first);
        if (first.line.accept("if")) return readIf(first);
        return {first};
    }

    Steps readIncluded(ScriptLine line) const {
        constexpr int deepest = 20;
        if (depth == deepest) throw ScriptFailure("scripts include each other without end");
        std::string other = (std::filesystem::path(path).parent_path() / line.word()).lexically_normal();
        line.expectEnd();
        return ScriptReader(contentOf(other), other, depth + 1).readAll();
    }

    Steps readRepeat(Script::Step opener) {
        constexpr int most = 10000;  // each round is written out
        int times = opener.line.whole(1, most);
        opener.line.expectEnd();
        Steps body = readBlock(), steps;
        expectClosed(opener);
        // Jumps inside the body stay right in each copy because they count steps from where they
        // stand.
        for (int run = 0; run < times; ++run) append(steps, body);
        return steps;
    }

    // With a body of 3 steps the list is jumpUnless +5, the body, jump -4: the last step leads
    // back to the condition at 0, and a condition that fails leads to 5, just behind the loop.
    Steps readWhile(const Script::Step& opener) {
        Steps steps = readBlock();
        expectClosed(opener);
        steps.push_back(jump(opener, Kind::jump, -int(steps.size()) - 1));
        steps.insert(steps.begin(), jump(opener, Kind::jumpUnless, int(steps.size()) + 1));
        return steps;
    }

    // With 2 steps and 1 in the else block, jumpUnless +4 leads to the else step at 4, and jump +2
    // at 3 passes over it. A second else leaves closer at "else", which expectClosed refuses.
    Steps readIf(const Script::Step& opener) {
        Steps steps = readBlock();
        Steps otherwise = closer == "else" ? readBlock() : Steps();
        expectClosed(opener);
        steps.push_back(jump(opener, Kind::jump, int(otherwise.size()) + 1));
        steps.insert(steps.begin(), jump(opener, Kind::jumpUnless, int(steps.size()) + 1));
        append(steps, otherwise);
        return steps;
    }

    static Script::Step jump(Script::Step opener, Kind kind, int distance) {
        opener.kind = kind;
        opener.distance = distance;
        return opener;
    }

    void expectClosed(const Script::Step& opener) const {
        // Names the opener's line, since the reader itself may have come to the end of the file by
        // now.
        if (closer != "end") throw PlacedFailure(opener.where + ": this block has no \"end\"");
    }

    std::istringstream lines;
    std::string path, closer;
    int depth, lineNumber = 0;
};
}

Script Script::fromFile(const std::string& path) { return fromText(contentOf(path), path); }

Script Script::fromText(const std::string& text, const std::string& path) {
    return {ScriptReader(text, path, 0).readAll()};
}

Script Script::opening(const std::string& templatePath) { return fromText("open \"" + templatePath + '"', "--open"); }

// A while or if step counts by the first word of its condition, as its keyword is gone from the
// line.
bool Script::uses(const std::string& word) const {
    return std::ranges::any_of(steps, [&](const Step& step) { return step.line.peek() == word; });
}
