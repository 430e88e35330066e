#pragma once
#include <cfloat>
#include <climits>
#include <stdexcept>
#include <string>
#include <vector>

/// Ends a script: a line that makes no sense, or a game that is not as the line expects.
struct ScriptFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The words of a line, read from left to right. Asking for what is not there fails the script.
class ScriptLine {
public:
    explicit ScriptLine(const std::string& text = "");

    std::string word();  ///< a name, or a text in double quotes without them; never an empty one
    std::string text();  ///< the same, and it may be empty
    /// One of these; `what` is "a currency", say.
    std::string oneOf(const std::vector<std::string>& names, const std::string& what);
    template<class Map> std::string keyOf(const Map& map, const std::string& what);
    template<class Enum> Enum valueOf(const std::string& what);  ///< by its name; "None" is no choice
    float number(float least = -FLT_MAX, float most = FLT_MAX);
    float seconds() { return number(0); }
    int whole(int least = INT_MIN, int most = INT_MAX);
    bool accept(const std::string& keyword);  ///< takes it if it comes next; it may be several words
    void expect(const std::string& keyword);
    void expectEnd() const;
    /// Fails: `what` is needed in place of the next word.
    [[noreturn]] void lacks(const std::string& what, const std::string& more = "") const;
    /// The same, and tells what there is, the likeliest first.
    [[noreturn]] void lacksOneOf(std::vector<std::string> names, const std::string& what) const;

    bool atEnd() const { return next == words.size(); }
    bool atNumber() const;
    bool atQuoted() const { return !atEnd() && words[next].quoted; }
    std::string peek() const { return atEnd() ? "" : words[next].text; }
    std::string rest() const;  ///< as it was written
    /// Removes the keyword and all behind it, and returns what was behind. Without it the result is empty.
    ScriptLine cutAt(const std::string& keyword);

private:
    struct Word {
        std::string text;
        bool quoted = false;
    };
    std::vector<Word> words;
    size_t next = 0;
};

template<class Map> std::string ScriptLine::keyOf(const Map& map, const std::string& what) {
    std::vector<std::string> names;
    for (auto& entry : map) names.push_back(entry.first);
    return oneOf(names, what);
}

template<class Enum> Enum ScriptLine::valueOf(const std::string& what) {
    std::vector<std::string> names;
    for (int number = 0; number <= UCHAR_MAX; ++number)
        if (std::string name = nameOf(Enum(number)); !name.empty() && name != "None") names.push_back(name);
    Enum value{};
    fromText(oneOf(names, what), value);
    return value;
}

/// A script as a flat list: includes are put in, `repeat` is written out, `if` and `while` are jumps.
struct Script {
    struct Step {
        enum class Kind { word, jump, jumpUnless } kind = Kind::word;
        std::string where;  ///< "file:line"
        std::string text;   ///< the whole line
        ScriptLine line;    ///< of `jumpUnless`: the condition
        int distance = 0;   ///< of a jump, in steps
    };
    std::vector<Step> steps;

    static Script fromFile(const std::string& path);
    static Script fromText(const std::string& text, const std::string& path = "script");
    static Script opening(const std::string& templatePath);  ///< the one line that `--open` stands for
    bool uses(const std::string& word) const;
};
